#include "meta/DailyWeekRewardManager.h"

#include "data/ItemTypes.h"
#include "data/PlayerGachaData.h"
#include "dungeon/GridManager.h"
#include "engine/platform/Platform.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferManager.h"
#include "platform/Manager.h"

COMPONENT(DailyWeekRewardManager);

constexpr int lastGuide = 5;

void DailyWeekRewardManager::OnCreated() {
    Singleton::OnCreated();
    if (!DailyWeek) DailyWeekCheck = 0;
}

static DailyWeekRewardManager::Gift GiftOf(const std::string& name) {
    const auto& data = RecordOf<DayGiftData>(name);
    const bool hasTickets = !RecordOf<PlayerGachaData>().opensAllHeroes;  // they buy heroes, and nothing else
    DailyWeekRewardManager::Gift gift{{ItemType::Gold, data.Gold}, {ItemType::SkinToken, data.SkinToken}, {ItemType::Hourglass, data.Hourglass},
                                      {ItemType::WeeklyTicket, hasTickets ? data.WeeklyTicket : 0}};
    std::erase_if(gift, [](auto& part) { return part.second == 0; });
    return gift;
}

DailyWeekRewardManager::Gift DailyWeekRewardManager::OfWeek(int day) const {
    return GiftOf("Day" + std::to_string(DailyWeekCheck - Day() + day + 1));
}
DailyWeekRewardManager::Gift DailyWeekRewardManager::OfChoice(int choice) const { return GiftOf("Choice" + std::to_string(choice)); }

bool DailyWeekRewardManager::IsWeekOpen() const {
    return DailyWeek && DailyWeekCheck < DailyWeekMax * daysOfWeek && FindRecord<DayGiftData>("Day" + std::to_string(DailyWeekCheck + 1));
}

std::optional<BusinessDay> DailyWeekRewardManager::Today() const {
    const Infomation& profile = *services.Progression;
    const bool isGuided = profile.tutorial < lastGuide || profile.tutorialDie != 2 || profile.tutorialClear != 1 || IsTutorialScene();
    DateTime now;
    if (isGuided || !Platform::isOnline || !services.ServerTime->TryGetTrustedUtcTime(now)) return {};
    return BusinessDay(now.Date());
}

bool DailyWeekRewardManager::IsGiftReady() const {
    const auto today = Today();
    return services.Grid->IsAtHome() && today && GameManager::dailyRewardDate() < *today;
}

std::optional<DailyWeekRewardManager::Gift> DailyWeekRewardManager::SelectDailyWeekReward() {
    return IsWeekOpen() ? Take(OfWeek(Day()), 1) : std::nullopt;
}

std::optional<DailyWeekRewardManager::Gift> DailyWeekRewardManager::SelectDailyReward(int choice) {
    if (IsWeekOpen() || !IsGiftReady()) return std::nullopt;
    const auto again = [this] { hasCome = SelectDailyReward(both).has_value(); };
    if (choice == both) {
        if (!services.RewardOffers->ShowReward(RewardOfferType::DailyReward, again)) return std::nullopt;
        hasCome = false;  // also one that was still on its way: he reads of it now
        return OfChoice(both);
    }
    return RewardOfferManager::TryRecoverDurableRewardClaim() == RewardOfferManager::Recovery::Waits ? std::nullopt : Take(OfChoice(choice), 0);
}

std::optional<DailyWeekRewardManager::Gift> DailyWeekRewardManager::Take(const Gift& gift, int daysOn) {
    if (!IsGiftReady()) return std::nullopt;
    Buy({}, [&] {
        GameManager::dailyRewardDate = *Today();
        DailyWeekCheck += daysOn;
        for (auto& [item, count] : gift) GiveForGood(item, count);
    });
    return gift;
}
