#include "heroes/Player_IceWizard.h"

COMPONENT(Player_IceWizard);
COMPONENT(Player_IceWizard_Attack);

// His swords melt.
void Player_IceWizard::LeaveRoom(bool) {
    if (iceAura) iceAura->SetActive(true);
    for (auto& [root, swords] : iceSwords) {
        Tweens::Kill(root);
        for (auto& sword : swords) sword->SetActive(false);
        if (root) root->SetActive(false);
    }
    comboCount = 0;
}
