#include <gtest/gtest.h>

#include "engine/Asset.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

TEST(Panel, Look) {
    Screen::Open(540, 960, true);
    Object& root = Object::Make("Canvas");
    root.Add<RectTransform>();
    root.Add<Canvas>();
    PutContent("panels/Look.xml", R"(
<panel anchor="Stretch">
    <image sprite="UI_Panel" at="0 0" size="128 180"/>
    <column at="0 0" size="110 160" gap="4" align="Top">
        <text text="Choose a blessing" size="100 8" style="Title"/>
        <row size="110 16" gap="4" align="Centre"> <button/> <button style="Gold"/> </row>
        <row size="110 16" gap="4" align="Centre"> <button style="Square" icon="UI_Close"/> <button style="Red"/> <button interactable="false" style="Square" icon="UI_Heart"/> </row>
        <slider value="0.3"/>
        <bar value="0.6"/>
        <bar value="0.01" fill="UI_BarFill_Blue" size="34 5.5"/>
        <toggle isOn="true"/>
        <input/>
        <scroll size="100 30"> <repeat count="5" as="n"> <button style="Card" size="90 12"> <text text="Row {n}"/> </button> </repeat> </scroll>
    </column>
</panel>)");
    Object& panel = Assets::Template("Panels/Look").Copy(&root);
    panel.Find<RectTransform>();
    for (int i = 0; i < 3; ++i) Engine::Frame(0.02);
    Screen::Save("/tmp/look.png");
}
