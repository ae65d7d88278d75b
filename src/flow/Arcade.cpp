#include "flow/Arcade.h"

#include "ui/ArcadePanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(Arcade);

void Arcade::ArcadeMachineCheck() {
    isPowerOn = 1;
    arcadeObjects.at(0)->SetActive(false);
    arcadeObjects.at(1)->SetActive(true);
}

void Arcade::Open() {
    services.Sound->PlayOneShotSFX(services.Sound->arcadeMachineSFX);
    services.Ui->Get<ArcadePanel>().Open();
}
