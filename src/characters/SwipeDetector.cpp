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
        if (HasReleasedInputWhileBlocked()) CancelInterruptedInput();
        if (PelkorInput::IsPrimaryPointerPressedThisFrame()) NotePress(Touched());  // his thumb goes on all the same
        return;
    }
    if (!isFloorStart) return;
    ReadPointer();
    if (!clickDown && !button) ReadKeys();
}

void SwipeDetector::ReadPointer() {
    const bool isPressed = PelkorInput::IsPrimaryPointerPressedThisFrame();
    if (isPressed) EndOlderPress();
    pointer = PelkorInput::PointerPosition();
    const Ref<Object> under = (isPressed || button) ? Touched() : nullptr;
    if (isPressed) Press(under);

    if (PelkorInput::IsPrimaryPointerPressed()) {
        if (clickDown && !Tweens::IsTweening(curPlayer->ThisObject())) {
            fingerDown = pointer;
            checkSwipeSkill();
        } else if (button && under == button) {
            if (const Direction way = ButtonWay(button); way != Direction::Common) return CheckClickSkill(Steered(way));
        }
    }
    if (!PelkorInput::IsPrimaryPointerReleasedThisFrame()) return;
    if (button && under != button) SlideOff(under);
    else Click(ButtonWay(button));  // if it hasn't counted by now: a step costs nothing, so none is spared for thumbs in haste
    EndPress();
}

void SwipeDetector::EndPress() {
    if (std::exchange(clickDown, false)) {
        fingerDown = pointer;
        Resolve([this] {
            Direction way = SwipedWay();
            if (way == Direction::Common) way = TappedWay();
            if (way == Direction::Common) return;
            Pulse();
            Swipe(way);
        });
    }
    button = nullptr;
    StopLongDistanceAttackLoop();  // also of a thumb that has left its button
    EndCharge();
}

// Thumbs that play in turn overlap. The newest leads, and what the other did until then counts.
void SwipeDetector::EndOlderPress() {
    if (!clickDown && !button) return;
    Click(ButtonWay(button));
    EndPress();
}

// What stands in the room does not catch a swipe.
Ref<Object> SwipeDetector::Touched() const {
    const Ref<Object> under = services.ServerTime->GetPointerOverUIObject();
    return under && under->Find<RectTransform>() ? under : nullptr;
}

void SwipeDetector::NotePress(const Ref<Object>& under) {
    fingerUp = fingerDown = PelkorInput::PointerPosition();
    pressedAt = Clock::unscaledTime;
    if (ButtonWay(under) != Direction::Common) onPadAt = pressedAt, pad = under->Parent();
}

