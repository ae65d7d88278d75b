#include <cstdlib>

#include "Play.h"
#include "characters/Player.h"
#include "characters/SwipeDetector.h"
#include "combat/Bless.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/InterfaceTypes.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Allocations.h"
#include "engine/Asset.h"
#include "engine/Content.h"
#include "engine/Input.h"
#include "engine/Store.h"
#include "engine/draw/Camera.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"
#include "ui/Alram.h"
#include "ui/Banner.h"
#include "ui/BlessingRow.h"
#include "ui/BottomMenu.h"
#include "ui/HudPanel.h"
#include "ui/IconEffects.h"
#include "ui/InfoPopup.h"
#include "ui/InventoryPanel.h"
#include "ui/NotePopup.h"
#include "ui/OfferPlate.h"
#include "ui/PausePanel.h"
#include "ui/SpeechPanel.h"
#include "ui/StatPanel.h"
#include "ui/UIManager.h"
#include "world/DamageText.h"
#include "world/Item.h"

namespace {

using nlohmann::json;

// In the camp, as one who has been through the guides. No test here presses a key, except for the back key.
struct Camp : Play {
    explicit Camp(Pictures pictures = Without) : Play(Prepared(), pictures) { Until([&] { return State().value("playing", false) && !services.Game->screenTransitionMask->IsActive(); }); }
    int Y() const { return State()["hero"]["y"]; }
    bool Shows(const std::string& button) const {
        const json buttons = State()["buttons"];
        return std::ranges::any_of(buttons, [&](auto& known) { return known["name"] == button; });
    }
    static Vec2 Place(const std::string& button) {
        for (auto& [name, at, control] : Interface::Buttons())
            if (name == button) return at;
        throw KeyNotFoundError(button);
    }

private:
    static const char* Prepared() {
        for (auto [key, value] : {std::pair{"Tutorial", 4}, {"TutorialDie", 2}, {"SelectedStage", 1}, {"MenuFolded", 0}}) Store::SetInt(key, value);
        return "Game";
    }
};

}  // namespace

TEST(Hud, ShakesTheHpBarWhenTheHeroIsHurt) {
    Camp play;
    const RectTransform& bar = *services.Ui->Hud().hpBar;
    Player& hero = *services.Game->CurPlayer();
    hero.HP(hero.HP() - 1);
    play.Wait(0.1);
    EXPECT_NE(bar.AnchoredPosition(), (Vec2{1, 0}));
    play.Wait(0.6);
    EXPECT_EQ(bar.AnchoredPosition(), (Vec2{1, 0}));
}

// Also where he stands right below the display.
TEST(Hud, LeavesWhatHeLosesAndFindsInSight) {
    Camp play;
    Player& hero = *services.Game->CurPlayer();
    hero.ThisObject().Position(services.Grid->GetNode(4, services.Grid->numOfY - 2)->position);
    hero.HP(hero.HP() - 1);
    Item::HandGold(5);
    play.Wait(0.3);
    const auto numbers = Objects::All<DamageText>();
    ASSERT_EQ(numbers.size(), 2u);
    for (auto& number : numbers) EXPECT_LT(number->ThisObject().Position().y, services.Ui->Hud().LowerEdge());
}

TEST(Hud, ShowsEachPointOfShield) {
    Camp play;
    const Object& icons = *services.Ui->Hud().shieldIcons;
    for (int shield : {3, 7, 1, 0}) {
        services.Game->CurPlayer()->SetShield(shield);
        services.Game->CurPlayer()->HPChange();
        EXPECT_EQ(std::ranges::count_if(icons.Children(), [](Object* icon) { return icon->ActiveSelf(); }), shield);
    }
}

TEST(Hud, SteersTheHeroByTouchAlone) {
    Camp play;
    const int start = play.Y();
    play.Press("SwipeButton_Up").Wait(0.5);
    EXPECT_EQ(play.Y(), start + 1);

    play.Press("Fold").Wait(0.3).Press("Fold").Wait(0.7);
    EXPECT_EQ(Store::GetInt("MenuFolded"), 1) << "no turning round while it slides";
    play.Press("SwipeButton_Down").Wait(0.5);
    EXPECT_EQ(play.Y(), start) << "by the pad over the room";

    play.Press("Fold").Wait(0.7);
    play.Drag(270, 500, 270, 400, 0.1).Wait(0.7);
    EXPECT_EQ(play.Y(), start + 1);
    EXPECT_EQ(Store::GetInt("MenuFolded"), 1) << "who swipes needs no pad";
    play.Press("Fold").Wait(1).Touch(200, 688).Wait(1);
    EXPECT_EQ(Store::GetInt("MenuFolded"), 1);
    EXPECT_EQ(play.Y(), start + 1) << "and who folds the menu by a touch doesn't mean the pad that comes there";

    play.Press("Tab_MonsterBook").Wait(0.7);
    EXPECT_EQ(Store::GetInt("MenuFolded"), 0);
    EXPECT_FALSE(play.Shows("SwipeButton_Up"));
    play.Press("Tab_Controller").Wait(0.1);
    EXPECT_TRUE(play.Shows("SwipeButton_Up"));

    play.Drag(270, 400, 270, 500, 0.1).Wait(0.2).Press("Tab_Inventroy").Wait(1.5);
    EXPECT_EQ(Store::GetInt("MenuFolded"), 0) << "who wants a tab while the menu still folds gets it";
}

