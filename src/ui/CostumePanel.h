#pragma once

#include "ui/Panel.h"

class PriceTag;
class ValueText;

// What the hero who is looked at can wear: he tries it on, buys it and puts it on.
class CostumePanel : public Popup {
public:
    void Refresh() override;
    void OnDisabled() override;                // he is seen in what he wears again
    void Look(int skin);
    OPERATIONS(Look);

    FIELD(Ref<Image>, above);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Text>, subtitle);
    FIELD(Ref<Object>, skins);
    FIELD(Ref<Button>, buy);
    FIELD(Ref<PriceTag>, price);
    FIELD(Ref<Button>, wear);
    FIELD(Ref<Text>, why);                     // he can do neither
    FIELD(Ref<Image>, coin);                   // what he has of the tokens that the skin costs
    FIELD(Ref<ValueText>, purse);
};