// The ground around the pad's buttons and between the display's parts is as good as the room: that is where thumbs are.
void SwipeDetector::Press(const Ref<Object>& under) {
    NotePress(under);
    if (!under || under->name == "Ground") {
        clickDown = true;
        EndCharge();
    } else if (under->name.find("SwipeButton") != std::string::npos) {
        button = under;
        Pulse();
    }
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

bool SwipeDetector::HasReleasedInputWhileBlocked() const {
    if ((clickDown || button) && (!PelkorInput::IsPrimaryPointerPressed() || PelkorInput::IsPrimaryPointerPressedThisFrame())) return true;
    return pressDirection != Direction::Common && !steering[Int(pressDirection)].Either(&PelkorInput::IsKeyPressed);
}

// ---- What a press meant ----

void SwipeDetector::Resolve(const std::function<void()>& move) {
    Player& hero = *curPlayer;
    const bool isFull = skillPressTimer >= hero.GetSkillTime();
    const bool isHelpless = hero.IsDrop || !hero.CanAct() || (!hero.ExistHP() && hero.revivesLeft == 0) || services.Ui->Holds(Act::Charge);
    if (isLongDistanceAttack) {
        StopLongDistanceAttackLoop();
    } else if (Clock::timeScale == 0 || (isFull && isHelpless)) {
        // nothing
    } else if (isFull || (isCharging && hero.thisPlayerAttack->CastsEarly())) {
        OnSkillActive();
    } else {
        move();
    }
    EndCharge();
}

Direction SwipeDetector::SwipedWay(float least) const {
    const Vec2 way = fingerDown - fingerUp;
    const float x = std::abs(way.x), y = std::abs(way.y), threshold = least * swipeWidthRate * static_cast<float>(Screen::Width());
    if (y > threshold && y > x) return way.y > 0 ? Direction::Up : Direction::Down;
    if (x > threshold && x > y) return way.x > 0 ? Direction::Right : Direction::Left;
    return Direction::Common;
}

// Thumbs are larger than the pad's buttons, so the nearest counts: but not for one that slides another way, or rests there.
Direction SwipeDetector::TappedWay() const {
    constexpr double rest = 0.5;  // s
    if (!services.Ui->underCanvasGroup || Clock::unscaledTime - pressedAt > rest) return Direction::Common;
    const Direction way = services.Ui->Get<BottomMenu>().TappedWay(fingerDown, IsHasty()), slid = SwipedWay(0.5f);
    return slid == Direction::Common || slid == way ? way : Direction::Common;
}

// A tap on a button's edge often ends beside it, and a swipe may begin there as anywhere. A charge is given up so. A thumb that
// rolls on to a button which points elsewhere may mean either.
void SwipeDetector::SlideOff(const Ref<Object>& under) {
    if (skillPressTimer > holdTime) return;
    fingerDown = pointer;
    const Direction way = SwipedWay(), there = ButtonWay(under);
    if (way != Direction::Common && (there == Direction::Common || there == way)) Resolve([this, way] { Swipe(way); });
    else if (SwipedWay(0.5f) == Direction::Common) Click(ButtonWay(button));
}

// Who hurries over the pad slips off its edges.
bool SwipeDetector::IsHasty() const {
    constexpr double haste = 0.8;  // s, from the last press on the pad to the end of this one
    return pressedAt > onPadAt && Clock::unscaledTime < onPadAt + haste;
}

// Below it he would lose the pad to the menu's next page in the midst of a fight.
bool SwipeDetector::StepsOn() {
    if (!IsHasty() || services.Ui->Get<BottomMenu>().TappedWay(fingerUp, true) != Direction::Down) return false;
    Swipe(Direction::Down);
    return true;
}

bool SwipeDetector::MayGo(Direction direction) const {
    return Clock::timeScale > 0 && curPlayer->ExistHP() && CanProcessTutorialGameplayInput(direction == Direction::Up ? Gate::UpMove : Gate::Move);
}

void SwipeDetector::Swipe(Direction direction) {
    if (MayGo(direction)) Raise(direction);
}

Direction SwipeDetector::ButtonWay(const Ref<Object>& button) {
    for (Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right})
        if (button && button->name.find("SwipeButton_" + std::string(Name(way))) != std::string::npos) return way;
    return Direction::Common;
}

// The button's click comes before this frame's tick, so the press is still there. That of a thumb from which another has
// taken over comes late, and has counted.
void SwipeDetector::Click(Direction direction) {
    if (!curPlayer || direction == Direction::Common || ButtonWay(button) != direction) return;
    constexpr float roll = 2;  // times the shortest swipe: no tap rolls so far
    fingerDown = PelkorInput::IsPrimaryPointerPressedThisFrame() ? pointer : PelkorInput::PointerPosition();
    if (const Direction way = SwipedWay(roll); way != Direction::Common) direction = way;  // a swipe that stayed on the button
    if (!MayGo(direction)) return;
    button = nullptr;
    Resolve([this, direction] { Raise(direction); });
}

void SwipeDetector::Raise(Direction direction) {
    if (SwipedWay() == Direction::Common || pressedAt == onPadAt) Interface::Stepped(pad);  // who swipes doesn't tap on
    const Event<>* events[] = {&OnSwipeUp, &OnSwipeDown, &OnSwipeLeft, &OnSwipeRight};
    (*events[Int(Steered(direction))])();
}

Direction SwipeDetector::Steered(Direction direction) const {
    const bool isReversed = curPlayer->isReverse || services.Buffs->Has(AlterType::Reverse);
    constexpr Direction opposite[] = {Direction::Down, Direction::Up, Direction::Right, Direction::Left};
    return isReversed ? opposite[Int(direction)] : direction;
}

void SwipeDetector::Pulse(double seconds) const {
    if (curPlayer->ExistHP() && services.Progression->IsVibration()) Device::Vibrate(seconds);
}

// ---- Interruptions ----

void SwipeDetector::CancelInterruptedInput() {
    clickDown = false;
    button = nullptr;
    pressDirection = nextDirection = Direction::Common;
    StopLongDistanceAttackLoop();
    EndCharge();
}

void SwipeDetector::CancelControllerInput(Object& controllerRoot) {
    if (button && button->IsBelow(controllerRoot)) CancelInterruptedInput();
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
