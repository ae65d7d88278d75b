#pragma once

#include "data/MapTypes.h"
#include "engine/Fields.h"

// Rooms of a region, in their order: a shrine, some normal rooms, or a boss.
struct RoomSpec {
    FIELD(RoomKind, kind, RoomKind::Shrine);
    FIELD(std::string, bossType, "");
    FIELD(int, count, 1);  // of normal rooms
};

struct RegionConfig {
    FIELD(std::string, regionName, "");
    FIELD(std::vector<RoomSpec>, rooms, {});
};

struct DungeonConfig {
    FIELD(std::vector<RegionConfig>, regions, {});
};

// A dungeon as the list of its rooms, for whoever plans one by regions. The stages of the game choose theirs by chance.
class DungeonLayoutBuilder {
public:
    struct Room {
        int region;
        RoomKind kind;
        std::string bossType;
        bool operator==(const Room&) const = default;
    };
    static std::vector<Room> Expand(const DungeonConfig& config);
};
