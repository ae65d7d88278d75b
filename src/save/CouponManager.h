#pragma once

#include "composition/Managers.h"

// Redeems gift codes.
// STAND-IN: knows none.
class CouponManager : public Singleton<CouponManager> {
public:
    void UseCoupon(const std::string& code);
};
