#include "characters/SwipeDetector.h"

#include <cmath>

#include "characters/HeroAttack.h"
#include "characters/SkillCharge.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "framework/PelkorInput.h"
#include "meta/Infomation.h"
#include "platform/Manager.h"
#include "tutorial/Tutorial2Manager.h"
#include "tutorial/Tutorial3Manager.h"
#include "tutorial/Tutorial4Manager.h"
#include "tutorial/Tutorial5Manager.h"
#include "tutorial/TutorialClearManager.h"
#include "tutorial/TutorialDieManager.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(SwipeDetector);

static const AtStart resetEvents(AtStart::ResetStatics, &SwipeDetector::ResetStaticEvents);

SwipeDetector::SwipeDetector() = default;

void SwipeDetector::ResetStaticEvents() {
    for (Event<>* event : {&OnSwipeUp, &OnSwipeDown, &OnSwipeRight, &OnSwipeLeft, &OnSkillChargeEnd, &OnSkillActive}) event->Clear();
    OnSkillChargeStart.Clear();
}

void SwipeDetector::OnCreated() { Singleton::OnCreated(); }
void SwipeDetector::OnFirstFrame() { curPlayer = services.Game->CurPlayer(); }
void SwipeDetector::OnApplicationFocus(bool hasFocus) { if (!hasFocus || isCharging) CancelInterruptedInput(); }

// ---- Each frame ----

void SwipeDetector::OnTick() {
    const bool isFloorStart = services.Game->FloorStart();
    if (isFloorStart != prevFloorStart) {
        prevFloorStart = isFloorStart;
        CancelInterruptedInput();
    }
    if (!curPlayer) return;
    if (services.Tutorial2 && services.Tutorial2->IsDialogueInputLocked()) return CancelInterruptedInput();
    const Player& hero = *curPlayer;
    if (hero.slideOn || hero.skillOn || !hero.CanAct()) {
        const Direction next = nextDirection;  // that key may still be down
        if (HasReleasedInputWhileBlocked()) CancelInterruptedInput();
        nextDirection = next;
        NoteEarlyPress();
        return;
    }
    if (!isFloorStart) return;
    ReadPointer();
    if (!clickDown) ReadKeys();
}

// ---- A finger, or the mouse ----

void SwipeDetector::ReadPointer() {
    if (PelkorInput::IsPrimaryPointerPressedThisFrame()) {
        if (clickDown && button && !IsOnButton()) EndCharge();  // that thumb may only have rested beside the pad's buttons
        EndPress();  // thumbs that play in turn overlap: the newest leads, and what the other did until then counts
        Press();
    }
    if (PelkorInput::IsPrimaryPointerPressed()) {
        Follow();
        if (clickDown && button && !hasLeft) CheckClickSkill(Steered(ButtonWay(button)));
        else if (clickDown && !button && !Tweens::IsTweening(curPlayer->ThisObject())) checkSwipeSkill();
    }
    if (PelkorInput::IsPrimaryPointerReleasedThisFrame()) EndPress();
}

// A swipe may begin on what stands in the room, on news, and on the ground around the pad's buttons and between the display's
// parts: that is where thumbs are.
void SwipeDetector::Press() {
    fingerUp = fingerDown = PelkorInput::PointerPosition();
    pressedAt = Clock::unscaledTime;
    const Ref<Object> under = Touched();
    if (ButtonWay(under) != Direction::Common) onPadAt = pressedAt;
    const bool isOnNews = under && under->name == "News";
    clickDown = !under || under->name == "Ground" || isOnNews || IsOnButton();
    if (!clickDown) return;
    EndCharge();
    button = isOnNews ? nullptr : NearButton(fingerUp);
    if (IsOnButton()) Pulse();
}

// A press on the pad that slides away is a swipe, as anywhere. One that charges on a button is given up so, unless it comes back.
void SwipeDetector::Follow() {
    constexpr float roll = 1.12f;  // times the shortest swipe, by which a tap may
    constexpr float slow = 0.3f;   // s, in which a slow swipe begins on a button
    if (!clickDown || PelkorInput::IsPrimaryPointerPressedThisFrame()) return;  // by another thumb, which is the pointer now
    fingerDown = PelkorInput::PointerPosition();
    hasLeft = false;
    if (!button || SwipedWay(roll) == Direction::Common) return;
    if (IsOnButton() && skillPressTimer > slow) {
        hasLeft = !isLongDistanceAttack && Touched() != button;
    } else {
        button = nullptr;
        StopLongDistanceAttackLoop();
        EndCharge();
    }
}

