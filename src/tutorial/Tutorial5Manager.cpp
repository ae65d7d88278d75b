#include "tutorial/Tutorial5Manager.h"

#include "dungeon/GridManager.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "tutorial/TutorialDieManager.h"

COMPONENT(Tutorial5Manager);

// Who has never fallen nor skipped learns of the fire, too.
static void TellOfFire() {
    Infomation& profile = *services.Progression;
    if (!services.TutorialDie || profile.tutorialDie != 0 || profile.tutorialSkip != 0) return;
    profile.tutorialDie = 1;
    services.TutorialDie->Tutorial();
}

void Tutorial5Manager::OnFirstFrame() {
    if (services.Progression->tutorial < 5) return;
    TellOfFire();                              // he walked out last time, before it was its turn
    ThisObject().Destroy();
}

void Tutorial5Manager::Tutorial() {
    if (services.Progression->tutorial != 4 || step != 0) return;
    Start(TutorialStart());
    Start(EndWithCamp());
}

Routine Tutorial5Manager::TutorialStart() {
    tutorialTextIndex(1);
    co_await RealSeconds(1);
    co_await Say(Speaker::Hero, "Tutorial5_Text1");
    co_await Moment();
    co_await Say(Speaker::Hero, "Tutorial5_Text2", &OtherMasterName);
    co_await Press();
    co_await Say(Speaker::Hero, "Tutorial5_Text3");
    co_await Moment();
    Heard();
    co_await Seconds(1);

    // From now on the camp has a gift for each day, and shows it by itself. The fire comes first.
    const bool isLeaving = services.Transitions->isTransition;
    if (!isLeaving) TellOfFire();
    ThisObject().Destroy();
}

// Who walks out has heard enough of it. Who goes straight back down hears it the next time.
Routine Tutorial5Manager::EndWithCamp() {
    co_await Until(&HasLeftCamp);
    if (services.Progression->tutorial < 5 && step > 1) Heard();
    ThisObject().Destroy();
}

void Tutorial5Manager::Heard() {
    tutorialTextIndex(4);
    Hush();
    services.Progression->tutorial = 5;
    Completed();
}
