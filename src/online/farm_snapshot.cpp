#include "online/farm_snapshot.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/file_based_prefs.h"
#include "core/kvr_utils.h"
#include "economy/gamedata_handler.h"
#include "engine/base/strings.h"
#include "engine/data/encoding.h"
#include "items/inventory.h"
#include "items/item_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "online/farm_name.h"
#include "online/rules.h"

namespace tundrel {

namespace {

constexpr std::size_t LongestText = 1 << 20, LongestUnpacked = 8 << 20;
constexpr std::size_t MostItems = 4000, MostValues = 256, LongestValue = 4096;
constexpr int HighestLevel = 1000;
constexpr int FieldGrid = 1, HouseGrid = 2;

struct StyleSaveShort {
    std::string C, T;  // category and skin
};
BOOST_DESCRIBE_STRUCT(StyleSaveShort, (), (C, T))

struct StyleTableSaveShort {
    std::vector<StyleSaveShort> S;
};
BOOST_DESCRIBE_STRUCT(StyleTableSaveShort, (), (S))

[[noreturn]] void Refuse(const std::string& why) { throw std::runtime_error("this is no farm: " + why); }

/// As the save has it: the player may be away, and then the grids in the scene are not his.
GridSetup OwnLand() {
    const auto saved = FileBasedPrefs::LoadOrNew<GridSetup>(GridSetup::Key).gridSizeInfos;
    GridSetup land;
    for (const auto& grid : LoadGrids()) {
        const auto grown = std::ranges::find(saved, grid.GridID, &GridSizeInfo::GridID);
        land.gridSizeInfos.push_back(
            {grid.GridID, grown == saved.end() ? grid.gridDimension.x : grown->SizeX, grid.gridDimension.y});
    }
    return land;
}

GridSizeInfo GridOf(const GridSetup& land, int id) {
    const auto grid = std::ranges::find(land.gridSizeInfos, id, &GridSizeInfo::GridID);
    return grid == land.gridSizeInfos.end() ? GridSizeInfo{.GridID = id} : *grid;
}

// --- The own farm

template <class Wearer>
void AddWithGear(std::vector<IBM>& records, const Wearer& wearer) {
    records.push_back(wearer.GetIBM());
    for (const auto& item : wearer.GetEquippedItem())
        if (item) records.push_back(item->GetIBM());
}

std::string ChosenSkins() {
    StyleTableSaveShort skins;
    for (const auto& [category, type] : FileBasedPrefs::LoadOrNew<StyleTableSave>(StyleTableSave::Key).intiStyles)
        skins.S.push_back({category, type});
    return engine::json::Write(skins);
}

std::string FarmLine() {
    const auto land = OwnLand();
    return std::to_string(GamedataHandler::GetPlayerLevel().Level) + Item::sep +
           std::string(engine::CutBytes(GetFarmName(), FarSide::LongestName)) + Item::sep +
           std::to_string(GridOf(land, FieldGrid).SizeX) + Item::sep + std::to_string(GridOf(land, HouseGrid).SizeX);
}

// --- Those of others

/// Which types a record of each kind may have.
bool IsKnown(const IBM& record) {
    constexpr std::array Alpacas{Alpaca::BABY_KEY, Alpaca::CHILD_KEY, Alpaca::ADAULT_KEY};
    const std::string& type = ITEMTABLE::Get(record.TI);
    const auto& own = Inventory::GetInstance(0);
    if (type.empty() || !own.IsAllowed(type)) return false;
    switch (record.IT) {
        case Item::BUILDINGTYPE:
            return own.GetPackageCategorieByItem(type) == "BUILDINGS";
        case Item::ALPACATYPE:
            return std::ranges::find(Alpacas, type) != Alpacas.end();
        case Item::WORKERTYPE:
            return type == Worker::WORKER;
        case Item::BOOTHTYPE:
            return type == Booth::BOOTH_KEY;
        case Item::PETSTYPE:
            return own.GetPackageCategorieByItem(type) == "PETS";
        case Item::DECORATIONGTYPE:
        case Item::FARMPRODUCTTYPE:
        case Item::ALPACAACCESSFARMPRODUCTTYPE:
            return true;
        default:
            return false;
    }
}

bool IsTooLarge(const IBM& record) {
    return record.iD.size() > MostValues || record.sD.size() > MostValues ||
           std::ranges::any_of(record.sD, [](auto& text) { return text.size() > LongestValue; });
}

/// "12|Sunny | Side|23|11": the name may hold what divides the others.
void ReadFarmLine(const std::string& line, OnlinePlayerSave& farm) {
    const auto first = line.find(Item::sep), last = line.rfind(Item::sep);
    const auto middle = last == line.npos || last == 0 ? line.npos : line.rfind(Item::sep, last - 1);
    if (middle == line.npos || middle <= first) Refuse("its level, name and widths are missing");
    const auto number = [](std::string_view text, int most) {
        const auto read = engine::ToNumber<std::int64_t>(text);
        if (!read) Refuse("\"" + std::string(text.substr(0, 20)) + "\" is no number");
        return int(std::clamp<std::int64_t>(*read, 0, most));
    };
    const std::string_view text = line;
    farm.PlayerLevel = number(text.substr(0, first), HighestLevel);
    farm.FarmName = text.substr(first + 1, middle - first - 1);
    if (farm.FarmName.size() > FarSide::LongestName) Refuse("its name has no end");
    farm.FieldSize = number(text.substr(middle + 1, last - middle - 1), GridSetup::MostColumns);
    farm.HouseSize = number(text.substr(last + 1), GridSetup::MostColumns);
}

StyleTableSave ReadSkins(const std::string& text) {
    StyleTableSave skins;
    for (const auto& [category, type] : engine::json::Read<StyleTableSaveShort>(text).value_or(StyleTableSaveShort()).S)
        if (!Inventory::GetInstance(0).GetStyleAssetBundle(type, category).empty())
            skins.intiStyles.push_back({category, type});
    return skins;
}

}  // namespace

ShortData ShortDataList::GetItemByType(std::string_view typeKey) const {
    const auto entry = std::ranges::find(l, typeKey, &ShortData::T);
    return entry == l.end() ? ShortData() : *entry;
}

std::optional<std::vector<LookStats>> ShortDataList::Looks() const {
    const auto entry = GetItemByType("LS");
    if (entry.d.empty()) return std::nullopt;
    std::vector<LookStats> looks;
    for (const auto& text : JsonHelper::FromJson<std::string>(entry.d.front())) looks.emplace_back().SetData(text);
    return looks;
}

std::optional<LookStats> OnlinePlayerSave::Host() const {
    const auto looks = FarmData.Looks();
    std::size_t number = 0;
    for (const IBM& record : FarmData.d) {
        if (!looks || number >= looks->size()) break;
        if (record.IT != Item::ALPACATYPE) continue;
        if (ITEMTABLE::Get(record.TI) == Alpaca::ADAULT_KEY) return (*looks)[number];
        ++number;
    }
    return std::nullopt;
}

void ShortDataList::DropUnknown() {
    std::erase_if(d, [](const IBM& record) { return !IsKnown(record) || IsTooLarge(record); });
}

std::string FarmSnapshot::OfOwnFarm() {
    const auto& inventory = Inventory::Instance();
    const auto booth = inventory.OwnBooth();
    if (!booth) throw std::runtime_error("there is no farm yet that others could see");

    ShortDataList farm;
    std::vector<std::string> looks;
    for (const auto& alpaca : inventory.GetAlpacas(false, InventoryOwner::Me)) {
        const auto look = alpaca->GetCustomView();
        looks.push_back(inventory.GetLookStat(look ? look->LookStatsID : 0).ToString());
        AddWithGear(farm.d, *alpaca);
    }
    const auto team = Booth::GetBoothWorker();
    for (const auto& worker : inventory.GetWorker(InventoryOwner::Me))
        if (std::ranges::count(team, worker))
            AddWithGear(farm.d, *worker);
        else
            farm.d.push_back(worker->GetIBM());
    for (const auto& room : inventory.GetItemByIPlaceable(InventoryOwner::All)) {
        farm.d.push_back(room->GetIBM());
        farm.d.back().sD.at(0).clear();  // what is done in it is nobody's business
    }
    AddWithGear(farm.d, *booth);
    for (const auto& pet : inventory.GetPets(InventoryOwner::Me)) farm.d.push_back(pet->GetIBM());

    farm.l = {{"LS", {JsonHelper::ToJson(looks)}}, {"ST", {ChosenSkins()}}, {"FS", {FarmLine()}}};
    return engine::ToBase64(engine::Gzip(engine::json::Write(farm)));
}

OnlinePlayerSave FarmSnapshot::Read(std::string_view text) {
    if (text.size() > LongestText) Refuse("it is too large");
    std::string problem;
    auto data = engine::json::Read<ShortDataList>(engine::Gunzip(engine::FromBase64(text), LongestUnpacked), &problem);
    if (!data) Refuse(problem);
    if (data->d.size() > MostItems) Refuse("it has too many things");

    OnlinePlayerSave farm;
    ReadFarmLine(data->GetItemByType("FS").GetValue(0), farm);
    const auto looks = data->Looks();
    if (!looks || looks->size() > MostItems) Refuse("nobody knows what its alpacas look like");
    farm.styleTableSave = ReadSkins(data->GetItemByType("ST").GetValue(0));
    const auto land = OwnLand();
    farm.gridSizeInfos.gridSizeInfos = {{FieldGrid, farm.FieldSize, GridOf(land, FieldGrid).SizeY},
                                        {HouseGrid, farm.HouseSize, GridOf(land, HouseGrid).SizeY}};
    data->DropUnknown();
    farm.FarmData = std::move(*data);
    return farm;
}

}  // namespace tundrel
