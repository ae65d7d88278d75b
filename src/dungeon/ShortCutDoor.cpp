#include "dungeon/ShortCutDoor.h"

#include "data/MonsterTypes.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "dungeon/MapShortcut.h"
#include "engine/Animator.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "world/SoundManager.h"

COMPONENT(ShortCutDoor);

ShortCutDoor::ShortCutDoor() = default;

void ShortCutDoor::OnCreated() {
    SetNormal();
    thisRenderer->flipX = direction == Direction::Right;
    if (unlockPriceText) unlockPriceText->Text(std::to_string(unlockPrice));
}

void ShortCutDoor::SetNormal() {  // up, down, side
    const auto look = static_cast<std::size_t>(std::min(Int(direction), 2));
    if (look < directionDoorSprite.size()) thisRenderer->sprite = directionDoorSprite[look];
}

// Each visit has its price, and the stage behind must have been reached once.
void ShortCutDoor::OnEnabled() {
    const auto room = services.Grid->curMap.As<MapShortcut>();
    if (!room) return;
    isUnLock = false;
    using enum MonsterType;
    static const std::vector<MonsterType> bosses[] = {{}, {Gorgon}, {Gaurdian}, {VoidKnight}, {Prince, Princess}};
    const auto place = static_cast<std::size_t>(std::ranges::find(room->doors, Ref<Trap_Door>(this)) - room->doors.begin());
    const std::vector<MonsterType> guards = place < std::size(bosses) ? bosses[place] : std::vector<MonsterType>{};
    isStageUnLock = std::ranges::any_of(guards, [](MonsterType boss) { return services.MonsterBook->monsterExperience[boss] > 0; });
    const bool isPrinceAtHome = guards.size() > 1 && services.Progression->DungeonMasterType() == DungeonMaster::Prince;
    if (!guards.empty()) guard = isPrinceAtHome ? guards.back() : guards.front();  // the other one sits on the throne
    if (likeness && !guards.empty()) likeness->sprite = PictureOf(guard);
    if (stageLockObject) stageLockObject->SetActive(!isStageUnLock);
    if (goldLockObject) goldLockObject->SetActive(isStageUnLock);
    if (isStageUnLock || !stageLockAnimator) return;
    stageLockAnimator->SetBool("UnLock", false);
    stageLockAnimator->Play("Lock");
}

std::string ShortCutDoor::Missing() const { return isStageUnLock ? "" : ShutUntil(guard); }

void ShortCutDoor::KeyUnLock() {
    if (!isStageUnLock) return SayShut(guard);
    if (services.Progression->Gold() < unlockPrice) return SayShut("NotEnoughGold");
    services.Progression->Gold(services.Progression->Gold() - unlockPrice);
    services.Sound->PlayOneShotSFX(services.Sound->unlockSFX);
    isUnLock = true;
    if (goldLockObject) goldLockObject->SetActive(false);
}
