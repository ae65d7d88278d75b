#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// Blessings and synergies that strike all around the hero, again and again.

class Blessing_Lightning : public Blessing {
    static constexpr int reach = 5;  // cells
    void OnEnabled() override { Start(Thunder()); }
    Routine Thunder() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(Data().lightningLoopTime);
            bool hasStruck = false;
            ForEachFoe(Around(Hero().ThisNode, reach), [&](Enemy& foe, const NodeRef& place) {
                hasStruck = true;
                Show(Particles::Thunder, place);
                foe.BlinkTrap(0);
                Hurt(foe, held->Share(Data().lightningDamageRate));
            });
            if (hasStruck) services.Sound->PlayOneShotSFX(services.Sound->lightningSFX);
        }
    }
};
COMPONENT(Blessing_Lightning);

// Freezes monsters wherever they are, ghosts only close to the hero. Its end thaws everybody.
class Blessing_Ice : public Blessing {
    static constexpr int ghostReach = 3;  // cells
    void OnEnabled() override { Start(Frost()); }
    void OnDisabled() override {
        ForEachFoe([](const Node&) { return true; }, [](Enemy& foe, const NodeRef&) { foe.Thaw(); }, AllFoes | AskNobody | Flashing | Immortal);
    }
    Routine Frost() {
        for (;;) {
            co_await inFight;
            bool hasFrozen = false;
            auto freeze = [&](Enemy& foe, const NodeRef& place) { hasFrozen |= foe.Freeze(Data().iceTime * held->SnowFlowerRate, place); };
            ForEachFoe(Around(Hero().ThisNode, wholeRoom), freeze, Monsters | AskNobody | Flashing);
            ForEachFoe(Around(Hero().ThisNode, ghostReach), freeze, Ghosts | GhostKing | AskNobody);
            if (hasFrozen) services.Sound->PlayOneShotSFX(services.Sound->frozenSFX);
            co_await Seconds(Data().iceLoopTime);
        }
    }
};
COMPONENT(Blessing_Ice);

// Turns every other one to stone.
class Synergy_MedusaFace : public Blessing {
    static constexpr int reach = 3;  // cells
    void OnEnabled() override { Start(Gaze()); }
    Routine Gaze() {
        for (;;) {
            co_await inFight;
            co_await Seconds(Data().medusaFaceTime);
            bool hasStoned = false;
            ForEachFoe(Around(Hero().ThisNode, reach), [&](Enemy& foe, const NodeRef&) {
                if (Chance(50)) hasStoned |= foe.Petrify(Data().medusaStonedTime);
            }, AllFoes | AskNobody);
            if (hasStoned) ShowAtWork(SynergyType::MedusaFace);
        }
    }
};
COMPONENT(Synergy_MedusaFace);
