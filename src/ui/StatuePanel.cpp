#include "ui/StatuePanel.h"

#include "data/StringManager.h"
#include "engine/platform/Platform.h"
#include "meta/RewardOfferGrants.h"
#include "ui/Alram.h"

COMPONENT(StatuePanel);

void StatuePanel::GoldenGhoulStatueAD() {
    Close();
    if (Platform::isOnline) RewardOfferGrants::GoldenGhoulStatueReward();
    else services.Alert->Open({}, services.Strings->GetString("NoInternet"), 1);
}
