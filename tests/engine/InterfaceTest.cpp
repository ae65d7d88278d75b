#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

using enum Input::Phase;
using enum PointerEvents::Kind;

namespace {

// An interface made by hand, on the window that the game is drawn for, and a finger on it.
class InterfaceTest : public testing::Test {
protected:
    void SetUp() override {
        Screen::Resize(540, 960);
        canvas = &Make<Canvas>("Canvas", nullptr, {}, {});
    }
    template <class T>
    T& Make(const char* name, Object* parent, Vec2 at, Vec2 size) {
        Object& object = Object::Make(name, parent);
        auto& rect = object.Add<RectTransform>();
        rect.at = at, rect.size = size;
        return object.Add<T>();
    }
    Object* Root() { return &canvas->ThisObject(); }

    static void Frames(int count = 1) { for (int i = 0; i < count; ++i) Engine::Frame(0.02); }
    void Finger(Input::Phase phase, Vec2 at) { Input::Finger(0, phase, canvas->ToScreen(at)), Frames(); }
    void Tap(Vec2 at) { Finger(Began, at), Finger(Ended, at); }
    // Notes what an element hears, in one letter each.
    void Note(PointerEvents& events) {
        for (auto kind : {Down, Up, Enter, Exit, Click})
            events.Listen(kind, &events, [this, kind](const Pointer&) { heard += "duexc"[kind]; });
    }
    std::string Heard() { return std::exchange(heard, ""); }

    Canvas* canvas = nullptr;
    std::string heard;
};

}  // namespace

TEST_F(InterfaceTest, PlacesFollowAnchorsParentsAndTweens) {
    auto& bar = *Make<Image>("Bar", Root(), {0, 0}, {0, 20}).Rect();
    bar.Anchors({0, 1}, {1, 1});
    bar.pivot = {0.5f, 1};
    EXPECT_EQ(bar.WorldRect(), (Rectangle{{-72, 108}, {144, 20}}));

    auto& coin = *Make<Image>("Coin", &bar.ThisObject(), {-4, 0}, {10, 10}).Rect();
    coin.Anchors({1, 0.5f}, {1, 0.5f});
    coin.pivot = {1, 0.5f};
    EXPECT_EQ(coin.WorldRect(), (Rectangle{{58, 113}, {10, 10}}));
    bar.size = {-40, 30};
    EXPECT_EQ(coin.WorldRect(), (Rectangle{{38, 108}, {10, 10}})) << "in the frame of the change";

    Object& object = coin.ThisObject();
    object.LocalPosition(object.LocalPosition() + Vec2{0, 5});  // as a tween does
    EXPECT_EQ(coin.AnchoredPosition(), (Vec2{-4, 5}));
    bar.size = {0, 30};
    EXPECT_EQ(coin.WorldRect(), (Rectangle{{58, 113}, {10, 10}}));

    object.SetParent(Root());
    EXPECT_EQ(coin.WorldRect(), (Rectangle{{58, 113}, {10, 10}})) << "another parent, the same place";
    EXPECT_EQ(coin.AnchoredPosition().x, -4);
}

TEST_F(InterfaceTest, CanvasFitsEveryWindow) {
    struct Case { int width, height; Vec2 size; float left; };
    for (auto [width, height, size, left] : {Case{540, 960, {144, 256}, 0}, Case{540, 1200, {144, 320}, 0}, Case{1920, 960, {144, 256}, 690}}) {
        Screen::Resize(width, height);
        EXPECT_EQ(canvas->Size(), size);
        EXPECT_EQ(canvas->ToScreen({-72, 0}), (Vec2{left, static_cast<float>(height) / 2}));
    }
    Screen::Resize(540, 1200);
    Screen::SafeArea({{0, 30}, {540, 1080}});
    canvas->inSafeArea = true;
    EXPECT_EQ(canvas->Size(), (Vec2{144, 288}));
    EXPECT_EQ(canvas->ToScreen({0, 0}), (Vec2{270, 570}));
}