// Each thumb comes down before the other has let go.
TEST(Hud, TwoThumbsInTurnLoseNoTap) {
    Camp play;
    const int start = play.Y();
    const Vec2 places[] = {play.Place("SwipeButton_Up"), play.Place("SwipeButton_Down")};
    for (int tap = 0; tap < 8; ++tap) {
        Input::Finger(tap % 2, Input::Phase::Began, places[tap % 2]);
        play.Wait(0.05);
        if (tap > 0) Input::Finger(1 - tap % 2, Input::Phase::Ended, places[1 - tap % 2]);
        play.Wait(0.35);
        EXPECT_EQ(play.Y(), start + (tap % 2)) << tap;  // the tap before this one has counted
    }
    Input::Finger(1, Input::Phase::Ended, places[1]);
    play.Wait(0.4);
    EXPECT_EQ(play.Y(), start);

    Input::Finger(7, Input::Phase::Began, {200, 500});  // one rests on the glass
    play.Wait(0.1).Drag(270, 500, 270, 400, 0.1).Wait(0.7);
    EXPECT_EQ(play.Y(), start + 1);
}

TEST(Hud, AThumbOnThePadMeansWhatItDoes) {
    Camp play;
    const int x = static_cast<int>(play.Place("SwipeButton_Left").x), y = Screen::Height() - static_cast<int>(play.Place("SwipeButton_Up").y);
    const auto left = RectTransform::Of(services.Ui->Get<BottomMenu>().pad->GetSwipeButton("SwipeButton_Left")->ThisObject());
    const int edge = static_cast<int>(Canvas::Of(left->ThisObject())->ToScreen(left->WorldRect().min).x);
    const int middle = Screen::Height() - static_cast<int>(play.Place("SwipeButton_Left").y);
    const int start = play.State()["hero"]["x"];
    play.Drag(x, middle, static_cast<int>(play.Place("SwipeButton_Up").x), y, 0.05).Wait(0.5);
    EXPECT_EQ(play.State()["hero"]["x"], start + 1) << "a swipe from the left button to the upper one";
    struct Case { const char* name; int x, y, right, steps; } cases[] = {
        {"between two buttons, nearer to the left one", x, y, 0, -1}, {"and rolls towards it", x, y, -20, -1}, {"or away", x, y, 20, -1},
        {"on a button's edge, and rolls off", edge + 3, middle, -8, -1}, {"a swipe that begins on a button", edge + 40, middle, 100, 1},
        {"and one that stays on it", edge + 10, middle, 70, 1}, {"a tap that rolls on it", edge + 30, middle, 30, -1},
        {"right beside the pad", edge - 15, middle, 0, -1}};
    for (auto& test : cases) {
        const int before = play.State()["hero"]["x"];
        play.Drag(test.x, test.y, test.x + test.right, test.y, 0.05).Wait(0.5);
        EXPECT_EQ(play.State()["hero"]["x"], before + test.steps) << test.name;
    }
    const json before = play.State()["hero"];
    Script::Do("heard");
    Input::Finger(7, Input::Phase::Began, {static_cast<float>(x), static_cast<float>(Screen::Height() - y)});
    play.Wait(1).Drag(270, 500, 270, 400, 0.1).Wait(1);
    const json after = play.State()["hero"];
    EXPECT_EQ(after["x"], before["x"]) << "it rests there while the other swipes";
    EXPECT_EQ(Script::Do("heard").find("SwordManSkill"), std::string::npos);
    EXPECT_EQ(after["y"], before["y"].get<int>() + 1);
}

// His eyes are on the fight, so one of twenty taps that mean the upper button lands above it, where his blessings are.
TEST(Hud, AThumbAboveThePadMeansItsUpperButton) {
    Camp play;
    const auto up = RectTransform::Of(services.Ui->Get<BottomMenu>().pad->GetSwipeButton("SwipeButton_Up")->ThisObject());
    auto above = [&](float units) { return Canvas::Of(up->ThisObject())->ToScreen(up->WorldRect().Centre() + Vec2{0, units}); };
    auto tap = [&](Vec2 at) { play.Touch(static_cast<int>(at.x), Screen::Height() - static_cast<int>(at.y)).Wait(0.5); };
    const int start = play.Y();
    play.Wait(1);
    tap(above(8.5f));
    EXPECT_EQ(play.Y(), start + 1);
    Bless(AlterType::Fork, AlterType::Thorn, AlterType::Halo, AlterType::Shield, AlterType::Ice, AlterType::Fire, AlterType::Meteor);
    play.Wait(1);
    for (const bool isHasty : {true, false}) {
        play.Press("SwipeButton_Down").Wait(isHasty ? 0.3 : 1);
        const int before = play.Y();
        tap(above(11));
        EXPECT_EQ(play.Y(), before + isHasty);
        EXPECT_NE(IsShown(&services.Ui->Get<InfoPopup>().ThisObject()), isHasty) << "who takes his time reads";
    }
}

