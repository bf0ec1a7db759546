#include "engine/audio/channel.h"

#include <gmock/gmock.h>

#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

void Listen(double seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) {
        PlayFrame();
        audio::Frame();
    }
}

struct AudioChannelTest : testing::Test {
    AudioChannel& channel = Object::Make("Sound").Add<AudioChannel>();
    SoundRef tap = FindSound("tap");        // 0.16 s
    SoundRef reward = FindSound("reward");  // 1.7 s
};

}  // namespace

TEST_F(AudioChannelTest, OneSoundAtATimeAndShortOnesOverIt) {
    channel.Play(tap);
    channel.Play(reward);
    channel.PlayOnce(tap);
    channel.PlayOnce(tap);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/reward", "sounds/tap", "sounds/tap"));
    Listen(0.5);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/reward"));
    Listen(1.5);
    EXPECT_FALSE(channel.IsPlaying());
}

TEST_F(AudioChannelTest, PitchMakesItShorterAndLoopsGoOn) {
    channel.SetPitch(2);
    channel.Play(reward);
    Listen(1);
    EXPECT_FALSE(channel.IsPlaying());
    channel.SetLooping(true);
    channel.Play(tap);
    Listen(3);
    EXPECT_TRUE(channel.IsPlaying());
}

TEST_F(AudioChannelTest, DelayIsGameTimeAndTheLockSwallows) {
    clock::SetScale(0);
    channel.PlayOnce(tap, 1, 0.5);
    Listen(1);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    clock::SetScale(1);
    channel.SetLocked(true);
    channel.PlayOnce(reward);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    channel.SetLocked(false);
    Listen(0.55);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/tap"));
}

TEST_F(AudioChannelTest, FadesOutAndBackWhileTheGameStandsStill) {
    clock::SetScale(0);
    channel.SetLooping(true);
    channel.SetVolume(0.8f);
    channel.Play(reward);
    channel.FadeTo(0, 1.5);
    Listen(0.75);
    EXPECT_NEAR(channel.Volume(), 0.4f, 0.02f);
    Listen(1);
    EXPECT_EQ(channel.Volume(), 0);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    channel.FadeTo(0.8f, 1.5);
    Listen(1.6);
    EXPECT_EQ(channel.Volume(), 0.8f);
}

TEST_F(AudioChannelTest, MutedSoundsGoOnUnheardAndHiddenOnesEnd) {
    channel.Play(reward);
    channel.SetMuted(true);
    Listen(1);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    channel.SetMuted(false);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/reward"));
    channel.object().SetActive(false);
    channel.object().SetActive(true);
    EXPECT_THAT(audio::Heard(), IsEmpty());
}

TEST_F(AudioChannelTest, SomebodyMustListen) {
    channel.Play(reward);
    auto& ear = Object::Make("Camera").Add<AudioListener>();
    ear.SetEnabled(false);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    ear.SetEnabled(true);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/reward"));
}

TEST_F(AudioChannelTest, PlaysTheSameThroughADevice) {
    ASSERT_TRUE(audio::OpenSpeakers());
    channel.Play(reward);
    for (int i = 0; i < 40; ++i) channel.PlayOnce(tap);  // more than the device has voices
    Listen(0.5);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/reward"));
    audio::SetPaused(true);
    audio::SetPaused(false);
    channel.Stop();
    audio::CloseSpeakers();
    EXPECT_THAT(audio::Heard(), IsEmpty());
}

TEST(Sounds, AreLookedUpByName) {
    EXPECT_NEAR(FindSound("tap")->Seconds(), 0.16, 0.001);
    EXPECT_EQ(FindSound("tap"), FindSound("sounds/tap"));
    EXPECT_FALSE(FindSound("whisper"));
    for (const std::string& name : bundles::Names(archive::Kind::Sound))
        EXPECT_FALSE(FindSound(name)->Data().values.empty()) << name;
}
