#pragma once

#include "engine/Enum.h"

// Blessings as most of the game knows them. Who names one of them includes AlterTypes.h, and is compiled again for each new one.
enum class AlterType : int;
extern const AlterType noBlessing;  // AlterType::Total
std::string_view Name(AlterType blessing);
void Read(struct Loading&, const struct Value&, AlterType&);
std::string SavedText(AlterType blessing);
bool ReadSaved(std::string_view text, AlterType& blessing);

// Stores and saves hold a set of blessings as six whole numbers, "AlterType1" to "AlterType6", with 31 blessings each.
constexpr int alterWords = 6, mostBlessings = 31 * alterWords;
constexpr int AlterWord(AlterType alter) { return Int(alter) / 31; }  // from 0
constexpr int AlterBit(AlterType alter) { return 1 << Int(alter) % 31; }

// The altars in the rooms.
ENUM(Alter, Alter_Fixed, Alter_Random, Total);

// Total ends those that spirit altars choose from; blessings grant the rest.
ENUM(SpiritBuffType,
    Empty, Attack, Hp, Shield, Total, BreathOfTheSpirit, SpiritTorch, SpiritHandAxe, AbyssTorch, EternalTorch,
    SpiritShield, SpiritAttack, SpiritDefense, SpiritSpeed);

// What the balance altar trades.
ENUM(BalanceAlterType, PlayerHP, PlayerShield, EnemyHP, Damage, Alter, Total);
ENUM(MysticCardType, FixedAlter, RandomAlter, HPRecovery, Shield, GoldenHeart, GoldPocket, Dagger, Total);
ENUM(DarkShamanCardType, Oblivion1, Oblivion2, Illusion1, Illusion2, Fate1, Fate2, Total);
