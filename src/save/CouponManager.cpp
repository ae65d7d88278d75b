#include "save/CouponManager.h"

#include "engine/NewId.h"
#include "engine/ReadJson.h"
#include "engine/Within.h"
#include "engine/platform/Platform.h"
#include "framework/Logger.h"
#include "meta/Infomation.h"
#include "platform/PlatformSocial.h"
#include "save/CloudRecord.h"
#include "save/CouponGifts.h"
#include "save/EconomyInstallState.h"
#include "ui/CampNews.h"
#include "ui/GainPopup.h"
#include "ui/NotePopup.h"
#include "ui/PausePanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(CouponManager);

constexpr double answerTime = 10;  // s, for the cloud to look a code up, or to note whose it is
constexpr const char* redeemed = "RedeemedNormalCouponReceipt_v1_";

using nlohmann::json;
using nlohmann::ordered_json;

static std::string TextOf(const json& node, const char* name) {
    const auto member = node.is_object() ? node.find(name) : node.end();
    return member == node.end() ? "" : member->is_string() ? member->get<std::string>() : member->dump();
}

// ---- Claims, as they are stored ----

std::string SavedText(const PendingNormalCouponReceipts& receipts) {
    ordered_json list = ordered_json::array();
    for (const PendingNormalCouponReceipt& receipt : receipts)
        list.push_back({{"couponID", receipt.couponID}, {"claimToken", receipt.claimToken}, {"couponType", receipt.couponType},
                        {"eventTokenItemType", receipt.eventTokenItemType}, {"destinationUserId", receipt.destinationUserId},
                        {"refreshGoldPresentation", false}});
    return ordered_json{{"receipts", list}}.dump();
}

bool ReadSaved(std::string_view text, PendingNormalCouponReceipts& receipts) {
    const json stored = ReadJson(text, OnDamage::Discard);
    const auto list = stored.is_object() ? stored.find("receipts") : stored.end();
    if (list == stored.end() || !list->is_array()) {
        Logger::Warning("[CouponManager] Pending coupon receipt data is invalid.");
        return false;
    }
    receipts.clear();
    for (const json& entry : *list) {
        const PendingNormalCouponReceipt receipt{TextOf(entry, "couponID"), TextOf(entry, "claimToken"), TextOf(entry, "couponType"),
                                                 TextOf(entry, "eventTokenItemType"), TextOf(entry, "destinationUserId")};
        const bool isKnown = std::ranges::any_of(receipts, [&](auto& other) { return other.couponID == receipt.couponID || other.claimToken == receipt.claimToken; });
        if (!isKnown && !receipt.couponID.empty() && !receipt.claimToken.empty() && IsNormalCoupon(receipt.couponType)) receipts.push_back(receipt);
    }
    return true;
}

static bool Keep(const PendingNormalCouponReceipt& receipt) {
    try {
        Store::Transaction stored;
        PendingNormalCouponReceipts all = CouponManager::pending;
        all.push_back(receipt);
        CouponManager::pending = all;
    } catch (const std::exception& error) {
        Logger::Error(std::string("[CouponManager] Pending coupon receipt could not be saved: ") + error.what());
        return false;
    }
    return true;
}

static void Drop(const PendingNormalCouponReceipt& receipt) {
    PendingNormalCouponReceipts others = CouponManager::pending;
    std::erase_if(others, [&](auto& other) { return other.claimToken == receipt.claimToken; });
    if (others.empty()) CouponManager::pending.Forget();
    else CouponManager::pending = others;
}

// ---- What the cloud says ----

static CouponData Read(const std::string& node) {
    const json record = ReadJson(node);
    return {TextOf(record, "type"), TextOf(record, "used"), TextOf(record, "claimToken")};
}

// Nothing when it doesn't answer.
static Task<std::optional<CouponData>> Look(std::string code) {
    try {
        co_await PlatformSocial::AuthenticateCloudWithPlatform();
        co_return Read(co_await Within(answerTime, Platform::cloud->Read("coupon/" + code), PlatformSocial::Account()));
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[CouponManager] Coupon lookup failed: ") + error.what());
    }
    co_return std::nullopt;
}

// Only the first claim changes the record. All later ones read whose it is.
static Task<std::optional<CouponData>> ClaimInCloud(PendingNormalCouponReceipt receipt) {
    try {
        co_await PlatformSocial::AuthenticateCloudWithPlatform();
        auto claim = [receipt](json& record) {
            if (TextOf(record, "type") != receipt.couponType || TextOf(record, "used") != "0") return;
            record["used"] = "1";
            record["claimToken"] = receipt.claimToken;
        };
        co_return Read(co_await Within(answerTime, Platform::cloud->Transaction("coupon/" + receipt.couponID, claim), PlatformSocial::Account()));
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[CouponManager] Coupon claim failed: ") + error.what());
    }
    co_return std::nullopt;
}

// ---- From the typed code to its reward ----

// A window in the middle of a fight would cost him health.
static bool IsAtRest() {
    const Ref<Object> top = services.Ui->TopPopup();
    return top ? top == services.Ui->pausePanel : CampNews::IsQuiet();
}

// It becomes a place in the cloud, and one of a list.
static bool CanBeCode(const std::string& code) {
    return !code.empty() && std::ranges::none_of(code, [](char letter) { return std::iscntrl(static_cast<unsigned char>(letter)) || std::strchr("/.#$[];", letter); });
}

// Else his next load would take the reward away.
static bool IsOwnProgressHere() { return EconomyInstallState::IsScopeInstalled(EconomyInstallState::CurrentScope()); }

