/*
 * Checks conversions of numbers and texts at their edges: out of range values stop at the nearest
 * limit, and not-a-number becomes 0.
 */
#include "engine/base/numbers.h"

#include <gtest/gtest.h>

#include "engine/base/strings.h"

using engine::RoundEven;
using engine::ToInt;

TEST(Numbers, FractionsBecomeWholeWithoutSurprises) {
    struct {
        double from;
        int to;
    } cases[] = {{1.9, 1},           {-1.9, -1},
                 {1e20, 2147483647}, {-1e20, -2147483647 - 1},
                 {std::nan(""), 0},  {2147483647.5, 2147483647}};
    for (auto [from, to] : cases) EXPECT_EQ(ToInt(from), to) << from;
    EXPECT_EQ(ToInt<std::uint32_t>(-3.0), 0u);
    EXPECT_EQ(ToInt<std::int64_t>(9.3e18), std::numeric_limits<std::int64_t>::max());
}

TEST(Numbers, FormulasInFloatRoundAfterEachOperation) {
    // Being volatile, these are multiplied at run time. 1.15f is slightly below 1.15, but the
    // product rounds to 115 as a float; kept in double it would be cut to 114.
    volatile float hundred = 100, bonus = 1.15f, ninety = 90, most = 0.7f;
    EXPECT_EQ(ToInt(hundred * bonus), 115);
    EXPECT_EQ(ToInt(ninety * most), 63);
}

TEST(Numbers, HalvesGoToTheEvenNeighbour) {
    EXPECT_EQ(RoundEven(2.5), 2);
    EXPECT_EQ(RoundEven(3.5), 4);
}

TEST(Strings, RulesOfWordsAreTheSameOnEveryDevice) {
    using namespace engine;
    EXPECT_EQ(Upper("Käse iii"), "KäSE III");
    EXPECT_EQ(Lower("KÄSE III"), "kÄse iii");
    // The last character lies beyond 16 bits and counts twice: 4 + 2.
    EXPECT_EQ(Utf16Length("Zoë \U0001F999"), 6);
    EXPECT_EQ(ToBool("TRUE"), true);
    EXPECT_EQ(ToBool("False"), false);
    EXPECT_EQ(ToBool("1"), std::nullopt);
}
