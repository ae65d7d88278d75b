#include "ui/UIManager.h"

#include <gtest/gtest.h>

#include "SleepingManagers.h"
#include "data/ArcadeTypes.h"
#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/draw/Screen.h"
#include "flow/ArcadeManager.h"
#include "ui/Alram.h"
#include "ui/InfoPopup.h"
#include "ui/StatPanel.h"

namespace {

// A panel as the game writes them: ten lines here, ten lines of layout.
class ShopPopup : public Popup {
public:
    void Buy(int amount) { bought += amount; }
    OPERATIONS(Buy);
    FIELD(Ref<Text>, price);
    FIELD(std::vector<Ref<Button>>, offers);
    void Refresh() override { price->Set(bought); }
    int bought = 0;
};
COMPONENT(ShopPopup);

constexpr const char* shopLayout = R"(
<popup title="Confirm">
    <text name="price" at="0 30" size="40 8"/>
    <column name="offers" size="60 60">
        <repeat count="3" from="1" as="n"> <button name="Offer {n}" text="Yes" click="Buy {n}"/> </repeat>
    </column>
    <button name="Leave" icon="UI_Close" style="Square" anchor="TopRight" click="Close"/>
</popup>)";

class UIManagerTest : public testing::Test {
protected:
    void SetUp() override {
        Screen::Resize(540, 960);
        PutContent("panels/ShopPopup.xml", shopLayout);
        Object::Make("Texts").Add<StringManager>();
        Assets::Template("Panels/UIManager").Copy();
        Assets::Template("Panels/Alram").Copy();
        ui = services.Ui, alert = services.Alert;
        Pass(0.02f);
    }
    void TearDown() override { Clock::timeScale = 1; }

    static void Pass(float seconds) { for (float end = 0; end < seconds - 0.01f; end += 0.02f) Engine::Frame(0.02); }
    static bool Tap(const std::string& button) {
        for (auto& [name, at, control] : Interface::Buttons())
            if (name == button) return TapAt(at), true;
        return false;
    }
    static void TapAt(Vec2 at) {
        Input::Finger(0, Input::Phase::Began, at), Input::Finger(0, Input::Phase::Ended, at);
        Pass(0.04f);
    }

    SleepingManagers others;
    Ref<UIManager> ui;
    Ref<Alram> alert;
};

}  // namespace

TEST_F(UIManagerTest, APopupOpensWorksAndClosesByTouch) {
    auto& shop = ui->Get<ShopPopup>();
    EXPECT_FALSE(shop.ThisObject().IsActive());
    Clock::timeScale = 0;
    ui->Get<InfoPopup>();  // was there first, and doesn't lie over it
    shop.Open();
    EXPECT_EQ(shop.ThisObject().Parent()->Children().back(), &shop.ThisObject());
    EXPECT_EQ(shop.ThisObject().LocalScale().x, 0.8f) << "small at once, not after a frame in full size";
    Pass(0.3f);
    EXPECT_EQ(shop.ThisObject().LocalScale().x, 1) << "in a paused game, too";
    ASSERT_EQ(shop.offers.size(), 3u);
    EXPECT_TRUE(Tap("Offer 2") && Tap("Offer 3"));
    Pass(0.1f);
    EXPECT_EQ(shop.price->Get(), "5");

    EXPECT_TRUE(Tap("Leave"));
    EXPECT_TRUE(shop.ThisObject().IsActive()) << "it shrinks first";
    shop.Close(), Pass(0.06f), shop.Close(), Pass(0.06f);
    EXPECT_FALSE(shop.ThisObject().IsActive()) << "asking again doesn't make it start anew";
    EXPECT_FALSE(ui->HasOpenPopup() || ui->CloseTopPopup());
}

TEST_F(UIManagerTest, WhatAnyKeyEndsIsAsLargeAfterTheBackKey) {
    auto& shop = ui->Get<ShopPopup>();
    shop.frame = &shop.price->ThisObject();
    for (int times = 0; times < 2; ++times) {
        ui->Start(ui->ShowUntilInput(&shop.ThisObject(), {.pops = true}));
        Pass(0.4f);
        EXPECT_EQ(shop.frame->LocalScale().x, 1);
        EXPECT_TRUE(ui->CloseTopPopup());
        Pass(0.2f);
        EXPECT_FALSE(shop.ThisObject().IsActive());
    }
}

