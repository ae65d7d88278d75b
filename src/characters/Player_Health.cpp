#include <fmt/format.h>

#include "characters/FollowCamera.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/Danger.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

using MyMath::CeilToInt;

// ---- Losing ----

// What blessings make of a loss. 0 when nothing of it is left.
static int Modified(Player& hero, int damage) {
    auto& buffs = *services.Buffs;
    if (hero.IsBackAttacked) damage = CeilToInt(static_cast<float>(damage) * 1.5f);
    damage = hero.ShapeLoss(damage);
    if (buffs.Has(AlterType::Greed)) damage = CeilToInt(buffs.Data().greedDamagedRate * static_cast<float>(damage));
    if (buffs.Has(AlterType::Fortress) && buffs.FortressShieldRate > 0)
        damage = CeilToInt(buffs.Data().fortressDamagedRate * static_cast<float>(damage));
    buffs.PlayerHurt();

    const bool isOwed = buffs.Has(AlterType::CreditCard) && !services.Progression->GaveUp() && !services.Grid->isBossMap;
    if (!isOwed) return damage;
    services.Sound->PlayOneShotSFX(services.Sound->playerDamaged, hero.playerType);
    buffs.CreditCardDamage(buffs.CreditCardDamage() + (services.Arcade->PlaysRage() ? ArcadeManager::rageDamage : damage));
    if (buffs.CreditCardDamage() > buffs.Data().creditCardMax) {
        buffs.ShowAtWork(AlterType::CreditCard);
        buffs.AlterOff(AlterType::CreditCard);
    }
    return 0;
}

// The screen's edges turn red for what matters: a heavy hit, or one of the last.
static void ShowHitAlert(int damage, int left) {
    constexpr int heavy = 2, few = 3;
    if ((damage < heavy && left > few) || !services.Ui->hud || !services.Ui->Hud().hitAlertImage) return;
    Image& alert = *services.Ui->Hud().hitAlertImage;
    Tweens::Kill(alert);
    alert.colour = white;
    Tween::Fade(alert, 0, 0.5f);
}

void Player::Lose(int& pool, int damage, DamageTarget number) {
    damage = Modified(*this, damage);
    const auto& room = services.Grid->curMap;
    if (room && room->mapType == MapType::MapTutorial) damage = std::min(damage, pool - 1);  // nobody dies in his first fight
    if (damage < 1) return;
    ShowNumber(*this, damage, number);
    if (services.Arcade->PlaysRage()) {
        if (&pool == &shield) HP(hp - ArcadeManager::rageDamage);
        damage = ArcadeManager::rageDamage;
    }
    const int before = pool, healthBefore = hp;
    pool -= damage;
    ShowHitAlert(damage, hp + shield);
    AfterLoss(healthBefore);
    if (before > 0) HPReduce();
    HPChange();
}

// Contracts make all damage 0, and say so.
bool Player::ShowZero(int change, DamageTarget number) {
    if (change != 0 || !services.Game->IsDisplayDMG() || !(services.Buffs->ContractOn || services.Buffs->UnequalTreatyOn)) return false;
    ShowNumber(*this, 0, number);
    return true;
}

void Player::HP(int value) {
    if (!services.Game->FloorStart()) return;
    if (value < hp) {
        if (WardsOff()) return;
        if (services.Buffs->Has(SynergyType::Shashlik) && services.Buffs->ShashlikCount() > 0) {  // it takes the whole hit
            services.Buffs->ShashlikCount(services.Buffs->ShashlikCount() - 1);
            return ShowGuard(*this);
        }
        Lose(hp, hp - value, DamageTarget::playerHP);
        return;
    }
    if (ShowZero(value - hp, DamageTarget::playerHP) || !ExistHP()) return;
    hp = LivesOnOnePoint() ? std::min(value, 1) : value;
    HPChange();  // brings it down to the maximum
}

void Player::Shield(int value) {
    if (!services.Game->FloorStart()) return;
    if (value < shield) {
        if (WardsOff()) return;
        Lose(shield, shield - value, DamageTarget::playerShield);
        return;
    }
    if (ShowZero(value - shield, DamageTarget::playerShield) || !ExistHP()) return;
    if (value != 0 && LivesOnOnePoint()) {
        shield = FightsOnShield() ? 1 : 0;
    } else if (services.Buffs->Has(AlterType::BloodPack) && shield >= 0 && !FightsOnShield()) {  // becomes health
        const int gain = value - shield;
        MaxHP += gain;
        hp = std::min(GetMaxHP(), hp + gain);
    } else {
        shield = value;
    }
    HPChange();
}

