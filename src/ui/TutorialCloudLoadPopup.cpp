#include "ui/TutorialCloudLoadPopup.h"

#include "save/CloudSaveUiHelper.h"
#include "save/UserDataManager.h"

COMPONENT(TutorialCloudLoadPopup);

void TutorialCloudLoadPopup::Refresh() {
    const UserDataManager& saves = *services.UserData;
    if (const SaveRecord* game = saves.UserDataPreview()) cloud->Show(PreviewOf(*game), true);
    else cloud->ShowNone(CloudSaveUiHelper::GetPreviewStatusText(saves));  // another player has signed in meanwhile
}
