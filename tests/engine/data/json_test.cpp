/*
 * Writes described records as JSON, reads them back and feeds the reader with foreign, broken and
 * randomly damaged text. The descriptions attached to Animal and Alpaca decide which fields are
 * stored and in which order, the base class first. Reading returns an optional and can put the
 * reason for a failure into a string.
 */
#include "engine/data/json.h"

#include <gmock/gmock.h>

#include <cstdint>
#include <limits>
#include <random>

namespace engine {
namespace {

enum class Mood : int { Calm = 2, Wild = 7 };

struct Animal {
    std::string Name;
    BOOST_DESCRIBE_CLASS(Animal, (), (Name), (), ())
};

struct Alpaca : Animal {
    std::int64_t BornTick = 0;
    std::uint64_t Steps = 0;
    float Happiness = 0.5f;
    Mood mood = Mood::Calm;
    std::vector<Animal> friends;
    std::shared_ptr<Alpaca> child;
    std::shared_ptr<Animal> home;
    std::optional<std::string> title;
    std::optional<int> rank;
    std::map<std::string, int> votes;
    Vec2 place{0};
    // Missing from the description below, so it is never written, while the private m_shy is
    // listed there and is.
    int notStored = 3;

private:
    bool m_shy = true;
    BOOST_DESCRIBE_CLASS(Alpaca, (Animal),
                         (BornTick, Steps, Happiness, mood, friends, child, home, title, rank, votes, place), (),
                         (m_shy))
};

TEST(Json, ARecordIsWrittenInOrderAndReadsBackTheSame) {
    Alpaca alpaca;
    alpaca.Name = "Zo\xC3\xAB \"\\\n\x01";
    // The limits of both 64-bit types don't fit into a double, so whole numbers must not take that
    // way.
    alpaca.BornTick = std::numeric_limits<std::int64_t>::min();
    alpaca.Steps = std::numeric_limits<std::uint64_t>::max();
    alpaca.Happiness = 0.1f;
    alpaca.mood = Mood::Wild;
    alpaca.friends = {{"Mary"}};
    alpaca.votes = {{"b", 2}, {"a", 1}};
    alpaca.place = {1.5f, -2};

    // Empty fields differ by type: a missing child of the record's own type is null, since a
    // default record there would nest without end, but a missing home becomes a default Animal.
    // Likewise an empty optional text is written as \"\" and an empty optional number as null.
    const auto text = json::Write(alpaca);
    EXPECT_THAT(text, testing::StartsWith(
                          R"({"Name":"Zoë \"\\\n\u0001","BornTick":-9223372036854775808,"Steps":18446744073709551615,)"
                          R"("Happiness":0.1,"mood":7,"friends":[{"Name":"Mary"}],"child":null,"home":{"Name":""},)"));
    EXPECT_THAT(text, testing::EndsWith(
                          R"("title":"","rank":null,"votes":{"a":1,"b":2},"place":{"x":1.5,"y":-2},"m_shy":true})"));

    const auto back = json::Read<Alpaca>(text);
    ASSERT_TRUE(back);
    // Writing again and comparing the texts covers the stored fields at once.
    EXPECT_EQ(json::Write(*back), text);
    EXPECT_EQ(back->Name, alpaca.Name);
    EXPECT_EQ(back->Steps, alpaca.Steps);
}

TEST(Json, OldAndForeignRecordsKeepTheDefaults) {
    // Unknown fields are skipped however deeply they nest. Numbers out of range stop at the
    // nearest limit, so -5 becomes 0 in an unsigned field, and a value of the wrong kind leaves
    // the default.
    const auto alpaca = json::Read<Alpaca>(
        R"( {"Unknown":[{"a":[1,2,{}]},null],"Steps":-5,"BornTick":1e3,"Happiness":"much","friends":null,
             "child":{"Happiness":3},"mood":99999999999} )");
    ASSERT_TRUE(alpaca);
    EXPECT_EQ(alpaca->Steps, 0u);
    EXPECT_EQ(alpaca->BornTick, 1000);
    EXPECT_EQ(alpaca->Happiness, 0.5f);
    EXPECT_EQ(alpaca->child->Happiness, 3);
    EXPECT_EQ(int(alpaca->mood), std::numeric_limits<int>::max());
}

