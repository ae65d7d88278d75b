#pragma once

#include "engine/Tween.h"
#include "engine/ui/Canvas.h"
#include "framework/Managers.h"

enum class RunEnd : int;

// Outlives the scenes, and owns what must look continuous across them: fades, the panel between two floors, floor
// texts, the entry of a boss, the way back to the camp, the screens at a run's end. Its routines run on into the next
// scene, so managers are looked up anew after every wait.
class TransitionManager : public Singleton<TransitionManager> {
public:
    TransitionManager();
    void OnCreated() override;
    void OnTick() override;

    // ---- Fades (TransitionManager.cpp) ----
    static constexpr float quickFade = 0.4f;     // s, between the splash and the game
    void ScreenFadeOutBlack(float seconds = 1);  // stays black until a fade-in
    void ScreenFadeInBlack(float seconds = 1);
    void ScreenFadeOutWhite();
    void ScreenFadeInWhite();

    // ---- To another scene (TransitionManager_Scenes.cpp). It is loaded and held back until it may be entered; then the screen is
    // covered, the next session prepared, and it begins. If it can't, the player sees so, and his touch tries again.
    //     co_await services.Transitions->HandOver({.scene = SceneRouteCatalog::SplashSceneName});
    // ----
    enum class Cover { Black, Floor };
    struct SceneChange {
        std::string scene;
        std::function<bool(float)> mayEnter = [](float) { return true; };  // asked in each frame, with the load's progress
        Cover cover = Cover::Black;
        float seconds = quickFade;
    };
    Routine HandOver(SceneChange change);

    // ---- Floors (TransitionManager_Floor.cpp). One room change at a time: its holder reserves the transition, starts
    // it, and ends or cancels it. ----
    bool TryReserveFloorTransition(const Mortal* owner);
    bool BeginReservedFloorTransitionOut(const Mortal* owner);
    bool CancelFloorTransitionReservation(const Mortal* owner);
    bool HandOffFloorTransitionToSceneLoad(const Mortal* owner);
    bool TryCompleteFloorTransitionSceneLoadHandoff();
    bool FloorTransitionOut();
    void FloorTransitionIn();
    void BeginFloor();                         // play runs from here on

    // ---- Floor texts and bosses (TransitionManager_Texts.cpp) ----
    void ShowNextAreaText(const std::string& text, float totalDuration);
    void ShowFloorLabel(const std::string& text);  // gone when play begins
    void ResetFloorText(bool force = false);
    Routine BossEnter();                       // before a boss wakes, he is shown
    bool IsBossCardShown() const { return bossEnterStart; }  // at three times the pace while anything is held

    // ---- The end of a run (TransitionManager_End.cpp), and the way back to the camp (TransitionManager_Camp.cpp) ----
    Routine EndRun(RunEnd end);                // shows what it was, and goes where the player wants
    void BeginResultPresentation();
    void BeginClearPresentation();
    void BeginEndingPresentation();
    void BeginAbyssEndingPresentation();
    void ArcadeClear();
    void CandleRivive();                       // the run goes on at its last fire
    void GoToLobby(bool clear);
    void ReturnToLobby(bool clear, const std::string& resultAction);
    void LobbyArrived();

    FIELD(Ref<Object>, screenTransitionBlack, nullptr);
    FIELD(Ref<Image>, screenTransitionBlackImage, nullptr);
    FIELD(Ref<Object>, screenTransitionWhite, nullptr);
    FIELD(Ref<Image>, screenTransitionWhiteImage, nullptr);
    FIELD(Ref<Object>, floorTransition, nullptr);
    FIELD(Ref<CanvasGroup>, floorTransitionTextObejct, nullptr);
    FIELD(Ref<Text>, floorTransitionText, nullptr);
    FIELD(Ref<Text>, floorTransitionShadowText, nullptr);
    FIELD(Ref<Object>, sceneProblem, nullptr);

    bool isTransition = false;                 // nobody else may start one, and the game does not pause
    bool isPopup = false;                      // a run is ending
    bool isClick = false;                      // on the way back to the camp

private:
    bool HoldsFloorTransition(const Mortal* owner) const;
    void StartFloorTransitionOut();
    void FinishFloorTransitionIn();
    void CompleteFloorTransitionIn();
    void RecoverCancelledFloorTransition();
    void HideFloorPanel();
    void HoldFloor(bool isHeld);
    bool IsWorldMapShown() const;
    void CountLoss();
    void LightWholeRoom();                     // unless the hero keeps his darkness
    static void PlayMusicOfRoom();             // none once its boss has fallen, on the way out neither

    void PrepareFloorText(const std::string& text);
    void StartFloorTextAnimation(float in, float hold, float out);
    void EndFloorText(const Sequence& sequence);

    Ref<const Mortal> reservationOwner;
    bool reservedStarted = false, awaitingSceneLoad = false;
    Ref<Object> snapshotCamera;                // where the camera was when the room was left
    Vec2 snapshotPosition;
    Sequence floorTextSequence;                // runs while a text is shown
    bool bossEnterStart = false;
    bool isLossCounted = false;                // of the run that is ending
    int handOvers = 0;                         // to another scene: the last one counts
};