TEST_F(UIManagerTest, AnIconTellsWhatItMeansWhenItIsTouched) {
    auto& info = ui->Get<InfoPopup>();
    Object& icon = Object::Make("Icon", ui->commonDim->Parent());
    icon.Add<RectTransform>().size = {10, 10};
    info.ShowFor(icon.Add<PointerEvents>(), &icon, [] { return InfoPopup::Info{"UI_Key", "Key", "Opens locks of its colour, and only once, so think before you use it."}; });
    auto touch = [](int finger, Input::Phase phase) { Input::Finger(finger, phase, {270, 480}), Pass(0.2f); };
    touch(0, Input::Phase::Began);
    EXPECT_TRUE(info.ThisObject().IsActive());
    EXPECT_EQ(info.title->Get(), "Key");
    touch(0, Input::Phase::Ended);
    for (int i = 0; i < 22; ++i) Pass(0.2f);
    EXPECT_TRUE(info.ThisObject().IsActive()) << "after a tap he can still read it to its end";
    for (int i = 0; i < 6; ++i) Pass(0.2f);
    EXPECT_FALSE(info.ThisObject().IsActive());
    Input::Finger(0, Input::Phase::Began, {285, 480}), Pass(0.1f), Input::Finger(0, Input::Phase::Ended, {300, 480}), Pass(0.2f);
    EXPECT_TRUE(info.ThisObject().IsActive()) << "also after one that has rolled off it";
    touch(0, Input::Phase::Began), Pass(0.2f), touch(0, Input::Phase::Ended);
    EXPECT_FALSE(info.ThisObject().IsActive());
    touch(0, Input::Phase::Began), Pass(0.2f), touch(1, Input::Phase::Began);
    EXPECT_FALSE(info.ThisObject().IsActive()) << "a second finger ends it, too";
}

TEST_F(UIManagerTest, ANoteWaitsBehindAWindowUntilItCanBeRead) {
    auto& note = ui->Get<InfoPopup>();
    auto pass = [](int seconds) { for (int i = 0; i < seconds * 5; ++i) Pass(0.2f); };
    note.ShowBriefly({"UI_Key", "Key", "Opens locks of its colour."});
    ui->Get<ShopPopup>().Open(), pass(5);
    ui->Get<ShopPopup>().Close(), pass(2);
    EXPECT_TRUE(note.ThisObject().IsActive());
    pass(2);
    EXPECT_FALSE(note.ThisObject().IsActive());
}

TEST_F(UIManagerTest, ANoteWaitsForWhoTouchesAnIcon) {
    auto& note = ui->Get<InfoPopup>();
    Object& icon = Object::Make("Icon", ui->commonDim->Parent());
    icon.Add<RectTransform>().size = {10, 10};
    note.ShowFor(icon.Add<PointerEvents>(), &icon, [] { return InfoPopup::Info{"UI_Key", "Key", "Opens locks of its colour."}; });
    for (const char* gift : {"Fork", "Candle"}) note.ShowBriefly({"UI_Key", gift, "He has got it."});
    Input::Finger(0, Input::Phase::Began, {270, 480}), Pass(0.4f);
    EXPECT_EQ(note.title->Get(), "Key");
    Input::Finger(0, Input::Phase::Ended, {270, 480});
    for (int i = 0; i < 17; ++i) Pass(0.2f);
    EXPECT_EQ(note.title->Get(), "Candle");
    for (int i = 0; i < 17; ++i) Pass(0.2f);
    EXPECT_FALSE(note.ThisObject().IsActive());

    // Those that come while his finger is there stay when he lets go.
    Input::Finger(0, Input::Phase::Began, {270, 480}), Pass(0.4f);
    const char* const gifts[] = {"Fork", "Candle", "Spear"};
    for (const char* gift : gifts) note.ShowBriefly({"UI_Key", gift, "He has got it."});
    Pass(0.4f), Input::Finger(0, Input::Phase::Ended, {270, 480});
    for (const char* gift : gifts) {
        for (int i = 0; i < 10; ++i) Pass(0.2f);
        EXPECT_TRUE(note.ThisObject().IsActive());
        EXPECT_EQ(note.title->Get(), gift);
        for (int i = 0; i < 5; ++i) Pass(0.2f);
    }
}

