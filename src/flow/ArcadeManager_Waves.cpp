#include <fmt/format.h>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/Trap_Alter.h"
#include "enemies/Enemy_EnemyBox.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/ArcadeWaveMapStage.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "ui/UIManager.h"
#include "ui/WavePanel.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

// A group is three waves, an elite one and a boss in his own room. Behind the third one waits the last boss alone.
constexpr int eliteLevel = 4, lastGroup = 4;
constexpr int firstShards = 200, shardsOfElite = 100;
constexpr float waveRemainTime = 20, waveEliteRemainTime = 40;  // s, beyond what the batches take
constexpr float breath = 1;                                      // s, before each wave
constexpr float overtime = 5;                                    // s; each costs a point
constexpr float nextTry = 0.25f;                                 // s, when no nest has room
constexpr int patience = 20;                                     // of such tries

static Player& Hero() { return *services.Game->CurPlayer(); }
static Ref<ArcadeWaveMapStage> Stage() { return services.Grid->curMap->Beside<ArcadeWaveMapStage>(); }

void ArcadeManager::EnterWaveRoom() {
    if (!waves.IsRunning()) waves = Start(PlayWaves());
}

Routine ArcadeManager::PlayWaves() {
    const Ref<Map> arena = services.Grid->curMap;
    waveShardCount = firstShards;
    if (arcadeWaveEnemyBoxList.size() < WaveEnemyBoxCount)
        Logger::Warning(fmt::format("Arcade wave map contains {} active enemy boxes; expected {}.", arcadeWaveEnemyBoxList.size(), WaveEnemyBoxCount), "ArcadeManager");
    services.Ui->Get<WavePanel>().ThisObject().SetActive(true);
    services.Buffs->ChangeMap();
    co_await Until([] { return services.Game->FloorStart(); });
    for (int group = 1;; ++group) {
        co_await ChooseBuff();
        if (group < lastGroup) {
            co_await StartPressed();
            for (int wave = 1; wave < eliteLevel; ++wave) co_await Fight();
            co_await ChooseBuff();
            co_await StartPressed();
            co_await Fight();
            co_await ChooseBuff();
        }
        isBossClear = false;
        OpenBossDoor(group);
        co_await Until([arena] { return services.Grid->curMap != arena; });
        isWaveStageOnFight = true;
        co_await Until([this, arena] { return isBossClear && services.Grid->curMap == arena && services.Game->FloorStart(); });
        ChangeLevel();
    }
}

std::string ArcadeManager::GetWaveName() const { return services.Strings->GetString("WaveNumber", arcadeWaveCurBossLevel, arcadeWaveCurLevel); }

// ---- Between them ----

// For blessings and pet, each level is a new floor, and so is the fight that the button begins.
static void BeginFloor() {
    const Ref<Pet> pet = services.Game->CurPet();
    services.Buffs->MapChangeInit();
    if (pet) pet->MapChangeInit();
    services.Buffs->ChangeMap();
    if (pet) pet->MapChange();
}

void ArcadeManager::ChangeLevel() {
    if (++arcadeWaveCurLevel > eliteLevel + 1) ++arcadeWaveCurBossLevel, arcadeWaveCurLevel = 1;
    isEliteWave = arcadeWaveCurLevel >= eliteLevel || arcadeWaveCurBossLevel >= lastGroup;
    isWaveStageOnFight = false;
    IsWaveModeBossRoomUnLock = true;
    waveCurTime = 0;
    services.Ui->Get<WavePanel>().ShowCleared();
    services.Ui->StageNameSet();
    if (const Ref<Object> won = services.Grid->curMap->ThisObject().Child("Won")) won->Destroy();  // the next boss's door is celebrated, too

    Hero().LeaveRoom(true);
    services.Buffs->PrepareForMapUnload();
    services.ObjectPools->PushAll();
    services.ObjectPools->ReturnInactiveCombatEnemies();
    BeginFloor();
    if (arcadeWaveCurLevel >= eliteLevel)
        for (auto& altar : std::vector(services.Grid->curMap->AlterList)) altar->AlterChange();
}

