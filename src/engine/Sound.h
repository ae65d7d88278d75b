#pragma once

#include "engine/Component.h"

struct SoundData;

// A baked tune or effect by its name in content/music/ or content/effects/. Cheap to copy and compare. Empty: none. One with
// several shades sounds in another one each time.
class SoundClip {
public:
    SoundClip() = default;
    SoundClip(std::nullptr_t) {}
    explicit SoundClip(std::string_view name);  // throws KeyNotFoundError
    static bool Exists(std::string_view name);

    const std::string& Name() const;  // "" for none
    float Length() const;             // s
    explicit operator bool() const { return data != nullptr; }
    bool operator==(const SoundClip&) const = default;

private:
    friend class AudioSource;
    SoundData* data = nullptr;
};
void Read(Loading& loading, const Value& value, SoundClip& field);

// Plays sounds, whatever the time scale. How long they last follows the clock, so that all of this also works without a
// device. Of clips longer than 10 s only one sounds at a time: the one that was started last.
class AudioSource : public Component {
public:
    FIELD(SoundClip, clip, nullptr);
    FIELD(bool, loop, false);
    FIELD(bool, playOnAwake, false);  // each time it is enabled

    void Play(double from = 0);       // from this second of the clip
    double Position() const;          // of a clip that is streamed, s
    void Stop();                      // one-shots ring out
    bool IsPlaying() const;           // the clip; one-shots don't count
    void PlayOneShot(const SoundClip& shot, float shotVolume = 1);

    float Volume() const { return volume; }
    void Volume(float value);         // 0 to 1, of all that it plays
    bool Mute() const { return mute; }
    void Mute(bool value);

    void OnEnabled() override;
    void OnDisabled() override;       // silences its one-shots, too

private:
    FIELD(float, volume, 1);
    FIELD(bool, mute, false);
    double end = 0;                   // when the clip will have ended, in unscaled time
};

// Where there is no device, sounds are silent and all else is the same.
struct SoundDevice {
    static void Open();
    static void Close();
    static void Lose();                           // its server has ended
    static void Recover();                        // a step of the frame: sound comes back with its server
    static void Pause(bool paused);
    static std::vector<std::string> TakeHeard();  // what has sounded since the last call, with or without a device
};
