#pragma once

#include "composition/Managers.h"

// What the people of the camp and the dungeon say.
// STAND-IN: has no more than others call so far.
class DialogManager : public Singleton<DialogManager> {
public:
};