Routine ArcadeManager::StartPressed() {
    isWaveModeStart = false;
    if (const auto stage = Stage()) stage->SetStartButton(false);
    co_await Until([this] { return isWaveModeStart; });
}

void ArcadeManager::ArcadeWaveStart() {
    if (isWaveBuffSelect || isWaveModeStart) return;
    isWaveModeStart = true;
    if (const auto stage = Stage()) stage->SetStartButton(true), stage->ButtonPressSound();
    for (auto& altar : std::vector(services.Grid->curMap->AlterList)) altar->AlterIconBlind();
    BeginFloor();
}

// ---- A wave ----

int ArcadeManager::SpawnBatch(const ArcadeWaveData& wave) const {
    auto nests = arcadeWaveEnemyBoxList;
    Random::Shuffle(nests);
    int came = 0;
    for (auto& nest : nests) came += came < wave.nests && nest->Spawn(wave);
    return came;
}

// All batches of it come, one after the other. The first two waves of a group end with their time, whoever is left; the
// third one and the elite one must be won, and who takes longer pays for it.
Routine ArcadeManager::Fight() {
    const ArcadeWaveData& wave = RecordOf<ArcadeWaveData>(fmt::format("Wave{}_{}", arcadeWaveCurBossLevel, arcadeWaveCurLevel));
    const bool isElite = arcadeWaveCurLevel == eliteLevel, mustBeWon = arcadeWaveCurLevel >= eliteLevel - 1;
    waveCurTime = (isElite ? waveEliteRemainTime : waveRemainTime) + wave.spawnTime * static_cast<float>(wave.spawnMaxCount);
    co_await Seconds(breath);
    isWaveStageOnFight = true;

    int batches = 0, failures = 0;
    float untilBatch = 0, untilPrice = 0;
    for (;; co_await NextFrame) {
        if (!Hero().ExistHP()) continue;  // something may bring him back
        const bool isEmpty = services.Grid->curMap->IsWon();
        if (isEmpty && batches == wave.spawnMaxCount) break;

        untilBatch -= Clock::delta;
        if (batches < wave.spawnMaxCount && (untilBatch <= 0 || (isElite && isEmpty && batches > 0))) {
            const bool came = SpawnBatch(wave) > 0;
            untilBatch = came ? wave.spawnTime : nextTry;
            failures = came ? 0 : failures + 1;
            if (came) ++batches;
            if (failures == patience) {
                Logger::Error(isElite ? "엘리트 웨이브 몬스터를 소환할 수 없어 현재 소환 단계를 종료합니다." : "웨이브 몬스터를 소환할 수 없어 현재 소환 단계를 종료합니다.", "ArcadeManager");
                batches = wave.spawnMaxCount;
            }
        }

        waveCurTime = std::max(waveCurTime - Clock::delta, 0.0f);
        if (waveCurTime > 0) continue;
        if (!mustBeWon) break;
        if ((untilPrice -= Clock::delta) > 0) continue;
        untilPrice = overtime;
        Harm(Hero(), {.damage = 1, .cause = "ArcadeWaveTime", .guards = 0});
    }

    // Up to 2 s of an ordinary wave aren't worth the trouble: they are paid with the next ones.
    if (waveCurTime > 0) waveRemainShardTime = waveCurTime;
    if (waveRemainShardTime > (isElite ? 0 : 2)) AwardRemainingWaveShards();
    if (isElite) waveShardCount += shardsOfElite;
    ChangeLevel();
}

void ArcadeManager::AwardRemainingWaveShards() {
    const int seconds = static_cast<int>(std::exchange(waveRemainShardTime, 0));
    int bonus = 2 * seconds;
    for (const ArcadeWaveBuff& buff : selectedArcadeWaveBuffList)
        if (buff.buffType == ArcadeWaveBuffType::QuickSweep) bonus += seconds / buff.Values()[0] * buff.Values()[1];
    if (bonus == 0) return;
    waveShardCount += bonus;
    services.Sound->PlayOneShotSFX(services.Sound->waveShardBonusSFX);
    services.Ui->Get<WavePanel>().ShowBonus(bonus);
}
