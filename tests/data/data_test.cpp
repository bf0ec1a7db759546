#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "data/rules/data_book.h"
#include "data/rules/data_validator.h"
#include "data/rules/unread_fields.h"
#include "engine/assets/bundles.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"

namespace tundrel {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Data, KeepsItsRules) {
    for (const auto& finding : ValidateShippedData()) ADD_FAILURE() << finding;
}

TEST(Data, LongTablesAreWhatTheirCurvesSay) {
    EXPECT_EQ(std::system("python3 '" SOURCES "/../tools/balance/generate.py' --check"), 0)
        << "change the value in tools/balance/*.py, not in the table, and run generate.py there";
}

TEST(Data, MistakesAreFoundWhereTheyAre) {
    std::vector<std::string> unread;
    auto book = DataBook::Load(unread);
    auto& tables = *book.tables;
    tables.buildingInfoTable.BuildingInfos["Kitchen"].BuildingInfoData[3].RequiredHQLevel = 1;
    tables.alpacaTrainingInfo.AlpacaTrainingInfoData.Remove(7u);
    tables.HikeInitInfo.HikeInitInfoData[2].FinalLootbox = "Supply Crates";
    tables.AuctionBuyInfoDataTable.AuctionBuyInfoData[4].ToRare += 5;
    tables.RessourceDropTable.RessTable[9].FoodValueMin = 1000000;
    tables.storyQuestTable.StoryQuest[2][0].ProgressionCheck = "BUILD-Kitchens-1";
    book.texts["pt"]["Phrases/BuildXOfY"] = "Constrói {0}";
    book.texts["fr"]["Phrases/Percent"] = "{0} %";
    EXPECT_THAT(
        ValidateData(book),
        testing::IsSupersetOf(
            {HasSubstr("balance/buildingInfoTable.json, Kitchen, 3, RequiredHQLevel: falls from 2 to 1"),
             HasSubstr("balance/alpacaTrainingInfo.json, 8: row 7 belongs here"),
             HasSubstr(
                 "balance/HikeInitInfo.json, 2, FinalLootbox: there is no \"Supply Crates\" in kvrinfotypelootbox"),
             HasSubstr("balance/AuctionBuyInfoDataTable.json, 4: ToCommon and its like sum up to 105, not to 100"),
             HasSubstr("balance/RessourceDropTable.json, 9, FoodValueMin: 1000000 is above FoodValueMax"),
             HasSubstr("balance/storyQuestTable.json, chapter 2, 1, ProgressionCheck: \"BUILD-Kitchens-1\""),
             HasSubstr("texts/fr.txt, Phrases/Percent: wants spaces that can't break"),
             HasSubstr("texts/pt.txt, Phrases/BuildXOfY: does not hold the same values as in English")}));
}

TEST(Data, FieldsThatTheGameDoesNotKnowAreTold) {
    EXPECT_THAT(
        UnreadFields("rooms.json", R"({"Cost": 5, "Time": 1.5, "Rows": {"list": [{"Key": "Tower", "Value": 1}]}})",
                     R"({"Costs": 0, "Time": 1, "Rows": {"list": [{"Key": "Tower", "Value": 1}]}})"),
        ElementsAre("rooms.json, Cost: no such field", "rooms.json, Time: 1.5 is read as \"1\""));
}

TEST(Data, TablesAnswerWithoutTheLiveGame) {
    for (const auto& file : std::filesystem::directory_iterator(SOURCES "/data")) {
        std::ifstream code(file.path());
        for (std::string line; std::getline(code, line);)
            if (line.starts_with("#include \""))
                EXPECT_THAT(line.substr(10), testing::AnyOf(testing::StartsWith("data/"), testing::StartsWith("core/"),
                                                            testing::StartsWith("engine/")))
                    << file.path();
    }
}

/// The texts that the code asks for by a fixed key, such as GetPhrase("BuildXOfY", ...).
TEST(Data, PlayersHaveWordsForAllThatTheCodeSays) {
    const std::pair<std::string, std::string> calls[] = {{"GetPhrase(\"", "Phrases/"},
                                                         {"GetSingleWord(\"", "SingleWords/"},
                                                         {"GetInfoText(\"", "Infos/"},
                                                         {"GetFeedbackMessageHeader(\"", "FeedbackMessage/Header/"},
                                                         {"GetFeedbackMessageText(\"", "FeedbackMessage/Text/"},
                                                         {"texts::Get(\"", ""}};
    texts::SetLanguage("en");
    int found = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCES)) {
        if (file.path().extension() != ".cpp") continue;
        std::ostringstream read;
        read << std::ifstream(file.path()).rdbuf();
        const std::string code = read.str();
        for (const auto& [call, path] : calls)
            for (auto at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
                const auto begin = at + call.size();
                const auto key = path + code.substr(begin, code.find('"', begin) - begin);
                EXPECT_NE(texts::Find(key), nullptr) << file.path() << " asks for " << key;
                ++found;
            }
    }
    EXPECT_GT(found, 5);
    for (const auto& name : engine::bundles::Names(engine::archive::Kind::Template))
        for (const auto& text : engine::Template(name).GetAllInChildren<engine::Text>(true))
            EXPECT_TRUE(text->Key().empty() || texts::Find(text->Key())) << name << ".xml asks for " << text->Key();
}

/// The words of all layouts, in all languages, on the narrowest screen.
TEST(Data, WordsFindRoomInTheirPanels) {
    auto& screen = engine::Object::Make("Screen");  // hidden: nothing on it comes alive
    screen.SetActive(false);
    screen.Add<engine::Rect>().SetSize({1280, 720});
    for (const auto& name : engine::bundles::Names(engine::archive::Kind::Template)) {
        const auto hasKey = [](const auto& text) { return !text->Key().empty(); };
        if (std::ranges::none_of(engine::Template(name).GetAllInChildren<engine::Text>(true), hasKey)) continue;
        auto& panel = engine::Template(name).Copy(&screen);
        for (const char* language : {"en", "de", "fr", "es", "it", "pt", "ru"}) {
            texts::SetLanguage(language);
            engine::ui::Relayout(panel);
            for (const auto& text : panel.GetAllInChildren<engine::Text>(true))
                EXPECT_TRUE(!hasKey(text) || text->Fits())
                    << name << ".xml: " << text->object().Parent()->Name() << "/" << text->object().Name()
                    << " has no room for \"" << text->GetText() << "\"";
        }
        panel.DestroyNow();
    }
    texts::SetLanguage("en");
}

}  // namespace tundrel
