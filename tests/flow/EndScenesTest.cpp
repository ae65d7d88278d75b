#include <gtest/gtest.h>

#include <filesystem>

#include "../Camp.h"
#include "combat/BuffDebuffManager.h"
#include "data/InterfaceTypes.h"
#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "flow/AbyssManager.h"
#include "flow/EndScene.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "world/SoundManager.h"

// The scenes that end a run, played by what `state` says of them.
namespace {

class EndScenes : public testing::Test {
public:
    nlohmann::json Ending() { return camp.play.State().value("ending", nlohmann::json::object()); }
    std::string Moment() { return Ending().value("moment", ""); }
    void Paper(const char* name, double seconds) { camp.play.Until([&] { return Ending().value("paper", "") == name; }, seconds); }
    void Answer(const char* paper, const char* button) {
        Paper(paper, 9);
        camp.play.Until([&] { return Ending().value("open", false); }, 20).Press(button);
    }
    static void AtHome() { EXPECT_TRUE(Camp::IsPlaying() && Camp::Room().mapIndex == 0); }
    Camp camp;
};

TEST_F(EndScenes, WhoWasFreedWalksUpTheWayThatThePlayerCameDown) {
    services.Progression->DungeonMasterType(DungeonMaster::Prince);
    services.Grid->selectedStage = 8, services.Grid->intersection = 2;
    for (MonsterType fallen : {MonsterType::VoidKnight, MonsterType::DarkKnightGeneral}) services.MonsterBook->monsterExperience[fallen] = 1;
    services.Transitions->BeginEndingPresentation();
    camp.play.Until([&] { return !Moment().empty(); }, 4);
    const double start = Clock::time;
    for (const char* moment : {"Stage8", "Stage7", "Stage6", "Stage1", "Daylight"}) {
        camp.play.Until([&] { return Moment() == moment; }, 6);
        const std::string seen = Ending()["seen"].dump();
        EXPECT_NE(seen.find("NPC_DungeonMaster_Princess"), seen.npos);
        EXPECT_NE(seen.find("Monster_VoidKnight"), seen.npos) << "he fell there";
        EXPECT_NE(seen.find("Monster_DarkKnightGeneral_Comeback"), seen.npos) << "with the second sword that he had there";
        EXPECT_EQ(seen.find("Monster_Gorgon"), seen.npos);
    }
    services.Transitions->BeginResultPresentation();  // too late to die
    Paper("Clear", 12);
    EXPECT_NEAR(Clock::time - start, 29, 0.2);
}

TEST_F(EndScenes, TheLastBlowIsThePlayers) {
    services.Grid->selectedStage = 14;
    services.Abyss->AbyssEyeClear = true;
    services.Transitions->BeginAbyssEndingPresentation();
    camp.play.Wait(11.8);
    EXPECT_FALSE(camp.play.Shows("Strike") || camp.play.Shows("Skip"));
    camp.play.Wait(60);
    EXPECT_EQ(Moment(), "Touch") << "it waits for him";
    camp.play.Press("Strike");
    Answer("Clear", "Next");
    Answer("AbyssRecord", "Next");
    camp.play.Until([&] { return !Moment().empty(); }, 5).Wait(58.5);
    EXPECT_EQ(Moment(), "Dawn");
    camp.play.Until([] { return !services.Transitions->isPopup && Camp::IsPlaying(); }, 10);
    AtHome();
}

// Neither objects, nor music, nor a second paper: whenever it is skipped.
TEST_F(EndScenes, WhatIsSkippedLeavesNothing) {
    const RunSummary run = RunSummary::Take(RunEnd::AbyssEyeFell);
    int before = 0;
    for (int i = 0; i < 12; ++i) {
        EndScene::Show(i % 2 ? "Epilogue" : "StoryEnd", run);
        camp.play.Wait(2 + 4.7 * (i / 2)).Key("Escape").Wait(0.1);
        EXPECT_EQ(Clock::timeScale, 1) << "nobody pauses now";
        camp.play.Press("Skip").Wait(1);
        EXPECT_FALSE(Objects::First<EndScene>());
        EXPECT_FALSE(services.Sound->musicAudio->IsPlaying());
        if (i == 1) before = Objects::Count();
    }
    EXPECT_EQ(Objects::Count(), before);
}

// Pictures of each scene in two languages: build/scenes/
TEST_F(EndScenes, DISABLED_Pictures) {
    std::filesystem::create_directories("build/scenes");
    Screen::Open(540, 960, true);
    Screen::isOnDemand = true;
    for (MonsterType kind : Kinds<MonsterType>()) services.MonsterBook->monsterExperience[kind] = 1;
    for (PlayerType hero : Kinds<PlayerType>()) services.Progression->playerUnlock[hero] = Int(hero) % 2;
    for (NPCType npc : Kinds<NPCType>()) services.Progression->npcEscape[npc] = 1;
    for (int i = 0; i < 30; ++i) services.Buffs->run.slots.push_back({AlterType{i * 5}});
    services.Game->stageMoveTile = 1943;
    const char* only = std::getenv("SCENE");               // with STEP: a picture each so many seconds
    const double step = std::getenv("STEP") ? std::atof(std::getenv("STEP")) : 0;
    const struct { const char* name; int stage; std::vector<double> moments; } scenes[] = {
        {"StoryEnd", 8, {3, 12, 26.5}}, {"LastMoment", 14, {6, 11, 13.3}}, {"Epilogue", 14, {11, 40, 54}}};
    for (LanguageCode language : {LanguageCode::USA, LanguageCode::Korea})
        for (auto& [name, stage, moments] : scenes) {
            if (only && (name != std::string(only) || language == LanguageCode::Korea)) continue;
            services.Progression->SelectedLanguage(language);
            services.Grid->selectedStage = stage;
            EndScene::Show(name, RunSummary::Take(RunEnd::AbyssEyeFell));
            camp.play.Until([&] { return !Moment().empty(); });
            double at = 0;
            auto take = [&](double second) {
                if (second > 11.5 && camp.play.Shows("Strike")) camp.play.Press("Strike");
                camp.play.Wait(second - at);
                at = second;
                camp.play.Shot("build/scenes/" + std::string(name) + std::to_string(static_cast<int>(1000 + second * 10)) + std::string(Name(language)) + ".png");
            };
            if (step > 0) for (double second = 0; Objects::First<EndScene>(); second += step) take(second);
            else for (double second : moments) take(second);
            if (auto scene = Objects::First<EndScene>()) scene->ThisObject().Destroy();
        }
}

}  // namespace
