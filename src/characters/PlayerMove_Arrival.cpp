#include "characters/FollowCamera.h"
#include "characters/PlayerMapChange.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/PetTypes.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "flow/ArcadeManager.h"
#include "flow/ArcadeWaveMapStage.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "flow/TutorialScene.h"
#include "meta/Infomation.h"
#include "tutorial/Tutorial2Manager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// ---- A step ends ----

void PlayerMove::Arrive(const NodeRef& node) {
    EndStep();
    player->slideOn = false;  // what prevents a slide may have come during the step
    if (node->tile->IsDoor()) SetMoveReady(Direction::Common);
    if (services.Tutorial2) services.Tutorial2->Done({2, 9});
    services.Buffs->PlayerMove();
    if (!SlideOrFall(node, player->Direction())) TileCheck(*node->tile);

    if (!nextNode || !IsStartButton(*nextNode->tile)) return;  // nobody stays on the button of the waves
    for (const NodeRef& beside : {nextNode->GetUpperNode(), nextNode->GetUnderNode(), nextNode->GetLeftNode(), nextNode->GetRightNode()}) {
        if (!beside || !beside->tile->IsMovableTile()) continue;
        nextNode = beside;
        Move(beside);
        return;
    }
}

bool PlayerMove::Slides(const NodeRef& node) const {
    const PetType pet = services.Game->selectedPetType;
    return node->tile->TileType == TileType::Frozen && !services.Buffs->Has(AlterType::AntiSlip) && pet != PetType::PetitSpiritKing && pet != PetType::SnowGlobe;
}

bool PlayerMove::SlideOrFall(const NodeRef& node, Direction direction) {
    if (Slides(node)) {
        SetMoveReady(Direction::Common);
        Slide(direction);
        return true;
    }
    if (node->tile->TileType != TileType::Empty) return false;
    SetMoveReady(Direction::Common);
    player->Drop();
    return true;
}

void PlayerMove::TileCheck(Tile& tile) {
    if (tile.TileType == TileType::Swamp && services.Buffs->Has(AlterType::Dishcloth)) {
        DrainSwamp(tile);
        return ConnectCheck();
    }
    switch (tile.TileTrigger) {
    case TileTrigger::Door:
    case TileTrigger::SpecialDoor:
        if (auto door = tile.Trigger<Door>(); !door || !door->isUnLock) break;
        else if (IsTutorialScene()) LeaveTutorial();
        else if (services.Transitions->isTransition) Start(PassOnceLight(door, player->ThisNode));
        else mapChange->StartMapChange(*door);
        break;
    case TileTrigger::ShortCutDoor:
        if (auto door = tile.Trigger<ShortCutDoor>(); door && door->isUnLock) mapChange->StartMapChange(*door);
        break;
    case TileTrigger::StageClearDoor:
        if (auto door = tile.Trigger<Door>(); !door || !door->isUnLock) break;
        Item::TakeAll(*services.Grid->curMap, &Item::ComesAlong);  // with the master's piece, the story ends
        services.Transitions->BeginClearPresentation();
        break;
    case TileTrigger::Arcade:
        if (auto wave = services.Grid->curMap->Beside<ArcadeWaveMapStage>(); wave && !wave->isPressed && IsStartButton(tile)) {
            services.Arcade->ArcadeWaveStart();
            services.ObjectPools->PopFromPool(Particles::ButtonPress, ThisObject().Position());
            services.FollowCamera->Shake(Int(ShakeType::Earthquake));
        }
        break;
    default: break;
    }
    ConnectCheck();
}

// Whom he freed left in the dark, and he has found the door before the light was back.
Routine PlayerMove::PassOnceLight(Ref<Door> door, NodeRef from) {
    co_await While([] { return services.Transitions->isTransition; });
    if (door && door->isUnLock && player->ThisNode == from) mapChange->StartMapChange(*door);
}

void PlayerMove::LeaveTutorial() {
    if (const auto guide = services.Tutorial2.Get()) {
        if (services.Progression->tutorial < 2) services.Progression->tutorial = 2;  // else he has skipped the guides in his last step
        guide->LoadScene();
    } else {
        services.Transitions->FloorTransitionOut();
        services.Game->LoadScene("Game", true);
    }
}

// ---- Ice carries the hero on, a cell at a time ----

void PlayerMove::Slide(Direction direction) {
    const NodeRef next = Tweens::IsTweening(ThisObject()) ? nullptr : player->ThisNode->GetNode(direction);
    if (!next || !player->ExistHP() || !next->tile->IsMovableTile() || !player->TryTransferNodeOccupancy(next)) {
        player->thisAnimator->SetBool("Slide", false);
        player->slideOn = false;
        return ConnectCheck();                   // he stays on the ice
    }
    nextNode = next;
    player->slideOn = true;
    SetOut(next);
    player->thisAnimator->SetBool("Slide", true);
    Tween::Move(ThisObject(), next->position, player->StepTime()).SetEase(Ease::Linear).OnComplete(this, [this, next, direction] {
        if (Slides(next)) return Slide(direction);
        player->thisAnimator->SetBool("Slide", false);
        player->slideOn = false;
        if (!SlideOrFall(next, direction)) TileCheck(*next->tile);
    });
}

// ---- A boss pushes or pulls the hero. No step: nothing counts it, and nobody hears it. ----

void PlayerMove::ForceMove(const NodeRef& node) {
    if (player->slideOn || player->IsDrop || !player->ExistHP() || !player->TryTransferNodeOccupancy(node)) return;
    Halt();
    player->ForceMoving = true;
    SetOut(node);
    StartSliding(node);
    Tween::Move(ThisObject(), node->position, Distance(ThisObject().Position(), node->position) * player->StepTime())
        .SetEase(Ease::Linear)
        .OnComplete(this, [this, node] {
            player->ForceMoving = player->slideOn = false;
            if (!SlideOrFall(node, player->Direction())) TileCheck(*node->tile);  // he slides where he looks, not where he is pushed
        });
}

void PlayerMove::Halt() {
    Tweens::Kill(ThisObject());
    EndStep();
    player->ForceMoving = player->slideOn = false;
    player->RestoreTemporaryObstacle();  // of a step into a hole that now does not end there
}
