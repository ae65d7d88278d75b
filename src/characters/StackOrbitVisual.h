#pragma once

#include <vector>

#include "engine/Ref.h"

class Object;

// Small tokens that circle a character: they slide to and fro, behind him and before him.
namespace StackOrbitVisual {
void Refresh(const std::vector<Ref<Object>>& tokens, int count);  // each frame while there are some, and once when there are none
}
