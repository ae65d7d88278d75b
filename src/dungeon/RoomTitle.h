#pragma once

#include "dungeon/Map.h"

// Titles have two lines: the stage, with a level behind it where there is one, and the floor in larger letters.
std::string RoomTitle(const std::string& secondLine, std::optional<int> level = {});
std::string RoomText(const std::string& key);  // of the text table
std::string FloorLine();