TEST_F(UIManagerTest, APopupThatIsClosingCanBeOpenedAgain) {
    auto& shop = ui->Get<ShopPopup>();
    shop.Open(), Pass(0.1f), shop.Close(), Pass(0.04f), shop.Open();
    Pass(0.5f);
    EXPECT_TRUE(shop.ThisObject().IsActive());
    EXPECT_EQ(shop.ThisObject().LocalScale().x, 1);
    EXPECT_TRUE(ui->CloseTopPopup());
    Pass(0.14f);
    EXPECT_FALSE(shop.ThisObject().IsActive());
}

TEST_F(UIManagerTest, OneDimServesAllAndComesBackToWhoStillNeedsIt) {
    std::string closed;
    Object &book = Object::Make("Book", ui->commonDim->Parent()), &pause = Object::Make("Pause", ui->commonDim->Parent());
    Image& dim = *ui->commonDim->Find<Image>();
    auto open = [&](Object& panel) {
        panel.SetActive(true);
        ui->FadeInCommonDim({.onClick = [&] { closed += panel.name; panel.SetActive(false), ui->FadeOutCommonDim(); }, .front = &panel, .onTop = true});
        Pass(0.32f);
    };
    open(book), open(pause);
    EXPECT_FLOAT_EQ(dim.colour.a, 0.95f);
    EXPECT_EQ(ui->commonDim->SiblingIndex(), pause.SiblingIndex() - 1);
    TapAt({270, 300});
    EXPECT_EQ(closed, "Pause");
    EXPECT_EQ(ui->commonDim->SiblingIndex(), book.SiblingIndex() - 1) << "behind the book, which is still open";
    TapAt({270, 300});
    EXPECT_EQ(closed, "PauseBook");
    TapAt({270, 300});
    EXPECT_EQ(closed, "PauseBook") << "a tap does nothing while it fades";
    Pass(0.32f);
    EXPECT_FALSE(ui->commonDim->IsActive());

    ui->FadeInCommonDim({});
    EXPECT_EQ(ui->commonDim->SiblingIndex(), 0) << "behind all others";
    Pass(0.1f);
    const float half = dim.colour.a;
    ui->FadeOutCommonDim(), Pass(0.02f), ui->FadeInCommonDim({});
    EXPECT_GT(dim.colour.a, half * 0.5f) << "no flash when it turns round";
}

TEST_F(UIManagerTest, AnAlertAnswersOnceAndClosesOnlyForItsOwner) {
    struct Step { const char* what; int buttons; const char* press; int confirmed; } steps[] = {
        {"a note closes with its only button", 1, "Confirm", 1}, {"confirming acts", 2, "Confirm", 1}, {"cancelling doesn't", 5, "Cancel", 0}};
    for (auto& [what, buttons, press, confirmed] : steps) {
        int count = 0;
        alert->Open([&] { ++count; }, "Really?", buttons);
        Pass(0.02f);
        EXPECT_EQ(Interface::Buttons().size(), static_cast<std::size_t>(std::min(buttons, 2))) << what;
        EXPECT_TRUE(Tap(press)) << what;
        EXPECT_EQ(count, confirmed) << what;
        EXPECT_FALSE(alert->IsOpend()) << what;
    }

    int saving = 0, loading = 0;
    EXPECT_TRUE(alert->TryOpenWithTokenPausingTimeScale({}, "Saving", 0, saving));
    EXPECT_EQ(Clock::timeScale, 0);
    EXPECT_TRUE(Interface::Buttons().empty()) << "and nothing below can be touched";
    EXPECT_FALSE(alert->TryOpenWithToken({}, "Loading", 0, loading));
    alert->Open({}, "Something else", 1);
    EXPECT_FALSE(alert->CloseIfOwned(saving));
    EXPECT_TRUE(alert->IsOpend());
    alert->Close();
    EXPECT_EQ(Clock::timeScale, 1);
    Clock::timeScale = 0;
    EXPECT_TRUE(alert->TryOpenWithTokenPreservingTimeScale({}, "Loading", 0, loading) && alert->CloseIfOwned(loading));
    EXPECT_EQ(Clock::timeScale, 0);
}

