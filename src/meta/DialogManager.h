#pragma once

#include "data/NPCTypes.h"
#include "engine/Saved.h"
#include "framework/Managers.h"
#include "ui/DialogData.h"

struct RunSummary;

// What the people of the camp and the dungeon say, and where it leads. They introduce themselves once, line by line; from then
// on each has a word of greeting, and shows at once what he offers. What they say stands in DialogData.xml.
//
// A greeting has several texts, by turns: NPC_Knight_Greeting, NPC_Knight_Greeting2 ... and, for who has something to say about
// what has just happened, NPC_Knight_Greeting_Won (see News). A new one is a line of the text table.
class DialogManager : public Singleton<DialogManager> {
public:
    void Play(NPCType npc) { Begin(npc, dialogIndex[npc]); }
    void Greet(NPCType npc) { Begin(npc, -1); }  // as if they knew each other
    void OpenNPCEscape(NPCType npc);           // thanks and goodbye, no more
    static std::string Greeting(const std::string& first);  // which of its texts it is this time
    static void Hear(const RunSummary& run);   // it is over, and people talk of it until the game is closed
    static inline SavedTable<NPCType, int> dialogIndex{"*DialogIndex"};  // which first meeting comes next; -1: they know each other

private:
    void Begin(NPCType npc, int meeting);
    void SayNext();
    void Answer(int place);
    void AnswerFunc(NPCType npc);              // opens his service

    NPCType type = NPCType::Total;             // who talks
    const DialogData::Dialog* dialog = nullptr;
    bool isFirstMeeting = false;
    std::size_t nextLine = 0;
};
