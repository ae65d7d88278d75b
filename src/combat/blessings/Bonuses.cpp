#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "framework/MyMath.h"
#include "world/DamageText.h"
#include "world/Rented.h"

using MyMath::CeilToInt;

// Blessings that make him stronger for a while.

// Sand runs out, and his strength with it.
class Blessing_BrokenHourglass : public FloorBlessing {
    int bonus = 0;
    void OnEnabled() override {
        bonus = Data().brokenHourglassAttackPlus;
        Burst(Particles::AttackUp);
        Start(RunOut());
    }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += bonus; }
    Routine RunOut() {
        while (bonus > 1) {
            co_await inFight;
            co_await Seconds(Data().brokenHourglassAttackMinusTime);
            bonus = std::max(bonus - Data().brokenHourglassAttackMinus, 0);
            held->Recount();
        }
    }
};
COMPONENT(Blessing_BrokenHourglass);

// The first blow on a floor is a frenzy. The blow itself notes that it has come.
class Blessing_FrenzyOrb : public FloorBlessing {
    void OnEnabled() override { Start(Rave()); }
    void OnDisabled() override {
        services.Buffs->IsOrbFrenzyFirstAttack = false;
        services.Buffs->OrbFrenzyDamage = 0;
    }
    Routine Rave() {
        co_await NextFrame;                          // all else of the room counts by then
        services.Buffs->OrbFrenzyDamage = Hero().GetDamage() * Data().orbFrenzyPlusAttack;
        co_await Until([] { return services.Buffs->IsOrbFrenzyFirstAttack; });
        services.Buffs->OrbFrenzyDamage = 0;
    }
};
COMPONENT(Blessing_FrenzyOrb);

// Some of his blows sweep, see PlayerMove.
class Synergy_FireSword : public Blessing {
    void OnDisabled() override { services.Buffs->IsFireSwordOn = false; }
};
COMPONENT(Synergy_FireSword);

// Heavy, and so are his blows; but now and then they do good to who is struck.
class Blessing_SisyphusStone : public Blessing {
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += CeilToInt(Data().sisyphusPlusDamage * static_cast<float>(Hero().AttackDamage)); }
    void Struck(Character& foe) override {
        if (!foe.thisEnemy || !Chance(Data().sisyphusPlusEnemyHPRate) || foe.HP() < 1) return;
        const int gift = held->Share(Data().sisyphusPlusEnemyHP);
        const Vec2 place = foe.ThisObject().Position();
        Burst(Particles::AttackUp);
        services.ObjectPools->PopFromPool(Particles::Heal, place);
        if (const auto number = PartOf<DamageText>(services.ObjectPools->PopFromPoolDamagetext(place, gift, DamageTarget::gold))) number->Paint({0.6f, 0.8f, 0, 1});
        foe.HP(std::max(foe.HP(), std::min(foe.HP() + gift, foe.MaxHP)));
    }
};
COMPONENT(Blessing_SisyphusStone);

// The strength of who was struck first flows back into him, for as long as he goes on striking.
class Blessing_Reflux : public RoomBlessing {
    int bonus = 0, source = 0;  // the attack of the monster that it comes from
    float left = 0;             // s
    RoutineHandle window;

    void Struck(Character& foe) override {
        if (!foe.thisEnemy) return;
        left = Data().refluxTime;
        if (const int attack = foe.AttackDamage; attack > 0 && (source == 0 || (source == 1 && attack > 1))) {
            source = attack;
            bonus = attack * Data().refluxPlusAttack;
            Burst(Particles::AttackUp);
        }
        if (!window.IsRunning()) window = Start(Ebb());
    }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += bonus; }
    Routine Ebb() {
        for (; left > 0; left -= Clock::delta) co_await NextFrame;
        bonus = source = 0;
        held->Recount();
    }
};
COMPONENT(Blessing_Reflux);

// A blow plants a flag. Near it he is stronger.
class Blessing_ValhallaFlag : public RoomBlessing {
    static constexpr float reach = 2, step = 0.1f, fall = 0.5f;  // cells, s, s
    int bonus = 0;
    RoutineHandle flag;

