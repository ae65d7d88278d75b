#include "composition/Managers.h"
#include "data/StringManager.h"
#include "data/TextController.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Store.h"
#include "flow/TransitionManager.h"
#include "ui/Alram.h"

namespace {

std::string told[2];  // once each, however often the player comes home
const AtStart reset(AtStart::ResetStatics, [] { told[0] = told[1] = ""; });

// Tells the player in the camp that the saved game was damaged, and when nothing can be saved.
class SaveNotice : public Component {
public:
    void OnTick() override {
        Tell("SaveWasDamaged", Store::DamageReport(), told[0]);
        Tell("NothingIsSaved", Store::Problem(), told[1]);
    }

private:
    static void Tell(const char* text, const std::string& event, std::string& known) {
        if (event == known) return;
        const auto& room = services.Grid->curMap;
        const bool isQuiet = Clock::timeScale == 1 && !services.Transitions->isTransition && !services.Alert->IsOpend();
        if (event.empty()) known.clear();
        if (event.empty() || !isQuiet || services.Texts->isTextControl || !room || room->mapType != MapType::MapLobby) return;
        known = event;
        services.Alert->Open({}, services.Strings->GetString(text), 1);
    }
};
COMPONENT(SaveNotice);

}  // namespace
