#include <map>
#include <set>

#include "data/products.h"
#include "data/rules/rules.h"
#include "engine/assets/bundles.h"
#include "engine/base/strings.h"
#include "items/item_table.h"

namespace tundrel::rules {

namespace {

/// Types that code or tables call by name, by the list they belong to.
const std::map<std::string, std::vector<std::string>> Named{
    {"animals", {"Alpaca", "Alpaca Child", "Alpaca Baby"}},
    {"humans",
     {"Worker", "Customer", "CustomerPres", "CustomerCons", "CustomerEnt", "Boss1", "Boss2", "Boss3", "Boss4", "Boss5",
      "Boss6", "Boss7", "Boss8", "Boss9", "Boss10"}},
    {"pets", {"Cat", "Dog", "OrangeCat"}},
    {"products", AllProducts()},
    {"material",
     {"Wool", "Yarn", "OddFleece", "CuriousFleece", "NoteworthyFleece", "OutstandingFleece", "UniqueFleece", "OddParts",
      "CuriousParts", "NoteworthyParts", "OutstandingParts", "UniqueParts"}},
    {"resources",
     {"Zadudo Vudar", "Food", "Wood", "Metal", "PremiumCoin", "Auction Tickets", "Quest Scrolls", "Magic Fabric",
      "AlpacaSlotUnlock", "ColorPigment", "FarmersCup", "HappyEmote", "EndlessModeTicket", "TalentModeTicket"}},
    {"premium", {"PowerBonbon", "SkinVoucher", "Premiumphone", "AlpacaRedeemVoucher"}},
    {"useables", {"Megaphone", "SleepingPowder", "Treats", "RainCloud", "Confetti"}},
    {"lootbox",
     {"Mystery Box", "Splendid Box", "VIP Chest", "Effort Box", "Present", "Market Crate", "Supply Crate",
      "LeagueChest"}},
    {"utils", {"Booth", "UseablesLoadout"}},
    {"generics",
     {"GenericBooth", "GenericStage", "GenericAddon", "GenericAddonMini", "GenericAlpacaAccessorie",
      "GenericRandomItem"}},
    {"alpacaaccessory",
     {"BeanieHat", "SunHat",    "CylinderHat",   "CowboyHat",     "KnightHelmet", "WizardHat", "LittleCrownHat",
      "FlowerHat", "RibbonHat", "Laurel",        "YellowGlasses", "HornGlasses",  "Monokel",   "Mustache",
      "FaceMask",  "ScarfNeck", "FlowerPendant", "GoldenPendant", "Bandana",      "Necktie"}}};

void CheckNamed(const DataBook& book, Findings& findings) {
    for (const auto& [category, names] : Named)
        if (TypesOf(book, category) != names) {
            const Place at(findings, "types/kvrinfotype" + category + ".json");
            for (const auto& name : names)
                if (!IsType(book, name, category)) (at / name).Wrong("is missing");
            at.Wrong("must hold these types in this order: ", names.front(), " ... ", names.back());
        }
    std::vector<std::string> loaded{
        "AlpacaTexture",   "AlpacaMat",        "Room1kTex",           "Room1kMat",           "Room2kTex",
        "Room2kMat",       "WorldMap",         "HikeMap01",           "HikeMap02",           "HikeMap03",
        "BusObject",       "IntroSequence",    "CharactersSam",       "CharactersHost",      "CharactersGranny",
        "RobotHeroSFX",    "AngelHeroAbility", "AngelHeroGodray",     "DevilHeroSFX",        "VampireHeroAbility",
        "VampireHeroBats", "Talent_Sound_BG",  "Talent_Show_Applaus", "Talent_Show_PointAdd"};
    for (int area = 1; area <= 10; ++area) {
        loaded.push_back("AreaMap" + std::to_string(area));
        loaded.push_back("Boss" + std::to_string(area) + "Card");
    }
    for (const auto& name : loaded)
        if (!IsType(book, name, "loadableassets"))
            (Place(findings, "types/kvrinfotypeloadableassets.json") / name).Wrong("is missing");

    const Place pieces(findings, "types/kvrinfotypeboothdecoration.json");
    for (const char* name : {"Booth League", "Stage Throne", "Addon LeagueChest", "AddonMini Trophy"})
        for (const char* rank : {" Gold", " Silver", " Bronze", " Iron"})
            if (!IsType(book, std::string(name) + rank, "boothdecoration"))
                (pieces / (std::string(name) + rank)).Wrong("is missing");
    for (const char* booth :
         {"Truck", "Mobile 3", "Lake", "Temple", "Mystical", "FjordHouse", "Fortress", "Japanese1", "FerrisWheel"})
        if (const auto name = "Booth " + std::string(booth) + " Premium"; !IsType(book, name, "boothdecoration"))
            (pieces / name).Wrong("is missing");
    if (!IsType(book, "Addon Table Sale", "boothdecoration")) (pieces / "Addon Table Sale").Wrong("is missing");
}

/// The code looks for these words in names, so no other name may hold them.
void CheckWords(const Place& at, const std::string& category, const std::string& name) {
    if (name.find_first_of("|*#") != name.npos) at.Wrong("|, * and # divide what is saved");
    const std::pair<const char*, std::vector<std::string>> words[] = {
        {"buildings", {"Field", "Stairs", "Entrance", "BoothShowcase"}}, {"lootbox", {"LeagueChest"}}};
    for (const auto& [owner, reserved] : words)
        for (const auto& word : reserved)
            if (category == owner && name != word && name.find(word) != name.npos)
                at.Wrong("would be taken for ", word);
}

void CheckRecords(const DataBook& book, Findings& findings) {
    std::set<int> numbers;
    for (const auto& [name, type] : book.types) {
        const auto category = type.PackageName.substr(std::string_view("kvrinfotype").size());
        const auto at = Place(findings, "types/" + type.PackageName + ".json") / name;
        CheckWords(at, category, name);
        if (type.AssetBundleName != "KVRItem_" + name) (at / "AssetBundleName").Wrong("must be KVRItem_", name);
        if (engine::Lower(type.AssetBundleDataConversion) != type.AssetBundleDataConversion)
            (at / "AssetBundleDataConversion").Wrong("has capital letters");
        const bool isOwned = category != "meshes" && category != "loadableassets" && category != "generics";
        if (isOwned && category != "utils" && !engine::bundles::Exists(type.AssetBundleDataConversion))
            (at / "AssetBundleDataConversion").Wrong("no such bundle is in the package");
        if (!isOwned) continue;
        const int number = ITEMTABLE::Get(name);
        if (number <= 0 || !numbers.insert(number).second)
            (Place(findings, "types/AssetBundleKeys.txt") / name).Wrong("needs a number of its own");
        if (!type.DescriptionKey.empty()) HasText(at / "DescriptionKey", book, type.DescriptionKey);
        HasText(at, book, (category == "buildings" ? "Rooms/RoomKeys/" : "Items/Names/") + name);
    }
}

void CheckRoomTypes(const DataBook& book, Findings& findings) {
    const Place at(findings, "types/kvrinfotypebuildings.json");
    const std::map<std::string, int> widths{{"Entrance", 5}, {"BoothShowcase", 5}, {"Field", 1}, {"Stairs", 1}};
    const std::set<std::string> resources{"Kitchen", "OnlineShop", "LumberMill", "RecyclingYard"},
        support{"Stable", "LivingQuarter", "Stairs"}, hidden{"Office", "Storage", "Entrance", "BoothShowcase", "Field"},
        fieldSide{"Stable",      "ShearingRoom", "LoveShack",     "Barbershop",
                  "FitnessRoom", "Entrance",     "BoothShowcase", "Field"};
    const auto rooms = TypesOf(book, "buildings");
    if (rooms.size() != 22) at.Wrong(rooms.size(), " rooms, not 22");
    for (const auto& room : rooms) {
        const auto& type = book.types[room];
        const auto width = widths.find(room);
        const int cells = width == widths.end() ? 2 : width->second;
        const int side = room == "Stairs" ? 2 : fieldSide.contains(room) ? 0 : 1;
        const int category = hidden.contains(room) ? 3 : support.contains(room) ? 2 : resources.contains(room) ? 1 : 0;
        if (type.MaxStackSize != cells) (at / room / "MaxStackSize").Wrong("is its width, ", cells);
        if (type.State != side) (at / room / "State").Wrong("must be ", side);
        if (type.Category != category) (at / room / "Category").Wrong("must be ", category);
    }
    const auto first = std::ranges::find_if(rooms, [&](auto& room) { return resources.contains(room); });
    if (first == rooms.end() || *first != "Kitchen")
        at.Wrong("the opening looks for the Kitchen in the first place of its page");
}

void CheckStyles(const DataBook& book, Findings& findings) {
    std::set<std::string> skins;
    const auto& prices = book.tables->SkinningInfoDataTable.StyleInfoDataTable;
    const auto table = Table(findings, "SkinningInfoDataTable");
    const std::map<std::string, std::vector<std::string>> needed{
        {"barn", {"BStandardRed", "BBeachSkin"}},
        {"enviroment", {"EStandard", "EBeachSkin", "ECandySkin", "EStonehengeSkin"}},
        {"garden", {"GAStandard", "GAWindmill", "GABeachSkin", "GACandySkin", "GAStonehengeSkin"}},
        {"gate", {"GStandard", "GCandySkin"}},
        {"house", {"HStandard", "HBeachSkin", "HStonehengeSkin"}},
        {"weather", {"WStandard", "WCandySkin", "WStonehengeSkin"}}};
    for (const auto& [category, names] : needed) {
        const Place at(findings, "types/kvrcategorystyle" + category + ".json");
        const auto& styles = book.styles.at(category);
        for (const auto& name : names)
            if (std::ranges::find(styles, name, &StyleTypeInfo::Name) == styles.end()) (at / name).Wrong("is missing");
        for (const auto& style : styles) {
            if (!skins.insert(style.Name).second) (at / style.Name).Wrong("two skins are called so");
            if (engine::Lower(style.AssetBundleName) != engine::Lower("KVRStyle_" + category + style.Name))
                (at / style.Name / "AssetBundleName").Wrong("must be KVRStyle_", category, style.Name);
        }
        const auto* rows = prices.Find(category);
        if (!rows) {
            (table / category).Wrong("is missing");
            continue;
        }
        for (const auto& [name, row] : rows->StyleInfoData) {
            if (std::ranges::find(styles, name, &StyleTypeInfo::Name) == styles.end())
                (table / category / name).Wrong("there is no such skin");
            if (row.DiamondCost > 0 && row.VoucherCost < 1)
                (table / category / name / "VoucherCost").Wrong("makes it free");
            if ((row.DiamondCost == -1) != (name == names.front()))
                (table / category / name / "DiamondCost").Wrong("-1 is for the skin that a farm begins with");
        }
        const auto& list = rows->StyleInfoData.list;
        if (category == "garden" && (list.size() < 4 || list[3].Key != "GAWindmill" || list[3].Value.DiamondCost != 0))
            (table / category).Wrong("the tutorial takes the fourth skin: GAWindmill, for nothing");
    }
}

void CheckLooks(const DataBook& book, Findings& findings) {
    const Place at(findings, "types/factory.json");
    const auto& looks = book.looks;
    const auto holds = [&](const char* name, const auto& list, std::size_t least) {
        if (list.size() < least) (at / name).Wrong("has ", list.size(), ", needs ", least);
    };
    holds("possibleSimpleColor", looks.possibleSimpleColor, 8);  // coats of a new farm: 0, 1 and 7
    holds("possibleComplexColors", looks.possibleComplexColors, 2);
    holds("possibleAdvancedColors", looks.possibleAdvancedColors, 2);
    holds("possibleSpecialColors", looks.possibleSpecialColors, 2);
    holds("possibleCoatHairColors", looks.possibleCoatHairColors, looks.possibleSimpleColor.size());
    holds("possibleSkinableColors", looks.possibleSkinableColors, 2);
    holds("possibleRarityColors", looks.possibleRarityColors, 6);
    holds("possibleHairColors", looks.possibleHairColors, 1);
    holds("possibleHumanSkinColors", looks.possibleHumanSkinColors, 1);
    holds("TwoColorGradientTexturesIndicies", looks.TwoColorGradientTexturesIndicies, 1);
    holds("ThreeColorGradientTexturesIndicies", looks.ThreeColorGradientTexturesIndicies, 1);
    holds("SimplePatternTexturesIndicies", looks.SimplePatternTexturesIndicies, 1);
    holds("ComplexPatternTexturesIndicies", looks.ComplexPatternTexturesIndicies, 1);
    holds("ParentBodyLabel", looks.ParentBodyLabel, 2);  // the last one is never drawn
    holds("ParentHeadLabel", looks.ParentHeadLabel, 2);
    holds("MaleSkins", looks.MaleSkins, 8);
    holds("WomanSkins", looks.WomanSkins, 8);
    holds("HeroAlpacaSets", looks.HeroAlpacaSets, 9);
    for (std::size_t i = 0; i < looks.HeroAlpacaSets.size(); ++i)
        if (looks.HeroAlpacaSets[i].LibaryIndex != int(i))
            (at / looks.HeroAlpacaSets[i].HeroName).Wrong("is hero ", i + 1);
}

}  // namespace

void CheckTypes(const DataBook& book, Findings& findings) {
    CheckNamed(book, findings);
    CheckRecords(book, findings);
    CheckRoomTypes(book, findings);
    CheckStyles(book, findings);
    CheckLooks(book, findings);
}

void CheckNewFarm(const DataBook& book, Findings& findings) {
    const Place at(findings, "newgame/InitBaseSpawn.json");
    std::map<std::pair<int, int>, std::set<int>> built;  // columns by grid and floor
    std::map<std::string, int> count;
    for (std::size_t i = 0; i < book.start.BasicSpawn.size(); ++i) {
        const auto& room = book.start.BasicSpawn[i];
        const auto place = at / "BasicSpawn" / (i + 1);
        TypeExists(place / "BuildingType", book, room.BuildingType, "buildings");
        const auto* type = book.types.Find(room.BuildingType);
        const auto grid = std::ranges::find(book.grids.Grids, room.GridID, &GridShape::GridID);
        if (!type) continue;
        ++count[room.BuildingType];
        if (room.BuildingLevel != 1) (place / "BuildingLevel").Wrong("a new farm is built at level 1");
        const bool isLocked = room.BuildingType == "Entrance" || room.BuildingType == "BoothShowcase";
        if ((room.cellState == CellState::Locked) != isLocked || room.FullColumState != isLocked)
            (place / "cellState").Wrong("only the entrance and the showcase are locked, with their columns");
        if (grid == book.grids.Grids.end()) {
            (place / "GridID").Wrong("there is no grid ", room.GridID);
            continue;
        }
        if (type->State != int(BuildingType::Both) && type->State != int(grid->buildingType))
            (place / "GridID").Wrong("a ", room.BuildingType, " belongs to the other side");
        for (int x = room.GridPos.x; x < room.GridPos.x + type->MaxStackSize; ++x) {
            if (x < 0 || x >= grid->gridDimension.x || room.GridPos.y < 0 || room.GridPos.y >= grid->gridDimension.y)
                (place / "GridPos").Wrong("lies outside of the grid");
            if (!built[{room.GridID, room.GridPos.y}].insert(x).second)
                (place / "GridPos").Wrong("another room stands there");
            if (room.GridPos.y > 0 && !built[{room.GridID, room.GridPos.y - 1}].contains(x))
                (place / "GridPos").Wrong("hangs in the air");
        }
    }
    for (const char* room : {"Entrance", "BoothShowcase", "Office", "Storage"})
        if (count[room] != 1) (at / "BasicSpawn").Wrong(count[room], " rooms of type ", room, ", not one");

    if (built[{2, 1}].contains(3) || built[{2, 1}].contains(4))
        (at / "BasicSpawn").Wrong("the opening builds the Kitchen on the storage, in cells 3 and 4");

    int alpacas = 0, workers = 0;
    for (const auto& item : book.start.StartItems) {
        alpacas += item.TypeName == "Alpaca" && item.itemType == int(ItemType::Alpaca);
        workers += item.TypeName == "Worker" && item.itemType == int(ItemType::Worker);
        if (item.inventoryOwner != int(InventoryOwner::Init))
            (at / "StartItems" / item.TypeName).Wrong("belongs to Init at first");
    }
    if (alpacas != 3 || workers != 1 || book.start.StartItems.size() != 4)
        (at / "StartItems").Wrong("a new farm has three alpacas and one worker");
    for (const auto& grid : book.grids.Grids)
        if (grid.GridEntryPoints.size() != 1)
            (Place(findings, "newgame/Grids.json") / grid.GridID).Wrong("needs one way to the other grid");
}

}  // namespace tundrel::rules
