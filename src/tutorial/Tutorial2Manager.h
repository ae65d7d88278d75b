#pragma once

#include "tutorial/Lesson.h"

// The corridor: a new player's hero wakes, takes his first steps, kills his first monster and opens his first door. The camp is
// loaded meanwhile, and held back until he leaves.
class Tutorial2Manager : public Singleton<Tutorial2Manager, Lesson> {
public:
    Tutorial2Manager() { step = 1; }
    void OnFirstFrame() override;
    void OnDestroyed() override;

    void LoadScene() { isLeaving = true; }                  // to the camp: through the door, or at any moment by "Skip"
    bool IsDialogueInputLocked() const;                     // who sleeps or listens doesn't walk
    bool IsDoorUnlockAllowed() const { return isDoorFree; }

    // His answer, when he has a game in the cloud (Tutorial2Manager_Cloud.cpp)
    void TutorialCloudLoad();
    void TutorialCloudLoadCancle();
    OPERATIONS(TutorialCloudLoad, TutorialCloudLoadCancle);

private:
    // ---- The script, in its order ----
    Routine TutorialStart();
    Routine LearnToStep();
    Routine LearnToFight();
    Routine LookIntoBag();
    WaitFor Stepped(int lesson);                            // he took the step that this one asks for

    // ---- How he wakes (Tutorial2Manager_Waking.cpp) ----
    void ComeClose();
    Routine WakeUp();
    float usualView = 0;
    Ref<Object> dream;

    // ---- The cloud ----
    Routine LookIntoCloud();
    bool IsAsked() const;                                   // or his game is on its way
    void Report(const char* action) const;                  // to the funnel

    bool isLeaving = false, isDoorFree = false;
};
