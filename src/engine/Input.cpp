#include "engine/Input.h"

// STAND-IN: an empty step of the frame.
void Input::Update() {}
void Input::Key(std::string_view, bool) {}
void Input::Finger(int, Phase, Vec2) {}
