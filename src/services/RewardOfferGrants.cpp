#include "services/RewardOfferGrants.h"

#include "data/ArcadeCoinRuntimeService.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "enemies/GoldenGhoulStatueBehvaiour.h"
#include "flow/GameManager.h"
#include "meta/AlterBook.h"
#include "meta/ArtifactManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/PlayerSelect.h"
#include "services/Analytics.h"
#include "services/ProgressionFunnel.h"
#include "services/RewardOfferManager.h"
#include "ui/EndPanel.h"
#include "ui/RevivePanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(RewardOfferGrants);

void RewardOfferGrants::ReviveReward() {
    RevivePanel& offer = services.Ui->Get<RevivePanel>();
    if (!offer.IsAsking()) return;
    ProgressionFunnel::RecordCurrent("revive_ad_reward_received");
    offer.Accept("AdReward");
}

void RewardOfferGrants::CandleReviveReward() { services.Ui->Get<EndPanel>().lost->Grant(PaperAnswer::FireFree); }
void RewardOfferGrants::ArcadeCoinReward() {
    if (!ArcadeCoinRuntimeService().ArcadeCoinOfferReward({}).coinChanged) return;
    services.Sound->PlayOneShotSFX(services.Sound->coinChargeSFX);
    services.Analytics->RewardAdWatched("RewardedVideo", Name(RewardOfferType::ArcadeCoin));
}
void RewardOfferGrants::BonfireSummonReward() { services.PlayerSelection->RewardPlayerGachaAD(); }
void RewardOfferGrants::GetExpReward() { services.PlayerSelection->PlayerPurchaseExpReward(); }
void RewardOfferGrants::ArtifactReward() { services.Artifacts->RewardArtfactAD(); }
void RewardOfferGrants::ShamanAltarAcquireReward() { services.AlterBook->RewardGetNewAlterAD(); }
void RewardOfferGrants::StoreGetItemReward() { services.MonsterShop->RewardItemAD(); }
void RewardOfferGrants::StoreResetReward() { services.MonsterShop->ResetStore(); }

void RewardOfferGrants::GoldenGhoulStatueReward() {
    constexpr int rooms = 34;                        // as if he hadn't been seen for so long
    services.Game->OnGoldenGhoulStatue(true);
    if (services.Statue) services.Statue->ChangeState();
    Enemy_GoldenGhoul::floorCount = rooms;
}
