#include "world/SoundManager.h"

#include "dungeon/GridManager.h"
#include "dungeon/RoomClass.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/Tween.h"
#include "engine/ui/Controls.h"
#include "flow/TutorialScene.h"

COMPONENT(SoundManager);

constexpr float fadeTime = 0.25f;  // s
constexpr double sfxDelay = 0.1;   // s, before the same effect may start again

static const bool buttonsAreHeard = (Button::PlaySound = [](const SoundClip& clip) {
    if (auto sound = services.Sound) sound->PlayOneShotSFX(clip);
}) != nullptr;

SoundManager::SoundManager() = default;

void SoundManager::OnFirstFrame() {
    for (AnySaved* option : std::initializer_list<AnySaved*>{&MusicMute, &SfxMute, &SoundVolume, &BGMVolume}) option->Write();
    musicAudio->Mute(MusicMute);
    musicAudio->Volume(BGMVolume);
    sfxAudio->Mute(SfxMute);
    sfxAudio->Volume(SoundVolume);
}

// ---- Music ----

SoundClip SoundManager::MusicOfRoom() const {
    const GridManager& grid = *services.Grid;
    int index = grid.curMap->mapIndex;
    if (index <= Int(NeutralMap::Intersection) || index == NeutralMap::ShortcutMap) return lobbyBGM;
    if (index == NeutralMap::AbyssPassageA || index == NeutralMap::AbyssPassageB || index == SpecialMap::BossOutSide) return nullptr;
    if (index == SpecialMap::BossDarkKnightGeneral) return middleBossBGM;
    if (grid.curMap->IsNamed("BossMap_Arc")) return arcBGM;
    if (index == SpecialMap::EnemyWave) return waveModeBGM;

    int end = RoomClass::firstListed + static_cast<int>(grid.specialMaps.size() + grid.abyssSpecialMaps.size());
    if (index < end) return specialStageBGM;
    const auto& levels = grid.CurStageData().mapLevelDatas;
    end += static_cast<int>(grid.abyssSpecialEnemyMaps.size() + (levels.size() > RoomClass::middleBosses ? levels[RoomClass::middleBosses].mapName.size() : 0));
    if (index < end) return middleBossBGM;
    if (grid.isBossMap) {  // its number is one of the stage that he ends, and the next one has begun
        const std::pair<const char*, const SoundClip&> bosses[] = {
            {"Prince", fakeBossBGM}, {"AbyssMaster", abyssMasterBGM}, {"AbyssEye", abyssEyeBGM}, {"Gorgon", gorgonBGM},
            {"VoidKnight", voidKnightBGM}, {"Gaurdian", gaurdianBGM}, {"Python", pythonBGM}};
        for (auto& [name, clip] : bosses)
            if (grid.curMap->IsNamed(name)) return clip;
        return bossBGM;
    }
    int stage = grid.selectedStage;
    std::size_t entry = stage >= 11 ? 6 : stage >= 9 ? 5 : stage == 8 ? 4 : stage == 7 ? 3 : stage == 5 ? 2 : stage == 3 ? 1 : 0;
    if (entry >= stageBGM.size()) return nullptr;
    const std::string deeper = stageBGM[entry].Name() + "Deeper";
    const bool isHalfWay = 2 * grid.GetCurStageCount() < grid.GetStageCount();
    return isHalfWay && SoundClip::Exists(deeper) ? SoundClip(deeper) : stageBGM[entry];
}

void SoundManager::BGMPlay() {
    if (IsTutorialScene()) return;
    if (services.Grid->curMap) BGMPlay(MusicOfRoom());
}

void SoundManager::BGMPlay(const SoundClip& clip) {
    if (!musicAudio) return;
    AudioSource& music = *musicAudio;
    Tweens::Kill(music);
    if (clip && clip == music.clip) {
        if (!music.IsPlaying()) music.Play();
        Tween::Volume(music, BGMVolume, fadeTime).SetEase(Ease::InSine).SetUnscaled();
    } else if (clip && (!music.clip || !music.IsPlaying())) {
        StartMusicClip(clip);
    } else if (music.clip && !music.IsPlaying()) {
        music.clip = nullptr;
        music.Volume(0);
    } else if (music.clip) {
        Tween::Volume(music, 0, fadeTime).SetEase(Ease::OutSine).SetUnscaled().OnComplete(this, [this, clip] {
            const bool isDeeper = clip && clip.Name() == musicAudio->clip.Name() + "Deeper";  // the same bars, with a layer
            const double from = isDeeper ? musicAudio->Position() : 0;
            musicAudio->Stop();
            musicAudio->clip = nullptr;
            StartMusicClip(clip, from);
        });
    }
}

void SoundManager::StartMusicClip(const SoundClip& clip, double from) {
    if (!musicAudio || !clip) return;
    musicAudio->clip = clip;
    musicAudio->Volume(0);
    musicAudio->Play(from);
    Tween::Volume(*musicAudio, BGMVolume, fadeTime).SetEase(Ease::InSine).SetUnscaled();
}

// ---- Effects ----

void SoundManager::PlayOneShotSFX(const SoundClip& clip) {
    if (!clip || !sfxAudio) return;
    double& next = nextStart[clip.Name()];
    if (Clock::unscaledTime < next - Clock::instant) return;
    next = Clock::unscaledTime + std::min<double>(sfxDelay, clip.Length());
    sfxAudio->PlayOneShot(clip);
}
