#include "meta/RewardOfferManager.h"

#include "data/StringManager.h"
#include "engine/NewId.h"
#include "engine/platform/Platform.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/CodeStyleGuide.h"
#include "framework/Logger.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/Buy.h"
#include "meta/DailyWeekRewardManager.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferClaims.h"
#include "meta/RewardOfferGrants.h"
#include "meta/TreasureManager.h"
#include "platform/Manager.h"
#include "platform/NotificationManager.h"
#include "platform/PlatformSocial.h"
#include "platform/ProgressionFunnel.h"
#include "save/CloudSaveUiHelper.h"
#include "save/EconomyInstallState.h"
#include "save/UserDataManager.h"
#include "ui/Alram.h"
#include "ui/CloudPopup.h"
#include "ui/UIManager.h"

COMPONENT(RewardOfferManager);

constexpr double hour = 3600;    // s
constexpr double rest = 1;       // s, between two attempts to hand a gift over
constexpr double tolerance = 60; // s, by which the trusted time may have been corrected since

using Claim = RewardAdClaimContext;

// ---- Those that come again ----

struct Offer {
    RewardOfferType type;
    Saved<DateTime>& next;
    float hours;
    std::optional<PushDataID> reminder = {};
    bool needsNetwork = false;

    // One that is further away than it can be was set by a wrong clock, and must not keep him waiting for years.
    bool IsWrong(DateTime now) const { return next->ToUtc() - now.ToUtc() > hours * hour + tolerance; }
    bool IsReady(DateTime now) const { return next->ToUtc() <= now.ToUtc() || IsWrong(now); }
    void Remind() const {
        const double wait = next->ToUtc() - services.ServerTime->ServerTimeUtcNow();
        if (reminder && wait > 0)  // a phone may refuse it, and he has his gift all the same
            CodeStyleGuide::CodeQuality::SafeExecute([&] { services.Notifications->SetNotification(*reminder, static_cast<float>(wait / hour)); }, "ADS", "Remind");
    }
};

static std::span<const Offer> Offers() {
    using enum RewardOfferType;
    static const Offer rows[] = {
        {PurchaseGold, GameManager::purchaseGoldADTime, 2, PushDataID::Gold},
        {PurchaseCandle, GameManager::purchaseHourGlassADTime, 1, PushDataID::Hourglass},
        {PurchaseBuff, GameManager::purchaseBuffADTime, 0.5f},
        {BonfireSummon, GameManager::adGachaTime, 3, PushDataID::Gatcha, true},
        {GetExp, GameManager::adGetExpTime, 4, PushDataID::Exp, true}};
    return rows;
}
static const Offer* Find(RewardOfferType type) {
    const auto row = std::ranges::find(Offers(), type, &Offer::type);
    return row == Offers().end() ? nullptr : &*row;
}
static const Offer& RowOf(RewardOfferType type) { return *Find(type); }

bool RewardOfferManager::IsReady(RewardOfferType type) const { return RowOf(type).IsReady(services.ServerTime->ServerTimeUtcNow()); }

std::string RewardOfferManager::TimeTo(RewardOfferType type) const {
    return IsReady(type) ? "" : services.ServerTime->TimeTo(RowOf(type).next());
}

float RewardOfferManager::HoursBetween(RewardOfferType type) const { return RowOf(type).hours; }

// He may be in the shop while the last chance of his run waits: it waits on.
static void Ask(const std::function<void()>& then, const char* text, int buttons) {
    int token = 0;
    services.Alert->TryOpenWithTokenPreservingTimeScale(then, services.Strings->GetString(text), buttons, token);
}
static void Refuse(const char* text) { Ask({}, text, 1); }

const char* RewardOfferManager::Problem(RewardOfferType type) const {
    const bool isOnline = Platform::isOnline;
    if (services.ServerTime->IsServerTimeTrusted() && (isOnline || !RowOf(type).needsNetwork)) return IsReady(type) ? nullptr : "cooldown";
    if (isOnline) services.ServerTime->RequestTrustedServerTime();
    const bool hasNetwork = isOnline && !services.ServerTime->IsOffline();
    Refuse(hasNetwork ? "ADNotLoad" : "NoInternet");
    return hasNetwork ? "server_time_unavailable" : "offline";
}

