#include <fmt/core.h>
#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Error.h"
#include "engine/Layers.h"
#include "engine/Utf.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/Pages.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Tilemap.h"
#include "engine/draw/WorldText.h"
#include "engine/ui/Canvas.h"

namespace {

const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

// A window of 90 x 160 pixels that shows 9 x 16 units around the origin.
class Drawing : public testing::Test {
protected:
    static void SetUpTestSuite() { Screen::Open(90, 160, true); }
    static void TearDownTestSuite() { Screen::Close(); }

    Drawing() : camera(Object::Make("Camera").Add<Camera>()) {
        camera.ThisObject().tag = "MainCamera";
        camera.background = black;
    }

    static SpriteRenderer& Box(Vec2 at, Color colour, int order = 0, const char* layer = "Default") {
        auto& box = Object::Make("Box").Add<SpriteRenderer>();
        box.ThisObject().Position(at);
        box.sprite = "White", box.colour = colour, box.sortingOrder = order, box.sortingLayer = layer;
        return box;
    }

    // The colour at a place in the world, as a word where it is a plain one.
    std::string At(Vec2 place) {
        Screen::Draw();
        const Vec2 pixel = camera.ToScreen(place);
        const auto rgba = Screen::Capture({pixel, {1, 1}}).rgba;
        auto has = [&](std::size_t i) { return rgba[i] > 200 ? 2 : rgba[i] > 30 ? 1 : 0; };
        switch (has(0) * 100 + has(1) * 10 + has(2)) {
            case 0: return "black";
            case 200: return "red";
            case 20: return "green";
            case 2: return "blue";
            case 222: return "white";
            case 111: return "grey";
            default: return fmt::format("{} {} {}", rgba[0], rgba[1], rgba[2]);
        }
    }

