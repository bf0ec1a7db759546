/*
 * Plays sounds on an audio channel and checks what can be heard after given stretches of time.
 * Most tests start sounds, let simulated frames pass with Listen and compare the names from
 * audio::Heard, so they need no device. The tests built on SpeakersTest open a device too and ask
 * OpenAL itself which sources play, and there real time matters as well as frame time. The clock's
 * scale and the open device belong to the process, not to the channel.
 */
#include "engine/audio/channel.h"

#include <AL/al.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "support/frames.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Passes time in frames of a sixtieth of a second and lets the audio code follow each one. The
// count is cut to a whole number: 0.02 s gives int(1.2), one frame, and anything shorter than a
// sixtieth gives none.
void Listen(double seconds) {
    for (int i = 0; i < int(seconds * 60); ++i) {
        PlayFrame();
        audio::Frame();
    }
}

struct AudioChannelTest : testing::Test {
    AudioChannel& channel = Object::Make("Sound").Add<AudioChannel>();
    SoundRef tap = FindSound("tap");            // 0.16 s
    SoundRef fanfare = FindSound("upgrade_3");  // 1.7 s
};

}  // namespace

TEST_F(AudioChannelTest, OneSoundAtATimeAndShortOnesOverIt) {
    channel.Play(tap);
    // A second Play replaces the first sound, while PlayOnce adds to what is there, even the same
    // sound twice.
    channel.Play(fanfare);
    channel.PlayOnce(tap);
    channel.PlayOnce(tap);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/upgrade_3", "sounds/tap", "sounds/tap"));
    // Half a second outlasts both taps of 0.16 s but not the fanfare; the next 1.5 s bring it to 2
    // s, past its 1.7 s.
    Listen(0.5);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/upgrade_3"));
    Listen(1.5);
    EXPECT_FALSE(channel.IsPlaying());
}

TEST_F(AudioChannelTest, PitchMakesItShorterAndLoopsGoOn) {
    // At double pitch the 1.7 s take 0.85 s, so one second is enough.
    channel.SetPitch(2);
    channel.Play(fanfare);
    Listen(1);
    EXPECT_FALSE(channel.IsPlaying());
    channel.SetLooping(true);
    channel.Play(tap);
    Listen(3);
    EXPECT_TRUE(channel.IsPlaying());
}

TEST_F(AudioChannelTest, DelayIsGameTimeAndTheLockSwallows) {
    // With game time stopped, a second of frames uses up nothing of the delay of 0.5 s.
    clock::SetScale(0);
    channel.PlayOnce(tap, 1, 0.5);
    Listen(1);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    clock::SetScale(1);
    // The lock drops what is asked for while it is on, but the tap that was already waiting
    // survives it.
    channel.SetLocked(true);
    channel.PlayOnce(fanfare);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    channel.SetLocked(false);
    // Late enough for the delay of 0.5 s, early enough to catch the tap before it ends at about
    // 0.66 s.
    Listen(0.55);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/tap"));
}

TEST_F(AudioChannelTest, FadesOutAndBackWhileTheGameStandsStill) {
    // The scale of 0 proves that fades run on unscaled time.
    clock::SetScale(0);
    channel.SetLooping(true);
    channel.SetVolume(0.8f);
    channel.Play(fanfare);
    channel.FadeTo(0, 1.5);
    Listen(0.75);
    // Half of the 1.5 s leaves half of 0.8. A frame changes the volume by about 0.009, so the
    // tolerance allows for two frames.
    EXPECT_NEAR(channel.Volume(), 0.4f, 0.02f);
    Listen(1);
    // Compared exactly: a fade has to land on its target, not merely near it.
    EXPECT_EQ(channel.Volume(), 0);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    channel.FadeTo(0.8f, 1.5);
    Listen(1.6);
    EXPECT_EQ(channel.Volume(), 0.8f);
}

TEST_F(AudioChannelTest, MutedSoundsGoOnUnheardAndHiddenOnesEnd) {
    channel.Play(fanfare);
    channel.SetMuted(true);
    Listen(1);
    // Muting hides the sound from Heard but its time runs on. One of its 1.7 s has passed when it
    // is unmuted, so it is still there to be heard.
    EXPECT_THAT(audio::Heard(), IsEmpty());
    channel.SetMuted(false);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/upgrade_3"));
    // Switching the object off ends its sounds for good; switching it on again does not resume
    // them.
    channel.object().SetActive(false);
    channel.object().SetActive(true);
    EXPECT_THAT(audio::Heard(), IsEmpty());
}

