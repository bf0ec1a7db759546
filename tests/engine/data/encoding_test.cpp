/*
 * Sends bytes through Base64 and gzip and back, and checks that malformed or damaged input throws
 * instead of giving a partial result.
 */
#include "engine/data/encoding.h"

#include <gtest/gtest.h>

#include <utility>

using namespace engine;
using namespace std::string_literals;

TEST(Encoding, TextsOfAnyLengthComeBack) {
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xFF\0"s, "+/8A"}};
    for (auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    // Covers missing, surplus and misplaced padding, a space, two texts in a row and the URL
    // alphabet, none of which is tolerated.
    for (const char* broken : {"Z", "Zg", "Zg=", "Z===", "====", "Zm9v=", "Zm 9", "Zg==Zg==", "Zm-_"})
        EXPECT_THROW(FromBase64(broken), std::runtime_error) << broken;
}

TEST(Encoding, PackedBytesComeBackWholeOrNotAtAll) {
    std::string farm;
    for (int room = 0; room < 5000; ++room) farm += "{\"Room\":" + std::to_string(room) + "}";
    for (const std::string& bytes : {std::string(), std::string("wool"), farm}) EXPECT_EQ(Gunzip(Gzip(bytes)), bytes);
    const std::string packed = Gzip(farm);
    EXPECT_LT(packed.size(), farm.size() / 4);
    EXPECT_EQ(packed.substr(0, 3), "\x1F\x8B\x08") << "other programs open it";
    // The second argument caps the unpacked size: exactly the size passes, one byte less throws.
    EXPECT_EQ(Gunzip(packed, farm.size()), farm);
    EXPECT_THROW(Gunzip(packed, farm.size() - 1), std::runtime_error) << "a small text may unpack to a huge one";
    EXPECT_THROW(Gunzip(packed.substr(0, packed.size() - 1)), std::runtime_error);
    EXPECT_THROW(Gunzip(packed + "x"), std::runtime_error);
    EXPECT_THROW(Gunzip("wool"), std::runtime_error);
    std::string damaged = packed;
    // Flips a single bit in the middle; the length stays right, so the damage must show in the
    // data or its checksum.
    damaged[packed.size() / 2] ^= 4;
    EXPECT_THROW(Gunzip(damaged), std::runtime_error);
}
