#pragma once

namespace tundrel {

/// The present of the day and special offers are shown when the player comes to his farm, and again when he comes back
/// to it after hours (flow/welcome_back.cpp).
struct WelcomeBack {
    static bool IsQuiet();      ///< no lesson, no hint and no parcel talks to the player
    static bool IsIdle();       ///< nor does he do anything on his farm
    static bool BeginFarm();    ///< false when there is nothing to show
    static void AskAgain();     ///< as soon as he is idle
    static void CheckReturn();  ///< for each frame
};

}  // namespace tundrel
