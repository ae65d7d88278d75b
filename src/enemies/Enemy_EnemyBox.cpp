#include "enemies/Enemy_EnemyBox.h"

#include "enemies/SummonEnemy.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "framework/Logger.h"

COMPONENT(Enemy_EnemyBox);
COMPONENT(Enemy_ArcadeEnemyBox);

void Enemy_EnemyBox::OnEnabled() {
    if (!IsResumingFromMapSuspension()) remainingEnemyCount = maxEnemyCount;
    Enemy_Rooted::OnEnabled();
    EnsureStationaryBlockingTile();
}

bool Enemy_EnemyBox::Act() {
    if (remainingEnemyCount < 1) return false;
    if (enemyTypeList.empty()) {
        Logger::Error("EnemyBox에 소환 가능한 몬스터가 설정되지 않았습니다.", "Enemy_EnemyBox");
        Reject();
        return false;
    }
    if (CallMonster(PickByRate(enemyTypeList), FreeCellBeside(ThisNode, 2, Pick::ByChance))) {
        --remainingEnemyCount;
        thisAnimator->SetBool("Summon", true);
    }
    return true;
}

// ---- The arcade's ----

void Enemy_ArcadeEnemyBox::OnEnabled() {
    Monster::OnEnabled();
    auto& boxes = services.Arcade->arcadeWaveEnemyBoxList;
    if (EnsureStationaryBlockingTile() && boxes.size() < ArcadeManager::WaveEnemyBoxCount) boxes.push_back(this);
}

void Enemy_ArcadeEnemyBox::OnDisabled() {
    std::erase(services.Arcade->arcadeWaveEnemyBoxList, Ref(this));
    Monster::OnDisabled();
}

bool Enemy_ArcadeEnemyBox::Spawn(const ArcadeWaveData& wave) {
    const bool isElite = !wave.enemyBossTypeList.empty();
    const std::size_t count = std::min(wave.rate.size(), isElite ? wave.enemyBossTypeList.size() : wave.enemyTypeList.size());
    auto weight = [&](std::size_t i) { return std::max(wave.rate[i], 0.0f); };
    float total = 0;
    for (std::size_t i = 0; i < count; ++i) total += weight(i);
    if (total <= 0 || !ExistHP()) return false;
    float roll = Random::Range(0.0f, total);
    std::size_t chosen = 0;
    while (chosen + 1 < count && (roll -= weight(chosen)) > 0) ++chosen;
    const NodeRef cell = FreeCellBeside(ThisNode, 3, Pick::ByChance);
    return isElite ? CallMonster(wave.enemyBossTypeList[chosen], cell) : CallMonster(wave.enemyTypeList[chosen], cell, wave.Shard.at(chosen));
}
