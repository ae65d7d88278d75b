// The names of stages and floors, and the pictures of items.
#include <fmt/format.h>

#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/ArcadeWaveTypes.h"
#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/RoomTitle.h"
#include "flow/ArcadeManager.h"
#include "flow/TutorialScene.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

namespace {

constexpr int lastNamedStage = 12;  // the abyss goes on, its names don't

std::string StageKey(int stage) { return fmt::format("Stage{}", std::min(stage, lastNamedStage)); }

}  // namespace

void UIManager::StageNameSet() {
    if (!hud || !Hud().floorText) return;
    if (!IsTutorialScene() && !services.Grid->curMap) return;
    const std::string name = IsTutorialScene() ? services.Strings->GetString("Tutorial") : services.Arcade->PlaysWaves() ? RoomTitle(services.Arcade->GetWaveName())
                                                                                         : services.Grid->curMap->StageNameWithDungeonLevel();
    Hud().floorText->Set(name.find('\n') == std::string::npos ? "<size=130%>" + name + "</size>" : name);  // nothing stands below it
}

std::string UIManager::GetStageText() const {
    const std::string key = services.Arcade->PlaysArcade() ? services.Arcade->Rules().stage : StageKey(services.Grid->selectedStage);
    return key.empty() ? "" : services.Strings->GetString(key);
}

// The stage of a run that has just ended. In most halls the next one is selected already.
std::string UIManager::GetStageTextResult() const {
    const GridManager& grid = *services.Grid;
    const int stage = grid.selectedStage;
    if (services.Arcade->PlaysArcade()) return GetStageText();
    const auto hall = grid.curMap.As<MapBossStage>();
    const bool isFirst = stage == 1 && hall && hall->leadsHome;
    const bool isBehindBoss = isFirst || (grid.isBossMap && stage > 1 && (grid.IsInAbyss() || !grid.curMap->IsNamed("Prince")));
    const int ended = !isBehindBoss ? stage : stage == 8 ? grid.FirstOfBranch() + 1 : stage - 1;
    return services.Strings->GetString(StageKey(ended));
}

std::string UIManager::GetPrevStageText() const {
    const int stage = services.Grid->selectedStage;
    std::string key = "Camp";
    if (stage == 2 || stage == 4 || stage == 6) key = "Stage1";
    else if (stage == 3 || stage == 5 || stage == 7) key = StageKey(stage - 1);
    else if (stage == 8) key = StageKey(services.Grid->FirstOfBranch() + 1);
    else if (stage == 10) key = "Stage9";
    else if (stage > 10) key = "Stage10";
    return services.Strings->GetString(key);
}

std::string UIManager::GetFloorText() const {
    const GridManager& grid = *services.Grid;
    const Map& room = *grid.curMap;
    const int stage = grid.selectedStage, left = grid.GetCurStageCount(), all = grid.GetStageCount();
    auto text = [&](const char* key) { return services.Strings->GetString(key); };
    auto basement = [&](int rooms) { return fmt::format("B {}F", std::max(rooms - room.floor, 1)); };  // behind an altar room the stage can be a floor longer

    if (services.Arcade->PlaysWaves()) return text("StageArcadeWave");
    if (room.mapIndex == NeutralMap::CheckpointMap) return text("AlterRoom");
    if (room.mapIndex == NeutralMap::AbyssStart) return text("AbyssEntrance");
    if (grid.IsInAbyss() && room.mapIndex == NeutralMap::AbyssPassageA) return text("Passage");
    if (stage >= 13) return left == all ? basement(grid.GetStageCount(11) + 1) : text("MiddleBoss");
    if (left >= all - 1) return text(grid.isBossMap ? "Boss" : room.mapIndex == NeutralMap::ShortcutMap ? "DwarfPassage" : "AlterRoom");
    if (room.IsMiddleBossRoom()) return text("MiddleBoss");
    return grid.isBossMap ? text("Boss") : basement(all);
}

Sprite UIManager::GetItemSprite(ItemType itemType, int value) const {
    auto heap = [&](int size) { return PictureOf(itemType) + (size ? "_" + std::to_string(size) : ""); };
    if (itemType == ItemType::Gold) return heap(value <= 5 ? 0 : value <= 50 ? 1 : value <= 100 ? 2 : 3);
    if (itemType == ItemType::Heart) return heap(value == 1 ? 0 : value == 2 ? 1 : 2);
    if (itemType == ItemType::BuffDebuff) {
        const auto alter = AlterType{value};
        return value >= 0 && alter < AlterType::Total ? Sprite(PictureOf(alter)) : nullptr;
    }
    return itemType >= ItemType::Gold && itemType < ItemType::Total ? Sprite(PictureOf(itemType)) : nullptr;
}

Sprite UIManager::GetEssenceSprite(NeedEssence essence) const {
    return essence >= NeedEssence::MonsterEssence1 && essence < NeedEssence::Total ? Sprite("Item_" + std::string(Name(essence))) : nullptr;
}
