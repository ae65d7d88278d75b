#include "world/SoundManager.h"

#include <gtest/gtest.h>

#include "Camp.h"
#include "dungeon/GridManager.h"
#include "engine/Asset.h"
#include "engine/Clock.h"

namespace {

class SoundManagerTest : public testing::Test {
protected:
    SoundManagerTest() {
        Object& scene = Object::Make("Dungeon");
        scene.SetActive(false);
        grid = &scene.Add<GridManager>();
        grid->curMap = &scene.Add<Map>();
        Pass(0.05);
    }
    static void Pass(double seconds) {
        for (double end = Clock::unscaledTime + seconds - 1e-6; Clock::unscaledTime < end;) Engine::Frame(0.05);
    }
    std::string Heard() const { return music.IsPlaying() && music.Volume() > 0 ? music.clip.Name() : ""; }

    AssetHandle file = Assets::Load("Sounds");
    SoundManager& sound = *file.Template()->Copy().Find<SoundManager>();
    AudioSource& music = *sound.musicAudio;
    Ref<GridManager> grid;
};

TEST_F(SoundManagerTest, ARoomHasItsMusic) {
    struct Case { int room; const char *name, *music; };
    for (auto [room, name, expected] : {Case{0, "", "Camp"}, {4, "", ""}, {3, "", "Camp"}, {7, "", "Special"}, {8, "", "MiddleBoss"},
                                        {9, "", ""}, {10, "Arcade_Wave", "Wave"}, {11, "BossMap_Arc", "Arc"}, {12, "", "Special"}, {6, "", "Camp"}}) {
        grid->curMap->mapIndex = room;
        grid->curMap->ThisObject().name = name;
        sound.BGMPlay();
        Pass(0.6);
        EXPECT_EQ(Heard(), expected) << "room " << room;
    }
}

TEST(Music, HasALayerMoreFromTheMiddleOfARunOn) {
    Camp camp;
    GridManager& run = camp.Grid();
    const AssetHandle file = Assets::Load("Sounds");
    SoundManager& sound = *file.Template()->Copy().Find<SoundManager>();
    run.curMap->mapIndex = 1000;
    run.selectedStage = 1;
    for (auto [left, expected] : {std::pair{8, "Stage1"}, {4, "Stage1"}, {3, "Stage1Deeper"}, {0, "Stage1Deeper"}}) {
        run.curMapSpread.mapCount = {left};
        sound.BGMPlay();
        for (int frame = 0; frame < 12; ++frame) Engine::Frame(0.05);
        EXPECT_EQ(sound.musicAudio->clip.Name(), expected) << left << " rooms left";
    }
}

// Behind him begins the seventh stage, which has only one hall: his number is that of a floor there.
TEST(Music, TheSecondBossOfTheSixthStageHasHisOwn) {
    Camp camp;
    GridManager& run = camp.Grid();
    const AssetHandle file = Assets::Load("Sounds");
    SoundManager& sound = *file.Template()->Copy().Find<SoundManager>();
    run.selectedStage = 6;
    run.MapIndexSetting();
    run.curMap->mapIndex = run.CurStageData().mapLevelDatas.at(6).mapIndex.at(1);
    run.selectedStage = 7;
    run.MapIndexSetting();
    run.isBossMap = true;
    sound.BGMPlay();
    EXPECT_EQ(sound.musicAudio->clip.Name(), "Boss");
}

TEST_F(SoundManagerTest, TheLastWishFadesInAlsoWhilePaused) {
    sound.BGMPlay(sound.lobbyBGM);
    Pass(0.3);
    EXPECT_EQ(music.Volume(), sound.BGMVolume());
    Clock::timeScale = 0;
    sound.BGMPlay(sound.bossBGM);
    Pass(0.1);
    EXPECT_EQ(Heard(), "Camp");
    sound.BGMPlay(sound.lobbyBGM);  // back before the change: it goes on, and gets loud again
    Pass(0.3);
    EXPECT_EQ(Heard(), "Camp");
    EXPECT_EQ(music.Volume(), sound.BGMVolume());
    sound.BGMPlay(nullptr);
    Pass(0.3);
    EXPECT_EQ(Heard(), "");
    EXPECT_FALSE(music.clip);
}

// It goes round and round: a single stroke would come forty times a second.
TEST_F(SoundManagerTest, LettersAreTypedAndDoNotBuzz) { EXPECT_GT(sound.textTypingSFX.Length(), 0.5f); }

TEST_F(SoundManagerTest, EqualSoundsDoNotPileUp) {
    auto play = [&](std::initializer_list<const char*> names) {
        for (auto name : names) sound.PlayOneShotSFX(SoundClip(name));
        return SoundDevice::TakeHeard();
    };
    using Names = std::vector<std::string>;
    SoundDevice::TakeHeard();
    EXPECT_EQ(play({"SlimeDies", "BladeHit", "SlimeDies", "BladeHit", "Step"}), (Names{"SlimeDies", "BladeHit", "Step"}));
    Clock::timeScale = 0;
    Pass(0.05);
    EXPECT_EQ(play({"SlimeDies", "Step"}), Names{"Step"}) << "a step is over by now";
    Pass(0.05);
    EXPECT_EQ(play({"SlimeDies"}), Names{"SlimeDies"}) << "also while the game is paused";
}

}  // namespace
