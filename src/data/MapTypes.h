#pragma once

#include "engine/Enum.h"

ENUM(MapType,
    MapLobby, MapStage, MapBoss, MapSpecial, MapSpecialEnemy, MapIntersection, MapTutorial, MapShortcut, Total);

// Rooms that belong to no stage, by map index.
ENUM(NeutralMap,
    Lobby, LobbyStart, AbyssStart, Intersection, AbyssPassageA, AbyssPassageB, ShortcutMap, CheckpointMap, Total);

// Boss rooms, by map index.
ENUM(SpecialMap,
    BossDarkKnightGeneral = 8, BossOutSide = 9, EnemyWave = 10, EnemyWaveBoss = 11, EnemyWaveGorgon = 12,
    EnemyWaveGaurdian = 13, EnemyWaveVoidKnightMap = 14, Total = 15);

ENUM(TileType, Floor, Wall, DropFloor, Swamp, Frozen, Empty);

// Rooms have numbers, since those of a stage have no names: room.mapIndex == NeutralMap::AbyssStart.
constexpr bool operator==(int room, NeutralMap name) { return room == Int(name); }
constexpr bool operator==(int room, SpecialMap name) { return room == Int(name); }

// What happens to whoever steps onto a cell, or bumps into it.
ENUM(TileTrigger,
    Thorn, Obstacle, Door, SpecialDoor, StageClearDoor, SawRail, ArrowTrap, ThornStone, PlayerSelect, NPC, Box, Alter,
    Cage, ThornMonster, Gate, LeaderBoard, DestinyAlter, BalanceAlter, Arcade, Chest, ShortCutDoor, VideoTape, PetBox,
    GoldenGhoulStatue, Empty);

// Common is no direction.
ENUM(Direction, Up, Down, Left, Right, UpLeft, UpRight, DownLeft, DownRight, Common);
ENUM(LockType, Bronze, Silver, Gold, Royal);
ENUM(GateType, Normal, Red, Blue, Purple, Total);
ENUM(BoxType, Box_Bronze, Box_Silver, Box_Gold, Box_Unique, WoodMimic, SilverMimic, GoldMimic, UniqueMimic);
ENUM(RoomKind, Shrine, Normal, Boss);

// What a way between two rooms means for the run: see MapTransitionClassifier.
ENUM(MapProgressionSourceRole, Other, Lobby, Boss, Intersection, Shortcut);
ENUM(MapTransitionRouteRole, Progression, SideRoom, Return, Exit);
