#pragma once

#include "composition/Managers.h"
#include "data/InterfaceTypes.h"
#include "ui/Panel.h"

// The pause: the player's settings, and the way out. Each setting belongs to the manager that keeps it; this only shows and
// changes it. The game's manager opens and closes the panel, since time stands still meanwhile.
// STAND-IN: notifications, the chest's balloon, links, the cloud and coupons have no place here yet.
class PausePanel : public Popup {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void Back() override;

    void SetOption();                         // all that is shown, from what the managers say
    void SetOptionButtonText();
    void SelectOptionTab(int index);
    void MusicOnOff(bool isOn);
    void SFXOnOff(bool isOn);
    void BGMVolumeSliderChange(float value);
    void VolumeSliderChange(float value);
    void InputBufferSliderChange(float value);
    void BGMVolumeSliderReset();              // a touch of the number brings the usual strength back
    void VolumeSliderReset();
    void InputBufferSliderReset();
    void VibrationOnOff(bool isOn);
    void DisplayDMGOnOff(bool isOn);
    void KeypadOnOff(bool isOn);
    void OneHandModeOnOff(bool isOn);
    void SelectLanguage(int index);
    void Leave();                             // asks first
    OPERATIONS(SelectOptionTab, MusicOnOff, SFXOnOff, BGMVolumeSliderChange, VolumeSliderChange, InputBufferSliderChange,
               BGMVolumeSliderReset, VolumeSliderReset, InputBufferSliderReset,
               VibrationOnOff, DisplayDMGOnOff, KeypadOnOff, OneHandModeOnOff, SelectLanguage, Leave);

    FIELD(std::vector<Ref<Object>>, pausePanelTabs);
    FIELD(std::vector<Ref<Object>>, tabButtons);
    FIELD(Ref<Toggle>, musicOnOff);
    FIELD(Ref<Toggle>, sfxOnOff);
    FIELD(Ref<Toggle>, vibrationOnOff);
    FIELD(Ref<Toggle>, displayDMGOnOff);
    FIELD(Ref<Toggle>, slowmotionOnOff);      // the pad over the room
    FIELD(Ref<Toggle>, oneHandModeOnOff);
    FIELD(Ref<Slider>, bgmVolumeSlider);
    FIELD(Ref<Slider>, volumeSlider);
    FIELD(Ref<Slider>, inputBufferSlider);
    FIELD(Ref<Text>, bgmVolumeText);
    FIELD(Ref<Text>, volumeText);
    FIELD(Ref<Text>, inputBufferText);
    FIELD(std::vector<Ref<Object>>, languages);  // buttons, by LanguageCode
    FIELD(Ref<Text>, goToCampButtonText);
    FIELD(Ref<Popup>, giveUpPopup);
    FIELD(Ref<Popup>, quitPopup);

private:
    void ShowLanguage();
    void UpdatePads();
};
