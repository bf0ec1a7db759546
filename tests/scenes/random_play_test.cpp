#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "support/toddler.h"

using namespace engine;

TEST(RandomPlay, BreaksNothing) {
    for (const char* scene : {"gallery", "scenes/MainMenu"}) {
        Headless game;
        game.Open(scene);
        game.Run(2);
        const log::Capture log;
        tundrel::Toddler toddler{game, std::mt19937(7)};
        for (int i = 0; i < 1000; ++i) toddler.Play();
        for (const auto& line : log.lines()) EXPECT_NE(line.level, log::Level::Error) << scene << ": " << line.text;
    }
}
