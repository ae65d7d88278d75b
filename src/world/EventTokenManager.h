#pragma once

#include "composition/Managers.h"
#include "data/ItemTypes.h"

// Tokens of seasonal events.
// STAND-IN: has no more than others call so far.
class EventTokenManager : public Singleton<EventTokenManager> {
public:
    bool eventTokenEvent = false;              // one is running
    EventToken eventTokenType = EventToken::Total;
};
