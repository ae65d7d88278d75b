#include "characters/HeroAttack.h"
#include "characters/PlayerMove.h"
#include "characters/SkillCharge.h"
#include "characters/SwipeDetector.h"
#include "combat/BuffDebuffManager.h"
#include "data/HeroPolicies.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "heroes/SecondShadow.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// A press that lasts becomes a charge: on the room only after a swipe, on the pad and with a key at once.

void SwipeDetector::checkSwipeSkill() {
    if (!CanProcessTutorialGameplayInput(Gate::SwipeHold) || curPlayer->thisAnimator->GetBool("Slide")) return;
    const Direction way = SwipedWay();
    if (way != Direction::Common && CanCharge()) Charge(Steered(way), Steered(way), true);
}

void SwipeDetector::CheckClickSkill(Direction direction) {
    if (!CanProcessTutorialGameplayInput(Gate::ButtonHold) || curPlayer->thisAnimator->GetBool("Slide")) return;
    if (CanCharge()) Charge(direction, direction, !IsOnButton());
}

bool SwipeDetector::CanCharge() const {
    if (services.Ui->Holds(Act::Charge)) return false;
    const Player& hero = *curPlayer;
    if (!hero.ExistHP()) {  // who lies dead but can get up charges for that
        const Animator& animator = *hero.thisAnimator;
        return hero.revivesLeft > 0 && !animator.GetBool("Revive") && (!animator.IsState("Die") || animator.NormalizedTime() >= 1);
    }
    return hero.thisPlayerAttack->MayCharge();
}

void SwipeDetector::Charge(Direction way, Direction facing, bool pulses) {
    skillPressTimer += Clock::delta;
    if (skillPressTimer <= holdTime) return;
    Player& hero = *curPlayer;
    // Until it is full, its beginning waits: it would take the next step from him, or turn the skill that he has just cast.
    const bool isFull = skillPressTimer >= hero.GetSkillTime();
    if (!isCharging && !isFull && (hero.thisPlayerMove->HasNextStep() || hero.thisPlayerAttack->HasYetToLand())) return;
    if (PlayerTypeExtensions::IsLongDistance(services.Game->selectedPlayerType)) {
        if (isLongDistanceAttack) return;
        isLongDistanceAttack = true;
        hero.Direction(facing);
        longDistanceAttack = Start(LongDistanceAttack());
        return;
    }
    if (!isCharging) {
        hero.Direction(way);
        if (hero.thisPlayerAttack->Lacks()) return;  // nothing promises a skill that he can't cast
        isCharging = true;
        if (pulses) Pulse();
        OnSkillChargeStart(way);
        for (auto& part : {hero.skillGauge, hero.skillGaugeOutline})
            if (part) part->SetActive(true);
    }
    float fill = hero.skillGauge ? hero.skillGauge->LocalScale().x : 0;
    const ChargeSign sign = hero.thisPlayerAttack->ChargeGrows(skillPressTimer, skillVibrateCount, fill);
    if (hero.skillGauge) hero.skillGauge->LocalScale({fill, 1});
    Show(sign);
}

void SwipeDetector::Show(ChargeSign sign) {
    if (sign == ChargeSign::None) return;
    Pulse(sign == ChargeSign::Full ? 0.1 : 0.05);
    if (sign == ChargeSign::Step) return;
    services.ObjectPools->PopFromPool(Particles::SkillCharge, curPlayer->ThisObject().Position());
    services.Sound->PlayOneShotSFX(services.Sound->skillChargeSFX);
}

void SwipeDetector::EndCharge() {
    skillPressTimer = 0;
    skillVibrateCount = 0;
    if (!std::exchange(isCharging, false)) return;
    OnSkillChargeEnd();
    if (!curPlayer) return;
    for (auto& part : {curPlayer->skillGauge, curPlayer->skillGaugeOutline})
        if (part) part->SetActive(false);
    if (curPlayer->skillGauge) curPlayer->skillGauge->LocalScale({0, 1});
}

// ---- Who shoots goes on shooting instead ----

Routine SwipeDetector::LongDistanceAttack() {
    while (true) {
        co_await Until([this] { return curPlayer->isAttackable && curPlayer->ExistHP() && curPlayer->CanAct() && !curPlayer->IsDrop; });
        Player& hero = *curPlayer;
        hero.thisPlayerMove->RestartActionLockRoutines();
        hero.thisAnimator->SetBool("Attack", true);
        services.Sound->PlayOneShotSFX(services.Sound->playerAttack, hero.playerType);
        hero.thisPlayerMove->TryActivateFireSword();
        ShadowStrikes(hero);
        hero.LeaveHiding();
    }
}

void SwipeDetector::StopLongDistanceAttackLoop() {
    longDistanceAttack.Stop();
    if (std::exchange(isLongDistanceAttack, false) && curPlayer) curPlayer->thisPlayerAttack->AttackStop();
}
