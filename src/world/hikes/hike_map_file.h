#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "world/hikes/hike_path.h"

namespace tundrel {

/// A hike as it is written in assets/hikes/: what one sees and where one goes. Points are pixels of screens of 1280 x
/// 720, from the upper left corner of the first one; the second one begins at 1280. Lines that begin with # are
/// skipped.
///
///     hike 0                                 which one; its row of the balance tables is one higher
///     screens 2.5                            so long is the way
///     layer 0.85                             what follows moves together: 1 stays with the screen, 0 with the ground
///       every hike-1-hills                   repeated on each screen
///       once hike-1-owl 1084,240 0.8         where it stands, and its size
///       drift hike-3-air 0,420 640           falls and drifts, so fast in a second, and only so far to the right
///     stones hike-stone                      what the way is made of,
///     colours FFF9EE C48A58BF                on the way that she takes, and off it
///     friend hike-1-friend -150,12           comes along, so far from her; who is above her follows her like a kite
///     start 130,604
///     place 0 at 0.1                         the first waypoint; she is there after a tenth of the hike
///       from start 210,598 296,606           the way there: smooth, and the last point is the place itself
///       offers Gold Food                     one of these lies there
///     place 2 at 0.4 fork 3                  waypoint 3 is the other way
///       from 1 hike-puff 90 700,626 830,652  this way has stones of its own, so far apart; "none" has none to be seen
///     place 3 at 0.4 fork 2 shut             closed until the player opens it
struct HikeMapFile {
    static constexpr float ScreenWidth = 1280, ScreenHeight = 720;

    struct Thing {
        std::string sprite;
        engine::Vec2 place{0};
        float scale = 1;
        bool isOnEachScreen = false;
        engine::Vec2 drift{0};
        float width = ScreenWidth;  ///< in which it drifts
    };
    struct Layer {
        float offset = 0;  ///< how far it goes with the camera
        std::vector<Thing> things;
    };
    struct Problem {
        int line = 0;
        std::string text;
    };

    struct Friend {
        std::string sprite;
        engine::Vec2 place{0};
    };

    HikePathData path;
    engine::Color currentPathColor, disabledPathColor;
    std::vector<Friend> friends;
    float screens = 1;
    std::vector<Layer> layers;  ///< back to front
    int anchor = -1;            ///< the one that keeps its place: the ground, with the way on it
    std::vector<Problem> problems;

    /// Reads all that can be understood, and tells what can't or doesn't fit together.
    static HikeMapFile Read(std::string_view text);
};

}  // namespace tundrel
