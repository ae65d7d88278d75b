#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Store.h"
#include "flow/TransitionManager.h"
#include "framework/Managers.h"
#include "ui/Alram.h"
#include "ui/CloudPopup.h"
#include "ui/TextController.h"
#include "ui/UIManager.h"

namespace {

std::string knownDamage, knownProblem;  // each is told once, however often the player comes home
const AtStart reset(AtStart::ResetStatics, [] { knownDamage = knownProblem = ""; });

// Tells the player in the camp that the saved game was damaged, and when nothing can be saved, and when it can again.
class SaveNotice : public Component {
public:
    void OnTick() override {
        const std::string damage = Store::DamageReport(), problem = Store::Problem();
        if (!damage.empty() && CanTell(damage, knownDamage))
            services.Alert->Open([] { services.Ui->Get<CloudPopup>().OpenCloudLoadPopup(); }, services.Strings->GetString("SaveWasDamaged"), 2);
        if (CanTell(problem, knownProblem)) services.Alert->Open({}, services.Strings->GetString(problem.empty() ? "SavedAgain" : "NothingIsSaved"), 1);
    }

private:
    static bool CanTell(const std::string& news, std::string& known) {
        if (news == known) return false;
        const bool isQuiet = Clock::timeScale == 1 && !services.Transitions->isTransition && !services.Alert->IsOpend();
        if (!isQuiet || services.Texts->isTextControl || !services.Grid->IsAtHome()) return false;
        known = news;
        return true;
    }
};
COMPONENT(SaveNotice);

}  // namespace