TEST_F(InterfaceTest, ATouchPressesClicksAndLeaves) {
    auto& button = Make<Button>("Buy", Root(), {0, 0}, {40, 20});
    Note(button);
    Tap({5, 5});
    EXPECT_EQ(Heard(), "edu" "cx");
    Finger(Began, {5, 5}), Finger(Moved, {50, 5});
    EXPECT_EQ(Heard(), "edx");
    Finger(Moved, {5, 5}), Finger(Ended, {6, 5});
    EXPECT_EQ(Heard(), "eucx") << "back on it, the release clicks";
    Finger(Began, {5, 5}), Finger(Ended, {50, 5});
    EXPECT_EQ(Heard(), "edxu") << "a release elsewhere doesn't";
    Finger(Began, {19, 5}), Finger(Ended, {23, 5});
    EXPECT_EQ(Heard(), "edu" "cx") << "but a thumb rolls";
    Finger(Began, {50, 5}), Finger(Ended, {5, 5});
    EXPECT_EQ(Heard(), "") << "nor does a press that began elsewhere";
    Input::Mouse(0, true, canvas->ToScreen({5, 5})), Frames(), Input::CancelAll(), Frames();
    EXPECT_EQ(Heard(), "edux") << "a lost focus clicks nothing";
    Finger(Began, {5, 5});
    button.ThisObject().SetActive(false);
    Frames();
    EXPECT_EQ(Heard(), "edx") << "what is hidden under the finger is left, or its popup would stay for ever";
}

TEST_F(InterfaceTest, TapsInHasteSpareWhatTheFirstHasUncoveredOrOpened) {
    auto& buy = Make<Button>("Buy", Root(), {0, 0}, {60, 20});
    auto& close = Make<Button>("Close", Root(), {0, 0}, {40, 20});
    Note(buy);
    close.OnClick(&close, [&] { close.ThisObject().SetActive(false); });
    Tap({5, 0});
    for (int more = 0; more < 4; ++more) Frames(5), Tap({8, 2});
    EXPECT_EQ(Heard(), "");
    Frames(30), Tap({8, 2}), Frames(5), Tap({8, 2});
    EXPECT_EQ(Heard(), "edu" "cx" "edu" "cx") << "he has seen it by now";
    close.ThisObject().SetActive(true);
    Frames(30), Tap({5, 0});
    for (int more = 0; more < 16 && heard.empty(); ++more) Frames(5), Tap({5, 0});
    EXPECT_EQ(Heard(), "edu" "cx") << "nor is anybody deaf to who taps on and on";
    for (auto [pause, place] : {std::pair{30, Vec2{5, 0}}, std::pair{5, Vec2{27, 0}}}) {
        close.ThisObject().SetActive(true);
        Frames(30), Tap({5, 0}), Frames(pause), Tap(place);
        EXPECT_EQ(Heard(), "edu" "cx") << "who takes his time, or touches elsewhere, means it";
    }
    auto& answer = Make<Button>("Answer", Root(), {0, 0}, {60, 20});
    Note(answer);
    answer.ThisObject().SetActive(false);
    buy.OnClick(&buy, [&] { answer.ThisObject().SetActive(true); });
    Frames(30), Finger(Began, {5, 0}), Frames(20), Finger(Ended, {5, 0}), Frames(5), Tap({5, 0});
    EXPECT_EQ(Heard(), "edu" "cx") << "he hasn't read what it asks";
    answer.ThisObject().SetActive(false);
    Frames(5), Tap({5, 0});
    EXPECT_EQ(Heard(), "") << "nor does he buy again behind it";
}

