#include "../Camp.h"
#include "ui/ConversationPanel.h"
#include "ui/UIManager.h"

// A touch skips one line, and who doesn't touch has time to read them.
TEST(Conversation, GoesOnByATouchOrByItself) {
    Camp camp;
    ConversationPanel& talk = services.Ui->Get<ConversationPanel>();
    for (bool isTouched : {true, false}) {
        std::set<std::string> lines;
        talk.Open("Portrait_Monster_Prince", "Prince", {"Boss_Prince_Greeting1", "Boss_Prince_Greeting2"});
        const double start = Clock::time;
        camp.play.Wait(0.8);
        for (int i = 0; i < 2 && isTouched; ++i) {
            lines.insert(talk.npcChatText->Get());
            camp.play.Touch(270, 700).Wait(0.25);
        }
        EXPECT_TRUE(services.Ui->Holds(Act::Steps));
        camp.play.Until([&] { return !talk.ThisObject().IsActive(); }, 20);
        EXPECT_EQ(lines.size(), isTouched ? 2 : 0);
        EXPECT_EQ(Clock::time - start > 5, !isTouched) << Clock::time - start;
    }
    EXPECT_FALSE(services.Ui->Holds(Act::Steps));
}