TEST(Hud, AThumbOnThePadChargesWhatItMeans) {
    Camp play;
    const auto left = RectTransform::Of(services.Ui->Get<BottomMenu>().pad->GetSwipeButton("SwipeButton_Left")->ThisObject());
    const Rectangle place = left->WorldRect();
    struct Case { const char* name; Vec2 from, swipe, drift; Direction way; bool charges; double rest = 0.05; } cases[] = {  // units, from its lower left corner
        {"a hold", {12, 6}, {0, 0}, {0, 0}, Direction::Left, true},
        {"below the button", {12, -3}, {0, 0}, {0, 0}, Direction::Left, true},
        {"which drifts off its edge", {12, 1}, {0, 0}, {0, -3}, Direction::Left, true},
        {"a swipe that begins there", {20, 6}, {18, 0}, {0, 0}, Direction::Right, true},
        {"or stays on it", {4, 6}, {12, 0}, {0, 0}, Direction::Right, true},
        {"one that begins below it, after a rest", {12, -3}, {18, 0}, {0, 0}, Direction::Right, true, 0.2},
        {"or when the moment has come", {12, -3}, {18, 0}, {0, 0}, Direction::Right, true, 0.8},
        {"one that leaves the button for a moment", {12, 6}, {0, 12}, {0, -12}, Direction::Left, true, 0.4},
        {"a hold that is given up", {12, 6}, {0, 0}, {0, 40}, Direction::Left, false},
        {"also right above the button", {12, 6}, {0, 0}, {0, 12}, Direction::Left, false}};
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        Vec2 at = place.min + test.from;
        auto move = [&](Input::Phase phase, Vec2 by) { Input::Finger(7, phase, Canvas::Of(left->ThisObject())->ToScreen(at += by)); };
        move(Input::Phase::Began, {});
        play.Wait(test.rest);
        move(Input::Phase::Moved, test.swipe);
        play.Wait(0.3);
        move(Input::Phase::Moved, test.drift);
        play.Wait(0.7);
        EXPECT_EQ(services.Game->CurPlayer()->Direction(), test.way);
        move(Input::Phase::Ended, {});
        play.Wait(1);
        EXPECT_EQ(Script::Do("heard").find("SwordManSkill") != std::string::npos, test.charges);
    }
}

TEST(Hud, APressThatBeginsWhileHeIsStunnedMeansWhatItAlwaysDoes) {
    Camp play;
    Player& hero = *services.Game->CurPlayer();
    const Vec2 room{270, 500}, up{0, 80}, corner{play.Place("SwipeButton_Left").x, play.Place("SwipeButton_Up").y};
    struct Case { const char* name; Vec2 from, to, end; double rest; bool steps, casts; } cases[] = {
        {"a thumb that rests beside the pad's buttons", corner, corner, corner, 0.05, false, false},
        {"a finger that leaves a button of the menu", play.Place("Tab_Inventroy"), room, room + up, 0.05, false, false},
        {"a swipe", room, room + up, room + up, 0.05, true, false}, {"one that is held", room, room + up, room + up, 1.5, false, true}};
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        const NodeRef start = hero.ThisNode;
        Script::Do("heard");
        hero.Stun = true;
        Input::Finger(0, Input::Phase::Began, test.from);
        play.Wait(0.05);
        Input::Finger(0, Input::Phase::Moved, test.to);
        play.Wait(0.6);
        hero.Stun = false;
        play.Wait(test.rest);
        Input::Finger(0, Input::Phase::Ended, test.end);
        play.Wait(0.7);
        EXPECT_EQ(hero.ThisNode != start, test.steps);
        EXPECT_EQ(Script::Do("heard").find("SwordManSkill") != std::string::npos, test.casts);
    }
}

// The menu's tabs lie right below it.
TEST(Hud, AThumbInHasteThatSlipsOffThePadKeepsIt) {
    Camp play;
    play.Press("SwipeButton_Up").Wait(0.7);
    const int start = play.Y(), x = static_cast<int>(play.Place("SwipeButton_Down").x);
    const auto tab = RectTransform::Of(*services.Ui->Get<BottomMenu>().tabButtons[Int(UnderPanel::Inventroy)]);
    const int edge = Screen::Height() - static_cast<int>(Canvas::Of(tab->ThisObject())->ToScreen(tab->WorldRect().Max()).y) + 4;
    play.Press("SwipeButton_Down").Wait(0.3).Drag(x, edge, x, edge, 0.05).Wait(0.5);
    EXPECT_EQ(play.Y(), start - 2);
    EXPECT_TRUE(play.Shows("SwipeButton_Down"));
    play.Wait(0.5).Drag(x, edge, x, edge, 0.05).Wait(0.5);
    EXPECT_EQ(play.Y(), start - 2);
    EXPECT_FALSE(play.Shows("SwipeButton_Down")) << "who takes his time means the tab";
    play.Press("Tab_Controller").Wait(1);
    play.Press("Fold").Wait(1).Press("SwipeButton_Down").Wait(0.3).Press("Tab_Inventroy").Wait(1);
    EXPECT_FALSE(play.Shows("SwipeButton_Down")) << "and so does who meets it in the middle";
    play.Press("Tab_Controller").Wait(1);
    play.Press("SwipeButton_Down").Wait(0.3).Drag(x, edge, x, edge, 0.05).Wait(3);
    services.Game->CurPlayer()->Frozen = true;
    play.Press("SwipeButton_Down").Wait(0.3).Drag(x, edge, x, edge, 0.05).Wait(0.5);
    EXPECT_TRUE(play.Shows("SwipeButton_Down")) << "also while he can't move";
    play.Wait(0.5).Press("Tab_Inventroy").Wait(0.5);
    EXPECT_FALSE(play.Shows("SwipeButton_Down")) << "but then the tab, too, can be meant";
}

