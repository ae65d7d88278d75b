#pragma once

#include <string>
#include <string_view>

#include "characters/Hits.h"

// What he gains, of texts with a number each. What is 0 is left out.
//     GainText({{"BuffHPInfo", 3}, {"BuffShieldInfo", 0}})  // "Maximum HP +3"
std::string GainText(std::initializer_list<std::pair<const char*, int>> gains, std::string_view between = "\n");

// What a gift of health would change for the hero, as he is now: "Maximum HP +2", "Attack +4", "Nothing".
std::string GainText(const Gain& gain);
