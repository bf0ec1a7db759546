#include "engine/assets/archive.h"

#include <gtest/gtest.h>

#include "engine/assets/sheet.h"

using namespace engine;
using archive::Damaged;
using archive::Kind;

namespace {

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
            damaged[at] = char(damaged[at] ^ bit);
            try {
                EXPECT_EQ(archive::Read(damaged).parts.at(0).bytes,
                          std::string(300, 'x'));  // a spare bit of the header
            } catch (const Damaged&) {
            }
        }
}

TEST(Archive, ASheetKeepsItsSpritesInsideItsPages) {
    Sheet sheet;
    sheet.pages.resize(1);
    sheet.pages[0].width = 4;
    sheet.pages[0].height = 2;
    sheet.pages[0].pixels.assign(32, 7);
    sheet.sprites = {{.name = "leaf", .x = 1, .y = 1, .w = 3, .h = 1, .pivotX = 0.25f}};
    Sheet back = Sheet::FromBytes(sheet.ToBytes());
    EXPECT_EQ(back.pages[0].pixels, sheet.pages[0].pixels);
    EXPECT_EQ(back.sprites[0].name, "leaf");
    EXPECT_EQ(back.sprites[0].pivotX, 0.25f);

    struct {
        int page, x, w;
    } outside[] = {{1, 0, 1}, {-1, 0, 1}, {0, 2, 3}, {0, -1, 1}, {0, 2147483647, 2147483647}};
    for (auto [page, x, w] : outside) {
        sheet.sprites = {{.name = "leaf", .page = page, .x = x, .w = w, .h = 1}};
        EXPECT_THROW(Sheet::FromBytes(sheet.ToBytes()), Damaged) << page << " " << x << " " << w;
    }
}
