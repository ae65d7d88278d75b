#pragma once

#include "composition/Managers.h"
#include "data/NPCTypes.h"
#include "engine/Saved.h"

// What the people of the camp and the dungeon say.
// STAND-IN: has no more than others call so far.
class DialogManager : public Singleton<DialogManager> {
public:
    void Play(NPCType) {}                                                // he talks, or shows what he has to offer
    static inline SavedTable<NPCType, int> dialogIndex{"*DialogIndex"};  // of the conversations on first acquaintance; -1: they are over
};
