#pragma once

#include <string>

#include "combat/HeldBlessings.h"
#include "ui/GainText.h"

// What a blessing or a synergy does, in the player's language, and what a spirit adds to it. Who has no health, or no shield,
// reads what he gets: "Food: maximum HP +2 → Shield +2."
std::string BlessingName(Kind kind, SpiritBuffType spirit = SpiritBuffType::Empty);
std::string BlessingInfo(Kind kind, SpiritBuffType spirit = SpiritBuffType::Empty, When when = When::Now);
std::string UsualInfo(Kind kind);  // as others read it, whoever plays
