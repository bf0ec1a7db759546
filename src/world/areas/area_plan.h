#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace tundrel {

/// The map of a land as it is written in assets/areas: the way through it, and what lies there. The file gives places
/// in pixels of a screen of 1280 x 720, from the upper left corner of the first screen; here they are in units, and 0,0
/// is the middle of that screen.
struct AreaPlan {
    struct Market {
        engine::Vec2 at{0};
        std::string scene;  // the drawing of what goes on there, or none
        std::string goods;  // what lies on the stall
    };
    std::string land;  // its drawings are called "fjord-ground" and the like
    int screens = 1;
    float sceneSize = 1;
    engine::Vec2 landmark{0};
    std::vector<engine::Vec2> berries;  // where bushes can grow
    std::vector<engine::Vec2> way;      // from left to right, through the markets
    bool hasEnd = false;                // the last markets lie beyond it
    std::vector<Market> markets;

    static constexpr float ScreenWidth = 12.8f, ScreenHeight = 7.2f;
    float LastScreen() const { return float(screens - 1) * ScreenWidth; }  ///< x of its middle

    /// A line that makes no sense, with file and line.
    struct Error : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    static AreaPlan Read(std::string_view text, const std::string& file);  ///< throws Error
    /// Of the area with this picture, such as "AreaMap1"; read once. Throws Error.
    static const AreaPlan& Of(const std::string& area);
};

}  // namespace tundrel
