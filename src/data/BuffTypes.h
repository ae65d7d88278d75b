#pragma once

#include "engine/Enum.h"

// What makes somebody stronger or weaker for a while, for the ledgers of EffectLedgers.h.
ENUM(BuffType, None, AttackBoost, SpeedBoost, CriticalBoost, Vampire, Shield, Regeneration, Poison, Burn, Freeze);

// The same for a fight.
ENUM(CombatEffectType,
    None, AttackBoost, CriticalBoost, DamageBoost, SpeedBoost, DefenseBoost, HealthBoost, ManaBoost, StatusEffect,
    SpecialEffect);

// Worn by the hero's object.
ENUM(PlayerAttachEffect, IceLordSynergy, StardustCloud, Obsession, Total);
ENUM(JavelinSpearType, JavelinSpear, JavelinBombSpear, Total);
