#include "dungeon/MapSpecial.h"

#include <fmt/format.h>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/MapPolicies.h"
#include "data/NPCTypes.h"
#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"
#include "dungeon/Trap_Alter.h"
#include "engine/Clock.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/AlterManager.h"
#include "meta/Infomation.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

COMPONENT(MapSpecial);
COMPONENT(MapAbyssSpecial);
COMPONENT(MapAbyssSpecialEnemy);
COMPONENT(MapAbyssStart);

MapSpecial::MapSpecial(MapType kind) : Map(kind) {}

// ---- Who waits there ----

bool MapSpecial::IsVisited() const { return !services.Arcade->PlaysArcade(); }

void MapSpecial::OnEnabled() {
    if (!EnterFirstTime()) return;
    auto comes = [this](const Ref<Object>& who, NPCType kind, bool wants, float rate) {
        if (!who) return;
        who->SetActive(IsVisited() && Infomation::IsFree(kind) && wants && Chance(rate));
    };
    constexpr std::size_t collection = 50;  // blessings: who knows no more doesn't interest him
    comes(monsterScholar, NPCType::MonsterScholar, true, monsterScholarRate);
    comes(darkShaman, NPCType::Shaman, AlterManager::owned.List().size() > collection, darkShamanRate);
}

// ---- Against time ----

bool MapAbyssSpecialEnemy::HasEncounterEnemies() const { return !IsWon(); }

void MapAbyssSpecialEnemy::OnEnabled() {
    EnterFirstTime();
    const AbyssManager& abyss = *services.Abyss;
    alterBreakTimer = SpecialEnemyRoomTimerPolicy::ResolveOnEnable(std::exchange(hasBegun, true), alterBreakTimer, alterBreakTime,
                                                                   abyss.AbyssLevel, abyss.AbyssSpecialEnemyMapTimePlus);
    if (!isResolved) Start(AlterBreakCheck());
}

void MapAbyssSpecialEnemy::OnDisabled() { ShowTime(false); }

void MapAbyssSpecialEnemy::ShowTime(bool isShown) const {
    const auto text = services.Ui && services.Ui->hud ? services.Ui->Hud().arcadeWaveTimerText : nullptr;
    if (!text) return;
    constexpr float hurry = 5;  // s
    text->ThisObject().SetActive(isShown);
    text->Set(fmt::format(" <color={}>{}</color>", alterBreakTimer < hurry ? "red" : "white", CountdownText(alterBreakTimer)));
}

Routine MapAbyssSpecialEnemy::AlterBreakCheck() {
    do co_await NextFrame;
    while (!HasEncounterEnemies());  // they come a moment after the hero
    while (alterBreakTimer > 0 && HasEncounterEnemies()) {
        ShowTime(true);
        co_await NextFrame;
        const bool isFought = services.Game->FloorStart() && services.Game->CurPlayer()->ExistHP() && HasEncounterEnemies();  // he may yet get up
        if (isFought) alterBreakTimer = std::max(alterBreakTimer - Clock::delta, 0.0f);
    }
    ShowTime(false);
    isResolved = true;
    if (HasEncounterEnemies() && alterList.size() > 1)
        if (auto altar = alterList[0] ? alterList[0]->Find<Trap_Alter>() : nullptr) altar->AlterBreak();
}

// ---- The way into the abyss ----

void MapAbyssStart::ShowLevel() {
    const bool hasLevel = services.Abyss->AbyssClear != 0;
    if (hasLevel && abyssLevelText) abyssLevelText->Text(std::to_string(services.Abyss->AbyssLevel));
    if (abyssLevelObject) abyssLevelObject->SetActive(hasLevel);
}

// ---- Titles and exits ----

std::string MapSpecial::StageName() { return RoomTitle(RoomText("AlterRoom")); }

std::string MapSpecial::StageNameWithDungeonLevel() {
    const bool isAbyss = services.Grid->IsInAbyss();
    if (services.Grid->selectedStage < 1 || (isAbyss && services.Arcade->PlaysArcade())) return StageName();
    if (isAbyss) return RoomTitle(FloorLine(), services.Abyss->AbyssLevel);
    return RoomTitle(RoomText("AlterRoom"), services.DungeonMaster->DungeonLevel());
}

void MapSpecial::DoorSetting() {
    GridManager& grid = *services.Grid;
    auto doors = DoorList;
    if (entranceDoor) {  // it stays, and leads back
        MarkEntrance(grid, *entranceDoor, enterNode);
        std::erase_if(doors, [&](auto& door) { return door.Id() == entranceDoor.Id(); });
    }
    KeepOneExit(grid, doors, DoorList, doorList);
    if (doors.empty()) return;
    MarkExit(grid, *doors[0]);
    LinkExit(grid, *doors[0], [&] { return grid.GetRandomMapIndex(); });
}
