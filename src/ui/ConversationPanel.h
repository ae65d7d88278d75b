#pragma once

#include "composition/Managers.h"
#include "ui/Panel.h"

// Somebody talks to the player: he rises from below and says one line after another. A touch leads to the next one.
//
//     co_await services.Ui->Get<ConversationPanel>().Open("Portrait_Monster_Prince", "Prince", {"Boss_Prince_Greeting1"});
class ConversationPanel : public Panel {
public:
    RoutineHandle Open(const Sprite& who, const std::string& name, std::vector<std::string> lines);  // texts by their ids

    FIELD(Ref<Image>, npcIllustImage);
    FIELD(Ref<CanvasGroup>, npcChatObject);
    FIELD(Ref<Text>, npcNameText);
    FIELD(Ref<Text>, npcChatText);

private:
    Routine Talk(std::vector<std::string> lines);
    Routine Say(std::string line);
};
