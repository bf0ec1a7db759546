#include "engine/audio/speakers.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>

#include "engine/base/log.h"

namespace engine {
namespace {

constexpr int Sources = 64;
constexpr double LongSound = 15;                  // seconds
constexpr std::chrono::milliseconds FadeOut(50);  // the device follows a new volume within half of it

}  // namespace

bool Speakers::Open() {
    if (m_context) return true;
    m_device = alcOpenDevice(nullptr);
    m_context = m_device ? alcCreateContext(m_device, nullptr) : nullptr;
    if (!m_context || !alcMakeContextCurrent(m_context)) {
        log::Warning("No sound device: the game stays silent");
        Close();
        return false;
    }
    m_free.resize(Sources);
    alGenSources(Sources, m_free.data());
    for (unsigned source : m_free) alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
    return true;
}

void Speakers::Close() {
    // The context takes sources and buffers with it.
    m_buffers.clear();
    m_free.clear();
    m_ending.clear();
    m_playing.clear();
    alcMakeContextCurrent(nullptr);
    if (m_context) alcDestroyContext(m_context);
    if (m_device) alcCloseDevice(m_device);
    m_context = nullptr;
    m_device = nullptr;
}

void Speakers::SetPaused(bool on) {
    if (!m_device) return;
    static const auto pause = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(m_device, "alcDevicePauseSOFT"));
    static const auto resume =
        reinterpret_cast<LPALCDEVICERESUMESOFT>(alcGetProcAddress(m_device, "alcDeviceResumeSOFT"));
    if (auto* call = on ? pause : resume) call(m_device);
}

bool Speakers::IsLost() const {
    ALCint isConnected = ALC_TRUE;
    if (m_device && alcIsExtensionPresent(m_device, "ALC_EXT_disconnect"))
        alcGetIntegerv(m_device, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

bool Speakers::Knows(const SoundRef& sound) const {
    const auto known = m_buffers.find(sound.get());
    return known != m_buffers.end() && known->second.sound.lock() == sound;
}

/// Those of sounds that are gone, and of music that nobody plays.
void Speakers::DropBuffers() {
    std::erase_if(m_buffers, [&](const auto& entry) {
        const SoundRef sound = entry.second.sound.lock();
        const auto isPlayed = [&](const auto& playing) { return playing.second == sound; };
        if (sound && (sound->Seconds() < LongSound || std::ranges::any_of(m_playing, isPlayed))) return false;
        alDeleteBuffers(1, &entry.second.id);
        return true;
    });
}

unsigned Speakers::BufferOf(const SoundRef& sound) {
    if (Knows(sound)) return m_buffers[sound.get()].id;
    DropBuffers();
    Buffer& buffer = m_buffers[sound.get()];
    buffer.sound = sound;
    alGenBuffers(1, &buffer.id);
    const Samples& data = sound->Data();
    alBufferData(buffer.id, data.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, data.values.data(),
                 ALsizei(data.values.size() * sizeof(std::int16_t)), data.rate);
    sound->Forget();
    return buffer.id;
}

unsigned Speakers::Start(const SoundRef& sound, double position) {
    if (m_free.empty() && !m_ending.empty()) {
        Free(m_ending.front().source);
        m_ending.erase(m_ending.begin());
    }
    if (m_free.empty()) return 0;
    const unsigned source = m_free.back();
    m_free.pop_back();
    alSourcei(source, AL_BUFFER, int(BufferOf(sound)));
    alSourcef(source, AL_SEC_OFFSET, float(position));
    m_playing[source] = sound;
    return source;
}

void Speakers::Set(unsigned source, float volume, float pitch, bool loop) {
    alSourcef(source, AL_GAIN, volume);
    alSourcef(source, AL_PITCH, pitch);
    alSourcei(source, AL_LOOPING, loop);
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state == AL_INITIAL) alSourcePlay(source);
}

void Speakers::Stop(unsigned source) {
    if (!source || !m_context) return;
    alSourcef(source, AL_GAIN, 0);
    m_ending.push_back({source, std::chrono::steady_clock::now() + FadeOut});
}

void Speakers::LetEnd(unsigned source) {
    if (source && m_context) m_ending.push_back({source, Time::max()});
}

void Speakers::Frame() {
    const auto now = std::chrono::steady_clock::now();
    std::erase_if(m_ending, [&](const Ending& ending) {
        ALint state = 0;
        alGetSourcei(ending.source, AL_SOURCE_STATE, &state);
        if (state == AL_PLAYING && now < ending.until) return false;
        Free(ending.source);
        return true;
    });
}

void Speakers::Free(unsigned source) {
    alSourceRewind(source);
    alSourcei(source, AL_BUFFER, 0);
    m_playing.erase(source);
    m_free.push_back(source);
}

}  // namespace engine
