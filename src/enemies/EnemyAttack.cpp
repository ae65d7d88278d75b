#include "enemies/EnemyAttack.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/ArtifactData.h"
#include "data/BuffData.h"
#include "data/Infomation.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactManager.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

COMPONENT(EnemyAttack);
COMPONENT(EnemyAttackHit);

EnemyAttack::EnemyAttack() = default;
EnemyAttackHit::EnemyAttackHit() = default;

// ---- The hit ----

void EnemyAttack::OnCreated() {
    enemy = Beside<Enemy>();
    isMelleType = bool(ThisObject().FindBelow<EnemyAttackHit>());
}

void EnemyAttack::Attack(Vec2 attackerPosition) { Attack(attackerPosition, enemy->GetDamage()); }
void EnemyAttack::Attack(Vec2 attackerPosition, int damage) { Resolve(damage, &attackerPosition); }
void EnemyAttack::Attack() { AttackNoGuard(enemy->GetDamage()); }

void EnemyAttack::Resolve(int damage, const Vec2* attacker) {
    Player& hero = *services.Game->CurPlayer();
    if (hero.IsBlink || hero.IsBlinkTrap || hero.IsImmotal) return;
    const BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    if (buffs.Has(AlterType::BloodstainedDagger)) damage *= data.bloodstainedDaggerReceivedDamage;
    if (buffs.Has(AlterType::HolyShield)) {
        damage = std::max(MyMath::CeilToInt(data.holyShieldfixedDamageRate * static_cast<float>(damage)), 1);
        if (auto light = services.ObjectPools->PopFromPool(Particles::Barrior, hero.ThisObject().Position())) light->SetParent(&hero.ThisObject());
    }
    if (buffs.ContractOn || buffs.UnequalTreatyOn) damage = 0;
    if ((attacker && hero.Guards(*attacker, damage)) || IsBlocked(damage)) return;
    ++services.Game->stageMistake;
    if (!hero.ExistHP()) return;
    Hurt(damage);
    React(damage);
}

bool EnemyAttack::IsBlocked(int damage) {
    Player& hero = *services.Game->CurPlayer();
    BuffDebuffManager& buffs = *services.Buffs;
    auto show = [&](Particles effect) {
        services.ObjectPools->PopFromPool(effect, hero.ThisObject().Position());
        services.Sound->PlayOneShotSFX(services.Sound->shieldSFX);
    };
    if (Chance(hero.GetShieldRate())) {
        show(Particles::Shield);
        if (buffs.ThornShieldRate > 0) Reflect(damage * buffs.Data().thornShieldReflectDamage);
        buffs.CheckAthenaShieldEffect();
        if (buffs.Has(SynergyType::SoulShield)) buffs.SoulPiece();
        if (buffs.Has(SynergyType::Propolis)) buffs.Propolis();
        return true;
    }
    if (!hero.SpendBarrior(damage)) return false;
    show(Particles::PerfectShield);
    return true;
}

void EnemyAttack::Hurt(int damage) {
    Player& hero = *services.Game->CurPlayer();
    services.Progression->BeHit = Name(enemy->enemyType);
    hero.attackedEnemy = enemy;
    ::Hurt(hero, damage);
    if (services.Game->selectedPlayerType != PlayerType::BloodMage || hero.HP() < 1) return;
    hero.HP(hero.HP() - MyMath::RoundToInt(static_cast<float>(damage) * 0.5f));  // his blood flows easily, past the shield too
    if (hero.HP() < 0) hero.SetHP(0);
}

void EnemyAttack::Reflect(int damage) {
    if (isMelleType && enemy && enemy->IsAttackAble() && enemy->enemyType != MonsterType::Arc) services.Buffs->Reflect(*enemy, damage);
}

