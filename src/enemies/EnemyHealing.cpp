#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "enemies/EnemyMove.h"
#include "world/ObjectPoolManager.h"

// Heals all others in the room. The animation calls Healing at the right moment.
class EnemyHealing : public EnemyCombatRuntimeBehaviour {
public:
    void Healing();
    OPERATIONS(Healing);
};
COMPONENT(EnemyHealing);

void EnemyHealing::Healing() {
    const Ref<Enemy> healer = ThisObject().FindAbove<Enemy>();
    const Map& room = *services.Grid->curMap;
    auto heal = [&](Enemy& other) {
        other.HP(other.MaxHP);
        services.ObjectPools->PopFromPool(Particles::Heal, other.ThisObject().Position());
    };
    for (auto* list : {&room.enemyList, &room.ghostList})
        for (const Ref<Enemy>& other : *list) {
            if (other != healer && other->enemyType != MonsterType::GoldenGhoul) heal(*other);
            if (healer->enemyType == MonsterType::AbyssBringer && other->abyssBarrior) other->abyssBarrior->SetActive(true);
        }
}
