#include <gtest/gtest.h>

#include "engine/Allocations.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/ObjectReader.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

namespace {

class CoinBox : public Component {
public:
    void Take(int count) { taken += count; }
    OPERATIONS(Take);
    FIELD(Ref<Text>, amount);
    FIELD(std::vector<Ref<Button>>, coins, {});
    FIELD(int, taken, 0);
};
COMPONENT(CoinBox);

std::vector<std::string> ProblemsOf(const std::string& panel) {
    PutContent("panels/Case.xml", panel);
    Loading loading;
    Object* root = ObjectReader::ReadTemplate(loading, "Panels/Case", [](Object&) {});
    if (root) Hooks::Discard(*root);
    return loading.problems;
}

Object& Show(const std::string& name, const std::string& panel) {
    PutContent("panels/" + name + ".xml", panel);
    Object& root = Object::Make("Canvas");
    root.Add<RectTransform>();
    root.Add<Canvas>();
    return Assets::Template("Panels/" + name).Copy(&root);
}

}  // namespace

TEST(Panel, NamedElementsAreTheFieldsAndButtonsCallTheOperations) {
    Object& panel = Show("CoinBox", R"(
        <panel taken="5">
            <text name="amount" text="0"/>
            <row name="coins"> <repeat count="2" as="n"> <button name="Coin {n}" click="Take 1{n}"/> </repeat> </row>
            <button name="Far" click="CoinBox.Take 100"/>
        </panel>)");
    auto box = panel.Find<CoinBox>();
    ASSERT_TRUE(box) << "the class bears the file's name";
    EXPECT_EQ(box->amount->Get(), "0");
    ASSERT_EQ(box->coins.size(), 2u);
    box->coins[1]->Press();
    panel.Child("Far")->Find<Button>()->Press();
    EXPECT_EQ(box->taken, 116);
}

TEST(Panel, StylesFillWhatAnElementLeavesOut) {
    PutContent("styles.xml", R"(<styles>
        <style name="text" fontSize="5" bold="true"/>
        <style name="Big" base="text" fontSize="9"/>
        <style name="button" size="30 10" sprite="White"> <text name="Label" text="{says}"/> <image name="Icon" sprite="{icon}"/> </style>
        <style name="box"> <column name="Inner"> <content/> </column> </style>
        <style name="Goods" tall="7" size="{wide} {tall}"> <repeat each="{of}" as="one"> <text text="{one}!"/> </repeat> </style>
    </styles>)");
    Object& panel = Show("Styled", R"(<panel>
        <text name="A"/> <text name="B" style="Big" bold="false"/>
        <button name="C" says="Hello" anchor="StretchTop" margin="4 2"/> <box name="D"> <text name="E"/> </box>
        <box name="F" style="Goods" wide="9" of="Ham Egg"/>
    </panel>)");
    PutContent("styles.xml", ReadContent("../content/styles.xml"));
    auto text = [&](const char* path) { return panel.Child(path)->Find<Text>(); };
    EXPECT_TRUE(text("A")->fontSize == 5 && text("A")->bold);
    EXPECT_TRUE(text("B")->fontSize == 9 && !text("B")->bold);
    EXPECT_EQ(text("C/Label")->text, "Hello");
    EXPECT_FALSE(panel.Child("C/Icon")) << "for one without an icon";
    EXPECT_EQ(panel.Child("C")->Find<RectTransform>()->size, (Vec2{-8, 10})) << "as wide as its parent, as high as the style says";
    EXPECT_TRUE(text("D/Inner/E"));
    const Object& goods = *panel.Child("F");
    EXPECT_EQ(goods.Find<RectTransform>()->size, (Vec2{9, 7}));
    ASSERT_EQ(goods.Children().size(), 2u);
    EXPECT_EQ(goods.Child(1).Find<Text>()->text, "Egg!");
}

