#include "dungeon/DungeonLayoutBuilder.h"

std::vector<DungeonLayoutBuilder::Room> DungeonLayoutBuilder::Expand(const DungeonConfig& config) {
    std::vector<Room> rooms;
    int index = 0;
    for (const RegionConfig& region : config.regions) {
        for (const RoomSpec& spec : region.rooms) {
            const int count = spec.kind == RoomKind::Normal ? std::max(0, spec.count) : 1;
            rooms.insert(rooms.end(), static_cast<std::size_t>(count),
                         {index, spec.kind, spec.kind == RoomKind::Boss ? spec.bossType : ""});
        }
        ++index;
    }
    return rooms;
}
