#pragma once

#include <map>
#include <vector>

#include "engine/audio/sound.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace engine {

/// The sound device. Everything is legal while it is closed.
class Speakers {
public:
    ~Speakers() { Close(); }
    bool Open();
    void Close();
    bool IsOpen() const { return m_context != nullptr; }
    void SetPaused(bool on);

    /// A source that plays this sound, or 0 when all are busy.
    unsigned Start(const SoundRef& sound, double position);
    void Set(unsigned source, float volume, float pitch, bool loop);
    void Stop(unsigned source);

private:
    unsigned BufferOf(const SoundRef& sound);

    struct Buffer {
        std::weak_ptr<const Sound> sound;
        unsigned id = 0;
    };
    ALCdevice_struct* m_device = nullptr;
    ALCcontext_struct* m_context = nullptr;
    std::vector<unsigned> m_free;  // sources that play nothing
    std::map<const Sound*, Buffer> m_buffers;
};

}  // namespace engine