void EnemyAttack::React(int damage) {
    Player& hero = *services.Game->CurPlayer();
    BuffDebuffManager& buffs = *services.Buffs;
    const BuffData& data = buffs.Data();
    if (!hero.ExistHP()) return;
    hero.Blink(0);
    if (isMelleType && enemy) enemy->BlowLanded();
    if (buffs.Has(AlterType::Thorn)) Reflect(damage * data.thornReflectRate);
    const ArtifactManager& artifacts = *services.Artifacts;
    const bool isArcade = services.Arcade->IsArcadeMode;
    if (artifacts.isArtifact2 && !isArcade && Chance(artifacts.artifactReflectRate)) Reflect(damage * RecordOf<ArtifactData>().artifact2ReflectDamageRate);
    if (!enemy) return;
    buffs.EnemyAttack(*enemy);
    if (auto pet = services.Game->CurPet()) pet->Damaged();
}

// ---- Does the blow meet him? ----

void EnemyAttackHit::OnCreated() { enemy = ThisObject().FindAbove<Enemy>(); }
void EnemyAttackHit::Hit() { OnHit(enemy->enemyType); }

void EnemyAttackHit::OnHit(MonsterType type) {
    if (!enemy->thisEnemyAttack || !CheckHit(type)) return;
    enemy->thisEnemyAttack->Attack(enemy->ThisObject().Position());
    if (type == MonsterType::AbyssMaster) services.Sound->PlayOneShotSFX(services.Sound->bossAbyssMasterPiercingSFX);
}

bool EnemyAttackHit::CheckHit(MonsterType type) {
    ShowEffect(type);
    const Player& hero = *services.Game->CurPlayer();
    if (hero.IsBlink || hero.IsBlinkTrap || hero.IsImmotal) return false;
    return hero.ThisNode && std::ranges::find(enemy->AttackNode, hero.ThisNode) != enemy->AttackNode.end();
}

namespace {

enum class Where { Ahead, Own, Beside, Cross };  // Cross: two cells far in each direction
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
    {MonsterType::Golem, Particles::StoneEdge, Where::Beside},
    {MonsterType::WhiteKnightGeneral, Particles::HolyExplosion, Where::Ahead, false, &SoundManager::novaSFX},
    {MonsterType::Prince, Particles::Piercing, Where::Ahead, true},
    {MonsterType::Princess, Particles::Piercing, Where::Ahead, true},
    {MonsterType::GaurdianLeftHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::GaurdianRightHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::PythonLeftHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::PythonRightHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::MightyGaurdianLeftHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::MightyGaurdianRightHand, Particles::ShockWave, Where::Own, false, &SoundManager::novaSFX},
    {MonsterType::DeathCage, Particles::AbyssWave, Where::Own, false, &SoundManager::enemyDeathCageAttackSFX},
    {MonsterType::AbyssMaster, Particles::AbyssMasterAttack, Where::Ahead, true},
    {MonsterType::MightyVoidKnight, Particles::MightyWave, Where::Ahead, false, &SoundManager::novaSFX},
    {MonsterType::ChaosGolem, Particles::AbyssEdge, Where::Cross}};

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
    if (row->where == Where::Ahead) cells = {own->GetNode((facing == Right) - (facing == Left), (facing == Up) - (facing == Down))};
    for (int far = 1; far <= (row->where == Where::Beside ? 1 : row->where == Where::Cross ? 2 : 0); ++far)
        for (auto [dx, dy] : {std::pair{0, far}, {0, -far}, {-far, 0}, {far, 0}})
            if (NodeRef node = own->GetNode(dx, dy); node && !node->tile->IsBlockedTile()) cells.push_back(node);
    for (const NodeRef& cell : cells) {
        Ref<Object> effect = cell ? services.ObjectPools->PopFromPool(row->effect, cell->position) : nullptr;
        if (effect && row->turns) effect->Rotation(facing == Up ? 270.0f : facing == Down ? 90.0f : facing == Right ? 180.0f : 0.0f);
    }
    if (row->sound) services.Sound->PlayOneShotSFX((*services.Sound).*row->sound);
}
