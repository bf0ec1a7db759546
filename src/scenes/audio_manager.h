#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/channel.h"
#include "scenes/sound_type.h"

namespace tundrel {

/// How a sound sounds.
struct SoundContainer {
    std::string SoundType;
    float VolumeScale = 0.5f;
    bool RandomizePitch = false;
    std::vector<std::string> AudioClips;  ///< one of them is drawn each time, never the same twice in a row
    std::vector<std::string> Evening;     ///< in their place while lamps are lit
    std::string Air;                      ///< what one hears around it: comes and goes with a tune
    int Bars = 0;                         ///< of a tune: another one follows at the end of a bar
    BOOST_DESCRIBE_CLASS(SoundContainer, (), (SoundType, VolumeScale, RandomizePitch, AudioClips, Evening, Air, Bars),
                         (), ())
};

/// The whole catalogue, assets/sounds/catalogue.json.
struct SoundDataContainer {
    std::vector<SoundContainer> SoundData;
    BOOST_DESCRIBE_CLASS(SoundDataContainer, (), (SoundData), (), ())
};

/// Plays every sound of the game, from its first scene to its end: a tune, the air around it, and effects.
class AudioManager : public engine::Component {
public:
    static inline engine::Ref<AudioManager> Instance;
    using AssetBundleRef = tundrel::AssetBundleRef;

    void PlayOneShot(SoundType sound);                      ///< over whatever plays; of twins one is enough
    void PlayOneShotDelayed(SoundType sound, float delay);  ///< in seconds of the game
    bool LockedSound = false;                               ///< swallows these

    void PlaySFXLongplay(SoundType sound);  ///< one at a time, until it ends or is stopped
    void StopSFXLongplay() { m_longPlay->Stop(); }
    void SetLongPlayPitch(float pitch) { m_longPlay->SetPitch(pitch); }
    void PlaySFXLoop(SoundType sound);  ///< one at a time, until it is stopped
    void StopSFXLoop() { m_loop->Stop(); }
    void SetLoopPitch(float pitch) { m_loop->SetPitch(pitch); }

    /// The present tune fades out until its bar ends; there the new one begins. Whoever turns round before hears it on.
    void PlayMusicSoundLoop(SoundType sound);
    void SetMusicVolume(float factor);  ///< 0.2 while something great happens or somebody speaks, 1 afterwards
    void PlayAmbienceSoundLoop(SoundType sound);

    void SetupAudio();  ///< follows the player's switches
    void MuteMusic(bool state) { m_music->SetMuted(state); }
    void MuteAmbience(bool state) { m_ambience->SetMuted(state); }
    void MuteSFX(bool state);
    bool GetMuteStateMusic() const { return m_music->IsMuted(); }
    bool GetMuteStateAmbience() const { return m_ambience->IsMuted(); }
    bool GetMuteStateSFX() const { return m_effects->IsMuted(); }

    /// From now on the sound is this clip alone. Sounds outside the catalogue stay unknown.
    void SetAudioData(SoundType sound, engine::SoundRef clip);
    static SoundType GetRoomSpecificSoundType(const std::string& roomType);  ///< when it is chosen, and when it is new

private:
    void Created() override;
    void Frame() override;
    void Destroyed() override;
    const SoundContainer* Find(SoundType sound) const;
    engine::SoundRef Draw(SoundType sound, const SoundContainer& entry);
    void Play(engine::AudioChannel& channel, SoundType sound);
    void LeaveScene();
    void Begin(SoundType track);
    void ChangeIn(double seconds, std::optional<SoundType> next);

    std::map<SoundType, SoundContainer> m_soundsDictionary;
    std::map<SoundType, engine::SoundRef> m_givenClips;
    std::map<SoundType, double> m_lastPlayed;
    std::map<SoundType, std::size_t> m_lastClip;
    SoundType m_currentTrack{};
    std::optional<SoundType> m_nextTrack;
    double m_changesIn = 0;  // the present tune has so many seconds left
    int m_sceneListener = 0;
    engine::Ref<engine::AudioChannel> m_music, m_ambience, m_effects, m_longPlay, m_loop, m_touch;

    BOOST_DESCRIBE_CLASS(AudioManager, (engine::Component), (), (),
                         (m_music, m_ambience, m_effects, m_longPlay, m_loop, m_touch))
};

/// A control that makes a sound of its own when it is clicked.
class OnButtonSFXBehavior : public engine::Component {
public:
    SoundType soundToPlay = SoundType::UI_Click;

private:
    void Created() override;
    BOOST_DESCRIBE_CLASS(OnButtonSFXBehavior, (engine::Component), (soundToPlay), (), ())
};

}  // namespace tundrel
