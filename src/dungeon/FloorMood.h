#pragma once

#include <string_view>

class Object;

// Gives a room the light, the tint and the things on its walls that its floor has. 7 is the deepest.
void ShowFloorMood(Object& room, int floor);
