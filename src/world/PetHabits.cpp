#include "characters/Foes.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "dungeon/Torch.h"
#include "enemies/Enemy.h"
#include "enemies/SummonEnemy.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"

// What pets do. Rates are in percent, of the hero's blows.

constexpr float rest = 0.1f;  // s, between two looks around

static Map& Room() { return *services.Grid->curMap; }
static void Burst(Particles kind, Vec2 place) { services.ObjectPools->PopFromPool(kind, place); }

// ---- When the hero strikes ----

// It strikes as well, sometimes everybody.
class PetStrike : public PetHabit {
    FIELD(float, rate);
    FIELD(Vec2, damage);                          // of the hero's, from and to; less than nothing is none
    FIELD(bool, hitsAll, false);

    void Attack(Character& character) override {
        if (!Chance(rate)) return;
        if (!hitsAll) return Hit(character, character.ThisObject().Position());
        ForEachFoe(Around(Hero().ThisNode, wholeRoom), [&](Enemy& foe, const NodeRef& cell) { Hit(foe, cell->position); }, AllFoes | Flashing | Immortal);
    }
    void Hit(Character& foe, Vec2 place) const {
        Burst(Particles::PurpleFireBomb, place);
        if (!Chance(Hero().Accuracy)) return Burst(Particles::Miss, place);
        if (foe.IsImmotal) return Burst(Particles::PerfectShield, place);
        Burst(Particles::Slash_04, place);
        Hurt(foe, MyMath::CeilToInt(std::max(Random::Range(damage.x, damage.y), 0.0f) * static_cast<float>(Hero().GetDamage())));
    }
};
COMPONENT(PetStrike);

class PetPush : public PetHabit {
    FIELD(float, rate);
    void Attack(Character& character) override { if (Chance(rate) && character.ExistHP()) services.Buffs->PalmLeafFan(character, Hero().ThisNode); }
};
COMPONENT(PetPush);

// An item beside the hero
class PetGift : public PetHabit {
    FIELD(float, rate);
    void Attack(Character&) override {
        if (!Chance(rate) || Room().enemyList.empty() || services.Grid->IsAtHome()) return;
        if (const NodeRef cell = FreeCellBeside(Hero().ThisNode, 1, Pick::ByChance)) services.Buffs->ItemDrop(cell);
    }
};
COMPONENT(PetGift);

// ---- What strengthens him ----

// So many monsters in a row, without being hit
class PetStreak : public PetHabit {
    FIELD(int, kills);
    FIELD(int, AttackPlus, 0);
    FIELD(float, PlusShieldRate, 0);
    int streak = 0, streaks = 0, streaksAtFire = 0;

    void OnEnabled() override { streak = streaks = streaksAtFire = 0; }
    void Damaged() override { streak = 0; }
    void KeepRun() override { streaksAtFire = streaks; }
    void RestoreRun() override { Strengthen(streaksAtFire - streaks); }
    void Strengthen(int times) {
        streak = 0;
        streaks += times;
        ThisPet().AttackPlus += times * AttackPlus;
        ThisPet().PlusShieldRate += static_cast<float>(times) * PlusShieldRate;
    }
    void DestoryEnemy() override {
        if (++streak < kills) return;
        Strengthen(1);
        Burst(AttackPlus > 0 ? Particles::AttackUp : Particles::DefenceUp, Hero().ThisObject().Position());
    }
};
COMPONENT(PetStreak);

// Now and then he blocks better.
class PetGuard : public PetHabit {
    FIELD(float, PlusShieldRate);
    FIELD(float, pause);                          // s
    FIELD(float, time);                           // s
    void OnEnabled() override { Start(Guard()); }
    Routine Guard() {
        for (;;) {
            co_await Seconds(pause);
            ThisPet().PlusShieldRate += PlusShieldRate;
            Burst(Particles::DefenceUp, Hero().ThisObject().Position());
            co_await Seconds(time);
            ThisPet().PlusShieldRate -= PlusShieldRate;
        }
    }
};
COMPONENT(PetGuard);

// While a synergy is complete, he strikes harder: by a share of the damage that he had when it began.
class PetSynergy : public PetHabit {
    FIELD(SynergyType, synergy);
    FIELD(float, damage);
    void OnEnabled() override { Start(Watch()); }
    Routine Watch() {
        Ref<Player> hero;                         // who is stronger now
        int bonus = 0;
        for (;; co_await NextFrame) {
            const Ref<Player> suits = services.Buffs->Has(synergy) ? services.Game->CurPlayer() : nullptr;
            if (suits == hero || (suits && services.Buffs->ContractOn)) continue;  // while that lasts, his blows are worth nothing
            ThisPet().AttackPlus -= bonus;
            hero = suits;
            bonus = hero ? MyMath::CeilToInt(damage * static_cast<float>(hero->GetDamage())) : 0;
            ThisPet().AttackPlus += bonus;
        }
    }
};
COMPONENT(PetSynergy);