TEST_F(UIManagerTest, AnAlertCanLeadToAnother) {
    alert->Open([&] { alert->Open({}, "Done", 1); }, "Delete?", 2);
    Pass(0.02f);
    EXPECT_TRUE(Tap("Confirm"));
    EXPECT_TRUE(alert->IsOpend());
    EXPECT_EQ(alert->text->Get(), "Done");
}

TEST_F(UIManagerTest, StagesHaveNames) {
    Object& managers = Object::Make("Managers");
    managers.SetActive(false);  // bare numbers, no dungeon
    auto& grid = managers.Add<GridManager>();
    auto& arcade = managers.Add<ArcadeManager>();
    grid.curMap = &managers.Add<Map>();
    auto name = [](const char* key) { return services.Strings->GetString(key); };

    struct Case { int stage, branch; bool isBoss; const char *room, *now, *ended, *before; } cases[] = {
        {0, 0, false, "", "Stage0", "Stage0", "Camp"},          {2, 0, false, "", "Stage2", "Stage2", "Stage1"},
        {1, 0, true, "", "Stage1", "Stage1", "Camp"},
        {3, 0, true, "", "Stage3", "Stage2", "Stage2"},         {8, 2, true, "BossMap_Frog", "Stage8", "Stage7", "Stage7"},
        {8, 2, true, "BossMap_Prince", "Stage8", "Stage8", "Stage7"}, {9, 0, false, "", "Stage9", "Stage9", "Camp"},
        {13, 0, true, "", "Stage12", "Stage12", "Stage10"},     {14, 0, false, "", "Stage12", "Stage12", "Stage10"}};
    for (auto& [stage, branch, isBoss, room, now, ended, before] : cases) {
        grid.selectedStage = stage, grid.intersection = branch, grid.isBossMap = isBoss, managers.name = room;
        EXPECT_EQ(ui->GetStageText(), name(now)) << stage;
        EXPECT_EQ(ui->GetStageTextResult(), name(ended)) << stage << room;
        EXPECT_EQ(ui->GetPrevStageText(), name(before)) << stage;
    }
    arcade.played = ArcadeMode::RageModeAbyss;
    EXPECT_EQ(ui->GetStageTextResult(), name("StageArcadeRageAbyss"));
}

TEST_F(UIManagerTest, ItemsHavePictures) {
    struct Case { ItemType item; int value; const char* picture; } cases[] = {
        {ItemType::Gold, 5, "Item_Gold"}, {ItemType::Gold, 6, "Item_Gold_1"}, {ItemType::Gold, 101, "Item_Gold_3"}, {ItemType::Heart, 3, "Item_Heart_2"},
        {ItemType::BuffDebuff, 2, "Alter_Lightning"}, {ItemType::BuffDebuff, -1, ""}, {ItemType::StoneH, 0, "Item_StoneH"}, {ItemType::Total, 0, ""}};
    for (auto& [item, value, picture] : cases) EXPECT_EQ(ui->GetItemSprite(item, value).Name(), picture);
    for (ItemType item : Kinds<ItemType>()) EXPECT_TRUE(Sprite::Exists(ui->GetItemSprite(item, 1).Name())) << Name(item);
    EXPECT_EQ(ui->GetEssenceSprite(NeedEssence::MonsterEssence4).Name(), "Item_MonsterEssence4");
}

TEST(StatLine, MarksItsLastChangeForASecond) {
    Object::Make("Managers").Add<StringManager>();
    StatLine attack, rate, shards;
    EXPECT_EQ(attack.Text(100), "100");
    EXPECT_EQ(attack.Text(120), "120 <color=green>+20</color>");
    Clock::time += 0.9;
    EXPECT_EQ(attack.Text(120), "120 <color=green>+20</color>");
    Clock::time += 0.2;
    EXPECT_EQ(attack.Text(120), "120");
    rate.Text(100, "%");
    EXPECT_EQ(rate.Text(87.65f, "%"), "87.65% <color=red>-12.35%</color>");
    EXPECT_EQ(shards.Text(0), "0");
    EXPECT_EQ(shards.Text(3), "3") << "from nothing is no change";
    EXPECT_EQ(shards.Text(5), "5 <color=green>+2</color>");
}
