#include "bosses/Boss.h"
#include "data/EnemyData.h"
#include "data/EnemyTypeData.h"
#include "enemies/SummonEnemy.h"
#include "engine/Animator.h"
#include "framework/Logger.h"

// A nest that guards the way. It never strikes, and never runs out of monsters.
class Boss_EnemyBox : public Boss {
public:
    bool Thinks() const override { return false; }
    FIELD(std::vector<EnemyTypeData>, enemyTypeList, {});

protected:
    void StartAttacks() override { Attack(Spawn()); }

private:
    Routine Spawn();
};
COMPONENT(Boss_EnemyBox);

Routine Boss_EnemyBox::Spawn() {
    co_await Until([this] { return IsPlayRunning(); });
    co_await Seconds(Data().attackFirstWaitTime);
    while (!enemyTypeList.empty()) {
        if (CallMonster(PickByRate(enemyTypeList), FreeCellBeside(ThisNode, 2, Pick::ByChance))) thisAnimator->SetBool("Summon", true);
        co_await Seconds(GetAttackDelay() > 2 ? GetAttackDelay() - 1 : 1);
    }
    Logger::Error("Boss EnemyBox에 소환 가능한 몬스터가 설정되지 않았습니다.", "Boss_EnemyBox");
    Reject();
}
