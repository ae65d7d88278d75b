#include "ui/TutorialCloudLoadPopup.h"

#include "save/UserDataManager.h"

COMPONENT(TutorialCloudLoadPopup);

void TutorialCloudLoadPopup::Refresh() {
    if (const SaveRecord* game = services.UserData->UserDataPreview()) cloud->Show(PreviewOf(*game), true);
}
