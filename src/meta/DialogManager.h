#pragma once

#include "composition/Managers.h"
#include "data/NPCTypes.h"
#include "engine/Saved.h"

// What the people of the camp and the dungeon say, and what they offer.
// STAND-IN: each says one line, at the first meeting, too.
class DialogManager : public Singleton<DialogManager> {
public:
    void Play(NPCType npc);                                              // he talks, and shows what he has to offer
    static inline SavedTable<NPCType, int> dialogIndex{"*DialogIndex"};  // of the conversations on first acquaintance; -1: they are over

private:
    void AnswerFunc(NPCType npc);                                        // opens his service
};
