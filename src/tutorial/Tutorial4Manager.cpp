#include "tutorial/Tutorial4Manager.h"

#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Trap_Alter.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "tutorial/Tutorial5Manager.h"
#include "tutorial/TutorialBattleManager.h"
#include "tutorial/TutorialDieManager.h"

COMPONENT(Tutorial4Manager);

void Tutorial4Manager::OnFirstFrame() {
    const Infomation& profile = *services.Progression;
    if (profile.tutorial < 4) return;
    const bool isDeathFirst = services.TutorialDie && profile.tutorialDie == 1;
    if (profile.tutorial == 4 && services.Tutorial5 && !isDeathFirst) services.Tutorial5->Tutorial();
    ThisObject().Destroy();
}

void Tutorial4Manager::Tutorial() {
    if (services.Progression->tutorial == 3 && step == 0) Start(TutorialStart());
}

static bool IsAltarUsed() {
    return std::ranges::all_of(services.Grid->curMap->AlterList, [](auto& altar) { return !altar || altar->IsOff; });  // the other one breaks
}

static bool IsFightAhead(const Ref<Map>& start) {
    const auto& room = services.Grid->curMap;
    return room != start && room->HasFoes();
}

Routine Tutorial4Manager::TutorialStart() {
    const Ref<Map> start = services.Grid->curMap;
    tutorialTextIndex(1);
    co_await RealSeconds(1);
    Point({2, 9}), Point({6, 9});
    co_await SayText(Speaker::Narrator, "Tutorial4_Text2");
    tutorialTextIndex(4);
    co_await HeroCame([this] { return tutorialTextIndex() > 4 || IsAltarUsed(); });
    tutorialTextIndex(5);
    StopPointing();
    co_await Say(Speaker::Hero, "Tutorial4_Text3", &MasterName);
    co_await Press();
    tutorialTextIndex(8);  // the door was shut until now
    co_await SayText(Speaker::Narrator, "Tutorial4_Text4");
    co_await WhileHeWalks();
    co_await HeroDid([this, start] { return tutorialTextIndex() > 8 || IsFightAhead(start); });
    tutorialTextIndex(9);
    services.Progression->tutorial = 4;
    Completed();
    co_await While([] { return services.Transitions->isTransition; });
    co_await Say(Speaker::Narrator, "Tutorial4_Text5", &MasterName, Hurry::Refused);
    co_await Press();
    Hush();
    if (services.TutorialBattle) services.TutorialBattle->Tutorial();  // the floor begins when its pages close
    else services.Transitions->BeginFloor();
    ThisObject().Destroy();
}
