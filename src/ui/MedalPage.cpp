#include "ui/MedalPage.h"

#include <fmt/format.h>

#include "data/AchieveData.h"
#include "data/StringManager.h"
#include "meta/AchieveManager.h"
#include "meta/MonsterBookManager.h"

COMPONENT(MedalPage);

static std::string Say(const std::string& key, const auto&... values) {
    return services.Strings->GetString(key, values...);
}

void MedalPage::OnCreated() { AddSlots(*medals, Kinds<Achieve>(), "Medal_"); }

bool MedalPage::IsFound(int slot) const { return services.Achievements->TierOf(Achieve{slot}) > 0; }

void MedalPage::Refresh() {
    BookPage::Refresh();
    for (Achieve kind : Kinds<Achieve>())
        Show(*slots[static_cast<std::size_t>(kind)].object->Child("Metal")->Find<Image>(), fmt::format("Metal_{}", services.Achievements->TierOf(kind)));
    const int highest = services.Achievements->MaxAchieveCount();
    for (int i = 0; const Ref<Object>& reward : rewards) {
        const bool isTaken = MonsterBookManager::MaxAchieveReward(i) != 0, isDue = services.MonsterBook->IsRewardDue(i);
        const int needed = RecordOf<AchieveData>().rewards[static_cast<std::size_t>(i++)].medals;
        Show(*reward->Find<Image>(), isDue ? "UI_ButtonGold" : "UI_Button");
        Show(*reward->Child("Taken"), isTaken);
        reward->Child("Count")->Find<Text>()->Set(fmt::format("{}/{}", std::min(highest, needed), needed));
    }
}

// "1.5", never more than he has reached
static std::string TwoDigits(double value) { return services.Strings->Number(std::floor(value * 100) / 100); }

static std::string ProgressOf(Achieve kind) {
    const std::vector<int>& limits = RecordOf<AchieveData>().checkPoints[kind];
    const auto tier = static_cast<std::size_t>(services.Achievements->TierOf(kind));
    if (tier >= limits.size()) return Say("Max");
    const int count = AchieveManager::AchieveCount[kind], limit = limits[tier];
    if (kind == Achieve::PlayTime) return Say("AchiveNextTier", TwoDigits(services.Achievements->PlayTime() / 3600) + "h", fmt::format("{}h", limit));
    if (kind == Achieve::FastClear || kind == Achieve::FastAbyssClear)
        return Say("AchiveNextTier", count > 0 ? TwoDigits(count / 60.0) + "m" : "-", fmt::format("{}m", limit));
    return Say("AchiveNextTier", count, limit);
}

BookPage::Entry MedalPage::About(int slot) const {
    const Achieve kind{slot};
    const std::string key = "Achieve_" + std::string(Name(kind));
    return {Sprite(PictureOf(kind)), Say(key + "_Name"), Say(key + "_Info") + "\n" + ProgressOf(kind)};
}

void MedalPage::Reward(int reward) {
    chosen = none;
    if (services.MonsterBook->IsRewardDue(reward)) services.MonsterBook->GetMaxAchieveReward(reward);
    const auto& [needed, gold, skinTokens, hourglasses] = RecordOf<AchieveData>().rewards.at(static_cast<std::size_t>(reward));
    Tell({"UI_Gift", Say("AchiveRewardText", needed), Say("AchiveReward_Info", gold, skinTokens, hourglasses)});
    Refresh();
}