// The summon lies where the pad's lower button was.
TEST(Hud, WhoWalksOnByThePadSummonsNobodyUnread) {
    struct Case { const char* name; int right, down, thenRight, thenDown; } cases[] = {  // pixels from the middle of that button
        {"on the button", 0, 0, 0, 0}, {"between two buttons", -61, 10, -61, 10}, {"right below them", 0, 33, 0, 33}, {"on a tab, then on the button", 0, 40, 0, 0}};
    for (auto& test : cases) {
        SCOPED_TRACE(test.name);
        Camp play;
        for (const char* way : {"Right", "Up", "Up", "Up", "Left"}) play.Press("SwipeButton_" + std::string(way)).Wait(0.5);  // above the fire
        const int x = static_cast<int>(play.Place("SwipeButton_Down").x), y = Screen::Height() - static_cast<int>(play.Place("SwipeButton_Down").y);
        auto isSummoned = [&] { return play.State()["roster"]["busy"].get<bool>(); };
        play.Touch(x + test.right, y + test.down).Wait(0.6);
        EXPECT_TRUE(play.Shows("Summon"));
        play.Touch(x + test.thenRight, y + test.thenDown);
        EXPECT_FALSE(isSummoned());
        play.Wait(0.7).Touch(x, y);
        EXPECT_TRUE(isSummoned()) << "who has read it may";
    }
}

TEST(Hud, WhoSwipesToTheFireAndKnowsItChoosesAtOnce) {
    for (auto [x, y] : {std::pair{300, 620}, {215, 782}}) {  // in the room, and between the pad's buttons
        Camp play;
        play.Drag(300, 620, 300, 530, 0.1).Wait(1).Drag(x, y, x, y - 90, 0.1).Wait(0.5).Press("Hero_SoulHunter").Wait(0.1);  // where the upper button was
        EXPECT_EQ(play.State()["roster"]["shown"], "SoulHunter");
    }
}

TEST(Hud, WhoShootsStopsOnceTheThumbHasLeftItsButton) {
    Camp play;
    services.Game->SwitchPlayer(PlayerType::Archer);
    const int before = play.Y();
    const Vec2 up = play.Place("SwipeButton_Up");
    Input::Finger(0, Input::Phase::Began, up);
    play.Wait(0.5);
    EXPECT_TRUE(services.Input->isLongDistanceAttack);
    Input::Finger(0, Input::Phase::Moved, {up.x, up.y + 90});
    play.Wait(0.1);
    Input::Finger(0, Input::Phase::Ended, {up.x, up.y + 90});
    play.Wait(1.5);
    EXPECT_FALSE(services.Input->isLongDistanceAttack);
    EXPECT_EQ(play.Y(), before);
    play.Press("SwipeButton_Down").Wait(0.5);
    EXPECT_EQ(play.Y(), before - 1) << "and he listens again";
}

TEST(Hud, APanelStopsWhatItsFileSays) {
    struct Case { const char* holds; bool walks, charges, folds; } cases[] = {
        {"", true, true, true}, {"Steps", false, true, true}, {"Charge", true, false, true}, {"Menu", true, true, false}, {"Steps, Charge, Menu", false, false, false}};
    Camp play;
    Object& place = *services.Ui->commonDim->Parent();
    const int start = play.Y();
    for (auto& test : cases) {
        SCOPED_TRACE(test.holds);
        const std::string name = std::string("Holds ") + test.holds;
        PutContent("panels/" + name + ".xml", std::string("<popup anchor='Top' size='9 9'> <popup size='9 9' holds='") + test.holds + "'/> </popup>");
        Popup& popup = *Assets::Template("Panels/" + name).CopyInactive(&place).Find<Popup>();
        popup.Open();

        const int y = play.Y();
        const Vec2 button = play.Place(y == start ? "SwipeButton_Up" : "SwipeButton_Down");
        Input::Finger(0, Input::Phase::Began, button);
        play.Wait(0.4);
        EXPECT_EQ(services.Game->CurPlayer()->skillGauge->IsActive(), test.charges);
        Input::Finger(0, Input::Phase::Ended, button);
        play.Wait(0.5);
        EXPECT_EQ(play.Y() != y, test.walks);

        play.Press("Fold").Wait(0.7);
        EXPECT_EQ(services.Ui->IsMenuFolded, test.folds);
        EXPECT_EQ(popup.ThisObject().IsActive(), test.folds) << "the button leads back instead";
        if (test.folds) {
            EXPECT_EQ(play.Shows("SwipeButton_Up"), test.walks) << "of use only to who may walk";
            popup.Close();
            play.Wait(0.04);
            EXPECT_EQ(play.Shows("SwipeButton_Up"), test.walks) << "not before it has gone";
            play.Wait(0.1);
            EXPECT_TRUE(play.Shows("SwipeButton_Up"));
            play.Press("Fold").Wait(0.7);
        }
    }
}

