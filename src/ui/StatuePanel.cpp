#include "ui/StatuePanel.h"

#include "data/StringManager.h"
#include "engine/platform/Platform.h"
#include "meta/RewardOfferGrants.h"
#include "ui/Alram.h"
#include "world/SoundManager.h"

COMPONENT(StatuePanel);

void StatuePanel::GoldenGhoulStatueAD() {
    Close();
    if (!Platform::isOnline) return services.Alert->Open({}, services.Strings->GetString("NoInternet"), 1);
    RewardOfferGrants::GoldenGhoulStatueReward();
    services.Sound->PlayOneShotSFX(services.Sound->useAlterSFX);
}