bool RewardOfferManager::Give(RewardOfferType type, const std::function<void()>& give) {
    const Offer& offer = RowOf(type);
    DateTime now;
    if (!services.ServerTime->TryGetTrustedUtcTime(now) || !offer.IsReady(now)) return false;
    Buy({}, [&] {
        offer.next = (now + offer.hours * hour).ToLocal();  // the clock on the wall may be set back meanwhile
        give();
    });
    offer.Remind();
    return true;
}

// ---- Claims ----

bool RewardOfferManager::CanRecoverAfterRestart(RewardOfferType type) {
    using enum RewardOfferType;
    return type == PurchaseCandle || type == PurchaseGold || type == PurchaseBuff || type == DailyReward || type == ArcadeCoin;
}

static DateTime NextAfter(const Claim& claim) {
    return DateTime::Parse(claim.earnedAtUtc)->ToUtc() + RowOf(*Parse<RewardOfferType>(claim.rewardType)).hours * hour;
}

void RewardOfferManager::CoolDown(const Claim& claim) { RowOf(*Parse<RewardOfferType>(claim.rewardType)).next = NextAfter(claim).ToLocal(); }

void RewardOfferManager::Remind(const Claim& claim) {
    if (const Offer* offer = Find(*Parse<RewardOfferType>(claim.rewardType))) offer->Remind();
}

// What comes again tells by its next time.
bool RewardOfferManager::HasHad(const Claim& claim) {
    const RewardOfferType type = *Parse<RewardOfferType>(claim.rewardType);
    if (type == RewardOfferType::ArcadeCoin) return false;
    if (type == RewardOfferType::DailyReward) return GameManager::dailyRewardDate() >= *claim.Day();
    const Offer& offer = RowOf(type);
    return offer.next->ToUtc() >= NextAfter(claim) && !offer.IsWrong(services.ServerTime ? services.ServerTime->ServerTimeUtcNow() : DateTime::UtcNow());
}

static bool MayHave(RewardOfferType type, DateTime now) {
    using enum RewardOfferType;
    if (type == DailyReward) return GameManager::dailyRewardDate() < now.Date();
    if (type == ArcadeCoin) return services.Arcade->ArcadeADCount > 0 && ArcadeCoinRuntimeService().CanReceiveArcadeCoinReward();
    return RowOf(type).IsReady(now) && (type != PurchaseBuff || TreasureManager::IsUnlocked(ChestGift::Buff));
}

static Claim Earned(RewardOfferType type, DateTime now) {
    static int requests = 0;
    Claim claim;
    claim.requestToken = ++requests;
    claim.rewardType = Name(type);
    claim.claimId = NewId();
    claim.earnedAtUtc = now.Text();
    claim.accountScopeId = EconomyInstallState::CurrentScope();
    if (type == RewardOfferType::DailyReward || type == RewardOfferType::ArcadeCoin) claim.claimDate = SavedText(BusinessDay(now.Date()));
    if (type == RewardOfferType::ArcadeCoin) {
        claim.arcadeCoinAtRequest = services.Inventory->ArcadeCoin();
        claim.arcadeAdCountAtRequest = services.Arcade->ArcadeADCount;
    }
    if (type == RewardOfferType::PurchaseGold) claim.rewardAmount = TreasureManager::GoldReward();
    if (type == RewardOfferType::PurchaseCandle) claim.rewardAmount = TreasureManager::HourglassReward();
    return claim;
}