TEST(Hud, TheBagShowsWhatIsNewAndWhatIsOwned) {
    Camp play;
    auto bag = [] { return services.Ui->Get<InventoryPanel>().slots; };
    auto isMarked = [] { return services.Ui->Get<BottomMenu>().tabButtons[Int(UnderPanel::Inventroy)]->Child("New")->IsActive(); };
    EXPECT_FALSE(isMarked());
    services.Inventory->AddItem(InventoryItemType::MonsterEssence1, 2500);
    EXPECT_TRUE(isMarked());
    play.Press("Tab_Inventroy").Wait(0.7);
    EXPECT_FALSE(isMarked());
    EXPECT_EQ(bag()->ChildCount(), 28);
    EXPECT_EQ(bag()->Child(2).Child("Item")->Child("Count")->Find<Text>()->Get(), "X 2.5K") << "after the first keys and hourglasses";
    EXPECT_FALSE(bag()->Child(3).Child("Item")->ActiveSelf());
    const RectTransform& slot = *RectTransform::Of(bag()->Child(0));
    const Vec2 corner = Canvas::Of(slot.ThisObject())->ToScreen(slot.WorldRect().min + Vec2{1, 1});
    play.Touch(static_cast<int>(corner.x), Screen::Height() - static_cast<int>(corner.y)).Wait(0.5);
    EXPECT_TRUE(IsShown(&services.Ui->Get<InfoPopup>().ThisObject())) << "a thumb hits the slot, not the picture in it";

    services.Game->arcadeCoinTime = services.ServerTime->ServerTimeNow() + (2 * 3600 + 309.5);
    services.Inventory->SetItem(InventoryItemType::ArcadeCoin, 2);
    play.Wait(0.2);
    EXPECT_FALSE(isMarked()) << "it came into the open bag";
    bag()->Child(3).Child("Item")->Find<PointerEvents>()->Raise(PointerEvents::Enter, {});
    EXPECT_NE(services.Ui->Get<InfoPopup>().text->Get().find("0:05:09"), std::string::npos);

    auto locked = [&] { return std::ranges::count_if(bag()->Children(), [](Object* slot) { return slot->Child("Lock")->ActiveSelf(); }); };
    services.Ui->Get<InventoryPanel>().PurchaseInventorySlot(2);
    EXPECT_EQ(bag()->ChildCount() - locked(), 30);
    EXPECT_EQ(locked(), 6);
    services.Ui->Get<InventoryPanel>().PurchaseInventorySlot(3);
    EXPECT_EQ(bag()->ChildCount() - locked(), 33);
    EXPECT_EQ(locked(), 9) << "a whole row more once there is less than one";
}

TEST(Hud, ThePadSuitsOneHandOrSmallOnes) {
    Camp play;
    Infomation& profile = *services.Progression;
    auto& pad = *services.Ui->Get<BottomMenu>().pad;
    const Vec2 change = Canvas::Of(pad.ThisObject())->ToScreen(pad.Change->Beside<RectTransform>()->WorldRect().Centre());
    auto hold = [&](double seconds) { play.Drag(static_cast<int>(change.x), 960 - static_cast<int>(change.y), static_cast<int>(change.x), 960 - static_cast<int>(change.y), seconds); };
    hold(1);
    EXPECT_FALSE(profile.ControllerMiniMode()) << "too short";
    hold(2.2);
    EXPECT_TRUE(profile.ControllerMiniMode());

    play.Press("Pause").Wait(0.4).Press("Tab_Play").Press("OneHandMode").Press("Continue").Wait(0.4);
    const int size = profile.ControllerSize();
    play.Press("Reverse").Press("Ratio").Wait(0.1);
    EXPECT_EQ(profile.ControllerDir(), 1);
    EXPECT_EQ(profile.ControllerSize(), (size + 1) % 3);
    const int start = play.Y();
    play.Press("SwipeButton_Up").Wait(0.5);
    EXPECT_EQ(play.Y(), start + 1);
}

TEST(Pause, StopsTimeAndEndsInEachWay) {
    Camp play;
    auto goOn = [&](const char* button) { play.Press(button); };
    for (int way = 0; way < 4; ++way) {
        SCOPED_TRACE(way);
        way % 2 ? play.Key("Escape") : play.Press("Pause");
        EXPECT_EQ(Clock::timeScale, 0);
        play.Key("Escape").Wait(0.4);
        EXPECT_EQ(Clock::timeScale, 0) << "not while it still opens";
        EXPECT_FALSE(play.Shows("SwipeButton_Up"));
        if (way == 0) goOn("Continue");
        if (way == 1) play.Key("Escape");
        if (way == 2) play.Touch(270, 930);  // beside it
        if (way == 3) {
            play.Press("Leave").Wait(0.4);
            EXPECT_FALSE(play.Shows("Continue"));
            play.Press("Cancel").Wait(0.4).Press("Continue");
        }
        play.Wait(0.4);
        EXPECT_EQ(Clock::timeScale, 1);
        EXPECT_TRUE(play.Shows("SwipeButton_Up"));
    }
}

