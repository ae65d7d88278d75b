#include "save/LegacyCloudSaveUiNotifier.h"

#include "composition/Managers.h"
#include "ui/CloudPopup.h"
#include "ui/UIManager.h"

// A scene without windows hears nothing.
static void Tell(const std::string& title, const std::string& text) {
    if (services.Ui) services.Ui->Get<CloudPopup>().ShowResult(title, text);
}

void LegacyCloudSaveUiNotifier::RefreshPanels() {}  // each looks ten times a second
void LegacyCloudSaveUiNotifier::HandleAccountChanged() {}
void LegacyCloudSaveUiNotifier::ShowSaveResult(bool isSuccess, const std::string& messageKey) { Tell(isSuccess ? "CloudSaved" : "CloudNotSaved", messageKey); }
void LegacyCloudSaveUiNotifier::ShowLoadFailed(const std::string& messageKey) { Tell("CloudNotLoaded", messageKey); }
void LegacyCloudSaveUiNotifier::MarkLoadSucceeded() {}