void CouponManager::OnFirstFrame() {
    PlatformSocial::UserIdChanged.Add(this, &CouponManager::UserChanged);
    Start(Resume());
}

void CouponManager::UserChanged(const std::string&, const std::string&) {
    StopRoutines();  // they belong to the former one
    asked.clear();
    Start(Resume());
}

Routine CouponManager::Resume() {
    for (const PendingNormalCouponReceipt& receipt : PendingNormalCouponReceipts(pending))
        if (receipt.destinationUserId == CloudRecord::UserId()) co_await Claim(receipt, Asker::Nobody);
}

// Phones write a space behind a word, and who copies a code takes one along.
static std::string WithoutMargin(const std::string& typed) {
    const auto first = typed.find_first_not_of(" \t");
    return first == std::string::npos ? "" : typed.substr(first, typed.find_last_not_of(" \t") - first + 1);
}

void CouponManager::UseCoupon(const std::string& typed) {
    const std::string code = WithoutMargin(typed);
    PlatformSocial::RefreshUserIdentity();  // or it is noticed in the middle, and ends what was asked
    if (IsAsking(code)) return;
    if (!CanBeCode(code) || CloudRecord::UserId().empty()) return CouponWarning("NoCoupon");
    Start(Redeem(code));
}

Routine CouponManager::Redeem(std::string code) {
    const std::string userId = CloudRecord::UserId();
    asked.insert(code);
    const std::optional<CouponData> coupon = co_await Look(code);
    asked.erase(code);
    co_await Until(&IsAtRest);
    if (userId != CloudRecord::UserId()) co_return;  // and soon it is noticed
    const std::string token = CurrentEventToken();
    if (!coupon || (token.empty() && WinsEventTokens(coupon->type))) co_return CouponWarning("NoCoupon");
    if (IsEventCoupon(coupon->type)) co_return UseEventCoupon(code, *coupon);
    if (!IsNormalCoupon(coupon->type)) co_return CouponWarning("NoCoupon");
    if (!IsOwnProgressHere()) co_return CouponWarning("CouponNeedsOwnProgress");

    const auto known = std::ranges::find(pending(), code, &PendingNormalCouponReceipt::couponID);
    PendingNormalCouponReceipt receipt{code, NewId(), coupon->type, WinsEventTokens(coupon->type) ? token : "", userId};
    if (known != pending().end()) receipt = *known;
    else if (!Keep(receipt)) co_return CouponWarning("NoCoupon");
    if (receipt.destinationUserId == userId) co_await Claim(receipt, Asker::Player);
}

Routine CouponManager::Claim(PendingNormalCouponReceipt receipt, Asker asker) {
    asked.insert(receipt.couponID);
    const std::optional<CouponData> coupon = co_await ClaimInCloud(receipt);
    asked.erase(receipt.couponID);
    if (!coupon && asker == Asker::Nobody) co_return;  // the next start asks again
    co_await Until(&IsAtRest);
    if (!coupon) co_return CouponWarning("NoCoupon");
    if (coupon->type != receipt.couponType || coupon->used != "1" || coupon->claimToken != receipt.claimToken) {
        Drop(receipt);
        const bool isUsed = IsNormalCoupon(coupon->type) && !coupon->used.empty() && coupon->used != "0";
        co_return CouponWarning(isUsed ? "UsedCoupon" : "NoCoupon");
    }
    co_await Until([&] { return receipt.destinationUserId == CloudRecord::UserId() && IsOwnProgressHere() && IsAtRest(); });
    Pay(receipt);
}

void CouponManager::Pay(const PendingNormalCouponReceipt& receipt) {
    const std::string paid = redeemed + receipt.claimToken;
    std::vector<Prize> won;
    try {
        Store::Transaction whole;
        Drop(receipt);
        if (Store::GetText(paid) == receipt.couponID) return;
        Store::SetText(paid, receipt.couponID);
        won = GiveCoupon(receipt.couponType, receipt.eventTokenItemType);
    } catch (const std::exception& error) {  // the claim waits
        Logger::Error(std::string("[CouponManager] Coupon reward commit failed: ") + error.what());
        won.clear();
    }
    Show(won);
}

void CouponManager::UseEventCoupon(const std::string& code, const CouponData& coupon) {
    if (coupon.used != "0") return CouponWarning("TerminatedEvnetCoupon");
    std::vector<std::string> used = Infomation::UsedEventCoupons;
    if (std::ranges::count(used, code) > 0) return CouponWarning("UsedCoupon");
    std::vector<Prize> won;
    try {
        Store::Transaction whole;
        used.push_back(code);
        Infomation::UsedEventCoupons = used;
        won = GiveCoupon(coupon.type, CurrentEventToken());
    } catch (const std::exception& error) {
        Logger::Error(std::string("[CouponManager] Event coupon failed: ") + error.what());
        won.clear();
    }
    Show(won);
}

// ---- What he sees of it ----

static void EmptyEntry() { services.Ui->Get<PausePanel>().couponInput->Set(""); }

void CouponManager::Show(const std::vector<Prize>& won) {
    if (won.empty()) return CouponWarning("NoCoupon");
    EmptyEntry();
    services.Sound->PlayOneShotSFX(services.Sound->boxOpenSFX);
    services.Ui->Get<GainPopup>().Show("UseCoupon", won);
}

void CouponManager::CouponWarning(const std::string& textID) {
    EmptyEntry();
    services.Ui->Get<NotePopup>().Show({"GiftCode", "Portrait_NPC_Knight", textID});
}
