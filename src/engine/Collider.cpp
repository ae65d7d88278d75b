#include "engine/Collider.h"

// STAND-IN: an empty step of the frame.
void Contacts::Step() {}
