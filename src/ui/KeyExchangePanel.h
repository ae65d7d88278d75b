#pragma once

#include "ui/ServicePanel.h"

// The knight gives a gold key for five silver ones.
class KeyExchangePanel : public ServicePanel {
public:
    void Refresh() override;
    void KeyExchange();
    OPERATIONS(KeyExchange);

    FIELD(Ref<Button>, answer);
};
