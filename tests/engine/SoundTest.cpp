#include <SDL.h>
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Random.h"
#include "engine/Sound.h"

namespace {

// With no device and with one that plays nothing, the same must come out.
class Sound : public testing::TestWithParam<bool> {
protected:
    Sound() { if (GetParam()) SoundDevice::Open(); }
    ~Sound() override { SoundDevice::Close(); }
    static void Pass(double seconds) {
        for (double end = Clock::unscaledTime + seconds - 1e-6; Clock::unscaledTime < end;) Engine::Frame(0.05);
    }

    Object& speaker = Object::Make("Speaker");
    AudioSource& source = speaker.Add<AudioSource>();
};
INSTANTIATE_TEST_SUITE_P(Device, Sound, testing::Bool());

TEST_P(Sound, LastsAsLongAsItsClip) {
    source.clip = SoundClip("Heal");
    EXPECT_NEAR(source.clip.Length(), 1.1, 0.05);
    EXPECT_FALSE(source.IsPlaying());
    Clock::timeScale = 0;
    source.Play();
    source.PlayOneShot(SoundClip("Coin"));
    Pass(1);
    EXPECT_TRUE(source.IsPlaying());
    Pass(0.2);
    EXPECT_FALSE(source.IsPlaying()) << "also while the game is paused";

    source.loop = true;
    source.Play();
    Pass(5);
    EXPECT_TRUE(source.IsPlaying());
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    speaker.SetActive(false);
    speaker.SetActive(true);
    EXPECT_FALSE(source.IsPlaying()) << "hidden objects are silent";
    source.playOnAwake = true;
    speaker.SetActive(false);
    speaker.SetActive(true);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_P(Sound, TakesMoreThanTheDeviceCanPlay) {
    source.clip = SoundClip("Camp");
    source.Play();
    for (int i = 0; i < 100; ++i) source.PlayOneShot(SoundClip("Coin"));
    source.Volume(3);
    source.Mute(true);
    EXPECT_EQ(source.Volume(), 1);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_P(Sound, ComesBackWithItsDevice) {
    source.clip = SoundClip("Camp");
    source.loop = true;
    source.Play();
    for (int i = 0; i < 2; ++i) {
        SoundDevice::Lose();
        EXPECT_TRUE(source.IsPlaying() && !Mix_PlayingMusic());
        SoundDevice::Recover();
        EXPECT_EQ(Mix_PlayingMusic(), GetParam());
    }
}

TEST(SoundDevices, ThatFailTakeNoOtherAlong) {
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "none", SDL_HINT_OVERRIDE);
    for (int tries = 0; tries < 10; ++tries) SoundDevice::Open();
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);
    EXPECT_TRUE(SDL_WasInit(SDL_INIT_EVENTS)) << "no key is heard any more";
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

// As many as the device plays at once, each on the next channel.
TEST(SoundClips, ThatAreHeardAllTheTimeChange) {
    SoundDevice::Open();
    AudioSource& source = Object::Make("Speaker").Add<AudioSource>();
    constexpr int shots = 30;
    Random::Seed(1);
    const auto chance = Random::Bits();
    Random::Seed(1);
    SoundDevice::TakeHeard();
    for (int shot = 0; shot < shots; ++shot) source.PlayOneShot(SoundClip("ShieldHit"));
    std::set<Mix_Chunk*> shades;
    for (int shot = 0; shot < shots; ++shot) {
        shades.insert(Mix_GetChunk(shot));
        if (shot > 0) EXPECT_NE(Mix_GetChunk(shot), Mix_GetChunk(shot - 1)) << "shot " << shot;
    }
    EXPECT_EQ(shades.size(), 3u);
    EXPECT_EQ(SoundDevice::TakeHeard(), std::vector<std::string>(shots, "ShieldHit"));
    EXPECT_EQ(Random::Bits(), chance) << "a run with a seed repeats itself, heard or not";
    SoundDevice::Close();
}

TEST(SoundClips, AreKnownByName) {
    EXPECT_TRUE(SoundClip::Exists("Camp"));
    EXPECT_THROW(SoundClip("no such sound"), KeyNotFoundError);
    EXPECT_EQ(SoundClip("Camp"), SoundClip("Camp"));
    EXPECT_EQ(SoundClip().Length(), 0);
}

}  // namespace
