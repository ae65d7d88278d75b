#pragma once

#include <memory>

#include "composition/Managers.h"
#include "engine/Enum.h"
#include "save/ICloudSaveUiNotifier.h"
#include "save/SaveRecord.h"

ENUM(CloudPreviewLoadState, NotRequested, WaitingForSignIn, Loading, Ready, Empty, Offline, SignedOut, Failed, InvalidData);

// The player's whole progress in the cloud. It goes there and comes back only when he asks for it, and he sees before what lies
// there: a save is refused if another device has written meanwhile.
// STAND-IN: finds nothing there yet.
class UserDataManager : public Singleton<UserDataManager> {
public:
    // ---- What lies there ----
    void PreLoad();       // looks, unless that is known or on its way
    void PreLoadAnew();   // looks in any case
    CloudPreviewLoadState PreviewState() const { return CloudPreviewLoadState::NotRequested; }
    const SaveRecord* UserDataPreview() const { return nullptr; }                  // null if there is none, or none that can be read
    bool HasPreviewData() const { return UserDataPreview(); }
    bool IsCloudPreviewLoadInProgress() const { return false; }

    // ---- There and back. Each call that is taken ends in one result for the notifier ----
    void Save();
    void Load();                          // the game starts again with it
    void LoadFromTutorialCloudPrompt();   // the same, where the guides offer it
    bool IsCloudSaveWriteBusy() const { return false; }  // also while a save hangs that the player was told has failed
    bool IsCloudLoadInProgress() const { return false; }

    void AutoSave() {}  // never writes by itself: the player decides what lies there

    std::unique_ptr<ICloudSaveUiNotifier> notifier;
    UserDataManager();
};
