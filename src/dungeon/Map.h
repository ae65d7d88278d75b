#pragma once

#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/draw/Tilemap.h"
#include "framework/Managers.h"

class AbyssGate;
class Boss_Ghost_Core;
class CampFire;
class Door;
class Enemy;
class Gate;
class Item;
class ShortCutDoor;
class Torch;
class Trap_Alter;
class Trap_Door;

// The base of every room. Its kinds decide where the exits lead (DoorSetting) and what the room is called.
class Map : public Component {
public:
    explicit Map(MapType kind = MapType::Total);
    void OnCreated() override;
    virtual void DoorSetting() {}                      // a target that is set is never replaced
    virtual std::string StageName() { return ""; }
    virtual std::string StageNameWithDungeonLevel() { return ""; }

    void RebuildTaggedObjectLists();                   // sorts active children into the lists below, by their tags
    void ClearTaggedObjectLists();
    Object& RuntimeObjectRoot();                       // the child "Trap": what comes during play hangs below it
    bool InSafeArea(float x, float y) const;           // of the current room
    bool PlayerInSafeArea() const;
    virtual bool ExpectsFoes() const;                  // somebody is about to appear: it isn't won yet
    bool HasFoes() const;                              // a monster is left that must die: those that serve the hero don't count
    bool IsWon() const { return !HasFoes() && !ExpectsFoes(); }
    NodeRef At(int x, int y) const;                    // none outside
    void ShowHole(int x, int y);                       // the ground that was drawn there has gone

    // What its file is called decides some rules.
    bool IsNamed(std::string_view part) const { return ThisObject().name.find(part) != std::string::npos; }
    bool IsMiddleBossRoom() const { return IsNamed("Middle"); }  // on the way, not at its end
    bool IsArena() const { return IsNamed("Arcade_Wave"); }
    bool HidesItsOffers() const { return IsNamed("Alter_Random"); }
    bool IsBeforeRun() const { return mapIndex <= Int(NeutralMap::AbyssStart); }  // the camp, and where the ways into dungeon and abyss begin

    FIELD(int, numOfX, 10);
    FIELD(int, numOfY, 10);
    FIELD(Vec2, prevPosition, (Vec2{4, 5}));           // where the hero stands when it comes back
    FIELD(int, safeAreaStartX, 0);
    FIELD(int, safeAreaEndX, 0);
    FIELD(int, safeAreaStartY, 0);
    FIELD(int, safeAreaEndY, 0);
    FIELD(Ref<Trap_Door>, entranceDoor, nullptr);      // through which the hero comes; none in the camp

    MapType mapType;
    bool isInit = false;                               // its nodes and tiles are built
    int floor = 0, mapIndex = 0;
    std::vector<NodeRef> nodes;                        // x * numOfY + y; empty before the first visit
    std::vector<NodeRef> floorList;                    // cells with ground
    NodeRef enterNode;                                 // where its entrance is
    bool firstEnter = true;
    Ref<Tilemap> tileMap, cliffTileMap;

    // Tagged objects, one list for each tag
    std::vector<Ref<Object>> frozenList, thornList, swampList, obstacleList, doorList, sawRailList, arrowTrapList,
        ThornStoneList, dropFloorList, playerSelectList, boxList, alterList, gateList, thornMonsterList, leaderBoardList,
        destinyAlterList, balanceAlterList, arcadeList, chestList, torchList, shortCutDoorList, goldenGhoulStatueList,
        stageClearDoorList;
    std::vector<Ref<Object>> destroyObstacleList;      // pots and stones that can still break

    std::vector<Ref<Door>> DoorList;
    std::vector<Ref<Gate>> GateList;
    std::vector<Ref<AbyssGate>> AbyssGateList;
    std::vector<Ref<ShortCutDoor>> ShortCutDoorList;
    std::vector<Ref<Trap_Alter>> AlterList;
    std::vector<Ref<CampFire>> CampFireList;
    std::vector<Ref<Torch>> TorchList;

    std::vector<Ref<Enemy>> enemyList;                 // must die to clear the room; each joins and leaves by itself
    std::vector<Ref<Enemy>> ghostList, ghoulList, batList, plantList;
    Ref<Boss_Ghost_Core> ghostCore;
    std::vector<Ref<Item>> itemList;

protected:
    bool EnterFirstTime();                             // true once, when the room has an entrance; then the hero stands there
};
