#include "enemies/Enemy.h"

#include "characters/Player.h"
#include "characters/StackOrbitVisual.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/EnemyData.h"
#include "data/MonsterTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/EnemyAttack.h"
#include "enemies/EnemyMove.h"
#include "enemies/MonsterTraits.h"
#include "engine/Tween.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/Infomation.h"
#include "meta/MonsterBookManager.h"
#include "meta/MysticManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

COMPONENT(Enemy);

void Read(Loading& loading, const Value& value, MonsterType& kind) { Read<MonsterType>(loading, value, kind); }

Enemy::Enemy() = default;

std::string Enemy::KnownAs() const { return std::string(Name(enemyType)) + (form.empty() ? "" : "_" + form); }
const EnemyData& Enemy::Data() const { return RecordOf<EnemyData>(record.empty() ? Name(enemyType) : record); }
bool Enemy::IsTrainingDummy() const { return enemyType == MonsterType::ScaryCrow; }
bool Enemy::IsDungeonMaster() const { return enemyType == MonsterType::Prince || enemyType == MonsterType::Princess; }
bool Enemy::HasBossBar() const { return isBoss || enemyType == MonsterType::GoldenGhoul; }
bool Enemy::IsNamed(const char* part) const { return ThisObject().name.find(part) != std::string::npos; }

// What can befall it is drawn for one as tall as a man. The bar over its head tells how tall it is itself.
static void FitSigns(const Enemy& enemy) {
    constexpr float feet = -0.38f, usualBar = 0.78f;  // units, from its middle
    if (!enemy.hpBarObject) return;
    const float bar = enemy.hpBarObject->LocalPosition().y, size = (bar - feet) / (usualBar - feet);
    auto put = [](Object& sign, float y) { sign.LocalPosition({sign.LocalPosition().x, y}); };
    auto cover = [&](Object& sign) {
        put(sign, feet + (sign.LocalPosition().y - feet) * size);
        sign.LocalScale(sign.LocalScale() * size);
    };
    for (auto& picture : {enemy.FrozenRenderer, enemy.StonedRenderer}) if (picture) cover(picture->ThisObject());
    for (auto& sign : {enemy.abyssBarrior, enemy.scar}) if (sign) cover(*sign);
    for (auto& sign : {enemy.stun, enemy.backAttackedMark, enemy.hunterMark, enemy.fuse, enemy.enemyBuff, enemy.enemyDebuff})
        if (sign) put(*sign, sign->LocalPosition().y + bar - usualBar);
}

void Enemy::OnCreated() {
    Character::OnCreated();
    if (thisRenderer && !thisRenderer->sprite) thisRenderer->sprite = "Monster_" + KnownAs();
    FitSigns(*this);
    Init();
}

// ---- The numbers of its kind, raised by where it lives ----

void Enemy::Init() {
    thisEnemy = this;
    const EnemyData& data = Data();
    const GameManager& game = *services.Game;
    const BuffDebuffManager& buffs = *services.Buffs;
    const bool isArcade = services.Arcade->PlaysArcade(), isAbyss = services.Grid->IsInAbyss();
    const int level = std::max<int>(services.Abyss->AbyssLevel, 0);

    float points = std::max((100 - buffs.HeartDiceHP) / 100 * static_cast<float>(data.hp), 1.0f) * game.EnemyHPRate;
    int damage = data.attackDamage;
    ShieldRate = data.shieldRate;
    if (!isAbyss && !isArcade) {
        points *= services.DungeonMaster->EnemyHPRate();
        ShieldRate += services.DungeonMaster->EnemyShieldRate();
        damage += services.DungeonMaster->EnemyAttackDamage();
    } else if (!isArcade) {
        const AbyssManager& abyss = *services.Abyss;
        if (services.Mystic) {
            points *= services.Mystic->EnemyHPRate;
            damage += services.Mystic->EnemyAttackDamage;
        }
        points *= abyss.AbyssLevelEnemyHPRate * static_cast<float>(level) + 1;
        damage = std::max(damage, 1) + level / abyss.abyssLevelEnemyAttackDamageStep * abyss.AbyssLevelEnemyAttackDamage;
    }
    MaxHP = hp = MyMath::CeilToInt(points);
    shield = data.shield;
    AttackDamage = std::max(damage, 1);
    FirstBlock = data.firstBlock && (isBoss || !buffs.BreaksGuards());
    MoveSpeed = data.moveSpeed;
    MoveDelay = data.moveDelayTime;
    Accuracy = data.accuracy;
    DefencedAttackRate = 0;
    AttackDelayTime = data.attackDelayTime;
    AttackDistance = data.fightDistance;
    thisEnemyMove = ThisObject().FindBelow<EnemyMove>();
    thisEnemyAttack = ThisObject().FindBelow<EnemyAttack>();
    HPChange();
    EnemyHPSetting();
}

