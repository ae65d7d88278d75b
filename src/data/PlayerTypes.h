#pragma once

#include "engine/Enum.h"

// The heroes. Their names end the keys of all that is stored for each of them.
ENUM(PlayerType,
    SwordMan, Archer, Magician, Theif, Ghoul, KeyMaster, BloodMage, Dwarf, DarkSwordMan, Shaman, Sylph, Monk,
    VisionMage, Gunner, IceWizard, Poor, Reaper, Dancer, Samurai, Berserker, Quby, Pirate, LightningMage,
    ElementalMaster, SoulHunter, Queen, DarkStalker, Total);

// The lists of the summon. A hero's number here is not that of PlayerType: Same<PlayerType>(value) finds the hero.
ENUM(NormalPlayerType,
    SwordMan, Archer, Magician, Theif, Ghoul, KeyMaster, Dwarf, DarkSwordMan, Shaman, Gunner, IceWizard, Poor, Dancer,
    Berserker, LightningMage, SoulHunter, Total);

ENUM(SpecialPlayerType,
    BloodMage, Sylph, Monk, VisionMage, Reaper, Samurai, Quby, Pirate, ElementalMaster, DarkStalker, Total);

ENUM(WeeklyRewardPlayerType, Queen, Total);

// Who shoots instead of striking.
ENUM(LongDistancePlayer, Archer, Gunner);
ENUM(MedalType, Royal, Hardcore, Total);
ENUM(SamuraiStance, Shadow, Devide);

// What the elemental master commands.
ENUM(ElementalType, Fire, Ice, Wind, Earth, Total);
