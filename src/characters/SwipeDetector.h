#pragma once

#include "composition/Managers.h"
#include "data/MapTypes.h"
#include "engine/Event.h"

class Player;

struct SwipeDetectorCompositionRuntimeServices {
    MANAGER(GameManager, Game);
    MANAGER(UIManager, Ui);
    MANAGER(Infomation, Progression);
    MANAGER(SoundManager, Sound);
    MANAGER(ObjectPoolManager, ObjectPools);
    MANAGER(BuffDebuffManager, Buffs);
    MANAGER(GridManager, Grid);
    MANAGER(Manager, Input);
    MANAGER(Tutorial2Manager, Tutorial2);
    MANAGER(Tutorial3Manager, Tutorial3);
    MANAGER(Tutorial4Manager, Tutorial4);
    MANAGER(Tutorial5Manager, Tutorial5);
    MANAGER(TutorialDieManager, TutorialDie);
    MANAGER(TutorialClearManager, TutorialClear);
};

// Reads swipes, holds, the four buttons on the screen and the keys for the hero, and raises what was meant.
class SwipeDetector : public Singleton<SwipeDetector> {
public:
    SwipeDetector();
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnTick() override;
    void OnDisabled() override;
    void OnApplicationFocus(bool hasFocus) override;

    static inline Event<> OnSwipeUp, OnSwipeDown, OnSwipeRight, OnSwipeLeft;
    static inline Event<Direction> OnSkillChargeStart;  // a hold became a charge
    static inline Event<> OnSkillChargeEnd, OnSkillActive;
    static void ResetStaticEvents();

    // Gated moves
    void SwipeUp();
    void SwipeDown();
    void SwipeLeft();
    void SwipeRight();
    // Clicks of the buttons on the screen
    void SwipeUpButton();
    void SwipeDownButton();
    void SwipeLeftButton();
    void SwipeRightButton();
    OPERATIONS(SwipeUpButton, SwipeDownButton, SwipeLeftButton, SwipeRightButton);

    void CancelInterruptedInput();
    void CancelControllerInput(Object& controllerRoot);  // that pad is being hidden
    float SkillPressTimer() const { return skillPressTimer; }

    Ref<Player> curPlayer;
    bool isLongDistanceAttack = false;
    SwipeDetectorCompositionRuntimeServices services;

private:
    float skillPressTimer = 0;  // s, of the press that charges
    // The owner of this class adds what it needs below.
};
