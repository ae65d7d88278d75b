#include "characters/Foes.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "dungeon/GridManager.h"
#include "enemies/Monster.h"
#include "flow/GameManager.h"
#include "world/SoundManager.h"

// Comes out of a dying monster and bursts among the others a second later, or at the first blow that breaks it.
class Enemy_SlimeExplosion : public Enemy_Melee {
public:
    void OnEnabled() override;
    void HPDecrease() override;

private:
    Routine Explosion();
};
COMPONENT(Enemy_SlimeExplosion);

constexpr float fuseTime = 1;  // s

void Enemy_SlimeExplosion::OnEnabled() {
    Enemy_Melee::OnEnabled();
    Start(Explosion());
}

Routine Enemy_SlimeExplosion::Explosion() {
    co_await Until([this] { return IsPlayRunning(); });
    co_await While([] { return services.Grid->curMap->PlayerInSafeArea(); });
    co_await Seconds(fuseTime);
    FinishOff();
}

void Enemy_SlimeExplosion::HPDecrease() {
    if (const int damage = services.Game->CurPlayer()->GetDamage(); !ExistHP() && damage > 0) {
        Show(Particles::Nova, ThisNode, services.Sound->novaSFX);
        ForEachFoe(Around(ThisNode, 1), [&](Enemy& foe, const NodeRef& place) { if (place != ThisNode) HurtByEffect(foe, damage); });
    }
    Enemy_Melee::HPDecrease();
}
