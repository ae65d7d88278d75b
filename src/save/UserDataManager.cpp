#include "save/UserDataManager.h"

#include "save/LegacyCloudSaveUiNotifier.h"

COMPONENT(UserDataManager);

UserDataManager::UserDataManager() : notifier(std::make_unique<LegacyCloudSaveUiNotifier>()) {}

void UserDataManager::PreLoad() {}
void UserDataManager::PreLoadAnew() {}
void UserDataManager::Save() { notifier->ShowSaveResult(false, "CloudSaveFail"); }
void UserDataManager::Load() { notifier->ShowLoadFailed("CloudLoadFail"); }
void UserDataManager::LoadFromTutorialCloudPrompt() { Load(); }
