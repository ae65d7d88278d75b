#pragma once

#include "ui/ServicePanel.h"

// The altar of balance: before the coin flies he reads what each of its sides would change.
class BalanceAlterPanel : public ServicePanel {
public:
    void Refresh() override;
    void Flip();
    OPERATIONS(Flip);

    FIELD(Ref<Text>, bless);
    FIELD(Ref<Text>, curse);
    FIELD(Ref<Object>, deadly);                // a warning
    FIELD(Ref<Button>, flip);
};
