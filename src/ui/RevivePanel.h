#pragma once

#include "ui/Panel.h"

// The last chance of a run: ten seconds to get up where he fell, for hourglasses, or once for nothing. The answer goes to
// the hero's IsRevive, and the first one counts. It stops while something lies over it that stops the game.
class RevivePanel : public Popup {
public:
    FIELD(Ref<Slider>, timer, nullptr);
    FIELD(Ref<Text>, seconds, nullptr);
    FIELD(Ref<Image>, above, nullptr);               // he himself
    FIELD(Ref<Text>, question, nullptr);
    FIELD(Ref<Object>, purse, nullptr);
    FIELD(Ref<Object>, gift, nullptr);               // the answer before the first revival of a run,
    FIELD(Ref<Object>, pay, nullptr);                // and from then on

    Routine Offer();                                 // once the hero lies still
    void Hourglass();
    void Free();
    void Decline();
    void Back() override {}
    void Refresh() override;
    OPERATIONS(Hourglass, Free, Decline);

    static int PriceOf(int revival);                 // hourglasses; it rises with each one
    static bool Pay(int hourglasses, const std::string& step);  // also from what the last fire keeps
    bool IsAsking() const { return isAsking; }       // nobody has answered yet
    void Accept(const char* source);

private:
    bool IsRunning() const;
    void Answer(int answer);
    bool isAsking = false;
    float left = 0;                                  // s; all that is seen follows from it
};
