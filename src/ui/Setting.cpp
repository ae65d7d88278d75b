#include "ui/Setting.h"

#include <fmt/format.h>

#include "engine/ObjectReader.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/Infomation.h"
#include "meta/RewardOfferManager.h"
#include "platform/NotificationManager.h"
#include "world/SoundManager.h"

COMPONENT(Setting);

// ---- What can be set ----

namespace {

template <auto& saved> float IsOn() { return saved() ? 1 : 0; }
template <auto& saved> void Switch(float isOn) { saved = isOn != 0; }

template <auto& saved> float Strength() { return saved(); }

template <PushDataID kind> float IsReminded() { return NotificationManager::isWanted[kind]() ? 1 : 0; }

template <PushDataID kind>
void Remind(float isOn) {
    services.Notifications->SetPushOnOff(kind, isOn != 0);
    services.Notifications->CancleNotification(kind);
    services.RewardOffers->RemindOfAll();  // also of what is on its way
}

using Game = GameManager;
using enum PushDataID;

const PlayerSetting settings[] = {
    {"Music", [] { return services.Sound->MusicMute() ? 0.0f : 1.0f; },
     [](float isOn) { services.Sound->MusicMute(!isOn), services.Sound->musicAudio->Mute(!isOn); }},
    {"Effects", [] { return services.Sound->SfxMute() ? 0.0f : 1.0f; },
     [](float isOn) { services.Sound->SfxMute(!isOn), services.Sound->sfxAudio->Mute(!isOn); }},
    {"MusicVolume", &Strength<SoundManager::BGMVolume>,
     [](float volume) { services.Sound->BGMVolume(volume), services.Sound->musicAudio->Volume(volume); }, 0.5f},
    {"EffectsVolume", &Strength<SoundManager::SoundVolume>,
     [](float volume) { services.Sound->SoundVolume(volume), services.Sound->sfxAudio->Volume(volume); }, 0.5f},
    {"Vibration", &IsOn<Infomation::IsVibration>, &Switch<Infomation::IsVibration>},

    {"DamageNumbers", &IsOn<Game::IsDisplayDMG>, &Switch<Game::IsDisplayDMG>},
    {"PadOverRoom", &IsOn<Game::IsKeypadVisible>, &Switch<Game::IsKeypadVisible>},
    {"OneHandMode", &IsOn<Infomation::OneHandMode>, &Switch<Infomation::OneHandMode>},
    {"InputBuffer", &Strength<Infomation::IsInputBufferRate>, [](float share) { Infomation::IsInputBufferRate = share; }, 0.8f},

    {"OfferSigns", &IsOn<Game::ADsBallon>, &Switch<Game::ADsBallon>},
    {"RemindGold", &IsReminded<Gold>, &Remind<Gold>},
    {"RemindSummon", &IsReminded<Gatcha>, &Remind<Gatcha>},
    {"RemindExperience", &IsReminded<Exp>, &Remind<Exp>},
    {"RemindHourglass", &IsReminded<Hourglass>, &Remind<Hourglass>},
};

}  // namespace

void Read(Loading& loading, const Value& value, const PlayerSetting*& field) {
    const auto found = std::ranges::find(settings, value.text, &PlayerSetting::name);
    if (found == std::end(settings)) return loading.Problem(value, "no setting is called " + value.text);
    field = &*found;
}

// ---- Its control ----

void Setting::OnCreated() {
    if (auto toggle = Beside<Toggle>()) toggle->ValueChanged.Add(this, &Setting::Switch);
    if (auto slider = Beside<Slider>()) slider->ValueChanged.Add(this, &Setting::Set);
    if (auto button = Beside<Button>()) button->OnClick(this, [this] { of->set(of->usual); });
}

void Setting::Set(float value) { of->set(static_cast<float>(MyMath::RoundToInt(value * 100)) * 0.01f); }

void Setting::Show() {
    const float value = of->get();
    if (std::exchange(shown, value) == value) return;
    if (auto toggle = Beside<Toggle>()) toggle->SetSilently(value != 0);
    if (auto slider = Beside<Slider>()) slider->SetSilently(value);
    if (auto text = Beside<Text>()) text->Set(fmt::format("{}%", MyMath::RoundToInt(value * 100)));
}
