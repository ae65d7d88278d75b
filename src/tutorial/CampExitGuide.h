#pragma once

#include "engine/Saved.h"
#include "ui/Panel.h"

// A hand over the camp's gate and a hint, on each visit until the hero has left the camp once.
class CampExitGuide : public Panel {
public:
    static void Show();
    void OnEnabled() override { Start(Watch()); }

    enum State { Unknown, Armed, Done };
    static inline Saved<int> CampExitGuideState{"CampExitGuideState"};
    FIELD(Ref<Object>, hint);

private:
    Routine Watch();
};
