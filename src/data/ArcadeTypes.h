#pragma once

#include "engine/Enum.h"

ENUM(ArcadeMode, EnemyWave, RageModePalace, RageModeAbyss, RandomAlterPalace, ShacklesAlterPalace, Total);