TEST(Json, TheMarkOfSomeEditorsIsNoPartOfTheText) {
    EXPECT_EQ(json::Read<Animal>("\xEF\xBB\xBF{\"Name\":\"Zoe\"}").value_or(Animal{}).Name, "Zoe");
    // The mark alone is as good as an empty text.
    EXPECT_FALSE(json::Read<Animal>("\xEF\xBB\xBF"));
}

TEST(Json, BrokenTextIsNoRecord) {
    // A hundred thousand open brackets would exhaust the stack of a reader that follows them
    // without a limit on depth.
    const std::string deep(100'000, '[');
    for (const std::string& text :
         {std::string(), std::string("{"), std::string(R"({"Name":"a)"), std::string(R"({"Name":"a"}x)"),
          std::string(R"({"Name":"a",})"), std::string(R"({"Name" "a"})"), std::string("[]"), std::string("nul"),
          std::string(R"({"Name":"\u12"})"), std::string(R"({"Name":"\q"})"), std::string(R"({"Steps":-})"),
          std::string(R"({"Steps":1 2})"), std::string("{]"), "{\"x\":" + deep, std::string("\0\x01garbage", 9)}) {
        std::string error;
        EXPECT_FALSE(json::Read<Alpaca>(text, &error)) << text.substr(0, 40);
        // An empty text is no record either, but it is the one case that gives no error message.
        EXPECT_EQ(error.empty(), text.empty()) << text.substr(0, 40);
    }
}

TEST(Json, NoDamagedTextDoesHarm) {
    Alpaca alpaca;
    alpaca.Name = "Zo\xC3\xAB \"\\\n";
    alpaca.friends = {{"Mary"}, {"Tim"}};
    alpaca.votes = {{"a", -1}};
    const auto text = json::Write(alpaca);
    // The fixed seed repeats the same damage on each run, so a failure can be reproduced.
    std::mt19937 chance(3);
    for (int round = 0; round < 20'000; ++round) {
        // About one text in eight is cut at a random place. Then up to three bytes change, half of
        // them into characters that mean something in JSON, which gets deeper into the reader than
        // pure noise.
        auto damaged = text.substr(0, chance() % 8 ? text.size() : chance() % text.size());
        for (int changes = int(chance() % 4); changes > 0 && !damaged.empty(); --changes)
            damaged[chance() % damaged.size()] = chance() % 2 ? char(chance()) : "\"\\{}[],:u0-e."[chance() % 14];
        std::string error;
        // The result doesn't matter, since some damaged texts are still valid; the reader just has
        // to return.
        json::Read<Alpaca>(damaged, &error);
    }
}

TEST(Json, EscapesOfAllKindsAreRead) {
    // The two halves d83e and dd99 join into one character of four bytes. The lone d83e at the end
    // has no partner and becomes the replacement character.
    EXPECT_EQ(json::Read<std::string>(R"("\u0041\/\t\ud83e\udd99\ud83e!")"), "A/\t\xF0\x9F\xA6\x99\xEF\xBF\xBD!");
}

TEST(Json, TextsInsideTextsComeBackExactly) {
    std::string text = "the \"inner\\most\"";
    // Each round escapes the quotes and backslashes of the one before, so five layers have to be
    // peeled off in the right order.
    for (int i = 0; i < 5; ++i) text = json::Write(Animal{text});
    for (int i = 0; i < 5; ++i) text = json::Read<Animal>(text).value().Name;
    EXPECT_EQ(text, "the \"inner\\most\"");
}

}  // namespace
}  // namespace engine
