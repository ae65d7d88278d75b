#include "Camp.h"
#include "data/ArcadeWaveTypes.h"
#include "data/ItemTypes.h"
#include "engine/Input.h"
#include "engine/ui/Controls.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterBookManager.h"
#include "platform/Manager.h"
#include "ui/BookPanel.h"
#include "ui/BottomMenu.h"
#include "ui/DarkShamanPanel.h"
#include "ui/DestinyAlterPanel.h"
#include "ui/DungeonMasterPanel.h"
#include "ui/NotePopup.h"
#include "ui/ShopPanel.h"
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
    Press({"Up", "Left", "Left", "Return", "Return"});
    EXPECT_EQ(levels.picker->Level(), 3);
    EXPECT_EQ(services.DungeonMaster->DungeonLevel(), 5);
}

TEST_F(Keys, ThatArePressedInHasteBuyOnce) {
    services.Progression->Gold(2000);
    services.Ui->Get<ShopPanel>().OpenSection(ShopSection::Hourglass);
    camp.play.Wait(0.5).Press("Good_3").Wait(0.5);
    for (int i = 0; i < 6; ++i) camp.play.Key("Return").Wait(0.15);
    EXPECT_EQ(services.Progression->Gold(), 1400) << "he only wanted the note away";
    camp.play.Wait(0.5);
    if (camp.play.Shows("Take")) camp.play.Key("Return").Wait(0.5);
    camp.play.Key("Return").Wait(0.5);
    EXPECT_EQ(services.Progression->Gold(), 800) << "in peace he can buy another";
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

TEST_F(Keys, FindARowInAList) {
    services.Ui->Get<BookPanel>().OpenAt(Book::Relics);
    camp.play.Wait(0.5);
    Press({"Down", "Down", "Down"});
    for (int line = 0; line < 12 && !Pointed().starts_with("Place"); ++line) Press({"Up"});
    const Ref<ScrollView> row = Objects::Named("Place_#")->FindAbove<ScrollView>(), list = Objects::Named("Relic_Fork")->FindAbove<ScrollView>();
    auto top = [](const Ref<ScrollView>& view) { return RectTransform::Of(view->ThisObject())->WorldRect().Max().y; };
    EXPECT_TRUE(Pointed().starts_with("Place")) << Pointed();
    EXPECT_LE(top(row), top(list) + 0.1f) << "it can be seen whole";
    Press({"Down", "Right", "Right", "Right", "Right"});
    EXPECT_EQ(Pointed(), "Relic_Gold");
    EXPECT_EQ(row->Offset().x, 0) << "another row moves";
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

TEST_F(Keys, GoOnWhereTheyWereWhenANoteHasClosed) {
    Press({"Escape"}).camp.play.Wait(0.5);
    Press({"Down", "Left", "Return"}).camp.play.Wait(0.5);
    EXPECT_EQ(Pointed(), "") << "it has asked";
    Press({"Left", "Return"}).camp.play.Wait(0.5);
    EXPECT_EQ(Pointed(), "Leave");
    EXPECT_FALSE(camp.play.Shows("Cancel"));
}

TEST_F(Keys, ReachWhatStandsBesideTheHero) {
    const int y = camp.play.State()["hero"]["y"];
    for (int i = 0; i < 40 && Pointed() != "Tab_Inventroy"; ++i) Press({"Tab"});
    Press({"Return"});
    EXPECT_EQ(services.Ui->Get<BottomMenu>().SelectedUnderPanel(), UnderPanel::Inventroy);
    EXPECT_EQ(Pointed(), "Tab_Inventroy");
    Input::Key("Left Shift", true);
    Press({"Tab"});
    Input::Key("Left Shift", false);
    EXPECT_EQ(Pointed(), "Tab_MonsterBook");
    Press({"Up"}).camp.play.Wait(0.5);
    EXPECT_EQ(Pointed(), "");
    EXPECT_EQ(camp.play.State()["hero"]["y"], y + 1) << "arrows are his";
}

// Her cards are for who holds three blessings, and the blacksmith has no answer before his essences.
TEST_F(Keys, BuyNothingThatNobodyHasPointedAt) {
    services.Inventory->AddItem(InventoryItemType::MonsterEssence1, 9);
    services.Ui->Get<DungeonMasterPanel>().Open();
    camp.play.Wait(0.5);
    for (int i = 0; i < 3; ++i) Press({"Return"}).camp.play.Wait(0.5);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::MonsterEssence1), 9);
    EXPECT_FALSE(IsShown(&services.Ui->Get<DungeonMasterPanel>().ThisObject())) << "it leads out";
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Progression->Gold(1000);
    services.Ui->Get<DarkShamanPanel>().Open();
    camp.play.Wait(0.5);
    for (int i = 0; i < 5; ++i) Press({"Return"});
    EXPECT_EQ(services.Progression->Gold(), 1000);
    EXPECT_EQ(Pointed(), "nothing") << "on the dark answer, which says why";
    Press({"Up"});
    EXPECT_EQ(Pointed(), "Present");
}

TEST_F(Keys, TellWhatIsMissingForAnAnswer) {
    services.Progression->Gold(0);
    GameManager::purchaseGoldADTime = services.ServerTime->ServerTimeNow() + 3600.0;  // nor does the shop give him any
    ShopPanel& shop = services.Ui->Get<ShopPanel>();
    services.Ui->Get<DestinyAlterPanel>().Open();  // behind the shop he lacks something, too
    services.Ui->Get<DestinyAlterPanel>().Choose(DungeonMaster::Princess);
    shop.OpenSection(ShopSection::Hourglass);
    camp.play.Wait(0.5).Press("Good_3").Wait(0.1);
    const Ref<Object> note = &services.Ui->Get<NotePopup>().ThisObject();
    for (bool isTold : {true, false, true}) {
        Press({"Return"}).camp.play.Wait(0.5);
        EXPECT_EQ(IsShown(note), isTold);
    }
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

// An arrow that he still pressed in the fight points at nothing that is left.
TEST_F(Keys, AnswerAPaperAtOnce) {
    ASSERT_EQ(Script::Do("enter Crypt"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    services.Game->GameGiveUp();
    camp.play.Until([&] { return camp.play.Shows("Skip"); }).Wait(1);
    Press({"Left"}).camp.play.Until([&] { return Camp::IsPaperOpen(camp.play) && camp.play.Shows("Share"); }).Wait(1);
    Press({"Return"}).camp.play.Wait(3);
    EXPECT_EQ(Camp::Room().mapIndex, 0);
}

TEST_F(Keys, StrikeTheLastBlow) {
    ASSERT_EQ(Script::Do("enter BossMap_AbyssEye"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying, 20);
    Script::Do("fell");
    camp.play.Until([&] { return Press({"Return"}), Camp::IsPlaying() && Camp::Room().mapIndex == 0; }, 120);
}

}  // namespace
