#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "scenes/scene_cover.h"

namespace tundrel {

/// The name of the game on its hill, and the herd that has fallen asleep behind it. It lies over everything while a
/// scene is got ready; the longer that takes, the more of them wake up.
class FirstPicture : public SceneCover {
public:
    /// Everybody looks up; then the hill sinks with all that stands on it. A tap leaves out the rest.
    engine::Routine Leave() override;
    /// Turns black and clears: what lies behind it begins in the dark.
    engine::Routine LeaveInTheDark();

private:
    void Created() override;
    void Frame() override;
    void WakeUp(std::size_t sleeper);
    void NodOff(std::size_t sleeper);
    void Sink(float seconds);

    float m_age = 0;  // in real seconds
    std::vector<bool> m_isAwake;
    std::size_t m_called = 0;  // so many look up, whatever the time
    std::vector<float> m_cloudPlaces;

    engine::Ref<engine::Image> m_sky, m_night;
    engine::Ref<engine::Object> m_air, m_land, m_balloon, m_march, m_bar;
    std::vector<engine::Ref<engine::Image>>
        m_herd;  // in the order in which they wake up; Daisy, the first, never sleeps
    std::vector<engine::Ref<engine::Object>> m_letters;  // that they lie on
    std::vector<engine::Ref<engine::Object>> m_clouds;

    BOOST_DESCRIBE_CLASS(FirstPicture, (SceneCover), (), (),
                         (m_sky, m_night, m_air, m_land, m_balloon, m_march, m_bar, m_herd, m_letters, m_clouds))
};

}  // namespace tundrel
