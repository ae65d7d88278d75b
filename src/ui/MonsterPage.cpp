#include "ui/MonsterPage.h"

#include <fmt/format.h>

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
        kinds.insert(kinds.end(), page.begin(), page.end());
    }
    for (const Slot& slot : slots) marks.push_back({slot.object->Child("Marks")->Find<Image>(), slot.object->Child("Gauge")->Find<RectTransform>()});
}

void MonsterPage::Refresh() {
    BookPage::Refresh();
    std::size_t slot = 0;
    for (Object* stage : stages->Children()) {
        float slain = 0, most = 0;
        for (int left = stage->Child("Slots")->ChildCount(); left > 0; --left, ++slot) {
            const int count = MonsterBookManager::monsterExperience[kinds[slot]], level = MonsterBookManager::LevelOf(kinds[slot]);
            Show(*marks[slot].stars, fmt::format("Known_{}", level));
            marks[slot].gauge->size.x = gaugeWidth * std::min(1.0f, static_cast<float>(count) / static_cast<float>(NeededFor(level)));
            slain += static_cast<float>(count);
            most += static_cast<float>(NeededFor(MonsterBookManager::highestLevel));
        }
        Slider& bar = *stage->Child("Head/Known")->Find<Slider>();
        bar.Range(0, most);
        bar.SetSilently(slain);
    }
}

bool MonsterPage::IsFound(int slot) const { return MonsterBookManager::monsterExperience[kinds[static_cast<std::size_t>(slot)]] > 0; }

BookPage::Entry MonsterPage::About(int slot) const {
    const MonsterType kind = kinds[static_cast<std::size_t>(slot)];
    const int count = MonsterBookManager::monsterExperience[kind], level = MonsterBookManager::LevelOf(kind);
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    const std::string name(Name(kind)), next = fmt::format(fmt::runtime(text(fmt::format("MonsterNext_{}", level))), NeededFor(level) - count);
    return {Sprite(PictureOf(kind)), level > 0 ? text(name) : "???", (level > 1 ? text(name + "_Info") : "???") + "\n" + next};
}
