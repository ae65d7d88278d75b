#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Engine.h"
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
    source.PlayOneShot(SoundClip("Hit"));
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

TEST(SoundClips, AreKnownByName) {
    EXPECT_TRUE(SoundClip::Exists("Camp"));
    EXPECT_THROW(SoundClip("no such sound"), KeyNotFoundError);
    EXPECT_EQ(SoundClip("Camp"), SoundClip("Camp"));
    EXPECT_EQ(SoundClip().Length(), 0);
}

}  // namespace
