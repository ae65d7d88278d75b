#include "ui/PriceTag.h"

#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "engine/ui/Controls.h"
#include "meta/Buy.h"
#include "ui/Redraw.h"
#include "ui/ShopPanel.h"
#include "ui/UIManager.h"
#include "ui/ValueText.h"

COMPONENT(PriceTag);

void PriceTag::Show(const Price& price) {
    const bool isItem = price.gold == 0 && !price.items.empty();
    const int count = isItem ? price.items[0].second : price.gold;
    coin->sprite = isItem ? Sprite(PictureOf(price.items[0].first)) : Sprite(count ? "UI_Coin" : "UI_Gift");
    number->Set(count ? std::to_string(count) : services.Strings->GetString("Free"));
    const bool isEnough = CanPay(price);
    number->colour = isEnough ? Color::Hex(0xf4ecd8) : ValueText::tooLittle;
    coin->Alpha(isEnough ? 1 : 0.4f);  // also for who sees no red
}

void PriceTag::ShowWait(const std::string& time) {
    Show({});
    coin->sprite = "UI_Clock";
    number->Set(time);
}

bool IsWithinReach(const Price& price) {
    auto canGet = [](const Price& part, ShopSection section) { return CanPay(part) || ShopPanel::Sells(section); };
    return canGet({.gold = price.gold}, ShopSection::Gold) && std::ranges::all_of(price.items, [&](auto& part) {
        return canGet({.items = {part}}, Same<ShopSection>(part.first).value_or(ShopSection::None));
    });
}

static Ref<const Button> outOfReach;

void ShowReach(const Button& answer, bool isWithinReach) {
    Show(*answer.Beside<Image>(), isWithinReach ? "UI_ButtonGold" : "UI_Button");
    const Ref<Object> window = services.Ui->TopPopup();
    if (isWithinReach && outOfReach == Ref(&answer)) outOfReach = nullptr;
    if (!isWithinReach && window && answer.ThisObject().IsBelow(*window)) outOfReach = &answer;  // nobody presses one behind it
}

Ref<const Button> AnswerOutOfReach() { return outOfReach; }
