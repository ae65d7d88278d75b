#pragma once

#include "ui/LevelPicker.h"
#include "ui/ServicePanel.h"

// How deep the dungeon shall be: any level that he has reached, what it changes, and what the next one needs. The blacksmith
// also knows a shorter way in.
class DungeonMasterPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void UseEssence(int place);
    void Confirm();                            // the chosen level, or the next one
    void UseShortCut();                        // asks first
    OPERATIONS(UseEssence, Confirm, UseShortCut);

    FIELD(Ref<LevelPicker>, picker);
    FIELD(Ref<Text>, onlyLevel);               // while there is nothing to choose from
    FIELD(Ref<Object>, effects);
    FIELD(Ref<Object>, essences);              // for the next level,
    FIELD(Ref<Text>, known);                   // or how far he may choose
    FIELD(Ref<Button>, confirm);
    FIELD(Ref<Button>, shortCut);
};
