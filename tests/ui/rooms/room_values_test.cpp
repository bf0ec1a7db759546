#include "ui/rooms/room_values.h"

#include <gtest/gtest.h>

using namespace tundrel;

TEST(RoomValues, TwoNumbersThatAreAddedAreWrittenAlike) {
    struct {
        float value, addedTo;
        const char* text;
    } const cases[] = {{2.5f, 0, "2.5"},           {604.8f, 0, "604"},   {3427.2f, 0, "3 427"},   {52'000, 0, "52 000"},
                       {52'000, 65'000, "52 000"}, {117'000, 0, "117k"}, {52'000, 117'000, "52k"}};
    for (const auto& [value, addedTo, text] : cases) EXPECT_EQ(WriteValue(value, addedTo), text);
}
