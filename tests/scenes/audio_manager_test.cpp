/*
 * Asks the AudioManager singleton for sounds and judges it by the names that Heard then reports;
 * the catalogue of clips and the names of the rooms' sounds are checked as well. The fixture
 * starts the services, and its Listen moves the game and the audio on together. Where a test calls
 * no Listen, it looks at the very moment in which it asked.
 */
#include "scenes/audio_manager.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/data/json.h"
#include "engine/ui/button.h"
#include "flow/game_start.h"
#include "game/game_data_manager.h"
#include "support/frames.h"

using namespace tundrel;
using engine::audio::Heard;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using enum SoundType;

namespace {

struct AudioManagerTest : testing::Test {
    AudioManagerTest() { StartServices(); }
    AudioManager& sounds() { return *AudioManager::Instance; }

    // Counts 60 frames to the second and cuts off the rest, so 2.5 makes 150 rounds and 0.15 makes
    // 9.
    static void Listen(double seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            PlayFrame();
            engine::audio::Frame();
        }
    }
};

}  // namespace

TEST_F(AudioManagerTest, EachHasClipsThatExist) {
    const auto catalogue = engine::json::Read<SoundDataContainer>(engine::bundles::Text("catalogue").value());
    ASSERT_TRUE(catalogue);
    std::set<SoundType> known;
    for (const auto& entry : catalogue->SoundData) {
        SoundType sound{};
        EXPECT_TRUE(FromText(entry.SoundType, sound)) << entry.SoundType;
        EXPECT_TRUE(known.insert(sound).second) << entry.SoundType << " stands there twice";
        EXPECT_FALSE(entry.AudioClips.empty()) << entry.SoundType;
        for (const auto* clips : {&entry.AudioClips, &entry.Evening})
            for (const auto& clip : *clips) EXPECT_TRUE(engine::FindSound(clip)) << entry.SoundType << ": " << clip;
        if (!entry.Air.empty()) EXPECT_TRUE(engine::FindSound(entry.Air)) << entry.SoundType << ": " << entry.Air;
    }
    // Goes through the enum by number, so it counts on values without a gap from 0 to
    // HeroVampireBats; one behind that is not looked for.
    for (int number = 0; number <= int(HeroVampireBats); ++number)
        EXPECT_TRUE(known.contains(SoundType(number))) << NameOf(SoundType(number)) << " has no sound";
}

TEST_F(AudioManagerTest, EffectsOverlapAndOneLongOneReplacesTheOther) {
    sounds().PlayOneShot(Useable_Whistle);
    sounds().PlayOneShot(Trading_MarketOpen);
    sounds().PlaySFXLongplay(Lootbox_Open_BuildUp_Quality_1);
    sounds().PlaySFXLongplay(Alpaca_NewBornReveal);
    // The build-up is missing because long sounds share one place and the newborn took it, while
    // both one-shots run beside it.
    EXPECT_THAT(Heard(), testing::UnorderedElementsAre("sounds/whistle", "sounds/market_open", "sounds/newborn"));
    sounds().StopSFXLongplay();
    Listen(2.5);
    sounds().LockedSound = true;
    sounds().PlayOneShot(Useable_Whistle);
    EXPECT_THAT(Heard(), IsEmpty());
    sounds().LockedSound = false;
    sounds().PlayOneShotDelayed(Useable_Whistle, 0.5f);
    Listen(0.3);
    EXPECT_THAT(Heard(), IsEmpty());
    Listen(0.3);
    EXPECT_THAT(Heard(), ElementsAre("sounds/whistle"));
}

TEST_F(AudioManagerTest, FollowTheSwitchesOfThePlayer) {
    sounds().PlayMusicSoundLoop(Trading_Music);
    sounds().PlayAmbienceSoundLoop(Useable_Raincloud);
    sounds().PlaySFXLoop(RazerLoop);
    sounds().PlayOneShot(Useable_Whistle);
    auto options = GameDataManager::Instance->OptionsSetting();
    options.SFXVolume = false;
    GameDataManager::Instance->setOptions(options);
    sounds().SetupAudio();
    EXPECT_THAT(Heard(), ElementsAre("music/market_music"));
    engine::TouchSounds::Play("tap");
    EXPECT_THAT(Heard(), ElementsAre("music/market_music"));
    options.MusicVolume = false;
    options.SFXVolume = true;
    GameDataManager::Instance->setOptions(options);
    sounds().SetupAudio();
    // No Listen has passed, so the whistle has not run out. IsSupersetOf allows for other sounds,
    // which is why the music's silence is asked for separately.
    EXPECT_THAT(Heard(), IsSupersetOf({"sounds/rain", "sounds/shears", "sounds/whistle"}));
    EXPECT_TRUE(sounds().GetMuteStateMusic());
}

