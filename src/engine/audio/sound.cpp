/*
 * Measures and decodes a sound on request; the length is kept after the first call, the samples
 * are decoded anew each time.
 */
#include "engine/audio/sound.h"

#include "engine/base/log.h"

namespace engine {

double Sound::Seconds() const {
    if (m_seconds < 0) m_seconds = Samples::LengthOfOgg(m_ogg);
    return m_seconds;
}

Samples Sound::Decoded() const {
    try {
        return Samples::FromOgg(m_ogg);
    } catch (const std::exception& error) {
        log::Error("The sound " + m_name + " " + error.what());
        return {};
    }
}

}  // namespace engine
