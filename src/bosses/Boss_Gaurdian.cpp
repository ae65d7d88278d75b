#include "bosses/HandedBoss.h"
#include "data/Infomation.h"

// The guardian. Out of the floor where the hero stands he lets stones shoot up; his hands do the rest.
class Boss_Gaurdian : public HandedBoss {
protected:
    void Fallen() override;
};
struct Boss_GaurdianLeftHand : LeftHand {};
struct Boss_GaurdianRightHand : RightHand {};
COMPONENT(Boss_Gaurdian);
COMPONENT(Boss_GaurdianLeftHand);
COMPONENT(Boss_GaurdianRightHand);

void Boss_Gaurdian::Fallen() {
    HandedBoss::Fallen();
    auto& smith = services.Progression->npcEscape[NPCType::BlackSmith];
    if (smith == 0) smith = 1;                         // he was walled in behind him
}
