#pragma once

namespace tundrel {

/// Something that the player is to see by himself, such as a present that comes out of its box. Who has something to
/// say waits for the end of it.
struct Spectacle {
    static void Begin(float seconds);  ///< from now on; who knows it better by now says so again
    static bool IsOn();
};

}  // namespace tundrel
