#include "dungeon/Gate.h"

#include "characters/FollowCamera.h"
#include "data/MonsterTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/LockText.h"
#include "dungeon/MapLobby.h"
#include "engine/Animator.h"
#include "engine/Saved.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "framework/Yielders.h"
#include "meta/ArtifactManager.h"
#include "meta/MonsterBookManager.h"
#include "platform/ProgressionFunnel.h"
#include "tutorial/Tutorial3Manager.h"
#include "world/SoundManager.h"

COMPONENT(Gate);

SwingingGate::SwingingGate() = default;

void SwingingGate::OnFirstFrame() { if (isOpend) animator->SetTrigger("Opened"); }

void SwingingGate::OnDisabled() { if (std::exchange(isOpening, false)) isOpend = true; }  // the hero has left it while it opened

Routine SwingingGate::SwingOpen() {
    services.Sound->PlayOneShotSFX(services.Sound->gateOpenSFX);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    animator->SetBool("Open", true);
    isOpening = true;
    co_await Yielders::WaitForAnimation(animator, "Open");
    isOpend = true;
    isOpening = false;
}

Gate::Gate() = default;

// What opens the gates that are locked: an artifact, or a piece of it, or a boss that was met.
struct GateKey {
    int artifact;
    MonsterType boss;
    Saved<bool>& wasOpened;  // from then on all of this colour start without a lock
};

static Saved<bool> wasBlueOpened{"GateBlueOpen"}, wasPurpleOpened{"GatePurpleOpen"};

static const GateKey* KeyOf(GateType type) {
    static const GateKey blue{2, MonsterType::VoidKnight, wasBlueOpened}, purple{0, MonsterType::Gorgon, wasPurpleOpened};
    return type == GateType::Blue ? &blue : type == GateType::Purple ? &purple : nullptr;
}

bool Gate::IsRequirementMet() const {
    const GateKey* key = KeyOf(type);
    if (!key) return true;
    return ArtifactManager::IsFound(key->artifact) || services.MonsterBook->monsterExperience[key->boss] > 0;
}

std::string Gate::Missing() const { return IsRequirementMet() ? "" : ShutUntil(KeyOf(type)->boss); }

static void ShineFrom(SpriteRenderer& light, float alpha) {
    light.ThisObject().SetActive(true);
    light.colour.a = alpha;
    Tween::Fade(light, 0.12f, 1);
}

void Gate::OnFirstFrame() {
    SwingingGate::OnFirstFrame();
    doorColorRenderer->sprite = sprites.at(static_cast<std::size_t>(type));

    const GateKey* key = KeyOf(type);
    const bool isLocked = key && !key->wasOpened;
    lockAnimator->ThisObject().SetActive(isLocked);
    if (!isLocked) return ShineFrom(*doorLightRenderer, doorLightRenderer->colour.a);
    if (!IsRequirementMet()) return;
    key->wasOpened = true;
    Start(GateLockOpen());
}

Routine Gate::GateLockOpen() {
    co_await Until([] { return services.Game->FloorStart(); });
    co_await Seconds(0.5);                     // he has looked round: now it falls before his eyes
    services.Sound->PlayOneShotSFX(services.Sound->unlockSFX);
    lockAnimator->SetBool("UnLock", true);
    co_await Yielders::WaitForAnimation(lockAnimator, "UnLock");
    lockAnimator->ThisObject().SetActive(false);
    ShineFrom(*doorLightRenderer, 0);
}

void Gate::CheckOpen() {
    if (!IsShut()) return;
    if (IsHeldByGuide()) return services.TutorialDie && !Lesson::IsSpeaking() ? SayShut("TutorialDie_Text3") : void();
    if (!IsRequirementMet()) return SayShut(KeyOf(type)->boss);
    if (!lockAnimator->ThisObject().ActiveSelf()) Start(OpenTheDoor());
}

Routine Gate::OpenTheDoor() {
    const auto camp = services.Grid->curMap.As<MapLobby>();
    const bool isCampExit = camp && camp->exitGate == this;
    if (isCampExit) ProgressionFunnel::RecordCurrent("camp_exit_opening");
    co_await SwingOpen();
    if (isCampExit) ProgressionFunnel::RecordCurrent("camp_exit_opened");
}
