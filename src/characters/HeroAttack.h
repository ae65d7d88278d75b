#pragma once

#include "characters/Player.h"
#include "characters/PlayerAttack.h"
#include "characters/Strike.h"

// The attack of every hero: it hears the charge of his skill and the hits of his animation, strikes, and casts. A hero's
// own class has his SkillAttack, and what he adds to a blow or to the steps of the skill.
class HeroAttack : public PlayerAttack, protected BlowHooks {
public:
    HeroAttack();
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    void Attack(Character& target, int damage) override { Strike(target, {.damage = damage}); }
    void SkillAttack(Character& target) override { Strike(target, Blow::OfSkill(hero->GetDamage(), hero->skillDamageRate)); }
    void OnHit(Ref<Character> target) override;
    void OnSkillHit(Ref<Character> target) override;

    // Of the input
    virtual void SkillChargeStart(Direction dir);
    virtual void SkillChargeEnd();
    virtual void SkillAcitve();                // a full charge was let go
    virtual Routine Skill();

protected:
    void Strike(Character& target, const Blow& blow);
    void EndBlow();                            // whoever was struck, or nobody

    // ---- The steps of a skill, in this order ----
    virtual bool PaySkill() { return true; }   // false: it can't be cast now
    virtual void BeginSkill();                 // the hero can do nothing else
    virtual void CastSkill();                  // chooses whom the animation's hit will strike: who stands ahead
    virtual void EndSkill();                   // undoes all that BeginSkill did, also when the skill is cut off
    virtual bool ThrowsSpearLast() const { return false; }   // a blessing's; else before the wait
    virtual bool EndsWithAnimation() const { return false; } // else after the wait
    void SkillAnimationEnd() { if (EndsWithAnimation()) FinishSkill(); }

    Ref<Character> TargetAhead();              // none when the blow would miss
    Ref<Player> hero;

private:
    void FinishSkill();
    bool isCasting = false;
    OPERATIONS(SkillAnimationEnd);
};
