#include "dungeon/GridManager.h"
#include "engine/Animator.h"
#include "enemies/Monster.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "world/Danger.h"
#include "world/SoundManager.h"

// The dark knight general. He strikes a broad piece of the floor before him, which lights up while he lifts his sword, and
// then needs a moment: that is the time to be behind him.
class Boss_DarkKnight : public Enemy_Melee {
public:
    Boss_DarkKnight() { blowShape = BlowShape::BlockAndSides; }
    void OnEnabled() override;
    void HPDecrease() override;
    void Direction(::Direction value) override;
    Routine Blow() override;

    FIELD(Ref<SpriteRenderer>, guard, nullptr);  // stands where blows don't reach him
};
COMPONENT(Boss_DarkKnight);

// Where he is no boss, he is a knight with a bar over his head.
void Boss_DarkKnight::OnEnabled() {
    isBoss = services.Grid->isBossMap && !services.Arcade->IsWaveMode && services.Grid->selectedStage < 9;
    Enemy_Melee::OnEnabled();
}

void Boss_DarkKnight::Direction(::Direction value) {
    Enemy_Melee::Direction(value);
    constexpr Vec2 places[] = {{0, 1.1f}, {0, -0.05f}, {-0.75f, 0.3f}, {0.75f, 0.3f}};
    if (!guard || Int(value) >= static_cast<int>(std::size(places))) return;
    guard->ThisObject().LocalPosition(places[Int(value)]);
    guard->sortingOrder = thisRenderer->sortingOrder + (value == ::Direction::Up ? -1 : 1);
}

void Boss_DarkKnight::HPDecrease() {
    if (!ExistHP() && isBoss && services.Grid->isBossMap) services.Game->bossClear = true;
    Enemy_Melee::HPDecrease();
}

Routine Boss_DarkKnight::Blow() {
    const Danger red(AttackNode, 1.3f);
    thisAnimator->SetBool("AttackReady", true);
    services.Sound->PlayOneShotSFX(services.Sound->bossDarkKnightChargeSFX);
    co_await Seconds(1);
    thisAnimator->SetBool("Attack", true);
    thisAnimator->SetBool("AttackReady", false);
    services.Sound->PlayOneShotSFX(services.Sound->bossDarkKnightAttackSFX);
    co_await Yielders::WaitForAnimation(thisAnimator, "Attack");
    thisAnimator->SetBool("Stuck", true);  // his sword, in the floor: now is the time to strike
}
