#pragma once

#include <boost/describe.hpp>
#include <string>
#include <vector>

#include "engine/audio/sound.h"
#include "engine/scene/component.h"

namespace engine {

/// Plays one sound at a time, such as the music, and any number of short ones over it. Sounds run on played time,
/// whatever the time scale is; hiding the object ends them.
class AudioChannel : public Component {
public:
    void Play(SoundRef sound);  ///< in place of the one that plays
    void Stop();
    bool IsPlaying() const { return m_main.sound != nullptr; }
    const SoundRef& Current() const { return m_main.sound; }
    double Position() const { return m_main.position; }  ///< in seconds of the sound

    /// Over all others, with the present pitch of the channel. The delay is game time.
    void PlayOnce(SoundRef sound, float volume = 1, float delay = 0);
    void TakeBack();  ///< what PlayOnce was given in this frame: nobody has heard it yet
    /// While locked, PlayOnce does nothing.
    void SetLocked(bool on) { m_locked = on; }

    float Volume() const { return m_volume; }
    void SetVolume(float volume);
    void FadeTo(float volume, float seconds);
    void SetPitch(float pitch);  ///< 2 plays twice as fast and an octave higher; 0 stands still
    bool IsMuted() const { return m_mute; }
    void SetMuted(bool on) { m_mute = on; }  ///< the sounds go on unheard
    void SetLooping(bool on) { m_loop = on; }

    ~AudioChannel() override;

private:
    friend struct Mixer;
    struct Voice {
        SoundRef sound;
        float volume = 1;
        float pitch = 1;
        double position = 0;  // seconds of the sound
        unsigned source = 0;  // on the speakers; 0 while it is unheard
    };
    void Shown() override;
    void Hidden() override;
    void Advance(double seconds);

    Voice m_main;
    std::vector<Voice> m_shorts;
    float m_volume = 1;
    float m_fadeFrom = 1, m_fadeTo = 1, m_fadeSeconds = 0, m_fadeTime = 0;
    float m_pitch = 1;
    bool m_loop = false;
    bool m_mute = false;
    bool m_locked = false;

    BOOST_DESCRIBE_CLASS(AudioChannel, (Component), (), (), (m_volume, m_pitch, m_loop, m_mute))
};

/// The ears of the game, usually on a camera. With all of them off nothing is heard; without any all is.
class AudioListener : public Component {
public:
    ~AudioListener() override;

private:
    void Created() override;
};

namespace audio {

/// Sound comes out of the device from now on, or as soon as there is one. Without it all runs unheard.
bool OpenSpeakers();
void CloseSpeakers();
void SetPaused(bool on);  ///< the player left the app

/// Moves all sounds on. The application calls it once a frame.
void Frame();

/// The names of all that can be heard at the moment, for tests.
std::vector<std::string> Heard();

}  // namespace audio
}  // namespace engine
