#include "engine/Scene.h"
#include "flow/TransitionManager.h"
#include "framework/Logger.h"
#include "framework/PelkorInput.h"
#include "framework/SceneFlow.h"
#include "meta/Infomation.h"
#include "world/SoundManager.h"

// ---- To another scene ----

Routine TransitionManager::HandOver(SceneChange change) {
    const int turn = ++handOvers;
    for (;; sceneProblem->SetActive(false)) {
        services.Progression->prevSceneName = Scenes::Current().name;
        SceneLoad next = Scenes::LoadAsync(change.scene);
        next.AllowActivation(false);
        while (!next.HasFailed() && (!change.mayEnter(next.Progress()) || next.Progress() < 0.9f)) co_await NextFrame;
        if (turn != handOvers) co_return;  // another scene took its place

        if (!next.HasFailed()) {
            if (isTransition) co_await While([this] { return isTransition; });  // the one before still opens
            services.Sound->BGMPlay(nullptr);  // it fades while the curtain closes
            const bool isFloor = change.cover == Cover::Floor;
            isFloor ? void(FloorTransitionOut()) : ScreenFadeOutBlack(change.seconds);
            co_await Seconds(change.seconds);
            Tweens::KillAll();
            bool isReady = false;
            co_await GameSessionBinding::PrepareForScene(change.scene, [&](bool ready) { isReady = ready; });
            next.AllowActivation(isReady);
            if (isReady) co_return;
            isFloor ? RecoverCancelledFloorTransition() : ScreenFadeInBlack(quickFade);
        }
        Logger::Error("[Scene] " + change.scene + " can't begin. " + next.Problem());
        sceneProblem->SetActive(true);
        co_await Until(&PelkorInput::AnyInputPressedThisFrame);
    }
}