TEST_F(AudioChannelTest, SomebodyMustListen) {
    channel.Play(fanfare);
    auto& ear = Object::Make("Camera").Add<AudioListener>();
    // A disabled listener silences the channel at once, without a frame in between, and the
    // fanfare is still there when the listener returns.
    ear.SetEnabled(false);
    EXPECT_THAT(audio::Heard(), IsEmpty());
    ear.SetEnabled(true);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/upgrade_3"));
}

/// With a device, whose sounds take their real time.
struct SpeakersTest : AudioChannelTest {
    // The base class has already made the channel here, so the channel exists before the device
    // does. The device is closed again before the channel's fixture goes.
    SpeakersTest() { EXPECT_TRUE(audio::OpenSpeakers()); }
    ~SpeakersTest() override { audio::CloseSpeakers(); }

    struct Source {
        double seconds = 0;  // of the whole sound
        float volume = 0, offset = 0;
    };
    // Asks OpenAL instead of the engine, by trying the low source numbers one after another.
    // Sources that are stopped, paused or silent are left out.
    static std::vector<Source> Sounding() {
        std::vector<Source> found;
        for (unsigned id = 1; id < 200; ++id) {
            if (!alIsSource(id)) continue;
            // One channel is the starting value so that a query that yields nothing can't cause a
            // division by zero.
            ALint state = 0, buffer = 0, size = 0, channels = 1;
            Source source;
            alGetSourcei(id, AL_SOURCE_STATE, &state);
            alGetSourcei(id, AL_BUFFER, &buffer);
            alGetSourcef(id, AL_GAIN, &source.volume);
            alGetSourcef(id, AL_SEC_OFFSET, &source.offset);
            if (state != AL_PLAYING || source.volume <= 0) continue;
            alGetBufferi(ALuint(buffer), AL_SIZE, &size);
            alGetBufferi(ALuint(buffer), AL_CHANNELS, &channels);
            // Bytes become seconds through two bytes per sample, the channels and 44100 samples a
            // second: 14112 bytes in mono are 0.16 s.
            source.seconds = size / 2.0 / channels / 44100;
            found.push_back(source);
        }
        return found;
    }
    // Sounds are told apart by their length alone, so two that differ by less than 0.01 s would be
    // confused.
    static bool IsSounding(const SoundRef& sound) {
        return std::ranges::any_of(Sounding(),
                                   [&](auto& source) { return std::abs(source.seconds - sound->Seconds()) < 0.01; });
    }
    static void Sleep(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }
};

TEST_F(SpeakersTest, PlayTheSame) {
    channel.Play(fanfare);
    for (int i = 0; i < 40; ++i) channel.PlayOnce(tap);
    Listen(0.5);
    EXPECT_THAT(audio::Heard(), ElementsAre("sounds/upgrade_3"));
    audio::SetPaused(true);
    audio::SetPaused(false);
    channel.Stop();
    EXPECT_THAT(audio::Heard(), IsEmpty());
}

TEST_F(SpeakersTest, SlowFramesCutNoSoundShort) {
    channel.PlayOnce(fanfare);
    Listen(0.02);
    // Seven frames of 0.3 s are 2.1 s of game time, more than the fanfare's 1.7 s, yet hardly any
    // real time has passed for the device.
    for (int i = 0; i < 7; ++i) {
        PlayFrame(0.3);
        audio::Frame();
    }
    EXPECT_THAT(audio::Heard(), IsEmpty());
    EXPECT_TRUE(IsSounding(fanfare)) << "it has only begun";
}

TEST_F(SpeakersTest, InACrowdTheNewestIsHeardAndMusicStays) {
    // Starts 150 long sounds, far more than the 25 sources allowed below, so room must be made for
    // the two that follow.
    for (int i = 0; i < 30; ++i) {
        for (int n = 0; n < 5; ++n) channel.PlayOnce(fanfare);
        Listen(0.02);
    }
    channel.PlayOnce(FindSound("open"));
    channel.Play(FindSound("coin"));
    Listen(0.02);
    EXPECT_TRUE(IsSounding(FindSound("open")));
    EXPECT_TRUE(IsSounding(FindSound("coin")));
    EXPECT_LE(Sounding().size(), 25);
}

TEST_F(SpeakersTest, ManyEqualSoundsAtOnceAreNoBang) {
    const auto loudness = [&](int count) {
        for (int i = 0; i < count; ++i) channel.PlayOnce(fanfare);
        Listen(0.02);
        float sum = 0;
        for (const Source& source : Sounding()) sum += source.volume;
        // Ends this round's sounds so that the next count starts from silence.
        channel.object().SetActive(false);
        channel.object().SetActive(true);
        return sum;
    };
    EXPECT_EQ(loudness(1), 1);
    // Sixteen equal sounds add up to 4, the square root of their number, as if each played at a
    // quarter of its volume.
    EXPECT_NEAR(loudness(16), 4, 0.01);
}

