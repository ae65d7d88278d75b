#include "ui/GainPopup.h"

#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "meta/InventoryManager.h"
#include "ui/Redraw.h"
#include "ui/UIManager.h"

COMPONENT(GainPopup);

static std::string NameOf(std::string_view item) { return services.Strings->GetString("Item_" + std::string(item) + "_Name"); }

Prize::Prize(InventoryItemType item, int count) : Prize(PictureOf(item), count, InventoryManager::GradeOf(item)) { name = NameOf(Name(item)); }

Prize Prize::Gold(int count) {
    Prize gold(services.Ui->GetItemSprite(ItemType::Gold, count), count, InventoryItemGrade::Grade5);
    gold.name = NameOf("Gold");
    return gold;
}

void GainPopup::Show(const std::string& heading, const std::vector<Prize>& all, const Sprite& giver, float most) {
    above->sprite = giver;
    title->Key(heading);
    ShowCopies(*gains, static_cast<int>(all.size()));
    for (int i = 0; const Prize& gain : all) {
        Object& card = gains->Child(i++);
        card.Find<Image>()->sprite = PictureOf(gain.grade);
        card.Child("Icon")->Find<Image>()->sprite = gain.picture;
        card.Child("Icon")->Find<RectTransform>()->AnchoredPosition({0, gain.count ? -2.0f : -7.0f});  // alone, it stands in the middle
        card.Child("Count")->Find<Text>()->Set(gain.count ? std::to_string(gain.count) : "");
        card.Child("Name")->Find<Text>()->Set(gain.name);
    }
    services.Ui->Start(services.Ui->ShowUntilInput(&ThisObject(), {.pops = true, .most = most}));
}
