#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// ---- How the body looks ----

void Character::RestoreDefaultRendererVisual() {
    if (!thisRenderer) return;
    thisRenderer->material = defaultMaterial;
    thisRenderer->colour = defaultColour;
}

void Character::WearMaterial(const MaterialRef& material) {
    defaultMaterial = material;
    ShowStatusTint();
}

void Character::ShowStatusTint() {
    if (!thisRenderer) return;
    const char* poisoned = thisPlayer ? "Sickened" : "Poisoned";
    const char* tint = isFrostbite ? "Frostbite" : isInked ? "Inked" : Fire ? "Burning" : IsPoison ? poisoned : nullptr;
    if (thisPlayer && thisPlayer->poisonDrops) thisPlayer->poisonDrops->SetActive(IsPoison);
    thisRenderer->material = tint ? Material::Named(tint) : defaultMaterial;
}

bool Character::IsFlashing() const { return thisRenderer && thisRenderer->material && thisRenderer->material->look == "Flat"; }

// ---- Flashes. Several may run at once; each sets and clears only its own flags. ----

constexpr BlinkType plainBlink() { return {white, 1, 3}; }

std::optional<BlinkType> Character::FindBlinkType(int index) const {
    const auto& types = thisPlayer ? services.Game->playerBlinkTypes : services.Game->enemyBlinkTypes;
    if (index < 0 || index >= static_cast<int>(types.size())) return std::nullopt;
    return types[static_cast<std::size_t>(index)];
}

static void Recoil(const Ref<Animator>& animator) { if (animator) animator->SetTrigger("Hurt"); }

void Character::Blink(int index) { if (ExistHP()) Recoil(thisAnimator), Start(BlinkCoroutine(index)); }
void Character::BlinkTrap(int index) { if (ExistHP()) Recoil(thisAnimator), Start(BlinkTrapCoroutine(index)); }
void Character::BlinkAll(int index) { if (ExistHP()) Start(BlinkAllCoroutine(index)); }

// The whole body in one colour. There are few, and hits many.
static MaterialRef FlashOf(Color colour) {
    static std::vector<std::pair<Color, MaterialRef>> made;
    static const AtStart reset(AtStart::ResetStatics, [] { made.clear(); });
    for (auto& [known, flash] : made) if (known == colour) return flash;
    const MaterialRef flash = Material::Named("Flat")->Copy();
    flash->Colour("_Color", colour);
    return made.emplace_back(colour, flash).second;
}

Routine Character::ShowFlashes(BlinkType type) {
    const float wait = type.time / static_cast<float>(2 * type.count - 1);
    MaterialRef flash = FlashOf(type.color);
    for (int i = 0; i < type.count; ++i) {
        if (i > 0) co_await Seconds(wait);
        if (i == 1) flash = FlashOf(type.color * Color{1, 1, 1, 0.4f});  // the first one hides the body, the others must not
        if (thisRenderer) thisRenderer->material = flash;
        co_await Seconds(wait);
        ShowStatusTint();
    }
}

Routine Character::BlinkCoroutine(int index) {
    IsBlink = true;
    auto type = FindBlinkType(index);
    if (type && thisPlayer && services.Buffs->Has(AlterType::PunchingBag)) type->time += services.Buffs->Data().punchingBagBlinkTimePlus;
    co_await ShowFlashes(type.value_or(plainBlink()));
    IsBlink = false;
}

Routine Character::BlinkTrapCoroutine(int index) {
    IsBlinkTrap = true;
    co_await ShowFlashes(FindBlinkType(index).value_or(plainBlink()));
    IsBlinkTrap = false;
}

// Starts only when it lasts longer than the one that runs; a plain one may do when the type's own does not.
Routine Character::BlinkAllCoroutine(int index) {
    auto outlasts = [this](const BlinkType& type) { return Clock::RealTime() + type.time > invulnerableUntil; };
    BlinkType type = FindBlinkType(index).value_or(plainBlink());
    if (!outlasts(type)) type = plainBlink();
    if (!outlasts(type)) co_return;
    const double end = invulnerableUntil = Clock::RealTime() + type.time;
    IsBlink = IsBlinkTrap = IsImmotal = isBlinkAll = true;
    co_await ShowFlashes(type);
    if (end < invulnerableUntil) co_return;  // a longer one has begun meanwhile
    IsBlink = IsBlinkTrap = IsImmotal = isBlinkAll = false;
}

// Of one that was cut off because the character was hidden for a while.
Routine Character::EndBlinkAll() {
    co_await Until([this] { return Clock::RealTime() >= invulnerableUntil; });
    IsImmotal = isBlinkAll = false;
}

// ---- Poison: who starts it keeps its handle, to stop it ----

