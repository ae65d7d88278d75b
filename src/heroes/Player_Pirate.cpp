#include "characters/HeroAttack.h"
#include "characters/Lease.h"
#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "framework/MyMath.h"
#include "world/SoundManager.h"

namespace {

class Player_Pirate : public Player {
public:
    Player_Pirate() { skillDamageRate = 0.5f; }

    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_PirateSlug});          // by skin
    FIELD(std::vector<Particles>, ShellProjectilesType, {Particles::Shelling});
    FIELD(std::vector<Projectiles>, ShellFragmentsProjectilesType, {Projectiles::Projectile_PirateSlug});
    FIELD(int, SkillProjectilesSpeed, 10);           // cells per second
    FIELD(float, shellingDamageRate, 2);
    FIELD(float, shellingDelay, 1);                  // s, until the next one can be called from the same cell
    FIELD(int, fragments, 0);                        // into which a shell bursts
    FIELD(float, skillFragmentsDamageRate, 0.5f);
    FIELD(bool, hasNova, false);                     // it explodes instead
    FIELD(float, pirateNovaDamageRate, 3);
};

// His cannonball scars. A blow at one who is scarred calls down a shell, which scars again.
class Player_Pirate_Attack : public AttackOf<Player_Pirate> {
public:
    void OnSkillFire(Ref<Character>) override;
    void ShotHurts(Projectile& shot, Enemy& enemy) override;

protected:
    void CastSkill() override {}
    void BeforeBlow(Character& target, Blow& blow) override;

private:
    int Share(float rate) const { return MyMath::CeilToInt(rate * static_cast<float>(hero->GetDamage())); }
    void Scar(Enemy& enemy);
    Routine Shelling(NodeRef startNode);
    void Strike(const Foe& foe);
    void Burst(const NodeRef& cell);

    std::vector<Lease<Enemy>> scarEnemyList;
    std::vector<NodeRef> shellingDelayList;          // from where a shell was called just now
};

COMPONENT(Player_Pirate);
COMPONENT(Player_Pirate_Attack);

}  // namespace

void Player_Pirate_Attack::OnSkillFire(Ref<Character>) {
    Shoot(hero->OfSkin(hero->SkillProjectilesType), hero->ThisNode, hero->Direction(),
          {.damage = Share(hero->skillDamageRate), .speed = hero->SkillProjectilesSpeed, .accuracy = hero->Accuracy, .isOwn = true});
    EndBlow();
}

// ---- Scars ----

void Player_Pirate_Attack::Scar(Enemy& enemy) {
    std::erase_if(scarEnemyList, [&](const Lease<Enemy>& scarred) { return !scarred || &*scarred == &enemy; });
    scarEnemyList.emplace_back(enemy);
    if (enemy.scar) enemy.scar->SetActive(true);
}

void Player_Pirate_Attack::ShotHurts(Projectile& shot, Enemy& enemy) {
    const Projectiles kind = shot.projectilesType;
    if (kind == hero->OfSkin(hero->SkillProjectilesType) || kind == hero->OfSkin(hero->ShellFragmentsProjectilesType)) Scar(enemy);
}

// The shell falls even if this blow kills.
void Player_Pirate_Attack::BeforeBlow(Character& target, Blow&) {
    if (!target.ExistHP() || std::ranges::find(shellingDelayList, target.ThisNode) != shellingDelayList.end()) return;
    if (std::erase_if(scarEnemyList, [&](const Lease<Enemy>& scarred) { return scarred && &*scarred == &target; }) == 0) return;
    if (target.thisEnemy->scar) target.thisEnemy->scar->SetActive(false);
    Start(Shelling(target.ThisNode));
}

// ---- Shells ----

static Foe Aim(const NodeRef& from) {
    return KingOrNearest([&](const Enemy& foe, const Node& cell) {
        const TileType ground = cell.tile->TileType;
        const bool isReached = foe.ExistHP() && ground != TileType::Wall && ground != TileType::Empty;
        return isReached ? Distance(cell.position, from->position) : std::numeric_limits<float>::infinity();
    });
}

Routine Player_Pirate_Attack::Shelling(NodeRef startNode) {
    struct Call {                                    // however it ends, the cell is free for the next one
        Call(std::vector<NodeRef>& all, const NodeRef& from) : all(all), from(from) { all.push_back(from); }
        ~Call() { std::erase(all, from); }
        std::vector<NodeRef>& all;
        NodeRef from;
    } const call(shellingDelayList, startNode);

    co_await NextFrame;                              // the blow that called it has ended
    const Ref<Map> room = services.Grid->curMap;
    const Foe foe = Aim(startNode);
    const Lease<Enemy> victim = foe ? Lease<Enemy>(*foe.enemy) : Lease<Enemy>();
    if (foe) Show(hero->OfSkin(hero->ShellProjectilesType), foe.cell);
    co_await Seconds(0.25);
    if (foe && services.Grid->curMap == room) {
        services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
        if (victim) Strike(foe);
        Burst(foe.cell);
    }
    for (double until = Clock::time + hero->shellingDelay; Clock::time < until && services.Grid->curMap == room && startNode->tile->ActiveCharacter();)
        co_await NextFrame;
}

void Player_Pirate_Attack::Strike(const Foe& foe) {
    Enemy& enemy = *foe.enemy;
    if (!FeelsEffects(enemy) || !IsOpenAt(enemy, foe.cell)) return;
    Scar(enemy);
    const NodeRef place = enemy.ThisNode;
    const Vec2 position = enemy.ThisObject().Position();
    HurtByEffect(enemy, Share(hero->shellingDamageRate));
    if (!enemy.ExistHP()) KillEffects(place, position);
}

void Player_Pirate_Attack::Burst(const NodeRef& cell) {
    if (hero->fragments > 0 && hero->hasNova) {
        ForEachFoe(Around(cell, 1), [&](Enemy& foe, const NodeRef& place) { if (place != cell) Scar(foe); });
        services.Buffs->Nova(cell, Share(hero->pirateNovaDamageRate * hero->skillFragmentsDamageRate));
        return;
    }
    constexpr float turns[] = {45, 225, 135, 315, 0, 90, 180, 270};
    for (int i = 0; i < hero->fragments; ++i)
        Shoot(hero->OfSkin(hero->ShellFragmentsProjectilesType), cell, Direction::Up, {.damage = Share(hero->skillFragmentsDamageRate), .turn = turns[i]});
}
