#pragma once

#include "engine/Saved.h"
#include "framework/Managers.h"

enum class MonsterType : int;

// What is known of each monster: who has slain 10 of a kind sees their health, from 50 on they leave half as much again, and
// from 100 on each of his blows takes one more.
class MonsterBookManager : public Singleton<MonsterBookManager> {
public:
    static SavedTable<MonsterType, int> monsterExperience;  // slain of each kind

    static constexpr int needCount[] = {10, 50, 100}, highestLevel = 3;
    static int LevelOf(MonsterType kind);      // 0 unknown, 3 known by heart
    void Slay(MonsterType kind);               // one more, and perhaps the next level

    // A page for each stage, then those of the abyss and of the arcade. The prince or the princess is missing, whoever of them is
    // the dungeon's master.
    static std::vector<std::vector<MonsterType>> Pages();

    // ---- Rewards for medals of the highest metal, in the camp ----
    bool IsRewardDue(int reward) const;
    void GetMaxAchieveReward(int reward);
    static int MaxAchieveReward(int reward) { return taken[reward]; }

    void OpenMonsterBook();
    void OpenAchieveBook();
    OPERATIONS(OpenMonsterBook, OpenAchieveBook);
    void OnFirstFrame() override;

private:
    static inline Saved<int> taken[]{Saved<int>("MaxAchieveReward_0"), Saved<int>("MaxAchieveReward_1"), Saved<int>("MaxAchieveReward_2")};
};