TEST_F(InterfaceTest, WhoOpensAWindowAndKnowsItNeedNotWait) {
    auto& pad = Make<RectTransform>("Pad", Root(), {0, 0}, {70, 30});
    auto& opener = Make<Button>("Opener", &pad.ThisObject(), {-20, 0}, {30, 30});
    Make<Button>("Other", &pad.ThisObject(), {20, 0}, {30, 30});
    auto& window = Make<Image>("Window", Root(), {0, 0}, {144, 200});
    auto& leave = Make<Button>("Leave", &window.ThisObject(), {0, -40}, {30, 30});
    auto& answer = Make<Button>("Answer", &window.ThisObject(), {20, 0}, {30, 30});
    auto& price = Make<Button>("Price", &window.ThisObject(), {-20, 0}, {30, 30});
    Note(answer), Note(price), Note(leave), window.takesTouches = true;
    bool isStep = false;
    opener.OnClick(&opener, [&] {
        if (isStep) Interface::Stepped(pad.ThisObject());
        window.ThisObject().SetActive(true), Interface::Opened(window.ThisObject());
    });
    auto open = [&] { window.ThisObject().SetActive(false), Frames(70), Tap({-20, 0}), Frames(12); };
    open(), Tap({20, 0});
    EXPECT_EQ(Heard(), "edu" "cx");
    open(), Tap({-20, 0});
    EXPECT_EQ(Heard(), "") << "but where his thumb was he may just have tapped on";
    isStep = true;
    open(), Tap({20, 0}), Frames(12), Tap({20, 0});
    EXPECT_EQ(Heard(), "") << "and who was walking may have turned";
    Frames(40), Tap({20, 0}), Tap({20, 0});
    EXPECT_EQ(Heard(), "edu" "cx" "edu" "cx") << "he has seen it by now";
    open(), Tap({0, -40});
    EXPECT_EQ(Heard(), "edu" "cx") << "and beside the pad he has seen it at once";
}

TEST_F(InterfaceTest, WhoTapsOnInHastePressesNothingInAWindowThatHasJustOpened) {
    auto& below = Make<Button>("Below", Root(), {40, 0}, {60, 60});
    auto& window = Make<Image>("Window", Root(), {40, 0}, {60, 200});
    auto& price = Make<Button>("Price", &window.ThisObject(), {0, 0}, {30, 30});
    Note(price);
    window.ThisObject().SetActive(false);
    auto open = [&] { window.ThisObject().SetActive(true), Interface::Opened(window.ThisObject()); };
    Tap({40, 0}), Frames(12), open(), Frames(12), Tap({40, 0});
    EXPECT_EQ(Heard(), "") << "his thumb was on its way";
    Frames(5), Tap({40, 0});
    EXPECT_EQ(Heard(), "") << "and goes on";
    Frames(25), Tap({40, 0});
    EXPECT_EQ(Heard(), "edu" "cx") << "he has seen it by now";
    open(), Frames(5), Tap({40, 0});
    EXPECT_EQ(Heard(), "") << "what he tapped before it opened anew was something else";
    window.ThisObject().SetActive(false), Frames(50);
    below.OnClick(&below, open);
    Tap({40, 0}), Frames(25), Tap({40, 0});
    EXPECT_EQ(Heard(), "edu" "cx") << "who takes his time may answer at once";
    window.ThisObject().SetActive(false), Frames(50);
    Tap({40, 0}), Frames(25), Finger(Began, {30, 0}), Finger(Moved, {50, 0}), Finger(Ended, {50, 0});
    EXPECT_EQ(Heard(), "edux") << "and who swipes on means the hero";
    auto& list = Make<ScrollView>("List", &window.ThisObject(), {0, -50}, {40, 40});
    Make<Button>("Rows", &list.ThisObject(), {0, 0}, {40, 200});
    window.ThisObject().SetActive(false), Frames(50);
    Tap({40, -25}), Finger(Began, {40, -35}), Finger(Moved, {40, -15}), Finger(Ended, {40, -15});
    EXPECT_GT(list.Offset().y, 0) << "but a list follows him at once";
    auto& next = Make<Button>("Next", &window.ThisObject(), {0, 0}, {30, 30});
    next.OnClick(&next, [&] { next.ThisObject().SetActive(false); });
    Frames(50), Tap({40, 0}), Frames(5), Tap({40, 0});
    EXPECT_EQ(Heard(), "") << "what made way for it was something else, too";
}

TEST_F(InterfaceTest, ListenersMayRemoveThemselvesAndTheirButton) {
    auto& button = Make<Button>("Open", Root(), {0, 0}, {40, 20});
    button.OnClick(&button, [&] { heard += 'a', button.ClearClick(); });
    button.OnClick(&button, [&] { heard += 'b'; });
    Tap({0, 0});
    EXPECT_EQ(Heard(), "ab");
    button.ReplaceClick(&button, [&] { heard += 'c', button.ThisObject().Destroy(); });
    Tap({0, 0}), Tap({0, 0});
    EXPECT_EQ(Heard(), "c");
}

