#include "heroes/Player_KeyMaster.h"

#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(Player_KeyMaster);

void Player_KeyMaster::OnInit() {
    enemyKillCheckMap.clear();
    ultiDamagePlus = ultiDamageMinus = 0;
}

DamageTerms Player_KeyMaster::Damage() const { return {.flat = HasUltimateA() ? ultiDamagePlus : HasUltimateB() ? -ultiDamageMinus : 0}; }

// One of his ultimates rewards a room without a kill; the other takes its price for each kill.
void Player_KeyMaster::LeaveRoom(bool isForNextFloor) {
    if (!isForNextFloor) return;
    const Ref<Map> room = services.Grid->curMap;
    const int kills = std::exchange(enemyKillCount, 0);
    const bool isWave = services.Arcade->PlaysWaves();
    if (room->mapType != MapType::MapStage && !isWave) return;
    const bool isNew = std::ranges::find(enemyKillCheckMap, room) == enemyKillCheckMap.end();
    if (HasUltimateA() && isNew && !isWave) {
        enemyKillCheckMap.push_back(room);
        if (kills > 0) return;
        ++ultiDamagePlus;
        services.ObjectPools->PopFromPool(Particles::AttackUp, ThisObject().Position());
    } else if (HasUltimateB()) {
        const int left = AttackDamage - ultiDamageMinus - (isWave ? Data().attackDamage : 0);
        if (left > 0) ultiDamageMinus += isWave ? std::min(kills, left) : kills;  // a wave brings more of them than a room
        services.Game->stageKill += static_cast<int>(room->ghostList.size() + room->enemyList.size());
    }
}

namespace {

class Player_KeyMaster_Attack : public AttackOf<Player_KeyMaster> {
public:
    void SkillAttack(Character&) override {}

protected:
    // He opens the door ahead without a key.
    void CastSkill() override {
        const NodeRef ahead = hero->ThisNode->GetNode(hero->Direction());
        if (!ahead || services.Arcade->PlaysWaves()) return;
        const LockType most = hero->Level() >= 5 ? LockType::Gold : LockType::Bronze;
        if (const auto door = ahead->tile->Trigger<Door>(); door && !door->isKeyUnLock && door->lockType <= most) door->KeyUnLock();
    }
    void OnKill(Character&, const Blow&) override { if (hero->HasUltimateA() || hero->HasUltimateB()) ++hero->enemyKillCount; }
};

COMPONENT(Player_KeyMaster_Attack);

}  // namespace
