#pragma once

#include "engine/Saved.h"
#include "engine/Sound.h"
#include "framework/Managers.h"

// Chooses the music of a room and fades between tunes; plays effects, the same one not twice at once. Who wants to hear
// something names it: `sound->PlayOneShotSFX(sound->unlockSFX)`. What each is stands in content/templates/Sounds.xml.
class SoundManager : public Singleton<SoundManager> {
public:
    SoundManager();
    void OnFirstFrame() override;

    void BGMPlay();                       // of the current room
    void BGMPlay(const SoundClip& clip);  // none: the music fades out
    void StartMusicClip(const SoundClip& clip, double from = 0);
    void PlayOneShotSFX(const SoundClip& clip);
    template <class E>  // a list by kind; its last clip serves all further kinds
    void PlayOneShotSFX(const std::vector<SoundClip>& clips, E kind) {
        if (!clips.empty()) PlayOneShotSFX(clips[std::min(static_cast<std::size_t>(kind), clips.size() - 1)]);
    }

    // The player's settings. The panel that changes one applies it to the source, too.
    static inline Saved<bool> MusicMute{"MusicMute"}, SfxMute{"SfxMute"};
    static inline Saved<float> SoundVolume{"SoundVolume", 0.5f}, BGMVolume{"BGMVolume", 0.5f};

    FIELD(Ref<AudioSource>, musicAudio, nullptr);
    FIELD(Ref<AudioSource>, sfxAudio, nullptr);

    // Music
    FIELD(SoundClip, splashBGM, nullptr);
    FIELD(SoundClip, tutorialBGM, nullptr);
    FIELD(SoundClip, lobbyBGM, nullptr);
    FIELD(std::vector<SoundClip>, stageBGM, {});
    FIELD(SoundClip, specialStageBGM, nullptr);
    FIELD(SoundClip, middleBossBGM, nullptr);
    FIELD(SoundClip, bossBGM, nullptr);
    FIELD(SoundClip, gorgonBGM, nullptr);
    FIELD(SoundClip, voidKnightBGM, nullptr);
    FIELD(SoundClip, gaurdianBGM, nullptr);
    FIELD(SoundClip, fakeBossBGM, nullptr);
    FIELD(SoundClip, pythonBGM, nullptr);
    FIELD(SoundClip, abyssMasterBGM, nullptr);
    FIELD(SoundClip, abyssEyeBGM, nullptr);
    FIELD(SoundClip, arcBGM, nullptr);
    FIELD(SoundClip, paperBGM, nullptr);
    FIELD(SoundClip, epilogueBGM, nullptr);
    FIELD(SoundClip, waveModeBGM, nullptr);

