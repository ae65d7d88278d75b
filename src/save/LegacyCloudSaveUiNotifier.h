#pragma once

#include "save/ICloudSaveUiNotifier.h"

// Tells the player in the window of the cloud save.
class LegacyCloudSaveUiNotifier : public ICloudSaveUiNotifier {
public:
    void RefreshPanels() override;
    void HandleAccountChanged() override { RefreshPanels(); }
    void ShowSaveResult(bool isSuccess, const std::string& messageKey) override;
    void ShowLoadFailed(const std::string& messageKey) override;
    void MarkLoadSucceeded() override {}  // the window stays as it is until the dark has covered it
};
