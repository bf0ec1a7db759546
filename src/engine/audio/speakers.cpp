/*
 * Plays sounds through OpenAL on a fixed pool of 64 sources. Start takes a source from the pool
 * and loads it, with one whole buffer for a short sound or a queue of small ones for a long sound,
 * but it stays silent until the first Set. Frame must be called regularly: it refills the streams
 * and puts sources given up through Stop or LetEnd back into the pool. A source is in m_playing
 * from Start to Free, which keeps its sound, and so the bytes its stream reads, alive.
 */
#include "engine/audio/speakers.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <array>

#include "engine/base/log.h"

namespace engine {
namespace {

constexpr int Sources = 64;
constexpr double LongSound = 6;                   // seconds
constexpr std::chrono::milliseconds FadeOut(50);  // the device follows a new volume within half of it

ALenum FormatOf(int channels) { return channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }

}  // namespace

/// A long sound that is decoded while it plays, two seconds ahead.
struct Speakers::Stream {
    explicit Stream(SoundRef played, double position) : sound(std::move(played)) {
        try {
            reader = std::make_unique<OggReader>(sound->Ogg());
            format = FormatOf(reader->Channels());
            rate = reader->Rate();
            reader->GoTo(position);
        } catch (const std::exception& error) {
            End(error);
        }
        alGenBuffers(ALsizei(buffers.size()), buffers.data());
        free.assign(buffers.begin(), buffers.end());
    }

    /// False at the end.
    bool Fill(unsigned buffer) {
        if (!reader) return false;
        // Half a second in values: 44100 * 2 / 2 = 44100 for stereo at 44100 Hz, so the four
        // buffers hold two seconds.
        const std::size_t wanted = std::size_t(reader->Rate()) * reader->Channels() / 2;
        std::vector<std::int16_t> values;
        values.reserve(wanted);
        try {
            while (values.size() < wanted) {
                if (reader->Read(values, wanted - values.size())) continue;
                if (!isLooping) break;
                reader->GoTo(0);
            }
        } catch (const std::exception& error) {
            End(error);
        }
        if (values.empty()) return false;
        alBufferData(buffer, format, values.data(), ALsizei(values.size() * sizeof values[0]), rate);
        return true;
    }

    void End(const std::exception& error) {
        log::Error("The sound " + sound->Name() + " " + error.what());
        reader = nullptr;
    }

    SoundRef sound;
    std::unique_ptr<OggReader> reader;
    std::array<unsigned, 4> buffers{};  // half a second each
    std::vector<unsigned> free;         // those that wait for more
    ALenum format = AL_FORMAT_MONO16;
    int rate = 44100;
    bool isLooping = false;
};

Speakers::Speakers() = default;
Speakers::~Speakers() { Close(); }

bool Speakers::Open() {
    if (m_context) return true;
    m_device = alcOpenDevice(nullptr);
    m_context = m_device ? alcCreateContext(m_device, nullptr) : nullptr;
    if (!m_context || !alcMakeContextCurrent(m_context)) {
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
    m_streams.clear();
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

// Sources that play the same short sound share one buffer. The key is only an address, which a new
// Sound may get after an old one is gone, so an entry counts only while its weak pointer lives.
// Entries of dead sounds are swept before a new one is added; no source holds their buffers, since
// m_playing keeps a sound alive until its source is emptied.
unsigned Speakers::BufferOf(const SoundRef& sound) {
    if (const auto known = m_buffers.find(sound.get()); known != m_buffers.end() && !known->second.sound.expired())
        return known->second.id;
    std::erase_if(m_buffers, [](const auto& entry) {
        const bool isGone = entry.second.sound.expired();
        if (isGone) alDeleteBuffers(1, &entry.second.id);
        return isGone;
    });
    Buffer& buffer = m_buffers[sound.get()];
    buffer.sound = sound;
    alGenBuffers(1, &buffer.id);
    const Samples data = sound->Decoded();
    alBufferData(buffer.id, FormatOf(data.channels), data.values.data(),
                 ALsizei(data.values.size() * sizeof(std::int16_t)), data.rate);
    return buffer.id;
}

unsigned Speakers::Start(const SoundRef& sound, double position) {
    // With all 64 sources taken, the one given up first is cut off before a new sound is refused.
    if (m_free.empty() && !m_ending.empty()) {
        Free(m_ending.front().source);
        m_ending.erase(m_ending.begin());
    }
    if (m_free.empty()) return 0;
    const unsigned source = m_free.back();
    m_free.pop_back();
    m_playing[source] = sound;
    if (sound->Seconds() > LongSound) {
        m_streams[source] = std::make_unique<Stream>(sound, position);
        Feed(source);
    } else {
        alSourcei(source, AL_BUFFER, int(BufferOf(sound)));
        alSourcef(source, AL_SEC_OFFSET, float(position));
    }
    return source;
}

// Takes back the buffers that were played through, fills the free ones and queues them again. One
// that Fill leaves empty at the end stays in free, so the queue runs dry and the source stops by
// itself.
void Speakers::Feed(unsigned source) {
    Stream& stream = *m_streams.at(source);
    ALint played = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) alSourceUnqueueBuffers(source, 1, &stream.free.emplace_back());
    while (!stream.free.empty() && stream.Fill(stream.free.back())) {
        alSourceQueueBuffers(source, 1, &stream.free.back());
        stream.free.pop_back();
    }
    ALint state = 0, waiting = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    alGetSourcei(source, AL_BUFFERS_QUEUED, &waiting);
    // A fresh source is not started here, as its state is AL_INITIAL: Set does that once it has
    // its volume.
    if (state == AL_STOPPED && waiting > 0) alSourcePlay(source);  // the game stood still for too long
}

void Speakers::Set(unsigned source, float volume, float pitch, bool loop) {
    alSourcef(source, AL_GAIN, volume);
    alSourcef(source, AL_PITCH, pitch);
    // AL_LOOPING would repeat the queued buffers alone, so a stream loops by going back to its
    // start in Fill.
    if (const auto stream = m_streams.find(source); stream != m_streams.end())
        stream->second->isLooping = loop;
    else
        alSourcei(source, AL_LOOPING, loop);
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    // Only a source not yet started since it left the pool is in this state: Set on one that has
    // ended doesn't play it again.
    if (state == AL_INITIAL) alSourcePlay(source);
}

void Speakers::Stop(unsigned source) {
    if (!source || !m_context) return;
    alSourcef(source, AL_GAIN, 0);
    m_ending.push_back({source, std::chrono::steady_clock::now() + FadeOut});
}

// No deadline: the source goes back once it stops by itself.
void Speakers::LetEnd(unsigned source) {
    if (source && m_context) m_ending.push_back({source, Time::max()});
}

void Speakers::Frame() {
    // Streams come first: one that ran dry with more left to play is restarted here, or it would
    // be taken for ended below.
    for (const auto& [source, stream] : m_streams) Feed(source);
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
    // OpenAL refuses to delete a buffer that a source still holds, so the source is rewound and
    // emptied first. The sound is let go only after that, as the sweep in BufferOf relies on it.
    alSourceRewind(source);
    alSourcei(source, AL_BUFFER, 0);
    if (const auto stream = m_streams.extract(source))
        alDeleteBuffers(ALsizei(stream.mapped()->buffers.size()), stream.mapped()->buffers.data());
    m_playing.erase(source);
    m_free.push_back(source);
}

}  // namespace engine