TEST_F(InterfaceTest, GroupsSwitchTouchesAndClicksApart) {
    auto& below = Make<Button>("Below", Root(), {0, 0}, {40, 20});
    auto& group = Make<CanvasGroup>("Group", Root(), {0, 0}, {40, 20});
    auto& button = Make<Button>("Above", &group.ThisObject(), {0, 0}, {40, 20});
    below.OnClick(&below, [&] { heard += 'b'; });
    button.OnClick(&button, [&] { heard += 'a'; });
    Tap({0, 0});
    EXPECT_EQ(Heard(), "a");
    group.interactable = false;
    Tap({0, 0});
    EXPECT_EQ(Heard(), "") << "it stops the touch and does nothing";
    group.blocksTouches = false;
    Frames(30), Tap({0, 0});
    EXPECT_EQ(Heard(), "b");
    group.interactable = group.blocksTouches = true, group.alpha = 0;
    Frames(30), Tap({0, 0});
    EXPECT_EQ(Heard(), "a") << "what can't be seen can be touched";
}

TEST_F(InterfaceTest, TheTopmostIsHit) {
    auto& first = Make<Button>("First", Root(), {0, 0}, {40, 20});
    Make<Image>("Picture", Root(), {0, 0}, {40, 20});
    EXPECT_EQ(Interface::Topmost(canvas->ToScreen({0, 0})), Ref(&first.ThisObject())) << "pictures let touches through";
    auto& second = Make<Image>("Second", Root(), {0, 0}, {40, 20});
    second.takesTouches = true;
    EXPECT_EQ(Interface::Topmost(canvas->ToScreen({0, 0}))->name, "Second");
    EXPECT_TRUE(Interface::Buttons().empty());

    Make<Button>("Growing", Root(), {0, 0}, {40, 20}).ThisObject().LocalScale(0);
    EXPECT_EQ(Interface::Topmost(canvas->ToScreen({0, 0})), &second.ThisObject()) << "what has no size yet catches nothing";
    auto& over = Make<Canvas>("Over", &first.ThisObject(), {0, 0}, {40, 20});
    Make<Button>("Third", &over.ThisObject(), {0, 0}, {10, 10});
    over.order = 5;
    EXPECT_EQ(Interface::Topmost(canvas->ToScreen({0, 0}))->name, "Third") << "a canvas with a higher order lies above";
    ASSERT_EQ(Interface::Buttons().size(), 1u);
    EXPECT_EQ(Interface::Buttons()[0].name, "Third");
    EXPECT_FALSE(Interface::Topmost({1, 1}));
}

TEST_F(InterfaceTest, ListsScrollAndDoNotClick) {
    auto& list = Make<ScrollView>("List", Root(), {0, 0}, {60, 40});
    auto& rows = Make<LayoutGroup>("Rows", &list.ThisObject(), {0, 0}, {60, 0});
    rows.fits = true, rows.gap = 0;
    for (int i = 0; i < 10; ++i) {
        auto& row = Make<Button>("Row_#", &rows.ThisObject(), {0, 0}, {60, 10});
        row.OnClick(&row, [this, i] { heard += static_cast<char>('0' + i); });
    }
    Frames();
    EXPECT_EQ(list.Range(), (Vec2{0, 60}));
    Tap({0, 15});
    EXPECT_EQ(Heard(), "0");
    Tap({0, 25});
    EXPECT_EQ(Heard(), "") << "above the list, where the mask cuts";

    Finger(Began, {0, -15}), Finger(Moved, {0, -5}), Finger(Moved, {0, 5});
    EXPECT_EQ(list.Offset().y, 20) << "with the finger, from its first movement";
    Finger(Ended, {0, 15});
    EXPECT_EQ(Heard(), "");
    const float released = list.Offset().y;
    Frames(3);
    EXPECT_GT(list.Offset().y, released) << "it runs on";
    Finger(Began, {0, -15});
    const float caught = list.Offset().y;
    Finger(Moved, {0, -25});
    EXPECT_LT(list.Offset().y, caught) << "a second swipe in haste is one, too";
    Finger(Ended, {0, -35});
    Frames(300);
    EXPECT_LE(list.Offset().y, 60);
    EXPECT_GE(list.Offset().y, 0);

    Object& last = rows.ThisObject().Child(9);
    for (int i = 2; i < 10; ++i) rows.ThisObject().Child(i).SetActive(false);
    Frames(), Finger(Began, {0, 15}), Finger(Ended, {0, 11});
    EXPECT_EQ(Heard(), "0") << "a thumb may roll where nothing can scroll";
    for (int i = 2; i < 10; ++i) rows.ThisObject().Child(i).SetActive(true);

    list.Show(last);
    Frames();
    EXPECT_EQ(list.Offset().y, 60);
    Tap({0, -15});
    EXPECT_EQ(Heard(), "9");
    EXPECT_EQ(Interface::Buttons().back().name, "Row_9");
}

