#pragma once

#include "engine/ui/Canvas.h"

class Button;
struct Price;

// The pill with a number and its coin, on an answer or a good: <button style="PaidAnswer" .../>. Pages write it as often as
// they like: it follows what he has, and is red while that is too little.
//
//     summonPrice->Show({.gold = gachaData().goldGachaPrice});
class PriceTag : public Component {
public:
    FIELD(Ref<Image>, coin);
    FIELD(Ref<Text>, number);
    void Show(const Price& price);           // its gold, else its first item; none: it is free
    void ShowWait(const std::string& time);  // until it is free again
};

// An answer is golden while it gives him what it says, or the shop sells what he lacks for it.
bool IsWithinReach(const Price& price);
void ShowReach(const Button& answer, bool isWithinReach);
Ref<const Button> AnswerOutOfReach();  // the last one that was shown so: who presses it hears what he lacks
