#pragma once

#include "ui/Panel.h"

// What levels beyond the last one open for a hero: two talents, each one of three, and one of two ultimates. A touch tells of
// one, and the answer chooses it.
class TalentPanel : public Popup {
public:
    void OnEnabled() override;
    void Refresh() override;
    void Look(int place);                      // row and column, as 12
    void Choose();
    OPERATIONS(Look, Choose);

    FIELD(Ref<Image>, above);
    FIELD(std::vector<Ref<Object>>, rows);     // first and second talent, ultimate
    FIELD(Ref<Image>, icon);
    FIELD(Ref<Text>, called);
    FIELD(Ref<Text>, info);
    FIELD(Ref<Button>, choose);
    FIELD(Ref<Text>, chooseText);
    FIELD(Ref<Text>, locked);                  // instead of the answer: the level that opens it

private:
    int row = 0, column = 0;                   // of the one that is told
};
