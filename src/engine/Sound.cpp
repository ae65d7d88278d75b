#include "engine/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <fstream>
#include <limits>
#include <random>

#include "engine/Clock.h"
#include "engine/Content.h"
#include "engine/Log.h"

COMPONENT(AudioSource);

struct SoundData {
    std::string name;
    float length = 0;
    std::vector<Mix_Chunk*> shades;  // decoded when it first sounds: Step.ogg, Step.2.ogg and so on
    std::size_t shade = 0;           // that sounded last
};

namespace {

constexpr int rate = 44100;       // Hz, of the device and all that is baked
constexpr int bufferSize = 2048;  // samples: less, and a busy machine breaks the sound up; more, and blows are heard late
constexpr float longEffect = 10;  // s; what is longer is streamed

std::unordered_map<std::string, SoundData> sounds;  // of those that were asked for

// What each channel of the device plays, and for whom. The last one is the stream.
struct Channel {
    const AudioSource* source = nullptr;
    float volume = 1;
    bool isShot = false;
} channels[33];
constexpr int stream = std::size(channels) - 1;
Mix_Music* streamed = nullptr;
bool isOpen = false, isLost = false;
double nextTry = 0;  // to open it again, in real time
std::vector<std::string> heard;
constexpr std::size_t mostHeard = 1000;  // names; most games never ask for them

std::string PathOf(std::string_view name) { return ContentPath("sounds/" + std::string(name) + ".ogg"); }

// An Ogg file is a row of pages, and each tells the number of samples up to its end.
float LengthOf(std::ifstream& file) {
    constexpr int longestPage = 65307;
    file.seekg(0, std::ios::end);
    const auto size = std::min<std::streamoff>(file.tellg(), longestPage);
    std::string end(static_cast<std::size_t>(size), '\0');
    file.seekg(-size, std::ios::end).read(end.data(), size);
    const auto page = end.rfind("OggS");
    std::int64_t samples = 0;
    if (page == end.npos || page + 14 > end.size()) return 0;
    std::memcpy(&samples, &end[page + 6], sizeof samples);
    return static_cast<float>(samples) / rate;
}

SoundData* Find(std::string_view name) {
    SoundData& data = sounds[std::string(name)];
    if (data.length == 0) {
        std::ifstream file(PathOf(name), std::ios::binary);
        if (!file) return nullptr;
        data.name = name;
        data.length = LengthOf(file);
    }
    return &data;
}

// Never the same twice in a row. Chance has a source of its own here: a run with a seed goes on as it would in silence.
Mix_Chunk* NextShade(SoundData& sound) {
    static std::minstd_rand chance;
    auto& [name, length, shades, shade] = sound;
    if (shades.empty()) {
        std::string path = PathOf(name);
        do {
            shades.push_back(Mix_LoadWAV(path.c_str()));
            path = PathOf(name + '.' + std::to_string(shades.size() + 1));
        } while (std::ifstream(path));
    }
    if (shades.size() > 1) shade = (shade + 1 + chance() % (shades.size() - 1)) % shades.size();
    return shades[shade];
}

void SetVolume(int channel) {
    const auto& [source, volume, isShot] = channels[channel];
    const int level = source->Mute() ? 0 : static_cast<int>(source->Volume() * volume * MIX_MAX_VOLUME + 0.5f);
    if (channel == stream) Mix_VolumeMusic(level);
    else Mix_Volume(channel, level);
}

void Sound(SoundData& sound, const Channel& user, bool loops, double from = 0) {
    if (heard.size() == mostHeard) heard.erase(heard.begin());
    if (!user.source->Mute()) heard.push_back(sound.name);
    if (!isOpen) return;
    int channel = stream;
    if (sound.length <= longEffect)
        for (channel = 0; Mix_Playing(channel); ++channel)
            if (channel == stream - 1) return;  // nobody hears one more
    channels[channel] = user;
    SetVolume(channel);
    const std::string path = PathOf(sound.name);
    if (channel == stream) {
        Mix_FreeMusic(std::exchange(streamed, Mix_LoadMUS(path.c_str())));
        if (Mix_PlayMusic(streamed, loops ? -1 : 0) == 0 && (from == 0 || Mix_SetMusicPosition(from) == 0)) return;
    } else {
        if (Mix_PlayChannel(channel, NextShade(sound), loops ? -1 : 0) == channel) return;
    }
    Log::Warning(path + ": " + Mix_GetError());
}

// Calls a function with each channel that plays for this source.
void ForEachChannel(const AudioSource* source, auto function) {
    for (int channel = 0; channel <= stream; ++channel)
        if (channels[channel].source == source) function(channel);
}

void Silence(int channel) {
    constexpr int fadeTime = 150;  // ms, or it ends with a click
    channels[channel].source = nullptr;
    if (channel == stream) Mix_HaltMusic();
    else if (!Mix_FadeOutChannel(channel, fadeTime)) Mix_HaltChannel(channel);  // nobody hears it
}

}  // namespace

