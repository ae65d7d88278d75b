#include "characters/Player.h"
#include "combat/Blessing.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "world/Pet.h"

// In each fight from the next room on, the hero's light grows, or shrinks. The purple eye sees without.
class LightingBlessing : public FloorBlessing {
protected:
    Routine Glow(float from, float to, float seconds) {
        const MapType room = services.Grid->curMap->mapType;
        if (held->Has(SynergyType::PurpleEye) || (room != MapType::MapStage && room != MapType::MapBoss)) co_return;
        Shine(from);
        co_await inFight;
        for (float passed = 0; passed < seconds; passed += Clock::delta) {
            Shine(from + (to - from) * passed / seconds);
            co_await NextFrame;
        }
        Shine(to);
    }
    void OnDisabled() override {
        Hero().lightScale = 1;
        Hero().Shine();
    }

private:
    void Shine(float scale) const {
        Player& hero = Hero();
        hero.lightScale = scale;
        if (!hero.lightTransform || held->Has(SynergyType::PurpleEye)) return;
        const auto pet = services.Game->CurPet();
        Tweens::Kill(*hero.lightTransform);
        hero.lightTransform->LocalScale(scale * held->LightScale * (pet ? pet->lightScale : 1));
    }
};

class Blessing_SpiritTorch : public LightingBlessing {
    void EnteredFloor() override { Start(Glow(0.3f, 4, Data().spiritTorchTime)); }
};
COMPONENT(Blessing_SpiritTorch);

class Blessing_AbyssTorch : public LightingBlessing {
    void EnteredFloor() override { if (!held->Has(AlterType::SpiritTorch)) Start(Glow(4, 0.5f, Data().abyssTorchTime)); }
};
COMPONENT(Blessing_AbyssTorch);
