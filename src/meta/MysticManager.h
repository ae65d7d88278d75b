#pragma once

#include "composition/Managers.h"

// The mystic and her cards.
// STAND-IN: has no more than others call so far.
class MysticManager : public Singleton<MysticManager> {
public:
};
