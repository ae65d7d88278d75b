#include "ui/MonsterPage.h"

#include <fmt/format.h>

#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "meta/MonsterBookManager.h"

COMPONENT(MonsterPage);

constexpr float gaugeWidth = 20;  // units

static int NeededFor(int level) { return MonsterBookManager::needCount[std::min(level, MonsterBookManager::highestLevel - 1)]; }

void MonsterPage::OnCreated() {
    const auto pages = MonsterBookManager::Pages();
    ShowCopies(*stages, static_cast<int>(pages.size()));
    for (int i = 0; auto& page : pages) {
        Object& stage = stages->Child(i++);
        stage.Child("Head/Name")->Find<Text>()->Key(i < static_cast<int>(pages.size()) ? fmt::format("Stage{}", i) : "Arcade");
        AddSlots(*stage.Child("Slots"), page, "Monster_");
        for (MonsterType kind : page) {
            const Object& slot = *slots[monsters.size()].object;
            monsters.push_back({kind, slot.Child("Marks")->Find<Image>(), slot.Child("Gauge")->Find<RectTransform>()});
        }
        shown.push_back({stage.Child("Head/Known")->Find<Slider>(), monsters.size()});
    }
}

void MonsterPage::Refresh() {
    BookPage::Refresh();
    std::size_t slot = 0;
    for (auto& [known, end] : shown) {
        float slain = 0, most = 0;
        for (; slot < end; ++slot) {
            const auto& [kind, stars, gauge] = monsters[slot];
            const int count = MonsterBookManager::monsterExperience[kind], level = MonsterBookManager::LevelOf(kind);
            Show(*stars, fmt::format("Known_{}", level));
            gauge->size.x = gaugeWidth * std::clamp(static_cast<float>(count) / static_cast<float>(NeededFor(level)), 0.0f, 1.0f);
            slain += static_cast<float>(count);
            most += static_cast<float>(NeededFor(MonsterBookManager::highestLevel));
        }
        known->Range(0, most);
        known->SetSilently(slain);
    }
}

bool MonsterPage::IsFound(int slot) const { return MonsterBookManager::monsterExperience[monsters[static_cast<std::size_t>(slot)].kind] > 0; }

BookPage::Entry MonsterPage::About(int slot) const {
    const MonsterType kind = monsters[static_cast<std::size_t>(slot)].kind;
    const int count = MonsterBookManager::monsterExperience[kind], level = MonsterBookManager::LevelOf(kind);
    auto text = [](const std::string& key, auto... values) { return services.Strings->GetString(key, values...); };
    const std::string name(Name(kind)), next = text(fmt::format("MonsterNext_{}", level), NeededFor(level) - count);
    return {Sprite(PictureOf(kind)), level > 0 ? text(name) : "???", (level > 1 ? text(name + "_Info") : "???") + "\n" + next};
}
