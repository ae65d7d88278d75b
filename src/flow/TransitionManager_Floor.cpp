#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/MapStage.h"
#include "dungeon/WorldMapManager.h"
#include "engine/Log.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "tutorial/Tutorial4Manager.h"
#include "tutorial/TutorialBattleManager.h"
#include "world/SoundManager.h"

// Between two rooms a panel slides over the screen, from below to above, and the camera climbs along. `isTransition`
// keeps all others from starting a change of their own; the owner of the reservation is compared by identity.
//
//     at rest -> reserved -> leaving -> (the scene is loaded anew ->) arriving -> at rest

constexpr float panelTravel = 450, halfTime = 0.5f;  // canvas units from rest; s for each half

void TransitionManager::HoldFloor(bool isHeld) {
    if (services.Game) services.Game->FloorStart(!isHeld);  // when all ends, it may go first
}

bool TransitionManager::IsWorldMapShown() const {
    return services.WorldMap->worldMapObject && services.WorldMap->worldMapObject->IsActive();
}

void TransitionManager::HideFloorPanel() {
    if (!floorTransition) return;
    floorTransition->LocalPosition({0, -panelTravel});
    floorTransition->SetActive(false);
}

// ---- Reservation ----

bool TransitionManager::HoldsFloorTransition(const Mortal* owner) const { return owner && reservationOwner.Id() == owner->Id(); }

bool TransitionManager::TryReserveFloorTransition(const Mortal* owner) {
    if (!owner || isTransition) return false;
    reservationOwner = owner;
    isTransition = true;
    reservedStarted = false;
    return true;
}

bool TransitionManager::BeginReservedFloorTransitionOut(const Mortal* owner) {
    if (!HoldsFloorTransition(owner)) return false;
    isTransition = reservedStarted = true;
    try {
        StartFloorTransitionOut();
        return true;
    } catch (...) {
        LogException("floor transition");
        CancelFloorTransitionReservation(owner);
        return false;
    }
}

bool TransitionManager::CancelFloorTransitionReservation(const Mortal* owner) {
    if (!HoldsFloorTransition(owner)) return false;
    reservationOwner = nullptr;
    if (std::exchange(reservedStarted, false)) {
        RecoverCancelledFloorTransition();
    } else {
        isTransition = false;
        snapshotCamera = nullptr;
        HoldFloor(false);
    }
    return true;
}

bool TransitionManager::HandOffFloorTransitionToSceneLoad(const Mortal* owner) {
    if (!HoldsFloorTransition(owner) || !reservedStarted) return false;
    reservationOwner = nullptr;
    reservedStarted = false;
    awaitingSceneLoad = true;
    snapshotCamera = nullptr;  // it goes with its scene
    return true;
}

bool TransitionManager::TryCompleteFloorTransitionSceneLoadHandoff() {
    if (!std::exchange(awaitingSceneLoad, false)) return false;
    FloorTransitionIn();
    return true;
}

// ---- Leaving ----

bool TransitionManager::FloorTransitionOut() {
    if (std::exchange(isTransition, true)) return false;
    try {
        StartFloorTransitionOut();
        return true;
    } catch (...) {
        LogException("floor transition");
        RecoverCancelledFloorTransition();
        return false;
    }
}

void TransitionManager::StartFloorTransitionOut() {
    ResetFloorText(true);
    HoldFloor(true);
    if (!floorTransition) throw InvalidOperationError("a floor transition needs its panel");
    Object& camera = services.FollowCamera->ThisObject();
    snapshotCamera = &camera;
    snapshotPosition = camera.Position();
    Tween::LocalMoveY(camera, camera.LocalPosition().y + 1, halfTime);
    Tweens::Kill(*floorTransition);
    floorTransition->SetActive(true);
    floorTransition->LocalPosition({0, -panelTravel});
    Tween::LocalMoveY(*floorTransition, 0, halfTime);
    services.Sound->PlayOneShotSFX(services.Sound->floorTransitionSFX);
}

