#pragma once

#include "data/ArcadeWaveBuff.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

enum class AlterType : int;
enum class ArcadeMode : int;
class Enemy_ArcadeEnemyBox;
struct ArcadeData;
struct ArcadeWaveData;
struct Prize;

// The five arcade modes and their waves.
class ArcadeManager : public Singleton<ArcadeManager> {
public:
    ArcadeManager();
    void OnCreated() override;
    void OnFirstFrame() override;

    // ---- The mode of this run. It ends with the scene. ----
    ArcadeMode played;                                // Total: none
    bool PlaysArcade() const;
    bool Plays(ArcadeMode mode) const { return played == mode; }
    bool PlaysWaves() const;
    bool PlaysRage() const;                           // one blow fells anything, the hero too
    static constexpr int rageDamage = 99999;          // so much
    static const ArcadeData& DataOf(ArcadeMode mode);
    const ArcadeData& Rules() const;                  // of the mode that he plays; outside of them nothing is special
    static std::string TitleOf(ArcadeMode mode);      // the id of its name
    bool IsBanned(AlterType kind) const;

    // ---- The way into it (ArcadeManager_Entry.cpp) ----
    void EnterMode(ArcadeMode mode);                  // from the camp, for a coin. Should the way fail, nothing has changed

    // ---- What bosses win, for good. The camp tells of it. (ArcadeManager_Rewards.cpp) ----
    static const ArcadeMode ofDungeonMaster[3];
    static void Unlock(ArcadeMode mode);              // it can be played
    static void KeepWin(ArcadeMode mode);             // stored with the run's best time, both or neither
    void WaveBossFell(ArcadeWaveBossType boss);
    std::vector<Prize> TakeNews();                    // what he hasn't been told yet; skin tokens are given now
    static Saved<float>& BestTime(ArcadeMode mode);   // s; below 1: it was never won
    static SavedTable<ArcadeMode, int> arcadeUnlock, arcadeClear;  // 1: can be played, was won
    static inline SavedTable<ArcadeWaveBossType, int> arcadeWaveBossClear{"ArcadeWaveBossClear_"};
    static inline Saved<bool> newMode{"ArcadeUnlock_NewMode"}, newProduct{"ArcadeClear_NewProduct"};       // nobody has looked yet
    static inline Saved<int> arcadeClearRewardCount{"ArcadeClear_RewardCount"};                             // skin tokens that wait in the camp

    static inline Saved<int> TileSkinIndex{"TileSkinIndex"}, TorchSkinIndex{"TorchSkinIndex"}, CampfireSkinIndex{"CampfireSkinIndex"};  // see CampLook

    // ---- Coins ----
    static std::string NextCoin();                    // how long until it comes back, "0:32:10"; empty: all are there
    static std::string ChargeText();                  // the same as a sentence
    static constexpr int arcadeCoinMaxCount = 5, arcadeCoinADMaxCount = 5;
    static inline Saved<int> ArcadeADCount{"ArcadeADCount", arcadeCoinADMaxCount};  // coins that offers can still give today
    void ArcadeCoinDailyCheck();                      // all of them again, once a day

    // ---- Waves (ArcadeManager_Waves.cpp) ----
    void EnterWaveRoom();                             // the arena for the first time: they begin
    void ArcadeWaveStart();                           // the hero has pressed the button
    void OpenBossDoor(int group);                     // from the arena to that group's boss (ArcadeManager_Entry.cpp)
    int arcadeWaveCurBossLevel = 1, arcadeWaveCurLevel = 1;  // the group, and what of it: waves 1 to 3, the elite one, the boss
    std::string GetWaveName() const;                  // "Wave 2-4"
    float waveCurTime = 0;                            // s left
    int waveShardCount = 0, alterShardCost = 80;      // an altar takes so many
    float WaveShardDropRate = 30;                     // percent, for each monster
    bool IsWaveModeBossRoomUnLock = true;             // the boss's door is shut
    bool isBossClear = false, isWaveStageOnFight = false, isEliteWave = false;
    static constexpr std::size_t WaveEnemyBoxCount = 4;
    std::vector<Ref<Enemy_ArcadeEnemyBox>> arcadeWaveEnemyBoxList;  // those that the waves come out of

    // ---- Buffs between them (ArcadeManager_Buffs.cpp) ----
    bool isWaveBuffSelect = false;                    // the player still chooses
    std::array<ArcadeWaveBuff, 3> arcadeWaveBuffList; // from these
    std::vector<ArcadeWaveBuff> selectedArcadeWaveBuffList;  // taken, in their order
    bool isBuffChagne = false;                        // these are others already
    void SetWaveBuff();                               // others, once
    void SelectWaveBuff(ArcadeWaveBuff buff);
    static std::string GetWaveBuffName(ArcadeWaveBuff buff);
    static std::string GetWaveBuffText(ArcadeWaveBuff buff);

    int arcadeDamagePlus = 0, arcadeNormalDamagePlus = 0, arcadeBossDamagePlus = 0;
    float ArcadeAttackSpeedPlus = 1;                  // factor
    float ArcadeMoveSpeedPlus = 0;                    // added to the rate
    float ArcadeStoneArtifactStatRate = 1;            // how much artifacts and stones count
    int GetAttackDamage() const;
    float arcadeStoneStatAttackDelayCal(float speed) const { return speed > 1 ? 1 + (speed - 1) * ArcadeStoneArtifactStatRate : 1; }

private:
    Routine KeepTime();
    Routine Enter(ArcadeMode mode);
    bool Begin(ArcadeMode mode);

    Routine PlayWaves();
    Routine StartPressed();
    Routine Fight();
    void ChangeLevel();
    int SpawnBatch(const ArcadeWaveData& wave) const;
    void AwardRemainingWaveShards();
    Routine ChooseBuff();
    void RollBuffs();
    RoutineHandle waves;
    bool isWaveModeStart = false;                     // the button was pressed
    float waveRemainShardTime = 0;                    // s of a won wave that aren't paid yet
};
