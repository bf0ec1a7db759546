#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/app/headless.h"

namespace tundrel {

bool IsOnFarm();
void WaitForFarm(engine::Headless& game);  ///< until a finger may touch it
void OpenFarm(engine::Headless& game);     ///< the one that its home holds, or a new one
void LearnEverything();                    ///< the lessons of the farm, up to the last one
engine::Vec2 WantedScreen();               ///< SIZE=1280x960, or the usual one

/// Each test begins on a new farm: `struct Settings : NewFarm {};`
/// PICTURES=folder shows what the test has a picture of, SIZE=1280x960 on another screen.
struct NewFarm : testing::Test {
    engine::Headless game;
    const char* const pictures;

    NewFarm();
    void Picture(const std::string& name);
    static void SendTeamToBooth();  ///< an alpaca and a helper
};

}  // namespace tundrel