// His thumb meets the fading dim first, then the pad.
TEST(Pause, WhoHurriesOnByThePadStepsAtOnce) {
    Camp play;
    const int x = static_cast<int>(play.Place("SwipeButton_Up").x), y = Screen::Height() - static_cast<int>(play.Place("SwipeButton_Up").y), before = play.Y();
    play.Press("Pause").Wait(1).Press("Continue").Wait(0.1).Touch(x, y).Wait(0.25).Touch(x, y).Wait(0.5);
    EXPECT_EQ(play.Y(), before + 1);
}

TEST(Pause, KeepsWhatIsSet) {
    Camp play;
    play.Press("Pause").Wait(0.4);
    play.Press("Music").Press("MusicVolume").Press("ResetEffectsVolume").Press("Tab_Play").Press("DamageNumbers").Press("Tab_Language").Press("Language_Korea").Wait(0.1);
    EXPECT_TRUE(Store::GetBool("MusicMute"));
    EXPECT_FALSE(Store::GetBool("DisplayDMG", true));
    EXPECT_EQ(Store::GetInt("SelectedLanguage"), Int(LanguageCode::Korea));
    EXPECT_EQ(services.Ui->Get<PausePanel>().goToCampButtonText->Get(), "게임 종료");
    EXPECT_EQ(services.Ui->Get<PausePanel>().languages.size(), Kinds<LanguageCode>().size());
}

TEST(Pause, ReturnUsesAGiftCode) {
    Camp play;
    play.Press("Pause").Wait(0.4).Press("Tab_Account").Press("GiftCode");
    Input::Text("GIFT24");
    play.Key("Return").Wait(0.4);
    EXPECT_TRUE(services.Ui->Get<NotePopup>().ThisObject().IsActive()) << "it is worth nothing";
    EXPECT_TRUE(services.Ui->Get<PausePanel>().ThisObject().IsActive());
}

TEST(Alert, ReturnAnswersAtOnce) {
    Camp play;
    bool isAnswered = false;
    services.Alert->Open([&] { isAnswered = true; }, "?", 2);
    play.Wait(1).Key("Return").Wait(0.1);  // nothing was drawn meanwhile
    EXPECT_TRUE(isAnswered);
}

// Synergies first, then what works, not what only waits. Icons that play go again.
TEST(Hud, ShowsWhatHeHoldsAndWhenItActs) {
    Camp play;
    auto& row = services.Ui->Get<BlessingRow>();
    auto playing = [] { return std::ranges::count_if(services.Ui->Get<IconEffects>().icons->Children(), [](Object* icon) { return icon->ActiveSelf(); }); };
    Bless(AlterType::Ice, AlterType::Ice, AlterType::Fire);
    services.Buffs->ActivateSynergy(SynergyType::FireSword);
    play.Wait(0.2);
    std::vector<std::string> seen;
    for (Object* icon : row.icons->Children()) if (icon->ActiveSelf()) seen.emplace_back(icon->Find<Image>()->sprite.Name());
    EXPECT_EQ(seen, (std::vector<std::string>{"Synergy_FireSword", "Alter_Ice", "Alter_Fire"}));
    PointerEvents& synergy = *row.IconOf(SynergyType::FireSword)->Find<PointerEvents>();
    synergy.Raise(PointerEvents::Enter, {});
    play.Wait(0);
    EXPECT_EQ(services.Ui->Get<InfoPopup>().text->Get(), services.Strings->GetString("SynergyType_FireSword_Info"));
    synergy.Raise(PointerEvents::Exit, {});
    EXPECT_EQ(row.IconAt(2), row.IconOf(AlterType::Fire));
    EXPECT_EQ(playing(), 2) << "over the hero, and over its icon";
    play.Wait(1.5);
    EXPECT_EQ(playing(), 0);
    Bless(AlterType::Fork);
    services.Buffs->ShowAtWork(AlterType::Fork);
    play.Wait(0.2);
    EXPECT_TRUE(std::ranges::any_of(services.Ui->Get<IconEffects>().icons->Children(), [&](Object* icon) {
        return icon->ActiveSelf() && (icon->Position() - RectTransform::Of(*row.IconOf(AlterType::Fork))->WorldRect().Centre()).Length() < 1;
    })) << "over an icon that has just come";

    using enum AlterType;
    Bless(Spear, Candle, Boots, Heart, Glass, Move, Charm, Halo);
    play.Wait(0.2);
    auto list = row.Beside<ScrollView>();
    list->Offset(list->Range());
    EXPECT_GT(list->Offset().x, 0);
    while (services.Buffs->run.slots.size() > 3) services.Buffs->AlterOff(3);
    play.Wait(0.2);
    EXPECT_EQ(list->Offset().x, 0) << "he could not roll back any more";
}

TEST(Hud, CostsNothingWhileNothingChanges) {
    Camp play;
    services.Ui->Get<StatPanel>().ShowStat(true);
    play.Wait(1);
    auto& ui = *services.Ui;
    for (int i = 0; i < 3; ++i) ui.Get<StatPanel>().Refresh(), ui.Get<BottomMenu>().Refresh(), ui.Hud().Refresh();
    const auto before = allocations.count;
    for (int i = 0; i < 10; ++i) ui.Get<StatPanel>().Refresh(), ui.Get<BottomMenu>().Refresh(), ui.Hud().Refresh(), ui.OnTick();
    EXPECT_EQ(allocations.count, before);
}

