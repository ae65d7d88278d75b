#pragma once

#include "ui/CloudPopup.h"

// A new player has a game in the cloud: does he want to go on with that one? Tutorial2Manager asks, and hears the answer. It
// stays until that game is here, so that he can try again.
class TutorialCloudLoadPopup : public Popup {
public:
    void Refresh() override;
    void Back() override;
    FIELD(Ref<SavedGame>, cloud);
    FIELD(std::vector<Ref<Object>>, answers);
    FIELD(Ref<Text>, progress);                // in their place, while it loads
};
