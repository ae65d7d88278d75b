#pragma once

#include "engine/Object.h"

// "No key!" rises over an exit and is gone. While it is there, it does not begin anew.
struct LockRise { float from = 0.8f, to = 1, seconds = 1; };  // units over its foot
void ShowLockText(Ref<Object> text, const LockRise& rise = {});
