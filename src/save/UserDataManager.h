#pragma once

#include "composition/Managers.h"

// The whole progress as one record (SaveRecord.h), here and in the cloud.
// STAND-IN: has no more than others call so far.
class UserDataManager : public Singleton<UserDataManager> {
public:
    void AutoSave() {}                 // when the player wants that
    void PreLoad(bool, bool, bool) {}  // looks at what lies in the cloud
};