void Player::SetHP(int value) {
    hp = value > 1 && LivesOnOnePoint() ? 1 : value;
    HPChange();
}

void Player::SetShield(int value) {
    const bool isLimited = value >= 1 && LivesOnOnePoint();
    shield = !CarriesShield() ? 0 : isLimited ? FightsOnShield() : value;
    if (!CarriesShield() || isLimited) HPChange();
}

void Player::SetLife(int points) {
    if (!FightsOnShield()) return SetHP(points);
    SetShield(points);
    HPChange();  // the display follows it, too
}

// ---- What follows each change ----

void Player::HPCheck() {
    PlayerHPSetting();
    services.Buffs->HealthChanged();
}

// Over his head, but not on the face of whoever stands there: it would look like the foe's own. Then it lies in his ring, and
// doesn't leap up for the moment between two foes. While a blow is coming it stays, or it would go out just before it.
Routine Player::ShowBar() {
    constexpr float overHead = 1.02f, inRing = -0.3f;  // cells
    constexpr double patience = 0.7;                   // s: a step takes 0.4, and only then the next foe follows
    double low = hpBar->ActiveSelf() && hpBar->LocalPosition().y == inRing ? Clock::time + patience : 0;  // until then
    hpBar->SetActive(ExistHP());
    for (const double end = Clock::time + 2; Clock::time < end || Danger::IsAt(ThisObject().Position()); co_await NextFrame) {
        const NodeRef above = ThisNode ? ThisNode->GetUpperNode() : nullptr;
        if (above && above->tile->ActiveCharacter()) low = Clock::time + patience;
        hpBar->LocalPosition({0, Clock::time < low ? inRing : overHead});
    }
    hpBar->SetActive(false);
}

void Player::PlayerHPSetting() {
    if (hp > GetMaxHP()) {
        hp = GetMaxHP();
        HPChange();
    }
    if (hpBarGauge) hpBarGauge->LocalScale({static_cast<float>(std::max(hp, 0)) / static_cast<float>(std::max(GetMaxHP(), 1)), 1});
    if (const int before = std::exchange(shownHP, hp); before >= 0 && before != hp && hpBar && IsActiveAndEnabled()) {
        barShown.Stop();
        barShown = Start(ShowBar());
    }
    if (!services.Ui->hud) return;
    HudPanel& hud = services.Ui->Hud();
    if (hud.hpSlider) {
        hud.hpSlider->maxValue = static_cast<float>(GetMaxHP());
        Tween::Value(*hud.hpSlider, static_cast<float>(hp), 0.5f);
    }
    services.Ui->SetShieldIndicators(shield);
    if (hud.heartText)
        hud.heartText->Set(fmt::format("{}/{}{}", std::max(hp, 0), GetMaxHP(), shield >= 1 ? fmt::format("({})", shield) : ""));
}

static void ShakeHpBar(UIManager& ui) {
    if (!ui.hud || !ui.Hud().hpBar) return;
    RectTransform& bar = *ui.Hud().hpBar;
    Tweens::Kill(bar);  // which may leave it off its place
    Tween::ShakePosition(bar, 0.5f, {1, 1}).OnComplete(&bar, [&bar] { bar.AnchoredPosition({1, 0}); });
}

void Player::ReverseControls() {
    if (reverseObject) reverseObject->SetActive(true);
    isReverse = true;
    reverseTimer = 5;
}

void Player::HPDecrease() {
    Character::HPDecrease();
    if (services.Grid->curMap && !services.Grid->curMap->IsBeforeRun()) services.FollowCamera->Shake(Int(ShakeType::Attack));
    ShakeHpBar(*services.Ui);
    services.Sound->PlayOneShotSFX(services.Sound->playerDamaged, playerType);
    if (services.Progression->IsVibration()) Device::Vibrate(ExistHP() ? 0.05 : 0.1);
    if (ExistHP()) return;

    if (reverseObject) reverseObject->SetActive(false);
    isReverse = false;
    reverseTimer = 0;
    if (satellite) satellite->SetActive(false);
    services.Achievements->AchieveCountAdd(Achieve::DeathCount, 1);
}

Routine Player::BackAttacked() {
    IsBackAttacked = true;
    co_await Seconds(10);
    IsBackAttacked = false;
}
