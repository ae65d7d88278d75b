#pragma once

#include "engine/Scene.h"

// The first guides play in scenes of their own, where some rules are off.
inline bool IsTutorialScene() { return Scenes::Current().name.find("Tutorial") != std::string::npos; }
