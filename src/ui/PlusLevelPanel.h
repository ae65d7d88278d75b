#pragma once

#include "ui/Panel.h"

// What a hero's next step beyond the last level takes, and what it opens.
class PlusLevelPanel : public Popup {
public:
    void Refresh() override;
    void PlusLevelUp();
    OPERATIONS(PlusLevelUp);

    FIELD(Ref<Image>, above);
    FIELD(Ref<Object>, materials);
    FIELD(Ref<Text>, opens);
    FIELD(Ref<Button>, answer);
};
