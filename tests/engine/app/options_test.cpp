/*
 * Gives word lists to ReadOptions: one good list, with its values checked, and many that must end
 * in std::invalid_argument.
 */
#include "engine/app/options.h"

#include <gtest/gtest.h>

using engine::app::ReadOptions;

TEST(Options, AreReadInAnyOrder) {
    auto options = ReadOptions({"--size", "800x600", "--headless", "--script", "a b.txt", "--home", "/tmp/x"});
    EXPECT_TRUE(options.headless);
    EXPECT_EQ(options.width, 800);
    EXPECT_EQ(options.height, 600);
    EXPECT_EQ(options.script, "a b.txt");
    EXPECT_EQ(options.home, "/tmp/x");
}

TEST(Options, WhatMakesNoSenseIsSaid) {
    // Both numbers have to be there, above 0 and with nothing left over; 99999 is refused for its
    // size.
    for (const char* size : {"", "800", "800x", "x600", "0x600", "800x600x", "-1x5", "99999x2"})
        EXPECT_THROW(ReadOptions({"--size", size}), std::invalid_argument) << size;
    EXPECT_THROW(ReadOptions({"--script"}), std::invalid_argument);
    // Both words are good in the first test; alone they are not enough.
    EXPECT_THROW(ReadOptions({"--script", "x"}), std::invalid_argument);
    EXPECT_THROW(ReadOptions({"--headless"}), std::invalid_argument);
    EXPECT_THROW(ReadOptions({"--sript", "x"}), std::invalid_argument);
}
