#include "ui/TutorialCloudLoadPopup.h"

#include "save/CloudSaveUiHelper.h"
#include "save/UserDataManager.h"
#include "tutorial/Tutorial2Manager.h"
#include "ui/Redraw.h"

COMPONENT(TutorialCloudLoadPopup);

void TutorialCloudLoadPopup::Refresh() {
    const UserDataManager& saves = *services.UserData;
    if (const SaveRecord* game = saves.UserDataPreview()) cloud->Show(PreviewOf(*game), true);
    else cloud->ShowNone(CloudSaveUiHelper::GetPreviewStatusText(saves));  // another player has signed in meanwhile
    for (auto& answer : answers) ::Show(*answer, !saves.IsCloudLoadInProgress());
    ::Show(progress->ThisObject(), saves.IsCloudLoadInProgress());
}

void TutorialCloudLoadPopup::Back() {
    if (services.UserData->IsCloudLoadInProgress()) return;
    if (services.Tutorial2) services.Tutorial2->TutorialCloudLoadCancle();
    else Close();
}
