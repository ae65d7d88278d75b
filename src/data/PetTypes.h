#pragma once

#include "engine/Enum.h"

// The pets. Total, as the chosen pet, means none.
ENUM(PetType,
    RedDragon, BlackDragon, SoulDragon, Crow, Falcon, Parrot, FireSeed, BlueFireSeed, PurpleFireSeed, Butterfly,
    BlueButterfly, Chiken, Skull, Crown, Mimic, Varon, Creamcookie, Mintchoco, Piero, Pot, Tengu, Error, VillageWard,
    Owl, JingleBell, SnowGlobe, GiftBox, Rudolph, BlueFairy, GreenFairy, RedFairy, PetitSpiritKing, Total);

// The pets of each grade of summon, from common to rare.
ENUM(PetGrade1Type, Chiken, Creamcookie, Mintchoco, Piero, Skull, Tengu, VillageWard, Total);

ENUM(PetGrade2Type,
    FireSeed, BlueFireSeed, PurpleFireSeed, Butterfly, BlueButterfly, Mimic, Pot, Varon, Crow, GiftBox, SnowGlobe,
    Total);

ENUM(PetGrade3Type,
    RedDragon, BlackDragon, SoulDragon, Falcon, Parrot, Owl, JingleBell, Rudolph, BlueFairy, GreenFairy, RedFairy,
    Total);

ENUM(PetGrade4Type, Crown, Error, PetitSpiritKing, Total);