    Camera& camera;
};

TEST_F(Drawing, LiesOverEachOtherByLayerThenOrderThenBirth) {
    auto& first = Box({0, 0}, red, 5);
    EXPECT_EQ(At({0, 0}), "red");
    Box({0, 0}, green, 5);
    EXPECT_EQ(At({0, 0}), "green");  // made later
    first.sortingOrder = 6;
    EXPECT_EQ(At({0, 0}), "red");
    Box({0, 0}, blue, -100, "Particle");
    EXPECT_EQ(At({0, 0}), "blue");

    first.SortingLayer("Particle");
    first.ThisObject().SetActive(false);
    first.ThisObject().SetActive(true);  // back from a pool: its place is the same
    first.sortingOrder = -100;
    EXPECT_EQ(At({0, 0}), "blue");
}

TEST_F(Drawing, LooksChangeWhatIsSeenAndNothingElse) {
    auto& box = Box({0, 0}, red);
    box.pose.flash = 1;
    EXPECT_EQ(At({0, 0}), "white");
    box.pose = {};
    box.pose.offset = {2, 0};
    EXPECT_EQ(At({0, 0}) + At({2, 0}), "blackred");
    box.flipX = true;  // what lunges to the left, lunges to the right
    EXPECT_EQ(At({2, 0}) + At({-2, 0}), "blackred");
    box.pose = {};

    box.material = Material::Named("Flat")->Copy();
    box.material->Colour("_Color", green);
    EXPECT_EQ(At({0, 0}), "green");
    EXPECT_EQ(box.colour, red);
    EXPECT_EQ(Material::Named("Flat")->Colour("_Color"), white);  // the copy is private
    EXPECT_THROW(box.material->Number("Colour", 1), KeyNotFoundError);

    box.material = Material::Named("Hole")->Copy();
    box.drawSize = {4, 8};
    for (auto [size, middle, edge] :
         {std::tuple(0.0f, "red", "red"), {0.4f, "black", "red"}, {1.0f, "black", "black"}}) {
        box.material->Number("_CircleHole_Size_1", size);
        EXPECT_EQ(At({0, 0}), middle) << size;
        EXPECT_EQ(At({1.9f, 3.9f}), edge) << size;
    }
}

TEST_F(Drawing, CamerasShowTheirPartOfTheWorldInTheirPartOfTheWindow) {
    EXPECT_EQ(camera.ToScreen({0, 0}), (Vec2{45, 80}));
    EXPECT_EQ(camera.ToScreen({4.5f, 8}), (Vec2{90, 160}));
    camera.ThisObject().Position({10, 0});
    camera.size = 4;
    EXPECT_EQ(camera.ToWorld({0, 160}), (Vec2{7.75f, 4}));
    EXPECT_EQ(camera.Sees(), (Rectangle{{7.75f, -4}, {4.5f, 8}}));

    auto& map = Object::Make("MapCamera").Add<Camera>();
    map.ThisObject().Position({10, 0});
    map.depth = 1, map.background = blue, map.viewportMin = {0.5f, 0.5f}, map.viewportSize = {0.5f, 0.5f};
    map.layers = {"Enemy"};
    Box({10, 0}, red).ThisObject().layer = Layers::Number("Enemy");
    Box({10, 0}, green, 1);
    EXPECT_EQ(At({10, -0.3f}), "green");
    Screen::Draw();
    const auto pixel = Screen::Capture({map.ToScreen({10, 0}), {1, 1}}).rgba;
    EXPECT_EQ(std::vector(pixel.begin(), pixel.end() - 1), (std::vector<unsigned char>{255, 0, 0}));
}

TEST_F(Drawing, ALargerWindowIsFilled) {
    Box({0, 0}, red).drawSize = {9, 16};
    Screen::Resize(180, 320);
    EXPECT_EQ(camera.ToScreen({4.5f, 8}), (Vec2{180, 320}));
    EXPECT_EQ(At({-4.4f, -7.9f}) + At({4.4f, 7.9f}), "redred");
    Screen::Resize(90, 160);
    EXPECT_EQ(At({4.4f, 7.9f}), "red");
}

// Large windows read packed pictures, small ones halves of them.
TEST_F(Drawing, PicturesLookTheSameInAnyWindow) {
    Box({0, 0}, white).sprite = "SwordMan";
    Box({-2, 0}, white).sprite = "Camp_Floor_Moss_0";
    Box({2, 0}, white).sprite = "Effect_Glow";
    Box({0, -3}, white);
    auto seen = [](int width) {  // the colours of squares, half a unit wide
        Screen::Resize(width, width * 16 / 9);
        for (int i = 0; i < 2; ++i) Pages::ForgetUnseen();  // those of the window before
        Screen::Draw();
        const int side = width / 18;
        std::vector<int> colours;
        for (int row = 9; row < 20; ++row)
            for (int column = 3; column < 15; ++column) {
                const auto rgba = Screen::Capture({Vec2{static_cast<float>(column), static_cast<float>(row)} * static_cast<float>(side), Vec2{1, 1} * static_cast<float>(side)}).rgba;
                for (std::size_t part : {0u, 1u, 2u}) {
                    int sum = 0;
                    for (std::size_t i = part; i < rgba.size(); i += 4) sum += rgba[i];
                    colours.push_back(sum * 4 / static_cast<int>(rgba.size()));
                }
            }
        return colours;
    };
    const auto small = seen(540), large = seen(1080);
    for (std::size_t i = 0; i < small.size(); ++i) EXPECT_NEAR(small[i], large[i], 4) << i;
    EXPECT_GT(std::ranges::max(small), 200);
    EXPECT_EQ(seen(1080), large);
    Screen::Resize(90, 160);
}

TEST_F(Drawing, ALowFrameHasTheSidesOfATallOne) {
    Screen::Resize(1080, 1920);
    auto& frame = Box({0, 0}, white);
    frame.sprite = "UI_TabSelected";
    frame.ThisObject().LocalScale(1.0f / 15);  // a pixel of the picture is one of the window
    auto side = [&](float height) {
        frame.drawSize = {30, height};
        Screen::Draw();
        return Screen::Capture({camera.ToScreen({-1, 0}), {16, 1}}).rgba;
    };
    const auto tall = side(20), low = side(11);
    EXPECT_GT(std::ranges::max(tall), 200);
    for (std::size_t i = 0; i < tall.size(); ++i) EXPECT_NEAR(tall[i], low[i], 12) << i;
    Screen::Resize(90, 160);
}

TEST_F(Drawing, ThePictureOfBeforeIsNotDrawnAgain) {
    auto& box = Box({0, 0}, red);
    auto isDrawn = [] {
        Screen::Draw(false);
        Screen::Present();
        return Screen::DrawCalls() > 0;
    };
    EXPECT_TRUE(isDrawn());
    EXPECT_FALSE(isDrawn());
    EXPECT_EQ(At({0, 0}), "red");  // who looks at it gets it all the same
    isDrawn();
    box.colour = green;
    EXPECT_TRUE(isDrawn());
    EXPECT_FALSE(isDrawn());
    camera.background = blue;
    EXPECT_TRUE(isDrawn());
}

// On a very large screen.
TEST_F(Drawing, APaintedPictureThatIsTooLargeLosesItsEdges) {
    constexpr int side = 1200;
    std::vector<std::uint32_t> rgba(side * side, 0xff0000ff);
    for (std::size_t i = 0; i < rgba.size(); ++i)
        if (i % side >= side / 2) rgba[i] = 0xffff0000;
    auto& box = Box({0, 0}, white);
    box.sprite = Sprite::Painted("Wide", side, side, rgba.data());
    box.ThisObject().LocalScale(8);
    EXPECT_EQ(At({-0.2f, 3}) + At({0.2f, 3}) + At({-0.2f, -3}) + At({0.2f, -3}), "redblueredblue");
}

TEST_F(Drawing, LightOpensTheDarknessAndEyesShineThroughIt) {
    Box({0, 0}, white).drawSize = {20, 20};
    Box({-3, 6}, red).ThisObject().layer = Layers::Number("Eye");
    auto& night = Object::Make("Night").Add<Camera>();
    night.isLight = true;
    EXPECT_EQ(At({0, 0}) + At({-3, 6}), "blackred");
    auto& light = Object::Make("Light").Add<Light>();
    light.glow = 0;
    EXPECT_EQ(At({0, 0}) + At({2, 0}) + At({3, 6}), "whitegreyblack");
    light.ThisObject().LocalScale(0.2f);  // a candle
    for (int width : {400, 90}) {
        Screen::Resize(width, 160);
        EXPECT_EQ(At({0, 0}), "white") << width;
    }
    light.ThisObject().LocalScale(20);  // the whole room
    EXPECT_EQ(At({3, 6}), "white");
    light.ThisObject().SetActive(false);
    night.Enabled(false);
    EXPECT_EQ(At({0, 0}), "white");
}

TEST_F(Drawing, TilesAreKnownByTheirCell) {
    auto& map = Object::Make("Map").Add<Tilemap>();
    map.SetTile(1, 2, "White");
    map.SetTile(-1, 3, "Dungeon_Floor_0");
    map.SetTile(0, 2, "Dungeon_Floor_0");
    EXPECT_EQ(At({1.4f, 2.4f}) + At({1.6f, 2}), "whiteblack");
    EXPECT_EQ(map.Tile(0, 2).Name() + map.Tile(2, 2).Name(), "Dungeon_Floor_0");
    map.SetTile(1, 2, nullptr);
    EXPECT_EQ(At({1, 2}), "black");
    EXPECT_EQ(map.Cells(), (Rectangle{{-1, 2}, {2, 2}}));
}

TEST_F(Drawing, TextsAreSeenInTheirColours) {
    auto& text = Object::Make("Text").Add<WorldText>();
    text.text = "<color=red>\u25a0</color>\u25a0", text.size = 4, text.outline = 0;  // two black squares
    const float side = text.Measure().x / 4;
    const std::string left = At({-side, 0}), right = At({side, 0});
    EXPECT_EQ(right, "white");
    EXPECT_TRUE(left.starts_with("255 ")) << left;
}

TEST_F(Drawing, AFigureAmongThePanelsFadesWithThem) {
    Object& canvas = Object::Make("Canvas");
    canvas.Add<Canvas>();
    auto& group = canvas.Add<CanvasGroup>();
    Object& figure = Box({48, 0}, white).ThisObject();  // two thirds to the right edge, and far outside the world's window
    figure.SetParent(&canvas);
    figure.LocalScale(20);
    EXPECT_EQ(At({3, 0}), "white");
    group.alpha = 0.4f;
    EXPECT_EQ(At({3, 0}), "grey");
}

TEST(Texts, BreakWhereTheirLanguageDoes) {
    struct Case { const char* text; float width; int lines, characters; };
    for (const Case& each : std::vector<Case>{
             {"", 20, 0, 0},
             {"one two", 0, 1, 7},
             {"one two", 20, 2, 7},
             {"one\ntwo\n", 0, 3, 6},
             {"incomprehensibilities", 20, 4, 21},                       // longer than a line: anywhere
             {"<size=200%>a</size> <#ff0000>b</color><i>", 0, 1, 6},     // what is no tag is text
             {"\uc131\uacf5 \uc2e4\ud328", 14, 2, 5},                    // Korean: between words
             {"\u6210\u529f\u5931\u6557", 14, 2, 4},                     // Chinese: between letters
             {"\u6210\u529f\u3002\u5931\u6557", 14, 3, 5}}) {        // but no line begins with a full stop
        TextLayout layout;
        layout.Set(each.text, {.size = 8, .width = each.width});
        EXPECT_EQ(layout.Lines(), each.lines) << each.text;
        EXPECT_EQ(layout.Characters(), each.characters) << each.text;
        if (each.width > 0) EXPECT_LE(layout.Size().x, each.width) << each.text;
    }
    // Where the second line begins, in characters, and how many letters are seen
    struct Cut { const char* text; float width; int at, seen; };
    for (const Cut& each : {Cut{"Nah-/Fernkampf", 50, 5, 14},               // after what joins two words
                            {"ein 2-fach", 30, 4, 9},                       // but not behind a number
                            {"Schild\u00adkr\u00f6te", 34, 6, 12},         // a soft hyphen is seen where it cuts
                            {"Schild\u00adkr\u00f6te", 200, 0, 11},        // and nowhere else
                            {"\u6bcf\u96943\u79d2", 18, 2, 4},            // number and unit stay together
                            {"\u6642\u6642\u3005", 14, 1, 3}}) {          // no line begins with a sign of repetition
        TextLayout layout;
        layout.Set(each.text, {.size = 8, .width = each.width});
        auto second = std::ranges::find_if(layout.Glyphs(), [&](const Glyph& glyph) { return glyph.at.y < layout.Glyphs()[0].at.y; });
        EXPECT_EQ(second == layout.Glyphs().end() ? 0 : second->character, each.at) << each.text;
        EXPECT_EQ(static_cast<int>(layout.Glyphs().size()), each.seen) << each.text;
    }
    TextLayout layout;
    EXPECT_TRUE(layout.Set("same", {}));
    EXPECT_FALSE(layout.Set("same", {}));
    EXPECT_TRUE(layout.Set("same", {.bold = true}));
    Fonts::Language("ja");
    EXPECT_TRUE(layout.Set("same", {.bold = true}));  // other letters
    // Japanese and Chinese lines end with a phrase, if that costs no line: "敵が|凍る。" and not "敵が凍|る。"
    struct Phrase { const char *language, *text; int at; };
    for (auto [language, text, at] : {Phrase{"ja", "敵が凍る。", 2}, {"ja", "敵が凍る。敵が凍る。", 3}, {"zh-CN", "快躲。冻住。", 3}}) {
        Fonts::Language(language);
        layout.Set(text, {.size = 8, .width = 30});
        EXPECT_EQ(std::ranges::find_if(layout.Glyphs(), [&](const Glyph& glyph) { return glyph.at.y < layout.Glyphs()[0].at.y; })->character, at) << text;
    }
}

TEST(Texts, LeaveNoShortWordAloneOnTheLastLine) {
    constexpr const char* damage = "All monsters in the room share the damage you do.";
    struct Case { const char *language, *text; float width; bool isTyped; const char* last; };
    for (auto [language, text, width, isTyped, last] : std::vector<Case>{
             {"en", damage, 78, false, "you do."},
             {"en", damage, 152, false, "damage you do."},                   // one isn't enough
             {"en", damage, 152, true, "do."},
             {"en", "So do\nyou.", 152, false, "you."},
             {"ja", "敵をすべて貫く。じっとしていると姿が消える。", 134, false, "姿が消える。"},
             {"zh-CN", "攻击有概率恢复生命。每多一副尖牙，概率", 114, false, "每多一副尖牙，概率"}}) {
        Fonts::Language(language);
        TextLayout layout, filled;
        layout.Set(text, {.size = 8, .width = width, .isTyped = isTyped});
        filled.Set(text, {.size = 8, .width = width, .isTyped = true});
        const auto begin = std::ranges::find(layout.Glyphs(), layout.Glyphs().back().at.y, [](const Glyph& glyph) { return glyph.at.y; });
        EXPECT_EQ(layout.Glyphs().end() - begin, std::ranges::count_if(ToCharacters(last), [](char32_t c) { return c != U' '; })) << last;
        EXPECT_EQ(layout.Lines(), filled.Lines()) << last;
    }
    Fonts::Language("en");
}

struct Listener : Component {
    void Stop() { ++stops; }
    int stops = 0;
};
COMPONENT(Listener);

TEST(Particles, TellOnceWhenTheLastHasGone) {
    for (ParticleRecipe recipe : All<ParticleRecipe>()) {
        auto& effect = Object::Make("Effect").Add<ParticleSystem>();
        auto& listener = effect.ThisObject().Add<Listener>();
        effect.recipe = recipe;
        effect.Stopped.Add(&listener, &Listener::Stop);
        auto pass = [&](float seconds) {
            for (Clock::delta = 0.05f; seconds > 0; seconds -= Clock::delta) ParticleSystem::UpdateAll();
        };
        pass(0.2f);
        EXPECT_TRUE(effect.IsPlaying() && listener.stops == 0) << Name(recipe);
        pass(1.5f);
        EXPECT_TRUE(!effect.IsPlaying() && listener.stops == 1) << Name(recipe);

        effect.loop = true;
        effect.Play();
        pass(3);
        EXPECT_TRUE(effect.IsPlaying() && listener.stops == 1) << Name(recipe);
        effect.Stop();
        pass(1);
        EXPECT_EQ(listener.stops, 2) << Name(recipe);
    }
}

// A warning doesn't go out for a moment, at whatever rate the pictures come.
TEST(Particles, ThatLoopAreSeenInEveryFrame) {
    for (float rate : {30.0f, 60.0f, 75.0f, 90.0f, 120.0f}) {
        auto& sign = Object::Make("Sign").Add<ParticleSystem>();
        sign.recipe = ParticleRecipe::Mark, sign.count = 1, sign.seconds = 0.3f, sign.loop = true;
        sign.Play();
        int unseen = 0;
        Clock::delta = 1 / rate;
        for (int frame = 0; frame < 600; ++frame) ParticleSystem::UpdateAll(), unseen += sign.Bounds().size == Vec2{};
        EXPECT_EQ(unseen, 0) << rate;
    }
}

}  // namespace
