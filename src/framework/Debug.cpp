#include "framework/Debug.h"

// STAND-IN: until sprites are drawn.
void Debug::DrawLine(Vec2, Vec2, Color, float) {}
