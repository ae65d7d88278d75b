#pragma once

#include <string>

// The screens of the cloud save, as UserDataManager knows them. What went wrong comes as a text's key and says what to do next.
class ICloudSaveUiNotifier {
public:
    virtual ~ICloudSaveUiNotifier() = default;
    virtual void RefreshPanels() = 0;         // what is known of the cloud, or who is signed in, has changed
    virtual void HandleAccountChanged() = 0;  // no result will come for what the former player began
    virtual void ShowSaveResult(bool isSuccess, const std::string& messageKey) = 0;
    virtual void ShowLoadFailed(const std::string& messageKey) = 0;
    virtual void MarkLoadSucceeded() = 0;     // the screen goes dark, and the game starts again with what was loaded
};
