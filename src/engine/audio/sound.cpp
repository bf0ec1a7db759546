#include "engine/audio/sound.h"

#include "engine/base/log.h"

namespace engine {

const Samples& Sound::Data() const {
    std::call_once(m_decoding, [this] {
        try {
            m_samples = Samples::FromOgg(m_ogg);
        } catch (const std::exception& error) {
            log::Error("The sound " + m_name + " " + error.what());
        }
        m_ogg = {};
    });
    return m_samples;
}

}  // namespace engine
