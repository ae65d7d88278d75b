#include "save/LegacyCloudSaveUiNotifier.h"

#include "ui/CloudPopup.h"
#include "ui/UIManager.h"

// A scene without windows hears nothing.
static void Tell(bool isDone, const std::string& heading, const std::string& text) {
    if (services.Ui) services.Ui->Get<CloudPopup>().ShowResult(isDone, heading, text);
}

void LegacyCloudSaveUiNotifier::RefreshPanels() {
    if (services.Ui) services.Ui->RefreshPanels();
}

void LegacyCloudSaveUiNotifier::ShowSaveResult(bool isSuccess, const std::string& messageKey) {
    Tell(isSuccess, isSuccess ? "CloudSaved" : "CloudNotSaved", messageKey);
}

void LegacyCloudSaveUiNotifier::ShowLoadFailed(const std::string& messageKey) { Tell(false, "CloudNotLoaded", messageKey); }
