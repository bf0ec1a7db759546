#include <gmock/gmock.h>

#include <cctype>
#include <filesystem>
#include <random>
#include <string>

#include "core/file_based_prefs.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/pet.h"
#include "support/new_farm.h"

/// A number of a save may come from a newer game, from an older one with a mistake, or from a curious player. None may
/// lock the farm, whatever is counted or looked up with it.
namespace tundrel {

using engine::Headless;
using Model = FileBasedPrefsSaveFileModel;

namespace {

/// What a new farm doesn't have yet.
const Model::StringItem laterRecords[] = {
    {"TSOC", R"({"rewards":[3,7]})"},
    {"EMSK", R"({"HighestWave":5,"weeklyclaimedRewards":[1,2],"weeklyWaveCount":4,"WeeklyEndingTime":0})"},
    {"ACS", R"({"InitTimeTick":638501716000000000,"HDC":50,"HD":[{"I":1,"C":1}]})"},
    {"CPK", R"({"craftingDatas":{"list":[{"Key":1005,"Value":[{"UniqueRoomID":1005,"craftLinks":[{"ItemID":0,)"
            R"("Amount":3}],"ItemToCraft":"Socks","CraftedAmount":1,"AVGLevel":3,"resultRarity":1}]}]}})"},
    {"EXHSK", R"({"hikeSaveElements":[{"HID":1,"HET":638501650000000000,"HST":638501610000000000,"AID":1023,"cR":1,)"
              R"("CLS":1,"CRR":[0,1],"CRRR":[0,1],"CRP":[0.3,0.6]}]})"},
    {"PMSK", R"({"running":"","food":3,"tickets":2,"passes":1,"givenBack":""})"},
    {"GBRS", R"({"offer":3,"level":3,"stats":[{"Key":1,"Value":10}]})"},
    {"PSK", R"({"CompletedLevel":{"Biom":2,"Level":3},"LastTriedLevel":{"Biom":2,"Level":4}})"},
    {"GSK", R"({"gridSizeInfos":[{"GridID":1,"SizeX":29,"SizeY":8},{"GridID":2,"SizeX":12,"SizeY":8}]})"},
};

void GiveOneOfEachKind() {
    const auto me = InventoryOwner::Me;
    AlpacaAccessoirieItem::Create(0, 3, "SunHat", true, me);
    DecorationItem::Create(0, 3, "Booth Truck", true, me);
    FarmProduct::Create(0, 3, "Socks", true, {}, me);
    LootboxItem::Create(0, 1, "Mystery Box", true, me, 2);
    Pet::Create(0, 1, "Cat", true, me);
    PremiumItem::Create(0, 1, "PowerBonbon", 5, true, me);
    RawMaterial::GiveToPlayer("Wool", 40, {});
    UseableItem::Create(0, 1, "Megaphone", true, me);
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::All))
        alpaca->ChangeOwner(me, true);
}

/// One of so many numbers becomes another one. What is part of a word or a fraction stays.
std::string WithOddNumbers(const std::string& record, std::mt19937& luck, unsigned oneOf) {
    const std::string values[] = {"-1", "-1000000", "0", "7", "31", "99", "1000", "1000000", "7777777"};
    constexpr auto Digits = "0123456789";
    std::string odd;
    std::size_t end = 0;
    for (std::size_t begin; (begin = record.find_first_of(Digits, end)) != record.npos;) {
        odd += record.substr(end, begin - end);
        end = std::min(record.find_first_not_of(Digits, begin), record.size());
        const char before = begin == 0 ? ' ' : record[begin - 1];
        const bool isWhole = !std::isalnum(before) && before != '.' && before != '_';
        const auto& value = values[luck() % std::size(values)];
        const bool changes = isWhole && luck() % oneOf == 0 && !(before == '-' && value[0] == '-');
        odd += changes ? value : record.substr(begin, end - begin);
    }
    return odd + record.substr(end);
}

bool HasPlace(const Alpaca& alpaca) {
    const auto& grids = *BaseGridSystem::Instance;
    if (alpaca.GridCellIndex == -1) return grids.GetGridSystem(alpaca.GridID) != nullptr;
    return grids.getRoom(RoomId(alpaca.GridCellIndex), GridId(alpaca.GridID)) != nullptr;
}

}  // namespace

TEST(OddNumbers, LockNoFarm) {
    const auto home = std::filesystem::temp_directory_path() / "odd";
    const auto file = home / FileBasedPrefs::SaveFileName;
    {
        Headless game({1280, 720}, home);
        OpenFarm(game);
        LearnEverything();
        GiveOneOfEachKind();
        FileBasedPrefs::ManualySave();
    }
    Model save = *engine::nrbf::Read<Model>(engine::ReadFile(file));
    for (const auto& record : laterRecords) {
        std::erase_if(save.StringData, [&](auto& known) { return known.Key == record.Key; });
        save.StringData.push_back(record);
    }
    for (const unsigned seed : {7, 21, 25, 45, 48, 88}) {  // those that have found something
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::mt19937 luck(seed);
        const unsigned oneOf = 3 + seed % 20;
        Model changed = save;
        for (auto& record : changed.StringData) record.Value = WithOddNumbers(record.Value, luck, oneOf);
        engine::ReplaceFile(file, engine::nrbf::Write(changed));
        const engine::log::Capture log;
        Headless game({1280, 720}, home);
        OpenFarm(game);
        game.Run(1);
        FileBasedPrefs::ManualySave();
        for (const auto& line : log.lines()) EXPECT_NE(line.level, engine::log::Level::Error) << line.text;
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me))
            EXPECT_TRUE(HasPlace(*alpaca)) << alpaca->Name << " stands nowhere";
    }
    std::filesystem::remove_all(home);
}

}  // namespace tundrel
