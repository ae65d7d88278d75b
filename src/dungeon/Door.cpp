#include "dungeon/Door.h"

#include <cmath>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "dungeon/MapBossStage.h"
#include "engine/Animator.h"
#include "engine/Asset.h"
#include "engine/Tween.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/InventoryManager.h"
#include "tutorial/Tutorial2Manager.h"
#include "tutorial/TutorialClearManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Door);

constexpr float LockUpdateInterval = 0.1f;  // s

Door::Door() = default;

static Sprite Look(const std::vector<Sprite>& looks, Direction direction) {  // up, down, side
    auto i = static_cast<std::size_t>(std::min(Int(direction), 2));
    return i < looks.size() ? looks[i] : nullptr;
}

void Door::OnCreated() {
    SetNormal();
    thisRenderer->flipX = direction == Direction::Right;
}

void Door::SetNormal() { thisRenderer->sprite = Look(directionDoorSprite, direction); }
void Door::SetSpecial() { thisRenderer->sprite = Look(lockType == LockType::Gold ? directionGoldenSprite : directionSpecialSprite, direction); }
void Door::SetWarning() { thisRenderer->sprite = Look(directionWarningSprite, direction); }

static void HideLocks(Door& door) { for (auto& lock : door.lockObject) lock->SetActive(false); }

static void ShowLock(Door& door) {
    auto kind = static_cast<std::size_t>(door.lockType);
    door.lockObject.at(kind)->SetActive(true);
    if (auto animator = door.lockAnimator.at(kind)) {
        animator->SetBool("UnLock", false);
        animator->Play("Lock");
    }
}

void Door::OnEnabled() {
    unlockAnimation = false;
    if (std::exchange(restorePendingUnlock, false)) {
        isEnemyLock = false;
        isUnLock = true;
        HideLocks(*this);
    }
    StopLockUpdates();
    lockInitialization = Start(InitializeLockUpdates());
}

void Door::OnDisabled() {
    if (std::exchange(unlockAnimation, false)) restorePendingUnlock = isUnLock = true;  // it was about to open
    StopLockUpdates();
}

void Door::StopLockUpdates() {
    DisposeAndForget(lockTick);
    lockInitialization.Stop();
}

Routine Door::InitializeLockUpdates() {
    co_await Seconds(LockUpdateInterval);
    if (IsHeldByGuide()) {
        ShowLock(*this);
        isUnLock = false;
        co_await While([this] { return IsHeldByGuide(); });
    }
    LockOnOff();
    // The doors of a room look at their locks one after another, not in the same frame.
    Vec2 place = ThisObject().Position();
    auto phase = std::abs(31 * std::lrint(10 * place.x) + std::lrint(10 * place.y)) % 10;
    lockTick = TickBinding::Every(LockUpdateInterval, *this, static_cast<float>(phase) * 0.01f);
}

void Door::LowFrequencyTick(float) {
    LockOnOff();
    ShowWay();
    NoticeSilver();
}

// Many pass them by with a bag full of keys. So he speaks of the first one.
static Saved<bool> isSilverNoticed{"SilverDoorNoticed"};

void Door::NoticeSilver() const {
    if (isSilverNoticed || lockType != LockType::Silver || isUnLock || services.Tutorial2 || !services.Game->FloorStart() || !IsRoomClear()) return;
    if (services.Inventory->GetItemCount(InventoryItemType::SilverKey) == 0 || Lesson::IsSpeaking()) return;
    isSilverNoticed = true;
    services.Game->CurPlayer()->Say(services.Strings->GetString("SilverDoor"));
}

void Door::ShowWay() {
    const auto& entrance = services.Grid->curMap->entranceDoor;
    const bool leadsOn = isUnLock && IsRoomClear() && !(entrance && &entrance->ThisObject() == &ThisObject());
    if (!way || leadsOn == way->ActiveSelf()) return;
    way->SetActive(leadsOn);
    if (!leadsOn) return;
    way->LocalRotation(direction == Direction::Up ? 0 : direction == Direction::Down ? 180 : direction == Direction::Left ? 90 : 270);
    way->LocalScale(Vec2{0.5f, 0.05f});
    Tween::Scale(*way, 1, 0.45f).SetEase(Ease::OutBack);
}

