#include "characters/Hits.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "framework/Yielders.h"
#include "world/Danger.h"

// ---- Death: its picture plays, then it leaves the room. What it leaves behind is told in Enemy_Rewards.cpp. ----

Routine Enemy::Die() {
    const bool isCage = IsNamed("DeathCage");
    IsDie = true;
    if (!isCage) ResetAnimatorBools();
    if (!ComesBack()) {
        thisRenderer->sortingOrder = FallenDepth();
        ReleaseNode(ThisNode);
    }
    thisRenderer->colour = white;

    const bool goesOff = isCage && thisAnimator->IsState("Attack");  // already
    const char* state = goesOff ? "Attack" : IsNest() ? "Break" : "Die";
    if (!goesOff) {
        fight.Stop();  // a blow that was announced is called off
        warning.Stop();
    }
    std::optional<Danger> burst;  // a cage strikes all around as it breaks
    if (isCage && !goesOff && ThisNode) burst.emplace(AttackNode = CellsIn(Around(ThisNode, 1)), 1);
    if (!goesOff) {
        thisAnimator->SetBool(state, true);
        thisAnimator->Play(state);
    }
    co_await Yielders::WaitForAnimation(thisAnimator, state);
    if (IsDrop) SortInto("Character");

    if (ComesBack()) Revive();  // on the same cell
    else ThisObject().SetActive(false);
    IsDrop = IsDie = false;
}

// ---- Falls: whatever its health, it is lost ----

Routine Enemy::DropCoroutine() {
    co_await While([this] { return IsMoving(); });  // the step that brought it here
    SetColliderEnabled(false);
    FinishOff();
    ReleaseNode(ThisNode);
    RemoveFromMapRegistries(*services.Grid->curMap);
    if (hpBarObject) hpBarObject->SetActive(false);  // the floor doesn't hide it,
    SetRedEye(false);                                // nor what is seen in the dark
    FallOutOfSight([this] { SetColliderEnabled(true); });
}
