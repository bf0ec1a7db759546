#pragma once

#include <string>

#include "engine/audio/channel.h"

namespace tundrel {

/// The farm's music, and the small sounds of its things.
class FarmSounds : public engine::Component {
public:
    static void Play(const std::string& sound);  ///< silent where there is no farm

private:
    void Created() override;
    static engine::Ref<FarmSounds> s_instance;

    engine::Ref<engine::AudioChannel> m_music, m_effects;
    BOOST_DESCRIBE_CLASS(FarmSounds, (engine::Component), (), (), (m_music, m_effects))
};

}  // namespace tundrel
