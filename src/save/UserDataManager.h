#pragma once

#include <memory>

#include "engine/Enum.h"
#include "framework/Managers.h"
#include "save/ICloudSaveUiNotifier.h"
#include "save/SaveRecord.h"

ENUM(CloudPreviewLoadState, NotRequested, WaitingForSignIn, Loading, Ready, Empty, Offline, SignedOut, Failed, InvalidData);

// The player's whole progress in the cloud. It goes there and comes back only when he asks for it, and he sees before what lies
// there: if another device has written since, neither happens, and he is shown the new one. What is known of the cloud belongs to
// who is signed in, and outlives the scene.
class UserDataManager : public Singleton<UserDataManager> {
public:
    UserDataManager();
    void OnEnabled() override;
    void OnDisabled() override;

    // ---- What lies there ----
    void PreLoad();       // looks, unless that is known or on its way
    void PreLoadAnew();   // looks in any case
    CloudPreviewLoadState PreviewState() const;
    const SaveRecord* UserDataPreview() const;           // null if there is none, or none that can be read
    bool HasPreviewData() const { return UserDataPreview(); }
    bool IsCloudPreviewLoadInProgress() const;

    // ---- There and back. Each call that is taken ends in one result for the notifier, unless the player signs out ----
    void Save();
    void Load();                          // the game starts again with it
    void LoadFromTutorialCloudPrompt();   // the same, where the guides offer it
    bool IsCloudSaveWriteBusy() const;
    bool IsCloudLoadInProgress() const { return isLoading; }

    void AutoSave() {}  // never writes by itself: the player decides what lies there

    std::unique_ptr<ICloudSaveUiNotifier> notifier;

private:
    enum class Which { Seen, Any };
    void BeginLoad(Which which);
    Routine LoadRecord(Which which);
    void HandlePlatformUserIdChanged(const std::string& previousUserId, const std::string& currentUserId);

    bool isLoading = false;
};
