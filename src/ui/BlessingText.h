#pragma once

#include <string>

#include "combat/HeldBlessings.h"
#include "ui/GainText.h"

// What a blessing does, in the player's language, and what a spirit adds to it.
std::string BlessingName(AlterType blessing, SpiritBuffType spirit = SpiritBuffType::Empty);
std::string BlessingInfo(AlterType blessing, SpiritBuffType spirit = SpiritBuffType::Empty, When when = When::Now);
// A text about it for who has no health, or no shield: "Food: maximum HP +2 → Shield +2."
std::string AsHeGetsIt(std::string text, Kind kind, When when);
