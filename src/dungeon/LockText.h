#pragma once

#include "engine/Object.h"

// "No key!" rises over an exit and is gone. While it is there, it does not begin anew.
void ShowLockText(Ref<Object> text);
