#pragma once

#include "characters/Projectile.h"
#include "data/BuffTypes.h"

// Flies through as many monsters as it has rates, each the part of the hero's damage that the next one takes.
class JavelinSpear : public Projectile {
public:
    void Configure(const std::vector<float>& rates, bool isBomb);  // first of all; it flies from the hero, where he looks

private:
    bool Pierces(Contact contact, const Ref<Enemy>& monster, const NodeRef& cell) override;
    void Weaken();

    std::vector<float> damageRate;
    bool bursts = false;                       // in a nova at each monster
    int thrownDamage = 0;                      // the hero's, when it was thrown
    std::size_t hitCount = 0;
};
