#include "ui/BlessingRow.h"

#include <ranges>

#include "combat/BuffDebuffManager.h"
#include "data/Pictures.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Tween.h"
#include "ui/Banner.h"
#include "ui/BlessingText.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"

COMPONENT(BlessingRow);

constexpr float blessingSize = 11.5f, synergySize = 13.5f;  // units

std::string PictureOf(Kind kind) { return kind.IsSynergy() ? PictureOf(kind.Synergy()) : PictureOf(kind.Blessing()); }

InfoPopup::Info InfoOf(Kind kind, SpiritBuffType gift) {
    return {Sprite(PictureOf(kind)), BlessingName(kind, gift), BlessingInfo(kind, gift, When::Ever)};
}

// Over a fight the words would hide the hero, so there it is told aside.
void TellGained(Kind kind, SpiritBuffType gift) {
    if (!services.Ui->hud) return;
    if (services.Grid->curMap->HasFoes()) services.Ui->Get<Banner>().Tell({"CandleCard_Alter", InfoOf(kind, gift)});
    else services.Ui->Get<InfoPopup>().ShowBriefly(InfoOf(kind, gift));
}

void BlessingRow::Refresh() {
    const BuffDebuffManager& buffs = *services.Buffs;
    std::vector<Entry> held;
    for (SynergyType synergy : buffs.Synergies()) held.push_back({synergy});
    for (int slot = 0; const auto& [kind, gift, isRainbow, maxHP] : buffs.run.slots) {
        const bool waits = !HeldBlessings::Stacks(kind) && std::ranges::find(held, Kind(kind), &Entry::kind) != held.end();
        if (!waits) held.push_back({kind, gift, slot});
        ++slot;
    }
    if (shown == held) return;
    shown = held;
    ShowCopies(*icons, static_cast<int>(shown.size()));
    for (int i = 0; const Entry& entry : shown) Show(icons->Child(i++), entry);
    auto list = Beside<ScrollView>();
    list->Offset(list->Offset());                  // not beyond the last one, if there are fewer now
    list->Enabled(list->Range().x > 0);  // else a swipe that begins here is the hero's
}

void BlessingRow::Show(Object& icon, const Entry& entry) {
    const auto& [kind, gift, slot] = entry;
    Image& image = *icon.Find<Image>();
    image.sprite = Sprite(PictureOf(kind));
    image.colour = white;                          // one may still have been on its way there,
    icon.LocalScale(1);                            // and the first one leapt while this was made as its copy
    image.material = gift == SpiritBuffType::Empty ? nullptr : Material::Named("Spirit");
    const float size = kind.IsSynergy() ? synergySize : blessingSize;
    image.Rect()->SizeDelta({size, size});
    services.Ui->Get<InfoPopup>().ShowFor(*icon.Find<PointerEvents>(), this, [kind, gift] { return InfoOf(kind, gift); });
}

Ref<Object> BlessingRow::IconWhere(auto isIt) const {
    const auto found = std::ranges::find_if(shown, isIt);
    return found == shown.end() ? nullptr : &icons->Child(static_cast<int>(found - shown.begin()));
}
Ref<Object> BlessingRow::IconAt(int slot) const { return IconWhere([&](const Entry& entry) { return entry.slot == slot && slot >= 0; }); }
Ref<Object> BlessingRow::IconOf(Kind kind) const { return IconWhere([&](const Entry& entry) { return entry.kind == kind; }); }

Ref<Object> BlessingRow::Reveal(Kind kind) {
    Refresh();
    Interface::Settle(*icons);                     // one that has just come has no place yet
    const auto last = std::ranges::find(shown | std::views::reverse, kind, &Entry::kind);
    if (last == shown.rend()) return nullptr;
    Object& icon = icons->Child(static_cast<int>(shown.rend() - last) - 1);
    Beside<ScrollView>()->Show(icon);
    Start(RollBack(Beside<ScrollView>()->Offset()));
    return &icon;
}

// To the synergies, unless a finger has moved the row or another icon is shown.
Routine BlessingRow::RollBack(Vec2 from) {
    co_await Seconds(2);
    const auto list = Beside<ScrollView>();
    if (list->Offset() == from) Tween::Number(*this, [=] { return list->Offset().x; }, [=](float x) { list->Offset({x, 0}); }, 0, 0.4f).SetEase(Ease::InOutQuad);
}
