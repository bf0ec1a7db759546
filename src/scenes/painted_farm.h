#pragma once

#include <vector>

#include "engine/ui/rect.h"

namespace engine {
class Rig;
}  // namespace engine

namespace tundrel {

/// The player's own farm, painted on a page of the first story; only whoever lives there is not in it yet. So large
/// that it fills the screen it is the farm, point for point.
class PaintedFarm : public engine::Component {
public:
    void Paint();                              ///< takes a moment; once for each shape of the screen
    void PaintAgain();                         ///< phones forget pictures while one is away
    float Growth() const { return m_growth; }  ///< until it fills the screen
    engine::Vec3 Middle() const;               ///< of the later screen, in the world of the interface
    void DropMends();                          ///< it needs no planks and patches any more
    void Fade(float seconds);                  ///< over the farm itself: clouds have moved on since

    static std::vector<engine::Ref<engine::Rig>> WhoIsAtHome();  ///< in sight, from left to right
    static void Show(engine::Rig& somebody, bool on);            ///< with his shadow

private:
    engine::Ref<engine::Rect> m_window, m_picture;
    engine::Ref<engine::Object> m_path, m_mends;  // have their places on the farm, in hundredths
    float m_growth = 1.5f;
    engine::Vec2 m_paintedFor{0};

    BOOST_DESCRIBE_CLASS(PaintedFarm, (engine::Component), (), (), (m_window, m_picture, m_path, m_mends))
};

}  // namespace tundrel
