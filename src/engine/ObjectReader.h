#pragma once

#include "engine/Fields.h"

// How files write objects. Scenes stand in content/scenes/, templates in content/templates/:
//
//     <scene>
//         <object name="Game" tag="GameController" at="3 4" turn="90" scale="1.5" layer="UI" active="false" persistent="true">
//             <GardenShop startMonth="2" camera="Main Camera" prices="10, 20, 50">      a component, by the name of its class
//                 <shelves> <shelf name="Top" pots="6"/> <shelf name="Low"/> </shelves>   a field can be an element, too
//             </GardenShop>
//             <object name="Body"> <SpriteRenderer sprite="Tulip" enabled="false"/> </object>
//         </object>
//
//         <use template="Flowers/Tulip" name="Tulip (1)" at="2 2">     a copy of content/templates/Flowers/Tulip.xml, where
//             <Plant height="9"/>                                      what stands here changes what the template says.
//             <Plant_Tulip/>                                           An heir of Plant takes its place and its values.
//             <object name="Body"> <SpriteRenderer colour="#ff0000"/> </object>
//             <add in="Body/Hand"> <object name="Torch"/> </add>       New objects are added, below the template's root
//         </use>                                                       or below the object that `in` names.
//
//         <repeat count="5" as="n"> <use template="Slot" name="Slot {n}"/> </repeat>     n is 0 to 4; from="1": 1 to 5
//         <repeat each="Up Down" as="way"> <object name="Arrow {way}"/> </repeat>
//     </scene>
//
// A template's root is an <object> or <use>; without a name it has that of its file. A layer counts for all below, until
// one of them has its own.
//
// References are names or paths of objects: target="Body", target="Body/Hand", "." for the object itself. The nearest
// counts: below the object, below its parents, in the file; at last "Flowers/Tulip" is the template. A list has commas:
// doors="Left Door, Right Door", or slots="Slots/*" for all that are there. A reference to a component names its object.
// A field that the file leaves out refers to the object below that bears its name, if there is one; a list to all in it.
//
// A file that is wrong in places is read all the same: each problem is noted with its file and line.
class ObjectReader {
public:
    // The root of a template, without a scene: no hook runs and no look-up finds it. None when the file can't be read.
    // `made` gets it before its fields are read, so that templates can refer to each other.
    static Object* ReadTemplate(Loading& loading, std::string_view key, const std::function<void(Object&)>& made);
    static std::vector<Object*> ReadScene(Loading& loading, std::string_view name);

    static bool Exists(std::string_view key);        // a template
    static std::string FileOf(std::string_view key);

    // Reads all templates and scenes there are, for the mistakes in them.
    static std::vector<std::string> CheckAll();

private:
    struct Unread;
    static Object& Build(Loading& loading, const Value& value, Object* parent, int layer, std::vector<Unread>& unread);
    static void ReadAll(Loading& loading, const std::vector<Unread>& unread);
};

// Other files that hold a template, told by how its key starts. The function turns the file into an <object> as above.
//
//     static const ObjectFiles rooms("Map/", "rooms/", ".tmx", &ReadRoom);  // "Map/Hall_2" is content/rooms/Hall_2.tmx
struct ObjectFiles {
    ObjectFiles(const char* start, const char* folder, const char* ending, Value (*read)(Loading&, const Value& file));
    const char *start, *folder, *ending;
    Value (*read)(Loading&, const Value& file);
};

// An element that is short for an object with certain components. Its attributes go to the first of them that has such
// a field, else to the object. What stands in the element stays in the object.
//
//     static const ShortElement row("row", "RectTransform, LayoutGroup flow=Row");
//     <row gap="2"> ... </row>
//
// `prepare` can rewrite the element before that, such as an attribute that stands for several fields. `isNew` is false when
// the element only changes one of a template.
struct ShortElement {
    ShortElement(const char* name, const char* components, void (*prepare)(Loading&, Value& element, bool isNew) = nullptr);
    const char *name, *components;
    void (*prepare)(Loading&, Value& element, bool isNew);
};

// For those who build elements: sets an attribute, and finds a component's element or adds it.
void SetAttribute(Value& element, std::string_view name, std::string text);
Value& ComponentOf(Value& object, std::string_view type);
