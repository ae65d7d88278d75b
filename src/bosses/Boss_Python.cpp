#include "bosses/HandedBoss.h"
#include "characters/Player.h"
#include "data/ArcadeTypes.h"
#include "data/EnemyData.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

// The python. Behind its hands it sweeps the column below it, again and again; bare, it strikes wherever the hero stands.
// At 70 and at 30 percent of its health the hands come back, and it grows quicker.
class Boss_Python : public HandedBoss {
public:
    void OnEnabled() override;
    void FrameTick(float deltaTime) override;
    int Phase() const override { return phase; }

    FIELD(SoundClip, windUp, nullptr);                 // of a sweep

protected:
    void StartAttacks() override;
    void Fallen() override;
    std::vector<NodeRef> Targets() override { return IsDefence() ? std::vector<NodeRef>{} : HandedBoss::Targets(); }
    float StrikePause() override { return GetAttackDelay(); }
    Particles StrikeEffect() const override { return Particles::AbyssEdge; }

private:
    Routine Sweeps();
    Routine Sweep();
    int phase = 0;                                     // so often have they come back
};
struct Boss_PythonLeftHand : LeftHand {};
struct Boss_PythonRightHand : RightHand {};
COMPONENT(Boss_Python);
COMPONENT(Boss_PythonLeftHand);
COMPONENT(Boss_PythonRightHand);

void Boss_Python::OnEnabled() {
    phase = 0;
    HandedBoss::OnEnabled();
}

void Boss_Python::FrameTick(float deltaTime) {
    const bool isOpen = !IsDefence();
    HandedBoss::FrameTick(deltaTime);
    const auto isDownTo = [this](float part) { return static_cast<float>(HP()) <= static_cast<float>(MaxHP) * part; };
    const int due = isDownTo(0.3f) ? 2 : isDownTo(0.7f) ? 1 : 0;
    if (!isOpen || !ExistHP() || phase >= due) return;
    phase = due;
    ReviveHands();
}

void Boss_Python::StartAttacks() {
    HandedBoss::StartAttacks();
    Attack(Sweeps());
}

Routine Boss_Python::Sweeps() {
    const WaitFor guard = Until([this] { return IsPlayRunning() && IsDefence(); });
    while (true) {
        co_await guard;
        co_await Seconds(std::max(Data().attackFirstWaitTime - static_cast<float>(phase), 0.0f));
        if (IsDefence()) co_await Sweep();
    }
}

Routine Boss_Python::Sweep() {
    constexpr float warning = 1, swing = 0.2f;       // s
    constexpr float mouth = 0.3f;                      // above its cell's middle
    const Area below = Ahead(ThisNode, Direction::Down);
    const Danger red(below, warning, rayTime);
    services.Sound->PlayOneShotSFX(windUp);
    co_await Seconds(warning - swing);
    if (!IsDefence()) co_return;
    thisAnimator->SetBool("Attack", true);
    co_await Seconds(swing);
    if (auto ray = services.ObjectPools->PopFromPool(Particles::PythonLay, ThisNode->position + Vec2{0, mouth})) {
        ray->Rotation(90);
        ray->LocalScale({static_cast<float>(LineOfFire(ThisNode, Direction::Down).size()) + 0.5f + mouth, 1});  // up to the wall
    }
    services.Sound->PlayOneShotSFX(services.Sound->bossPythonAttackSFX);
    co_await Burn(below, Guards::All);
}

void Boss_Python::Fallen() {
    HandedBoss::Fallen();
    ArcadeManager::Unlock(ArcadeMode::RageModeAbyss);
}
