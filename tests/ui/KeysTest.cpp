#include "Camp.h"
#include "data/ArcadeWaveTypes.h"
#include "engine/Input.h"
#include "engine/ui/Controls.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "ui/DungeonMasterPanel.h"
#include "ui/UIManager.h"
#include "ui/WaveBuffPanel.h"
#include "world/SoundManager.h"

// Who has neither finger nor mouse reaches all that a window offers.
namespace {

struct Keys : testing::Test {
    static std::string Pointed() {
        const Ref<Object> pointer = Objects::Named("pointer");
        if (!pointer) return "";
        EXPECT_EQ(&Canvas::InOrder().back()->ThisObject(), &*pointer) << "a window lies over it";
        const Vec2 place = RectTransform::Of(*pointer)->WorldRect().Centre();
        for (auto& [name, screen, control] : Interface::Buttons())
            if (Distance(RectTransform::Of(control->ThisObject())->WorldRect().Centre(), place) < 0.1f) return name;
        return "nothing";
    }
    Keys& Press(std::initializer_list<const char*> keys) {
        for (const char* key : keys) camp.play.Key(key).Wait(0.1);
        return *this;
    }
    Camp camp;
};

TEST_F(Keys, SetWhatAWindowOffers) {
    Press({"Escape"}).camp.play.Wait(0.5);
    Press({"Up"});
    EXPECT_EQ(Pointed(), "Vibration");
    for (bool isOn : {false, true}) {
        Press({"Return"});
        EXPECT_EQ(services.Progression->IsVibration(), isOn);
    }
    Press({"Up", "Right"});
    EXPECT_EQ(Pointed(), "EffectsVolume");
    EXPECT_NEAR(services.Sound->SoundVolume(), 0.6, 0.01);
    Press({"Down", "Down", "Left", "Left"});
    EXPECT_EQ(Pointed(), "Leave");
    Script::Do("press Return");
    camp.play.Wait(0.1);
    Input::CancelAll();  // he looks at another window
    camp.play.Wait(0.5);
    EXPECT_FALSE(camp.play.Shows("Quit"));
    Press({"Escape"}).camp.play.Wait(0.5);
    EXPECT_EQ(Pointed(), "");
}

TEST_F(Keys, StepThroughLevelsBeforeOneIsTaken) {
    for (int level : {10, 5}) services.DungeonMaster->DungeonLevelChange(level);
    auto& levels = services.Ui->Get<DungeonMasterPanel>();
    levels.Open();
    camp.play.Wait(0.5);
    Press({"Up", "Right", "Return", "Return"});
    EXPECT_EQ(levels.picker->Level(), 3);
    EXPECT_EQ(services.DungeonMaster->DungeonLevel(), 5);
}

TEST_F(Keys, FindWhatAListHides) {
    services.MonsterBook->OpenMonsterBook();
    camp.play.Wait(0.5);
    Press({"Down"});
    const Ref<ScrollView> list = Objects::Named("Monster_Ghoul")->FindAbove<ScrollView>();
    for (int row = 0; row < 60 && Pointed() != "Leave"; ++row) Press({"Down"});
    EXPECT_EQ(Pointed(), "Leave");
    EXPECT_GT(list->Range().y, 0);
    EXPECT_NEAR(list->Offset().y, list->Range().y, 6) << "he has passed the last row";
    for (int row = 0; row < 60 && Pointed() != "Page_Monsters"; ++row) Press({"Up"});
    EXPECT_EQ(Pointed(), "Page_Monsters");
    EXPECT_NEAR(list->Offset().y, 0, 12);
}

TEST_F(Keys, ReadALongText) {
    services.Arcade->selectedArcadeWaveBuffList.assign(12, {ArcadeWaveBuffType::AttackUp, 0});
    auto& taken = services.Ui->Get<WaveBuffList>();
    taken.Open();
    camp.play.Wait(0.5);
    Press({"Down", "Down"});
    EXPECT_GT(taken.rows->FindAbove<ScrollView>()->Offset().y, 0);
    Press({"Return"}).camp.play.Wait(0.5);
    EXPECT_FALSE(taken.ThisObject().IsActive()) << "there is only the way back";
}

TEST_F(Keys, ThatAWindowHasTakenLeadNobody) {
    Press({"Escape"}).camp.play.Wait(0.5);
    Script::Do("press Down");
    camp.play.Wait(0.2).Key("Return").Wait(1);
    EXPECT_EQ(Clock::timeScale, 1);
    EXPECT_FALSE(Camp::Hero().skillGauge->IsActive()) << "he charges";
    const int y = camp.play.State()["hero"]["y"];
    Script::Do("release Down");
    camp.play.Wait(0.5);
    EXPECT_EQ(camp.play.State()["hero"]["y"], y);
    camp.play.Key("Down").Wait(0.5);
    EXPECT_EQ(camp.play.State()["hero"]["y"], y - 1);
}

TEST_F(Keys, LeadHomeFromTheEndOfARun) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    Press({"Escape"}).camp.play.Wait(0.5);
    Press({"Down", "Left", "Return"}).camp.play.Wait(0.5);
    Press({"Right", "Right", "Return"}).camp.play.Until([&] { return Camp::IsPaperOpen(camp.play) && camp.play.Shows("Share"); });
    Press({"Left"});
    EXPECT_EQ(Pointed(), "ToCamp");
    Press({"Return"}).camp.play.Until([] { return Camp::IsPlaying() && Camp::Room().mapIndex == 0; });
}

TEST_F(Keys, StrikeTheLastBlow) {
    ASSERT_EQ(Script::Do("enter BossMap_AbyssEye"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying, 20);
    Script::Do("fell");
    camp.play.Until([&] { return Press({"Return"}), Camp::IsPlaying() && Camp::Room().mapIndex == 0; }, 120);
}

}  // namespace
