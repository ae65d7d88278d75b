#pragma once

#include <string>

// 32 hexadecimal digits that nobody else has. They come from the system's own chance: the game's repeats itself with its seed.
std::string NewId();
