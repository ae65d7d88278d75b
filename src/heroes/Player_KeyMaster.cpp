#include "heroes/Player_KeyMaster.h"

#include "data/Infomation.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(Player_KeyMaster);

// One of his ultimates rewards a room without a kill; the other takes its price for each kill.
void Player_KeyMaster::LeaveRoom(bool isForNextFloor) {
    if (!isForNextFloor) return;
    const Ref<Map> room = services.Grid->curMap;
    const int kills = std::exchange(enemyKillCount, 0);
    if (room->mapType != MapType::MapStage) return;
    const bool isNew = std::ranges::find(enemyKillCheckMap, room) == enemyKillCheckMap.end();
    if (services.Progression->SelectedUltimateSkillA(playerType) && isNew) {
        enemyKillCheckMap.push_back(room);
        if (kills > 0) return;
        ++ultiDamagePlus;
        services.ObjectPools->PopFromPool(Particles::AttackUp, ThisObject().Position());
    } else if (services.Progression->SelectedUltimateSkillB(playerType)) {
        const int least = services.Arcade->IsWaveMode ? Data().attackDamage : 0;
        if (kills > 0 && AttackDamage - ultiDamageMinus > least) ultiDamageMinus += kills;
        services.Game->stageKill += static_cast<int>(room->ghostList.size() + room->enemyList.size());
    }
}
