#include "characters/Foes.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "framework/MyMath.h"

// Dice over his head. They are cast when he enters a floor, and tell what it will be like.
class DiceBlessing : public FloorBlessing {
protected:
    virtual Ref<Animator> Die() const = 0;
    virtual void Cast(int) {}        // it has been cast, but nobody sees yet how it falls
    virtual void Falls(int) {}
    virtual void IsTakenUp(int) {}

    void EnteredFloor() override {
        StopRoutines();
        Start(Roll());
    }
    void OnDisabled() override { if (Die()) Die()->ThisObject().SetActive(false); }

private:
    Routine Roll() {
        constexpr float inTheAir = 2, onTheFloor = 1;  // s
        const int pips = Random::Range(1, 7);
        const Ref<Animator> die = Die();
        auto show = [&](bool rolls) { if (die) die->SetBool("Roll", rolls), die->SetInteger("Dice", pips); };
        Cast(pips);
        if (die) die->ThisObject().SetActive(true);
        show(true);
        co_await Seconds(inTheAir);
        show(false);
        Falls(pips);
        held->Recount();
        co_await Seconds(onTheFloor);
        if (die) die->ThisObject().SetActive(false);
        IsTakenUp(pips);
        held->Recount();
    }
};

class Blessing_Dice : public DiceBlessing {
    int bonus = 0;
    Ref<Animator> Die() const override { return Hero().diceAnimator; }
    void IsTakenUp(int pips) override {
        if (pips > 3) Burst(Particles::AttackUp);
        bonus = pips > 3 ? Data().diceAttackBuff : Hero().AttackDamage >= 2 ? Data().diceAttackDebuff : 0;
    }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += bonus; }
};
COMPONENT(Blessing_Dice);

// The monsters of this floor have less to lose. Those who are there were made as the last cast told, so that one lasts.
class Blessing_HeartDice : public DiceBlessing {
    Span Lasts() const override { return Span::Run; }
    float cut = 0;                                   // percent
    Ref<Animator> Die() const override { return Hero().heartDiceAnimator; }
    void Cast(int pips) override {
        const float before = 100 - std::exchange(cut, Data().heartDiceEnemyHpRate * static_cast<float>(pips));
        held->Recount();
        auto scaled = [rate = (100 - cut) / before](int points) { return MyMath::CeilToInt(rate * static_cast<float>(points)); };
        ForEachFoe([](const Node&) { return true; }, [&](Enemy& foe, const NodeRef&) {
            foe.MaxHP = scaled(foe.MaxHP);
            foe.SetHP(scaled(foe.HP()));
        }, AllFoes | AskNobody | Flashing | Immortal);
    }
    void Adds(Totals& sum) const override { sum.HeartDiceHP += cut; }
};
COMPONENT(Blessing_HeartDice);

class Synergy_LuckyPelago : public DiceBlessing {
    float bonus = 0;
    Ref<Animator> Die() const override { return Hero().luckyPelagoDiceAnimator; }
    void Cast(int) override { ShowAtWork(SynergyType::LuckyPelago); }
    void Falls(int pips) override { bonus = Data().luckyPelagoDamageRate * static_cast<float>(pips); }
    void Adds(Totals& sum) const override { sum.AttackDamageRate += bonus; }
};
COMPONENT(Synergy_LuckyPelago);
