#pragma once

#include "engine/Enum.h"

// The timed buffs of BuffManager.
ENUM(BuffType, None, AttackBoost, SpeedBoost, CriticalBoost, Vampire, Shield, Regeneration, Poison, Burn, Freeze);

// The timed effects of CombatEffectManager.
ENUM(CombatEffectType,
    None, AttackBoost, CriticalBoost, DamageBoost, SpeedBoost, DefenseBoost, HealthBoost, ManaBoost, StatusEffect,
    SpecialEffect);

// Worn by the hero's object.
ENUM(PlayerAttachEffect, IceLordSynergy, StardustCloud, Obsession, Total);
ENUM(JavelinSpearType, JavelinSpear, JavelinBombSpear, Total);
