#include <fmt/format.h>

#include "characters/Player.h"
#include "data/ArcadeTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "meta/RewardOfferManager.h"
#include "meta/TreasureManager.h"
#include "platform/Analytics.h"
#include "platform/ProgressionFunnel.h"

constexpr double statusRefreshInterval = 0.1, engagementLogInterval = 60;  // s, real time

void GameManager::OnTick() {
    Ref<Map> room = services.Grid->curMap;
    Ref<Player> player = CurPlayer();
    if (!room || !player) return;
    ReportStageEntry(*room);
    if (double now = Clock::RealTime(); now >= nextStatusRefreshAt) {
        nextStatusRefreshAt = now + statusRefreshInterval;
        RefreshStatus(*room);
    }

    if (room->IsBeforeRun()) stageTimer = 0;
    else if (!stageEnd) stageTimer += Clock::delta;

    if (player->reverseTimer > 0) {
        player->reverseTimer = std::max(0.0f, player->reverseTimer - Clock::delta);
        if (player->reverseTimer == 0) {
            if (player->reverseObject) player->reverseObject->SetActive(false);
            player->isReverse = false;
        }
    }
    if (isAway) PauseForWhoIsAway();
    if (Input::WasPressed("Escape")) BackKey();
}

void GameManager::ReportStageEntry(Map& room) {
    if (!floorStart || services.Transitions->isTransition) return;
    if (lastFunnelMap == Ref(&room) && lastFunnelFloor == room.floor) return;
    lastFunnelMap = &room;
    lastFunnelFloor = room.floor;
    const ArcadeManager& arcade = *services.Arcade;
    const std::string mode = arcade.PlaysArcade() ? "arcade_" + std::string(Name(arcade.played)) : "dungeon";
    const bool isCamp = room.mapType == MapType::MapLobby, isDungeon = !isCamp && room.mapType != MapType::MapTutorial && !isTutorialScene;
    ProgressionFunnel::EnterStage(fmt::format("{}/{}/{}", mode, services.Grid->selectedStage, Name(room.mapType)), room.floor, mode, isDungeon, isCamp,
                                  room.mapIndex == NeutralMap::CheckpointMap);
}

void GameManager::RefreshStatus(Map& room) {
    const double now = Clock::RealTime();
    if (sessionStartTime > 0 && now - lastEngagementLogTime >= engagementLogInterval) {
        ProgressionFunnel::RecordCurrent("heartbeat");
        services.Analytics->EngagementTimeTracked(now - sessionStartTime, services.Achievements->PlayTime());
        lastEngagementLogTime = now;
    }
    if (room.mapIndex == NeutralMap::Lobby && !isTutorialScene)
        if (auto camp = dynamic_cast<MapLobby*>(&room)) RefreshCampOffers(*camp);
}

static void Show(const Ref<Object>& object, bool isShown) {
    if (object && object->ActiveSelf() != isShown) object->SetActive(isShown);
}

// Balloons over the fire and the chest say that something is to be had there.
void GameManager::RefreshCampOffers(MapLobby& camp) {
    using enum RewardOfferType;
    auto isReady = [](RewardOfferType offer) { return services.RewardOffers->IsReady(offer); };

    const Infomation& profile = *services.Progression;
    const bool hasPet = profile.tutorialPet == 1;  // the first one, who matters more than a gift
    const bool isGuided = services.Grid->selectedStage == 0 || profile.tutorialDie <= 1;
    Show(camp.campFireBallon, ADsBallon && !hasPet && !isGuided && (isReady(BonfireSummon) || isReady(GetExp)) && HasAvailableGachaPlayer());

    const bool hasBuffOffer = TreasureManager::IsUnlocked(ChestGift::Buff);
    Show(camp.chestBallon, ADsBallon && (isReady(PurchaseGold) || isReady(PurchaseCandle) || (hasBuffOffer && isReady(PurchaseBuff))));
    if (camp.chest && services.Grid->selectedStage > 0)
        if (auto animator = camp.chest->FindBelow<Animator>()) animator->SetInteger("Ready", isReady(PurchaseGold) + isReady(PurchaseCandle));
}