void SwipeDetector::EndPress() {
    constexpr double rest = 0.5;  // s, from which on a thumb beside the pad's buttons means no step
    Follow();
    if (hasLeft) CancelInterruptedInput();
    if (!std::exchange(clickDown, false)) return;
    if (!IsOnButton() && Clock::unscaledTime >= pressedAt + rest) button = nullptr;
    Resolve([this] {
        const Direction way = button ? ButtonWay(button) : SwipedWay();
        if (way == Direction::Common) return;
        if (!IsOnButton()) Pulse();
        Swipe(way);
    });
}

// The button's click comes before this frame's tick, also while he can't act. That of a thumb from which another has taken over
// comes late, and has counted.
void SwipeDetector::Click(Direction direction) {
    if (curPlayer && clickDown && ButtonWay(button) == direction) EndPress();
}

Ref<Object> SwipeDetector::Touched() const {
    const Ref<Object> under = services.ServerTime->GetPointerOverUIObject();
    return under && under->Find<RectTransform>() ? under : nullptr;
}

Ref<Object> SwipeDetector::NearButton(Vec2 screen) const {
    return services.Ui->underCanvasGroup ? services.Ui->Get<BottomMenu>().ButtonNear(screen) : nullptr;
}

Direction SwipeDetector::ButtonWay(const Ref<Object>& button) {
    for (Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right})
        if (button && button->name.find("SwipeButton_" + std::string(Name(way))) != std::string::npos) return way;
    return Direction::Common;
}

// ---- Keys: one direction at a time, the first that was pressed. One that is still down when it is let go comes next. ----

struct Keys {
    Direction way;
    KeyCode letter, arrow;
    bool Either(bool (*question)(KeyCode)) const { return question(letter) || question(arrow); }
};
static constexpr Keys steering[] = {{Direction::Up, KeyCode::W, KeyCode::UpArrow},
                                    {Direction::Down, KeyCode::S, KeyCode::DownArrow},
                                    {Direction::Left, KeyCode::A, KeyCode::LeftArrow},
                                    {Direction::Right, KeyCode::D, KeyCode::RightArrow}};

void SwipeDetector::ReadKeys() {
    if (pressDirection != Direction::Common) {
        const Keys& held = steering[Int(pressDirection)];  // let go while a finger was down: nobody has read that
        if (!held.Either(&PelkorInput::IsKeyPressed) && !held.Either(&PelkorInput::IsKeyReleasedThisFrame)) CancelInterruptedInput();
    }
    const bool areForWindow = services.Ui->TakesArrows();  // also when it closes before they are let go
    for (const Keys& keys : steering) {
        if (!areForWindow && keys.Either(&PelkorInput::IsKeyPressedThisFrame)) {
            if (pressDirection == Direction::Common) Pulse(), pressDirection = keys.way;
            else if (pressDirection != keys.way) nextDirection = keys.way;
        }
        if (pressDirection != keys.way) continue;
        // A reversed archer still turns where the key says.
        if (keys.Either(&PelkorInput::IsKeyPressed) && !Tweens::IsTweening(curPlayer->ThisObject()) && CanCharge()) Charge(Steered(keys.way), keys.way, false);
        if (!keys.Either(&PelkorInput::IsKeyReleasedThisFrame)) continue;
        pressDirection = Direction::Common;
        Resolve([this, &keys] { Swipe(keys.way); });
    }
    if (pressDirection != Direction::Common || nextDirection == Direction::Common) return;
    const Direction next = std::exchange(nextDirection, Direction::Common);
    if (steering[Int(next)].Either(&PelkorInput::IsKeyPressed)) pressDirection = next;
}

// While he can't act his thumb goes on all the same. What it still holds then counts once he can.
void SwipeDetector::NoteEarlyPress() {
    if (PelkorInput::IsPrimaryPointerPressedThisFrame()) Press();
    for (const Keys& keys : steering)
        if (keys.Either(&PelkorInput::IsKeyPressedThisFrame) && !services.Ui->TakesArrows()) nextDirection = keys.way;
}

bool SwipeDetector::HasReleasedInputWhileBlocked() const {
    if (clickDown && (!PelkorInput::IsPrimaryPointerPressed() || PelkorInput::IsPrimaryPointerPressedThisFrame())) return true;
    return pressDirection != Direction::Common && !steering[Int(pressDirection)].Either(&PelkorInput::IsKeyPressed);
}

// ---- What a press meant ----

void SwipeDetector::Resolve(const std::function<void()>& move) {
    Player& hero = *curPlayer;
    const bool casts = skillPressTimer >= hero.GetSkillTime() || (isCharging && hero.thisPlayerAttack->CastsEarly());
    const bool isHelpless = hero.IsDrop || !hero.CanAct() || (!hero.ExistHP() && hero.revivesLeft == 0) || services.Ui->Holds(Act::Charge);
    if (isLongDistanceAttack) {
        StopLongDistanceAttackLoop();
    } else if (Clock::timeScale == 0 || (casts && isHelpless)) {
        // nothing
    } else if (casts) {
        OnSkillActive();
    } else {
        move();
    }
    EndCharge();
}

