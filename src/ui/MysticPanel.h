#pragma once

#include "ui/ServicePanel.h"

// The mystic's three cards, of which he takes one.
class MysticPanel : public ServicePanel {
public:
    void OnEnabled() override;
    void Refresh() override;
    void CardSelect(int card);
    void CardGet();
    OPERATIONS(CardSelect, CardGet);

    FIELD(Ref<Object>, cards);
    FIELD(Ref<Object>, held);                  // his blessings
    FIELD(Ref<Button>, take);

private:
    static constexpr int none = -1;
    int chosen = none;
};
