#pragma once

#include <string>

// What is shut, or can't be paid, is heard, and the hero says why.
void SayShut(const std::string& textKey);
