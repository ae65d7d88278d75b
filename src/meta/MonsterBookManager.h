#pragma once

#include "composition/Managers.h"
#include "data/MonsterTypes.h"
#include "engine/Saved.h"
#include "engine/Table.h"

// What is known of each monster.
// STAND-IN: has no more than others call so far.
class MonsterBookManager : public Singleton<MonsterBookManager> {
public:
    static inline SavedTable<MonsterType, int> monsterExperience{"*_Experience"};  // slain of each kind
    Table<MonsterType, int> monsterExperienceLevel;  // 0 unknown, 3 known by heart
    void MonsterBookLevelInit(MonsterType) {}        // a page may have reached its next level
    void MonsterBookInit() {}                        // shows it anew
};