// Who was wounded shows his life, and so does whom the book knows.
void Enemy::EnemyHPSetting() {
    const bool isTold = hp < MaxHP || MonsterBookManager::LevelOf(enemyType) > 0;
    if (hpBarObject && enemyType != MonsterType::GoldenGhoul) hpBarObject->SetActive(!isBoss && isTold);
    if (HasBossBar()) {
        if (!services.Ui->hud || !services.Ui->Hud().bossHPGauge) return;
        Slider& gauge = *services.Ui->Hud().bossHPGauge;
        gauge.Range(0, static_cast<float>(MaxHP));  // blessings change it, too
        Tween::Value(gauge, static_cast<float>(hp), 0.5f);
    } else {
        isBarDue = true;  // it may be hurt many times in a frame
    }
}

void Enemy::FollowWithBar() {
    if (!std::exchange(isBarDue, false) || !ExistHP() || !hpBarGauge) return;
    Tweens::Kill(*hpBarGauge);
    Tween::ScaleX(*hpBarGauge, static_cast<float>(hp) / static_cast<float>(MaxHP), 0.5f);
}

// ---- What it can do now ----

float Enemy::GetShieldRate() {
    if (services.Buffs->BreaksGuards() && !isBoss) return 0;
    return services.Buffs->Has(AlterType::GoblinClub) ? ShieldRate * 0.5f : ShieldRate;
}

// Some heroes are noticed only from nearby, but not by all.
static bool IsSneaking() {
    const PlayerType hero = services.Game->selectedPlayerType;
    return hero == PlayerType::KeyMaster || (hero == PlayerType::Theif && services.Progression->SelectedUltimateSkillB(hero));
}
static bool IsFooled(const Enemy& enemy) { return IsSneaking() && !enemy.isBoss && !TraitsOf(enemy.enemyType).isWatchful; }

int Enemy::GetTargettingDistance() {
    if (services.Arcade->PlaysWaves()) return 15;
    if (IsFooled(*this)) return 1;
    const int distance = Data().targettingDistance;
    return distance - (services.Buffs->Has(AlterType::GhostCloak) && distance > 1 ? 1 : 0);
}

int Enemy::GetAttackDistance() { return IsFooled(*this) ? 1 : AttackDistance; }

// The abyss makes them faster with each step of its levels.
static float AbyssRate(float perStep, int step, float most) {
    if (!services.Grid->IsInAbyss()) return 0;
    return std::min(perStep * static_cast<float>(services.Abyss->AbyssLevel / step), most);
}
static float MoveRate() {
    const AbyssManager& abyss = *services.Abyss;
    return AbyssRate(abyss.AbyssLevelEnemyMoveSpeedRate, abyss.abyssLevelEnemyMoveSpeedRateStep, abyss.AbyssLevelEnemyMoveSpeedMaxRate);
}

float Enemy::GetMoveSpeed() { return MoveSpeed * (1 + MoveRate()) * Slowness(); }
float Enemy::GetMoveDelay() { return MoveDelay * (1 - MoveRate()); }
float Enemy::GetAttackDelay() {
    const AbyssManager& abyss = *services.Abyss;
    const float rate = AbyssRate(abyss.AbyssLevelEnemyAttackSpeedRate, abyss.abyssLevelEnemyAttackSpeedRateStep, abyss.AbyssLevelEnemyAttackSpeedMaxRate);
    return AttackDelayTime * (1 - rate);
}

bool Enemy::IsAttackAble() const { return TraitsOf(enemyType).isHittable; }
bool Enemy::IsAttackAbleVision() const { return IsAttackAble(); }
bool Enemy::IsFrozenable() const { return TraitsOf(enemyType).isFrozenable; }

void Enemy::Direction(::Direction value) {
    Character::Direction(value);
    if (TraitsOf(enemyType).isRightHand && thisRenderer) thisRenderer->flipX = value == ::Direction::Left;
}

// ---- When it may act ----

bool Enemy::IsPlayRunning() const { return services.Game->FloorStart(); }
WaitFor Enemy::WaitWhileCrowdControlled() const { return While([this] { return !CanAct(); }); }

bool Enemy::EnsureAiTickStarted() { return isAiTickInitialized || (isAiTickInitialized = IsPlayRunning()); }

void Enemy::FrameTick(float deltaTime) {
    Character::FrameTick(deltaTime);
    FollowWithBar();
    if (visionToken > 0) StackOrbitVisual::Refresh(visionTokenTransform, ExistHP() ? visionToken : 0);
}
