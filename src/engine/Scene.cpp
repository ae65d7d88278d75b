#include "engine/Scene.h"

// STAND-IN: one scene that is always there, until scenes load from content.
Scene Scenes::Current() { return {1, ""}; }
void Scenes::Swap() {}
