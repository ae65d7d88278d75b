#pragma once

#include "flow/GameManager.h"
#include "ui/Panel.h"

// What waits for him at home: one thing after the other, and never while something else is going on.
class CampNews : public Component {
public:
    void OnFirstFrame() override { Start(Tell()); }
    static bool IsQuiet();  // he is at home, and nothing else asks for him

private:
    Routine Tell();
    Routine Rest();        // until he stands still
    Routine GiveEye();     // each a routine of its own: what a full disk refuses waits, and he hears of the rest
    Routine GiveArcadeNews();
};

class OldTokensPanel : public Popup {
public:
    void OnEnabled() override;
    void ExchangeEventToken();
    OPERATIONS(ExchangeEventToken);
    FIELD(Ref<Object>, token);
    FIELD(Ref<Object>, gold);
};

class NoticePanel : public Popup {
public:
    static bool IsDue();
    void OnEnabled() override;
    void NoticeCloseToday();
    OPERATIONS(NoticeCloseToday);
    FIELD(Ref<Text>, advice);

    static inline Saved<BusinessDay> NoticeDate{"NoticeDate"};  // on this day he wants no more of it
};
