#include "combat/BuffDebuffManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/SynergyTypes.h"
#include "enemies/Enemy.h"
#include "flow/GameManager.h"

// Small rules that others ask for.

bool BuffDebuffManager::BreaksGuards() const {
    const Ref<Player> hero = services.Game->CurPlayer();
    return Has(SynergyType::GuardBreaker) || (hero && hero->BreaksGuards());
}

// All who see his shield turn to stone.
void BuffDebuffManager::CheckAthenaShieldEffect() {
    if (!Has(SynergyType::AthenaShield)) return;
    const NodeRef here = Hero().ThisNode;
    Show(Particles::PertrificationWave, here);
    ForEachFoe(Around(here, wholeRoom), [&](Enemy& foe, const NodeRef&) {
        if (foe.enemyType != MonsterType::Arc) Stoned(foe, Data().athenaShieldStonedTime);
    });
}
