#include "dungeon/Trap_AbyssDoor.h"

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/Item.h"

COMPONENT(Trap_AbyssDoor);

void Trap_AbyssDoor::OnEnabled() {
    thisNode = services.Grid->GetNode(ThisObject().Position());
    const bool isShut = IsShut();
    animator->Play(isShut ? "Close" : "Open");
    Bar(isShut);
    tick = TickBinding::Every(0.1f, *this);
}

void Trap_AbyssDoor::OnDisabled() {
    DisposeAndForget(tick);
    doorOpen.Stop();
    if (thisNode && thisNode->tile->triggerObj == Ref(&ThisObject())) Bar(false);
}

// A monster that was locked in could never be struck again, and the room never won. What one left there can be fetched after
// the fight: until then it would keep a place open where nobody notices him.
bool Trap_AbyssDoor::IsShut() const {
    const Map& room = *services.Grid->curMap;
    auto isIn = [&](Vec2 place) { return room.InSafeArea(place.x, place.y); };
    return !room.PlayerInSafeArea() && services.Game->CurPlayer()->ThisNode != thisNode &&
           std::ranges::none_of(room.enemyList, [&](auto& foe) { return foe && foe->ThisNode && isIn(foe->ThisNode->position); }) &&
           (!room.IsWon() || std::ranges::none_of(room.itemList, [&](auto& item) { return item && isIn(item->ThisObject().Position()); }));
}

void Trap_AbyssDoor::Bar(bool isBarred) {
    if (!thisNode) return;
    if (isBarred) thisNode->tile->SetTrigger(TileTrigger::Obstacle, &ThisObject());
    else thisNode->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

void Trap_AbyssDoor::LowFrequencyTick(float) {
    if (IsShut()) {
        doorOpen.Stop();
        animator->SetBool("Open", false);
        Bar(true);
    } else if (!animator->GetBool("Open")) {
        if (!doorOpen.IsRunning()) doorOpen = Start(DoorOpen());
    } else if (!doorOpen.IsRunning()) {
        Bar(false);
    }
}

Routine Trap_AbyssDoor::DoorOpen() {
    animator->SetBool("Open", true);
    co_await Yielders::WaitForAnimation(animator, "Opening");
    Bar(false);
}
