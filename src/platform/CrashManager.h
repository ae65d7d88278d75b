#pragma once

#include "engine/Component.h"

// Starts the cloud services once the device is online, and tells the progression funnel that it may send.
class CrashManager : public Component {
public:
    void OnFirstFrame() override;

private:
    Routine Initialize();
};
