#include "characters/Player.h"
#include "combat/Blessing.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "world/ObjectPoolManager.h"

// Who stands in the wrong place is hurt again and again. Each monster sees to that itself (Enemy_Status.cpp) and asks as
// it appears; those who are there already are told.
struct LastingHarm : Blessing {
    void OnEnabled() override {
        const Ref<Map> room = services.Grid->curMap;
        if (!room) return;
        for (auto* list : {&room->enemyList, &room->ghostList})
            for (auto& foe : *list) foe->EnsureStatusTicks();
    }
};
struct Synergy_Icelord : LastingHarm {
    Ref<Object> cold;  // that all can see around the hero
    void OnEnabled() override {
        LastingHarm::OnEnabled();
        cold = services.ObjectPools->CreateAttachEffect(PlayerAttachEffect::IceLordSynergy, &*Hero().standing, {});
    }
    void OnDisabled() override { services.ObjectPools->ReleaseAttachEffect(cold); }
};
struct Synergy_SewerDemonKing : LastingHarm {};
COMPONENT(Synergy_Icelord);
COMPONENT(Synergy_SewerDemonKing);
