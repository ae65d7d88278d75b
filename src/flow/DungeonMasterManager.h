#pragma once

#include "data/ItemGroups.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

// What follows from a level of the dungeon. The last one leaves the pattern.
struct DungeonRules {
    explicit DungeonRules(int level);
    float EnemyHPRate, EnemyShieldRate;              // a factor; percent, added
    int EnemyAttackDamage;                           // added
    float GoldRate, SpecialRoomRate;                 // a factor; percent, added to the chance of a special door
    int StoneMax;                                    // levels that stones may reach beyond their usual ones
};

// The dungeon's level: the higher it is, the harder are the monsters and the richer the loot, down to the palace. At the
// dungeon master the player raises it, with the essences of monsters and with gold. The abyss has a level of its own.
class DungeonMasterManager : public Singleton<DungeonMasterManager> {
public:
    void OnCreated() override;
    void OnFirstFrame() override;

    static constexpr int dungeonMaxLevel = 50;
    int DungeonLevel() const;
    void DungeonLevel(int value) { ofRun = value; }  // for an arcade's run alone
    void DundeonLevelUIInit();                       // signs and titles follow it

    float EnemyHPRate() const { return Rules().EnemyHPRate; }
    float EnemyShieldRate() const { return Rules().EnemyShieldRate; }
    int EnemyAttackDamage() const { return Rules().EnemyAttackDamage; }
    float GoldRate() const { return Rules().GoldRate; }
    int StoneMax() const { return Rules().StoneMax; }
    float SpecialRoomRate() const { return Rules().SpecialRoomRate; }

    // ---- The next one: three kinds of essence, then gold ----
    struct Need { NeedEssence essence; int count, offered; };
    std::vector<Need> Needs() const;
    bool IsOffered() const;                          // all of it
    void UseEssence(int i);                          // offers as many as are there and still missing
    int NeedGold() const;
    int HighestLevel() const;                        // ever reached
    void DungeonLevelUp();
    void DungeonLevelChange(int level);              // one that he has reached before; what was offered comes back

    // ---- From the camp straight into the dwarf's passage, once in a run (DungeonMasterManager_ShortCut.cpp) ----
    static constexpr int shortCutPrice = 300;
    void UseShortCutGold();
    void UseShortCutADReward();  // free
    bool UsedShortCut() const { return usedShortCut; }

private:
    DungeonRules Rules() const { return DungeonRules(DungeonLevel()); }
    void Keep(int level);
    void Follow();                                   // all that depends on it
    void DrawNeeds();
    void RaiseRecord();
    void BeginShortCut(int price);

    static inline Saved<int> chosen{"DungeonLevel", 1};
    static inline Saved<std::string> needEssences{"NeedEssences"};  // drawn from the tenth level on
    static inline SavedTable<NeedEssence, int> usedEssence{"UseEssence_"};
    Unsaved<int> ofRun;                              // 0: the chosen one
    Unsaved<bool> usedShortCut;
};
