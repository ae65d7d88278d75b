#pragma once

#include "composition/Managers.h"

// Where features ask for a reward offer.
// STAND-IN: has no more than others call so far.
class RewardOfferManager : public Singleton<RewardOfferManager> {
public:
};
