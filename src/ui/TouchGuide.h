#pragma once

#include "ui/Panel.h"

// Shows a new player where to touch: a golden frame blinks over the control that is meant, with a hand above it. A step is asked
// for with the pad's button, or, while the lower menu is folded away, with a swipe over the room.
class TouchGuide : public Panel {
public:
    enum class Touch { Nothing, Step, Fold, SilverKey };
    void Ask(Touch what);
    void OnCreated() override;
    void OnTick() override;
    void OnLateTick() override;

    FIELD(Ref<RectTransform>, accent);
    FIELD(Ref<Object>, swipe);
    FIELD(Ref<RectTransform>, hand);

private:
    Ref<Object> Control() const;
    Touch asked = Touch::Nothing;
};
