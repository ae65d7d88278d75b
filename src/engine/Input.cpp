#include "engine/Input.h"

// STAND-IN: an empty step of the frame.
void Input::Update() {}
