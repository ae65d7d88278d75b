#pragma once

#include "engine/Enum.h"

// What the arcade wins for the looks of the camp.
ENUM(ArcadeTileSkin, Basic, Skin1, Skin2, Skin3, Skin4, Total);
ENUM(ArcadeTorchSkin, Basic, Skin1, Skin2, Skin3, Skin4, Total);
ENUM(ArcadeCampfireSkin, Basic, Skin1, Skin2, Total);

// Offered between waves
ENUM(ArcadeWaveBuffType,
    StoneStat, AttackUp, HPUp, ShardUp, AlterChange, ShardDropRate, BuffAttackUp, QuickSweep, NormalDamageUp,
    BossDamageUp, SpeedUp, RandomAlter, Total);

// In the order in which they return.
ENUM(ArcadeWaveBossType, MightyGorgon, MightyVoidKnight, MightyGaurdian, Arc, Total);
