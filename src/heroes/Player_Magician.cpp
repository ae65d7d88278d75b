#include <numeric>

#include "characters/HeroAttack.h"
#include "characters/Projectile.h"
#include "characters/SkillCharge.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "framework/MyMath.h"
#include "heroes/FireballBehaviour.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

// The longer he charges, the greater his spell: a fireball, a wall of flames, meteors.
class Player_Magician : public Player {
public:
    Player_Magician() { skillDamageRate = 3; }  // one fells most of the first monsters, so that casting from afar pays
    float GetSkillTime() override { return GetSkillTime(skillMaxLevel); }
    float GetSkillTime(int level);                 // s, until his charge has reached it
    void SkillChargeEffect(int level);             // the spell circle of this one appears
    void SkillChargeEffectOff();

    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_Fireball});  // by skin
    FIELD(std::vector<Particles>, AttackSkinType, {Particles::FireBomb});
    FIELD(std::vector<Ref<SpriteRenderer>>, skillSpellCircleEffects, {});  // one for each level
    FIELD(float, chargeTimeFlameWall, 1);          // s, after what a fireball takes
    FIELD(float, chargeTimeMeteor, 1);             // s, after that
    FIELD(int, skillMaxLevel, 1);
    FIELD(bool, isSkillLv5, false);                // his spells set on fire
    FIELD(int, skillProjectileSpeed, 10);          // cells per second
    FIELD(int, subAttackCount, 1);                 // how many more each blow strikes
    FIELD(float, MeteorDamageRate, 5);
};

class Player_Magician_Attack : public AttackOf<Player_Magician> {
public:
    void Attack(Character& target, int damage) override;
    void OnSkillFire(Ref<Character>) override;
    void AimAround(const NodeRef& struck) override;
    void SkillChargeStart(Direction way) override;
    void SkillChargeEnd() override;
    ChargeSign ChargeGrows(float pressed, int& step, float& fill) override;
    bool CastsEarly() const override { return chargeLevel >= 1; }

protected:
    void CastSkill() override { spell = std::exchange(chargeLevel, 0); }

private:
    void Fireball();
    Routine FlameWallRoutine();
    Routine FlameWallTileRoutine(NodeRef cell);
    void MeteorTargeting();
    Routine Meteor(NodeRef cell);
    void Scorch(Enemy& foe, float rate);

    int chargeLevel = 0, spell = 0;                // reached by this charge; about to leave his staff
    std::vector<NodeRef> subAttackNodeList;        // his next blow strikes there, too
};

COMPONENT(Player_Magician);
COMPONENT(Player_Magician_Attack);

}  // namespace

// ---- His blow reaches others who stand beside him ----

void Player_Magician_Attack::AimAround(const NodeRef& struck) {
    const Node& at = *hero->ThisNode;
    subAttackNodeList.clear();
    for (const NodeRef& node : {at.GetRightNode(), at.GetLeftNode(), at.GetUnderNode(), at.GetUpperNode()})
        if (const Foe foe = FoeAt(node); node != struck && !foe.isCore && Lands(foe)) subAttackNodeList.push_back(node);
}

void Player_Magician_Attack::Attack(Character& target, int damage) {
    const Particles flash = hero->OfSkin(hero->AttackSkinType);
    std::vector<NodeRef> others = std::exchange(subAttackNodeList, {});
    Strike(target, {.damage = damage, .particle = flash});
    for (int left = hero->subAttackCount; left > 0 && !others.empty(); --left) {
        NodeRef& cell = Random::Of(others);
        if (const Foe foe = FoeAt(cell)) Strike(*foe.enemy, {.damage = hero->GetDamage(), .frenzyOrb = false, .iceSword = false, .pet = false, .sound = false, .particle = flash});
        else if (cell->tile->IsEmptyTile()) Show(flash, cell);
        std::swap(cell, others.back());
        others.pop_back();
    }
}

// ---- Up to three charges, one after another. The gauge fills for each of them. ----

float Player_Magician::GetSkillTime(int level) {
    const float after[] = {skillTime, chargeTimeFlameWall, chargeTimeMeteor};
    return level > 0 ? CalculateSkillTime(std::accumulate(after, after + level, 0.0f)) : 0;
}

void Player_Magician_Attack::SkillChargeStart(Direction way) {
    chargeLevel = 0;
    HeroAttack::SkillChargeStart(way);
}

void Player_Magician_Attack::SkillChargeEnd() {
    HeroAttack::SkillChargeEnd();
    hero->SkillChargeEffectOff();
}

