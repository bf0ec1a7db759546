#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <regex>
#include <string>

#include "core/file_based_prefs.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "items/item.h"
#include "support/new_farm.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/outcome/mission_reward.h"

/// Somebody plays on the tablet, which has the newer game, and then on the phone: what the phone doesn't know must
/// neither lock his farm nor be lost.
namespace tundrel {

using engine::Headless;
using Model = FileBasedPrefsSaveFileModel;

namespace {

/// The record of that key, or a new one.
std::string& In(Model& save, const std::string& key) {
    for (auto& item : save.StringData)
        if (item.Key == key) return item.Value;
    return save.StringData.emplace_back(key, "").Value;
}

struct Case {
    const char* name;
    const char* key;
    std::function<void(std::string& record)> change;
    const char* stays;  // in the record, after another evening
};

const Case cases[] = {
    {"a prize", "TSOC", [](auto& record) { record = R"({"rewards":[31,27,-1]})"; }, R"({"rewards":[31,-1]})"},
    {"a land before the first one", "PSK", [](auto& record) { record = R"({"CompletedLevel":{"Biom":-7,"Level":2}})"; },
     R"("CompletedLevel":{"Biom":-7,"Level":2})"},
    {"a land behind the last one", "PSK", [](auto& record) { record = R"({"CompletedLevel":{"Biom":70,"Level":2}})"; },
     R"("CompletedLevel":{"Biom":70,"Level":2})"},
    {"what counts a chapter's tasks", "QPSK",
     [](auto& record) { record = R"({"HQTier":2,"QUID":[2,7],"QUV":[5,9],"TutorialSaveState":2})"; }, R"("QUID":[2,7)"},
    {"which lessons there are", "TUTS",
     [](auto& record) { record = R"({"completedTutorials":[0,1,2,3,4,5,99],"TutorialSaveState":3})"; },
     R"("completedTutorials":[0,1,2,3,4,5,99],"TutorialSaveState":3)"},
    {"how rare an alpaca is", "inventorySave",
     [](auto& record) {
         const std::regex rarity(R"re(("IT":4,[^\[]*"iD":\[\d+,\d+,\d+,)\d+)re");
         record = std::regex_replace(record, rarity,
                                     "$01"
                                     "77",
                                     std::regex_constants::format_first_only);
     },
     ",77,"},
};

}  // namespace

TEST(SaveOfANewerVersion, OpensAndLosesNothing) {
    const auto home = std::filesystem::temp_directory_path() / "newer";
    const auto file = home / FileBasedPrefs::SaveFileName;
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
    }
    const Model before = *engine::nrbf::Read<Model>(engine::ReadFile(file));
    for (const auto& [name, key, change, stays] : cases) {
        SCOPED_TRACE(name);
        Model save = before;
        change(In(save, key));
        engine::ReplaceFile(file, engine::nrbf::Write(save));
        {
            Headless game({1280, 720}, home);
            OpenFarm(game);
            game.Run(2);
            FileBasedPrefs::ManualySave();
        }
        Model after = *engine::nrbf::Read<Model>(engine::ReadFile(file));
        EXPECT_NE(In(after, key).find(stays), std::string::npos) << In(after, key);
    }
    std::filesystem::remove_all(home);
}

/// The bill of a market shows the piece that was once promised there.
TEST(SaveOfANewerVersion, PromisesAPieceThatThisOneKnows) {
    Headless game;
    OpenFarm(game);
    const auto market = TradingLoadingManager::Mission(0, 0);
    const std::string newer = R"({"market":")" + market->NameKey + R"(","type":")" + market->fixedLootboxReward +
                              R"(","level":3,"rarity":9,"stats":[]})";
    FileBasedPrefs::SetString("MPPS", R"({"pieces":[)" + newer + "]}", false);
    const auto piece = MissionReward::Promised(*market).at(0).Item;
    EXPECT_EQ(MissionReward::Promised(*market).at(0).Item->Level(), piece->Level());
    EXPECT_NE(FileBasedPrefs::GetString("MPPS")->find(newer), std::string::npos);
}

}  // namespace tundrel
