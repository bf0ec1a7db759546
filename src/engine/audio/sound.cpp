#include "engine/audio/sound.h"

#include "engine/base/log.h"

namespace engine {
namespace {

constexpr std::size_t LongSound = 50'000;  // in bytes; shorter ones are decoded within a frame

}  // namespace

double Sound::Seconds() const {
    if (m_seconds < 0) m_seconds = Samples::LengthOfOgg(m_ogg);
    return m_seconds;
}

const std::shared_future<Samples>& Sound::Decoded() const {
    if (m_samples.valid()) return m_samples;
    auto decode = [this] {
        try {
            return Samples::FromOgg(m_ogg);
        } catch (const std::exception& error) {
            log::Error("The sound " + m_name + " " + error.what());
            return Samples();
        }
    };
    m_samples = std::async(m_ogg.size() > LongSound ? std::launch::async : std::launch::deferred, decode);
    return m_samples;
}

bool Sound::IsReady() const { return Decoded().wait_for(std::chrono::seconds(0)) != std::future_status::timeout; }

const Samples& Sound::Data() const { return Decoded().get(); }

}  // namespace engine
