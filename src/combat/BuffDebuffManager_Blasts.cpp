#include "combat/BuffDebuffManager.h"

#include <optional>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/EnemyMove.h"
#include "enemies/MonsterTraits.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "framework/Logger.h"
#include "world/Box.h"
#include "world/Danger.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

using enum AlterType;
using S = SynergyType;

// Blasts around a cell, and what a death sets off.

// It flashes first: what its death sets off mustn't strike it again. True: it fell, or its shield broke.
static bool Blast(Enemy& foe, int damage) {
    const Pool pool(foe);
    foe.BlinkTrap(0);
    return Hurt(foe, damage) && pool.Points() < 1;
}

static void ShowImmortal(const Enemy& foe) {
    if (HeldBlessings::Hero().playerType != PlayerType::Dwarf) services.ObjectPools->PopFromPool(Particles::PerfectShield, foe.ThisObject().Position());
}

// ---- At once. Cells are passed as copies: a foe who dies of it may leave his own. ----

void BuffDebuffManager::Nova(NodeRef at, int damage, bool skipDynamiteCheck) {
    if (!at || damage < 1) return;
    Show(Particles::Nova, at, services.Sound->novaSFX);
    ForEachFoe(Around(at, 1), [&](Enemy& foe, const NodeRef& place) {
        if (place != at && Blast(foe, damage) && Has(Dynamite) && !skipDynamiteCheck) KillEffects(place, place->position);
    });
}

void BuffDebuffManager::PurpleNova(NodeRef at, int damage, bool skipDynamiteCheck) {
    if (!at || damage < 1) return;
    Show(Particles::PurpleNova, at, services.Sound->novaSFX);
    const Area near = Around(at, 1);
    ForEachFoe(Around(at, wholeRoom), [&](Enemy& foe, const NodeRef& place) {
        if (foe.IsImmotal) return ShowImmortal(foe);
        if (place == at || !near(*place) || !IsOpenAt(foe, place)) return;
        const bool isFelled = Blast(foe, damage);
        if (Chance(Data().purpleNovaIceRate)) foe.Freeze(3 * SnowFlowerRate);
        if (Chance(Data().purpleNovaFireRate)) foe.Burn(Share(Data().fireTickDamageRate), Data().fireTickCount);
        if (isFelled && Has(Dynamite) && !skipDynamiteCheck) KillEffects(place, place->position);
    }, AllFoes | AskNobody | Immortal);
}

void BuffDebuffManager::IceNova(NodeRef at) {
    Show(Particles::IceNova, at, services.Sound->novaSFX);
    bool isAnyFrozen = false;
    auto freeze = [&](Enemy& foe, const NodeRef& place) { isAnyFrozen |= foe.Freeze(3 * SnowFlowerRate, place); };
    ForEachFoe(Around(at, 1), freeze, Monsters | GhostKing | AskNobody | Flashing);
    ForEachFoe(Around(at, 1), freeze, Ghosts | AskNobody);
    if (isAnyFrozen) services.Sound->PlayOneShotSFX(services.Sound->frozenSFX);
}

// Breaks pots as well.
static void Bomb(Particles kind, const NodeRef& at, const Area& arms, int damage) {
    if (!at || damage < 1) return;
    services.ObjectPools->PopFromPool(kind, HeldBlessings::Hero().ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->novaSFX);
    for (const Ref<Object>& thing : std::vector(services.Grid->curMap->destroyObstacleList)) {
        const auto pot = thing && DestroyObstacle::IsPot(*thing) ? thing->Find<DestroyObstacle>() : nullptr;
        if (pot && pot->ThisNode && pot->ThisNode != at && arms(*pot->ThisNode)) BreakObstacle(*thing, pot->ThisNode);
    }
    ForEachFoe(arms, [&](Enemy& foe, const NodeRef& place) { if (place != at) Blast(foe, damage); });
}
void BuffDebuffManager::CrossBomb(NodeRef at, int damage) { Bomb(Particles::CrossBomb, at, RowAndColumn(at, 1), damage); }
void BuffDebuffManager::CrossBombX(NodeRef at, int damage) { Bomb(Particles::CrossBombX, at, Diagonals(at, 1), damage); }

void BuffDebuffManager::SurpriseBox() {
    bool isAnyStruck = false;
    ForEachFoe(Around(Hero().ThisNode, wholeRoom), [&](Enemy& foe, const NodeRef& place) {
        isAnyStruck = true;
        services.ObjectPools->PopFromPool(Particles::Thunder, place->position);
        Blast(foe, Share(Data().surpriseBoxDamageRate));
    });
    if (isAnyStruck) services.Sound->PlayOneShotSFX(services.Sound->lightningSFX);
}

// Pushes a monster a cell away from the attacker. From a corner, that is up or down if it can be.
void BuffDebuffManager::PalmLeafFan(Character& character, const NodeRef& attakerNode) {
    const Ref<Enemy> foe = character.thisEnemy;
    if (!foe || !foe->ThisNode || !attakerNode || foe->isBoss || !TraitsOf(foe->enemyType).isPushable) return;
    auto away = [](int own, int other) { return (own > other) - (own < other); };
    const int x = away(foe->ThisNode->x, attakerNode->x), y = away(foe->ThisNode->y, attakerNode->y);
    for (auto [dx, dy] : {std::pair{0, y}, {x, 0}}) {
        const NodeRef next = foe->ThisNode->GetNode(dx, dy);
        if (next && next->tile->IsMovableTileEnemy()) return foe->ForceMove(next);  // never its own cell: there it stands
    }
}

