#include "world/EventTokenManager.h"

COMPONENT(EventTokenManager);

bool EventTokenManager::IsEventTokenSkin(PlayerType hero, int skinIndex) const {
    return std::ranges::any_of(eventTokenSkin, [&](const EventTokenSkin& skin) { return skin.playerType == hero && skin.skinIndex == skinIndex; });
}
