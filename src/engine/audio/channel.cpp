/*
 * Keeps the time of the sounds that channels play and has the speakers follow. Play and PlayOnce
 * only note the new voice; the next Mixer::Frame starts a source for it, sets its volume and lets
 * Advance move it on. A voice whose source is 0 isn't on the speakers but still runs its time, so
 * the game goes on the same without a device. Channels register when shown and leave when hidden;
 * listeners count from creation to destruction.
 */
#include "engine/audio/channel.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/speakers.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"

namespace engine {

static const KnownType<AudioChannel> s_channel;
static const KnownType<AudioListener> s_listener;

/// Brings what the channels play to the speakers.
struct Mixer {
    Speakers speakers;
    std::vector<AudioChannel*> channels;  // the shown ones
    std::vector<AudioListener*> ears;

    static Mixer& Get() {
        // Never deleted, so that channels and listeners destroyed at exit can still take
        // themselves off its lists.
        static auto* mixer = new Mixer;
        return *mixer;
    }

    /// Music that went on unheard comes back where it would be; of a short sound the rest would only be a noise.
    void Play(AudioChannel& channel, AudioChannel::Voice& voice, bool isMain) {
        if (!voice.sound) return;
        const bool shallStart = !voice.source && speakers.IsOpen() && (isMain || voice.position == 0);
        if (shallStart) {
            // Must come before the start: MakeRoom counts voices that have a source, and this one
            // mustn't count itself.
            if (!isMain) MakeRoom(voice);
            voice.source = speakers.Start(voice.sound, voice.position);
        }
        if (!voice.source) return;
        const float pitch = isMain ? channel.m_pitch : voice.pitch;
        const bool isHeard = canHear && !channel.m_mute && pitch > 0;
        speakers.Set(voice.source, isHeard ? channel.m_volume * voice.volume : 0, pitch, isMain && channel.m_loop);
    }

    /// In a crowd of short sounds the newest is heard, and the oldest goes. The same one many times in a frame would be
    /// a bang: together they are as loud as if they came apart.
    void MakeRoom(AudioChannel::Voice& added) {
        AudioChannel::Voice* oldest = nullptr;
        int heard = 0, equal = 0;
        for (AudioChannel* channel : channels)
            for (auto& voice : channel->m_shorts) {
                if (!voice.source) continue;
                ++heard;
                equal += voice.position == 0 && voice.sound == added.sound;
                if (!oldest || voice.position > oldest->position) oldest = &voice;
            }
        // Equal sounds of one frame add up to the root of their number: the factors are 1, 0.41
        // and 0.32, together 1.73 for three.
        added.volume *= std::sqrt(float(equal + 1)) - std::sqrt(float(equal));
        // The oldest loses its source but stays in its channel and runs out unheard.
        if (heard >= MostShorts) speakers.Stop(std::exchange(oldest->source, 0));
    }

    void End(AudioChannel::Voice& voice) {
        speakers.Stop(voice.source);
        voice = {};
    }

    /// Game time may be ahead of the speakers: after a slow frame they have only begun.
    void LetEnd(AudioChannel::Voice& voice) {
        speakers.LetEnd(voice.source);
        voice = {};
    }

    bool OpenSpeakers() {
        pause = 0;
        TryToOpen();
        if (areLost) log::Warning("No sound device: the game is silent until one comes");
        return !areLost;
    }

    /// Some systems complain at each try: where there was never a device, it is seldom made.
    void TryToOpen() {
        areLost = !speakers.Open();
        wereThere |= !areLost;
        // Once there was a device, the waits after a loss are 2, 4, 8 and then 10 seconds, as
        // pause starts at 0.
        triesAgain = pause = wereThere ? std::clamp(2 * pause, ShortestPause, LongestPause) : PauseWithoutAny;
    }

    void CloseSpeakers() {
        // Closing on purpose mustn't count as a loss, or FindLostSpeakers would open them again.
        areLost = false;
        speakers.Close();
        // The sources end with the speakers, but positions stay, so Play can take up main sounds
        // where they are by then.
        for (AudioChannel* channel : channels) {
            channel->m_main.source = 0;
            for (auto& voice : channel->m_shorts) voice.source = 0;
        }
    }

    void FindLostSpeakers() {
        if (speakers.IsLost()) {
            CloseSpeakers();
            // Set after CloseSpeakers, which clears it. With triesAgain at 0 the first try follows
            // in this same frame.
            areLost = true;
            pause = triesAgain = 0;
        }
        if (!areLost || (triesAgain -= clock::UnscaledDelta()) > 0) return;
        TryToOpen();
    }

    bool CanHear() const {
        // Without any listener everything can be heard; if there are some, one must be active.
        return ears.empty() || std::ranges::any_of(ears, [](auto* ear) { return ear->IsActiveAndEnabled(); });
    }

