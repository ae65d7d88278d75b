#include "save/CouponManager.h"

#include "data/StringManager.h"
#include "ui/Alram.h"

COMPONENT(CouponManager);

void CouponManager::UseCoupon(const std::string&) {
    int token = 0;
    services.Alert->TryOpenWithTokenPreservingTimeScale({}, services.Strings->GetString("CouponUnknown"), 1, token);
}
