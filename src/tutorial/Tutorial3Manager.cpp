#include "tutorial/Tutorial3Manager.h"

#include "data/StringManager.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "meta/Infomation.h"
#include "platform/Analytics.h"
#include "tutorial/TutorialDieManager.h"

COMPONENT(Tutorial3Manager);

void Tutorial3Manager::OnFirstFrame() {
    if (services.Progression->tutorial < 3) return void(Start(TutorialStart()));
    if (services.TutorialDie && services.Progression->tutorialDie == 1) services.TutorialDie->Tutorial();
    ThisObject().Destroy();
}

Routine Tutorial3Manager::TutorialStart() {
    Analytics& analytics = *services.Analytics;
    Reached();
    co_await RealSeconds(1);
    analytics.TutorialStepStarted(StepName(), 1, "Text1");
    co_await Say(Speaker::Hero, "Tutorial3_Text1");
    co_await Press();
    analytics.TutorialStepCompleted(StepName(), 1, "");
    analytics.TutorialStepStarted(StepName(), 6, "Text6");
    TriggerDoorGuide();
    co_await SayText(Speaker::Narrator, &BuildDoorText);
    tutorialTextIndex(7);
    co_await WhileHeWalks();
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
