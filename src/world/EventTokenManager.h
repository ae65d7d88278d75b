#pragma once

#include "data/ItemGroups.h"
#include "data/PlayerTypes.h"
#include "framework/Managers.h"

enum class InventoryItemType : int;

// A hero's skin that is sold for the event's tokens.
struct EventTokenSkin {
    FIELD(PlayerType, playerType);
    FIELD(int, skinIndex);                     // among that hero's
    FIELD(int, tokenPrice);
};

// The season's event. While one is running, monsters and boxes drop its tokens, and some skins cost them. The scene says
// which one it is.
class EventTokenManager : public Singleton<EventTokenManager> {
public:
    bool IsEventTokenSkin(PlayerType hero, int skinIndex) const;
    std::optional<InventoryItemType> OldToken() const;  // of a feast that is over; the first kind that he has
    static int GoldFor(int tokens);
    void ExchangeEventToken();                          // all of that kind

    FIELD(bool, eventTokenEvent, false);       // one is running
    FIELD(EventToken, eventTokenType, EventToken::FallToken);
    FIELD(std::vector<EventTokenSkin>, eventTokenSkin, {});
};
