#include <gtest/gtest.h>

#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Hooks.h"
#include "engine/Layers.h"
#include "engine/ObjectReader.h"

namespace {

struct Part {
    FIELD(int, size);
    FIELD(std::string, word, "none");
};

struct Reader : Component {
    FIELD(int, number, 1);
    FIELD(Ref<Object>, target, nullptr);
    FIELD(Ref<Reader>, other, nullptr);
    FIELD(std::vector<Ref<Object>>, list, {});
    FIELD(std::vector<Part>, parts, {});
    FIELD(LayerMask, mask, {});
};
COMPONENT(Reader);

struct Heir : Reader {};
COMPONENT(Heir);

struct Strict : Component {
    FIELD(float, needed);
};
COMPONENT(Strict);

const ShortElement shortReader("reader", "Reader number=7", [](Loading&, Value& element, bool) { SetAttribute(element, "tag", "Box"); });
const ObjectFiles lines("Line/", "lines/", ".txt", [](Loading&, const Value& file) {
    Value object{"object", "", file.line, {}};
    ComponentOf(object, "Reader").parts.push_back({"number", file.text, file.line, {}});
    return object;
});

constexpr auto beast = R"(
    <object name="Beast" layer="Enemy" tag="Enemy" scale="2">
        <Reader number="2" target="Hand" other="Beast"/>
        <object name="Body"> <Reader/> <Reader/> <object name="Hand"/> </object>
    </object>)";

// "Root(Reader 3) > Body, Arm": names, what is switched off, numbers.
std::string Text(const Object& object) {
    std::string text = object.name;
    if (!object.ActiveSelf()) text += "-";
    for (auto& component : object.Components())
        if (auto reader = dynamic_cast<Reader*>(component.get())) text += "(" + std::to_string(reader->number) + ")";
    if (object.ChildCount() == 0) return text;
    text += "[";
    for (int i = 0; i < object.ChildCount(); ++i) text += (i ? " " : "") + Text(object.Child(i));
    return text + "]";
}

// Gives each text a key of its own, since templates are kept.
AssetHandle Load(const std::string& text) {
    static int count = 0;
    std::string key = "Test" + std::to_string(++count);
    PutContent("templates/" + key + ".xml", text);
    return Assets::Load(key);
}

TEST(Content, TemplatesAreMadeOfObjectsUsesAndRepeats) {
    PutContent("templates/Beast.xml", beast);
    PutContent("lines/Five.txt", "<line>5</line>");

    struct Case { const char *text, *objects; } cases[] = {
        {"<object name='A'/>", "A"},
        {"<object name='A' active='false'> <object name='B'/> <Reader number='3'/> </object>", "A-(3)[B]"},
        {"<use template='Beast' name='B'/>", "B(2)[Body(1)(1)[Hand]]"},
        {"<use template='Beast' name='Beast'> <Reader number='9'/> <object name='Body'> <Reader number='4'/> <Reader number='5'/> </object> </use>",
         "Beast(9)[Body(4)(5)[Hand]]"},
        {"<use template='Beast' name='Beast'> <Heir/> </use>", "Beast(2)[Body(1)(1)[Hand]]"},
        {"<use template='Beast' name='Beast'> <add in='Body/Hand'> <object name='Torch'/> </add> <object name='Body/Hand' active='false'/> </use>",
         "Beast(2)[Body(1)(1)[Hand-[Torch]]]"},
        {"<object name='A'> <repeat count='3' as='n'> <object name='Slot {n}'> <Reader number='1{n}'/> </object> </repeat> </object>",
         "A[Slot 0(10) Slot 1(11) Slot 2(12)]"},
        {"<object name='A'> <repeat each='Up Down' as='way'> <object name='{way}'/> </repeat> </object>", "A[Up Down]"},
        {"<reader name='Short'> <object name='Child'/> </reader>", "Short(7)[Child]"},
        {"<reader name='Short' number='8'/>", "Short(8)"},
        {"<use template='Line/Five' name='Five'/>", "Five(5)"},
    };
    for (const Case& test : cases) EXPECT_EQ(Text(*Load(test.text).Template()), test.objects) << test.text;

    PutContent("templates/Kinds/Wolf.xml", "<use template='Beast'/>");
    EXPECT_EQ(Assets::Template("Kinds/Wolf").name, "Wolf") << "called as its own file is";
}

