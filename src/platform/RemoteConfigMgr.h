#pragma once

#include "engine/Task.h"
#include "framework/Managers.h"

// Values that the makers of the game change from afar. What comes now counts from the next start on.
class RemoteConfigMgr : public Singleton<RemoteConfigMgr> {
public:
    void OnFirstFrame() override { Load().Forget(); }

    bool arcadeMachinePowerOn = true;
    std::string logText;  // what happened, the newest line last

private:
    Task<> Load();
    void Log(const std::string& line);
};
