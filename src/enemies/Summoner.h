#pragma once

#include "data/MonsterTypes.h"
#include "enemies/EnemyMove.h"
#include "enemies/Monster.h"
#include "enemies/SummonEnemy.h"
#include "engine/Animator.h"
#include "engine/Clock.h"
#include "framework/Yielders.h"

// Calls monsters to its side, each time for so many seconds that it hunts.
template <class Base>
class Summoner : public Base {
public:
    // It goes on counting where it was when the hero left the room.
    void OnEnabled() override {
        const bool isBack = this->IsResumingFromMapSuspension();
        keptTimer = isBack ? summonTimer : 0;
        if (!isBack) summonsLeft = maxSummonCount;
        Base::OnEnabled();
    }
    void Rest() override { summonTimer = std::exchange(keptTimer, 0.0f); }
    bool Chase() override {
        if (summonsLeft < 1) return false;
        summonTimer += static_cast<float>(Clock::delta);
        const Animator& animator = *this->thisAnimator;
        if (summonTimer < summonTime || !this->thisEnemyMove->Moveable || animator.GetBool("Attack") || animator.GetBool("Summon")) return false;
        summonTimer -= summonTime;
        --summonsLeft;
        this->UseSkill(Summon());
        return true;
    }

    FIELD(SpawnEnemyType, summonEnemy, SpawnEnemyType::Ghoul);
    FIELD(int, summonsAtOnce, 1);
    FIELD(float, summonTime, 3);               // s
    FIELD(int, maxSummonCount, 3);             // times in one life

private:
    Routine Summon() {
        this->thisAnimator->SetBool("Summon", true);
        for (int i = 0; i < summonsAtOnce; ++i) CallMonster(summonEnemy, FreeCellBeside(this->ThisNode, 2, Pick::ByChance));
        co_await Yielders::WaitForAnimation(this->thisAnimator, "Summon");
    }
    int summonsLeft = 0;
    float summonTimer = 0, keptTimer = 0;
};
