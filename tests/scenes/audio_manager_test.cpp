#include "scenes/audio_manager.h"

#include <gmock/gmock.h>

#include <set>

#include "core/game_data_manager.h"
#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/data/json.h"
#include "engine/ui/button.h"
#include "scenes/game_start.h"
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
    for (int number = 0; number <= int(HeroVampireBats); ++number)
        EXPECT_TRUE(known.contains(SoundType(number))) << NameOf(SoundType(number)) << " has no sound";
}

TEST_F(AudioManagerTest, EffectsOverlapAndOneLongOneReplacesTheOther) {
    sounds().PlayOneShot(Trading_Sale);
    sounds().PlayOneShot(Trading_Sale);
    sounds().PlaySFXLongplay(Lootbox_Open_BuildUp_Quality_1);
    sounds().PlaySFXLongplay(Alpaca_NewBornReveal);
    EXPECT_THAT(Heard(), testing::UnorderedElementsAre("sounds/sale", "sounds/sale", "sounds/newborn"));
    sounds().StopSFXLongplay();
    Listen(1);
    sounds().LockedSound = true;
    sounds().PlayOneShot(Trading_Sale);
    EXPECT_THAT(Heard(), IsEmpty());
    sounds().LockedSound = false;
    sounds().PlayOneShotDelayed(Trading_Sale, 0.5f);
    Listen(0.3);
    EXPECT_THAT(Heard(), IsEmpty());
    Listen(0.3);
    EXPECT_THAT(Heard(), ElementsAre("sounds/sale"));
}

TEST_F(AudioManagerTest, FollowTheSwitchesOfThePlayer) {
    sounds().PlayMusicSoundLoop(Trading_Music);
    sounds().PlayAmbienceSoundLoop(Useable_Raincloud);
    sounds().PlaySFXLoop(RazerLoop);
    sounds().PlayOneShot(Trading_Sale);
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
    EXPECT_THAT(Heard(), IsSupersetOf({"sounds/rain", "sounds/shears", "sounds/sale"}));
    EXPECT_TRUE(sounds().GetMuteStateMusic());
}

TEST_F(AudioManagerTest, ATuneGivesWayAtTheEndOfItsBar) {
    sounds().PlayMusicSoundLoop(Trading_Music);  // 44 bars of 1.74 s
    Listen(2.5);
    sounds().PlayMusicSoundLoop(Talent_Show_Track);
    sounds().SetMusicVolume(0.2f);  // meanwhile, this must not bring the old one back
    Listen(0.9);
    EXPECT_THAT(Heard(), testing::UnorderedElementsAre("music/market_music", "music/market_air"));
    Listen(0.15);
    EXPECT_THAT(Heard(), ElementsAre("items/Talent_Sound_BG"));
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