    void Frame() {
        FindLostSpeakers();
        canHear = CanHear();
        for (AudioChannel* channel : channels) {
            // Voices start before time moves on, since a short one starts only at position 0.
            Play(*channel, channel->m_main, true);
            for (auto& voice : channel->m_shorts) Play(*channel, voice, false);
            channel->Advance(clock::UnscaledDelta());
        }
        speakers.Frame();
    }

    std::vector<std::string> Heard() const {
        std::vector<std::string> names;
        for (AudioChannel* channel : channels) {
            if (channel->m_mute || channel->m_volume <= 0 || !CanHear()) continue;
            if (channel->m_main.sound) names.push_back(channel->m_main.sound->Name());
            // Needs no check for null, as PlayOnce takes in no empty sound. Sounds count here even
            // when no speakers are open.
            for (auto& voice : channel->m_shorts) names.push_back(voice.sound->Name());
        }
        return names;
    }

    static constexpr int MostShorts = 24;
    bool canHear = true;
    bool areLost = false, wereThere = false;
    static constexpr double ShortestPause = 2, LongestPause = 10, PauseWithoutAny = 180;  // seconds
    double triesAgain = 0, pause = 0;
};

AudioListener::~AudioListener() { std::erase(Mixer::Get().ears, this); }
void AudioListener::Created() { Mixer::Get().ears.push_back(this); }

AudioChannel::~AudioChannel() { std::erase(Mixer::Get().channels, this); }

void AudioChannel::Shown() { Mixer::Get().channels.push_back(this); }

void AudioChannel::Hidden() {
    Stop();
    for (Voice& voice : m_shorts) Mixer::Get().End(voice);
    m_shorts.clear();
    std::erase(Mixer::Get().channels, this);
}

void AudioChannel::Play(SoundRef sound) {
    Stop();
    if (object().IsActive()) m_main.sound = std::move(sound);
}

void AudioChannel::Stop() { Mixer::Get().End(m_main); }

void AudioChannel::PlayOnce(SoundRef sound, float volume, float delay) {
    if (delay > 0) return After(delay, [this, sound, volume] { PlayOnce(sound, volume); });
    // At a pitch of 0 the voice would never end; at 0.1 a sound of one second ends after ten.
    if (!m_locked && sound && object().IsActive())
        m_shorts.push_back({std::move(sound), volume, std::max(m_pitch, 0.1f)});
}

void AudioChannel::TakeBack() {
    std::erase_if(m_shorts, [](const Voice& voice) { return voice.position == 0 && !voice.source; });
}

void AudioChannel::SetVolume(float volume) {
    m_volume = std::clamp(volume, 0.0f, 1.0f);
    // Ends a running fade, which would overwrite the volume in the next Advance.
    m_fadeTime = m_fadeSeconds;
}

void AudioChannel::FadeTo(float volume, float seconds) {
    if (seconds <= 0) return SetVolume(volume);
    m_fadeFrom = m_volume;
    m_fadeTo = std::clamp(volume, 0.0f, 1.0f);
    m_fadeSeconds = seconds;
    m_fadeTime = 0;
}

void AudioChannel::SetPitch(float pitch) { m_pitch = std::clamp(pitch, 0.0f, 10.0f); }

void AudioChannel::Advance(double seconds) {
    if (m_fadeTime < m_fadeSeconds) {
        m_fadeTime = std::min(m_fadeTime + float(seconds), m_fadeSeconds);
        // From 1 to 0 in 2 seconds, the volume after 0.5 seconds is 1 - 0.5 / 2 = 0.75.
        m_volume = m_fadeFrom + (m_fadeTo - m_fadeFrom) * m_fadeTime / m_fadeSeconds;
    }
    if (m_main.sound) {
        m_main.position += seconds * m_pitch;
        // A loop of 10 seconds that reaches 10.3 goes on at 0.3. One without length would give NaN
        // in fmod and ends below instead.
        if (m_loop && m_main.sound->Seconds() > 0)
            m_main.position = std::fmod(m_main.position, m_main.sound->Seconds());
        else if (m_main.position >= m_main.sound->Seconds())
            Mixer::Get().LetEnd(m_main);
    }
    // LetEnd empties the voice, so it must leave the list at once: Advance and Heard use its sound
    // unchecked.
    std::erase_if(m_shorts, [&](Voice& voice) {
        voice.position += seconds * voice.pitch;
        if (voice.position < voice.sound->Seconds()) return false;
        Mixer::Get().LetEnd(voice);
        return true;
    });
}

namespace audio {

bool OpenSpeakers() { return Mixer::Get().OpenSpeakers(); }
// Holds only the speakers; positions still move with each Frame.
void SetPaused(bool on) { Mixer::Get().speakers.SetPaused(on); }
void CloseSpeakers() { Mixer::Get().CloseSpeakers(); }
void Frame() { Mixer::Get().Frame(); }
std::vector<std::string> Heard() { return Mixer::Get().Heard(); }

}  // namespace audio
}  // namespace engine
