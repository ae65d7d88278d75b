#include "enemies/EnemyMove.h"
#include "enemies/Monster.h"
#include "enemies/SummonEnemy.h"
#include "engine/Clock.h"
#include "framework/Yielders.h"

// Shoots like others, and calls a monster to its side for every few seconds that it hunts.
class Enemy_EldRich : public Enemy_LongDistance {
public:
    void OnEnabled() override;
    bool StrikesFromAfar() const override { return false; }
    bool Chase() override;
    void Rest() override { summonTimer = std::exchange(keptTimer, 0.0f); }
    FIELD(SpawnEnemyType, summonEnemy, SpawnEnemyType::Ghoul);
    FIELD(float, summonTime, 3);               // s
    FIELD(int, maxSummonCount, 3);             // in one life

private:
    Routine Summon();
    int summonsLeft = 0;
    float summonTimer = 0, keptTimer = 0;
};
COMPONENT(Enemy_EldRich);

// It goes on counting where it was when the hero left the room.
void Enemy_EldRich::OnEnabled() {
    const bool isBack = IsResumingFromMapSuspension();
    keptTimer = isBack ? summonTimer : 0;
    if (!isBack) summonsLeft = maxSummonCount;
    Enemy_LongDistance::OnEnabled();
}

bool Enemy_EldRich::Chase() {
    if (summonsLeft < 1) return false;
    summonTimer += static_cast<float>(Clock::delta);
    if (summonTimer < summonTime || !thisEnemyMove->Moveable || thisAnimator->GetBool("Attack") || thisAnimator->GetBool("Summon")) return false;
    summonTimer -= summonTime;
    --summonsLeft;
    UseSkill(Summon());
    return true;
}

Routine Enemy_EldRich::Summon() {
    thisAnimator->SetBool("Summon", true);
    CallMonster(summonEnemy, FreeCellBeside(ThisNode, 2, Pick::ByChance));
    co_await Yielders::WaitForAnimation(thisAnimator, "Summon");
}
