#include "flow/TransitionManager.h"

#include "engine/Clock.h"
#include "engine/Input.h"
#include "flow/GameManager.h"
#include "ui/UIManager.h"

COMPONENT(TransitionManager);

TransitionManager::TransitionManager() = default;

void TransitionManager::OnCreated() {
    Singleton::OnCreated();
    if (IsKept()) ThisObject().KeepOverScenes();
    else ThisObject().Destroy();
}

// While a boss is introduced, holding anything runs the game three times faster.
void TransitionManager::OnTick() {
    if (!bossEnterStart || !services.Ui || !services.Ui->hud || !services.Ui->Hud().bossEnter || !services.Ui->Hud().bossEnter->IsActive()) return;
    if (Clock::timeScale > 0) Clock::timeScale = Input::AnyHeld() ? 3 : 1;  // 0: a pause
}

// ---- Fades ----

static void FadeOut(TransitionManager& transitions, Ref<Object>& overlay, Ref<Image>& image) {
    if (std::exchange(transitions.isTransition, true)) return;
    overlay->SetActive(true);
    image->Alpha(0);
    Tween::Fade(*image, 1, 1);
}

static void FadeIn(TransitionManager& transitions, Ref<Object>& overlay, Ref<Image>& image) {
    Tween::Fade(*image, 0, 1).OnComplete(&transitions, [&transitions, &overlay] {
        overlay->SetActive(false);
        transitions.isTransition = false;
    });
}

void TransitionManager::ScreenFadeOutBlack() { FadeOut(*this, screenTransitionBlack, screenTransitionBlackImage); }
void TransitionManager::ScreenFadeInBlack() { FadeIn(*this, screenTransitionBlack, screenTransitionBlackImage); }
void TransitionManager::ScreenFadeOutWhite() { FadeOut(*this, screenTransitionWhite, screenTransitionWhiteImage); }
void TransitionManager::ScreenFadeInWhite() { FadeIn(*this, screenTransitionWhite, screenTransitionWhiteImage); }
