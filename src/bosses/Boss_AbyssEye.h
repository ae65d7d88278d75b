#pragma once

#include "bosses/HandedBoss.h"

class TwinAttack;

// The eye at the bottom of the abyss. No blow reaches it. When both its hands have fallen, the twin of whoever rules the
// palace appears in the place of one: pushed through the hall, it takes a fifth of the eye's health, and the hands return.
// Its strikes leave the cells before it alone, (4, 3) above all.
class Boss_AbyssEye : public Boss {
public:
    void OnCreated() override;
    void FrameTick(float deltaTime) override;
    bool Thinks() const override { return false; }
    bool IsAttackAble() const override { return false; }
    int Phase() const override;
    std::vector<NodeRef> WeakCells() const override;
    void DestroyHand();                                // one of them has fallen
    void HandRevive();                                 // both return, once it has ended what it does

    FIELD(std::vector<Ref<Enemy>>, abyssEyeHands, {});               // left, right
    FIELD(std::vector<Ref<Object>>, dungeonMasterBarrior, {});       // by DungeonMaster: who rules the palace guards the hero,
    FIELD(std::vector<Ref<TwinAttack>>, dungeonMasterAttack, {});    // and the other one strikes
    FIELD(int, hpReduce, 10);                          // HP that it loses each second, down to 1000
    FIELD(float, abyssThunderTime, 3);                 // s, before each
    FIELD(float, abyssClawTime, 3);
    FIELD(float, chargeAttackTime, 1);
    FIELD(float, chargeSkillTime, 30);

protected:
    void StartAttacks() override;
    void ResetScene(bool isOn) override;
    void Fallen() override;

private:
    struct Hold;
    struct Guarded;
    bool IsFree() const { return !IsSkill && !IsHandRevive; }
    Routine AbyssThunder();
    Routine AbyssClaw();
    Routine ChargeAttack();
    Routine ChargeSkill();
    Routine DestroyHandCoroutine();
    Routine HandReviveCoroutine();
    Ref<TwinAttack> Twin() const;

    bool IsSkill = false, IsHandRevive = false;
    float hpReduceTimer = 0;
    NodeRef dungeonMasterAttackNode;                   // where the twin will appear
};

// Takes two cells, and only holds on.
class Boss_AbyssEyeHand : public BossHand {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void HPDecrease() override;
    bool Thinks() const override { return false; }

    FIELD(Ref<Boss_AbyssEye>, boss, nullptr);

private:
    void Release();
    NodeRef second;
};
