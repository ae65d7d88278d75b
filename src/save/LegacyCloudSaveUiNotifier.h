#pragma once

#include "save/ICloudSaveUiNotifier.h"

// STAND-IN: shows nothing.
class LegacyCloudSaveUiNotifier : public ICloudSaveUiNotifier {
public:
    void RefreshPanels() override {}
    void HandleAccountChanged() override {}
    void ShowSaveResult(bool, const std::string&) override {}
    void ShowLoadFailed(const std::string&) override {}
    void MarkLoadSucceeded() override {}
};
