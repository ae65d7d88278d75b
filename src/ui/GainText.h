#pragma once

#include <string>

#include "characters/Hits.h"

// What a gift of health would change for the hero, as he is now: "Maximum HP +2", "Attack +4", "Nothing".
std::string GainText(const Gain& gain);
