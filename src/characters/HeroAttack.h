#pragma once

#include "characters/Player.h"
#include "characters/PlayerAttack.h"
#include "characters/Strike.h"
#include "data/EffectTypes.h"

class Projectile;

enum class ChargeSign;

// The attack of every hero: it hears the charge of his skill and the hits of his animation, strikes, and casts. All that
// a hero does to others in a way of his own stands in Player_X_Attack: his SkillAttack, the steps of his skill, and these
// hooks with those of BlowHooks. What he is (numbers, steps, death) goes into Player_X, in the same pair of files.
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
    void SkillLands() override { hero->isMoveable = true; }

    FIELD(Particles, hitMark, Particles::Slash_04);  // what his weapon leaves on whom it strikes

    // Whether a plain blow reaches him. It rolls, and shows what kept it off: asked once for each blow.
    bool Lands(const Foe& foe) const;

    // Of the input
    virtual void SkillChargeStart(Direction dir);
    virtual void SkillChargeEnd();
    virtual void SkillAcitve();                // a full charge was let go
    virtual const char* Lacks() const { return nullptr; }  // the text that says what his skill needs; none: he can cast
    bool HasYetToLand() const { return isCasting && !hero->isMoveable; }  // the skill that he has cast
    virtual Routine Skill();

    // ---- Hooks of a hero's own class ----
    virtual void ShapeDamage(int&, DamageTarget&) {}  // that a foe is about to take, and the number that tells of it
    virtual bool PassesGuard() const { return false; }  // a blow that was blocked lands all the same
    virtual void BlowCounts() {}               // what a blessing throws after it isn't dealt from behind
    virtual void FoeExecuted() {}              // an effect ended a monster at once
    virtual void HuntedFoeDied(Vec2) {}        // one that he had marked
    // Of a bump into a foe
    virtual void BumpStarts() {}               // his animation has begun
    virtual void AimAround(const NodeRef&) {}  // notes what else the blow at this cell will strike
    // Of his shots
    virtual bool Shoots() const { return false; }  // a blow does, and its shot finds its own target
    virtual bool NeverMisses() const { return false; }
    virtual void ShotAimed(bool) {}            // true: it misses
    virtual void ShotMeets(Projectile&, Enemy&, const NodeRef&) {}  // it hits, unless the foe is safe just now
    virtual void ShotHurts(Projectile&, Enemy&) {}
    virtual void ShotKills() {}
    virtual bool ShotPierces(const Projectile&) const { return false; }
    virtual bool IsPlainShot(const Projectile&) const { return false; }
    // Of a press that charges his skill, see SkillCharge.h
    virtual bool MayCharge() const { return true; }
    virtual ChargeSign ChargeGrows(float pressed, int& step, float& fill);
    virtual bool CastsEarly() const { return false; }  // also when the charge is let go too soon
    virtual void AttackStop() {}               // what he did all the while, in place of a charge

protected:
    void Strike(Character& target, const Blow& blow);
    void EndBlow();                            // whoever was struck, or nobody

    // ---- The steps of a skill, in this order ----
    virtual bool PaySkill() { return true; }   // false: it can't be cast now
    virtual void BeginSkill();                 // the hero can do nothing else
    virtual bool BreaksOff() const { return true; }  // the last one, which has struck and still comes to rest
    virtual void CastSkill();                  // chooses whom the animation's hit will strike: who stands ahead
    virtual Routine PlaySkill();               // as long as it takes
    virtual void EndSkill();                   // undoes all that BeginSkill did, also when the skill is cut off
    enum class Spear { AtOnce, Last, Never };                // before or after the wait
    virtual Spear ThrowsSpear() const { return Spear::AtOnce; }  // a blessing's
    virtual bool EndsWithAnimation() const { return false; } // else after the wait
    virtual bool IsMetOnItsWay(const Enemy& foe) const;      // a skill strikes it also while it still glides onto its cell
    void SkillAnimationEnd() { if (EndsWithAnimation()) FinishSkill(); }

    // ---- What several heroes do ----
    // A wind, ink or light runs from his cell in a line to the first wall, a cell each 0.1 s, and strikes whom it meets.
    void Gust(Direction way, Particles seen, std::function<void(Character&)> strike);
    bool LandBeside(const NodeRef& foe);       // he stands there at once; where he was, if nothing is free or `foe` is none
    // Everybody in the room who lives; each for himself it can miss.
    void StrikeRoom(Particles seen, const std::function<void(Enemy& foe, const NodeRef& place)>& strike);
    void SkillNova(const Character& target, float rate = 1);  // of his damage, around who is about to be struck
    void SpendBlood(int points, std::string_view cause);      // no harm: nothing answers it, but he can die of it
    // A blow that reaches all in an area at once: each of them may still dodge or block it. FoeKinds tell who is meant.
    void StrikeAll(const Area& area, LayerMask layers, const std::function<void(Character&)>& strike, int kinds = Monsters | GhostKing);

    Ref<Character> TargetAhead();              // none when the blow would miss
    Ref<Player> hero;

private:
    Routine GustOn(NodeRef from, Direction way, Particles seen, std::function<void(Character&)> strike);
    void FinishSkill();
    bool isCasting = false;
    int casts = 0;                             // only the last one frees him
    OPERATIONS(SkillAnimationEnd);
};

// For one who needs what is his own of the hero: here `hero` is of that class.
//     class Player_Archer_Attack : public AttackOf<Player_Archer> { ... hero->AttackProjectilesType ... };
template <class T>
class AttackOf : public HeroAttack {
public:
    void OnCreated() override {
        HeroAttack::OnCreated();
        hero = HeroAttack::hero.As<T>();
    }

protected:
    Ref<T> hero;
};
