#pragma once

#include "engine/Enum.h"

ENUM(ArcadeMode, EnemyWave, RageModePalace, RageModeAbyss, RandomAlterPalace, ShacklesAlterPalace, Total);

// What the arcade wins for the looks of the camp.
ENUM(ArcadeTileSkin, Basic, Skin1, Skin2, Skin3, Skin4, Total);
ENUM(ArcadeTorchSkin, Basic, Skin1, Skin2, Skin3, Skin4, Total);
ENUM(ArcadeCampfireSkin, Basic, Skin1, Skin2, Total);

// Offered between waves, by level.
ENUM(ArcadeWaveBuffType,
    StoneStat, AttackUp, HPUp, ShardUp, AlterChange, ShardDropRate, BuffAttackUp, QuickSweep, NormalDamageUp,
    BossDamageUp, SpeedUp, RandomAlter, Total);

ENUM(ArcadeWaveBuffLevel1Type,
    AttackUp, HPUp, ShardUp, AlterChange, ShardDropRate, BuffAttackUp, QuickSweep, NormalDamageUp, BossDamageUp,
    SpeedUp, Total);

ENUM(ArcadeWaveBuffLevel2Type,
    AttackUp, HPUp, ShardUp, ShardDropRate, BuffAttackUp, QuickSweep, NormalDamageUp, BossDamageUp, SpeedUp,
    RandomAlter, Total);

ENUM(ArcadeWaveBuffLevel3Type,
    StoneStat, AttackUp, HPUp, ShardUp, ShardDropRate, AlterChange, BuffAttackUp, QuickSweep, NormalDamageUp,
    BossDamageUp, SpeedUp, Total);

// In the order in which they return.
ENUM(ArcadeWaveBossType, MightyGorgon, MightyVoidKnight, MightyGaurdian, Arc, Total);