TEST(Pause, LeadsOutOfARunAfterAQuestion) {
    Camp play;
    auto isIn = [&](const char* room) { return play.State()["playing"] && play.State()["room"]["name"] == room; };
    for (const char* way : {"Left", "Up", "Up", "Up", "Right", "Up", "Up"}) play.Press(std::string("SwipeButton_") + way).Wait(0.5);
    for (int i = 0; i < 5 && isIn("Camp"); ++i) play.Press("SwipeButton_Up").Wait(1);  // the gate opens first
    play.Until([&] { return isIn("Start"); });
    play.Key("Escape").Wait(0.4).Press("Leave").Wait(0.4);
    EXPECT_EQ(play.State()["panels"].size(), 2u);
    play.Press("GiveUp");
    EXPECT_EQ(play.State()["hero"]["hp"], 0);
    play.Until([&] { return play.State().contains("ending") && play.State()["ending"]["open"]; }).Press("ToCamp");
    play.Until([&] { return isIn("Camp"); }, 30);
    EXPECT_TRUE(play.State()["panels"].empty() && play.Shows("SwipeButton_Up"));
}

// News come while he fights, where his thumb may be.
TEST(Hud, ASwipeMayBeginOnNews) {
    Camp play;
    services.Ui->Get<BottomMenu>().SwipeButtonOnOff();  // now they lie right above the pad
    play.Wait(1);
    services.Ui->EnemyLevelUp(MonsterType::Slime, 1);
    play.Wait(0.5);
    const RectTransform& strip = *services.Ui->Get<Banner>().strip;
    const Vec2 middle = Canvas::Of(strip.ThisObject())->ToScreen(strip.WorldRect().Centre());
    const int x = static_cast<int>(middle.x), y = Screen::Height() - static_cast<int>(middle.y), before = play.State()["hero"]["x"], row = play.Y();
    play.Drag(x - 50, y, x + 50, y, 0.1).Wait(0.5);
    EXPECT_EQ(play.State()["hero"]["x"], before + 1);
    EXPECT_FALSE(IsShown(&services.Ui->Get<InfoPopup>().ThisObject())) << "it would hide the fight from who only passes there";
    const Vec2 corner = Canvas::Of(strip.ThisObject())->ToScreen({strip.WorldRect().Max().x - 6, strip.WorldRect().min.y + 1.5f});
    play.Touch(static_cast<int>(corner.x), Screen::Height() - static_cast<int>(corner.y)).Wait(0.5);
    EXPECT_EQ(play.Y(), row) << "who reads them takes no step";
    EXPECT_TRUE(IsShown(&services.Ui->Get<InfoPopup>().ThisObject()));
    for (const double hold : {0.4, 0.6}) {
        Input::Finger(7, Input::Phase::Began, corner);
        play.Wait(hold);
        EXPECT_FALSE(services.Game->CurPlayer()->skillGauge->IsActive()) << "and charges nothing";
        Input::Finger(7, Input::Phase::Ended, corner);
        play.Wait(0.5);
        EXPECT_EQ(play.Y(), row) << hold;
    }
}

// The pad over the room hides neither news nor his values, and a thumb needn't meet its buttons' middles.
TEST(Hud, LeavesRoomToThumbsAndNews) {
    enum Layout { Usual, Mini, LeftHand, RightHand };
    Camp play;
    BottomMenu& menu = services.Ui->Get<BottomMenu>();
    services.Ui->Get<StatPanel>().ShowStat(true);
    for (const bool isFolded : {false, true}) {
        if (isFolded) play.Press("Fold").Wait(1);
        for (Layout layout : {Usual, Mini, LeftHand, RightHand}) {
            SCOPED_TRACE(layout);
            Infomation::ControllerMiniMode = layout == Mini;
            Infomation::OneHandMode = layout >= LeftHand;
            services.Progression->ControllerDir(layout == RightHand);
            menu.UpdateControllerVisibility();
            services.Ui->EnemyLevelUp(MonsterType::Slime, 1);
            play.Wait(0.5);
            const ControllerPad& pad = isFolded ? *menu.externalPad : *menu.pad;
            const Rectangle up = RectTransform::Of(pad.GetSwipeButton("SwipeButton_Up")->ThisObject())->WorldRect(),
                            left = RectTransform::Of(pad.GetSwipeButton("SwipeButton_Left")->ThisObject())->WorldRect();
            EXPECT_GE(services.Ui->Get<Banner>().strip->WorldRect().min.y, up.Max().y);
            const Rectangle values = RectTransform::Of(services.Ui->Get<StatPanel>().ThisObject())->WorldRect();
            EXPECT_TRUE(values.min.y >= up.Max().y || (layout < LeftHand && values.Max().x <= left.min.x));
            const Vec2 corner = Canvas::Of(pad.ThisObject())->ToScreen({left.Centre().x, up.Centre().y});
            const json before = play.State()["hero"];
            play.Touch(static_cast<int>(corner.x), Screen::Height() - static_cast<int>(corner.y)).Wait(0.6);
            EXPECT_EQ(play.State()["hero"]["x"], before["x"].get<int>() - 1) << play.State()["hero"];
            play.Key("Right").Wait(4);
        }
    }
}

