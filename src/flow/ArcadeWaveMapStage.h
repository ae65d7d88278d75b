#pragma once

#include "composition/Managers.h"

// Beside the room of the arcade's waves: its start button.
// STAND-IN: has no more than others call so far.
class ArcadeWaveMapStage : public Component {
public:
    void Locked() {}                           // shows that it can't be pressed now
    void SetStartButton(bool isDown) { isPressed = isDown; }
    void ButtonPressSound() {}
    bool isPressed = false;
};
