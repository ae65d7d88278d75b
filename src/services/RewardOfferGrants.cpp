#include "services/RewardOfferGrants.h"

#include "ui/RevivePanel.h"
#include "ui/UIManager.h"

COMPONENT(RewardOfferGrants);

void RewardOfferGrants::ReviveReward() { services.Ui->Get<RevivePanel>().Accept("AdReward"); }
