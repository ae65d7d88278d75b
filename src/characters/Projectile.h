#pragma once

#include "characters/PlayerAttack.h"
#include "characters/Strike.h"
#include "framework/TickBinding.h"

class FireballBehaviour;
class HeroAttack;
class Player;

// A straight shot of a hero or of a blessing. Its shooter rents it, sets it up, and gives it a direction last. What a
// hero's shots do beyond that stands in his attack, in the hooks that HeroAttack has for them.
class Projectile : public PlayerCombatRuntimeBehaviour, public IFixedTickable, private BlowHooks {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void FixedTick(float fixedDeltaTime) override;

    void PrepareForPoolRental(Projectiles kind);
    void SetDirection(::Direction dir);
    bool IsProjectileNoSpread() const;         // its hits set off no slugs and hand axes
    bool IndexInMask(int layer) const { return attackCheckLayer.Has(layer); }

    FIELD(std::vector<Ref<Object>>, directionObject, {});  // by Direction; a single one is turned
    FIELD(Particles, attackParticle, Particles::Total);

    ::Direction direction = ::Direction::Up;
    NodeRef firstNode;                         // nobody there is hit
    Ref<Player> player;
    int damage = 1, attackProjectilesSpeed = 10;  // cells per second
    float accuracy = 100, distance = std::numeric_limits<float>::infinity();
    LayerMask attackCheckLayer;
    bool isPlayerAttack = true, isPierce = false;
    Projectiles projectilesType = Projectiles::Projectile_Arrow;

protected:
    enum class Contact { FliesOn, Ends, Hits };  // a hit ends it, too, unless it pierces
    virtual bool Pierces(Contact contact, const Ref<Enemy>& monster, const NodeRef& cell);  // what it has met there

private:
    Contact MeetMonster(Enemy& enemy);
    Contact MeetCore(const Foe& king);
    Contact MeetThing(Object& thing, const NodeRef& node);
    void MeetCover(const NodeRef& cell);
    bool Misses(Vec2 place);
    bool Hurts(Enemy& enemy, std::optional<Vec2> place);
    void Split(const NodeRef& node);
    void ShowHit(Vec2 place);
    void OnKill(Character&, const Blow&) override;
    void ReturnToPool();
    HeroAttack& Shooter() const;

    Handle tick;
    Ref<FireballBehaviour> fireball;
};
