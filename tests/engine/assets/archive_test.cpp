/*
 * Packs parts and picture sheets into bytes and reads them back, first whole and then spoilt. What
 * archive::Write and SheetWriter make must come back equal from archive::Read and
 * Sheet::FromBytes, and what cannot be right must end in Damaged.
 */
#include "engine/assets/archive.h"

#include <gtest/gtest.h>

#include "engine/assets/sheet.h"

using namespace engine;
using archive::Damaged;
using archive::Kind;

namespace {

// The second part begins with a zero byte, so its length is given: without the 2 the string would
// be empty.
std::string Sample() {
    return archive::Write(
        {{"first", Kind::Text, std::string(300, 'x')}, {"second", Kind::Sound, std::string("\0\1", 2)}});
}

}  // namespace

TEST(Archive, GivesBackWhatWasPacked) {
    const auto file = archive::Read(Sample());
    auto& entries = file.parts;
    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(entries[0].name, "first");
    EXPECT_EQ(entries[0].bytes, std::string(300, 'x'));
    EXPECT_EQ(entries[1].kind, Kind::Sound);
    EXPECT_EQ(entries[1].bytes, std::string("\0\1", 2));
    EXPECT_TRUE(archive::Read(archive::Write({})).parts.empty());
}

TEST(Archive, NoDamageGoesUnseen) {
    const std::string sound = Sample();
    for (std::size_t length = 0; length < sound.size(); ++length)
        EXPECT_THROW(archive::Read(sound.substr(0, length)), Damaged) << "cut after " << length;
    for (std::size_t at = 0; at < sound.size(); ++at)
        for (int bit : {1, 16, 128}) {
            std::string damaged = sound;
            // Turns over one bit, the lowest, the fifth or the highest. Reading may then throw
            // Damaged or still give the first part unharmed. A lost first part fails as well,
            // since at(0) throws something that is not caught here.
            damaged[at] = char(damaged[at] ^ bit);
            try {
                EXPECT_EQ(archive::Read(damaged).parts.at(0).bytes,
                          std::string(300, 'x'));  // a spare bit of the header
            } catch (const Damaged&) {
            }
        }
}

TEST(Archive, ASheetUnpacksEachPictureByItself) {
    SheetWriter writer;
    const Picture leaf(4, 2, Color{1, 0, 0, 1});
    writer.Add({.name = "leaf", .w = 4, .h = 2, .pivotX = 0.25f}, leaf);
    writer.Add({.name = "twig", .w = 1, .h = 9}, Picture(1, 9));
    const std::string bytes = writer.ToBytes();
    const Sheet back = Sheet::FromBytes(bytes);
    ASSERT_EQ(back.entries.size(), 2u);
    EXPECT_EQ(back.entries[0].info.name, "leaf");
    EXPECT_EQ(back.entries[0].info.pivotX, 0.25f);
    EXPECT_EQ(Unpack(back.entries[0]).pixels, leaf.pixels);
    EXPECT_EQ(Unpack(back.entries[1]).height, 9);

    // The picture has 4 x 2 = 8 pixels. 4 x 3 asks for 12; -4 x -2 gives 8 again, so the signs
    // must be looked at; 65536 x 65536 is 2^32, which is 0 in 32 bits.
    for (const auto& [w, h] : {std::pair{4, 3}, {-4, -2}, {0, 0}, {2147483647, 2}, {65536, 65536}}) {
        SheetWriter wrong;
        wrong.Add({.name = "leaf", .w = w, .h = h}, leaf);
        // The writer takes the wrong sizes as they are; it is the reading that refuses them.
        EXPECT_THROW(Sheet::FromBytes(wrong.ToBytes()), Damaged) << w << " " << h;
    }
}
