#include "characters/HeroAttack.h"

#include "characters/PlayerMove.h"
#include "characters/SwipeDetector.h"
#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "world/SoundManager.h"

COMPONENT(HeroAttack);

HeroAttack::HeroAttack() = default;

void HeroAttack::OnCreated() { hero = ThisObject().FindAbove<Player>(); }

// All heroes hear the same input; only the enabled skin of the current one is enabled.
void HeroAttack::OnEnabled() {
    SwipeDetector::OnSkillChargeStart.Add(this, &HeroAttack::SkillChargeStart);
    SwipeDetector::OnSkillChargeEnd.Add(this, &HeroAttack::SkillChargeEnd);
    SwipeDetector::OnSkillActive.Add(this, &HeroAttack::SkillAcitve);
    if (auto relay = Beside<PlayerAttackHit>()) {
        relay->HitEvent.Add(this, &HeroAttack::OnHit);
        relay->SkillHitEvent.Add(this, &HeroAttack::OnSkillHit);
    }
    if (auto relay = Beside<PlayerAttackFire>()) {
        relay->FireEvent.Add(this, &HeroAttack::OnFire);
        relay->SkillFireEvent.Add(this, &HeroAttack::OnSkillFire);
    }
}

void HeroAttack::OnDisabled() {
    SwipeDetector::OnSkillChargeStart.Remove(this, &HeroAttack::SkillChargeStart);
    SwipeDetector::OnSkillChargeEnd.Remove(this, &HeroAttack::SkillChargeEnd);
    SwipeDetector::OnSkillActive.Remove(this, &HeroAttack::SkillAcitve);
    if (auto relay = Beside<PlayerAttackHit>()) {
        relay->HitEvent.Remove(this, &HeroAttack::OnHit);
        relay->SkillHitEvent.Remove(this, &HeroAttack::OnSkillHit);
    }
    if (auto relay = Beside<PlayerAttackFire>()) {
        relay->FireEvent.Remove(this, &HeroAttack::OnFire);
        relay->SkillFireEvent.Remove(this, &HeroAttack::OnSkillFire);
    }
    FinishSkill();
}

// ---- Blows ----

void HeroAttack::OnHit(Ref<Character> target) {
    if (target != Ref<Character>(hero)) Attack(*target, hero->GetDamage());  // some skills aim at the hero himself
}

void HeroAttack::OnSkillHit(Ref<Character> target) { SkillAttack(*target); }

bool HeroAttack::Lands(const Foe& foe) const {
    if (foe.isCore) return !foe.Guards() && foe.enemy->ExistHP();
    return foe && foe.cell->tile->IsAttackableTile(hero->ThisNode, attackCheckLayer, hero->Accuracy);
}

void HeroAttack::Strike(Character& target, const Blow& blow) {
    ::Strike(*hero, target, blow, *this);
    EndBlow();
}

void HeroAttack::EndBlow() {
    hero->LeaveHiding();
    Target = nullptr;
}

// ---- The skill ----

void HeroAttack::SkillChargeStart(Direction dir) {
    services.Sound->PlayOneShotSFX(services.Sound->playerSkillCharge, hero->playerType);
    hero->Direction(dir);
    hero->thisAnimator->SetBool("Charge", true);
}

void HeroAttack::SkillChargeEnd() { hero->thisAnimator->SetBool("Charge", false); }

void HeroAttack::SkillAcitve() {
    if (const char* missing = Lacks()) return hero->Say(services.Strings->GetString(missing));
    services.Sound->PlayOneShotSFX(services.Sound->playerSkill, hero->playerType);
    Start(Skill());
}

Routine HeroAttack::Skill() {
    if (!PaySkill()) co_return;
    services.Achievements->AchieveCountAdd(Achieve::UseSkillCount, 1);
    isCasting = true;
    const int cast = ++casts;
    Target = nullptr;  // of a blow that never landed
    hero->thisPlayerMove->StopActionLockRoutines();  // they would free him too early
    const bool hasLanded = std::exchange(hero->isMoveable, false);  // a step would call the skill off
    BeginSkill();
    if (hasLanded && BreaksOff() && hero->thisAnimator->IsState("Skill")) hero->thisAnimator->Play("Skill");
    CastSkill();
    if (ThrowsSpear() == Spear::AtOnce) ThrowSpear();
    co_await PlaySkill();
    if (ThrowsSpear() == Spear::Last) ThrowSpear();
    if (!EndsWithAnimation() && cast == casts) FinishSkill();
}

void HeroAttack::BeginSkill() {
    hero->isAttackable = false;
    hero->thisAnimator->SetBool("Skill", true);
}

void HeroAttack::CastSkill() { Target = TargetAhead(); }

// The quickest are ready for more before their skill has struck.
Routine HeroAttack::PlaySkill() {
    co_await Seconds(hero->GetAttackDelay());
    co_await While([this] { return !hero->isMoveable && hero->thisAnimator->IsState("Skill"); });
}

void HeroAttack::EndSkill() { hero->isAttackable = true; }

void HeroAttack::FinishSkill() {
    if (!std::exchange(isCasting, false)) return;
    hero->isMoveable = true;
    EndSkill();
}

// Some are so large that they never stand in the middle of it.
bool HeroAttack::IsMetOnItsWay(const Enemy& foe) const {
    using enum MonsterType;
    const MonsterType type = foe.enemyType;
    return type == Gaurdian || type == MightyGaurdian || type == Python || type == AbyssEyeHand;
}

Ref<Character> HeroAttack::TargetAhead() {
    const NodeRef node = hero->ThisNode ? hero->ThisNode->GetNode(hero->Direction()) : nullptr;
    if (!node || !node->tile) return nullptr;
    if (node->tile->IsAttackableTile(hero->ThisNode, static_cast<int>(skillCheckLayer.bits), hero->Accuracy)) {
        auto target = node->tile->ActiveCharacter();
        const float distance = (target->ThisObject().Position() - node->position).Length();
        if (distance * distance < Infomation::attackDistance || (target->thisEnemy && IsMetOnItsWay(*target->thisEnemy))) return target;
    }
    const Foe foe = FoeAt(node);
    return foe.isCore ? foe.enemy : nullptr;
}
