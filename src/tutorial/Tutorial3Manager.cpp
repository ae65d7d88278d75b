#include "tutorial/Tutorial3Manager.h"

#include <fmt/format.h>

#include "data/Infomation.h"
#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "services/Analytics.h"
#include "tutorial/TutorialDieManager.h"

COMPONENT(Tutorial3Manager);

constexpr float lastWordsTime = 3;  // s, to read them while he walks already

void Tutorial3Manager::OnFirstFrame() {
    if (services.Progression->tutorial < 3) return void(Start(TutorialStart()));
    if (services.TutorialDie && services.Progression->tutorialDie == 1) services.TutorialDie->Tutorial();
    ThisObject().Destroy();
}

Routine Tutorial3Manager::TutorialStart() {
    constexpr const char* reportedAs[] = {"Text1", "Text2", "Text3", "Text4", "Text5_DoorGuide", "Text6"};
    constexpr int toDoor = 5, last = 6;

    Reached();
    co_await RealSeconds(1);
    FadeStatistics(0);
    for (int text = 1; text <= last; ++text) {
        if (text > 1) {
            co_await Press();
            services.Analytics->TutorialStepCompleted(StepName(), text - 1, "");
        }
        services.Analytics->TutorialStepStarted(StepName(), text, reportedAs[text - 1]);
        if (text == last) co_await SayText(Speaker::Narrator, BuildDoorText());
        else co_await SayText(text < 4 ? Speaker::Hero : Speaker::Narrator, services.Strings->GetString(fmt::format("Tutorial3_Text{}", text), MasterName()));
        if (text >= toDoor) TriggerDoorGuide();
        tutorialTextIndex(text + 1);
    }
    const double end = Clock::time + lastWordsTime;
    co_await HeroDid([end] { return Clock::time > end; });
    Silence();
    co_await HeroDid([] { return services.Progression->tutorial > 2; });
}

std::string Tutorial3Manager::BuildDoorText() {
    const std::string key = "Tutorial3_Text6", name = MasterName(), text = services.Strings->GetString(key, name);
    return text.empty() || text == key ? "Open the door and find the " + name + "." : text;
}

// ---- The way out ----

static Ref<Object> WayOut(const Map& room) {
    if (auto gate = room.ThisObject().Child("Trap/Gate")) return gate;
    if (auto gates = room.ThisObject().AllBelow<Gate>(); !gates.empty()) return &gates.front()->ThisObject();
    return room.DoorList.empty() ? nullptr : &room.DoorList.front()->ThisObject();
}

void Tutorial3Manager::TriggerDoorGuide() {
    const auto& room = services.Grid->curMap;
    const Ref<Object> exit = isDoorShown || !room ? nullptr : WayOut(*room);
    if (!exit) return;
    PointAt(*exit);
    isDoorShown = true;
}

// At each gate of the first run
void Tutorial3Manager::ClearDoorPointer() {
    StopRoutines();
    Rest();
    if (services.Progression->tutorial > 2) return;
    services.Progression->tutorial = 3;
    Completed();
    services.Analytics->TutorialStepCompleted(StepName(), 6, "TutorialComplete");
}
