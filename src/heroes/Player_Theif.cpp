#include "heroes/Player_Theif.h"

#include "data/Infomation.h"

COMPONENT(Player_Theif);
COMPONENT(Player_Theif_Attack);

void Player_Theif::EnterRoom() { if (services.Progression->SelectedUltimateSkillA(playerType)) RestartShurikenLoop(); }
