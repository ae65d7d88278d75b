#include "save/CloudSaveUiHelper.h"

#include "composition/Managers.h"
#include "meta/AchieveManager.h"

void CloudSaveUiHelper::NotifySocialSignInReady() {
    if (auto achievements = services.Achievements) achievements->LoadAchievemenet();
    // STAND-IN: the cloud save looks for the player's progress, and its buttons show that he is signed in.
}
