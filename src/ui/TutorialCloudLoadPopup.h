#pragma once

#include "ui/CloudPopup.h"

// A new player has a game in the cloud: does he want to go on with that one? Tutorial2Manager asks, and hears the answer.
class TutorialCloudLoadPopup : public Popup {
public:
    void Refresh() override;
    FIELD(Ref<SavedGame>, cloud);
};
