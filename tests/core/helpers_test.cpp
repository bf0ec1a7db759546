#include <gmock/gmock.h>

#include <set>

#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/serializable_dictionary.h"
#include "core/texts.h"
#include "economy/gamedata_handler.h"
#include "engine/app/system.h"
#include "engine/base/log.h"

using namespace tundrel;
using testing::ElementsAre;

TEST(KVRUtils, NumbersAreShort) {
    const std::pair<float, const char*> cases[] = {
        {0, "0"},         {998, "998"},    {5000, "5000"},   {8999, "8999"},     {9000, "9k"},      {12345, "12.3k"},
        {999999, "0.9M"}, {1000000, "1M"}, {12.25f, "12.2"}, {2.5e15f, "2500T"}, {-12345, "-12345"}};
    for (const auto& [number, text] : cases) EXPECT_EQ(KVRUtils::ConvertNumberToShortFormat(number), text);
}

TEST(KVRUtils, NumbersAreWrittenAsTheWordsAroundThem) {
    engine::app::Pretend().language = "German";  // a German phone, on which somebody plays in English
    EXPECT_EQ(KVRUtils::WithDecimals(-2, 2), "-2.00");
    texts::SetLanguage("de");
    EXPECT_EQ(KVRUtils::WithDecimals(2.5f, 2), "2,50");
    EXPECT_EQ(GamedataHandler::ConvertAmount(13210), "13,2k");
    EXPECT_EQ(KVRUtils::ConvertNumberToShortFormat(12345), "12,3k");
}

TEST(KVRUtils, DurationsShowTheirLargestUnits) {
    texts::Use(
        "SingleWords/Abbreviation_days = d\nSingleWords/Abbreviation_hours = h\n"
        "SingleWords/Abbreviation_minutes = m\nSingleWords/Abbreviation_seconds = s\n");
    const std::tuple<int, int, const char*> cases[] = {
        {90061, 0, "1d 1h 1m 1s "}, {90061, 2, "1d 1h "}, {3600, 1, "1h "}, {86401, 2, "1d 1s "}, {0, 2, ""}};
    for (const auto& [seconds, tags, text] : cases) EXPECT_EQ(KVRUtils::ConvertSecToFormat(seconds, tags), text);
}

TEST(KVRUtils, NoncesAreHashedAndNeverRepeat) {
    EXPECT_EQ(KVRUtils::GenerateSHA256NonceFromRawNonce("abc"),
              "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(KVRUtils::GenerateSHA256NonceFromRawNonce("abcdbcdecdefdefgefghfghighijhijkijkljklmklmnlmnomnopnopq"),
              "248d6a61d20638b8e5c026930c3e6039a33ce45964ff2167f6ecedd419db06c1");
    EXPECT_EQ(KVRUtils::GenerateRandomString(32).size(), 32u);
    EXPECT_NE(KVRUtils::GenerateRandomString(32), KVRUtils::GenerateRandomString(32));
    EXPECT_THROW(KVRUtils::GenerateRandomString(0), std::invalid_argument);
}

TEST(KVRUtils, ListsStandInAWrapper) {
    EXPECT_EQ(JsonHelper::ToJson(std::vector{1, 2}), R"({"Items":[1,2]})");
    EXPECT_THAT(JsonHelper::FromJson<int>(R"({"Items":[1,2]})"), ElementsAre(1, 2));
    EXPECT_TRUE(JsonHelper::FromJson<int>("").empty());
}

TEST(LocaHelper, NamesAreFoundUnderTheirPath) {
    texts::Use(
        "# names\n\nItems/Names/Socks = Woolly Socks\nPhrases/Both = {1} and {0} and {1}\nHeroes/Names/12 = Zed\n"
        "Phrases/Plain = a = b\\nc\nBiom/Names/City = The City\n");
    EXPECT_EQ(LocaHelper::GetItemName("Socks"), "Woolly Socks");
    EXPECT_EQ(LocaHelper::GetPhrase("Both", "a", 5), "5 and a and 5");
    EXPECT_EQ(LocaHelper::GetPhrase("Plain", 7), "a = b\nc");
    EXPECT_EQ(LocaHelper::GetHeroName(12), "Zed");
    EXPECT_EQ(LocaHelper::GetBiomName(9), "The City");
    EXPECT_EQ(LocaHelper::GetBiomName(10), "");
    EXPECT_EQ(LocaHelper::GetBiomName(-1), "");
}

TEST(LocaHelper, AMissingTextIsNoneAndNamedOnce) {
    texts::Use("Items/Names/Socks = Woolly Socks");
    const engine::log::Capture log;
    EXPECT_EQ(texts::Find("Items/Names/OddFleece"), nullptr);
    EXPECT_TRUE(log.lines().empty()) << "not everything has a text";
    EXPECT_EQ(LocaHelper::GetItemName("OddFleece"), "");
    EXPECT_EQ(LocaHelper::GetItemName("OddFleece"), "");
    ASSERT_EQ(log.lines().size(), 1u);
    EXPECT_TRUE(log.Has("Items/Names/OddFleece"));
}

TEST(LocaHelper, TheGameSpeaksSevenLanguages) {
    std::set<std::string> words;
    for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru", "xx"}) {
        texts::SetLanguage(language);
        EXPECT_NE(texts::Find("Items/Names/Socks"), nullptr) << language;
        words.insert(LocaHelper::GetItemName("Socks"));
    }
    EXPECT_EQ(words.size(), 7u);
    EXPECT_EQ(texts::Language(), "ru");
}

TEST(LocaHelper, BrokenTextFilesNameTheirLine) {
    for (const char* file : {"a = 1\nno text", "a = 1\na = 2", "a = 1\n= 2"}) {
        try {
            texts::Parse(file);
            ADD_FAILURE() << file;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::StartsWith("line 2"));
        }
    }
}

TEST(SerializableDictionary, KeepsTheOrderOfItsPairs) {
    SerializableDictionary<std::string, int> map{{"a", 1}, {"b", 2}, {"c", 3}};
    EXPECT_TRUE(map.Remove("b"));
    EXPECT_FALSE(map.Remove("b"));
    map.Set("a", 9);
    map.Set("d", 4);
    EXPECT_THAT(map.Keys(), ElementsAre("a", "c", "d"));
    EXPECT_THAT(map.Values(), ElementsAre(9, 3, 4));
    EXPECT_EQ(map["c"], 3);
    EXPECT_THROW(map["b"], std::out_of_range);
    EXPECT_THROW(map.Add("a", 1), std::invalid_argument);
    int value = 7;
    EXPECT_FALSE(map.TryGetValue("b", value));
    EXPECT_EQ(value, 0);
    std::vector<SerializableDictionary<std::string, int>::Pair> pairs(3);
    EXPECT_THROW(map.CopyTo(pairs, 1), std::invalid_argument);
    map.CopyTo(pairs, 0);
    EXPECT_EQ(pairs[2].Key, "d");
    map.Clear();
    EXPECT_FALSE(map.ContainsKey("a"));
}

TEST(SerializableDictionary, IsStoredAsItsList) {
    const SerializableDictionary<std::string, int> map{{"a", 1}, {"b", 2}};
    EXPECT_EQ(engine::json::Write(map), R"({"list":[{"Key":"a","Value":1},{"Key":"b","Value":2}]})");
    const auto twice = engine::json::Read<SerializableDictionary<unsigned, int>>(
        R"({"list":[{"Key":5,"Value":1},{"Key":5,"Value":2}]})");
    ASSERT_TRUE(twice);
    EXPECT_EQ(twice->Count(), 2);
    EXPECT_EQ((*twice)[5], 2);  // the later one counts
}
