#include <set>

#include "Camp.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"
#include "world/Cage.h"
#include "world/DamageMeter.h"
#include "world/NPC.h"

// Who waits in the dungeon, and whom the hero can talk to.
using nlohmann::json;

TEST(Cage, OpensOnceTheBossHasFallen) {
    using enum NPCType;
    struct Case {
        std::vector<NPCType> freed;  // before
        int bossClear;
        const char* waits;
    };
    for (auto& [freed, bossClear, waits] : {Case{{}, 0, "DungeonMaster"}, {{DungeonMaster}, 1, "MonsterScholar"}, {{DungeonMaster}, 0, "pet"}}) {
        SCOPED_TRACE(waits);
        Camp camp;
        Infomation& profile = *services.Progression;
        for (NPCType npc : Kinds<NPCType>()) profile.npcEscape[npc] = std::ranges::count(freed, npc) > 0, DialogManager::dialogIndex[npc] = 0;
        profile.bossClear = bossClear;
        profile.petEscape = profile.tutorialPet = 0;
        const bool isPet = std::string(waits) == "pet";
        auto isFree = [&] { return isPet ? profile.petEscape == 1 : profile.npcEscape[*Parse<NPCType>(waits)] == 1; };

        const AssetHandle file = Assets::Load("Map/BossMap/BossMap_DarkKnightGeneral");
        Map& hall = *camp.Grid().InstantiateInactiveMap(*file.Template())->Find<Map>();
        camp.Grid().Initialize(hall);
        auto cells = [&] {
            std::string triggers;
            for (int x : {6, 7})
                for (int y : {7, 8}) triggers += std::string(Name(camp.At(x, y).TileTrigger)) + " ";
            return triggers;
        };
        const std::string cage = isPet ? "PetBox PetBox PetBox PetBox " : "Cage Cage Cage Cage ";
        auto bump = [&] { camp.Stand(5, 7), camp.play.Key("Right").Wait(1.5); };
        for (auto& guard : std::vector(hall.enemyList)) guard->Stun = guard->Frozen = true;
        EXPECT_EQ(cells(), cage);
        bump();
        EXPECT_FALSE(isFree()) << "the boss still stands";

        while (!hall.enemyList.empty()) hall.enemyList.back()->FinishOff();
        camp.play.Wait(3);
        Door& exit = *hall.DoorList.back();
        EXPECT_FALSE(exit.isUnLock) << "somebody waits";
        camp.Stand(4, 8), camp.play.Key("Up").Wait(0.1);
        EXPECT_EQ(camp.Hero().words->text, services.Strings->GetString("DoorOfCage"));
        bump();
        EXPECT_TRUE(isFree());
        if (isPet) EXPECT_EQ(services.Ui->Get<InfoPopup>().title->Get(), "Chicken") << "he reads who came out";
        EXPECT_EQ(cells(), "Obstacle Obstacle Obstacle Obstacle ");
        EXPECT_FALSE(exit.isUnLock && !isPet) << "he talks first";
        while (services.Game->selectedNPC != NPCType::Total) camp.play.Press(camp.play.Shows("Leave") ? "Leave" : "Answer_0").Wait(0.2);
        camp.play.Until([&] { return exit.isUnLock; }, 2);
        if (isPet) EXPECT_EQ(profile.tutorialPet, 1);

        hall.ThisObject().SetActive(false);
        EXPECT_EQ(cells(), "Empty Empty Empty Empty ");
        hall.ThisObject().SetActive(true);
        EXPECT_EQ(cells(), "Obstacle Obstacle Obstacle Obstacle ");
    }
}