// A won room: a ring of light runs from the hero to the walls, and it stays brighter.
static void Feast() {
    Object& room = services.Grid->curMap->ThisObject();
    if (room.Child("Won")) return;
    Object& won = Assets::Template("Dungeon/Won").Copy(services.Game->CurPlayer()->ThisObject().Position(), 0, &room);
    won.name = "Won";
    services.Sound->PlayOneShotSFX(services.Sound->roomWonSFX);
    auto ring = won.Child("Ring");
    ring->LocalScale(0.3f);
    Tween::Scale(*ring, 5.5f, 0.6f).SetEase(Ease::OutQuad);
    Tween::Fade(*ring->Find<SpriteRenderer>(), 0, 0.6f).SetEase(Ease::InQuad);
    auto day = won.Child("Day");
    day->LocalScale(0.15f);
    Tween::Scale(*day, 1, 0.6f).SetEase(Ease::OutQuad);
}

bool Door::IsRoomClear() const {
    const Map& map = *services.Grid->curMap;
    return !map.ExpectsFoes() && !map.HasFoes() && !(services.TutorialClear && services.TutorialClear->tutorialTextIndex() != 0);
}

bool Door::OpensByClearing() const {
    const MapType room = services.Grid->curMap->mapType;
    return lockType == LockType::Bronze || room == MapType::MapShortcut || room == MapType::MapSpecialEnemy;
}

bool Door::MayOpen() const {
    if (services.Grid->npcCage) return false;
    return (OpensByClearing() && !isEnemyLock) || isKeyUnLock;
}

void Door::LockOnOff() {
    if (services.Tutorial2 && !services.Tutorial2->IsDoorUnlockAllowed()) {
        isEnemyLock = true;
        isKeyUnLock = isUnLock = unlockAnimation = false;
        HideLocks(*this);
        return ShowLock(*this);
    }
    if (services.Buffs->Has(SynergyType::MasterKey) && !isKeyUnLock) KeyUnLock();
    const ArcadeManager& arcade = *services.Arcade;
    const bool wasEnemyLock = std::exchange(isEnemyLock, (arcade.PlaysWaves() && arcade.IsWaveModeBossRoomUnLock) || !IsRoomClear());
    if (wasEnemyLock && !isEnemyLock && (isUnLock || unlockAnimation)) Feast();  // a key had opened it before

    bool isLockShown = std::ranges::any_of(lockObject, [](auto& lock) { return lock->ActiveSelf(); });
    if (!MayOpen()) {
        if (!isUnLock && !unlockAnimation) return;
        if (unlockAnimation) Stop(NAME(LockOff));
        HideLocks(*this);
        ShowLock(*this);
        isUnLock = unlockAnimation = false;
    } else if (isLockShown && !isUnLock && !unlockAnimation) {
        unlockAnimation = true;
        Start(LockOff());
    } else if (isLockShown && isUnLock && !unlockAnimation) {
        HideLocks(*this);
    }
}

Routine Door::LockOff() {
    auto kind = static_cast<std::size_t>(lockType);
    if (auto animator = lockAnimator.at(kind)) animator->SetBool("UnLock", true);
    if (OpensByClearing() && IsRoomClear()) Feast();
    co_await Seconds(0.5f);
    isUnLock = true;  // the hero may pass while the lock still falls
    co_await Seconds(0.4f);
    lockObject.at(kind)->SetActive(false);
    unlockAnimation = false;
}

static bool IsBossRoom() { return services.Grid->curMap->IsNamed("Boss"); }

bool Door::KeyUnLock() {
    if (IsBossRoom() || services.Arcade->PlaysWaves()) return false;
    services.Sound->PlayOneShotSFX(services.Sound->unlockSFX);
    return isKeyUnLock = true;
}

void Door::EmptyKey() {
    if (auto animator = lockAnimator.at(static_cast<std::size_t>(lockType))) animator->SetTrigger("Rattle");
    if (const char* reason = WhyShut()) SayShut(reason);
}

const char* Door::WhyShut() const {
    const Map& room = *services.Grid->curMap;
    const bool isForCaptive = room.IsWon() && services.Grid->npcCage;
    const int told = room.IsWon() && services.TutorialClear ? services.TutorialClear->tutorialTextIndex() : 0;  // the guide speaks, and waits for a fire
    if (told > 3 && !isForCaptive) return nullptr;  // it opens when he has heard the rest
    if (lockType == LockType::Royal) return "AbyssEmptyKey";
    if (IsHeldByGuide()) return "Tutorial4_Text2";
    if (told > 0 && told <= 3) return "TutorialClear_Text2";
    if (isForCaptive) return "DoorOfCage";
    if (IsBossRoom()) {
        const auto hall = services.Grid->curMap.As<MapBossStage>();
        return hall && !hall->IsBossThere() ? "NotInFight" : "DoorOfBoss";
    }
    return isEnemyLock && OpensByClearing() ? "DoorOfFight" : "EmptyKey";
}
