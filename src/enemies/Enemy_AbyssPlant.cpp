#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/EnemyData.h"
#include "dungeon/GridManager.h"
#include "enemies/EnemyAttack.h"
#include "enemies/Monster.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/SoundManager.h"

// Rooted to its place. Where the hero stood when it noticed him, a vine comes up. Neither frost nor a stun reaches its
// roots, and a vine that is on its way still comes when it is dead.
class Enemy_AbyssPlant : public Monster {
public:
    void OnEnabled() override;
    bool Thinks() const override { return false; }

private:
    Routine Lurk();
};
COMPONENT(Enemy_AbyssPlant);

constexpr float snapTime = 0.2f;  // s, from its snap to the vine

void Enemy_AbyssPlant::OnEnabled() {
    Monster::OnEnabled();
    thisEnemyAttack->isMelleType = false;      // its roots are far away
    Start(Lurk());
}

// Nobody sees him on an open doorway. Where it has shut behind him, others still have a way to go, but a vine would be there
// before he has looked round.
static bool IsStillInDoorway() { return services.Game->CurPlayer()->ThisNode == services.Grid->curMap->enterNode; }

Routine Enemy_AbyssPlant::Lurk() {
    const float windUp = Data().attackWaitTime;
    for (;; co_await Seconds(GetAttackDelay())) {
        co_await Until([this] { return !ExistHP() || (IsPlayRunning() && Sees(GetTargettingDistance()) && !IsStillInDoorway()); });
        if (!ExistHP()) co_return;
        if (services.Buffs->Has(AlterType::NatureLove)) continue;
        const NodeRef cell = services.Game->CurPlayer()->ThisNode;
        services.Sound->PlayOneShotSFX(services.Sound->enemyWindUpSFX);
        Start(StrikeArea(Around(cell, 0), cell, {windUp, Particles::Alert, Particles::AbyssPlantVine, &SoundManager::enemyAbyssPlantAttackSFX}));
        co_await Seconds(windUp - snapTime);
        thisAnimator->SetBool("Attack", true);
        co_await Yielders::WaitForAnimation(thisAnimator, "Attack");
    }
}
