#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "bosses/Boss_Arc.h"
#include "characters/Player.h"
#include "characters/PlayerMapChange.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/AbyssGate.h"
#include "dungeon/Door.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/RoomClass.h"
#include "dungeon/RoomExits.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_Alter.h"
#include "engine/Records.h"
#include "engine/Script.h"
#include "engine/Tween.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/EndScene.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/Alram.h"
#include "ui/EndPanel.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"
#include "world/Box.h"
#include "world/Danger.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

// What a program that plays the game gets to know of it.
namespace {

using nlohmann::json;

bool HoldsDummy(Tile& tile) {
    const auto who = tile.ActiveCharacter();
    return who && who->thisEnemy && who->thisEnemy->IsTrainingDummy();
}

// Rows from the top: # wall, . free floor, ~ floor that hurts, * ice, blank a hole, p what a blow breaks, o anything else in the way.
char CellOf(Tile& tile) {
    if (tile.TileType == TileType::Wall) return '#';
    if (tile.TileType == TileType::Empty) return ' ';
    if (tile.TileTrigger == TileTrigger::Obstacle && tile.triggerObj && DestroyObstacle::IsPot(*tile.triggerObj)) return 'p';
    if (tile.IsBlockedTile() || HoldsDummy(tile)) return 'o';
    const bool hurts = tile.TileType == TileType::Swamp || tile.TileType == TileType::DropFloor || tile.TileTrigger == TileTrigger::Thorn || tile.TileTrigger == TileTrigger::SawRail;
    return hurts ? '~' : tile.TileType == TileType::Frozen ? '*' : '.';
}

json RoomOf(const Map& room) {
    json cells = json::array();
    for (int y = room.numOfY - 1; y >= 0; --y) {
        std::string row;
        for (int x = 0; x < room.numOfX; ++x)
            if (NodeRef node = room.At(x, y)) row += CellOf(*node->tile);
        cells.push_back(row);
    }
    return {{"name", room.ThisObject().name}, {"index", room.mapIndex}, {"cells", cells}};
}

json StatusOf(const Character& body) {
    json status = json::array();
    const std::pair<const char*, bool> all[] = {{"Frozen", body.Frozen}, {"Stoned", body.Stone}, {"Stunned", body.Stun}, {"Pushed", body.ForceMoving},
        {"Burning", body.Fire}, {"Poisoned", body.IsPoison}, {"Inked", body.isInked}, {"Frostbitten", body.isFrostbite}, {"BackAttacked", body.IsBackAttacked}};
    for (auto& [name, isSo] : all) if (isSo) status.push_back(name);
    return status;
}

json HeroOf(Player& hero) {
    const bool isBusy = !hero.isMoveable || !hero.isAttackable || hero.skillOn || hero.ForceMoving || hero.IsDrop || Tweens::IsTweening(hero.ThisObject());
    return {{"type", Name(hero.playerType)}, {"x", hero.ThisNode ? hero.ThisNode->x : 0}, {"y", hero.ThisNode ? hero.ThisNode->y : 0}, {"facing", Name(hero.Direction())},
            {"hp", hero.HP()}, {"maxHp", hero.GetMaxHP()}, {"shield", hero.Shield()}, {"alive", hero.ExistHP()}, {"busy", isBusy},
            {"level", hero.Level()}, {"damage", hero.GetDamage()}, {"skillTime", hero.GetSkillTime()}, {"hidden", hero.isHide}, {"reversed", hero.isReverse || services.Buffs->Has(AlterType::Reverse)}, {"tokens", hero.Tokens()}};
}

// Saws, by where they are and whither they run, and spikes that are out. That spikes come is danger.
json TrapsOf(const Map& room) {
    json traps = json::array();
    for (auto& saw : room.ThisObject().AllBelow<Trap_Saw>()) {
        if (!saw->IsActiveAndEnabled() || !saw->Runs()) continue;
        const Vec2 place = saw->ThisObject().Position();
        const float rail = place.x - saw->ThisObject().LocalPosition().x;
        const auto [left, right] = std::minmax(saw->sawStartX, saw->sawEndX);
        const bool goesRight = saw->sprite && saw->sprite->flipX;
        traps.push_back({{"kind", "Saw"}, {"x", place.x}, {"y", std::lround(place.y)}, {"from", rail + static_cast<float>(goesRight ? left : right)},
                         {"to", rail + static_cast<float>(goesRight ? right : left)}, {"speed", saw->sawSpeed}});
    }
    for (auto& spikes : room.ThisObject().AllBelow<Trap_Thorn>()) {
        if (!spikes->IsActiveAndEnabled()) continue;
        const Vec2 place = spikes->ThisObject().Position();
        traps.push_back({{"kind", "Spikes"}, {"x", std::lround(place.x)}, {"y", std::lround(place.y)}, {"out", spikes->AreOut()}, {"rest", spikes->spearTime}});
    }
    for (auto& sleeper : room.ThisObject().AllBelow<Trap_ThornMonster>()) {
        if (!sleeper->IsActiveAndEnabled()) continue;
        const Vec2 place = sleeper->ThisObject().Position();
        traps.push_back({{"kind", "ThornMonster"}, {"x", std::lround(place.x)}, {"y", std::lround(place.y)}, {"range", sleeper->range}});
    }
    return traps;
}

json BossOf(const Boss& boss) {
    json weak = json::array();
    for (const NodeRef& cell : boss.WeakCells()) weak.push_back({{"x", cell->x}, {"y", cell->y}});
    json told = {{"type", Name(boss.enemyType)}, {"hp", boss.HP()}, {"maxHp", boss.MaxHP}, {"phase", boss.Phase()}, {"facing", Name(boss.Direction())},
                 {"open", !weak.empty()}, {"weak", weak}, {"demand", boss.Demand()}};
    if (const auto arc = dynamic_cast<const Boss_Arc*>(&boss)) {
        told["shows"] = arc->Shown();
        for (const NodeRef& light : arc->called)
            if (light) told["lights"].push_back({{"x", light->x}, {"y", light->y}});
    }
    return told;
}

// What can be opened, taken or talked to, by the cell it stands on.
json ThingsOf(const Map& room) {
    json things = json::array();
    for (const NodeRef& node : room.nodes) {
        using enum TileTrigger;
        const TileTrigger trigger = node->tile->TileTrigger;
        if (HoldsDummy(*node->tile)) things.push_back({{"kind", "TrainingDummy"}, {"x", node->x}, {"y", node->y}});  // no monster that must die
        const bool isThing = trigger == Box || trigger == Alter || trigger == PlayerSelect || trigger == NPC || trigger == Cage || trigger == Chest || trigger == PetBox || trigger == BalanceAlter || trigger == DestinyAlter || trigger == GoldenGhoulStatue || trigger == TileTrigger::Arcade;
        if (!isThing) continue;
        things.push_back({{"kind", trigger == PlayerSelect ? "CampFire" : Name(trigger)}, {"x", node->x}, {"y", node->y}});
        if (trigger == NPC) things.back()["who"] = node->tile->triggerObj->name;
        if (const auto altar = trigger == Alter ? node->tile->Trigger<Trap_Alter>() : nullptr) {
            things.back()["usable"] = !altar->IsOff;
            if (!altar->IsOff && !altar->IsSecret()) things.back()["gives"] = Name(altar->SelectedAlterType);
        }
    }
    for (auto& item : room.itemList) {
        if (!item) continue;
        const Vec2 place = item->ThisObject().Position();
        things.push_back({{"kind", Name(item->itemType)}, {"x", std::lround(place.x)}, {"y", std::lround(place.y)}});
    }
    return things;
}

json OpenPanels() {
    json panels = json::array();
    for (auto& popup : Objects::All<Popup>())
        if (popup->ThisObject().IsActive() && !popup.As<InfoPopup>()) panels.push_back(popup->ThisObject().name);  // that one asks for nothing
    if (auto alert = services.Alert; alert && alert->IsOpend()) panels.push_back("alert");
    return panels;
}

// "lines": what the paper tells so far
json PaperOf(const PaperScreen& paper) {
    json lines = json::object();
    for (auto& line : paper.Lines())
        if (const std::string& text = line->Beside<Text>()->Get(); !text.empty()) lines[line->of->name] = text;
    return {{"paper", paper.ThisObject().name}, {"open", paper.isOpen}, {"lines", lines}};
}

// "offers": while the player chooses
json WavesOf(const ArcadeManager& arcade) {
    json offers = json::array();
    if (arcade.isWaveBuffSelect)
        for (const ArcadeWaveBuff& buff : arcade.arcadeWaveBuffList) offers.push_back(fmt::format("{} {}", Name(buff.buffType), buff.level + 1));
    return {{"wave", fmt::format("{}-{}", arcade.arcadeWaveCurBossLevel, arcade.arcadeWaveCurLevel)}, {"time", arcade.waveCurTime}, {"shards", arcade.waveShardCount}, {"offers", offers}};
}

// "moment": what is told now; "Touch" waits for the player's blow
json SceneOf(const EndScene& scene) {
    json seen = json::array();
    for (auto& who : scene.cast)
        if (who) seen.push_back(who->name);
    return {{"scene", scene.ThisObject().name}, {"open", false}, {"moment", scene.moment}, {"seen", seen}};
}

std::string_view LeadsTo(const Trap_Door& exit) {
    if (services.Grid->curMap->entranceDoor.Id() == exit.Id()) return "Back";
    if (exit.connectMapIndex == NeutralMap::Lobby || exit.ThisObject().tag == "StageClearDoor") return "Camp";
    if (exit.connectMapIndex == -1) return "Branch";  // who enters it chooses
    const RoomClass* room = RoomClass::Find(*services.Grid, exit.connectMapIndex);
    return room ? room->leads : "Floor";
}

template <class T>
void AddExits(json& exits, const char* kind, const std::vector<Ref<T>>& all, bool (*isOpen)(const T&)) {
    for (auto& exit : all) {
        if (!exit || !exit->IsActiveAndEnabled()) continue;
        const Vec2 place = exit->ThisObject().Position();
        exits.push_back({{"kind", kind}, {"x", std::lround(place.x)}, {"y", std::lround(place.y)}, {"open", isOpen(*exit)}, {"leads", LeadsTo(*exit)}});
    }
}

const ScriptState game([](json& state) {
    auto grid = services.Grid;
    auto game = services.Game;
    auto profile = services.Progression;
    if (profile) state["gold"] = profile->Gold();
    if (auto inventory = services.Inventory)
        for (InventoryItemType item : Kinds<InventoryItemType>()) state["items"][std::string(Name(item))] = inventory->GetItemCount(item);
    state["panels"] = OpenPanels();
    if (auto paper = services.Ui ? services.Ui->Get<EndPanel>().Shown() : nullptr) state["ending"] = PaperOf(*paper);
    if (auto scene = Objects::First<EndScene>()) state["ending"] = SceneOf(*scene);
    if (auto arcade = services.Arcade; arcade && arcade->PlaysArcade()) {
        state["arcade"] = arcade->PlaysWaves() ? WavesOf(*arcade) : json::object();
        state["arcade"]["mode"] = Name(arcade->played);
    }
    if (!game || !grid || !grid->curMap) return;
    const Map& room = *grid->curMap;
    Ref<Player> hero = game->CurPlayer();
    auto transitions = services.Transitions;
    state["stage"] = grid->selectedStage;
    state["dungeonLevel"] = services.DungeonMaster->DungeonLevel();
    state["floor"] = room.floor;
    state["room"] = RoomOf(room);
    state["playing"] = game->FloorStart() && hero && hero->ExistHP() && !(transitions && transitions->isTransition) && !game->IsCovered();
    if (hero) state["hero"] = HeroOf(*hero);
    if (game->CurPet()) state["pet"] = Name(game->selectedPetType());

    json &monsters = state["monsters"] = json::array(), &exits = state["exits"] = json::array();
    for (auto* list : {&room.enemyList, &room.ghostList})
        for (auto& monster : *list)
            if (monster && monster->ExistHP() && monster->ThisNode && !monster->IsTrainingDummy()) {
                monsters.push_back({{"type", Name(monster->enemyType)}, {"x", monster->ThisNode->x}, {"y", monster->ThisNode->y}, {"hp", monster->HP()},
                                    {"status", StatusOf(*monster)}});
                if (const NodeRef ahead = HoldsShieldAhead(*monster) ? monster->ThisNode->GetNode(monster->Direction()) : nullptr)
                    monsters.back()["shield"] = {{"x", ahead->x}, {"y", ahead->y}};
            }
    if (auto hall = room.Beside<MapBossStage>(); hall && hall->boss && room.ExpectsFoes())
        if (auto boss = hall->boss.As<Boss>()) state["boss"] = BossOf(*boss);  // he waits, or rises again
    for (auto& monster : room.enemyList)
        if (auto boss = monster.As<Boss>(); boss && boss->isBoss && boss->ExistHP()) state["boss"] = BossOf(*boss);
    AddExits<Door>(exits, "Door", room.DoorList, [](const Door& door) { return door.isUnLock; });
    std::vector<Ref<Door>> last;               // behind them the run is won
    for (auto& door : room.stageClearDoorList) last.push_back(door->Find<Door>());
    AddExits<Door>(exits, "StageClearDoor", last, [](const Door& door) { return door.isUnLock; });
    AddExits<Gate>(exits, "Gate", room.GateList, [](const Gate& gate) { return gate.IsOpend() || (gate.type == GateType::Normal && !gate.IsHeldByGuide()); });
    AddExits<AbyssGate>(exits, "AbyssGate", room.AbyssGateList, [](const AbyssGate& gate) { return !gate.IsLock && !gate.IsHeldByGuide(); });
    AddExits<ShortCutDoor>(exits, "ShortCutDoor", room.ShortCutDoorList, [](const ShortCutDoor& door) { return door.isUnLock; });
    state["things"] = ThingsOf(room);
    state["traps"] = TrapsOf(room);
    for (auto& [cell, seconds] : Danger::All()) state["danger"].push_back({{"x", cell->x}, {"y", cell->y}, {"seconds", seconds}});

    json &blessings = state["blessings"] = json::array(), &synergies = state["synergies"] = json::array();
    for (auto& held : services.Buffs->run.slots) blessings.push_back(Name(held.kind));
    for (SynergyType synergy : services.Buffs->Synergies()) synergies.push_back(Name(synergy));
    json running = json::array();
    for (auto& blessing : services.Buffs->ThisObject().AllBelow<Blessing>()) running.push_back(blessing->Class().name);
    state["effects"] = {{"running", running}, {"shown", services.ObjectPools->CountOut(PoolCategory::Particle)}};
});

const ScriptCommand fell("fell", [](auto&, auto) {
    if (!services.Grid || !services.Grid->curMap) throw TooEarlyError("there is no room yet");
    Map& room = *services.Grid->curMap;
    for (auto* list : {&room.enemyList, &room.ghostList})
        for (std::size_t i = list->size(); i-- > 0;)
            if (i < list->size() && (*list)[i]) (*list)[i]->FinishOff();  // one may take others along
    return std::string("ok");
});

const ScriptCommand bless("bless NAME", [](auto& name, auto) {
    const auto kind = Parse<AlterType>(name);
    if (!kind || *kind == AlterType::Total) throw FormatError("no blessing is called " + name);
    if (!services.Buffs || !services.Game || !services.Game->CurPlayer()) throw TooEarlyError("there is no hero yet");
    services.Buffs->AlterOn(*kind);
    return std::string("ok");
});

const ScriptCommand enter("enter NAME", [](auto& typed, auto) {
    const std::string name = typed.starts_with("BossMap_") ? "BossMap/" + typed : typed;  // halls have a folder of their own
    if (!services.Grid || !services.Game->FloorStart() || services.Transitions->isTransition) throw TooEarlyError("the hero can't leave just now");
    GridManager& grid = *services.Grid;
    for (int i = 1; i <= grid.LastStage() + 1; ++i) {  // a new player's own stage is the last that it looks at
        const int stage = i % (grid.LastStage() + 1);
        const StageData& data = grid.StageDataOf(stage);
        for (std::size_t level = 0; level < data.mapLevelDatas.size(); ++level) {
            const auto& names = data.mapLevelDatas[level].mapName;
            const auto found = std::ranges::find(names, name);
            if (found == names.end()) continue;
            EnterStage(grid, stage);
            const int room = grid.CurStageData().mapLevelDatas[level].mapIndex.at(static_cast<std::size_t>(found - names.begin()));
            if (level < RoomClass::middleBosses) grid.GetRandomMapIndex();  // a floor less to pass
            else if (level == RoomClass::bosses) grid.curMapSpread = {};
            services.Game->CurPlayer()->Beside<PlayerMapChange>()->Leave(room, 1);
            return std::string("ok");
        }
    }
    // Or it is the hall of a boss who belongs to no stage, or lies between the stages, or beside them.
    for (int room = 0; room < RoomClass::firstListed; ++room) {
        if (grid.TryGetAddressableMapName(room) != name) continue;
        EnterStage(grid, 1);
        services.Game->CurPlayer()->Beside<PlayerMapChange>()->Leave(room, 1);
        return std::string("ok");
    }
    std::vector<Ref<Map>> others{grid.intersectionMap, grid.shortcutMap, grid.abyssStartMap, grid.abyssPassageA, grid.abyssCheckpointMap};
    for (auto* rooms : {&grid.specialMaps, &grid.abyssSpecialMaps, &grid.abyssSpecialEnemyMaps}) others.insert(others.end(), rooms->begin(), rooms->end());
    for (auto& room : others) {
        if (!room || room->ThisObject().name != name) continue;
        const bool isSavedRun = room == grid.abyssCheckpointMap;
        if (isSavedRun && !GridManager::AbyssMiddleSaveSelectedStage.IsStored()) throw InvalidOperationError("no run rests there");
        EnterStage(grid, name.starts_with("Abyss") ? 9 : 1);
        services.Game->CurPlayer()->Beside<PlayerMapChange>()->Leave(room->mapIndex, 1);
        return std::string("ok");
    }
    throw InvalidOperationError("no stage has a room " + name);
});

}  // namespace
