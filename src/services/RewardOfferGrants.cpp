#include "services/RewardOfferGrants.h"

#include "meta/PlayerSelect.h"
#include "ui/RevivePanel.h"
#include "ui/UIManager.h"

COMPONENT(RewardOfferGrants);

void RewardOfferGrants::ReviveReward() { services.Ui->Get<RevivePanel>().Accept("AdReward"); }
void RewardOfferGrants::BonfireSummonReward() { services.PlayerSelection->RewardPlayerGachaAD(); }
void RewardOfferGrants::GetExpReward() { services.PlayerSelection->PlayerPurchaseExpReward(); }
