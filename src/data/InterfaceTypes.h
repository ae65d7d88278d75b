#pragma once

#include "engine/Enum.h"

// What achievements count.
ENUM(Achieve,
    PlayTime, MoveTileCount, CharacterMaxLevelCount, UseSkillCount, ClearBossCount, DeathCount, GetGold,
    MakeArtifactAll, StoneMaxLevelCount, SwampCount, FastPassCount, DungeonLevel, HighScore, ClearFakeBossCount,
    ClearGorgonCount, ClearVoidKnightCount, ClearGaurdianCount, ClearAbyssCount, GhostKillCount, NoAlter, NoAttack,
    FastClear, FastAbyssClear, NoAlterAbyss, Total);

// The columns of the text table, in order.
ENUM(LanguageCode,
    USA, Japan, Korea, Spain, Portugal, France, Germany, Russia, Taiwan, China, Vietnam, Italy, Indonesia, Total);

// What the player leafs through.
ENUM(Book, Monsters, Medals, Relics, Total);

// The tabs of the bottom menu.
ENUM(UnderPanel, Artifact, MonsterBook, Inventroy, Controller, AbyssBless, Total);
