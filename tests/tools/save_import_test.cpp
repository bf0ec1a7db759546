#include <gmock/gmock.h>

#include "core/file_based_prefs.h"
#include "economy/base_ressources_manager.h"
#include "engine/data/files.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "support/new_farm.h"
#include "tools/tools.h"

namespace tundrel {

using engine::ReadFile, engine::ReplaceFile;
using testing::HasSubstr;

struct SaveImport : Tools {
    const std::filesystem::path home = engine::app::HomeFolder();

    SaveImport() {
        OpenFarm(game);
        FileBasedPrefs::ManualySave();
        FileBasedPrefs::WaitForWriter();
    }
    std::string Save() const { return ReadFile(home / FileBasedPrefs::SaveFileName); }
    void Import(const std::string& file) {
        game.Press("SaveTab");
        Write("ConvertingSaveFile", file);
        game.Press("Import");
    }
};

TEST_F(SaveImport, OwnFarmStaysCleanWhileTheEditorIsOpen) {
    const auto items = Inventory::Instance().GetInventorySaveGame().itemsS.size();
    Open();
    const std::string save = Save();
    game.Press("Row2");
    game.Press("LookDice");
    game.Press("Row1");
    game.Press("Piece0/LookDice");
    game.Run(15);
    FileBasedPrefs::ManualySave();
    FileBasedPrefs::WaitForWriter();
    EXPECT_EQ(Save(), save);

    game.Press("ToFarm");
    game.Press("ToFarm");  // nothing is to be kept
    WaitForFarm(game);
    EXPECT_TRUE(Inventory::Instance().GetItemsByOwner(InventoryOwner::TradingObjects).empty());
    EXPECT_EQ(Inventory::Instance().GetInventorySaveGame().itemsS.size(), items);
    EXPECT_TRUE(FileBasedPrefs::MaySave());
}

TEST_F(SaveImport, WhatIsNoWholeSaveIsRefused) {
    const std::string own = FileBasedPrefs::GetFileToString();
    ReplaceFile(home / "half.txt", own.substr(0, own.size() / 2));
    ReplaceFile(home / "foreign.txt", R"({"StringData": [{"Key": "Score", "Value": "7"}]})");
    ReplaceFile(home.parent_path() / "outside.txt", own);
    Open();
    const std::string save = Save();
    for (const auto& [file, why] :
         std::vector<std::pair<const char*, const char*>>{{"half.txt", "not a whole save"},
                                                          {"foreign.txt", "not a whole save"},
                                                          {"missing.txt", "missing.txt"},
                                                          {"../outside.txt", "without a folder"}}) {
        Import(file);
        EXPECT_THAT(game.TextOf("News"), HasSubstr(why));
        EXPECT_THAT(game.TextOf("News"), HasSubstr("Your farm stays as it is"));
        EXPECT_EQ(Save(), save) << file;
    }
    EXPECT_FALSE(std::filesystem::exists(home / "saveData.before-import-1.txt"));
    std::filesystem::remove(home.parent_path() / "outside.txt");
}

TEST_F(SaveImport, AnotherFarmTakesThePlaceAndTheOldOneIsKept) {
    const auto coins = [] { return BaseRessourcesManager::Instance->PlayerPurse().AlpacaCoins; };
    const auto spend = [] {
        BaseRessourcesManager::Instance->RemoveResource(ResourceItem(100, "Zadudo Vudar", InventoryOwner::Me));
    };
    const int before = coins();
    ReplaceFile(home / "saveData.txt", FileBasedPrefs::GetFileToString());
    spend();
    Open();
    Import("saveData.txt");
    EXPECT_THAT(game.TextOf("News"), HasSubstr("is yours now"));
    EXPECT_EQ(coins(), before);
    Import("saveData.before-import-1.txt");
    EXPECT_EQ(coins(), before - 100);
    game.Press("ToFarm");
    WaitForFarm(game);
    EXPECT_EQ(coins(), before - 100);
}

}  // namespace tundrel