TEST_F(AudioManagerTest, ATuneGivesWayAtTheEndOfItsBar) {
    sounds().PlayMusicSoundLoop(Trading_Music);  // 44 bars of 1.74 s
    Listen(2.5);
    sounds().PlayMusicSoundLoop(Talent_Show_Track);
    sounds().SetMusicVolume(0.2f);  // meanwhile, this must not bring the old one back
    // Bars end at 1.74 s and 3.48 s. The change was asked for at 2.5 s: at 3.4 s the old tune
    // still plays, at 3.55 s the new one has begun.
    Listen(0.9);
    EXPECT_THAT(Heard(), testing::UnorderedElementsAre("music/market_music", "music/market_air"));
    Listen(0.15);
    EXPECT_THAT(Heard(), ElementsAre("items/Talent_Sound_BG"));
}

TEST_F(AudioManagerTest, WhoeverTurnsRoundHearsHisTuneOn) {
    sounds().PlayMusicSoundLoop(Trading_Music);
    Listen(2);
    sounds().PlayMusicSoundLoop(Base_Theme);
    Listen(0.2);
    sounds().PlayMusicSoundLoop(Trading_Music);
    // Turning back at 2.2 s comes before the bar ends at 3.48 s and withdraws the change.
    // Listening on to 5.2 s crosses that end.
    Listen(3);
    EXPECT_THAT(Heard(), testing::UnorderedElementsAre("music/market_music", "music/market_air"));
}

TEST_F(AudioManagerTest, TheFarmKeepsItsAirAfterAMatch) {
    sounds().PlayMusicSoundLoop(Trading_Music);
    Listen(1);
    sounds().PlayMusicSoundLoop(Base_Theme);
    sounds().PlayAmbienceSoundLoop(Base_Ambience);
    // By 4 s the bar that ended at 1.74 s is long over, so the farm's tune has taken its turn.
    Listen(3);
    EXPECT_THAT(Heard(), testing::Contains(testing::StartsWith("music/farm_air")));
}

TEST_F(AudioManagerTest, OfTwinsOneIsEnough) {
    // All six fall into one moment and count as one; 0.1 s later the same sound may start beside
    // the first.
    for (int i = 0; i < 6; ++i) sounds().PlayOneShot(New_Area_Reveal);
    EXPECT_THAT(Heard(), ElementsAre("sounds/new_area"));
    Listen(0.1);
    sounds().PlayOneShot(New_Area_Reveal);
    EXPECT_EQ(Heard().size(), 2);
}

TEST_F(AudioManagerTest, WhatRepeatsIsNeverTheSameTwiceInARow) {
    for (int i = 0; i < 20; ++i) {
        sounds().PlayOneShot(ItemCollect_Gold);
        Listen(0.1);
        // The last two names are the newest plays; with fewer than two there is nothing to
        // compare.
        const auto heard = Heard();
        if (heard.size() > 1) EXPECT_NE(heard.back(), heard[heard.size() - 2]);
    }
}

TEST_F(AudioManagerTest, AGivenClipTakesThePlaceOfAll) {
    const auto clip = engine::FindSound("hen");
    sounds().SetAudioData(UI_Click, clip);
    for (int i = 0; i < 5; ++i) sounds().PlayOneShot(UI_Click);
    EXPECT_THAT(Heard(), testing::Each("sounds/hen"));
}

TEST(RoomSounds, AreFoundByTheExactNameOfTheRoom) {
    EXPECT_EQ(AudioManager::GetRoomSpecificSoundType("LumberMill"), RoomSound_LumberMill);
    EXPECT_EQ(AudioManager::GetRoomSpecificSoundType("Lumbermill"), RoomSound_Default);
}
