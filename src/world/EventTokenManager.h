#pragma once

#include "composition/Managers.h"

// Tokens of seasonal events.
// STAND-IN: has no more than others call so far.
class EventTokenManager : public Singleton<EventTokenManager> {
public:
};
