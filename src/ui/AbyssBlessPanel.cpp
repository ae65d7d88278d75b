#include "ui/AbyssBlessPanel.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "ui/GainText.h"

COMPONENT(AbyssBlessPanel);

void AbyssBlessPanel::Refresh() {
    using Priest = PriestManager;
    points->Set(services.Strings->GetString("AbyssPoints", Priest::Points()()));
    for (PriestBless bless : Kinds<PriestBless>()) {
        Object& card = blessings->Child(Int(bless));
        const int level = Priest::LevelOf(bless);
        const bool isLast = level >= Priest::blessMaxLevel, canRise = !isLast && Priest::MayLevelUp();
        auto gain = [bless](int at) { return fmt::format("+{}", Priest::ValueAt(bless, at)); };
        card.Child("Gain")->Find<Text>()->Set(Growth(gain(level), gain(canRise ? level + 1 : level)));
        const Object& marks = *card.Child("Marks");
        for (int i = 0; i < marks.ChildCount(); ++i) marks.Child(i).Find<Image>()->colour = i < level ? Color::Hex(0xf7cf6b) : Color::Hex(0x4a3f70);
        Button& button = *card.Child(fmt::format("Bless_{}", Name(bless)))->Find<Button>();
        button.ThisObject().SetActive(canRise);
        button.interactable = Priest::CanLevelUp(bless);
        if (canRise) button.ThisObject().Child("Need")->Find<Text>()->Set(Priest::NeedPoints(bless));
    }
}

void AbyssBlessPanel::LevelUp(PriestBless bless) {
    services.Priest->LevelUp(bless);
    Refresh();
}
