#pragma once

#include "characters/Character.h"
#include "engine/DateTime.h"
#include "engine/Saved.h"
#include "engine/Scene.h"
#include "engine/draw/Camera.h"

enum class ItemType : int;
enum class NPCType : int;
enum class Particles : int;
enum class PetType : int;
enum class PlayerType : int;
class Map;
class MapLobby;
class MapStage;
class Pet;
class Player;

// A day of the trusted clock, stored as "utc-day:2025-03-01".
struct BusinessDay : DateTime {
    BusinessDay(DateTime time = {}) : DateTime(time) {}
};
std::string SavedText(const BusinessDay& day);
bool ReadSaved(std::string_view text, BusinessDay& value);

// What a run has counted so far. A camp fire keeps it.
struct RunCounts {
    int stageGetGold = 0, stageMoveTile = 0, stageKill = 0, stageMistake = 0;
    float EnemyHPRate = 1;                     // factor
};

// The hub of a gameplay scene: its heroes and pets, the counters of the run, the last camp fire, the options; it pauses,
// leaves and reloads the scene.
class GameManager : public Singleton<GameManager>, public RunCounts {
public:
    GameManager();
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnTick() override;
    void OnApplicationFocus(bool hasFocus) override;
    void OnDisabled() override;
    void OnDestroyed() override;

    Ref<Player> CurPlayer() const;             // none outside the list
    Ref<Pet> CurPet() const;
    bool FloorStart() const { return floorStart; }  // play runs; false during transitions and at the end of a run
    void FloorStart(bool value) { floorStart = value; }
    bool PlayerFindable() const;               // alive and not hidden: monsters may target it
    void RestoreFallbackPlayerType();
    void SelectPlayer();                       // shows the heroes, at the fire of the camp
    void SwitchPlayer(PlayerType type);
    void SwitchPet(PetType type);

    static inline Saved<bool> IsDisplayDMG{"DisplayDMG", true}, IsKeypadVisible{"IsKeypadVisible", true}, ADsBallon{"ADsBallon", true};
    bool OnGoldenGhoulStatue() const { return onGoldenGhoulStatue; }
    void OnGoldenGhoulStatue(bool value);
    static inline Saved<int> GoldenGhoulKillCount{"GoldenGhoulKillCount"};

    // Leaving (GameManager_Scenes.cpp)
    void GamePause();
    void BackKey();
    void GameGiveUp();
    void GameQuit();
    void CloseQuitPopup();
    void TutorialSkipPopup();
    void TutorialGameSkip();
    void LoadScene(const std::string& sceneName, bool clear = false);
    static void QueueResultAction(bool abyss);
    static void ClearResultAction();
    bool IsCovered() const;                    // by a transition or the world map
    void ScreenFadeIn();
    void ScreenFadeOut();
    OPERATIONS(GamePause, BackKey, GameGiveUp, GameQuit, CloseQuitPopup, TutorialSkipPopup, TutorialGameSkip);

    // A camp fire keeps the run as it is, and a revival takes it up there again. Each owner has its part in one struct,
    // so that nothing new is forgotten.
    void KeepRun();
    void RestoreRun();
    void TakeGoldAtFire(int gold);             // of what he left lying there: he has bought something for good with it
    Ref<Map> checkPointMap;                    // the room of the last fire that was lit; none: no way back
    Vec2 checkPointPosition;                   // where the hero stood

    bool HasAvailableGachaPlayer() const;

    FIELD(Ref<Camera>, mainCamera, nullptr);
    FIELD(Ref<Camera>, uiCamera, nullptr);
    FIELD(Ref<Animator>, screenTransitionAnimator, nullptr);
    FIELD(Ref<Object>, screenTransitionMask, nullptr);
    FIELD(std::vector<Ref<Player>>, playerList, {});  // by PlayerType, with gaps
    FIELD(std::vector<Ref<Pet>>, petList, {});        // by PetType
    FIELD(std::vector<BlinkType>, playerBlinkTypes, {});
    FIELD(std::vector<BlinkType>, enemyBlinkTypes, {});

    PlayerType selectedPlayerType{};           // the sword hero, until another one is chosen
    static Saved<PlayerType> storedPlayerType;
    static Saved<PetType> selectedPetType;     // Total: none
    NPCType selectedNPC;                       // Total: none

    // When the camp's offers are ready again
    static inline Saved<DateTime> adGachaTime{"ADGachaTime"}, adGetExpTime{"ADGetExpTime"}, purchaseGoldADTime{"PurchaseGoldADTime"},
        purchaseHourGlassADTime{"PurchaseHourGlassADTime"}, purchaseBuffADTime{"PurchaseBuffADTime"}, arcadeCoinTime{"ArcadeCoinTime"};
    static inline Saved<BusinessDay> dailyRewardDate{"DailyRewardDate"}, arcadeCoinADDate{"ArcadeCoinADDate"};
    DateTime nightTimePushTime;

    // The run
    int floor = 0, floorLevel = 0;
    float stageTimer = 0;                      // s; no camp fire turns it back
    bool stageEnd = false, bossClear = false;
    float maxShieldRate = 70;
    int dropDamage = 1;
    Color stonedColor{0.5f, 0.5f, 0.5f, 1};

private:
    void PlaceHeroes();
    void LoadSelection();
    void HandleSceneLoaded(const Scene& scene, SceneMode mode);
    Routine ForceRestoreHudAfterSceneLoad();
    void FadeInFirstTime();

    // Leaving
    void ReportAbandoned();
    void PauseForWhoIsAway();
    bool isAway = false;                       // he looks at another window, and the fight goes on
    void ShowQuitPopup(bool isShown);
    Routine LoadAsyncScene(std::string sceneName, bool clear);
    Routine ResumeResultAction();
    Routine ScreenFadeInCoroutine();

    // The frame (GameManager_Tick.cpp)
    void ReportStageEntry(Map& room);
    void RefreshStatus(Map& room);
    void RefreshCampOffers(MapLobby& camp);

    RunCounts atFire;
    struct Lying {                             // what he hadn't picked up in that room
        ItemType type;
        int value;
        Particles beam;
        Saved<bool>* once;
        Vec2 place;
    };
    std::vector<Lying> lyingAtFire;
    static void Lay(const Lying& item);
    bool floorStart = true, onGoldenGhoulStatue = false, isTutorialScene = false;
    Ref<Map> lastFunnelMap;
    int lastFunnelFloor = std::numeric_limits<int>::min();
    double nextStatusRefreshAt = 0, sessionStartTime = 0, lastEngagementLogTime = 0;  // s, real time

    // A run that starts once the scene is loaded again
    static inline bool pendingResultAction = false, pendingResultAbyss = false;
};
