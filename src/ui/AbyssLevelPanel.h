#pragma once

#include "ui/LevelPicker.h"
#include "ui/ServicePanel.h"

// How hard the abyss shall be, and what that does to its monsters.
class AbyssLevelPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Confirm();
    OPERATIONS(Confirm);

    FIELD(Ref<LevelPicker>, picker);
    FIELD(Ref<Text>, info);
    FIELD(Ref<Text>, limit);

private:
    void Apply();
};