Routine Character::Poison(int poisonDamage, float poisonTime) {
    while (ExistHP()) {
        co_await Until([] { return services.Game->FloorStart(); });
        IsPoison = true;
        ShowStatusTint();
        co_await Seconds(poisonTime);
        if (IsSafeFromEffects() || !ExistHP() || services.Grid->curMap->PlayerInSafeArea()) continue;
        if (thisPlayer && (thisPlayer->LivesOnOnePoint() || services.Grid->IsAtHome())) continue;  // it would be his death, whatever he does

        const int damage = services.Buffs->ContractOn ? 0 : poisonDamage;
        if (thisPlayer) {
            Harm(*thisPlayer, {.damage = damage, .cause = "AlterType_Poison", .guards = Guards::Flash});
        } else {
            Hurt(*this, damage);
            BlinkTrap(0);
        }
    }
    IsPoison = false;  // some rise again
    ShowStatusTint();
}

// ---- Fire: for monsters and heroes alike ----

bool Character::Burn(int damage, int ticks, float chance) {
    if (Fire || hp < 1 || chance <= static_cast<float>(Random::Range(0, 100)) || !IsActiveAndEnabled()) return false;
    Start(BurnOn(damage, services.Buffs->Has(AlterType::Supersaturation) ? services.Buffs->Data().supersaturationFireTickCount : ticks));
    return true;
}

Routine Character::BurnOn(int damage, int ticks) {
    Fire = true;
    ShowStatusTint();
    while (ticks > 0 && ExistHP()) {
        co_await Seconds(services.Buffs->Data().fireLoopTime);
        if (!ExistHP() || (thisEnemy && !thisEnemy->IsAttackAble())) break;
        if (IsSafeFromEffects()) continue;  // it burns the longer
        --ticks;
        Hurt(*this, damage);
        BlinkTrap(0);
        services.ObjectPools->PopFromPool(Particles::FireTick, ThisObject().Position());
    }
    Fire = false;
    ShowStatusTint();
}

// ---- Frozen, stunned, turned to stone: FrameTick ends them ----

bool Character::MayBeHeld() const { return ExistHP() && !IsImmotal && (!thisEnemy || thisEnemy->IsFrozenable()); }

void Character::HoldStill(std::string_view keptBool) {
    if (!thisAnimator) return;
    thisAnimator->speed = 0;
    for (const std::string& name : thisAnimator->BoolNames())
        if (name != keptBool && !(thisPlayer && name == "Charge")) thisAnimator->SetBool(name, false);  // his finger may still hold it
}

bool Character::Freeze(float seconds, const NodeRef& at) {
    if (!thisEnemy || !Frozenable || Frozen || seconds <= 0) return false;
    const bool isCore = at && at != ThisNode;
    if (isCore ? !ExistHP() || IsImmotal : !MayBeHeld()) return false;
    Frozen = true;
    FrozenTimer = seconds;
    HoldStill("Defence");  // who defends himself goes on with it
    if (FrozenRenderer) FrozenRenderer->ThisObject().SetActive(true);
    return true;
}

void Character::Thaw() {
    FrozenTimer = 0;
    Frozen = false;
    if (thisAnimator && !Stone && !Stun) thisAnimator->speed = 1;
    if (FrozenRenderer) FrozenRenderer->ThisObject().SetActive(false);
}

void Character::Release() {
    for (float* left : {&FrozenTimer, &StonedTimer, &StunTimer}) *left = std::min(*left, 0.001f);  // s
    ForceMoving = false;
}

bool Character::Daze(float seconds) {
    if (seconds <= 0 || !MayBeHeld() || (thisEnemy && IsBlinkTrap)) return false;
    Stun = true;
    StunTimer = seconds;
    HoldStill();
    ShowStun(true);
    return true;
}

bool Character::Petrify(float seconds) {
    if (seconds <= 0 || !MayBeHeld() || (thisEnemy && IsBlinkTrap)) return false;
    Stone = true;
    StonedTimer = seconds;
    HoldStill();
    if (thisPlayer && thisPlayer->thisPlayerAttack) thisPlayer->thisPlayerAttack->Target = nullptr;
    if (thisRenderer) thisRenderer->colour = services.Game->stonedColor;
    if (StonedRenderer) StonedRenderer->ThisObject().SetActive(true);
    services.Sound->PlayOneShotSFX(services.Sound->stonedSFX);
    return true;
}

// ---- The sword of black light ends what is weak enough ----

void Character::BlackLightSword(Vec2 position) {
    if (IsDead || IsImmotal) return;
    IsDead = true;
    if (hp <= 0) return;
    if (auto sword = services.ObjectPools->PopFromPool(Particles::BlackLightSword, position)) sword->SetParent(&ThisObject());
    Start(DamageBlackLightSword());
}

Routine Character::DamageBlackLightSword() {
    co_await Seconds(0.3);  // the sword comes down
    const NodeRef node = ThisNode;
    const Vec2 place = ThisObject().Position();
    if (hp > 0) Execute(*this);
    else services.Game->CurPlayer()->thisPlayerAttack->FoeExecuted();
    if (hp < 1) KillEffects(node, place);
}
