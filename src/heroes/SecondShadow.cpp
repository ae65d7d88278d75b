#include "heroes/SecondShadow.h"

#include "characters/Foes.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/GameManager.h"

COMPONENT(SecondShadow);

void SecondShadow::OnEnabled() {
    const Player& hero = *services.Game->CurPlayer();
    picture->sprite = hero.thisRenderer->sprite;
    picture->sortingOrder = Character::DepthAt(ThisObject().Position().y);
    movement->SetController(hero.thisAnimator->controller);
    movement->SetFloat("AttackSpeed", hero.thisAnimator->GetFloat("AttackSpeed"));
    SetDirection(hero.Direction());
    cell = services.Grid->GetNode(ThisObject().Position());
    aim = nullptr;
}

void SecondShadow::OnDisabled() { if (services.Buffs->SecondShadow == Ref(this)) services.Buffs->SecondShadow = nullptr; }

void SecondShadow::SetDirection(Direction way) {
    picture->flipX = way == Direction::Right;
    movement->SetFloat("Direction", static_cast<float>(Int(way)));
}

void SecondShadow::ShadowAttack(const NodeRef& at) {
    std::vector<Direction> ways;  // to foes
    for (Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right}) {
        const NodeRef beside = cell->GetNode(way);
        if (!FoeAt(beside)) continue;
        if (beside == at) ways.clear();
        ways.push_back(way);
        if (beside == at) break;
    }
    aim = nullptr;
    if (!ways.empty()) {
        const Direction way = Random::Of(ways);
        aim = cell->GetNode(way);
        SetDirection(way);
    }
    movement->SetBool("Attack", true);
}

void SecondShadow::Hit() {
    const Foe foe = FoeAt(std::exchange(aim, nullptr));
    if (!foe || !foe.enemy->ExistHP() || !IsOpenAt(*foe.enemy, foe.cell)) return;
    cut->ThisObject().Position(foe.cell->position);
    cut->Play();
    HurtByEffect(*foe.enemy, HeldBlessings::Hero().GetDamage());
}

void SecondShadow::ShadowNinjaAttack() {
    movement->SetBool("Attack", true);
    const BuffDebuffManager& buffs = *services.Buffs;
    Volley(Projectiles::Projectile_Shuriken, cell, Ways::Straight, buffs.Share(buffs.Data().shadowNinjaProjectilesDamageRate));
}

void ShadowStrikes(const Player& hero, const NodeRef& at) {
    const auto shadow = services.Buffs->SecondShadow;
    if (!shadow) return;
    shadow->SetDirection(hero.Direction());
    if (services.Buffs->Has(AlterType::SecondShadow)) shadow->ShadowAttack(at);
}