TEST_F(InterfaceTest, AListObeysTheFingerThatHoldsIt) {
    auto& list = Make<ScrollView>("List", Root(), {0, 0}, {60, 40});
    auto& row = Make<Button>("Row", &list.ThisObject(), {0, 0}, {60, 1000});
    row.OnClick(&row, [&] { heard += 'r'; });
    list.Offset({0, 300});
    auto swipe = [&] { Finger(Began, {0, -15}), Finger(Moved, {0, 0}), Finger(Moved, {0, 15}); };

    swipe(), Finger(Ended, {0, 15}), Frames(3);
    Finger(Began, {0, 0});
    const float stopped = list.Offset().y;
    Finger(Ended, {0, 0}), Frames(5);
    EXPECT_EQ(list.Offset().y, stopped);
    EXPECT_EQ(Heard(), "") << "who stops a list chooses nothing of what passes by";
    Tap({0, 0});
    EXPECT_EQ(Heard(), "r");

    swipe(), Frames(15);
    const float held = list.Offset().y;
    Finger(Ended, {0, 15}), Frames(10);
    EXPECT_NEAR(list.Offset().y, held, 1) << "where he has brought it, it stays";

    swipe();
    const float before = list.Offset().y;
    auto second = [&](Input::Phase phase, float y) { Input::Finger(1, phase, canvas->ToScreen({20, y})), Frames(); };
    second(Began, -10), second(Moved, 0), Finger(Moved, {0, 14}), second(Moved, 5);
    EXPECT_EQ(list.Offset().y, before + 15) << "the second thumb leads";
    second(Ended, 5);
    const float left = list.Offset().y;
    Finger(Moved, {0, 10});
    EXPECT_FLOAT_EQ(list.Offset().y, left - 4) << "and leaves it to the first";
    Finger(Ended, {0, 10});

    list.Offset({0, 300});
    auto& cover = Make<Button>("Cover", Root(), {0, 0}, {100, 100});
    Input::Mouse(-1, false, canvas->ToScreen({0, 0})), Input::Wheel(-1), Frames();
    EXPECT_EQ(list.Offset().y, 300) << "the wheel moves nothing that is covered";
    cover.ThisObject().SetActive(false);
    auto& across = Make<ScrollView>("Across", &row.ThisObject(), {0, 180}, {60, 30});
    across.horizontal = true, across.vertical = false;
    Make<Image>("Wide", &across.ThisObject(), {0, 0}, {200, 30});
    Input::Wheel(-0.1f), Frames();
    EXPECT_GT(list.Offset().y, 300);
    EXPECT_EQ(across.Offset().x, 0) << "the list moves, not the row in it";
    across.ThisObject().SetActive(false);

    list.Offset({0, 0});
    Finger(Began, {0, 0}), Finger(Moved, {0, -20}), Finger(Ended, {0, -20});
    const float beyond = list.Offset().y;
    Finger(Began, {0, 0}), Finger(Moved, {0, -4});
    EXPECT_LT(list.Offset().y, beyond / 2) << "caught beyond its edge, it doesn't jump";
    Finger(Ended, {0, -4});
}

// Displays and slow devices tell of a finger that moves every few frames only, and of its lift some frames after its last movement.
TEST_F(InterfaceTest, AListThatIsFlungRunsOnHoweverOftenTheFingerIsHeardOf) {
    auto& list = Make<ScrollView>("List", Root(), {0, 0}, {60, 40});
    Make<Button>("Row", &list.ThisObject(), {0, 0}, {60, 1000});
    auto fling = [&](int frames) {
        list.Offset({0, 300});
        Finger(Began, {0, -18}), Frames(frames - 1);
        for (float y = -18; y < 18;) Finger(Moved, {0, y += 3 * static_cast<float>(frames)}), Frames(frames - 1);
        const float held = list.Offset().y;
        Finger(Ended, {0, 18}), Frames(90);
        return list.Offset().y - held;
    };
    const float smooth = fling(1);
    EXPECT_GT(smooth, 40);
    for (int frames : {2, 3, 4}) EXPECT_NEAR(fling(frames), smooth, smooth / 10) << frames;
}

