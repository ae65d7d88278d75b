#pragma once

#include "engine/Records.h"
#include "framework/Managers.h"

enum class AlterType : int;

struct RelicData {
    FIELD(int, goldGachaPrice);                // of a new relic
    FIELD(std::vector<int>, banPlusNeedGold);  // of each further place for a ban
};

// What the player does with his relics: he looks for another one, and bans some, so that the altars offer the rest more often.
class AlterBook : public Singleton<AlterBook> {
public:
    static int BanPlaces();                    // for so many bans
    static int BanPlaceLimit();                // if he bought all of them
    static int BanPlacePrice();                // of the next one; 0 when there is none
    static bool CanBan(AlterType relic);       // or allow it again; changing bans takes a place in the camp
    void BanAlter(AlterType relic);
    void PlusBanCount();                       // buys a place
    bool UpgradeBans();                        // two more, once the dungeon's master has fallen; true at the first time

    static int NewRelicPrice();
    void GetNewAlterGold();                    // one that he hasn't
    void RewardGetNewAlterAD();                // for nothing

    void OpenAlterBook();
    OPERATIONS(OpenAlterBook);
};
