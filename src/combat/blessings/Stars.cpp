#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

// A cloud over his head sends a star to everybody near, all the time.
class Blessing_Stardust : public RoomBlessing {
    static constexpr float pause = 0.5f, flight = 0.5f;  // s
    static constexpr int reach = 3;                      // cells
    static constexpr Vec2 above{0, 1.2f};
    Ref<Object> cloud;
    void OnEnabled() override {
        cloud = services.ObjectPools->CreateAttachEffect(PlayerAttachEffect::StardustCloud, &*Hero().standing, above);
        Start(Glitter());
    }
    void OnDisabled() override { services.ObjectPools->ReleaseAttachEffect(cloud); }
    Routine Glitter() {
        for (;;) {
            co_await inFight;
            co_await Seconds(pause);
            ForEachFoe(Around(Hero().ThisNode, reach), [this](Enemy& foe, const NodeRef&) { Start(Send(foe)); });
        }
    }
    Routine Send(Lease<Enemy> foe) {
        const int damage = held->Share(Data().stardustDamageRate);
        co_await Fly(Particles::Star, Hero().ThisNode->position + above, *foe, flight);
        if (foe) HurtByEffect(*foe, damage);
    }
};
COMPONENT(Blessing_Stardust);

// Now and then a star falls, for him to take.
class Blessing_StarPowder : public Blessing {
    void OnEnabled() override { Start(Fall()); }
    Routine Fall() {
        for (;;) {
            co_await inFight;
            co_await Seconds(Data().starPowderTime);
            if (const NodeRef cell = services.Grid->GetRandomSpawnNode()) co_await services.Grid->curMap->Start(Drop(cell));
        }
    }
    static Routine Drop(NodeRef cell) {
        Show(Particles::StarAlert, cell);
        co_await InPlayAfter(Data().starPowderAlertTime);
        services.ObjectPools->SpawnItem(cell->position, &services.Grid->curMap->RuntimeObjectRoot(), ItemType::DropStar, 1);
    }
};
COMPONENT(Blessing_StarPowder);