// ---- Each kill is another one ----

// While this runs, no other one strikes him.
static Routine Spare(Enemy& foe) {
    foe.IsBigBangDamaged = true;
    co_await Seconds(HeldBlessings::Data().bigbangBlinkTime);
    foe.IsBigBangDamaged = false;
}

static Routine Bang(NodeRef at, int damage) {
    co_await Seconds(0.1);
    Show(Particles::Bigbang, at, services.Sound->novaSFX);
    ForEachFoe(Around(at, 1), [&](Enemy& foe, const NodeRef& place) {
        if (foe.IsBigBangDamaged || !foe.ExistHP()) return foe.BlinkTrap(0);
        foe.Start(Spare(foe));
        Blast(foe, damage);
        if (!foe.ExistHP()) services.Buffs->BigBangNova(place, HeldBlessings::Hero().GetDamage());
    });
}

void BuffDebuffManager::BigBangNova(NodeRef at, int damage) {
    if (!at || damage < 1) return Logger::Warning("Invalid parameters for ExecuteBigBangNova", "CombatEffectManager");
    services.Grid->curMap->Start(Bang(at, damage));
}

// ---- A wick burns down on a monster, and it goes off: most die of it ----

static void GoOff(Enemy& bearer) {
    const BuffData& data = HeldBlessings::Data();
    const BuffDebuffManager& buffs = *services.Buffs;
    Player& hero = HeldBlessings::Hero();
    const NodeRef at = bearer.ThisNode;
    const Area near = Around(at, 1);
    Show(Particles::Nova, at, services.Sound->novaSFX);
    ForEachFoe(near, [&](Enemy& foe, const NodeRef& place) { if (place != at) Blast(foe, buffs.Share(data.bombWickDamageRate)); });
    if (hero.ThisNode != at && near(*hero.ThisNode) && !services.Grid->IsAtHome())  // there he tries it on a puppet
        Harm(hero, {.damage = buffs.ContractOn ? 0 : data.bombWickPlayerDamage, .cause = "AlterType_BombWick", .guards = Guards::Flash | Guards::Barrior});

    const bool isTough = bearer.isBoss || bearer.IsTrainingDummy() || bearer.enemyType == MonsterType::GoldenGhoul;
    if (!bearer.ExistHP()) return;
    if (!isTough) bearer.FinishOff();
    else if (bearer.IsImmotal) ShowImmortal(bearer);
    else Blast(bearer, buffs.Share(data.bombWickDamageRate));
}

// In his last moment he stays where he is, so that there is time to leave what is red.
static Routine BurnDown(Enemy& bearer) {
    constexpr float lastMoment = 0.7f;               // s
    struct Rooted {                                  // however it ends
        explicit Rooted(Enemy& bearer) : bearer(bearer), before(std::exchange(bearer.MoveDebuff, true)) {
            if (bearer.thisEnemyMove) bearer.thisEnemyMove->StopMove();
        }
        ~Rooted() { bearer.MoveDebuff = before; }
        Enemy& bearer;
        bool before;
    };
    bearer.fuse->SetActive(true);
    std::optional<Danger> danger;                    // goes with him
    std::optional<Rooted> rooted;
    NodeRef warned;
    for (float left = HeldBlessings::Data().bombWickTimer; left > 0 && bearer.ExistHP(); left -= Clock::delta) {
        if (left < lastMoment && !rooted) rooted.emplace(bearer);
        if (warned != bearer.ThisNode) danger.emplace(Around(warned = bearer.ThisNode, 1), left);
        co_await NextFrame;
    }
    bearer.fuse->SetActive(false);
    if (bearer.ExistHP()) GoOff(bearer);
}

void BuffDebuffManager::BombWick(Character& character) {
    const Ref<Enemy> foe = character.thisEnemy;
    if (foe && foe->fuse && !foe->fuse->ActiveSelf() && foe->ExistHP()) foe->Start(BurnDown(*foe));
}

// ---- What a death sets off ----

void BuffDebuffManager::SoulPiece() {
    for (Ways ways : {Ways::Straight, Ways::Slanting})
        Volley(Projectiles::Projectile_SoulPiece, Hero().ThisNode, ways, Hero().AttackDamage, Data().soulPieceSpeed);
}

void BuffDebuffManager::Execution() {
    std::vector<Ref<Enemy>> targets = services.Grid->curMap->enemyList;
    std::erase_if(targets, [](const Ref<Enemy>& foe) { return !foe || !IsExecutionTarget(*foe); });
    if (targets.empty()) return;
    Enemy& foe = *Random::Of(targets);
    services.ObjectPools->PopFromPool(Particles::Execution, foe.ThisObject().Position());
    ShowAtWork(S::Execution);
    Execute(foe);
}

// The hero has fallen, and takes others along.
void BuffDebuffManager::HeroFell() {
    const NodeRef here = Hero().ThisNode;
    if (!Has(Dynamite) || !here) return;
    if (!Has(Bigbang)) Nova(here, Share(Data().dynamiteDamage), true);  // else the death's own effects bring one
    KillEffects(here, here->position);
}
