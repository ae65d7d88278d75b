#include "ui/GainPopup.h"

#include "data/InventoryManager.h"
#include "data/Pictures.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"

COMPONENT(GainPopup);

Prize::Prize(InventoryItemType item, int count) : Prize(PictureOf(item), count, InventoryManager::GradeOf(item)) {}
Prize Prize::Gold(int count) { return {services.Ui->GetItemSprite(ItemType::Gold, count), count, InventoryItemGrade::Grade5}; }

void GainPopup::Show(const std::string& heading, const std::vector<Prize>& all, const Sprite& giver) {
    above->sprite = giver;
    title->Key(heading);
    ShowCopies(*gains, static_cast<int>(all.size()));
    for (int i = 0; const Prize& gain : all) {
        Object& card = gains->Child(i++);
        card.Find<Image>()->sprite = PictureOf(gain.grade);
        card.Child("Icon")->Find<Image>()->sprite = gain.picture;
        card.Child("Count")->Find<Text>()->Set(gain.count ? std::to_string(gain.count) : gain.name);
    }
    services.Ui->Start(services.Ui->ShowUntilInput(&ThisObject(), {.pops = true}));
}
