#include "services/RewardOfferGrants.h"

COMPONENT(RewardOfferGrants);
