#pragma once

#include "engine/Records.h"
#include "engine/Saved.h"
#include "flow/GameManager.h"
#include "framework/Managers.h"

enum class ItemType : int;

// What one day gives. Day1 to Day14 are two weeks in a row; Choice0 to Choice2 are what the player chooses from afterwards.
struct DayGiftData {
    FIELD(int, Gold, 0);
    FIELD(int, SkinToken, 0);
    FIELD(int, Hourglass, 0);
    FIELD(int, WeeklyTicket, 0);
};

// The gift of the day: one for each day of the trusted clock.
class DailyWeekRewardManager : public Singleton<DailyWeekRewardManager> {
public:
    using Gift = std::vector<std::pair<ItemType, int>>;
    static constexpr int daysOfWeek = 7, choices = 3, both = 1;

    void OnCreated() override;

    std::optional<BusinessDay> Today() const;     // by the trusted clock; none while he isn't online or done with the guides
    bool IsGiftReady() const;                     // at home
    bool IsWeekOpen() const;                      // else he chooses
    int Day() const { return DailyWeekCheck % daysOfWeek; }
    Gift OfWeek(int day) const;                   // of the current week, from 0
    Gift OfChoice(int choice) const;
    std::optional<Gift> SelectDailyWeekReward();  // what he got
    std::optional<Gift> SelectDailyReward(int choice);
    bool hasCome = false;                         // one that he had asked for before the game ended: the camp tells of it

    FIELD(bool, DailyWeek, true);
    FIELD(int, DailyWeekMax, 2);                  // weeks
    static inline Saved<int> DailyWeekCheck{"DailyWeekCheck"};  // gifts of them that he has had

private:
    std::optional<Gift> Take(const Gift& gift, int daysOn);
};
