#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/SummonEnemy.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "heroes/SecondShadow.h"
#include "world/Rented.h"

// Shadows of the hero that strike with him.

// One stays in the room. Now and then it comes to where he has stopped.
template <class Life>
class KeptShadow : public Life {
protected:
    using Life::Data, Life::Hero, Life::inFight;
    void OnEnabled() override { this->Start(Follow()); }
    void OnDisabled() override { Dismiss(); }
    static void Dismiss() { if (const auto shadow = std::exchange(services.Buffs->SecondShadow, nullptr)) services.ObjectPools->PushToPool(&shadow->ThisObject()); }
    Routine Follow() {
        co_await inFight;
        for (;;) {
            co_await Seconds(Data().secondShadowTime);
            Dismiss();
            co_await While([] { return Tweens::IsTweening(Hero().ThisObject()); });
            Dismiss();  // the other blessing's, which came meanwhile
            services.Buffs->SecondShadow = PartOf<SecondShadow>(services.ObjectPools->PopFromPoolSecondShadow(Hero().ThisNode->position));
        }
    }
};
class Blessing_SecondShadow : public KeptShadow<RoomBlessing> {};
COMPONENT(Blessing_SecondShadow);
class Synergy_ShadowNinja : public KeptShadow<Blessing> {
    void OnEnabled() override {
        KeptShadow::OnEnabled();
        Start(Throw());
    }
    Routine Throw() {
        for (;;) {
            co_await inFight;
            co_await Seconds(1);
            if (const auto shadow = services.Buffs->SecondShadow) shadow->ShadowNinjaAttack();
        }
    }
};
COMPONENT(Synergy_ShadowNinja);

static Routine Appear() {
    co_await Blessing::inFight;
    std::vector<NodeRef> foes;
    ForEachFoe([](const Node&) { return true; }, [&](Enemy&, const NodeRef& place) { foes.push_back(place); }, AllFoes | AskNobody | Flashing | Immortal);
    if (foes.empty()) co_return;
    const NodeRef foe = Random::Of(foes), place = FreeCellBeside(foe, 1, Pick::ByChance, &Tile::IsFloorTileEnemy);
    if (!place) co_return;
    const Rented shadow(services.ObjectPools->PopFromPoolSecondShadow(place->position));
    if (!shadow) co_return;
    shadow->Find<SecondShadow>()->ShadowAttack(foe);
    co_await Seconds(1);
}
void SendDouble() { services.Grid->curMap->Start(Appear()); }
