#pragma once

#include <set>

#include "engine/Saved.h"
#include "framework/Managers.h"

struct Prize;

// A player's claim on a code that only one can have.
struct PendingNormalCouponReceipt {
    std::string couponID, claimToken, couponType, eventTokenItemType, destinationUserId;
};
struct PendingNormalCouponReceipts : std::vector<PendingNormalCouponReceipt> {};
std::string SavedText(const PendingNormalCouponReceipts& receipts);
bool ReadSaved(std::string_view text, PendingNormalCouponReceipts& receipts);

// What the cloud knows of a code.
struct CouponData {
    std::string type, used, claimToken;  // "0": it is free, or its event still runs
};

// Redeems the codes that a player types. The cloud knows them: `coupon/GIFT24` has a type, and whether it is used up.
//
// A claim is stored before the cloud hears of it, and goes in the same moment in which its reward comes. Until then it is asked
// for again at each start, and the cloud's answer stays the same: so a code that was cut short anywhere is paid once.
class CouponManager : public Singleton<CouponManager> {
public:
    void OnFirstFrame() override;
    void UseCoupon(const std::string& code);
    bool IsAsking(const std::string& code) const { return asked.contains(code); }

    static inline Saved<PendingNormalCouponReceipts> pending{"PendingNormalCouponReceipts_v1"};

private:
    void UserChanged(const std::string& before, const std::string& now);
    Routine Resume();
    Routine Redeem(std::string code);
    enum class Asker { Player, Nobody };
    Routine Claim(PendingNormalCouponReceipt receipt, Asker asker);
    void Pay(const PendingNormalCouponReceipt& receipt);
    void UseEventCoupon(const std::string& code, const CouponData& coupon);
    void Show(const std::vector<Prize>& won);
    void CouponWarning(const std::string& textID);

    std::set<std::string> asked;  // codes whose answer isn't there yet
};