// Everybody and everything in the camp can be reached, also when all are there.
TEST(People, StandInTheCampOnceTheyAreFree) {
    Camp camp;
    Infomation& profile = *services.Progression;
    auto who = [&] {
        std::string names;
        const json state = camp.play.State();
        for (auto& thing : state["things"]) names += thing.value("who", "") + " ";
        return names;
    };
    auto look = [&](int isFree) {
        for (NPCType npc : Kinds<NPCType>()) profile.npcEscape[npc] = isFree;
        for (bool isShown : {false, true}) camp.Room().ThisObject().SetActive(isShown);
        camp.play.Wait(0.1);
        return who();
    };
    EXPECT_EQ(look(0).find("Knight"), std::string::npos);
    const std::string all = look(1);
    for (NPCType npc : Kinds<NPCType>()) EXPECT_NE(all.find(Name(npc)), std::string::npos) << Name(npc);

    const json cells = camp.play.State()["room"]["cells"];
    auto at = [&](int x, int y) { return cells[static_cast<std::size_t>(9 - y)].get<std::string>()[static_cast<std::size_t>(x)]; };
    std::set<std::pair<int, int>> reached{{4, 3}};
    for (std::size_t before = 0; before != reached.size();) {
        before = reached.size();
        for (auto& [x, y] : std::set(reached))
            for (auto& [dx, dy] : {std::pair{0, 1}, {0, -1}, {1, 0}, {-1, 0}})
                if (at(x, y) == '.') reached.insert({x + dx, y + dy});
    }
    for (int x = 1; x < 8; ++x)
        for (int y = 1; y < 9; ++y) EXPECT_TRUE(reached.contains({x, y}) || camp.At(x, y).TileTrigger == TileTrigger::Obstacle) << x << " " << y;

    const NPC& knight = *camp.Room().ThisObject().Child("NPC/Knight")->Find<NPC>();
    const int x = static_cast<int>(knight.ThisObject().Position().x), y = static_cast<int>(knight.ThisObject().Position().y);
    auto column = [&] { return camp.play.State()["hero"]["x"]; };
    camp.Stand(x - 2, y);
    camp.play.Key("Right").Wait(1.3);
    EXPECT_EQ(column(), x - 1);
    const WorldText& name = *knight.nameText;
    EXPECT_TRUE(name.ThisObject().IsActive());
    EXPECT_EQ(name.text, services.Strings->GetString("NPC_Knight_Name"));
    camp.play.Key("Right").Wait(0.5);
    EXPECT_EQ(column(), x - 1) << "he talks to him";
    EXPECT_EQ(camp.play.State()["talk"]["npc"], "Knight");
    camp.play.Key("Escape").Wait(0.2);
    camp.play.Key("Left").Wait(0.4).Key("Right").Wait(1.5);
    EXPECT_TRUE(name.ThisObject().IsActive()) << "he came back before the name had gone";
    camp.play.Key("Left").Wait(1.5);
    EXPECT_FALSE(name.ThisObject().IsActive());
}

// The first blow only starts the clock; who strikes no more for a while, or another hero, begins anew.
TEST(TrainingDummy, SaysHowMuchHeDoesInASecond) {
    Camp camp;
    DamageMeter& meter = *camp.Room().ThisObject().AllBelow<DamageMeter>().front();
    const WorldText& text = *meter.text;
    auto strike = [&](int damage) { meter.Record(damage), camp.play.Wait(0.5); };
    strike(100);
    EXPECT_EQ(text.text, "Swordsman: 100 DPS");
    strike(50);
    meter.Record(20);
    strike(30);
    EXPECT_EQ(text.text, "Swordsman: 100 DPS") << "100 in a second";
    camp.play.Wait(2.4);
    EXPECT_TRUE(text.ThisObject().IsActive());
    camp.play.Wait(1.3);
    EXPECT_FALSE(text.ThisObject().IsActive());
    strike(7);
    EXPECT_EQ(text.text, "Swordsman: 7 DPS");
    services.Game->SwitchPlayer(PlayerType::Archer);
    strike(9);
    EXPECT_EQ(text.text, "Archer: 9 DPS");
    for (bool isShown : {false, true}) camp.Room().ThisObject().SetActive(isShown);
    EXPECT_FALSE(text.ThisObject().IsActive()) << "he has left the camp";
}

TEST(CampThings, AnswerWhoWalksIntoThem) {
    Camp camp;
    struct Case { int x, y; const char *way, *words; };
    for (auto& [x, y, way, words] : {Case{1, 4, "Up", "Anvil_Says"}, {7, 2, "Down", "Cauldron_Says"}, {1, 7, "Up", "LeaderBoard_Says"}}) {
        camp.Stand(x, y);
        camp.play.Key(way).Wait(0.5);
        EXPECT_EQ(camp.Hero().words->text, services.Strings->GetString(words));
    }
}
