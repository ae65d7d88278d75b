#include "engine/draw/Screen.h"

// STAND-IN: no window yet.
bool Screen::IsOpen() { return false; }
void Screen::Draw() {}
void Screen::Present() {}
