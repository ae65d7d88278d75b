#include "ui/PausePanel.h"

#include <fmt/format.h>

#include "data/Infomation.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "framework/MyMath.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(PausePanel);

constexpr float usualVolume = 0.5f, usualInputBuffer = 0.8f;

static float InHundredths(float value) { return static_cast<float>(MyMath::RoundToInt(value * 100)) * 0.01f; }
static std::string Percent(float value) { return fmt::format("{}%", MyMath::RoundToInt(value * 100)); }

void PausePanel::OnCreated() {
    services.Ui->pausePanel = &ThisObject();
    SelectOptionTab(0);
}

void PausePanel::OnEnabled() {
    SetOption();
    SetOptionButtonText();
}

void PausePanel::Back() { services.Game->GamePause(); }

void PausePanel::SelectOptionTab(int index) {
    for (int i = 0; i < static_cast<int>(pausePanelTabs.size()); ++i) {
        pausePanelTabs[i]->SetActive(i == index);
        tabButtons[i]->Child("Cursor")->SetActive(i == index);
    }
}

void PausePanel::SetOption() {
    const SoundManager& sound = *services.Sound;
    const Infomation& profile = *services.Progression;
    musicOnOff->SetSilently(!sound.MusicMute());
    sfxOnOff->SetSilently(!sound.SfxMute());
    vibrationOnOff->SetSilently(profile.IsVibration());
    displayDMGOnOff->SetSilently(services.Game->IsDisplayDMG());
    slowmotionOnOff->SetSilently(services.Game->IsKeypadVisible());
    oneHandModeOnOff->SetSilently(profile.OneHandMode());
    struct { Slider& slider; Text& text; float value; } sliders[] = {{*bgmVolumeSlider, *bgmVolumeText, sound.BGMVolume()},
                                                                     {*volumeSlider, *volumeText, sound.SoundVolume()},
                                                                     {*inputBufferSlider, *inputBufferText, profile.IsInputBufferRate()}};
    for (auto& [slider, text, value] : sliders) {
        slider.SetSilently(value);
        text.Set(Percent(value));
    }
    ShowLanguage();
}

void PausePanel::SetOptionButtonText() {
    const bool isInRun = services.Grid->curMap && services.Grid->curMap->mapType != MapType::MapLobby && !IsTutorialScene();
    goToCampButtonText->Key(isInRun ? "ToCamp" : "Quit");
}

// ---- Sound ----

void PausePanel::MusicOnOff(bool isOn) {
    services.Sound->MusicMute(!isOn);
    services.Sound->musicAudio->Mute(!isOn);
}

void PausePanel::SFXOnOff(bool isOn) {
    services.Sound->SfxMute(!isOn);
    services.Sound->sfxAudio->Mute(!isOn);
}

void PausePanel::BGMVolumeSliderChange(float value) {
    const float volume = InHundredths(value);
    services.Sound->BGMVolume(volume);
    services.Sound->musicAudio->Volume(volume);
    bgmVolumeText->Set(Percent(volume));
}

void PausePanel::VolumeSliderChange(float value) {
    const float volume = InHundredths(value);
    services.Sound->SoundVolume(volume);
    services.Sound->sfxAudio->Volume(volume);
    volumeText->Set(Percent(volume));
}

void PausePanel::BGMVolumeSliderReset() {
    BGMVolumeSliderChange(usualVolume);
    bgmVolumeSlider->SetSilently(usualVolume);
}

void PausePanel::VolumeSliderReset() {
    VolumeSliderChange(usualVolume);
    volumeSlider->SetSilently(usualVolume);
}

// ---- Play ----

void PausePanel::InputBufferSliderChange(float value) {
    services.Progression->IsInputBufferRate(InHundredths(value));
    inputBufferText->Set(Percent(value));
}

void PausePanel::InputBufferSliderReset() {
    InputBufferSliderChange(usualInputBuffer);
    inputBufferSlider->SetSilently(usualInputBuffer);
}

void PausePanel::VibrationOnOff(bool isOn) { services.Progression->IsVibration(isOn); }
void PausePanel::DisplayDMGOnOff(bool isOn) { services.Game->IsDisplayDMG(isOn); }

void PausePanel::KeypadOnOff(bool isOn) {
    services.Game->IsKeypadVisible(isOn);
    UpdatePads();
}

void PausePanel::OneHandModeOnOff(bool isOn) {
    services.Progression->OneHandMode(isOn);
    UpdatePads();
}

void PausePanel::UpdatePads() { services.Ui->Get<BottomMenu>().UpdateControllerVisibility(); }

// ---- Language ----

void PausePanel::SelectLanguage(int index) {
    services.Progression->SelectedLanguage(LanguageCode{std::clamp(index, 0, Int(LanguageCode::Total) - 1)});
    ShowLanguage();
}

void PausePanel::ShowLanguage() {
    for (int i = 0; i < static_cast<int>(languages.size()); ++i)
        languages[i]->Child("Cursor")->SetActive(i == Int(services.Progression->SelectedLanguage()));
}

// ---- The way out ----

void PausePanel::Leave() {
    const bool isInRun = services.Grid->curMap && services.Grid->curMap->mapType != MapType::MapLobby;
    isInRun ? giveUpPopup->Open() : services.Game->GameGiveUp();
}
