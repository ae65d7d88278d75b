#pragma once

#include "data/ItemGroups.h"
#include "ui/Panel.h"

enum class InventoryItemType : int;

// What he has got: a picture, and how much of it, framed by its grade.
struct Prize {
    Prize(InventoryItemType item, int count);
    Prize(Sprite picture, int count, InventoryItemGrade grade = InventoryItemGrade::Grade3) : picture(picture), count(count), grade(grade) {}
    Prize(Sprite picture, std::string name) : picture(picture), count(0), grade(InventoryItemGrade::Grade3), name(std::move(name)) {}
    static Prize Gold(int count);

    Sprite picture;
    int count;                        // 0: no number stands below it
    InventoryItemGrade grade;
    std::string name = {};            // stands below the picture, or there instead of a number
};

// Shows what is his already, until he touches the screen.
//     services.Ui->Get<GainPopup>().Show("DayGift", {Prize::Gold(300), {InventoryItemType::Hourglass, 1}});
class GainPopup : public Popup {
public:
    // `giver` stands on the window: a chest, unless it says otherwise. After `most` seconds it goes by itself; 0: never.
    void Show(const std::string& title, const std::vector<Prize>& gains, const Sprite& giver = "Portrait_Chest", float most = 0);

    FIELD(Ref<Image>, above);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Object>, gains);
};