TEST(Panel, MistakesAreTold) {
    TextTable::Find = [](std::string_view key) -> const std::string* {
        static const std::string text = "Yes";
        return key == "Yes" ? &text : nullptr;
    };
    struct Case { const char *panel, *problem; } cases[] = {
        {"<panel> <text key='Yes' anchor='Top' margin='1'/> </panel>", ""},
        {"<panel>\n <text key='Yse'/> </panel>", "content/panels/Case.xml:2: the text table has no Yse"},
        {"<panel>\n <text style='Tilte'/> </panel>", "content/panels/Case.xml:2: no style Tilte in styles.xml"},
        {"<panel> <text anchor='Middle'/> </panel>", "content/panels/Case.xml:1: no anchor Middle"},
        {"<panel> <image sprite='UI_Buton'/> </panel>", "content/panels/Case.xml:1: no picture UI_Buton"},
        {"<panel> <button click='Take 3'/> </panel>", "content/panels/Case.xml:1: no operation Take 3 in the classes above"},
        {"<panel> <button click='CoinBox.Tkae'/> </panel>", "content/panels/Case.xml:1: no operation CoinBox.Tkae"},
        {"<panel class='CoinBox'> <text name='amount'/> <button click='Take much'/> </panel>", "content/panels/Case.xml:1: not a number: much"},
        {"<panel class='CoinBox'/>", "content/panels/Case.xml:1: CoinBox needs amount"},
        {"<panel class='CoinBxo'/>", "content/panels/Case.xml:1: no component class CoinBxo"},
        {"<panel> <txet/> </panel>", "content/panels/Case.xml:1: no component class or element txet"},
    };
    for (auto& [panel, problem] : cases) {
        const auto problems = ProblemsOf(panel);
        EXPECT_EQ(problems.empty() ? "" : problems.front(), problem) << panel;
    }
    PutContent("styles.xml", "<styles> <style name='Ring'> <box style='Ring'/> <box style='Ring'/> </style> </styles>");
    EXPECT_THROW(ProblemsOf("<panel> <box style='Ring'/> </panel>"), FormatError);
}

// Looks at a window of one pixel for each unit.
TEST(Panel, IsDrawnInOrderCutByMasksAndCostsNothingWhenNothingChanges) {
    Screen::Open(244, 256, true);
    Object::Make("Camera").Add<Camera>().background = Color{0, 0, 1, 1};
    Object& panel = Show("Drawn", R"(<panel anchor="Stretch">
        <image name="Red" sprite="White" colour="#ff0000" size="40 40"/>
        <mask size="20 20"> <image name="Green" sprite="White" colour="#00ff00" size="100 100"/> </mask>
        <group name="Faint" at="0 60"> <image sprite="White" colour="#ffffff" size="10 10"/> </group>
        <column at="0 -60" size="100 50"> <repeat count="6" as="n"> <text name="Text {n}" size="100 8" style="Number"/> </repeat> </column>
        <bar at="0 90" value="0.5"/> <scroll at="0 -100" size="50 20"> <repeat count="20"> <button text="Yes"/> </repeat> </scroll>
    </panel>)");
    auto colour = [](float x, float y) {  // from the middle of the canvas
        Screen::Draw();
        const auto rgba = Screen::Capture({{122 + x, 128 + y}, {1, 1}}).rgba;
        return std::string{"-r"[rgba[0] > 127], "-g"[rgba[1] > 127], "-b"[rgba[2] > 127]};
    };
    Engine::Frame(0.02);
    EXPECT_EQ(colour(0, 0), "-g-");
    EXPECT_EQ(colour(15, 0), "r--") << "beyond the mask";
    EXPECT_EQ(colour(70, 0), "--b");
    EXPECT_EQ(colour(75, 0), "---") << "the bar beside the design";
    EXPECT_EQ(colour(0, 60), "rgb");
    panel.Child("Faint")->Find<CanvasGroup>()->alpha = 0;
    EXPECT_EQ(colour(0, 60), "--b");
    panel.Child("Red")->SetAsLastSibling();
    EXPECT_EQ(colour(0, 0), "r--");

    std::vector<Ref<Text>> texts = panel.AllBelow<Text>();
    auto run = [&](int frames) {
        const auto before = allocations.count;
        for (int i = 0; i < frames; ++i) {
            if (i % 6 == 0) for (auto& text : texts) text->Set(i * 37 % 1000);
            Engine::Frame(1 / 60.0);
        }
        return allocations.count - before;
    };
    run(120);
    EXPECT_EQ(run(60), 0) << "with all texts written ten times a second";
    Screen::Close();
}
