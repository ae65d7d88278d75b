#include "engine/draw/Screen.h"

// STAND-IN: no window yet.
bool Screen::IsOpen() { return false; }
void Screen::Draw() {}
void Screen::Present() {}
int Screen::Height() { return 960; }
bool Screen::Save(const std::string&) { return false; }
