#pragma once

#include "engine/ui/Controls.h"

// What the player can set: on or off, or a strength from 0 to 1. Whoever keeps it stores it.
struct PlayerSetting {
    std::string_view name;
    float (*get)();
    void (*set)(float value);
    float usual = 1;  // a reset brings it back
};
void Read(Loading& loading, const Value& value, const PlayerSetting*& field);

// Binds the control beside it to a setting, so that no panel has to follow it. A toggle and a slider change it, a button
// brings its usual value back, a text shows it in percent. In a panel's file: <toggle name="Vibration" style="Switch" of="Vibration"/>.
class Setting : public Component {
public:
    FIELD(const PlayerSetting*, of);

    void OnCreated() override;
    void OnEnabled() override { Show(); }
    void OnLateTick() override { Show(); }

private:
    void Set(float value);
    void Switch(bool isOn) { of->set(isOn); }
    void Show();
    float shown = -1;
};
