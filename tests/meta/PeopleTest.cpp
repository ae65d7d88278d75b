#include <cstdlib>
#include <random>

#include "../Camp.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/NPCTypes.h"
#include "meta/AlterManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "ui/UIManager.h"

// Whoever he talks to, in whatever room, and whatever he touches there: nothing fails, and he can go on. CHOICES=10000 for more.
TEST(People, StandRandomVisits) {
    for (AlterType kind : Kinds<AlterType>())
        if (Int(kind) % 2) AlterManager::owned.Set(kind, true);
    Camp camp;
    std::mt19937 random(1);
    auto upTo = [&](std::size_t count) { return static_cast<std::size_t>(random()) % count; };
    const char* rooms[] = {"Alter_Mystic", "Alter_Knight", "Alter_Balance", "AbyssAlter_Choir", "AbyssAlter_Library"};
    const char* wanted = std::getenv("CHOICES");
    const int choices = wanted ? std::atoi(wanted) : 400;
    std::map<std::string, int> touched;
    for (int made = 0; made < choices && !testing::Test::HasFailure();) {
        if (upTo(5) == 0) Script::Do(std::string("enter ") + rooms[upTo(std::size(rooms))]);
        camp.play.Until(&Camp::IsPlaying, 60);
        camp.Hero().IsImmotal = true;
        services.Progression->Gold(static_cast<int>(upTo(1500)));
        if (upTo(3) == 0) services.Buffs->AlterOn(services.Alter->Draw());
        const NPCType who = Kinds<NPCType>()[upTo(Kinds<NPCType>().size())];
        SCOPED_TRACE(Name(who));
        services.Dialogs->Play(who);
        camp.play.Wait(0.5);
        for (std::size_t touches = upTo(15); touches-- > 0; ++made) {
            const nlohmann::json state = camp.play.State();
            if (state["panels"].empty() || state["buttons"].empty()) break;
            const std::string button = state["buttons"][upTo(state["buttons"].size())]["name"];
            if (button == "Leave" && upTo(4)) continue;
            ++touched[button];
            camp.play.Press(button).Wait(0.1 * static_cast<double>(upTo(12)));
        }
        for (int i = 0; i < 20 && services.Ui->HasOpenPopup(); ++i) camp.play.Shows("Like") ? camp.play.Press("Like").Wait(1) : camp.play.Key("Escape").Wait(1);
        camp.play.Until(&Camp::IsPlaying, 60);
        camp.play.Wait(0.5);
        EXPECT_TRUE(camp.play.State()["panels"].empty() && !services.Ui->Holds(Act::Steps)) << camp.play.State()["panels"];
    }
    if (wanted) for (auto& [button, count] : touched) std::printf("%s %d, ", button.c_str(), count);
    if (wanted) std::printf("%d objects\n", Objects::Count());
}
