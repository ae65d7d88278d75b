#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "enemies/Monster.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"

// Monsters with a rule or two of their own. All else stands in their templates.

struct Enemy_Ghoul : Enemy_Melee {
    bool SparesHero() const override { return services.Game->selectedPlayerType == PlayerType::Ghoul || services.Buffs->Has(AlterType::GhoulMask); }
};
struct Enemy_TutorialGhoul : Enemy_Melee {
    bool SparesHero() const override { return services.Game->selectedPlayerType == PlayerType::Ghoul; }  // no mask fools it
    bool Wanders() const override { return false; }
    // It sleeps until he stands before it.
    FIELD(Ref<Object>, dream, nullptr);
    void Rest() override { Sleep(true); }
    bool Wakes() override {
        if (Hunts(false)) Sleep(false);
        return false;
    }
    void Sleep(bool isAsleep) {
        dream->SetActive(isAsleep);
        thisAnimator->SetBool("Rest", isAsleep);
    }
};
struct Enemy_Skelleton : Enemy_Melee {
    bool SparesHero() const override { return services.Buffs->Has(AlterType::SkeletonMask); }
};
struct Enemy_Bat : Enemy_Melee {
    bool SparesHero() const override {
        return services.Game->selectedPlayerType == PlayerType::BloodMage && services.Progression->playerLevel[PlayerType::BloodMage] > 2;
    }
    bool WandersTo(Tile& tile) const override { return tile.IsMovableTileEnemy(); }  // over holes, too
};
struct Enemy_Ghost : Enemy_Melee {
    bool WandersTo(Tile& tile) const override { return tile.IsMovableTileEnemy(); }
};
COMPONENT(Enemy_Ghost);
COMPONENT(Enemy_Ghoul);
COMPONENT(Enemy_TutorialGhoul);
COMPONENT(Enemy_Skelleton);
COMPONENT(Enemy_Bat);

struct Enemy_DarkMage : Enemy_LongDistance {};
struct Enemy_Watcher : Enemy_LongDistance {};
struct Enemy_CurseMage : Enemy_LongDistance {};
COMPONENT(Enemy_DarkMage);
COMPONENT(Enemy_Watcher);
COMPONENT(Enemy_CurseMage);

// ---- Wide blows: where to stand is the question ----

template <BlowShape shape>
struct Wide : Enemy_Melee {
    Wide() { blowShape = shape; }
};
struct Enemy_Golem : Wide<BlowShape::Beside> {};
struct Enemy_Elemental : Wide<BlowShape::Beside> {};
struct Enemy_Thanatos : Wide<BlowShape::Around> {};
struct Enemy_SpiritBreaker : Wide<BlowShape::Block> {};
struct Enemy_ChaosGolem : Wide<BlowShape::Cross> {};
COMPONENT(Enemy_Golem);
COMPONENT(Enemy_Elemental);
COMPONENT(Enemy_Thanatos);
COMPONENT(Enemy_SpiritBreaker);
COMPONENT(Enemy_ChaosGolem);

struct Enemy_AbyssBringer : Wide<BlowShape::Far> {
    bool StrikesFromAfar() const override { return true; }
};
COMPONENT(Enemy_AbyssBringer);

// Bursts, once. Nothing can harm it from then on.
struct Enemy_DeathCage : Wide<BlowShape::Around> {
    bool StrikesFromAfar() const override { return true; }
    void Face(const NodeRef&) override {}
    Routine Blow() override {
        const Untouchable now(*this);
        co_await Enemy_Melee::Blow();
        if (ExistHP()) FinishOff();
        ReleaseNode(ThisNode);
        ThisObject().SetActive(false);
    }

private:
    struct Untouchable {                       // however that ends
        explicit Untouchable(Enemy& cage) : cage(cage) { cage.IsImmotal = true; }
        ~Untouchable() { cage.IsImmotal = false; }
        Enemy& cage;
    };
};
COMPONENT(Enemy_DeathCage);

struct Enemy_Gagoyle : Enemy_Melee {
    FIELD(float, stonedRate, 10);              // %
    FIELD(float, stonedTime, 1);               // s
    void BlowLanded() override {
        if (enemyType == MonsterType::Gagoyle && Chance(stonedRate)) services.Game->CurPlayer()->Petrify(stonedTime);  // not the dark one
    }
};
COMPONENT(Enemy_Gagoyle);

// ---- Those that throw over walls and at any angle, but not at who stands on a trap ----

struct Enemy_RoyalWizard : Enemy_LongDistance {
    bool StandsReady(bool) override { return Sees(GetAttackDistance()); }
};
struct Enemy_WillOfVoid : Enemy_RoyalWizard {};
COMPONENT(Enemy_RoyalWizard);
COMPONENT(Enemy_WillOfVoid);

// ---- Those that only stand there ----

struct Enemy_ScaryCrow : Enemy_Rooted {};      // the camp's training dummy
struct Enemy_XmasTree : Enemy_Rooted {};
struct Enemy_ChildTreant : Enemy_Rooted {
    bool Act() override { return thisAnimator->SetBool("Attack", true), true; }  // its movement heals all others
};
COMPONENT(Enemy_ScaryCrow);
COMPONENT(Enemy_XmasTree);
COMPONENT(Enemy_ChildTreant);
