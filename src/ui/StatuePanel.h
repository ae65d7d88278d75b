#pragma once

#include "ui/ServicePanel.h"

// The golden ghoul's statue in the camp: who asks for it meets him more often in his next run.
class StatuePanel : public ServicePanel {
public:
    void GoldenGhoulStatueAD();
    OPERATIONS(GoldenGhoulStatueAD);
};
