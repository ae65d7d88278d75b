#pragma once

#include "framework/Managers.h"

// The machine in the camp. Who walks into it chooses one of its modes.
class Arcade : public Component {
public:
    void OnFirstFrame() override { ArcadeMachineCheck(); }
    void ArcadeMachineCheck();
    void Open();

    FIELD(std::vector<Ref<Object>>, arcadeObjects, {});  // switched off, and on
    int isPowerOn = 1;
};