void SoundDevice::Open() {
    const bool hasServer = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    isOpen = hasServer && Mix_OpenAudio(rate, AUDIO_S16SYS, 2, bufferSize) == 0;
    if (isOpen) return static_cast<void>(Mix_AllocateChannels(stream));
    if (!isLost) Log::Warning(std::string("no sound device: ") + SDL_GetError());
    if (hasServer) SDL_QuitSubSystem(SDL_INIT_AUDIO);  // SDL counts: once too often, and it ends the events of all devices
}

void SoundDevice::Close() {
    isLost = false;
    if (!std::exchange(isOpen, false)) return;
    std::ranges::fill(channels, Channel{});
    Mix_FreeMusic(std::exchange(streamed, nullptr));
    for (auto& [name, sound] : sounds) std::ranges::for_each(std::exchange(sound.shades, {}), Mix_FreeChunk);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundDevice::Lose() {
    if (!isOpen) return;
    Log::Warning("the sound device is gone");
    Close();
    isLost = true, nextTry = 0;
}

void SoundDevice::Recover() {
    constexpr double interval = 3;  // s
    if (!isLost || Clock::RealTime() < nextTry) return;
    nextTry = Clock::RealTime() + interval;
    Open();
    if (!isOpen) return;
    isLost = false;
    for (auto& source : Objects::All<AudioSource>())
        if (source->loop && source->IsPlaying()) source->Play();  // the others have ended
}

void SoundDevice::Pause(bool paused) {
    if (!isOpen) return;
    paused ? (Mix_Pause(-1), Mix_PauseMusic()) : (Mix_Resume(-1), Mix_ResumeMusic());
}

std::vector<std::string> SoundDevice::TakeHeard() { return std::exchange(heard, {}); }

bool SoundClip::Exists(std::string_view name) { return Find(name) != nullptr; }

SoundClip::SoundClip(std::string_view name) : data(Find(name)) {
    if (!data) throw KeyNotFoundError("no sound of this name: " + std::string(name));
}

const std::string& SoundClip::Name() const {
    static const std::string none;
    return data ? data->name : none;
}

float SoundClip::Length() const { return data ? data->length : 0; }

void Read(Loading& loading, const Value& value, SoundClip& field) {
    if (value.text.empty()) field = nullptr;
    else if (SoundClip::Exists(value.text)) field = SoundClip(value.text);
    else loading.Problem(value, "no sound of this name in content/music or content/effects: " + value.text);
}

void AudioSource::OnEnabled() {
    if (playOnAwake) Play();
}

void AudioSource::OnDisabled() {
    end = 0;
    ForEachChannel(this, Silence);
}

void AudioSource::Play(double from) {
    Stop();
    if (!clip || !IsActiveAndEnabled()) return;
    end = loop ? std::numeric_limits<double>::infinity() : Clock::unscaledTime + clip.Length() - from;
    Sound(*clip.data, {this, 1, false}, loop, from);
}

void AudioSource::Stop() {
    end = 0;
    ForEachChannel(this, [](int channel) {
        if (!channels[channel].isShot) Silence(channel);
    });
}

double AudioSource::Position() const {
    return channels[stream].source == this ? std::max(Mix_GetMusicPosition(streamed), 0.0) : 0;
}

bool AudioSource::IsPlaying() const { return Clock::unscaledTime < end; }

void AudioSource::PlayOneShot(const SoundClip& shot, float shotVolume) {
    if (shot && IsActiveAndEnabled()) Sound(*shot.data, {this, shotVolume, true}, false);
}

void AudioSource::Volume(float value) {
    volume = std::clamp(value, 0.0f, 1.0f);
    ForEachChannel(this, SetVolume);
}

void AudioSource::Mute(bool value) {
    mute = value;
    ForEachChannel(this, SetVolume);
}
