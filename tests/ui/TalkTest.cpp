#include "../Camp.h"
#include "data/Fill.h"
#include "data/InterfaceTypes.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"

using nlohmann::json;

// A touch skips one line, and who doesn't touch has time to read them.
TEST(Talk, GoesOnByATouchOrByItself) {
    Camp camp;
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    for (const auto& [isTouched, language] : {std::pair{true, LanguageCode::USA}, {false, LanguageCode::USA}, {false, LanguageCode::Korea}}) {
        services.Progression->SelectedLanguage(language);
        const std::vector<std::string> said{"Boss_Prince_Greeting1", "Boss_Prince_Greeting2"};
        double needed = 0;
        for (const std::string& line : said) needed += ReadingTime(services.Strings->GetString(line));
        std::set<std::string> lines;
        talk.Say("Portrait_Monster_Prince", "Prince", said);
        const double start = Clock::time;
        camp.play.Wait(0.8);
        EXPECT_TRUE(services.Ui->Holds(Act::Steps));
        for (int i = 0; i < 2 && isTouched; ++i) {
            lines.insert(talk.line->Get());
            camp.play.Touch(270, 700).Wait(0.25);
        }
        camp.play.Until([&] { return !talk.ThisObject().IsActive(); }, 20);
        EXPECT_EQ(lines.size(), isTouched ? 2 : 0);
        EXPECT_EQ(Clock::time - start > needed, !isTouched) << Clock::time - start;
    }
    EXPECT_FALSE(services.Ui->Holds(Act::Steps));
}

// The touch that lets the game go on may be one for him, too.
TEST(Talk, ABossWaitsForWhoLooksAway) {
    Camp camp;
    const TalkPanel& talk = services.Ui->Get<TalkPanel>();
    ASSERT_EQ(Script::Do("enter BossMap/BossMap_Prince"), "ok");
    camp.play.Until([&] { return talk.ThisObject().IsActive(); }).Wait(0.5);
    services.Game->OnApplicationFocus(false);
    camp.play.Wait(60);
    services.Game->OnApplicationFocus(true);
    camp.play.Press("Continue").Wait(2);
    EXPECT_EQ(talk.line->Get(), services.Strings->GetString("Boss_Prince_Greeting2"));
}

TEST(Talk, TheKnightChangesKeysOneExchangeAtATime) {
    Camp camp;
    services.Inventory->SetItem(InventoryItemType::SilverKey, 12);
    auto keys = [&] { return std::pair(services.Inventory->GetItemCount(InventoryItemType::SilverKey), services.Inventory->GetItemCount(InventoryItemType::GoldKey)); };
    EXPECT_FALSE(camp.play.State().contains("talk"));
    for (int talks = 0; talks < 2; ++talks) {
        services.Dialogs->Play(NPCType::Knight);
        camp.play.Wait(0.5);
        EXPECT_EQ(camp.play.State()["talk"]["npc"], "Knight");
        EXPECT_TRUE(camp.play.State()["talk"]["answers"].empty());
        EXPECT_EQ(camp.play.State()["panels"], json::array({"KeyExchangePanel"})) << "he stands there once";
        camp.play.Press("Exchange").Press("Exchange").Key("Escape").Wait(0.3);
        EXPECT_EQ(keys(), std::pair(7 - 5 * talks, 1 + talks));
        camp.play.Wait(0.8).Key("Escape").Wait(0.3);
        EXPECT_TRUE(camp.play.State()["panels"].empty() && !camp.play.State().contains("talk"));
    }
    services.Dialogs->Play(NPCType::Knight);
    camp.play.Wait(0.5).Press("Exchange").Wait(0.5).Press("Leave").Wait(0.5).Press("Leave").Wait(0.3);
    EXPECT_EQ(keys(), std::pair(2, 2));
    EXPECT_TRUE(Camp::IsPlaying() && !services.Ui->Holds(Act::Steps));
}

// He introduces himself line by line; who goes before the end hears it again. Later there is one line, and what he offers.
TEST(Talk, FirstMeetingsAreToldOnceToTheirEnd) {
    Camp camp;
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    auto leave = [&] {
        for (int i = 0; i < 3 && services.Ui->HasOpenPopup(); ++i) camp.play.Key("Escape").Wait(0.3);
    };
    for (NPCType npc : Kinds<NPCType>()) {
        const DialogData& says = RecordOf<DialogData>(Name(npc));
        EXPECT_EQ(says.dialog.size(), npc <= NPCType::FortuneTeller ? 1 : 0);
        DialogManager::dialogIndex[npc] = 0;
        for (const DialogData::Dialog& first : says.dialog) {
            std::set<std::string> lines;
            const std::size_t count = first.size() - (first.back().answerId == std::vector<std::string>{"TalkCamp"});  // they have met there
            for (std::size_t i = 0; i < count; ++i) {
                i > 0 ? camp.play.Press("Answer_0") : (services.Dialogs->Play(npc), camp.play);
                camp.play.Wait(0.1);
                lines.insert(talk.Said());
                i % 2 ? camp.play.Hold("Return", 0.3).Wait(0.1) : camp.play.Press("Answer_0").Wait(0.1);  // so he sees all of the line
                EXPECT_TRUE(lines.contains(talk.Said()));
                EXPECT_EQ(talk.Said().find("{0}"), std::string::npos);
                EXPECT_EQ(DialogManager::dialogIndex[npc], 0);
            }
            EXPECT_EQ(lines.size(), count);
            camp.play.Press("Answer_0").Wait(0.3);
            EXPECT_EQ(DialogManager::dialogIndex[npc], -1);
            leave();                           // a service
        }
        EXPECT_EQ(services.Game->selectedNPC, NPCType::Total) << Name(npc);
        services.Dialogs->Play(npc);
        EXPECT_EQ(camp.play.State()["talk"]["npc"], Name(npc));
        camp.play.Wait(0.3);
        leave();
        EXPECT_EQ(services.Game->selectedNPC, NPCType::Total) << Name(npc);
    }
}

