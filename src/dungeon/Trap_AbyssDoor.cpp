#include "dungeon/Trap_AbyssDoor.h"

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"

COMPONENT(Trap_AbyssDoor);

void Trap_AbyssDoor::OnEnabled() {
    thisNode = services.Grid->GetNode(ThisObject().Position());
    const bool isShut = IsHeroOutside();
    animator->Play(isShut ? "Close" : "Open");
    Bar(isShut);
    tick = TickBinding::Every(0.1f, *this);
}

void Trap_AbyssDoor::OnDisabled() {
    DisposeAndForget(tick);
    doorOpen.Stop();
    if (thisNode && thisNode->tile->triggerObj == Ref(&ThisObject())) Bar(false);
}

bool Trap_AbyssDoor::IsHeroOutside() const {
    return !services.Grid->curMap->PlayerInSafeArea() && services.Game->CurPlayer()->ThisNode != thisNode;
}

void Trap_AbyssDoor::Bar(bool isBarred) {
    if (!thisNode) return;
    if (isBarred) thisNode->tile->SetTrigger(TileTrigger::Obstacle, &ThisObject());
    else thisNode->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

void Trap_AbyssDoor::LowFrequencyTick(float) {
    if (IsHeroOutside()) {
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