// ---- Arriving ----

void TransitionManager::FloorTransitionIn() {
    reservationOwner = nullptr;
    reservedStarted = awaitingSceneLoad = false;
    try {
        FinishFloorTransitionIn();
    } catch (...) {
        LogException("floor transition");
        RecoverCancelledFloorTransition();
    }
}

void TransitionManager::LightWholeRoom() {
    if (services.Buffs->Has(SynergyType::PurpleEye)) return;
    Ref<Player> player = services.Game->CurPlayer();
    if (!player || !player->lightTransform) return;
    Tweens::Kill(*player->lightTransform);
    player->lightTransform->LocalScale(20);
}

void TransitionManager::PlayMusicOfRoom() {
    if (services.Grid->isBossMap && services.Grid->curMap->IsWon()) services.Sound->BGMPlay(nullptr);
    else services.Sound->BGMPlay();
}

void TransitionManager::FinishFloorTransitionIn() {
    if (!floorTransition) throw InvalidOperationError("층 전환 패널 참조가 없습니다.");
    Object& camera = services.FollowCamera->ThisObject();
    camera.Position(services.FollowCamera->GetFollowPosition() - Vec2{0, 1});
    Tween::LocalMoveY(camera, camera.LocalPosition().y + 1, halfTime);
    Tweens::Kill(*floorTransition);
    floorTransition->SetActive(true);
    floorTransition->LocalPosition({0, 0});
    if (!IsWorldMapShown() && services.Grid->isBossMap && !services.Grid->curMap->IsWon()) LightWholeRoom();  // until he has been introduced

    // A killed tween ends the transition, too; but only one of the two ends it.
    auto isSettled = std::make_shared<bool>(false);
    Tween::LocalMoveY(*floorTransition, panelTravel, halfTime)
        .OnComplete(this, [this, isSettled] {
            if (std::exchange(*isSettled, true)) return;
            try {
                CompleteFloorTransitionIn();
            } catch (...) {
                LogException("floor transition");
                HoldFloor(false);
            }
        })
        .OnKill(this, [this, isSettled] {
            if (!std::exchange(*isSettled, true) && services.Game) RecoverCancelledFloorTransition();  // not when all of it ends
        });
    PlayMusicOfRoom();
    ResetFloorText(false);
    snapshotCamera = nullptr;
}

void TransitionManager::CompleteFloorTransitionIn() {
    isTransition = false;
    HideFloorPanel();
    if (IsWorldMapShown()) return;  // the player looks at it
    Ref<Map> room = services.Grid->curMap;
    if (auto bossRoom = room ? room->Beside<MapBossStage>() : nullptr; bossRoom && services.Grid->isBossMap) {
        if (auto boss = bossRoom->boss; boss && boss->ThisObject().IsActive() && boss->ExistHP()) {
            Start(BossEnter());
            return;
        }
    }
    if (services.Tutorial4 && services.Tutorial4->tutorialTextIndex() >= 9) return;  // it tells how to fight, and then the floor begins
    if (services.TutorialBattle && services.TutorialBattle->IsDue()) return services.TutorialBattle->Tutorial();
    BeginFloor();
}

void TransitionManager::BeginFloor() {
    if (isPopup) return;  // he has given up while he read how to fight
    HoldFloor(false);
    const auto& room = services.Grid->curMap;
    if (auto stage = room ? room->Beside<MapStage>() : nullptr) stage->enterTime = services.Game->stageTimer;
}

void TransitionManager::RecoverCancelledFloorTransition() {
    isTransition = awaitingSceneLoad = false;
    if (floorTransition) Tweens::Kill(*floorTransition);
    HideFloorPanel();
    if (floorTransitionTextObejct) ResetFloorText(true);
    if (snapshotCamera) {
        Tweens::Kill(*snapshotCamera);
        snapshotCamera->Position(snapshotPosition);
        snapshotCamera = nullptr;
    }
    HoldFloor(false);
}