RewardOfferManager::Recovery RewardOfferManager::TryRecoverDurableRewardClaim() {
    const std::string scope = EconomyInstallState::CurrentScope();
    const auto claim = RewardOfferClaims::Of(scope);
    DateTime now;
    if (!claim) return Recovery::Nothing;
    if (!EconomyInstallState::IsScopeInstalled(scope) || !services.ServerTime->TryGetTrustedUtcTime(now)) return Recovery::Waits;
    const bool isOfTomorrow = claim->Day() && *claim->Day() > now.Date();  // a wrong clock was believed
    if (isOfTomorrow || HasHad(*claim)) return RewardOfferClaims::End(*claim), Recovery::Nothing;
    if (!RewardOfferGrants::Deliver(*claim)) return Recovery::Waits;
    if (claim->rewardType == Name(RewardOfferType::DailyReward)) services.DailyWeekReward->hasCome = true;
    return Recovery::HandedOver;
}

void RewardOfferManager::RemindOfAll() {
    for (const Offer& offer : Offers()) offer.Remind();
}

void RewardOfferManager::OnFirstFrame() {
    RemindOfAll();  // not every device keeps its reminders when the game ends
    Start(RecoverDurableRewardWhenReady());
}

Routine RewardOfferManager::RecoverDurableRewardWhenReady() {
    for (;; co_await RealSeconds(rest))
        CodeStyleGuide::CodeQuality::SafeExecute([] { TryRecoverDurableRewardClaim(); }, "RewardOfferManager", "TryRecoverDurableRewardClaim");
}

// The progress on this device belongs to an account that isn't signed in. Mostly that is his own: then he gets what he asked for.
static void LeadToHisOwn(const std::function<void()>& again) {
    if (!PlatformSocial::IsAuthenticated() && !Platform::isOnline) return Refuse("NoInternet");
    if (!PlatformSocial::IsAuthenticated())
        return PlatformSocial::Authenticate(true, [again, here = services.RewardOffers.Get()](bool isSignedIn, const std::string&) {
            if (!here) return;  // he has gone on meanwhile
            if (!isSignedIn) return Refuse("GiftOfAccount");
            CloudSaveUiHelper::NotifySocialSignInReady();
            again();
        });
    if (!CloudSaveUiHelper::IsCloudSaveLoadAllowed()) return Refuse("GiftOfAnother");
    const auto showBackup = [] {
        CloudPopup& backup = services.Ui->Get<CloudPopup>();
        services.UserData->PreviewState() == CloudPreviewLoadState::Empty ? backup.OpenCloudSavePopup() : backup.OpenCloudLoadPopup();
    };
    Ask(showBackup, "GiftOfAnother", 2);
}

const char* RewardOfferManager::Request(RewardOfferType type, const std::function<void()>& again) {
    const std::string scope = EconomyInstallState::CurrentScope();
    if (!EconomyInstallState::IsScopeInstalled(scope)) return LeadToHisOwn(again), "ContextExpired";
    const auto earlier = RewardOfferClaims::Of(scope);
    const Recovery recovery = TryRecoverDurableRewardClaim();
    if (recovery == Recovery::Waits) return Refuse("ADNotLoad"), "busy";
    if (recovery == Recovery::HandedOver && earlier->rewardType == Name(type)) return nullptr;  // it was on its way to him
    DateTime now;
    if (!services.ServerTime->TryGetTrustedUtcTime(now)) return services.ServerTime->RequestTrustedServerTime(), "TrustedTimeUnavailable";
    if (!MayHave(type, now)) return "ContextExpired";
    try {
        const Claim claim = Earned(type, now);
        RewardOfferClaims::Add(claim);
        if (RewardOfferGrants::Deliver(claim)) return nullptr;
    } catch (const std::exception& error) {
        Logger::Error(std::string("[ADS] Earned reward could not be persisted: ") + error.what());
    }
    return Refuse("ADNotLoad"), "ContextExpired";
}

bool RewardOfferManager::ShowReward(RewardOfferType type, const std::function<void()>& again) {
    const std::string name(Name(type));
    ProgressionFunnel::RecordCurrent("reward_ad_requested", name);
    const char* problem = Request(type, again);
    if (problem) ProgressionFunnel::RecordCurrent("reward_ad_unavailable", name + "/" + problem);
    return !problem;
}
