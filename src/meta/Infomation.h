#pragma once

#include "engine/Saved.h"
#include "framework/Managers.h"

enum class DungeonMaster : int;
enum class LanguageCode : int;
enum class MedalType : int;
enum class NPCType : int;
enum class PetType : int;
enum class PlayerType : int;
class Player;
struct PlayerProgressData;

// The player's profile, which outlives all scenes: gold, what each hero has reached, options, guides that were seen.
// A damaged value costs that value, never the profile.
class Infomation : public Singleton<Infomation> {
public:
    Infomation();
    void OnCreated() override;
    void InfomationInit();  // mends what is stored; again after a cloud save was installed

    // ---- Gold ----
    int Gold() const { return gold; }
    void Gold(int value);
    void AddGold(int amount, bool includeActiveCheckpoint = false);
    void AddGoldWithoutPresentation(int amount, bool includeActiveCheckpoint = false);
    void RefreshGoldPresentation();
    static int AddGoldWithoutOverflow(int current, int delta);
    Unsaved<int> CheckPointGold;  // at the last lit camp fire
    void KeepRun() { CheckPointGold = gold; }
    void RestoreRun() { Gold(CheckPointGold); }
    // Changes gold from one known value to another, once: the receipt says that it was done. Never throws.
    struct GoldChangeRequest {
        int expectedGold = 0, targetGold = 0, expectedCheckpointGold = -1, targetCheckpointGold = -1;
        std::string receiptKey = {}, receiptValue = {};
    };
    bool TrySetGoldDurably(const GoldChangeRequest& request);

    // ---- Options and counters ----
    static inline Saved<int> DestinyAlter{"DestinyAlter"}, AlterBanUpgrade{"AlterBanUpgrade"};
    static inline Saved<bool> AutoSave{"AutoSave"}, Notification{"Notification", true};
    static inline Saved<float> IsInputBufferRate{"IsInputBufferRate", 0.8f};
    static inline Saved<bool> IsVibration{"Vibration", true}, ControllerMiniMode{"ControllerMiniMode"}, OneHandMode{"OneHandMode"};
    static inline Saved<int> ControllerDir{"ControllerDir"}, ControllerSize{"ControllerSize", 1};
    LanguageCode SelectedLanguage() const { return LanguageCode{selectedLanguage()}; }
    void SelectedLanguage(LanguageCode value);

    // ---- Heroes ----
    const PlayerProgressData& ProgressData(PlayerType type) const;
    std::string CurPlayerSkinName() const;
    int CurPlayerSkinPrice() const;
    void SkinUnlock(PlayerType type, int index);
    void SetSkin(PlayerType type, int index);
    void InitSkin(Player& player);
    void ShowSkin(Player& player, int index);  // also one that isn't owned
    void MedalUnlock(PlayerType type, MedalType medal);
    void AddPlusExperience(PlayerType type, int plusExperience);
    void PlusLevelInit(PlayerType type);
    void AbyssLevelInit(PlayerType type);
    bool SelectedUltimateSkillA(PlayerType type) const { return playerPlusLevel[type] >= 5 && playerUltimateSkill[type] == 1; }
    bool SelectedUltimateSkillB(PlayerType type) const { return playerPlusLevel[type] >= 5 && playerUltimateSkill[type] == 2; }
    int PassiveAlterA(PlayerType type) const { return playerPlusLevel[type] < 1 ? -1 : playerPassiveAlterA[type]; }
    int PassiveAlterB(PlayerType type) const { return playerPlusLevel[type] > 2 ? playerPassiveAlterB[type] : -1; }

    static constexpr int maxLevel = 5, maxPlusLevel = 5;
    static constexpr int playerMaxPiece[] = {20, 30, 40, 50, 60};                        // pieces for each hero level
    static constexpr int playerPlusLevelNeedExp[] = {20000, 28000, 40000, 56000, 90000};
    static constexpr float attackDistance = 0.3f;  // squared tiles from a cell's middle, within which a monster stands there
    static constexpr int needAbyssExperience = 300;                                      // for each abyss level

    static SavedTable<PlayerType, int> playerUnlock;               // 0 locked, 1 unlocked, 2 unlocked by a grant to every hero
    static SavedTable<PlayerType, int> playerPiece, playerLevel;
    static SavedTable<PlayerType, int> playerPlusLevel, playerPlusExperience;
    static SavedTable<PlayerType, int> playerPassiveAlterA, playerPassiveAlterB;  // by its place among those offered, or -1
    static SavedTable<PlayerType, int> playerUltimateSkill;        // 0 none, 1 A, 2 B
    static SavedTable<PlayerType, std::string> playerMedal;        // "Royal:1/Hardcore:0"
    static SavedTable<PlayerType, int> playerAbyssLevel, playerAbyssPoint;
    static SavedTable<PlayerType, float> playerAbyssExperience;
    static SavedTable<PlayerType, int> playerSkin;
    static SavedTable<PlayerType, std::string> playerSkinOwn;      // by name, as the medals
    static bool IsOpen(PlayerType type) { return playerUnlock[type] > 0; }
    static bool HasMedal(PlayerType type, MedalType medal);
    bool OwnsSkin(PlayerType type, int index) const;

    static SavedTable<PetType, int> petUnlock;
    static bool HasPet(PetType type);
    static SavedTable<NPCType, int> npcEscape;                     // 0: held captive
    static bool IsFree(NPCType npc) { return npcEscape[npc] == 1; }
    static void SetFree(NPCType npc) { if (!IsFree(npc)) npcEscape[npc] = 1; }
    static bool allPlayerUnlock() { return std::ranges::none_of(playerUnlock, [](int unlock) { return unlock <= 0; }); }
    static bool allPetUnlock();

    static inline Saved<int> bossClear{"BossClear"}, stageStart{"StageStart"}, petEscape{"PetEscape"};
    static inline Saved<int> FirstCampGoldSummonState{"FirstCampGoldSummonState"};  // 1: the first one for gold brings a new hero
    static inline Saved<int> tutorial{"Tutorial"}, tutorialClear{"TutorialClear"}, tutorialDie{"TutorialDie"}, tutorialStone{"TutorialStone"},
        tutorialBattle{"TutorialBattle"}, tutorialPet{"TutorialPet"}, tutorialSkip{"TutorialSkip"};
    ::DungeonMaster DungeonMasterType() const { return ::DungeonMaster{dungeonMasterType()}; }
    void DungeonMasterType(::DungeonMaster value) { dungeonMasterType = Int(value); }
    static inline Saved<std::vector<std::string>> UsedEventCoupons{"UsedEventCoupons"};
    std::string BeHit, ClearBoss;              // what struck the hero last; the boss that fell last
    bool GaveUp() const { return BeHit == "GiveUp"; }
    std::string prevSceneName;
    bool isDie = false;

    Event<> GoldChange, LanguageChange, PlayerAbyssExperienceChange, PlayerPlusLevelExperienceChange;

private:
    void LoadHero(PlayerType type);
    void LoadSkins(PlayerType type);
    void LoadPetGuide();

    static inline Saved<int> gold{"Gold"}, selectedLanguage{"SelectedLanguage"}, dungeonMasterType{"DungeonMasterType"};
};