ChargeSign Player_Magician_Attack::ChargeGrows(float pressed, int& step, float& fill) {
    ChargeSign sign = ChargeSign::None;
    if (step < hero->skillMaxLevel && pressed >= hero->GetSkillTime(step + 1)) {
        hero->SkillChargeEffect(step);
        chargeLevel = ++step;
        sign = chargeLevel == 3 ? ChargeSign::Full : ChargeSign::Level;
    }
    if (step < hero->skillMaxLevel) {
        const float begin = hero->GetSkillTime(step);
        fill = ChargeFill(pressed - begin, hero->GetSkillTime(step + 1) - begin);
    }
    return sign;
}

void Player_Magician::SkillChargeEffect(int level) {
    for (auto& circle : skillSpellCircleEffects) circle->ThisObject().LocalScale({1, 1});
    if (level < static_cast<int>(skillSpellCircleEffects.size())) Tween::Fade(*skillSpellCircleEffects[static_cast<std::size_t>(level)], 1, 0.4f);
}

void Player_Magician::SkillChargeEffectOff() {
    constexpr float seconds = 0.13f;
    for (auto& circle : skillSpellCircleEffects) {
        Tweens::Kill(*circle);
        Tween::Fade(*circle, 0, seconds);
        Tween::Scale(circle->ThisObject(), 1.4f, seconds).SetEase(Ease::OutSine);
    }
}

// ---- Spells ----

void Player_Magician_Attack::OnSkillFire(Ref<Character>) {
    switch (std::exchange(spell, 0)) {
    case 1: Fireball(); break;
    case 2: Start(FlameWallRoutine()); break;
    case 3: MeteorTargeting(); break;
    }
}

void Player_Magician_Attack::Fireball() {
    const auto ball = Shoot(hero->OfSkin(hero->SkillProjectilesType), hero->ThisNode, hero->Direction(),
                            {.damage = MyMath::CeilToInt(hero->skillDamageRate * static_cast<float>(hero->GetDamage())),
                             .speed = hero->skillProjectileSpeed, .accuracy = hero->Accuracy, .isOwn = true});
    if (auto fire = ball ? ball->Beside<FireballBehaviour>() : nullptr) fire->isSkillLv5 = hero->isSkillLv5;
    EndBlow();
}

// Past all rules of blows: it can't be blocked, and blessings don't hear of it.
void Player_Magician_Attack::Scorch(Enemy& foe, float rate) {
    HurtByEffect(foe, services.Buffs->Share(rate));
    if (hero->isSkillLv5) foe.Burn(hero->GetDamage(), 5);
}

static bool Burns(const NodeRef& cell) {
    if (!cell) return false;
    Tile& tile = *cell->tile;
    const auto somebody = tile.ActiveCharacter();
    return tile.TileType != TileType::Empty && !tile.IsBlockedTile() && !tile.IsDoor() && (!somebody || somebody->thisEnemy);
}

Routine Player_Magician_Attack::FlameWallRoutine() {
    const Ref<Map> room = services.Grid->curMap;
    const Direction way = hero->Direction();
    services.Sound->PlayOneShotSFX(services.Sound->flameWallSFX);
    std::vector<NodeRef> cells;
    for (NodeRef cell = hero->ThisNode->GetNode(way); Burns(cell); cell = cell->GetNode(way)) cells.push_back(cell);
    for (const NodeRef& cell : cells) {
        if (services.Grid->curMap != room) co_return;
        Start(FlameWallTileRoutine(cell));
        co_await Seconds(0.05);
    }
}

Routine Player_Magician_Attack::FlameWallTileRoutine(NodeRef cell) {
    const Ref<Map> room = services.Grid->curMap;
    for (int i = 0; i < 2 && services.Grid->curMap == room; ++i) {
        Show(Particles::FlameWall, cell);
        const Foe foe = FoeAt(cell);
        if (foe && !foe.isCore && !foe.enemy->IsSafeFromEffects() && foe.enemy->IsAttackAble()) {
            if (std::exchange(foe.enemy->FirstBlock, false)) ShowGuard(*foe.enemy);
            else Scorch(*foe.enemy, 2);
        }
        co_await Seconds(0.7);
    }
}

void Player_Magician_Attack::MeteorTargeting() {
    constexpr int reach = 5, most = 9;
    std::vector<NodeRef> cells;
    for (int kind : {Monsters, Ghosts, GhostKing}) {
        bool isFull = false;
        ForEachFoe(Around(hero->ThisNode, reach), [&](Enemy&, const NodeRef& place) {
            if (!isFull) cells.push_back(place);
            isFull = cells.size() >= most;
        }, kind);
    }
    for (const NodeRef& cell : cells) Start(Meteor(cell));
}

Routine Player_Magician_Attack::Meteor(NodeRef cell) {
    const Ref<Map> room = services.Grid->curMap;
    Show(Particles::Meteor, cell);
    co_await Seconds(1);
    if (services.Grid->curMap != room) co_return;
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    ForEachFoe(Around(cell, 1), [&](Enemy& foe, const NodeRef&) { Scorch(foe, hero->MeteorDamageRate); });
}
