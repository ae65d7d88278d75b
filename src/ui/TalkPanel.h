#pragma once

#include "data/NPCTypes.h"
#include "framework/Managers.h"
#include "ui/Panel.h"

// Somebody speaks to the player: who, his name, a line, and up to three answers, of which the first, the likeliest, is golden.
// Where there are several, the last one is farewell, and the cross says it. What one of the people offers beside his answers is a part of the layout that bears his name:
//
//     <button name="Priest" ...>
class TalkPanel : public Popup {
public:
    struct Line {
        Sprite speaker;
        std::string name, text;                // as they are shown
        std::vector<std::string> answers = {}; // texts by their ids
    };
    // One of the people talks: he is `selectedNPC` until it ends. `answered` gets the answer's place, or `farewell`.
    static constexpr int farewell = -1;
    void Talk(NPCType npc, const Line& line, std::function<void(int)> answered);
    void Resume();                             // a service had taken its place
    bool FinishLine();                         // shows all of what is still being typed; false: nothing is
    void End();                                // nothing happens while nobody talks
    const std::string& Said() const { return last.text; }
    void Back() override;
    void Answer(int place);
    void OpenNPCLevelUp();                     // what his next level needs. Nobody rises yet, so no button leads there
    void CloseNPCLevelUp();
    OPERATIONS(Answer, OpenNPCLevelUp, CloseNPCLevelUp);

    // Others say line after line, each until a touch, or until there was time to read it:
    //     co_await services.Ui->Get<TalkPanel>().Say("Portrait_Monster_Prince", "Prince", {"Boss_Prince_Greeting1"});
    RoutineHandle Say(const Sprite& speaker, const std::string& name, std::vector<std::string> lines);  // texts by their ids

    FIELD(Ref<Image>, above);
    FIELD(Ref<Text>, title);
    FIELD(Ref<Text>, line);
    FIELD(std::vector<Ref<Object>>, answers);
    FIELD(Ref<Object>, leave);
    FIELD(Ref<Object>, levelUp);
    FIELD(Ref<Object>, more);                  // holds what each one offers beside his answers
    FIELD(Ref<Object>, readOn);                // in their place: the next touch leads on

private:
    void Show(const Line& said);
    Routine SayAll(std::vector<std::string> lines);
    Routine SayOne(std::string text);
    std::function<void(int)> onAnswer;
    Line last;
    RoutineHandle typing;
};
