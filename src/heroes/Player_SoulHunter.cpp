#include "heroes/Player_SoulHunter.h"

#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "engine/draw/SpriteRenderer.h"
#include "flow/ArcadeManager.h"
#include "heroes/Soul.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(Player_SoulHunter);
COMPONENT(Player_SoulHunter_Attack);

// ---- His souls ----

void Player_SoulHunter::SpawnSoul(Vec2 place) {
    if (HasUltimateA() && !Chance(50)) return;
    SpawnSoulPassive(place);
}

void Player_SoulHunter::SpawnSoulPassive(Vec2 place) {
    constexpr std::size_t most = 7;
    if (souls.size() >= most) {
        const Ref<Soul> weakest = Weakest();
        if (!weakest) return;
        weakest->Die(Soul::Death::MakesRoom);
    }
    if (const Ref<Soul> soul = PartOf<Soul>(services.ObjectPools->PopFromPoolSoul(place))) souls.push_back(soul);
}

Ref<Soul> Player_SoulHunter::Weakest() const {
    Ref<Soul> weakest;
    for (auto& soul : souls)
        if (soul->LifeCount > 0 && (!weakest || soul->LifeCount < weakest->LifeCount)) weakest = soul;
    return weakest;
}

float Player_SoulHunter::SoulDamageRate() const { return souls.size() < 4 && HasUltimateB() ? 2 : 1; }

void Player_SoulHunter::EnterRoom() { for (auto& soul : souls) soul->ComeAlong(); }

void Player_SoulHunter::OnDisabled() {
    Player::OnDisabled();
    if (services.ObjectPools) services.ObjectPools->PushAll(PoolCategory::Soul);
    souls.clear();
}

void Player_SoulHunter::FrameTick(float deltaTime) {
    Player::FrameTick(deltaTime);
    std::vector<int> lives;
    for (auto& soul : souls) lives.push_back(soul->LifeCount);
    std::ranges::sort(lives, std::greater());
    for (std::size_t i = 0; i < soulRemainTimeSlider.size(); ++i) {
        Object& bar = *soulRemainTimeSlider[i];
        bar.SetActive(i < lives.size());
        if (i >= lives.size()) continue;
        const int life = std::max(lives[i], 0);
        bar.LocalScale({std::min(static_cast<float>(life) / Soul::fullLife, 1.0f), 1});
        bar.FindBelow<SpriteRenderer>()->colour = Color::Hex(life > Soul::fullLife ? 0xa2ff47 : life > 10 ? 0x00afff : 0xff4e5c);
    }
}

// ---- His blows ----

void Player_SoulHunter_Attack::BeforeBlow(Character& target, Blow&) {
    const Ref<Enemy> foe = target.thisEnemy;
    if (foe && !foe->isBoss && !foe->IsYoung()) foe->SoulHunterMark(hero->hunterMarkTime);
}

void Player_SoulHunter_Attack::AfterSteal(Character& target, const Blow&) {
    if (target.thisEnemy && target.thisEnemy->isBoss && target.ExistHP() && Chance(10)) hero->SpawnSoulPassive(target.ThisObject().Position());
}

// ---- His skill: sideways one soul dies for the others, up or down he bleeds for all ----

const char* Player_SoulHunter_Attack::Lacks() const {
    if (hero->souls.empty()) return "SoulHunter_Lacks";
    return FeedsThem() && hero->HP() + hero->Shield() < 2 ? "LacksBlood" : nullptr;
}

void Player_SoulHunter_Attack::BeginSkill() {
    HeroAttack::BeginSkill();
    if (FeedsThem() && services.Grid->IsAtHome()) hero->thisAnimator->SetBool("Skill", false);
}

void Player_SoulHunter_Attack::CastSkill() {
    SoundManager& sound = *services.Sound;
    if (!FeedsThem()) {
        if (const Ref<Soul> weakest = hero->Weakest()) {
            weakest->Die(Soul::Death::Spent);
            for (auto& soul : hero->souls) soul->AttackSpeedUP();
        }
        return sound.PlayOneShotSFX(sound.soulAttackSpeedUpSFX);
    }
    if (!services.Grid->IsAtHome()) Sacrifice();
    for (auto& soul : hero->souls) {
        soul->LifeCount += hero->soulRemainLifePlus;
        services.ObjectPools->PopFromPool(Particles::Heal, soul->ThisObject().Position());
    }
    sound.PlayOneShotSFX(sound.soulTimeIncreaseSFX);
}

// It is no harm that he suffers: nothing keeps it from him.
void Player_SoulHunter_Attack::Sacrifice() {
    if (services.Arcade->PlaysRage()) {
        if (services.Grid->curMap->mapIndex == NeutralMap::LobbyStart) return;
        hero->SetShield(0);
        return SpendBlood(ArcadeManager::rageDamage, "Sacrifice");
    }
    const bool hasShield = hero->Shield() > 0;
    if (hasShield) hero->SetShield(hero->Shield() - 1);
    SpendBlood(hasShield ? 0 : 1, "Sacrifice");
}
