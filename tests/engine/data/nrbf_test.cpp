/*
 * Writes graphs of records in the binary .NET remoting format, reads them back and attacks the
 * reader with damaged and hostile bytes. The descriptions of the structs name the stored members
 * and ClassName gives the name used in the file. The writer puts a checksum into the library name,
 * which would refuse damage before the parser sees it. Foreign therefore swaps that name, so that
 * the later tests reach the parser itself.
 */
#include "engine/data/nrbf.h"

#include <gmock/gmock.h>

#include <random>

namespace engine {
namespace {

enum class Trend { None, Boss = 4 };

struct Look {
    // Stored in the file and independent of the C++ name, as Member shows with its outer class in
    // front.
    static constexpr const char* ClassName = "Look";
    int C0 = 0;
    std::uint32_t UID = 0;
    BOOST_DESCRIBE_CLASS(Look, (), (C0, UID), (), ())
};

struct Member {
    static constexpr const char* ClassName = "Match+Member";
    std::string Name;
    std::vector<int> stats;
    std::shared_ptr<Look> look;
    BOOST_DESCRIBE_CLASS(Member, (), (Name, stats, look), (), ())
};

struct Leader : Member {
    static constexpr const char* ClassName = "Match+Leader";
    std::vector<Member> team;
    BOOST_DESCRIBE_CLASS(Leader, (Member), (team), (), ())
};

struct Match {
    static constexpr const char* ClassName = "Match";
    std::vector<Leader> sides;
    std::vector<std::string> bundles;
    Trend trend = Trend::None;
    float speed = 1;
    double exact = 0;
    bool isOver = false;
    std::int64_t tick = 0;
    std::uint64_t steps = 0;
    Look sky;
    BOOST_DESCRIBE_CLASS(Match, (), (sides, bundles, trend, speed, exact, isOver, tick, steps, sky), (), ())
};

/// As another program would have written it: without a checksum.
std::string Foreign(std::string bytes) {
    constexpr std::string_view name = "Farm, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null";
    // The byte before the name holds its length, so both are replaced together. One byte is enough
    // for lengths below 128, and the new name has 59 characters.
    const auto own = bytes.find("Tundrel, Check=");
    return bytes.replace(own - 1, 1 + std::size_t(bytes[own - 1]), char(name.size()) + std::string(name));
}

Match Sample() {
    Match match;
    Leader leader;
    // A length of 300 no longer fits into one byte of seven bits and needs two.
    leader.Name = std::string(300, 'x');
    leader.stats = {1, -2, 3};
    leader.look = std::make_shared<Look>(Look{7, 4'000'000'000u});
    // Mixes an empty list with a filled one and a missing look with a present one, so both forms
    // occur side by side.
    leader.team = {Member{"a", {}, nullptr}, Member{"b", {5}, std::make_shared<Look>(Look{8, 9})}};
    match.sides = {leader, Leader{}};
    match.bundles = {"sky", "", "Fjörd"};
    match.trend = Trend::Boss;
    match.speed = 0.1f;
    match.exact = 0.1;
    match.isOver = true;
    match.tick = std::numeric_limits<std::int64_t>::min();
    match.steps = std::numeric_limits<std::uint64_t>::max();
    match.sky = {1, 2};
    return match;
}

TEST(Nrbf, AGraphOfRecordsComesBackWhole) {
    const auto bytes = nrbf::Write(Sample());
    std::string error;
    const auto match = nrbf::Read<Match>(bytes, &error);
    ASSERT_TRUE(match) << error;
    // Equal bytes after a second writing mean that nothing the writer stores was lost; the lines
    // below check single values directly.
    EXPECT_EQ(nrbf::Write(*match), bytes);
    EXPECT_EQ(match->sides[0].team[1].look->UID, 9u);
    EXPECT_EQ(match->sides[0].team[0].look, nullptr);
    EXPECT_EQ(match->sides[0].Name.size(), 300u);
    EXPECT_EQ(match->steps, Sample().steps);
    EXPECT_EQ(match->speed, 0.1f);
}

/// The bytes of the published format, written by hand: other programs must be able to read our files.
TEST(Nrbf, ASmallRecordHasThePublishedBytes) {
    using namespace std::string_literals;
    const auto expected =
        "\x00\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x01\x00\x00\x00\x00\x00\x00\x00"s  // header
        "\x0C\x01\x00\x00\x00\x17Tundrel, Check=699925ea"s                       // library with the file's checksum
        "\x05\x01\x00\x00\x00\x04Look\x02\x00\x00\x00\x02"
        "C0\x03UID"s                         // class with its members
        "\x00\x00\x08\x0F\x01\x00\x00\x00"s  // both numbers: Int32, UInt32
        "\x05\x00\x00\x00\x06\x00\x00\x00"s
        "\x0B"s;
    EXPECT_EQ(nrbf::Write(Look{5, 6}), expected);
}

TEST(Nrbf, OnlyTheRecordAskedForIsRead) {
    std::string error;
    // The root's class must match the type asked for, even though a Match contains a Look.
    EXPECT_FALSE(nrbf::Read<Look>(nrbf::Write(Sample()), &error));
    EXPECT_THAT(error, testing::HasSubstr("a class that does not belong here"));
    EXPECT_FALSE(nrbf::Read<Member>(nrbf::Write(Look{}), &error));
}

TEST(Nrbf, NoChangedBitGoesUnnoticed) {
    const auto bytes = nrbf::Write(Sample());
    // Tries each bit of the file in turn, those of the header and of the checksum included.
    for (std::size_t bit = 0; bit < 8 * bytes.size(); ++bit) {
        auto damaged = bytes;
        damaged[bit / 8] ^= char(1 << bit % 8);
        EXPECT_FALSE(nrbf::Read<Match>(damaged)) << "bit " << bit % 8 << " of byte " << bit / 8;
    }
}

TEST(Nrbf, CutAndFlippedFilesAreRefusedOrReadButNeverHarm) {
    const auto bytes = Foreign(nrbf::Write(Sample()));
    // Proves that the file is readable without a checksum; otherwise the refusals below would mean
    // nothing.
    EXPECT_TRUE(nrbf::Read<Match>(bytes));
    for (std::size_t length = 0; length < bytes.size(); ++length)
        EXPECT_FALSE(nrbf::Read<Match>(std::string_view(bytes).substr(0, length))) << length;

    std::mt19937 chance(7);
    for (int round = 0; round < 3000; ++round) {
        auto damaged = bytes;
        // Overwrites one to four bytes at random places.
        for (int flips = 1 + int(chance() % 4); flips > 0; --flips) damaged[chance() % damaged.size()] = char(chance());
        // No result is expected, because a changed number or letter may still make a valid record.
        nrbf::Read<Match>(damaged);
    }
}

TEST(Nrbf, LengthsAreCheckedAgainstTheBytesThatAreLeft) {
    using namespace std::string_literals;
    // The usual 17 bytes of a header, so that the reader gets as far as the record behind it.
    const auto head = "\x00\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x01\x00\x00\x00\x00\x00\x00\x00"s;
    const std::string cases[] = {
        "\x0F\x01\x00\x00\x00\xFF\xFF\xFF\x7F\x08"s,                  // two billion numbers
        "\x11\x01\x00\x00\x00\xFF\xFF\xFF\x7F\x0E\xFF\xFF\xFF\x7F"s,  // two billion nulls
        "\x11\x01\x00\x00\x00\xFF\xFF\xFF\xFF"s,                      // fewer than none
        "\x06\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x07x"s,                 // a text of two gigabytes
        "\x06\x01\x00\x00\x00\xFF\xFF\xFF\xFF\xFF\xFF"s,              // a length without end
        "\x05\x01\x00\x00\x00\x04Look\xFF\xFF\xFF\x7F"s,              // a class with endless members
        "\x01\x01\x00\x00\x00\x09\x00\x00\x00"s,                      // a class nobody described
        "\x09\x01\x00\x00\x00\x0B"s,                                  // a root that is only referred to
    };
    for (const auto& hostile : cases) {
        std::string error;
        EXPECT_FALSE(nrbf::Read<Look>(head + hostile, &error));
        // A refusal has to come with a reason.
        EXPECT_FALSE(error.empty());
    }
}

/// Every list refers to the next one many times: read naively, a small file would fill the memory.
TEST(Nrbf, SharedObjectsCantBlowUpAFile) {
    // Builds a proper file with 2000 texts first, whose beginning is then reused with a different
    // ending.
    const auto bytes = Foreign(nrbf::Write(Match{{}, std::vector<std::string>(2000, std::string(50, 'x'))}));
    // The first text, a record of kind 6 with the number 5. The length is given because the bytes
    // contain zeros.
    const auto first = bytes.find(std::string("\x06\x05\x00\x00\x00", 5));
    ASSERT_NE(first, bytes.npos);
    std::string many = bytes.substr(0, first);
    const std::string text(100'000, 'y');
    // The three bytes A0 8D 06 are the length in groups of seven bits, lowest first: 32 + 13 * 128
    // + 6 * 16384 = 100000.
    many += std::string("\x06\x05\x00\x00\x00\xA0\x8D\x06", 8) + text;
    // Each reference takes five bytes but stands for the whole text, so a file of about 110 KB
    // would unpack to 200 MB.
    for (int i = 1; i < 2000; ++i) many += std::string("\x09\x05\x00\x00\x00", 5);
    many += '\x0B';
    std::string error;
    EXPECT_FALSE(nrbf::Read<Match>(many, &error));
    EXPECT_THAT(error, testing::HasSubstr("again and again"));
}

}  // namespace
}  // namespace engine
