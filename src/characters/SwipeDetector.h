#pragma once

#include "data/MapTypes.h"
#include "engine/Event.h"
#include "framework/Managers.h"

class Player;
enum class ChargeSign;

// Reads swipes, holds, the four buttons on the screen and the keys for the hero, and raises what was meant. All of it
// counts when the press ends: a short one is a step, one that lasts charges the skill. A finger means the pad's nearest
// button, or else the way in which it has swiped.
class SwipeDetector : public Singleton<SwipeDetector> {
public:
    SwipeDetector();
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnTick() override;
    void OnDisabled() override { CancelInterruptedInput(); }
    void OnApplicationFocus(bool hasFocus) override;

    static inline Event<> OnSwipeUp, OnSwipeDown, OnSwipeRight, OnSwipeLeft;
    static inline Event<Direction> OnSkillChargeStart;  // a hold became a charge
    static inline Event<> OnSkillChargeEnd, OnSkillActive;
    static void ResetStaticEvents();

    // Gated moves
    void SwipeUp() { Swipe(Direction::Up); }
    void SwipeDown() { Swipe(Direction::Down); }
    void SwipeLeft() { Swipe(Direction::Left); }
    void SwipeRight() { Swipe(Direction::Right); }
    // Clicks of the buttons on the screen, SwipeButton_Up and so on
    void SwipeUpButton() { Click(Direction::Up); }
    void SwipeDownButton() { Click(Direction::Down); }
    void SwipeLeftButton() { Click(Direction::Left); }
    void SwipeRightButton() { Click(Direction::Right); }
    OPERATIONS(SwipeUpButton, SwipeDownButton, SwipeLeftButton, SwipeRightButton);

    void CancelInterruptedInput();                       // drops every press; none of them counts
    void CancelControllerInput(Object& controllerRoot);  // that pad is being hidden
    void EndCharge();                                    // the press goes on
    bool StepsOn();                                      // a tap on this, right above or below the pad, was a step
    float SkillPressTimer() const { return skillPressTimer; }

    FIELD(float, swipeWidthRate, 0.05f);                 // of the game's width, without the bars beside it: a shorter way is no swipe
    Ref<Player> curPlayer;
    bool isLongDistanceAttack = false;                   // the hero shoots for as long as the press lasts

private:
    void ReadPointer();
    Ref<Object> Touched() const;                         // of the interface, or none
    void Press();
    void Follow();
    void EndPress();
    Ref<Object> NearButton(Vec2 screen) const;           // of the pad, also right beside it; none elsewhere
    static Direction ButtonWay(const Ref<Object>& button);  // Common: none of the pad's
    bool IsOnButton() const { return pressedAt == onPadAt; }  // where the press began
    void ReadKeys();
    void NoteEarlyPress();
    bool HasReleasedInputWhileBlocked() const;
    void Swipe(Direction direction);
    void Click(Direction direction);
    void Raise(Direction direction);
    void Resolve(const std::function<void()>& move);     // the press has ended
    Direction SwipedWay(float least = 1) const;          // Common: none, or shorter than so many of the shortest
    Direction Steered(Direction direction) const;        // the other way while the controls are reversed
    void Pulse(double seconds = 0.05) const;

    // What guides and popups allow
    enum class Gate { Move, UpMove, SwipeHold, ButtonHold };
    bool CanProcessTutorialGameplayInput(Gate gate) const;
    bool IsOpen(Gate gate) const;

    // ---- Charging (SwipeDetector_Charge.cpp) ----
    void checkSwipeSkill();
    void CheckClickSkill(Direction direction);
    bool CanCharge() const;
    void Charge(Direction way, Direction facing, bool pulses);
    void Show(ChargeSign sign);
    Routine LongDistanceAttack();
    void StopLongDistanceAttackLoop();

    bool clickDown = false;                              // a press that hasn't counted yet. It means
    Ref<Object> button;                                  // this one of the pad's; none: the way in which it has swiped
    bool hasLeft = false;                                // it charges on a button, and is beside it now
    Direction pressDirection = Direction::Common;        // of the key that is held
    Direction nextDirection = Direction::Common;         // of one that was pressed meanwhile
    Vec2 fingerDown, fingerUp;                           // pixels, of the press: where it is now, and where it began
    double pressedAt = 0, onPadAt = -1;                  // s, of unscaled time: of the press, and of the last one on the pad
    float skillPressTimer = 0;                           // s, of the press that charges
    int skillVibrateCount = 0;                           // steps that the charge has reached
    bool isCharging = false, prevFloorStart = false;
    RoutineHandle longDistanceAttack;
};
