#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/ui/rect.h"

namespace engine {
class Animator;
class Rig;
}  // namespace engine

namespace tundrel {

/// Somebody from the book who lives on the farm, too. On the page he is a sheet of this name, cut out of paper.
struct StoryHero {
    std::string sheet;
    float drawnUnit;  // so many pixels of the sheet are a unit of the farm
    engine::Ref<engine::Object> body;
};

/// The player's own farm, painted on a page of the first story, with all who live there but those that stand on the
/// page themselves. So large that it fills the screen it is the farm, point for point.
class PaintedFarm : public engine::Component {
public:
    ~PaintedFarm() override { LetThemMove(); }

    std::vector<StoryHero> Heroes;
    void Paint();                              ///< takes a moment; once for each shape of the screen
    void PaintAgain();                         ///< phones forget pictures while one is away
    float Growth() const { return m_growth; }  ///< until it fills the screen
    engine::Vec3 Middle() const;               ///< of the later screen, in the world of the interface
    void DropMends();                          ///< it needs no planks and patches any more
    void Fade(float seconds);                  ///< over the farm itself: clouds have moved on since

    static std::vector<engine::Ref<engine::Rig>> WhoIsAtHome();  ///< in sight, from left to right
    /// Where on the page he lives, and how large a sheet of his is there.
    std::pair<engine::Vec2, float> HomeOf(const StoryHero& hero) const;

private:
    void LetThemMove();

    engine::Ref<engine::Rect> m_window, m_picture;
    engine::Ref<engine::Object> m_path, m_mends;          // have their places on the farm, in hundredths
    std::vector<engine::Ref<engine::Animator>> m_posing;  // they stand as they were painted
    float m_growth = 1.5f;
    engine::Vec2 m_paintedFor{0};

    BOOST_DESCRIBE_CLASS(PaintedFarm, (engine::Component), (), (), (m_window, m_picture, m_path, m_mends))
};

}  // namespace tundrel
