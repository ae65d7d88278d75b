#include "engine/Tween.h"

// STAND-IN: an empty step of the frame.
void Tweens::Update() {}