TEST_F(SpeakersTest, MusicGoesOnWhenTheyComeBack) {
    channel.Play(fanfare);
    channel.PlayOnce(FindSound("coin"));
    Listen(0.3);
    audio::CloseSpeakers();
    Listen(0.3);
    ASSERT_TRUE(audio::OpenSpeakers());
    Listen(0.02);
    ASSERT_EQ(Sounding().size(), 1) << "half a coin would be a noise";
    // The two stretches of 0.3 s and one more frame make about 0.62 s, so the music has moved on
    // while there was no device to play it.
    EXPECT_GT(Sounding().front().offset, 0.55);
}

/// The device is a file here, in a folder that comes after the game. One that was there before is soon found again;
/// where there never was one, each try is a complaint in the terminal.
TEST_F(AudioChannelTest, SpeakersMayComeAfterTheGame) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // in a process of its own: devices are chosen once
    const auto folder = std::filesystem::path(testing::TempDir()) / "late-speakers";
    const auto play = [&] {
        // Without its folder the output file can't be created, which stands for speakers that
        // aren't there.
        std::filesystem::remove_all(folder);
        std::ofstream(folder.string() + ".conf") << "[wave]\nfile = " << (folder / "out.wav").string() << "\n";
        setenv("ALSOFT_CONF", (folder.string() + ".conf").c_str(), 1);
        setenv("ALSOFT_DRIVERS", "wave", 1);
        channel.SetLooping(true);
        channel.Play(fanfare);
        const auto isHeardAfter = [&](double seconds) {
            Listen(seconds);
            return SpeakersTest::IsSounding(fanfare);
        };
        const bool wereThere = audio::OpenSpeakers();
        std::filesystem::create_directories(folder);
        // Two bounds in one: nothing may be heard in the first 60 s, but something must be within
        // the 150 s after them.
        const bool isFoundLate = !isHeardAfter(60) && isHeardAfter(150);
        audio::CloseSpeakers();
        std::filesystem::remove_all(folder);
        const bool areStillThere = audio::OpenSpeakers();
        std::filesystem::create_directories(folder);
        const bool isFoundSoon = isHeardAfter(10);
        std::filesystem::remove_all(folder);
        // Leaves without running destructors and hands the verdict to the parent process as the
        // exit code.
        _exit(!wereThere && isFoundLate && !areStillThere && isFoundSoon ? 0 : 1);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

TEST_F(SpeakersTest, MusicBeginsAtOnceGoesRoundAndTakesTheRoomOfTwoSeconds) {
    // Adds up the bytes of the sound data that OpenAL holds, whoever put it there.
    const auto room = [] {
        int sum = 0;
        for (unsigned id = 1; id < 200; ++id) {
            ALint size = 0;
            if (alIsBuffer(id)) alGetBufferi(id, AL_SIZE, &size);
            sum += size;
        }
        return sum;
    };
    channel.SetLooping(true);
    // Ten times the pitch brings the 40 s round in 4 s, and the 220 steps of 20 ms below take at
    // least 4.4 s, so the loop's seam is crossed.
    channel.SetPitch(10);
    channel.Play(FindSound("farm_air"));  // 40 s
    Listen(0.02);
    EXPECT_EQ(Sounding().size(), 1);
    for (int i = 0; i < 220; ++i) {
        Sleep(20);
        Listen(0.02);
        ASSERT_EQ(Sounding().size(), 1) << "it breaks off after " << i << " steps";
    }
    // All 40 s would take over 3.5 million bytes even in mono, so the music can't be held as a
    // whole.
    EXPECT_LT(room(), 500'000);
    channel.Stop();
    Sleep(60);
    Listen(0.02);
    EXPECT_EQ(room(), 0);
}

TEST_F(AudioChannelTest, AtPitchZeroASoundStandsStill) {
    channel.Play(tap);
    channel.SetPitch(0);
    // Six times the tap's length passes without using any of it up; at pitch 1 it then ends within
    // 0.2 s.
    Listen(1);
    EXPECT_TRUE(channel.IsPlaying());
    channel.SetPitch(1);
    Listen(0.2);
    EXPECT_FALSE(channel.IsPlaying());
}

TEST(Sounds, AreLookedUpByName) {
    EXPECT_NEAR(FindSound("tap")->Seconds(), 0.16, 0.001);
    EXPECT_EQ(FindSound("tap"), FindSound("sounds/tap"));
    EXPECT_FALSE(FindSound("whisper"));
    // Decodes each bundled sound, so a file that yields no samples is reported by its name.
    for (const std::string& name : bundles::Names(archive::Kind::Sound))
        EXPECT_FALSE(FindSound(name)->Decoded().values.empty()) << name;
}
