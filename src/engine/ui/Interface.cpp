#include "engine/ui/Controls.h"

// STAND-IN: an empty step of the frame.
void Interface::Update() {}
