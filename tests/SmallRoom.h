#pragma once

#include <fmt/format.h>

#include "engine/Content.h"

// A room for one test, drawn with letters from the top, and written as the game's own rooms are:
//
//     PutRoom("Hall", {"##D##",     # wall  . floor  (blank) hole  * ice  ~ swamp  o pot  x box, perhaps  m mimic
//                      "#.*.#",     D door to the room of this index  E entrance  G gate
//                      "##E##"}, 1);  A altar  ? one that keeps its secret
// Answers its template's name, which is another each time: templates are kept.
inline std::string PutRoom(std::string name, const std::vector<std::string>& rows, int doorLeadsTo = -1, const std::string& kind = "MapStage") {
    static int count = 0;
    name += " " + std::to_string(++count);
    const std::size_t width = rows.front().size(), height = rows.size();
    std::string tiles, objects, fields;
    for (std::size_t y = 0; y < height; ++y) {
        for (std::size_t x = 0; x < width; ++x) {
            const char letter = rows[y].at(x);
            tiles += letter == '#' ? "13," : letter == ' ' ? "0," : "1,";
            auto add = [&](const char* type, const std::string& properties = "") {
                objects += fmt::format("<object name='{0} {1} {2}' type='{3}' x='{4}' y='{5}'><properties>{6}</properties></object>",
                                       letter == 'E' ? "Entrance" : type + std::string(type).rfind('/') + 1, x, height - 1 - y, type, x * 60, y * 60, properties);
            };
            const char* side = y == 0 ? "Up" : y == height - 1 ? "Down" : x == 0 ? "Left" : "Right";
            const std::string direction = fmt::format("<property name='Door.direction' value='{}'/>", side);
            if (letter == 'E') fields += fmt::format("<property name='entranceDoor' value='Entrance {} {}'/>", x, height - 1 - y);
            if (letter == 'E') add("Dungeon/Door", direction);
            if (letter == 'G') add("Dungeon/Gate");
            if (letter == 'D') add("Dungeon/Door", direction + fmt::format("<property name='Door.connectMapIndex' value='{}'/>", doorLeadsTo));
            if (letter == '*') add("Dungeon/Frozen");
            if (letter == '~') add("Dungeon/Swamp");
            if (letter == 'o') add("Obstacles/Pot");
            if (letter == 'x') add("Boxes/Trap_Box");
            if (letter == 'm') add("Enemies/WoodMimic");
            if (letter == 'A') add("Dungeon/Alter_Fixed");
            if (letter == '?') add("Dungeon/Alter_Random");
        }
    }
    tiles.pop_back();
    if (kind == "MapIntersection") fields += "<property name='exitGate' value='Trap/Gate*'/>";
    PutContent("rooms/" + name + ".tmx",
               fmt::format("<map class='{}' width='{}' height='{}'><properties>{}</properties><tileset firstgid='1' source='art/tiles_Dungeon.tsx'/>"
                           "<layer name='Ground'><data encoding='csv'>{}</data></layer><objectgroup name='Trap'>{}</objectgroup>"
                           "<objectgroup name='Enemy'/></map>",
                           kind, width, height, fields, tiles, objects));
    return "Map/" + name;
}
