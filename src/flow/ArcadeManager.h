#pragma once

#include "composition/Managers.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "engine/Saved.h"

class Enemy_ArcadeEnemyBox;

// The five arcade modes and their waves.
// STAND-IN: has no more than others call so far.
class ArcadeManager : public Singleton<ArcadeManager> {
public:
    static inline Saved<int> TileSkinIndex{"TileSkinIndex"}, TorchSkinIndex{"TorchSkinIndex"}, CampfireSkinIndex{"CampfireSkinIndex"};  // looks of the camp
    static constexpr int arcadeCoinMaxCount = 5, arcadeCoinADMaxCount = 5;
    static inline Saved<int> ArcadeADCount{"ArcadeADCount", arcadeCoinADMaxCount};  // coins that offers can still give today
    bool IsArcadeMode = false;
    ArcadeMode arcadeMode = ArcadeMode::EnemyWave;  // that is played, or was last
    int waveShardCount = 0, alterShardCost = 80;  // an altar takes so many
    bool IsWaveMode = false, IsRandomAlterMode = false, IsShacklesAlterMode = false, IsRageMode = false;
    bool IsWaveModeBossRoomUnLock = false;
    void ArcadeWaveStart() {}                 // unless the player still chooses
    void ChangeLevel() {}
    void WaveBuffStart() {}                   // offers the next choice
    bool isBossClear = false, isWaveBuffSelect = false, isWaveStageOnFight = false, isEliteWave = false;
    static constexpr std::size_t WaveEnemyBoxCount = 4;
    std::vector<Ref<Enemy_ArcadeEnemyBox>> arcadeWaveEnemyBoxList;  // those that the waves come out of
    float WaveShardDropRate = 0;              // percent, for each monster
    static inline SavedTable<ArcadeMode, int> arcadeUnlock{"ArcadeUnlock_"};  // 1: can be played
    static inline Saved<bool> newMode{"ArcadeUnlock_NewMode"};  // one was unlocked, and nobody has looked yet
    float ArcadeStoneArtifactStatRate = 1;    // how much artifacts and stones count
    float ArcadeAttackSpeedPlus = 1;          // factor
    float ArcadeMoveSpeedPlus = 0;            // added to the rate
    int GetAttackDamage() const { return IsRageMode ? 99999 : 0; }
    float arcadeStoneStatAttackDelayCal(float speed) const { return speed > 1 ? 1 + (speed - 1) * ArcadeStoneArtifactStatRate : 1; }
    bool IsBanned(AlterType) const { return false; }  // in the mode that is played
};