    void Struck(Character&) override { if (!flag.IsRunning()) flag = Start(Plant()); }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += bonus; }
    void Strengthen(int by) {
        if (by > bonus) Burst(Particles::AttackUp);
        if (std::exchange(bonus, by) != by) held->Recount();
    }
    Routine Plant() {
        const int strength = CeilToInt(Data().valhallaFlagPlusAttack * static_cast<float>(Hero().AttackDamage + services.Buffs->GetAttackDamage()));
        {
            const Rented planted(services.ObjectPools->PopFromPool(Particles::ValhallaFlag, Hero().ThisObject().Position()));
            if (!planted) co_return;
            const Vec2 place = planted->Position();
            Tween::MoveY(*planted, place.y - 0.2f, 1).SetLoops(-1, true);
            for (float left = Data().valhallaFlagTime; left > 0 && planted; left -= step) {
                const Vec2 way = Hero().ThisNode->position - place;
                Strengthen(std::abs(way.x) <= reach && std::abs(way.y) <= reach ? strength : 0);
                co_await Seconds(step);
            }
            if (planted) planted->Find<Animator>()->SetBool("isOff", true);
            co_await Seconds(fall);
        }
        Strengthen(0);
        co_await Seconds(Data().valhallaFlagLoopTime);
    }
};
COMPONENT(Blessing_ValhallaFlag);

// A heart follows him slowly. Where he waits for it he is stronger, but not while a contract makes his blows worth nothing.
class Blessing_BoundHeart : public RoomBlessing {
    static constexpr float wayTime = 3;  // s, however far it is
    int bonus = 0;

    void OnEnabled() override { Start(Beat()); }
    void Adds(Totals& sum) const override { sum.PlusAttackDamage += bonus; }
    Routine Beat() {
        for (;; co_await NextFrame) {
            Vec2 goal = Hero().ThisObject().Position();
            const Rented heart(services.ObjectPools->PopFromPool(Particles::SummonHeart, goal));
            for (; heart; co_await NextFrame) {
                const Vec2 place = Hero().ThisObject().Position();
                if (place != goal) Tween::Move(*heart, goal = place, wayTime);
                const bool isBound = !held->ContractOn && (heart->Position() - place).Length() <= Data().bindingHeartTolerance;
                if (isBound == (bonus > 0)) continue;
                bonus = isBound ? held->Share(Data().bindingHeartPlusDamage) : 0;
                heart->Find<Animator>()->SetBool("isBind", isBound);
                if (isBound) Burst(Particles::AttackUp);
                held->Recount();
            }
            bonus = 0;
            held->Recount();
        }
    }
};
COMPONENT(Blessing_BoundHeart);

// Now and then, no monster can hurt him for a moment.
template <bool Totals::*treaty>
class TreatyBlessing : public Blessing {
protected:
    void Adds(Totals& sum) const override { sum.*treaty |= isInForce; }
    Routine Sign(Kind kind, float pause, float chance, float seconds) {
        for (;;) {
            co_await inFight;
            co_await Seconds(pause);
            if (!Chance(chance)) continue;
            ShowAtWork(kind);
            co_await Hold(seconds);
        }
    }
    Routine Hold(float seconds) {
        isInForce = true;
        held->Recount();
        co_await Seconds(seconds);
        isInForce = false;
        held->Recount();
    }

private:
    bool isInForce = false;
};

class Blessing_Contract : public TreatyBlessing<&Totals::ContractOn> {
    Span Lasts() const override { return Span::Floor; }
    void OnEnabled() override { Start(Sign(AlterType::Contract, Data().contractTime, Data().contractRate, Data().contractDurationTime)); }
};
COMPONENT(Blessing_Contract);

class Synergy_UnequalTreaty : public TreatyBlessing<&Totals::UnequalTreatyOn> {
    void Gained() override { Start(Hold(Data().unequalTreatyDurationTime)); }  // the first time at its signing
    void OnEnabled() override { Start(Sign(SynergyType::UnequalTreaty, Data().unequalTreatyTime, Data().unequalTreatyRate, Data().unequalTreatyDurationTime)); }
};
COMPONENT(Synergy_UnequalTreaty);
