#include "services/RewardOfferManager.h"

#include "data/StringManager.h"
#include "engine/services/Platform.h"
#include "flow/GameManager.h"
#include "framework/Manager.h"
#include "meta/Buy.h"
#include "services/NotificationManager.h"
#include "services/RewardOfferClaims.h"
#include "ui/Alram.h"

COMPONENT(RewardOfferManager);

// Those that come again
struct Offer {
    RewardOfferType type;
    Saved<DateTime>& next;
    float hours;
    std::optional<PushDataID> reminder = {};
    bool needsNetwork = false;
};

static const Offer& RowOf(RewardOfferType type) {
    using enum RewardOfferType;
    static const Offer rows[] = {
        {PurchaseGold, GameManager::purchaseGoldADTime, 2, PushDataID::Gold},
        {PurchaseCandle, GameManager::purchaseHourGlassADTime, 1, PushDataID::Hourglass},
        {PurchaseBuff, GameManager::purchaseBuffADTime, 0.5f},
        {BonfireSummon, GameManager::adGachaTime, 3, PushDataID::Gatcha, true},
        {GetExp, GameManager::adGetExpTime, 4, PushDataID::Exp, true}};
    return *std::ranges::find(rows, type, &Offer::type);
}

bool RewardOfferManager::IsReady(RewardOfferType type) const { return RowOf(type).next() <= services.ServerTime->ServerTimeNow(); }

std::string RewardOfferManager::TimeTo(RewardOfferType type) const { return services.ServerTime->TimeTo(RowOf(type).next()); }

float RewardOfferManager::HoursBetween(RewardOfferType type) const { return RowOf(type).hours; }

const char* RewardOfferManager::Problem(RewardOfferType type) const {
    const bool isOnline = Platform::isOnline;
    if (services.ServerTime->IsServerTimeTrusted() && (isOnline || !RowOf(type).needsNetwork)) return IsReady(type) ? nullptr : "cooldown";
    if (isOnline) services.ServerTime->RequestTrustedServerTime();
    services.Alert->Open({}, services.Strings->GetString(isOnline ? "ADNotLoad" : "NoInternet"), 1);
    return isOnline ? "server_time_unavailable" : "offline";
}

bool RewardOfferManager::Give(RewardOfferType type, const std::function<void()>& give) {
    const Offer& offer = RowOf(type);
    DateTime now;
    if (!services.ServerTime->TryGetTrustedServerTime(now) || offer.next() > now) return false;
    Buy({}, [&] {
        offer.next = now + offer.hours * 3600;
        give();
    });
    if (offer.reminder) services.Notifications->SetNotification(*offer.reminder, offer.hours);
    return true;
}

bool RewardOfferManager::CanRecoverAfterRestart(RewardOfferType type) {
    using enum RewardOfferType;
    return type == PurchaseCandle || type == PurchaseGold || type == PurchaseBuff || type == DailyReward || type == ArcadeCoin;
}

// What comes again tells by its next time.
bool RewardOfferManager::HasHad(const RewardAdClaimContext& claim) {
    const RewardOfferType type = *Parse<RewardOfferType>(claim.rewardType);
    if (type == RewardOfferType::ArcadeCoin) return false;
    if (type == RewardOfferType::DailyReward) return GameManager::dailyRewardDate() >= *claim.Day();
    return RowOf(type).next().ToUtc() >= DateTime::Parse(claim.earnedAtUtc)->ToUtc() + RowOf(type).hours * 3600;
}
