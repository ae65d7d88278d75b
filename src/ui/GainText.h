#pragma once

#include <string>
#include <string_view>

#include "characters/Hits.h"

// What he gains, of texts with a number each. What is 0 is left out.
//     GainText({{"BuffHPInfo", 3}, {"BuffShieldInfo", 0}})  // "Maximum HP +3"
std::string GainText(std::initializer_list<std::pair<const char*, int>> gains, std::string_view between = "\n");

// "Attack +3" and "Attack +4" are "Attack +3 → 4": the same sentence, in which some numbers have grown.
std::string Growth(std::string_view now, std::string_view next);

// "→ 4", in gold: what becomes of something
std::string ArrowTo(std::string_view next);

// What a gift of health would change for the hero: "Maximum HP +2", "Attack +4", "Nothing".
enum class When { Now, Ever };  // Now: nobody heals who is whole. Ever: of what he has got already, or may find some day
std::string GainText(const Gain& gain, std::string_view between = "\n", When when = When::Now);
