#include "save/CouponGifts.h"

#include <numeric>

#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "engine/Random.h"
#include "framework/Logger.h"
#include "meta/AchieveManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "ui/ArtifactTexts.h"
#include "ui/GainPopup.h"
#include "world/EventTokenManager.h"

namespace {

using enum InventoryItemType;
using Prizes = std::vector<Prize>;
using Give = Prizes (*)(int amount, std::string_view eventToken);

Prizes Gold(int amount, std::string_view) {
    services.Progression->AddGold(amount, true);
    try {
        services.Achievements->AchieveCountAdd(Achieve::GetGold, amount);
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[CouponManager] Coupon gold achievement was deferred: ") + error.what());
    }
    return {Prize::Gold(amount)};
}

Prizes Item(InventoryItemType item, int amount) {
    GiveForGood(item, amount);
    return {{item, amount}};
}

template <InventoryItemType item>
Prizes Items(int amount, std::string_view) { return Item(item, amount); }

Prizes EventTokens(int amount, std::string_view token) {
    const auto item = Parse<InventoryItemType>(token);
    return item ? Item(*item, amount) : Prizes();
}

Prizes AllStones(int levels, std::string_view) {
    services.Artifacts->AddAllStonesWithoutPresentationForCoupon(levels);
    services.Artifacts->RefreshAfterCouponReward(false, true);
    Prizes won;
    for (int stone = 0; stone < ArtifactManager::stones; ++stone) won.emplace_back(StonePicture(stone), levels);
    return won;
}

Prizes ThreeStones(int levels, std::string_view) {
    std::array<int, ArtifactManager::stones> all;
    std::iota(all.begin(), all.end(), 0);
    Random::Shuffle(all);
    Prizes won;
    for (int stone : std::span(all).first(3)) {
        services.Artifacts->AddStoneForCoupon(stone, levels);
        won.emplace_back(StonePicture(stone), levels);
    }
    return won;
}

template <int index>  // 0 to 3 are pieces, 4 to 7 whole
Prizes Artifacts(int amount, std::string_view) {
    const int raised = services.Artifacts->AddArtifactWithoutPresentationForCoupon(index, amount);
    services.Artifacts->RefreshAfterCouponReward(true, false);
    return {raised > 0 ? Prize(ArtifactPicture(index), raised) : Prize(ArtifactPicture(index), services.Strings->GetString("Max"))};
}

// Its type is the kind, "&" and the amount's letter: "gold&a" are 1000.
struct NormalCoupon {
    std::string_view kind;
    std::vector<int> amounts;
    Give give;
};
const NormalCoupon normalCoupons[] = {
    {"gold", {1000, 3000, 6000, 15000, 47000, 100000, 250000}, &Gold},
    {"hourglass", {4, 13, 22, 45}, &Items<Hourglass>},
    {"costume", {50, 130, 300}, &Items<SkinToken>},
    {"stone", {25, 10, 5}, &AllStones},
    {"artifactpiece1", {1, 3, 5, 10}, &Artifacts<0>},
    {"artifactpiece2", {1, 3, 5, 10}, &Artifacts<1>},
    {"artifactpiece3", {1, 3, 5, 10}, &Artifacts<2>},
    {"artifactpiece4", {1, 3, 5, 10}, &Artifacts<3>},
    {"artifact1", {1, 3, 5}, &Artifacts<4>},
    {"artifact2", {1, 3, 5}, &Artifacts<5>},
    {"artifact3", {1, 3, 5}, &Artifacts<6>},
    {"artifact4", {1, 3, 5}, &Artifacts<7>},
    {"eventtoken", {50, 100, 150}, &EventTokens}};

struct Gift {
    Give give;
    int amount;
};
struct EventCoupon {
    std::string_view type;
    std::vector<Gift> gifts;
};
const EventCoupon eventCoupons[] = {
    {"event&a1", {{&Gold, 3000}}},
    {"event&a2", {{&Gold, 5000}}},
    {"event&a3", {{&ThreeStones, 1}}},
    {"event&a4", {{&Items<Hourglass>, 10}}},
    {"event&a5", {{&Items<SkinToken>, 50}}},
    {"event&p1", {{&Gold, 2000}, {&Items<Hourglass>, 3}, {&ThreeStones, 1}}},
    {"event&e1", {{&EventTokens, 50}}},
    {"event&e2", {{&EventTokens, 100}}},
    {"event&e3", {{&EventTokens, 150}}}};

std::vector<Gift> GiftsOf(std::string_view type) {
    if (const auto event = std::ranges::find(eventCoupons, type, &EventCoupon::type); event != std::end(eventCoupons)) return event->gifts;
    const std::size_t sign = type.find('&');
    const auto coupon = std::ranges::find(normalCoupons, type.substr(0, sign), &NormalCoupon::kind);
    if (coupon == std::end(normalCoupons) || sign == type.npos || type.size() != sign + 2) return {};
    const int amount = type.back() - 'a';
    if (amount < 0 || amount >= static_cast<int>(coupon->amounts.size())) return {};
    return {{coupon->give, coupon->amounts[static_cast<std::size_t>(amount)]}};
}

}  // namespace

bool IsEventCoupon(std::string_view type) { return std::ranges::count(eventCoupons, type, &EventCoupon::type) > 0; }
bool IsNormalCoupon(std::string_view type) { return !IsEventCoupon(type) && !GiftsOf(type).empty(); }
bool WinsEventTokens(std::string_view type) { return std::ranges::count(GiftsOf(type), &EventTokens, &Gift::give) > 0; }

std::string CurrentEventToken() {
    const EventTokenManager& feast = *services.EventTokens;
    return feast.eventTokenEvent ? std::string(Name(feast.eventTokenType)) : "";
}

std::vector<Prize> GiveCoupon(std::string_view type, std::string_view eventToken) {
    Prizes won;
    for (const Gift& gift : GiftsOf(type)) std::ranges::move(gift.give(gift.amount, eventToken), std::back_inserter(won));
    return won;
}