TEST(Hud, NoGuideSpeaksOverTheHero) {
    Camp play;
    Player& hero = *services.Game->CurPlayer();
    SpeechPanel& speech = services.Ui->Get<SpeechPanel>();
    services.Ui->Get<BottomMenu>().SwipeButtonOnOff();  // else there is place enough below the room
    for (int y : {1, 2, 3, 5, 8}) {
        const NodeRef cell = services.Grid->GetNode(4, y);
        hero.TryTransferNodeOccupancy(cell);
        hero.ThisObject().Position(cell->position);
        play.Wait(1);
        speech.Open(Speaker::Narrator);
        const float stands = Canvas::Of(speech.ThisObject())->ToCanvas(services.Game->mainCamera->ToScreen(cell->position)).y;
        const Rectangle words = RectTransform::Of(*speech.places[Int(Speaker::Narrator)])->WorldRect();
        EXPECT_TRUE(stands < words.min.y || stands > words.Max().y) << y << ": " << words.min.y << " < " << stands << " < " << words.Max().y;
    }
}

TEST(Hud, OffersToSkipAGuide) {
    Camp play;
    services.Grid->selectedStage = 0;
    services.Inventory->SetItem(InventoryItemType::SilverKey, 5);
    play.Wait(0.2);
    EXPECT_FALSE(play.Shows("Skip")) << "nobody speaks";
    services.Ui->Get<SpeechPanel>().Open(Speaker::Narrator);
    play.Wait(0.2).Press("Skip").Wait(0.1);
    EXPECT_EQ(Clock::timeScale, 0);
    play.Press("Cancel").Wait(0.1);
    EXPECT_EQ(Clock::timeScale, 1);
    play.Press("Skip").Press("Confirm").Until([&] { return Store::GetInt("TutorialSkip") == 1 && play.State()["playing"]; });
    EXPECT_FALSE(play.Shows("Skip"));
    EXPECT_EQ(play.State()["items"]["SilverKey"], 5) << "it gives him three, but takes none";
}

// PICTURES=folder tests --gtest_filter='Hud.Pictures' draws the running game in several windows and two languages.
TEST(Hud, Pictures) {
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    struct Window { const char* name; int width, height; Rectangle safe; };
    const Window windows[] = {{"", 540, 960, {}}, {"_long", 540, 1200, {{0, 50}, {540, 1070}}}, {"_wide", 1000, 960, {}}};
    for (auto& window : windows) {
        for (LanguageCode language : {LanguageCode::USA, LanguageCode::Korea}) {
            Store::Close();  // each begins with the usual settings
            Camp play(Play::With);
            Screen::Open(window.width, window.height, true);
            Screen::SafeArea(window.safe);
            services.Progression->SelectedLanguage(language);
            auto& ui = *services.Ui;
            ui.StageNameSet();
            auto shot = [&](const char* what) { play.Shot(std::string(folder) + "/" + what + window.name + (language == LanguageCode::Korea ? "_ko" : "") + ".png"); };
            play.Wait(0.2);
            shot("camp");

            auto& buffs = *services.Buffs;
            Bless(AlterType::Lightning, AlterType::Ice, AlterType::Fire, AlterType::Boots, AlterType::CreditCard);
            buffs.ActivateSynergy(SynergyType::FireSword);
            play.Wait(0.7);
            shot("synergy");
            buffs.CreditCardDamage(7);
            ui.SetShieldIndicators(4);
            play.Press("Stats");
            HudPanel& hud = ui.Hud();
            hud.bossHPGaugeObject->SetActive(true);
            hud.bossHPGauge->Value(0.7f);
            ui.Get<OfferPlate>().Tell({{InfoOf(AlterType::Lightning), "Soul Shield 2/2"}, {InfoOf(AlterType::Fork), "", false}}, {5, 8});
            hud.hitAlertImage->colour = white;
            play.Wait(0.2);
            shot("fight");
            hud.hitAlertImage->colour = clear;
            ui.Get<BottomMenu>().SwipeButtonOnOff();
            play.Wait(1);
            shot("folded");
            ui.Get<BottomMenu>().SwipeButtonOnOff();
            play.Wait(1).Press("Stats").Press("Pause").Wait(0.4).Press("Tab_Play").Press("OneHandMode").Press("Continue").Wait(0.4);
            shot("one_hand");
            play.Press("Reverse").Press("Ratio").Wait(0.2);
            Input::Finger(0, Input::Phase::Began, Canvas::Of(ui.ThisObject())->ToScreen(RectTransform::Of(*ui.Get<BlessingRow>().IconAt(1))->WorldRect().Centre()));
            play.Wait(0.4);
            shot("info");
            Input::Finger(0, Input::Phase::Ended, {});
            play.Key("Escape").Wait(0.5);
            shot("pause");
            play.Key("Escape").Wait(0.5);
            services.Alert->Open({}, services.Strings->GetString("GiveUpQuestion"), 2);
            play.Wait(0.5);
            shot("alert");
            services.Alert->Close();
        }
    }
    Screen::SafeArea({});
}
