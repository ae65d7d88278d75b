#include "enemies/Enemy_GoldenGhoul.h"

#include "data/EnemyData.h"
#include "data/ItemTypes.h"
#include "dungeon/Tile.h"
#include "enemies/EnemyMove.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Saved.h"
#include "framework/MyMath.h"
#include "framework/Yielders.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

COMPONENT(Enemy_GoldenGhoul);

static const AtStart reset(AtStart::ResetStatics, [] { Enemy_GoldenGhoul::floorCount = 0; });

static Saved<int> savedHP{"GoldenGhoulHP"};

void Enemy_GoldenGhoul::OnEnabled() {
    Enemy_Melee::OnEnabled();
    HideTime();
    if (savedHP.IsStored()) {
        if (savedHP < 1 || savedHP > MaxHP) savedHP = MaxHP;
        SetHP(savedHP);
        if (services.Ui->hud && services.Ui->Hud().bossHPGauge) {  // at once, not as if it were struck now
            Tweens::Kill(*services.Ui->Hud().bossHPGauge);
            services.Ui->Hud().bossHPGauge->Value(static_cast<float>(HP()));
        }
    } else {
        savedHP = HP();
    }
    isExpired = lifetime.IsExpired(Clock::time);
    if (!lifetime.IsStarted()) return;
    Hurry();
    ShowTime();
}

void Enemy_GoldenGhoul::OnDisabled() {
    const bool isRoomLeft = ThisObject().ActiveSelf();
    HideTime();
    Enemy_Melee::OnDisabled();
    if (!isRoomLeft) lifetime.ResetForRent();
}

void Enemy_GoldenGhoul::FrameTick(float deltaTime) { if (!isExpired) Enemy_Melee::FrameTick(deltaTime); }

void Enemy_GoldenGhoul::HP(int value) {
    const int before = HP();
    Enemy_Melee::HP(value);
    const int damage = before - HP();
    if (damage < 1 || HP() < 1) return;
    if (ThisNode && ThisNode->tile->IsItemDropTile()) {
        auto share = [damage](float rate) { return MyMath::CeilToInt(rate * static_cast<float>(damage)); };
        ItemDrop(DropItem::Gold, share(0.15f), share(0.3f));
        ItemDrop();
    }
    savedHP = HP();
}

void Enemy_GoldenGhoul::HPDecrease() {
    if (!ExistHP()) {
        HideTime();
        lifetime.ResetForRent();
        savedHP.Forget();
    }
    Enemy_Melee::HPDecrease();
    if (!ExistHP() || !lifetime.TryStart(Clock::time, std::max(0.0f, survivalTime))) return;
    Hurry();
    ShowTime();
}

// ---- Its time ----

void Enemy_GoldenGhoul::Hurry() {
    MoveSpeed = Data().moveSpeed * 2;
    MoveDelay = Data().moveDelayTime * 0.5f;
}

void Enemy_GoldenGhoul::HideTime() {
    timeOver.Stop();
    if (exitTimerGauge) Tweens::Kill(*exitTimerGauge);
    if (hpBarObject) hpBarObject->SetActive(false);
}

void Enemy_GoldenGhoul::ShowTime() {
    const auto left = static_cast<float>(lifetime.GetRemaining(Clock::time));
    if (hpBarObject) hpBarObject->SetActive(true);
    if (exitTimerGauge) {
        Tweens::Kill(*exitTimerGauge);
        exitTimerGauge->LocalScale({survivalTime > 0 ? std::min(left / survivalTime, 1.0f) : 0, 1});
        if (left > 0) Tween::ScaleX(*exitTimerGauge, 0, left).SetEase(Ease::Linear);
    }
    timeOver = Start(TimeOver());
}

// It leaves no gold behind, and whoever wants its reward finds the next one as weak as this.
Routine Enemy_GoldenGhoul::TimeOver() {
    do co_await NextFrame;
    while (lifetime.IsStarted() && !lifetime.IsExpired(Clock::time));
    if (!lifetime.IsStarted()) co_return;
    timeOver = {};  // so that hiding it doesn't stop this
    HideTime();
    lifetime.ResetForRent();
    if (!ExistHP()) co_return;
    SetHP(0);
    thisEnemyMove->StopMove();
    thisRenderer->sortingOrder = FallenDepth();
    ReleaseNode(ThisNode);
    LeaveFight();
    thisAnimator->SetBool("Dissapear", true);
    co_await Yielders::WaitForAnimation(thisAnimator, "Dissapear");
    ThisObject().SetActive(false);
}
