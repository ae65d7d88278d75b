#pragma once

#include "composition/Managers.h"

// The five arcade modes and their waves.
// STAND-IN: has no more than others call so far.
class ArcadeManager : public Singleton<ArcadeManager> {
public:
    bool IsArcadeMode = false;
    bool IsWaveMode = false, IsRandomAlterMode = false, IsShacklesAlterMode = false, IsRageMode = false;
    bool IsWaveModeBossRoomUnLock = false;
};