    // Effects. Lists go by hero, monster or element.
    FIELD(SoundClip, getItemSFX, nullptr);
    FIELD(SoundClip, getHeartSFX, nullptr);
    FIELD(SoundClip, getGoldSFX, nullptr);
    FIELD(SoundClip, useAlterSFX, nullptr);
    FIELD(SoundClip, openBoxSFX, nullptr);
    FIELD(SoundClip, npcSelectSFX, nullptr);
    FIELD(SoundClip, slideSFX, nullptr);
    FIELD(SoundClip, reviveSFX, nullptr);
    FIELD(SoundClip, checkPointSFX, nullptr);
    FIELD(SoundClip, gameOverSFX, nullptr);
    FIELD(SoundClip, floorTransitionSFX, nullptr);
    FIELD(SoundClip, textTypingSFX, nullptr);
    FIELD(SoundClip, unlockSFX, nullptr);
    FIELD(SoundClip, gateOpenSFX, nullptr);
    FIELD(SoundClip, roomWonSFX, nullptr);
    FIELD(SoundClip, dropGoldSFX, nullptr);
    FIELD(SoundClip, dropKeySFX, nullptr);
    FIELD(SoundClip, dropItemSFX, nullptr);
    FIELD(SoundClip, playerGachaSFX, nullptr);
    FIELD(SoundClip, doorLockSFX, nullptr);
    FIELD(SoundClip, stoneBreakSFX, nullptr);
    FIELD(SoundClip, swampSFX, nullptr);
    FIELD(SoundClip, potBreakSFX, nullptr);
    FIELD(SoundClip, novaSFX, nullptr);
    FIELD(SoundClip, lightningSFX, nullptr);
    FIELD(SoundClip, shieldSFX, nullptr);
    FIELD(SoundClip, frozenSFX, nullptr);
    FIELD(SoundClip, stonedSFX, nullptr);
    FIELD(SoundClip, itemPurchaseSFX, nullptr);
    FIELD(SoundClip, targetSFX, nullptr);
    FIELD(SoundClip, thornSFX, nullptr);
    FIELD(SoundClip, thornMonsterSFX, nullptr);
    FIELD(SoundClip, sawSFX, nullptr);
    FIELD(SoundClip, bossEnterSFX, nullptr);
    FIELD(SoundClip, playerNewSFX, nullptr);
    FIELD(SoundClip, playerSkinSFX, nullptr);
    FIELD(SoundClip, playerPlusSFX, nullptr);          // of a step beyond the last level
    FIELD(SoundClip, playerExpSFX, nullptr);
    FIELD(std::vector<SoundClip>, playerStarSFX, {});  // of each level that a hero reaches in the roster
    FIELD(SoundClip, cageOpenSFX, nullptr);
    FIELD(SoundClip, boxOpenSFX, nullptr);
    FIELD(SoundClip, chestLevelUpSFX, nullptr);
    FIELD(SoundClip, newRelicSFX, nullptr);
    FIELD(SoundClip, campfireOnSFX, nullptr);
    FIELD(SoundClip, iceSwordAttackSFX, nullptr);
    FIELD(SoundClip, skillChargeSFX, nullptr);
    FIELD(SoundClip, campFireSFX, nullptr);
    FIELD(SoundClip, bossClearSFX, nullptr);
    FIELD(SoundClip, mysticCardSFX, nullptr);
    FIELD(SoundClip, knightSFX, nullptr);
    FIELD(SoundClip, blessLevelUpSFX, nullptr);
    FIELD(SoundClip, balanceAlterCoinSFX, nullptr);
    FIELD(SoundClip, balanceAlterBlessSFX, nullptr);
    FIELD(SoundClip, balanceAlterCurseSFX, nullptr);
    FIELD(SoundClip, hardcoreOnSFX, nullptr);
    FIELD(SoundClip, abyssEndingAttackSFX, nullptr);
    FIELD(SoundClip, artifactMadeSFX, nullptr);
    FIELD(SoundClip, petNewSFX, nullptr);
    FIELD(SoundClip, petGachaSFX, nullptr);
    FIELD(std::vector<SoundClip>, elementalSFX, {});
    FIELD(SoundClip, soulAttackSpeedUpSFX, nullptr);
    FIELD(SoundClip, soulTimeIncreaseSFX, nullptr);
    FIELD(SoundClip, arcVideoTapeDamagedSFX, nullptr);
    FIELD(SoundClip, arcPlugDamagedSFX, nullptr);
    FIELD(SoundClip, arcPlugInSFX, nullptr);
    FIELD(SoundClip, arcBombSFX, nullptr);
    FIELD(SoundClip, arcRGBExplosionSFX, nullptr);
    FIELD(SoundClip, arcLightExplosionSFX, nullptr);
    FIELD(SoundClip, arcChangeSFX, nullptr);
    FIELD(SoundClip, arcPauseSFX, nullptr);
    FIELD(SoundClip, arcadeMachineSFX, nullptr);
    FIELD(SoundClip, arcadeCoinSFX, nullptr);
    FIELD(SoundClip, arcadeWaveStartSFX, nullptr);
    FIELD(SoundClip, arcadeWaveBuffSFX, nullptr);
    FIELD(SoundClip, stageClearSFX, nullptr);
    FIELD(SoundClip, stageFailSFX, nullptr);
    FIELD(SoundClip, waveShardBonusSFX, nullptr);
    FIELD(SoundClip, coinChargeSFX, nullptr);
    FIELD(SoundClip, staticSFX, nullptr);
    FIELD(SoundClip, queenSlashAttackSFX, nullptr);
    FIELD(SoundClip, queenCloneAttackSFX, nullptr);
    FIELD(SoundClip, flameWallSFX, nullptr);
    FIELD(std::vector<SoundClip>, playerMove, {});
    FIELD(std::vector<SoundClip>, playerAttack, {});  // he strikes or shoots
    FIELD(std::vector<SoundClip>, playerHit, {});     // and meets somebody
    FIELD(std::vector<SoundClip>, playerSkill, {});
    FIELD(std::vector<SoundClip>, playerSkillCharge, {});
    FIELD(std::vector<SoundClip>, playerDamaged, {});
    FIELD(SoundClip, lightningMageThunderSFX, nullptr);
    FIELD(std::vector<SoundClip>, enemyDie, {});  // of those without a voice in EnemyData
    FIELD(SoundClip, enemyWarningSFX, nullptr);
    FIELD(SoundClip, enemyWindUpSFX, nullptr);
    FIELD(SoundClip, bossDarkKnightChargeSFX, nullptr);
    FIELD(SoundClip, bossDarkKnightAttackSFX, nullptr);
    FIELD(SoundClip, bossGorgonChargeSFX, nullptr);
    FIELD(SoundClip, bossGorgonAttackSFX, nullptr);
    FIELD(SoundClip, bossGorgonStonedSFX, nullptr);
    FIELD(SoundClip, bossGorgonBreathSFX, nullptr);
    FIELD(SoundClip, bossVoidKnightChargeSFX, nullptr);
    FIELD(SoundClip, bossDungeonMasterChargeSFX, nullptr);
    FIELD(SoundClip, bossPythonAttackSFX, nullptr);
    FIELD(SoundClip, bossAbyssMasterStompSFX, nullptr);
    FIELD(SoundClip, bossAbyssMasterPiercingSFX, nullptr);
    FIELD(SoundClip, bossAbyssMasterSpearSFX, nullptr);
    FIELD(SoundClip, bossAbyssMasterThunderSFX, nullptr);
    FIELD(SoundClip, bossAbyssMasterChargeSFX, nullptr);
    FIELD(SoundClip, bossAbyssMasterGetBeadSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeAttackSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeChargeSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeChargeAttackSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeVoidAttackSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeClawSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeTunderSFX, nullptr);
    FIELD(SoundClip, bossAbyssEyeDamagedSFX, nullptr);
    FIELD(SoundClip, enemyAbyssPlantAttackSFX, nullptr);
    FIELD(SoundClip, enemyRoyalWizardAttackSFX, nullptr);
    FIELD(SoundClip, enemyDeathCageAttackSFX, nullptr);

private:
    SoundClip MusicOfRoom() const;

    // By the name of an effect, in unscaled time: in a pause, too, something is bought twice. Four equal sounds at once would
    // be heard as one that is four times as loud.
    std::unordered_map<std::string, double> nextStart;
};
