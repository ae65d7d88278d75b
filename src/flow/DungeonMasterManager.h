#pragma once

#include "composition/Managers.h"
#include "data/ItemTypes.h"
#include "engine/Saved.h"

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

    // ---- What follows from it ----
    float EnemyHPRate() const { return 1 + 0.3f * static_cast<float>(DungeonLevel() / 5); }
    float EnemyShieldRate() const;                   // percent, added
    int EnemyAttackDamage() const;                   // added
    float GoldRate() const;
    int StoneMax() const;                            // levels that stones may reach beyond their usual ones
    float SpecialRoomRate() const { return static_cast<float>(DungeonLevel() / 5); }  // percent, added to the chance of a special door

    // ---- The next one: three kinds of essence, then gold ----
    struct Need { NeedEssence essence; int count, offered; };
    std::vector<Need> Needs() const;
    bool IsOffered() const;                          // all of it
    void UseEssence(int i);                          // offers as many as are there and still missing
    int NeedGold() const;
    int HighestLevel() const;                        // ever reached
    void DungeonLevelUp();
    void DungeonLevelDown();
    void DungeonLevelChange(int level);
    void DungeonLevelRecovery();                     // back to the highest one

    // ---- From the camp straight into the dwarf's passage, once in a run (DungeonMasterManager_ShortCut.cpp) ----
    static constexpr int shortCutPrice = 300;
    void UseShortCutGold();
    void UseShortCutADReward();  // free
    bool UsedShortCut() const { return usedShortCut; }

private:
    struct Change { bool returnsEssences = false, tellsHero = false; };
    void Become(int level, Change change);
    void DrawNeeds();
    void RaiseRecord();
    void BeginShortCut(bool chargeGold);

    static inline Saved<int> chosen{"DungeonLevel", 1};
    static inline Saved<std::string> needEssences{"NeedEssences"};  // drawn from the tenth level on
    static inline SavedTable<NeedEssence, int> usedEssence{"UseEssence_"};
    Unsaved<int> ofRun;                              // 0: the chosen one
    Unsaved<bool> usedShortCut;
};
