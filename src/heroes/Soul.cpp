#include "heroes/Soul.h"

#include "bosses/Boss_Ghost.h"
#include "characters/Foes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "heroes/Player_SoulHunter.h"
#include "world/ObjectPoolManager.h"

COMPONENT(Soul);

void Soul::OnEnabled() {
    hero = services.Game->CurPlayer().As<Player_SoulHunter>();
    LifeCount = fullLife;
    isSpawned = isDying = false;
    attackTime = attackTimer = firstAttackTime;
    for (auto& skin : movements) skin->ThisObject().SetActive(false);
    movement = hero->OfSkin(movements);
    movement->ThisObject().SetActive(true);
    ChooseOffset();
    Draw();
    Start(Move());
}

void Soul::OnDisabled() { if (hero) std::erase(hero->souls, Ref(this)); }

// ---- Around him ----

Vec2 Soul::Goal() const { return hero->ThisObject().Position() + offset; }

Vec2 Soul::Side() const {
    const Vec2 way = ThisObject().Position() - hero->ThisObject().Position();
    return {way.x > 0 ? 1.0f : -1.0f, way.y > 0 ? 1.0f : -1.0f};
}

int Soul::CountNearer() const {
    const Vec2 centre = hero->ThisObject().Position();
    return static_cast<int>(std::ranges::count_if(hero->souls, [&](auto& other) {
        return other->Side() == Side() && Distance(other->ThisObject().Position(), centre) < Distance(ThisObject().Position(), centre);
    }));
}

void Soul::ChooseOffset() {
    auto part = [] { return Random::Range(0.3f, 1.0f); };
    side = Side();
    const Vec2 way{side.x * part(), side.y * part()};
    offset = way * (part() / way.Length());
}

void Soul::Draw() const {
    SpriteRenderer& picture = *movement->ThisObject().FindBelow<SpriteRenderer>();
    picture.sortingOrder = Character::DepthAt(ThisObject().Position().y) - static_cast<int>(Side().y);
    picture.flipX = Side().x > 0;
}

// Those of one side set off one after another, the nearest first.
Routine Soul::Move() {
    co_await Until([] { return services.Game->FloorStart(); });
    movement->Play("Spawn");
    co_await PlayedAnimation(movement, "Spawn");
    isSpawned = true;
    while (true) {
        while (Distance(ThisObject().Position(), Goal()) <= 0.6f) co_await Seconds(0.2);
        co_await Seconds(0.3 + 0.3 * CountNearer());
        ChooseOffset();
        for (float left; (left = Distance(ThisObject().Position(), Goal())) > 0.05f; co_await NextFrame) {
            if (side != Side()) ChooseOffset();
            const Vec2 place = ThisObject().Position();
            ThisObject().Position(place + (Goal() - place) * std::min(moveSpeed * Clock::delta / left, 1.0f));
            Draw();
        }
    }
}

void Soul::ComeAlong() {
    const Vec2 way{Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)};
    offset = way * (0.3f / std::max(way.Length(), 0.001f));
    ThisObject().Position(Goal());
    side = Side();
    Draw();
}

// ---- Its blows ----

bool Soul::MayStrike() const {
    const Map& room = *services.Grid->curMap;
    const ArcadeManager& arcade = *services.Arcade;
    const bool isFight = room.mapType == MapType::MapStage || room.mapType == MapType::MapBoss || room.mapType == MapType::MapSpecialEnemy;
    return services.Game->FloorStart() && isFight && room.mapIndex >= Int(NeutralMap::Total) && !room.PlayerInSafeArea() &&
           !(arcade.PlaysWaves() && !arcade.isWaveStageOnFight);
}

void Soul::OnTick() {
    buffImage->SetActive(attackTime < firstAttackTime || hero->SoulDamageRate() > 1);
    if (isDying) return;
    if (LifeCount < 1) return Die(Death::Spent);
    if (!MayStrike() || (attackTimer -= Clock::delta) > 0) return;
    attackTimer += attackTime;
    Strike();
}

Ref<Enemy> Soul::Nearest() const {
    const Vec2 place = ThisObject().Position();
    Ref<Enemy> nearest = NearestFoe(place, [&](const Enemy& foe) { return Distance(foe.ThisObject().Position(), place) <= attackDistance; });
    const auto core = services.Grid->curMap->ghostCore;
    const float way = core ? Distance(core->Ghost->ThisObject().Position(), place) : wholeRoom;
    return way <= attackDistance && (!nearest || way < Distance(nearest->ThisObject().Position(), place)) ? core->Ghost : nearest;
}

void Soul::Strike() {
    constexpr int price = 3;                 // of its life
    const Ref<Enemy> foe = Nearest();
    if (!foe || !foe->ExistHP()) return;
    const auto show = [place = foe->ThisObject().Position()](Particles kind) { services.ObjectPools->PopFromPool(kind, place); };
    movement->SetBool("Attack", true);
    show(Particles::PurpleFireBomb);
    LifeCount -= price;
    if (!Chance(hero->Accuracy)) return show(Particles::Miss);
    if (foe->IsImmotal) return show(Particles::PerfectShield);
    Hurt(*foe, MyMath::CeilToInt(hero->SoulDamageRate() * static_cast<float>(hero->GetDamage())));
}

void Soul::AttackSpeedUP() {
    Stop(NAME(SpeedUp));
    Start(SpeedUp());
}

Routine Soul::SpeedUp() {
    services.ObjectPools->PopFromPool(Particles::AttackUp, ThisObject().Position());
    attackTime = firstAttackTime / hero->soulAttackTimeRate;
    co_await Seconds(10);
    attackTime = firstAttackTime;
}

// ---- Its end ----

void Soul::Die(Death death) {
    if (std::exchange(isDying, true)) return;
    std::erase(hero->souls, Ref(this));
    StopRoutines();
    Start(DieCoroutine(death));
}

Routine Soul::DieCoroutine(Death death) {
    movement->Play("Die");
    co_await PlayedAnimation(movement, "Die");
    if (death == Death::Spent && hero->Level() >= 3 && hero->souls.empty()) {
        const Vec2 place = ThisObject().Position();
        hero->SpawnSoulPassive(place);
        if (hero->HasUltimateA())
            for (int i = 0; i < 2; ++i) hero->SpawnSoulPassive(place + Vec2{Random::Range(-0.2f, 0.2f), Random::Range(-0.2f, 0.2f)});
    }
    services.ObjectPools->PushToPool(&ThisObject());
}