// ---- What helps to see ----

class PetGlow : public PetHabit {
    FIELD(float, lightScale);
    void OnEnabled() override { Shine(lightScale); }
    void OnDisabled() override { Shine(1); }
    void Shine(float scale) const {
        ThisPet().lightScale = scale;
        Hero().Shine();
    }
};
COMPONENT(PetGlow);

// Lights in the room that it changes as long as it is there
class PetLights : public PetHabit {
    virtual void Light(bool isOn) = 0;
    void OnEnabled() override { Light(true); }
    void OnDisabled() override { Light(false); }
    void MapChangeInit() override { Light(false); }
    void MapChange() override { Light(true); }
};

class PetDoors : public PetLights {
    FIELD(TileTrigger, kind);
    void Light(bool isOn) override {
        if (services.Buffs->Has(AlterType::BlueEye)) return;  // he sees them all
        for (auto& door : Room().DoorList)
            if (door && services.Grid->TileAt(door->ThisObject())->TileTrigger == kind) door->SetBlueEye(isOn);
    }
};
COMPONENT(PetDoors);

class PetTorches : public PetLights {
    FIELD(float, scale);
    void Light(bool isOn) override {
        for (auto& torch : Room().TorchList)
            if (torch && torch->lightTransform) torch->lightTransform->LocalScale(torch->lightTransformLocalScale * (isOn ? scale : 1));
    }
};
COMPONENT(PetTorches);

// Torches grow when it comes near.
class PetKindling : public PetHabit {
    FIELD(float, scale);
    FIELD(float, distance);
    void OnEnabled() override { Start(Kindle()); }
    void OnDisabled() override {
        for (auto& torch : Room().TorchList)
            if (torch && torch->lightTransform) Tweens::Kill(*torch->lightTransform);  // it may be growing
        Grow(0);
    }
    Routine Kindle() {
        for (;; co_await Seconds(rest)) Grow(distance);
    }
    void Grow(float reach) const {
        for (auto& torch : Room().TorchList) {
            const Ref<Object> light = torch ? torch->lightTransform : nullptr;
            if (!light || Tweens::IsTweening(light)) continue;
            const bool isNear = Distance(torch->ThisObject().Position(), ThisObject().Position()) < reach;
            const Vec2 size = torch->lightTransformLocalScale * (isNear ? scale : 1);
            if (light->LocalScale() != size) Tween::Scale(*light, size, 0.5f);
        }
    }
};
COMPONENT(PetKindling);

// ---- All else ----

class PetMagnet : public PetHabit {
    FIELD(float, distance);
    void OnEnabled() override { Start(Pull()); }
    Routine Pull() {
        for (;; co_await Seconds(rest)) ThisPet().AttractNearbyItems(distance);
    }
};
COMPONENT(PetMagnet);

// Some time after it has seen monsters it rings, and whoever is there then is stunned.
class PetRing : public PetHabit {
    FIELD(float, stunTime);
    FIELD(float, delay);                          // s
    void OnEnabled() override { Start(Ring()); }
    Routine Ring() {
        for (;;) {
            while (Room().enemyList.empty() || services.Grid->IsAtHome()) co_await Seconds(rest);
            co_await Seconds(delay);
            for (auto& foe : std::vector(Room().enemyList))
                if (foe && foe->ExistHP() && foe->IsFrozenable()) services.Buffs->Stun(*foe, stunTime);
            Beside<Animator>()->SetBool("isRing", true);
            co_await Seconds(0.32f);
            Beside<Animator>()->SetBool("isRing", false);
        }
    }
};
COMPONENT(PetRing);

class PetRun : public PetHabit {
    void OnEnabled() override { Start(Look()); }
    Routine Look() {
        for (Vec2 place = ThisObject().Position();;) {
            co_await Seconds(0.3f);
            const bool isRunning = Distance(ThisObject().Position(), place) > 0.1f;
            Beside<Animator>()->SetBool("isRun", isRunning);
            if (isRunning) place = ThisObject().Position();
        }
    }
};
COMPONENT(PetRun);
