#include "characters/Hits.h"

#include "characters/HeroAttack.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "meta/MonsterBookManager.h"
#include "world/Box.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

bool Chance(float percent) { return Random::Range(0.0f, 100.0f) < percent; }

void ShowNumber(const Character& victim, int damage, DamageTarget kind) {
    if (services.Game->IsDisplayDMG()) services.ObjectPools->PopFromPoolDamagetext(WoundOf(victim), damage, kind);
}

void Pool::Take(int damage) const {
    if (isShield) owner.Shield(owner.Shield() - damage);
    else owner.HP(owner.HP() - damage);
}

void Pool::Settle() const {
    if (Points() >= 0) return;
    if (isShield) owner.SetShield(0);
    else owner.SetHP(0);
}

bool Hurt(Character& victim, int damage) {
    const Pool pool(victim);
    if (pool.Points() < 1) return false;
    pool.Take(damage);
    pool.Settle();
    return true;
}

int BookBonus(const Character& victim) {
    return victim.thisEnemy && MonsterBookManager::LevelOf(victim.thisEnemy->enemyType) == MonsterBookManager::highestLevel && !services.Buffs->ContractOn;
}

void StealLife(Player& hero, Vec2 victim) {
    if (Chance(hero.GetVampireRate()) && hero.ExistHP() && hero.HP() < hero.GetMaxHP()) DrinkLife(hero, victim);
}

void DrinkLife(Player& hero, Vec2 victim) {
    Give(hero, {.heal = 1});
    services.ObjectPools->PopFromPool(Particles::Vampire, victim);
    services.Sound->PlayOneShotSFX(services.Sound->getHeartSFX);
}

bool BreakObstacle(Object& thing, const NodeRef& node, Breaks breaks) {
    const bool isPot = DestroyObstacle::IsPot(thing);
    const bool isStone = DestroyObstacle::IsStone(thing) && (breaks == Breaks::Stones || services.Buffs->Has(AlterType::Hammer));
    const auto obstacle = thing.Find<DestroyObstacle>();
    if (!(isPot || isStone) || !obstacle || !node || node->tile->TileTrigger != TileTrigger::Obstacle) return false;
    auto& sound = *services.Sound;
    sound.PlayOneShotSFX(isPot ? sound.potBreakSFX : sound.stoneBreakSFX);
    node->tile->SetTrigger(TileTrigger::Empty, nullptr);  // first, so that what falls out can lie there
    obstacle->ItemDrop();
    services.ObjectPools->PopFromPool(Particles::StoneBreak, node->position);
    return true;
}

void Execute(Character& victim) {
    victim.FinishOff();
    if (victim.thisEnemy && victim.thisEnemy->enemyType == MonsterType::WhiteKnightGeneral)  // the others fall with him
        for (const Ref<Enemy>& foe : std::vector(services.Grid->curMap->enemyList))
            if (foe && foe->enemyType == MonsterType::WhiteKnightGeneral) foe->FinishOff();
    services.Game->CurPlayer()->thisPlayerAttack->FoeExecuted();
}

void ThrowSpear() {
    auto& buffs = *services.Buffs;
    if (buffs.Has(SynergyType::JavelinBombSpear)) buffs.JavelinBombSpear();
    else if (buffs.Has(AlterType::JavelinSpear)) buffs.JavelinSpear();
}

void KillEffects(const NodeRef& node, Vec2 place) {
    auto& buffs = *services.Buffs;
    if (buffs.Has(AlterType::Bigbang) && node) buffs.BigBangNova(node, services.Game->CurPlayer()->GetDamage());
    if (buffs.Has(AlterType::SoulCage) || buffs.Has(SynergyType::SoulExplosion)) buffs.SoulCageActive(place);
    if (buffs.Has(SynergyType::SoulExplosion)) buffs.SoulPiece();
    if (buffs.Has(SynergyType::Execution) && Chance(buffs.Data().executionRate)) buffs.Execution();
}
