#pragma once

#include "engine/Enum.h"

// Whom the player can free in the dungeon and meet in the camp.
ENUM(NPCType,
    DungeonMaster, MonsterScholar, BlackSmith, Shaman, FortuneTeller, Knight, Priest, Mystic, HardcoreMystic,
    DarkShaman, Total);

// Who speaks in a conversation panel.
ENUM(CharacterType, None, PlayerCharacter, DungeonMaster, MonsterScholar, BlackSmith, Shaman, FortuneTeller);

// Chosen in the tutorial, and at the destiny altar.
ENUM(DungeonMaster, Prince, Princess);
