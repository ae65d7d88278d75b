#include "heroes/OrbitSwords.h"

#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "enemies/Enemy.h"
#include "world/SoundManager.h"

COMPONENT(OrbitSwords);

void OrbitSwords::OnCreated() { hero = ThisObject().FindAbove<Player>(); }
void OrbitSwords::OnTick() { ThisObject().LocalScale(hero->IsDrop ? 0 : 1); }  // the floor hides him, but not them

int OrbitSwords::Out() const {
    return IsActiveAndEnabled() ? static_cast<int>(std::ranges::count_if(ThisObject().Children(), [](Object* sword) { return sword->ActiveSelf(); })) : 0;
}

void OrbitSwords::Summon(int count, Damage damage, float seconds, std::function<void()> whenGone) {
    StopRoutines();
    for (int i = 0; Object* sword : ThisObject().Children()) sword->SetActive(i++ < count);
    ThisObject().SetActive(true);
    Start(Circle(std::move(damage), static_cast<int>(seconds * 2), std::move(whenGone)));
}

void OrbitSwords::Melt() { ThisObject().SetActive(false); }

Routine OrbitSwords::Circle(Damage damage, int blows, std::function<void()> whenGone) {
    for (; blows > 0; --blows) {
        if (StrikeAround(damage)) {
            services.FollowCamera->Shake(Int(ShakeType::Attack));
            services.Sound->PlayOneShotSFX(services.Sound->iceSwordAttackSFX);
        }
        co_await Seconds(0.5);
    }
    if (whenGone) whenGone();
    Melt();
}

bool OrbitSwords::StrikeAround(const Damage& damage) {
    BlowHooks none;  // they are not the hero's own blows: nothing that he adds to those follows
    bool hasStruck = false;
    const NodeRef at = hero->ThisNode;
    constexpr int around[][2] = {{0, 1}, {0, -1}, {1, 0}, {1, 1}, {1, -1}, {-1, 0}, {-1, 1}, {-1, -1}};
    for (auto [x, y] : around) {
        const Foe foe = FoeAt(at ? at->GetNode(x, y) : nullptr);
        if (!foe || !hero->thisPlayerAttack->Lands(foe)) continue;
        hasStruck = true;
        Strike(*hero, *foe.enemy, {.damage = damage(), .frenzyOrb = false, .icicle = false, .iceSword = false, .lifeSteal = false, .book = false,
                                   .pet = false, .palmLeafFan = false, .sound = false, .place = foe.cell->position}, none);
    }
    return hasStruck;
}
