#pragma once

#include "data/OfferTypes.h"
#include "dungeon/PerRoom.h"
#include "framework/Managers.h"

class Player;

struct MysticCard {
    MysticCardType kind;
    AlterType blessing = noBlessing;           // of a blessing's card
    bool IsBlessing() const { return kind == MysticCardType::FixedAlter || kind == MysticCardType::RandomAlter; }
};

// In each room with the mystic, the hero is dealt three cards and takes one of them. The more blessings he holds, the more
// often they are about health.
class MysticManager : public Singleton<MysticManager> {
public:
    static constexpr int cards = 3;
    const std::vector<MysticCard>& CardType(); // in the hero's room
    bool IsTaken(const Ref<Map>& room) { return deals[room].isTaken; }
    void CardGet(int card);
    void GiveAgain(Player& hero) const;        // what he took at home: he has begun from his own values, after another level or hero
    int ShieldGiven() const;                   // by the same card, each time that he sets out
    static std::optional<struct Gain> GainOf(MysticCardType card);  // none: it is no health
    void OpenMystic();
    OPERATIONS(OpenMystic);

    void KeepRun() { atFire = deals; }
    void RestoreRun() { deals = atFire; }

    // ---- The abyss's monsters can be weaker for a floor ----
    float EnemyHPRate = 1;
    int EnemyAttackDamage = 0;
    bool enemyDebuff = false;                  // on the next floor
    void EnemyDebuff();                        // it has begun
    void MapChangeInit();                      // another one has

private:
    struct Deal {
        std::vector<MysticCard> cards;
        bool isTaken = false;
    };
    PerRoom<Deal> deals, atFire;
    MysticCardType takenAtHome = MysticCardType::Total;
};
