#pragma once

#include "engine/Enum.h"

// All monsters, bosses and parts of bosses.
ENUM(MonsterType,
    Ghoul, BlueGhoul, IceGhoul, PoisonGhoul, Bat, RedBat, DarkKnight, RedKnight, DarkKnightGeneral, DarkMage,
    RedDarkMage, Rich, Frog, RedFrog, FrogKing, Ghost, RedGhost, GhostKing, WoodMimic, SilverMimic, GoldMimic,
    UniqueMimic, Slime, BloodSlime, SlimeKing, EnemyBox1, EnemyBox2, Gorgon, AbyssPlant, Skelleton, Gagoyle, Golem,
    WhiteKnightGeneral, Prince, Princess, EnemyBox3, EnemyBox4, EnemyBox5, EnemyBox6, GardenGhoul, HighDarkMage,
    RoyalKnight, RoyalWizard, ChildTreant, WillOfVoid, VoidKnight, Gaurdian, GaurdianLeftHand, GaurdianRightHand,
    DarkAbyssPlant, DarkSkelleton, DarkGagoyle, Elemental, Watcher, AbyssKnight, AbyssWizard, AbyssBringer, DeathCage,
    Thanatos, SpiritBreaker, EldRich, ScaryCrow, AbyssMaster, XmasTree, Python, PythonLeftHand, PythonRightHand,
    AbyssEye, AbyssEyeHand, ArcadeEnemyBox, MightyGorgon, MightyVoidKnight, MightyGaurdian, MightyGaurdianLeftHand,
    MightyGaurdianRightHand, Arc, ChaosGolem, CurseMage, AbyssBeast, GoldenGhoul, Total);

// What spawners and summoners can place.
ENUM(SpawnEnemyType,
    Ghoul, BlueGhoul, IceGhoul, PoisonGhoul, Bat, RedBat, DarkKnight, RedKnight, DarkMage, RedDarkMage, Frog, RedFrog,
    Ghost, RedGhost, Slime, BloodSlime, EnemyBox1, EnemyBox2, AbyssPlant, Skelleton, Gagoyle, Golem, EnemyBox3,
    EnemyBox4, EnemyBox5, EnemyBox6, GardenGhoul, HighDarkMage, RoyalKnight, RoyalWizard, ChildTreant, WillOfVoid,
    DarkAbyssPlant, DarkSkelleton, DarkGagoyle, Elemental, Watcher, AbyssKnight, AbyssWizard, AbyssBringer, DeathCage,
    Thanatos, SpiritBreaker, EldRich, WoodMimic, SilverMimic, GoldMimic, UniqueMimic, ChaosGolem, CurseMage, AbyssBeast,
    GoldenGhoul, Total);

// DarkNightGeneral is the monster DarkKnightGeneral; the others bear its name.
ENUM(SpawnEnemyBossType, DarkNightGeneral, Rich, FrogKing, SlimeKing, Gorgon, VoidKnight, Total);

// The pages of the monster book.
ENUM(Stage1_Monster, Ghoul, Bat, DarkMage, Frog, Slime, EnemyBox1, GhostKing, FrogKing, Rich, SlimeKing, Total);

ENUM(Stage2_Monster,
    BlueGhoul, RedBat, RedDarkMage, RedFrog, BloodSlime, Skelleton, EnemyBox2, DarkKnightGeneral, Total);

ENUM(Stage3_Monster, PoisonGhoul, AbyssPlant, EnemyBox3, Gorgon, Total);
ENUM(Stage4_Monster, BlueGhoul, RedBat, RedDarkMage, RedFrog, BloodSlime, Skelleton, EnemyBox2, Total);

ENUM(Stage5_Monster,
    GardenGhoul, AbyssPlant, ChildTreant, Golem, EnemyBox4, GaurdianLeftHand, GaurdianRightHand, Gaurdian, Total);

ENUM(Stage6_Monster, BlueGhoul, RedBat, RedDarkMage, RedFrog, BloodSlime, Skelleton, EnemyBox2, Total);
ENUM(Stage7_Monster, IceGhoul, WillOfVoid, DarkKnight, EnemyBox5, VoidKnight, Total);

ENUM(Stage8_Monster,
    RedKnight, Gagoyle, HighDarkMage, RoyalKnight, RoyalWizard, EnemyBox6, WhiteKnightGeneral, Prince, Princess, Total);

ENUM(Stage9_Monster,
    DarkAbyssPlant, DarkSkelleton, DarkGagoyle, Elemental, Watcher, AbyssKnight, AbyssWizard, AbyssBringer, DeathCage,
    Thanatos, SpiritBreaker, EldRich, ChaosGolem, CurseMage, AbyssBeast, PythonLeftHand, PythonRightHand, Python,
    AbyssMaster, AbyssEye, Total);

ENUM(Arcade_Monster,
    MightyGorgon, MightyVoidKnight, MightyGaurdianLeftHand, MightyGaurdianRightHand, MightyGaurdian, Arc, Total);
