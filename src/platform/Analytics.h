#pragma once

#include "framework/Managers.h"

class Map;

// Reports of how the game is played, each as one event. But for the summons they are sent only while the device is online.
// Besides, it hands on what the ProgressionFunnel has recorded, some of it each second.
class Analytics : public Singleton<Analytics> {
public:
    void TutorialStepStarted(std::string_view tutorialName, int stepIndex, std::string_view stepName);
    void TutorialStepCompleted(std::string_view tutorialName, int stepIndex, std::string_view stepName);
    void TutorialSkipped(std::string_view tutorialName, int lastStepIndex);
    void TutorialAbandoned(std::string_view tutorialName, int lastStepIndex, std::string_view reason);
    void HeroSummoned(std::string_view summonType, std::string_view heroType, bool isNewHero);  // "Gold" or "AD"
    void StageProgressReached(std::string_view stageName, int floorLevel, int totalFloor);      // -1: unknown
    void EngagementTimeTracked(double sessionTime, double totalPlayTime);                       // s; -1: unknown
    void GameAbandoned(std::string_view lastStageName, int lastFloorLevel, double playTime);    // s
    void ItemPurchased(std::string_view itemType, std::string_view itemName, int itemCount, int cost, std::string_view currencyType);
    void RewardAdWatched(std::string_view adType, std::string_view rewardType);
    void EnemyKilled(std::string_view enemyType, std::string_view stageName, int floorLevel, bool isBoss);
    void BossDefeated(std::string_view bossType, std::string_view stageName, int floorLevel);
    void PlayerDied(std::string_view stageName, int floorLevel, std::string_view cause);
    void PlayerRevived(std::string_view reviveType, std::string_view stageName, int floorLevel);
    void ItemAcquired(std::string_view itemType, std::string_view itemName, int itemCount, std::string_view acquisitionMethod);
    void GameExit(const Ref<Map>& map);  // the player quits in this room, or in none

    void OnTick() override;
    void OnApplicationPause(bool isPaused) override;
    void OnApplicationQuit() override;

private:
    void FlushProgressionFunnel();
    double nextFunnelDispatch = 0;  // real time
};
