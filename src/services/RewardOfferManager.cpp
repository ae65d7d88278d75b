#include "services/RewardOfferManager.h"

COMPONENT(RewardOfferManager);
