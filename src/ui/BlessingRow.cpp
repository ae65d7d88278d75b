#include "ui/BlessingRow.h"

#include "combat/BuffDebuffManager.h"
#include "data/BlessingText.h"
#include "data/Pictures.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"

COMPONENT(BlessingRow);

void BlessingRow::Refresh() {
    const BuffDebuffManager& buffs = *services.Buffs;
    if (shown == buffs.run.slots) return;
    shown = buffs.run.slots;
    const int count = static_cast<int>(shown.size());
    while (icons->ChildCount() < count) icons->Child(0).CopyInactive(&*icons);
    for (int i = 0; i < icons->ChildCount(); ++i) {
        Object& icon = icons->Child(i);
        icon.SetActive(i < count);
        if (i >= count) continue;
        const AlterType blessing = shown[static_cast<std::size_t>(i)].kind;
        const SpiritBuffType spirit = shown[static_cast<std::size_t>(i)].gift;
        const Sprite picture(PictureOf(blessing));
        icon.Find<Image>()->sprite = picture;
        services.Ui->Get<InfoPopup>().ShowFor(*icon.Find<PointerEvents>(), this, [picture, blessing, spirit] {
            return InfoPopup::Info{picture, BlessingName(blessing, spirit), BlessingInfo(blessing, spirit)};
        });
    }
}

Ref<Object> BlessingRow::IconAt(int slot) const {
    return slot >= 0 && slot < static_cast<int>(shown.size()) ? &icons->Child(slot) : nullptr;
}

Ref<Object> BlessingRow::IconOf(AlterType blessing) const {
    return IconAt(static_cast<int>(std::ranges::find(shown, blessing, &HeldBlessings::Slot::kind) - shown.begin()));
}
