#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <vector>

#include "engine/audio/sound.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {

/// The sound device. Everything is legal while it is closed.
class Speakers {
public:
    Speakers();
    ~Speakers();
    bool Open();
    void Close();
    bool IsOpen() const { return m_context != nullptr; }
    void SetPaused(bool on);
    /// Phones take the device away: a headset is unplugged, somebody calls.
    bool IsLost() const;

    /// A source that plays this sound, or 0 when all are busy.
    unsigned Start(const SoundRef& sound, double position);
    void Set(unsigned source, float volume, float pitch, bool loop);
    void Stop(unsigned source);    ///< softly: a sound that breaks off is heard as a click
    void LetEnd(unsigned source);  ///< the caller is done with it, the player may hear its last bit
    void Frame();                  ///< decodes the next bit of long sounds, and takes back the sources of ended ones

private:
    using Time = std::chrono::steady_clock::time_point;
    unsigned BufferOf(const SoundRef& sound);
    void Feed(unsigned source);
    void Free(unsigned source);

    struct Stream;
    struct Buffer {
        std::weak_ptr<const Sound> sound;
        unsigned id = 0;
    };
    ALCdevice_struct* m_device = nullptr;
    ALCcontext_struct* m_context = nullptr;
    std::vector<unsigned> m_free;  // sources that play nothing
    struct Ending {
        unsigned source;
        Time until;
    };
    std::vector<Ending> m_ending;
    std::map<unsigned, SoundRef> m_playing;                 // keeps what the sources play
    std::map<const Sound*, Buffer> m_buffers;               // of short sounds
    std::map<unsigned, std::unique_ptr<Stream>> m_streams;  // long ones, by their source
};

}  // namespace engine
