#include "meta/RewardOfferClaims.h"

#include "engine/ForEach.h"
#include "engine/ReadJson.h"
#include "engine/Saved.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/RewardOfferManager.h"
#include "save/EconomyInstallState.h"

using Claim = RewardAdClaimContext;
using Json = nlohmann::ordered_json;

// One stands where each version of the game looks for it. Those of other players lie beside it until they are back.
static Saved<std::string> pending{"PendingEarnedRewardedAd_v1"}, waiting{"WaitingEarnedRewardedAds_v1"};

static void ForEachMember(auto& claim, const auto& visit) {
#define VISIT(name) visit(#name, claim.name);
    FOR_EACH(VISIT, version, requestToken, rewardType, claimId, earnedAtUtc, claimDate, accountScopeId, requestSessionGeneration,
             requestEconomyInstallGeneration, requestRuntimeInstanceId, sceneHandle, playerEntityId, arcadeCoinAtRequest, arcadeAdCountAtRequest,
             requiredSteps, appliedSteps, rewardAmount, primaryBase, primaryTarget, secondaryBase, secondaryTarget, checkpointPrimaryBase,
             checkpointPrimaryTarget, checkpointSecondaryBase, checkpointSecondaryTarget, goldBase, goldTarget, checkpointGoldBase,
             checkpointGoldTarget, achievementBase, achievementTarget, chestLevelBase, chestLevelTarget, chestExperienceBase, chestExperienceTarget,
             arcadeAdCountBase, arcadeAdCountTarget, cooldownBase, cooldownTarget, auxiliaryTimeBase, auxiliaryTimeTarget, forceEconomyRebase)
#undef VISIT
}

static std::string Text(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

static Json Written(const Claim& claim) {
    Json text;
    ForEachMember(claim, [&](const char* name, auto& member) { text[name] = member; });
    return text;
}

static Claim Read(const Json& text) {
    Claim claim;
    ForEachMember(claim, [&](const char* name, auto& member) {
        if (text.contains(name)) text[name].get_to(member);
    });
    const auto type = Parse<RewardOfferType>(claim.rewardType);
    const bool isDaily = type == RewardOfferType::DailyReward || type == RewardOfferType::ArcadeCoin;
    const bool isId = claim.claimId.size() == 32 && claim.claimId.find_first_not_of("0123456789abcdefABCDEF") == std::string::npos;
    const char* problem = claim.version != 3 ? "version" :
        !type || !RewardOfferManager::CanRecoverAfterRestart(*type) ? "rewardType" :
        claim.requestToken < 1 ? "requestToken" :
        !isId ? "claimId" :
        claim.accountScopeId.empty() ? "accountScopeId" :
        !DateTime::Parse(claim.earnedAtUtc) ? "earnedAtUtc" :
        isDaily && !claim.Day() ? "claimDate" :
        type == RewardOfferType::ArcadeCoin && (claim.arcadeAdCountAtRequest < 1 || claim.arcadeCoinAtRequest < 0) ? "arcadeAdCountAtRequest" : nullptr;
    if (problem) throw Error(std::string("its ") + problem + " is wrong");
    return claim;
}

std::optional<DateTime> RewardAdClaimContext::Day() const {
    BusinessDay day;
    return ReadSaved(claimDate, day) ? std::optional<DateTime>(day) : std::nullopt;
}

// Noted in the claim, or only with the value itself.
bool RewardAdClaimContext::WasGiven(RewardStep step) const {
    constexpr std::pair<int, const char*> receipts[] = {
        {RewardStepPrimary | RewardStepSecondary, "LastGrantedRewardAdInventoryStep_v1"}, {RewardStepGold, "LastGrantedRewardAdGoldStep_v1"},
        {RewardStepAchievement, "LastGrantedRewardAdAchievementStep_v1"}, {RewardStepChest, "LastGrantedRewardAdChestStep_v1"},
        {RewardStepAuxiliaryTime, "LastGrantedPurchaseBuffRewardAdClaim_v1"}};
    if (forceEconomyRebase) return false;
    const std::string receipt = Store::GetText(std::ranges::find_if(receipts, [step](auto& one) { return one.first & step; })->second);
    return appliedSteps & step || receipt == claimId + ":" + std::to_string(step) || receipt == claimId;
}

// ---- Those that are stored ----

static void Keep(const std::vector<Claim>& claims);

static std::vector<Claim> All() {
    std::vector<Claim> claims;
    bool isWrong = false;
    const auto collect = [&](const Saved<std::string>& saved) {
        if (saved->empty()) return;
        const Json text = ReadJson<Json>(saved(), OnDamage::Discard);
        for (const Json& one : text.is_array() ? text : Json::array({text})) try {
            claims.push_back(Read(one));
        } catch (const std::exception& error) {
            Logger::Warning(std::string("[ADS] Invalid durable reward claim was discarded: ") + error.what());
            isWrong = true;
        }
    };
    collect(pending);
    collect(waiting);
    if (isWrong) Keep(claims);
    return claims;
}

// The first one takes the place that all know.
static void Keep(const std::vector<Claim>& claims) {
    Json others = Json::array();
    for (std::size_t i = 1; i < claims.size(); ++i) others.push_back(Written(claims[i]));
    claims.empty() ? pending.Forget() : pending(Text(Written(claims[0])));
    others.empty() ? waiting.Forget() : waiting(Text(others));
}

std::optional<Claim> RewardOfferClaims::Of(const std::string& scope) {
    if (pending->empty() && waiting->empty()) return {};  // asked for in each frame
    const std::vector<Claim> claims = All();
    const auto his = std::ranges::find(claims, scope, &Claim::accountScopeId);
    return his == claims.end() ? std::nullopt : std::optional(*his);
}

void RewardOfferClaims::Add(const Claim& claim) {
    Store::Transaction whole;
    std::vector<Claim> claims = All();
    claims.insert(claims.begin(), claim);
    Keep(claims);
}

void RewardOfferClaims::End(const Claim& claim) {
    std::vector<Claim> claims = All();
    std::erase_if(claims, [&](const Claim& other) { return other.claimId == claim.claimId; });
    Keep(claims);
}

// ---- Another player's progress ----

void RewardOfferClaims::FollowGuestToAccount(const std::string& guestScope, const std::string& accountScope) {
    std::vector<Claim> claims = All();
    for (Claim& claim : claims)
        if (claim.accountScopeId == guestScope) claim.accountScopeId = accountScope;
    Keep(claims);
}

void RewardOfferClaims::MergeAfterCloudInstall(const std::string& accountScope) {
    std::vector<Claim> claims = All();
    std::erase_if(claims, [&](const Claim& claim) { return claim.accountScopeId == accountScope && RewardOfferManager::HasHad(claim); });
    for (Claim& claim : claims) {
        if (claim.accountScopeId != accountScope) continue;
        claim.appliedSteps = 0, claim.forceEconomyRebase = true;
        ArcadeCoinRuntimeService().StageClearArcadeCoinOfferRewardReceipts(claim.claimId, true, true);
    }
    Keep(claims);
}

static const ScriptState claimState([](nlohmann::json& state) {
    if (const auto claim = RewardOfferClaims::Of(EconomyInstallState::CurrentScope())) state["claim"] = claim->rewardType;
});
