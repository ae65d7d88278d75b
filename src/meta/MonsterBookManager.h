#pragma once

#include "composition/Managers.h"

// What is known of each monster.
// STAND-IN: has no more than others call so far.
class MonsterBookManager : public Singleton<MonsterBookManager> {
public:
};
