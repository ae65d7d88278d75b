#include "enemies/EnemyAttack.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "data/MonsterTypes.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/EnemyProjectile.h"
#include "engine/Animator.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(EnemyAttack);
COMPONENT(EnemyAttackHit);

EnemyAttack::EnemyAttack() = default;
EnemyAttackHit::EnemyAttackHit() = default;

void EnemyAttack::OnCreated() { isMelleType = !ThisObject().FindBelow<EnemyAttackFire>(); }

// ---- Does the blow meet him? ----

void EnemyAttackHit::OnCreated() { enemy = ThisObject().FindAbove<Enemy>(); }
void EnemyAttackHit::Hit() { OnHit(enemy->enemyType); }

void EnemyAttackHit::OnHit(MonsterType type) {
    if (!enemy->thisEnemyAttack || !CheckHit(type)) return;
    Harm(*services.Game->CurPlayer(), {.by = enemy});
    if (type == MonsterType::AbyssMaster) services.Sound->PlayOneShotSFX(services.Sound->bossAbyssMasterPiercingSFX);
}

bool EnemyAttackHit::CheckHit(MonsterType type) {
    ShowEffect(type);
    const Player& hero = *services.Game->CurPlayer();
    if (hero.IsBlink || hero.IsSafeFromEffects()) return false;
    return hero.ThisNode && std::ranges::find(enemy->AttackNode, hero.ThisNode) != enemy->AttackNode.end();
}

namespace {

enum class Where { Ahead, Own, Struck };  // Struck: on all that it meets, also when it was pushed away from there
struct BlowEffect {
    MonsterType type;
    Particles effect;
    Where where;
    bool turns = false;
    SoundClip SoundManager::*sound = nullptr;
};

const BlowEffect blowEffects[] = {
    {MonsterType::DarkKnightGeneral, Particles::DarkWave, Where::Ahead, false, &SoundManager::novaSFX},
    {MonsterType::VoidKnight, Particles::DarkWave, Where::Ahead, false, &SoundManager::novaSFX},
    {MonsterType::SlimeKing, Particles::DarkWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::Golem, Particles::StoneEdge, Where::Struck},
    {MonsterType::WhiteKnightGeneral, Particles::HolyExplosion, Where::Ahead, false, &SoundManager::novaSFX},
    {MonsterType::Prince, Particles::Piercing, Where::Ahead, true},
    {MonsterType::Princess, Particles::Piercing, Where::Ahead, true},
    {MonsterType::GaurdianLeftHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::GaurdianRightHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::PythonLeftHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::PythonRightHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::MightyGaurdianLeftHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::MightyGaurdianRightHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::AbyssBringer, Particles::AbyssSpear, Where::Struck},
    {MonsterType::DeathCage, Particles::AbyssWave, Where::Own, false, &SoundManager::enemyDeathCageAttackSFX},
    {MonsterType::AbyssMaster, Particles::AbyssMasterAttack, Where::Ahead, true},
    {MonsterType::MightyVoidKnight, Particles::MightyWave, Where::Ahead, false, &SoundManager::novaSFX},
    {MonsterType::ChaosGolem, Particles::AbyssEdge, Where::Struck}};

}  // namespace

void EnemyAttackHit::ShowEffect(MonsterType type) {
    auto row = std::ranges::find(blowEffects, type, &BlowEffect::type);
    if (row == std::end(blowEffects)) return;
    if (type == MonsterType::AbyssMaster && !enemy->thisAnimator->GetBool("Attack")) return;
    const NodeRef& own = enemy->ThisNode;
    if (!own) return;
    std::vector<NodeRef> cells;
    using enum Direction;
    const Direction facing = enemy->Direction();
    if (row->where == Where::Own) cells = {own};
    if (row->where == Where::Struck) std::ranges::copy_if(enemy->AttackNode, std::back_inserter(cells), [](const NodeRef& cell) { return !cell->tile->IsBlockedTile(); });
    if (row->where == Where::Ahead) cells = {own->GetNode((facing == Right) - (facing == Left), (facing == Up) - (facing == Down))};
    for (const NodeRef& cell : cells) {
        Ref<Object> effect = cell ? services.ObjectPools->PopFromPool(row->effect, cell->position) : nullptr;
        if (effect && row->turns) effect->Rotation(facing == Up ? 270.0f : facing == Down ? 90.0f : facing == Right ? 180.0f : 0.0f);
        if (effect && row->effect == Particles::Piercing)  // drawn two cells long
            effect->LocalScale({std::max(static_cast<float>(enemy->AttackNode.size()) / 2 - 0.25f, 0.5f), 1});
    }
    if (row->sound) services.Sound->PlayOneShotSFX((*services.Sound).*row->sound);
}
