#include "flow/TransitionManager.h"

#include "engine/Clock.h"
#include "engine/Input.h"
#include "flow/GameManager.h"
#include "ui/HudPanel.h"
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
    if (!bossEnterStart || !services.Ui->hud || !services.Ui->Hud().bossEnter || !services.Ui->Hud().bossEnter->IsActive()) return;
    if (Clock::timeScale > 0) Clock::timeScale = Input::AnyHeld() ? 3 : 1;  // 0: a pause
}

// ---- Fades ----

// A new fade ends the one before, which would hide the overlay in the middle of it.
static void FadeOut(TransitionManager& transitions, Ref<Object>& overlay, Ref<Image>& image, float seconds) {
    if (std::exchange(transitions.isTransition, true)) return;
    Tweens::Kill(image);
    overlay->SetActive(true);
    image->Alpha(0);
    Tween::Fade(*image, 1, seconds);
}

static void FadeIn(TransitionManager& transitions, Ref<Object>& overlay, Ref<Image>& image, float seconds) {
    Tweens::Kill(image);
    overlay->SetActive(true);  // a scene that was just loaded hides it
    Tween::Fade(*image, 0, seconds).OnComplete(&transitions, [&transitions, &overlay] {
        overlay->SetActive(false);
        transitions.isTransition = false;
    });
}

void TransitionManager::ScreenFadeOutBlack(float seconds) { FadeOut(*this, screenTransitionBlack, screenTransitionBlackImage, seconds); }
void TransitionManager::ScreenFadeInBlack(float seconds) { FadeIn(*this, screenTransitionBlack, screenTransitionBlackImage, seconds); }
void TransitionManager::ScreenFadeOutWhite() { FadeOut(*this, screenTransitionWhite, screenTransitionWhiteImage, 1); }
void TransitionManager::ScreenFadeInWhite() { FadeIn(*this, screenTransitionWhite, screenTransitionWhiteImage, 1); }
