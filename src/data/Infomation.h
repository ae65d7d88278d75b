#pragma once

#include "composition/Managers.h"
#include "data/AlterTypes.h"
#include "engine/Table.h"
#include "data/InterfaceTypes.h"
#include "data/NPCTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "engine/Event.h"

class Player;

// A skin of a hero. The first one is always owned.
struct PlayerSkinData {
    FIELD(std::string, name);
    FIELD(int, price, 0);
};

// What a hero's record says beside its numbers: its skins, and the passive blessings that plus levels offer.
struct PlayerProgressData {
    FIELD(std::vector<PlayerSkinData>, skinDatas, {});
    FIELD(std::vector<AlterType>, passiveAlterA, {});
    FIELD(std::vector<AlterType>, passiveAlterB, {});
};

// The player's profile, which outlives all scenes: gold, what each hero has reached, options, guides that were seen.
// Every change is stored at once under a key of its own; a damaged value costs that value, never the profile.
class Infomation : public Singleton<Infomation> {
public:
    Infomation();
    void OnCreated() override;
    void InfomationInit();  // reads all of it; again after a cloud save was installed

    // ---- Gold ----
    int Gold() const { return gold; }
    void Gold(int value);
    void AddGold(int amount, bool includeActiveCheckpoint = false);
    void AddGoldWithoutPresentation(int amount, bool includeActiveCheckpoint = false);
    void RefreshGoldPresentation();
    static int AddGoldWithoutOverflow(int current, int delta);
    int CheckPointGold() const { return checkPointGold; }  // at the last lit camp fire
    void CheckPointGold(int value) { checkPointGold = std::max(0, value); }
    // Changes gold from one known value to another, once: the receipt says that it was done. Never throws.
    struct GoldChangeRequest {
        int expectedGold = 0, targetGold = 0, expectedCheckpointGold = -1, targetCheckpointGold = -1;
        std::string receiptKey = {}, receiptValue = {};
    };
    bool TrySetGoldDurably(const GoldChangeRequest& request);

    // ---- Options and counters, stored when set ----
    int DestinyAlter() const { return destinyAlter; }
    void DestinyAlter(int value);
    int AlterBanUpgrade() const { return alterBanUpgrade; }
    void AlterBanUpgrade(int value);
    bool AutoSave() const { return autoSave; }
    void AutoSave(bool value);
    float IsInputBufferRate() const { return inputBufferRate; }
    void IsInputBufferRate(float value);
    bool IsVibration() const { return isVibration; }
    void IsVibration(bool value);
    bool ControllerMiniMode() const { return controllerMiniMode; }
    void ControllerMiniMode(bool value);
    bool OneHandMode() const { return oneHandMode; }
    void OneHandMode(bool value);
    int ControllerDir() const { return controllerDir; }
    void ControllerDir(int value);
    int ControllerSize() const { return controllerSize; }
    void ControllerSize(int value);
    LanguageCode SelectedLanguage() const { return selectedLanguage; }
    void SelectedLanguage(LanguageCode value);

    // ---- Heroes ----
    const PlayerProgressData& ProgressData(PlayerType type) const;
    std::string CurPlayerSkinName() const;
    int CurPlayerSkinPrice() const;
    void SkinUnlock(PlayerType type, int index);
    void SetSkin(PlayerType type, int index);
    void InitSkin(Player& player);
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
    static constexpr int plusLevel1Need[] = {30, 30, 30, 1}, plusLevel3Need[] = {3, 3, 3, 1}, plusLevel5Need[] = {1, 1, 1, 50000};
    static constexpr float attackDistance = 0.3f;  // squared tiles from a cell's middle, within which a monster stands there
    static constexpr int needAbyssExperience = 300;                                      // for each abyss level

    Table<PlayerType, int> playerUnlock;      // 0 locked, 1 unlocked, 2 unlocked by a grant to every hero
    Table<PlayerType, int> playerPiece, playerLevel, playerPlusLevel, playerPlusExperience;
    Table<PlayerType, int> playerPassiveAlterA, playerPassiveAlterB;  // an AlterType, or -1
    Table<PlayerType, int> playerUltimateSkill;                       // 0 none, 1 A, 2 B
    Table<PlayerType, Table<MedalType, int>> playerMedal;
    Table<PlayerType, int> playerAbyssLevel, playerAbyssPoint;
    Table<PlayerType, float> playerAbyssExperience;
    Table<PlayerType, int> playerSkin;
    Table<PlayerType, std::vector<int>> playerSkinOwn;                // 1: owned
    Table<PetType, int> petUnlock;
    Table<NPCType, int> npcEscape;
    bool allPlayerUnlock = false, allPetUnlock = false;

    int bossClear = 0, stageStart = 0, petEscape = 0;
    int tutorial = 0, tutorialClear = 0, tutorialDie = 0, tutorialStone = 0, tutorialBattle = 0, tutorialPet = 0;
    ::DungeonMaster DungeonMasterType = ::DungeonMaster::Prince;
    std::string BeHit, ClearBoss;              // what struck the hero last; the boss that fell last
    std::vector<std::string> UsedEventCoupons;
    std::string prevSceneName;
    bool isDie = false;

    Event<> GoldChange, LanguageChange, PlayerAbyssExperienceChange, PlayerPlusLevelExperienceChange;

private:
    void ReadAgain();
    void LoadHero(PlayerType type);
    void LoadSkins(PlayerType type);
    void LoadPetGuide();
    void ShowSkin(Player& player, int index);
    std::string SkinText(PlayerType type) const;

    int gold = 0, checkPointGold = 0, destinyAlter = 0, alterBanUpgrade = 0, controllerDir = 0, controllerSize = 1;
    float inputBufferRate = 0.8f;
    bool autoSave = false, isVibration = true, controllerMiniMode = false, oneHandMode = false;
    LanguageCode selectedLanguage = LanguageCode::USA;
};