TEST(Content, ReferencesMeanTheNearestOfThatName) {
    PutContent("templates/Beast.xml", beast);
    AssetHandle handle = Load(R"(
        <object name="Room">
            <use template="Beast" name="Left"/>
            <use template="Beast" name="Right"> <Reader mask="Player, Trap" list="Left, Right/Body"/> </use>
            <object name="Hand"> <Reader target="." other="Left" list="Left/*"/> </object>
            <object name="Maker"> <Reader target="Beast"/> <Reader list="Beast, Left"> <parts><part size="3"/></parts> </Reader> </object>
        </object>)");
    Object& room = *handle.Template();
    for (const char* name : {"Left", "Right"}) {
        Ref<Object> animal = room.Child(name);
        EXPECT_EQ(animal->Find<Reader>()->target, animal->Child("Body/Hand")) << name;
        EXPECT_EQ(animal->Find<Reader>()->other, animal->Find<Reader>()) << name << ": by the name it has in its template";
        EXPECT_EQ(animal->layer, Layers::Number("Enemy"));
        EXPECT_EQ(animal->Child("Body/Hand")->layer, Layers::Number("Enemy")) << "a layer counts for all below";
    }
    using List = std::vector<Ref<Object>>;
    Ref<Reader> right = room.Child("Right")->Find<Reader>(), hand = room.Child("Hand")->Find<Reader>();
    EXPECT_EQ(right->list, (List{room.Child("Left"), room.Child("Right/Body")}));
    EXPECT_TRUE(right->mask.Has(Layers::Number("Trap")) && !right->mask.Has(Layers::Number("Enemy")));
    EXPECT_EQ(hand->target, room.Child("Hand"));
    EXPECT_EQ(hand->list, List{room.Child("Left/Body")});
    EXPECT_EQ(room.Child("Maker")->Find<Reader>()->target, &Assets::Template("Beast"));

    AssetHandle named = Load(R"(<object name="Book"> <Reader/> <object name="A"> <object name="target"/> </object>
                                <object name="list"> <object name="B"/> <object name="C"/> </object> </object>)");
    Ref<Reader> book = named.Template()->Find<Reader>();
    EXPECT_EQ(book->target, named.Template()->Child("A/target")) << "found by the field's own name";
    EXPECT_EQ(book->list, (List{named.Template()->Child("list/B"), named.Template()->Child("list/C")}));

    Object& copy = room.Copy();
    EXPECT_EQ(copy.Child("Hand")->Find<Reader>()->other, copy.Child("Left")->Find<Reader>());
    EXPECT_FALSE(copy.IsTemplate());
    copy.Destroy();
    Ref<Object> templateRoot = &room;
    handle.Release();
    EXPECT_FALSE(templateRoot);
}

TEST(Content, MistakesAreToldWithFileAndLineAndTheRestIsRead) {
    PutContent("templates/Wrong.xml", "<object name='Wrong'>\n<Reader number='x'/> </object>");
    PutContent("templates/Circle.xml", "<object name='Circle'> <use template='Circle'/> </object>");
    struct Case { const char *text, *problem; } cases[] = {
        {"<object name='A'>\n <Reader colour='3'/> </object>", "content/templates/Case.xml:2: Reader has no field colour"},
        {"<object>\n\n <Strict/> </object>", "content/templates/Case.xml:3: Strict needs needed"},
        {"<object> <Reader number='3.5'/> </object>", "content/templates/Case.xml:1: not a number: 3.5"},
        {"<object> <Reader target='Nobody'/> </object>", "content/templates/Case.xml:1: no such object: Nobody"},
        {"<object name='A'> <object name='B'/> <Reader other='B'/> </object>", "content/templates/Case.xml:1: has no component of the right class: B"},
        {"<object> <Reader list='A, Nobody'/> </object>", "content/templates/Case.xml:1: no such object: A"},
        {"<object> <Raeder/> </object>", "content/templates/Case.xml:1: no component class or element Raeder"},
        {"<object colour='3'/>", "content/templates/Case.xml:1: an object has no colour"},
        {"<object layer='Nowhere'/>", "content/templates/Case.xml:1: no layer Nowhere"},
        {"<object tag='Nothing'/>", "content/templates/Case.xml:1: no tag Nothing"},
        {"<use template='Nothing'/>", "content/templates/Case.xml:1: no template Nothing (templates/Nothing.xml)"},
        {"<use template='Circle'/>", "content/templates/Circle.xml:1: Circle can't be a part of itself"},
        {"<use template='Wrong'/>", "content/templates/Wrong.xml:2: not a number: x"},
        {"<use template='Wrong'> <object name='Bdoy'/> </use>", "content/templates/Case.xml:1: the template has no Bdoy; new objects belong into <add>"},
        {"<object>\n <Reader> </object>", "content/templates/Case.xml:2: Start-end tags mismatch"},
        {"<Reader/>", "content/templates/Case.xml:1: a template is an <object>, not a <Reader>"},
    };
    for (const Case& test : cases) {
        PutContent("templates/Case.xml", test.text);
        Loading loading;
        Object* root = ObjectReader::ReadTemplate(loading, "Case", [](Object&) {});
        if (root) Hooks::Discard(*root);
        EXPECT_EQ(loading.problems.empty() ? "none" : loading.problems.front(), test.problem) << test.text;
    }
    EXPECT_THROW(Assets::Load("Nothing"), KeyNotFoundError);
    EXPECT_THROW(Load("<object>"), FormatError);
}

}  // namespace