Direction SwipeDetector::SwipedWay(float least) const {
    const Vec2 way = fingerDown - fingerUp;
    const float x = std::abs(way.x), y = std::abs(way.y);
    const float threshold = least * swipeWidthRate * static_cast<float>(Window::GameWidth(Screen::Width(), Screen::Height()));
    if (y > threshold && y > x) return way.y > 0 ? Direction::Up : Direction::Down;
    if (x > threshold && x > y) return way.x > 0 ? Direction::Right : Direction::Left;
    return Direction::Common;
}

// Who hurries over the pad slips off its edges. There he would lose it to the menu's next page, or read of a blessing, in the midst
// of a fight.
bool SwipeDetector::StepsOn() {
    constexpr double haste = 0.8;  // s, from the last press on the pad to the end of this one
    const bool isHasty = pressedAt > onPadAt && Clock::unscaledTime < onPadAt + haste && !services.Ui->TakesArrows();
    const Direction way = isHasty ? ButtonWay(NearButton(fingerUp)) : Direction::Common;
    if (way != Direction::Up && way != Direction::Down) return false;
    Swipe(way);
    return true;
}

void SwipeDetector::Swipe(Direction direction) {
    const Gate gate = direction == Direction::Up ? Gate::UpMove : Gate::Move;
    if (Clock::timeScale > 0 && curPlayer->ExistHP() && CanProcessTutorialGameplayInput(gate)) Raise(direction);
}

void SwipeDetector::Raise(Direction direction) {
    const bool mayTapOn = IsOnButton() || SwipedWay() == Direction::Common;  // unlike one who swipes in the room
    if (const auto near = mayTapOn ? NearButton(fingerUp) : nullptr) Interface::Stepped(*near->Parent());
    const Event<>* events[] = {&OnSwipeUp, &OnSwipeDown, &OnSwipeLeft, &OnSwipeRight};
    (*events[Int(Steered(direction))])();
}

Direction SwipeDetector::Steered(Direction direction) const {
    const bool isReversed = curPlayer->isReverse || services.Buffs->Has(AlterType::Reverse);
    return isReversed ? Opposite(direction) : direction;
}

void SwipeDetector::Pulse(double seconds) const {
    if (curPlayer->ExistHP() && services.Progression->IsVibration()) Device::Vibrate(seconds);
}

// ---- Interruptions ----

void SwipeDetector::CancelInterruptedInput() {
    clickDown = hasLeft = false;
    pressDirection = nextDirection = Direction::Common;
    StopLongDistanceAttackLoop();
    EndCharge();
}

void SwipeDetector::CancelControllerInput(Object& controllerRoot) {
    if (clickDown && button && button->IsBelow(controllerRoot)) CancelInterruptedInput();
}

// ---- What the first-time guides allow ----

bool SwipeDetector::CanProcessTutorialGameplayInput(Gate gate) const {
    if (services.Tutorial2 && services.Tutorial2->IsDialogueInputLocked()) return false;
    return (!services.Tutorial3 && !IsTutorialScene()) || IsOpen(gate);
}

bool SwipeDetector::IsOpen(Gate gate) const {
    const bool isHold = gate == Gate::SwipeHold || gate == Gate::ButtonHold;
    auto isOneOf = [](int step, std::initializer_list<int> steps) { return std::ranges::find(steps, step) != steps.end(); };
    if (Scenes::Current().name == "1.Tutorial") return false;  // there the hero is only watched
    if (const auto guide = services.Tutorial2.Get()) {
        const int step = guide->tutorialTextIndex();
        if (gate != Gate::UpMove || !(step >= 30 || isOneOf(step, {2, 9, 19, 20}))) return false;
    }
    if (const auto guide = services.Tutorial3.Get(); guide && guide->tutorialTextIndex() <= (gate == Gate::SwipeHold ? 5 : 6)) return false;
    if (const auto guide = services.Tutorial4.Get(); guide && guide->tutorialTextIndex() <= 7 && !isOneOf(guide->tutorialTextIndex(), {0, 3, 4})) return false;
    if (const auto guide = services.Tutorial5.Get(); guide && guide->tutorialTextIndex() != 0) return false;
    if (const auto guide = services.TutorialDie.Get(); guide && guide->tutorialTextIndex() != 0 && (isHold || guide->tutorialTextIndex() != 4)) return false;
    const auto guide = services.TutorialClear.Get();
    return !guide || isOneOf(guide->tutorialTextIndex(), {0, 3}) || !services.Grid->curMap->enemyList.empty() ||
           services.ObjectPools->HasPendingSummonEnemyMarkers();
}