TEST_F(InterfaceTest, AWindowIsAsHighAsWhatHangsAndWhatStandsInIt) {
    auto& window = Make<LayoutGroup>("Window", Root(), {0, 0}, {100, 1});
    window.flow = "Apart", window.fits = true, window.gap = 3;
    auto place = [&](Vec2 size, float edge, float at) {
        RectTransform& rect = *Make<Image>("Part", &window.ThisObject(), {0, 0}, size).Rect();
        rect.Anchors({0, edge}, {1, edge});
        rect.pivot = {0.5f, edge};
        rect.AnchoredPosition({0, at});
        return Ref(&rect);
    };
    place({0, 20}, 1, -11), place({0, 20}, 0, 6);
    auto more = place({0, 15}, 0, 30);
    auto height = [&] { return Interface::Settle(window.ThisObject()), RectTransform::Of(window.ThisObject())->Rect().size.y; };
    EXPECT_EQ(height(), 31 + 3 + 45);
    more->ThisObject().SetActive(false);
    EXPECT_EQ(height(), 31 + 3 + 26);
}

TEST_F(InterfaceTest, RowsAndGridsPlaceTheirShownChildren) {
    auto& group = Make<LayoutGroup>("Group", Root(), {0, 0}, {100, 50});
    auto places = [&] {
        std::string text;
        Interface::Settle(group.ThisObject());
        for (Object* child : group.ThisObject().Children())
            if (child->ActiveSelf()) {
                const Vec2 at = RectTransform::Of(*child)->WorldRect().min;
                text += std::to_string(int(at.x)) + "," + std::to_string(int(at.y)) + " ";
            }
        return text;
    };
    for (int i = 0; i < 4; ++i) Make<Image>("Item", &group.ThisObject(), {0, 0}, {20, 10});
    EXPECT_EQ(places(), "-50,15 -50,3 -50,-9 -50,-21 ");
    group.flow = "Row", group.gap = 5, group.align = TextAlign::Centre;
    EXPECT_EQ(places(), "-47,-5 -22,-5 2,-5 27,-5 ");
    group.ThisObject().Child(0).SetActive(false);
    EXPECT_EQ(places(), "-35,-5 -10,-5 15,-5 ");
    group.flow = "Grid", group.columns = 2, group.align = TextAlign::TopRight;
    EXPECT_EQ(places(), "5,15 30,15 5,0 ");
}

TEST_F(InterfaceTest, SlidersTogglesAndFieldsWorkByTouchAlone) {
    auto& slider = Make<Slider>("Volume", Root(), {0, 60}, {100, 10});
    Finger(Began, {25, 60});
    EXPECT_FLOAT_EQ(slider.Value(), 0.75f);
    Finger(Moved, {-100, 90}), Finger(Ended, {-100, 90});
    EXPECT_FLOAT_EQ(slider.Value(), 0);

    auto& toggle = Make<Toggle>("Mute", Root(), {0, 30}, {20, 10});
    Tap({0, 30});
    EXPECT_TRUE(toggle.IsOn());
    toggle.interactable = false;
    Tap({0, 30});
    EXPECT_TRUE(toggle.IsOn());

    auto& field = Make<InputField>("Code", Root(), {0, 0}, {60, 10});
    field.limit = 4;
    Tap({0, 0});
    EXPECT_TRUE(InputField::HasFocus());
    Input::Text("가나bcde"), Input::Key("Backspace", true);
    Frames();
    EXPECT_EQ(field.Get(), "가나bc") << "the letter taken back stood beyond the limit";
    Tap({0, 100});
    EXPECT_FALSE(InputField::HasFocus());
    Input::Key("W", true);
    Frames();
    EXPECT_TRUE(Input::IsHeld("W"));
}
