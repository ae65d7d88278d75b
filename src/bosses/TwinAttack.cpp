#include "bosses/TwinAttack.h"

#include "bosses/Boss_AbyssEye.h"
#include "characters/Hits.h"
#include "characters/Player.h"
#include "dungeon/Tile.h"
#include "engine/Tween.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

COMPONENT(TwinAttack);

constexpr float middle = 4;                            // of the hall: the twin is pushed across it
constexpr float dashTime = 0.5f, strikeTime = 0.2f;    // s

void TwinAttack::BindAttackNode(const NodeRef& cell) {
    attackNode = cell;
    cell->tile->SetTrigger(TileTrigger::Obstacle, &ThisObject());
    ThisObject().Position(cell->position);
    const bool isLeft = cell->position.x < middle;
    thisRenderer->flipX = isLeft;
    thisRenderer->sortingOrder = Character::DepthAt(cell->position.y);
    way->LocalScale({isLeft ? -1.0f : 1.0f, 1});
    way->SetActive(true);
    ThisObject().SetActive(true);
}

void TwinAttack::ClearAttackNode() {
    const NodeRef cell = std::exchange(attackNode, nullptr);
    if (cell && cell->tile->triggerObj == Ref(&ThisObject())) cell->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

void TwinAttack::OnDisabled() {
    ClearAttackNode();
    Tweens::Kill(ThisObject());
    for (auto& image : afterimages) image->ThisObject().SetActive(false);
}

void TwinAttack::Attack() {
    ClearAttackNode();
    Start(BossAttack());
    Start(ChangeAfterImage());
}

Routine TwinAttack::BossAttack() {
    way->SetActive(false);
    const float to = services.Game->CurPlayer()->ThisObject().Position().x > ThisObject().Position().x ? -1.0f : 9.0f;
    animator->SetBool("Dash", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossAbyssEyeDamagedSFX);
    const Tween dash = Tween::MoveX(ThisObject(), to, dashTime);
    co_await Seconds(strikeTime);
    if (boss->IsActiveAndEnabled() && boss->ExistHP()) {
        const int damage = services.Arcade->PlaysRage() ? services.Arcade->GetAttackDamage() : MyMath::CeilToInt(0.2f * static_cast<float>(boss->MaxHP));
        services.ObjectPools->PopFromPool(Particles::TwinAttack, boss->ThisObject().Position());
        Hurt(*boss, damage);
        if (boss->ExistHP()) boss->HandRevive();
    }
    co_await dash.Finished();
    ThisObject().SetActive(false);
}

// They stay behind, one after the other, and vanish with it.
Routine TwinAttack::ChangeAfterImage() {
    for (auto& image : afterimages) {
        const Vec2 place = thisRenderer->ThisObject().Position();
        co_await Seconds(afterimageTime);
        image->sprite = thisRenderer->sprite;
        image->flipX = thisRenderer->flipX;
        image->ThisObject().SetActive(true);
        image->ThisObject().Position(place);
        Tween::Fade(*image, 0, dashTime - strikeTime).From(0.6f);
    }
}