// Whether he takes the gifts of the days is his own affair.
TEST(Talk, WhoHasNotPlayedForAWeekWasLongAway) {
    for (int days : {1, 8}) {
        Engine::ResetStatics();                // the game is started again
        Store::SetText("DailyRewardDate", days == 1 ? "utc-day:2025-03-01" : "utc-day:2999-03-01");
        Store::SetText("LastPlayed", SavedText(DateTime::UtcNow() - days * 24 * 3600));
        Store::SetText("Greetings", "CampRest;NPC_DungeonMaster_Greeting");
        Camp camp;
        for (int i = 0; i < 5; ++i) DialogManager::Greeting("NPC_DungeonMaster_Greeting");
        for (const char* line : {"CampRest_LongAway", "NPC_DungeonMaster_Greeting_LongAway"})
            EXPECT_EQ(Store::GetText("Greetings").find(line) != std::string::npos, days > 7) << line;
    }
}

// Nobody says the same twice in a row, and how the last run ended he knows at once.
TEST(Talk, GreetingsChangeAndKnowHowTheRunEnded) {
    Camp camp;
    auto greet = [&](NPCType npc) {
        services.Dialogs->Play(npc);
        const std::string line = services.Ui->Get<TalkPanel>().Said();
        EXPECT_EQ(line.find('{'), line.npos) << line;
        for (int i = 0; i < 5 && services.Ui->HasOpenPopup(); ++i) camp.play.Wait(0.3).Key("Escape");
        camp.play.Wait(0.3);
        return line;
    };
    for (NPCType npc : Kinds<NPCType>()) {
        std::string before;
        for (int i = 0; i < 6; ++i) {
            const std::string line = greet(npc);
            EXPECT_NE(line, before) << Name(npc);
            before = line;
        }
    }
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Progression->BeHit = "Saw";
    Camp::Hero().FinishOff();
    camp.play.Until([&] { return camp.play.Shows("Decline"); }).Press("Decline");
    Camp::Return(camp.play);
    const std::string saw = services.Strings->GetString("Saw");
    EXPECT_NE(greet(NPCType::BlackSmith).find(saw), saw.npos);
    EXPECT_EQ(greet(NPCType::BlackSmith).find(saw), saw.npos) << "once is enough";
}

// Who is met on the way is down there himself.
TEST(Talk, OnlyInTheCampIsHeWelcomedBack) {
    Camp camp;
    auto isWelcomed = [] {
        std::set<std::string> said;
        for (int i = 0; i < 4; ++i) said.insert(DialogManager::Greeting("NPC_MonsterScholar_Greeting"));
        return said.contains("NPC_MonsterScholar_Greeting_Home");
    };
    EXPECT_TRUE(isWelcomed());
    ASSERT_EQ(Script::Do("enter Alter_Two"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    EXPECT_FALSE(isWelcomed());
}

TEST(Talk, TellsWhatTheNextLevelNeeds) {
    Camp camp;
    TalkPanel& talk = services.Ui->Get<TalkPanel>();
    services.Dialogs->Play(NPCType::Shaman);
    camp.play.Wait(0.3);
    talk.OpenNPCLevelUp();
    camp.play.Wait(0.3);
    EXPECT_EQ(talk.levelUp->Child(1).Child("Count")->Find<Text>()->Get(), "0/5");
    EXPECT_FALSE(camp.play.Shows("Answer_0"));
    camp.play.Key("Escape").Wait(0.3).Key("Escape").Wait(0.3).Press("Leave").Wait(0.3);
    EXPECT_TRUE(camp.play.State()["panels"].empty());
}

TEST(Talk, StrangersDoNotBeginWithNews) {
    Camp camp;
    services.Progression->AddGold(20000);
    Store::Delete("Greetings");
    for (const char* line : {"NPC_DungeonMaster_Greeting", "NPC_DungeonMaster_Greeting_Rich"}) EXPECT_EQ(DialogManager::Greeting("NPC_DungeonMaster_Greeting"), line);
}

TEST(Talk, EndsOnceByFarewell) {
    Camp camp;
    for (const char* button : {"Leave", "Escape"}) {
        services.Dialogs->Play(NPCType::Shaman);
        camp.play.Wait(0.3).Touch(270, 300).Wait(0.3);  // read at once
        EXPECT_EQ(camp.play.State()["talk"]["answers"].size(), 1);
        std::string_view(button) == "Escape" ? camp.play.Key(button) : camp.play.Press(button);
        EXPECT_EQ(services.Game->selectedNPC, NPCType::Total);
        camp.play.Wait(0.3);
        EXPECT_TRUE(camp.play.State()["panels"].empty());
    }
}
