#include "dungeon/WaysAhead.h"

#include <fmt/format.h>

#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapIntersection.h"
#include "dungeon/MapShortcut.h"
#include "dungeon/ShortCutDoor.h"
#include "meta/InventoryManager.h"

constexpr int palace = 8;

static WayAhead Way(Trap_Door& exit, std::string picture, int stage, std::string takes) {
    auto name = [](int of) { return services.Strings->GetString(fmt::format("Stage{}", of)); };
    std::string after = stage < palace ? services.Strings->GetString("WayAfter", name(stage + 1)) : "";
    return {&exit.ThisObject(), std::move(picture), name(stage), std::move(after), std::move(takes)};
}

static std::string Toll(const ShortCutDoor& door) {
    const std::string missing = door.Missing();
    return !missing.empty() || door.isUnLock ? missing : services.Strings->GetString("WayCosts", door.unlockPrice);
}

// Each branch has two stages, and begins with the even one.
std::vector<WayAhead> WaysAhead() {
    std::vector<WayAhead> ways;
    const auto& room = services.Grid->curMap;
    int stage = 0;
    if (const auto crossroads = room.As<MapIntersection>())
        for (auto& exit : crossroads->exitGate) {
            stage += 2;
            const auto gate = exit.As<Gate>();
            const bool isOffered = std::ranges::find(room->GateList, gate) != room->GateList.end();  // until he has chosen another one
            if (gate && isOffered) ways.push_back(Way(*gate, PictureOf(gate->type), stage, gate->Missing()));
        }
    if (const auto passage = room.As<MapShortcut>())
        for (auto& exit : passage->doors) {
            const auto door = exit.As<ShortCutDoor>();
            if (!door) continue;               // back to the crossroads
            stage += 2;
            ways.push_back(Way(*door, fmt::format("WorldMap_Area{}", stage), stage, Toll(*door)));
            ways.back().hasSign = true;
            if (stage < palace) ways.back().name += " - " + services.Strings->GetString("Boss");  // no floor lies before his hall
        }
    if (services.Grid->IsAtHome())
        for (auto& door : room->DoorList) {
            if (!door || door->isUnLock || door->lockType != LockType::Royal) continue;
            const auto text = [](const char* key) { return services.Strings->GetString(key); };
            const bool waits = GridManager::AbyssMiddleSaveSelectedStage.IsStored();  // a run that he can go on with
            const bool hasKey = services.Inventory->GetItemCount(InventoryItemType::RoyalKey) > 0;
            ways.push_back({&door->ThisObject(), PictureOf(InventoryItemType::RoyalKey), text("StageAbyss"), waits ? text("AbyssRunWaits") : "", hasKey ? "" : text("AbyssEmptyKey")});
        }
    return ways;
}
