#include "enemies/Summoner.h"

// Shoots like others, and doesn't hunt alone.
class Enemy_EldRich : public Summoner<Enemy_LongDistance> {
public:
    bool StrikesFromAfar() const override { return false; }
};
COMPONENT(Enemy_EldRich);
