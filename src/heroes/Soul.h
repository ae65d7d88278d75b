#pragma once

#include "engine/Animator.h"
#include "engine/draw/SpriteRenderer.h"

class Enemy;
class Player_SoulHunter;

// What a marked foe leaves behind. It hovers around the soul hunter and strikes whoever is nearest; each blow takes from
// the life that is left to it.
class Soul : public Component {
public:
    static constexpr int fullLife = 30;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTick() override;
    void AttackSpeedUP();                    // for a while
    void ComeAlong();                        // into a room that he has just entered
    enum class Death { Spent, MakesRoom };   // the last one that was spent may leave another
    void Die(Death death);

    FIELD(std::vector<Ref<Animator>>, movements, {});  // of each skin, on the object that shows it
    FIELD(Ref<Object>, buffImage, nullptr);  // it strikes harder or faster just now
    FIELD(float, moveSpeed, 2.6f);           // cells per second
    FIELD(float, attackDistance, 3);         // cells
    FIELD(float, firstAttackTime, 2);        // s, from one blow to the next
    int LifeCount = fullLife;

private:
    Routine Move();
    Routine DieCoroutine(Death death);
    Routine SpeedUp();
    bool MayStrike() const;
    Ref<Enemy> Nearest() const;
    void Strike();
    Vec2 Goal() const;
    Vec2 Side() const;                       // of the hero on which it is: 1 or -1 each
    int CountNearer() const;                 // on the same side
    void ChooseOffset();
    void Draw() const;

    Ref<Player_SoulHunter> hero;
    Ref<Animator> movement;                  // of the skin that he wears
    Vec2 offset, side;                       // where it hovers, from him
    float attackTimer = 0, attackTime = 0;   // s
    bool isSpawned = false, isDying = false;
};
