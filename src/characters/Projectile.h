#pragma once

#include "characters/PlayerAttack.h"
#include "data/EffectTypes.h"
#include "dungeon/Node.h"
#include "framework/TickBinding.h"

class FireballBehaviour;
class Player;

// A straight shot of a hero or of a blessing. Its shooter rents it, sets it up, and gives it a direction last.
class Projectile : public PlayerCombatRuntimeBehaviour, public IFixedTickable {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void FixedTick(float fixedDeltaTime) override;

    void PrepareForPoolRental(Projectiles kind);
    void SetDirection(::Direction dir);
    bool IsProjectileNoSpread() const;
    bool IndexInMask(int layer) const { return attackCheckLayer >> layer & 1; }

    FIELD(std::vector<Ref<Object>>, directionObject, {});  // by Direction
    FIELD(Particles, attackParticle, Particles::Total);

    ::Direction direction = ::Direction::Up;
    NodeRef firstNode;
    Ref<Player> player;
    Ref<PlayerAttack> playerAttack;
    int damage = 1, attackProjectilesSpeed = 10;  // cells per second
    float accuracy = 100, distance = std::numeric_limits<float>::infinity();
    int attackCheckLayer = 0;
    bool isPlayerAttack = true, isPierce = false;
    Projectiles projectilesType = Projectiles::Projectile_Arrow;

private:
    Handle tick;
    Ref<FireballBehaviour> fireball;
};
