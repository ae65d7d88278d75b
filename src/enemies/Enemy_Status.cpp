#include <cmath>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "characters/StackOrbitVisual.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/EnemyMove.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"

// What heroes and blessings leave on a monster. Frost, stone, stuns and fire can befall heroes as well: Character_Status.cpp.

// ---- Ink and frost make it slow, each stack for its own time: GetMoveSpeed counts them ----

void Enemy::Inked() { Start(SlowDown(&Enemy::inkEffectCount)); }
void Enemy::Frostbite() { Start(SlowDown(&Enemy::frostbiteEffectCount)); }

Routine Enemy::SlowDown(int Enemy::*stacks) {
    ++(this->*stacks);
    ShowSlowness();
    co_await Seconds(5);
    --(this->*stacks);
    ShowSlowness();
}

void Enemy::ShowSlowness() {
    isInked = inkEffectCount > 0;
    isFrostbite = frostbiteEffectCount > 0;
    ShowStatusTint();
}

float Enemy::Slowness() const {
    return std::pow(0.8f, static_cast<float>(inkEffectCount)) * std::pow(0.7f, static_cast<float>(frostbiteEffectCount));
}

// ---- Tokens of a vision mage ----

void Enemy::VisionToken() {
    if (visionToken >= 3) return;
    ++visionToken;
    Start(VisionTokenCoroutine());
}

Routine Enemy::VisionTokenCoroutine() {
    co_await Seconds(10);
    --visionToken;
    StackOrbitVisual::Refresh(visionTokenTransform, visionToken);
}

void Enemy::VisionErase() {
    Stop(NAME(VisionTokenCoroutine));
    visionToken = 0;
    StackOrbitVisual::Refresh(visionTokenTransform, 0);
}

void Enemy::VisionExplosion(Particles particle) {
    VisionErase();
    services.ObjectPools->PopFromPool(particle, ThisObject().Position());
}

// ---- Marks. A new one takes the old one's place, or that would end it too early. ----

void Enemy::SoulHunterMark(float seconds) {
    Stop(NAME(HunterMarkCheck));
    Start(HunterMarkCheck(seconds));
}

Routine Enemy::HunterMarkCheck(float seconds) {
    if (!hunterMark) co_return;
    hunterMark->SetActive(true);
    co_await Seconds(seconds);
    hunterMark->SetActive(false);
}

void Enemy::BackAttacked() {
    auto mark = [](Enemy& struck) {
        if (!struck.ExistHP()) return;  // by this blow
        struck.Stop(NAME_OF(Enemy, BackAttackedCheck));
        struck.Start(struck.BackAttackedCheck());
    };
    if (enemyType != MonsterType::WhiteKnightGeneral) return mark(*this);
    for (auto& general : services.Grid->curMap->enemyList)  // they bear it together
        if (general->enemyType == enemyType) mark(*general);
}

Routine Enemy::BackAttackedCheck() {
    IsBackAttacked = true;
    if (backAttackedMark) backAttackedMark->SetActive(true);
    co_await Seconds(10);
    IsBackAttacked = false;
    if (backAttackedMark) backAttackedMark->SetActive(false);
}

// ---- A push ----

void Enemy::ForceMove(const NodeRef& next) {
    const float speed = services.Buffs->Data().palmLeafFanMoveSpeed;
    if (speed <= 0 || services.Grid->IsAtHome() || IsNest() || !TryTransferNodeOccupancy(next)) return;
    if (thisEnemyMove) thisEnemyMove->StopMoveDie();
    ForceMoving = true;
    SortAt(next->position.y);
    const float way = Distance(ThisObject().Position(), next->position);
    // However the push ends, the monster can walk again.
    Tween::Move(ThisObject(), next->position, way / speed).SetEase(Ease::Linear).OnKill(this, [this] {
        ForceMoving = false;
        if (thisEnemyMove) thisEnemyMove->EndWalk();
        const bool flies = ThisObject().tag != "Enemy";  // bats and ghosts: they cross holes by themselves, too
        if (IsActiveAndEnabled() && !flies && ThisNode->tile->TileType == TileType::Empty) Drop();
    });
}

// ---- Harm that lasts: by what the hero holds, and where the monster is. Ten times a second, for all of it together. ----

namespace {

struct LastingHarm {
    bool (*isArmed)();
    bool (*reaches)(const Enemy& foe);
    float rate, pause;       // of the hero's damage; s
    bool isToken = false;    // it waits before its first blow, too, and whoever feels it flashes
};

std::array<LastingHarm, 3> LastingHarms() {
    const BuffData& data = HeldBlessings::Data();
    return {{
        {[] { return services.Game->selectedPlayerType == PlayerType::VisionMage && services.Progression->SelectedUltimateSkillA(PlayerType::VisionMage); },
         [](const Enemy& foe) { return foe.visionToken > 0; }, 0.3f, 1, true},
        {[] { return services.Buffs->Has(SynergyType::Icelord); },
         [](const Enemy& foe) {
             const NodeRef& hero = services.Game->CurPlayer()->ThisNode;
             return hero && foe.ThisNode && Distance(hero->position, foe.ThisNode->position) < 1.5f;  // at its corners, too
         },
         data.iceSynergyDamageRate, data.iceSynergyDamageTime},
        {[] { return services.Buffs->Has(SynergyType::SewerDemonKing); },
         [](const Enemy& foe) { return foe.ThisNode && foe.ThisNode->tile->TileType == TileType::Swamp; }, data.sewerDemonKingDamageRate, 1},
    }};
}

}  // namespace

void Enemy::EnsureStatusTicks() {
    if (statusTick || std::ranges::none_of(LastingHarms(), [](auto& harm) { return harm.isArmed(); })) return;
    harmWait = {1};  // tokens
    statusTick = TickBinding::Every(0.1f, *this, 0.1f);
}

void Enemy::LowFrequencyTick(float elapsedTime) {
    if (IsDisguised()) return;
    const auto harms = LastingHarms();
    for (std::size_t i = 0; i < harmWait.size() && ExistHP(); ++i) {
        const LastingHarm& harm = harms[i];
        if (!harm.isArmed()) continue;
        const bool isReached = harm.reaches(*this);
        harmWait[i] = harm.isToken && !isReached ? harm.pause : std::max(harmWait[i] - elapsedTime, 0.0f);
        if (harmWait[i] > 0 || !isReached) continue;
        const bool isGuarded = IsImmotal || !IsOpenAt(*this, ThisNode);
        if (!isGuarded || harm.isToken) harmWait[i] = harm.pause;
        if (isGuarded) continue;
        Hurt(*this, services.Buffs->Share(harm.rate));
        if (harm.isToken) Blink(0);
    }
}
