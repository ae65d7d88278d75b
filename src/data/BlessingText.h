#pragma once

#include <string>

#include "data/OfferTypes.h"

// What a blessing does, in the player's language, and what a spirit adds to it.
std::string BlessingName(AlterType blessing, SpiritBuffType spirit = SpiritBuffType::Empty);
std::string BlessingInfo(AlterType blessing, SpiritBuffType spirit = SpiritBuffType::Empty);
