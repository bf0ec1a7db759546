#include "ui/rooms/room_values.h"

#include <algorithm>

#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "data/products.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "farm/rooms/types/training_room.h"
#include "items/kinds/building.h"

namespace tundrel {

namespace {

using Data = GamedataHandler;
using Values = std::vector<RoomValue>;

/// A room, and the levels that count for it.
struct Levels {
    const Building& room;
    std::string type = room.ItemTypeName();
    uint now = room.Level(), most = Data::MaxBuildingLevel(type), next = std::min(now + 1, std::max(now, most));
    int rooms = std::max(1, int(room.combinedRooms->size()));

    /// Of one room on a level; all rooms of the group together have as much more.
    template <class OfLevel>
    RoomValue OfGroup(const char* icon, const std::string& title, OfLevel value) const {
        return {icon, title, float(rooms * value(now)), float(rooms * value(next)), float(rooms * value(most))};
    }
    /// Skills and levels of things end at 100.
    template <class OfLevel>
    RoomValue Skill(const std::string& icon, const std::string& title, OfLevel value) const {
        return {icon, title, float(value(now)), float(value(next)), 100};
    }
};

std::string Word(const char* key) { return LocaHelper::GetSingleWord(key); }

Values Products(const Levels& of) {
    return {of.Skill("item-" + ProductsOf(of.type).front(), Word("MaxProductLevel"),
                     [&](uint level) { return Data::GetProductLevelCap(int(level), of.type); })};
}

Values Decorations(const Levels& of) {
    return {of.Skill("item-GenericBooth", Word("MaxProductLevel"), &Data::GetDecoMaxLevel)};
}

Values Alpacas(const Levels& of) {
    return {of.OfGroup("item-Alpaca", Word("MaxAlpacaCapacity"), &Data::GetStableSize)};
}

Values Helpers(const Levels& of) {
    return {of.OfGroup("item-Worker", Word("MaxEmployeeCapacity"), &Data::GetLivingSize)};
}

Values Babies(const Levels& of) {
    return {of.Skill("item-Alpaca-Baby", Word("PotentialBabyAlpacaSkillLevel"), &Data::GetMaxBreedingLevelByRoomLevel)};
}

Values Training(const Levels& of) {
    const bool isTrade = of.type == "Barbershop";
    return {
        of.Skill(isTrade ? "icon-horn" : "item-Wool",
                 LocaHelper::GetPhrase(isTrade ? "TrainAlpacaTradeShowSkillUpTo" : "TrainAlpacaProductionSkillUpTo"),
                 [&](uint level) { return TrainingRoom::TrainedLevelCap(of.room, level); })};
}

Values Wool(const Levels& of) {
    const auto capacity = [&](uint level) {
        return float(Data::GetShearingContainerCapacity(of.room, level - of.now));
    };
    return {{"item-Wool", LocaHelper::GetPhrase("CurrentlyXAlpacaCanbeShearedatATime", 1), capacity(of.now),
             capacity(of.next), capacity(std::max(of.now, of.most))}};
}

Values Yarn(const Levels& of) {
    constexpr float Most = 10;
    const auto yarn = [&](uint level) { return float(Data::GetSpindleInfoData(of.room, level - of.now).ProducedYarn); };
    return {{"item-Yarn", Word("ProductionVolume"), yarn(of.now), yarn(of.next), Most}};
}

Values Generated(const Levels& of) {
    constexpr int HalfMinutesPerHour = 120;
    const auto& made = *std::ranges::find(Resources, of.type, &Resource::room);
    return {of.OfGroup(made.icon, Word("RoomCapacity"),
                       [&](uint level) { return Data::GetResourceData(of.type, level).*made.capacity; }),
            of.OfGroup(made.icon, Word("ProductionPerHour"), [&](uint level) {
                return HalfMinutesPerHour * Data::GetResourceData(of.type, level).BaseProductionPerHalfMin;
            })};
}

Values Stored(const Levels& of) {
    Values values;
    for (const auto& resource : Resources) {
        const auto capacity = [&](uint level) {
            return float(Data::GetResourceData(of.type, level).*resource.capacity);
        };
        if (capacity(of.now) != 0 || capacity(of.next) != 0)
            values.push_back({resource.icon, LocaHelper::GetItemName(resource.item), capacity(of.now),
                              capacity(of.next), capacity(of.most)});
    }
    return values;
}

/// How many kinds of them it invents, and how many go along to the market.
Values Tricks(const Levels& of) {
    const auto kinds = [](uint level) {
        const auto& row = Data::GetUseableRoomInfo(level);
        return row.MegaphoneState + row.SleepState + row.TreatsState + row.RainState + row.ConfettiState;
    };
    const auto pockets = [](uint level) { return Data::GetUseableRoomInfo(level).SlotSize; };
    const auto value = [&](const char* icon, const std::string& title, auto ofLevel) {
        return RoomValue{icon, title, float(ofLevel(of.now)), float(ofLevel(of.next)), float(ofLevel(of.most))};
    };
    return {value("item-Megaphone", LocaHelper::GetSlotCategoryName("Useables"), kinds),
            value("item-UseablesLoadout", LocaHelper::GetItemName("UseablesLoadout"), pockets)};
}

struct Kind {
    const char* type;
    Values (*values)(const Levels& of);
};
constexpr Kind kinds[] = {{"Knittery", &Products},    {"Tailor", &Products},
                          {"Stitchery", &Products},   {"DecorationWorkshop", &Decorations},
                          {"Stable", &Alpacas},       {"LivingQuarter", &Helpers},
                          {"LoveShack", &Babies},     {"FitnessRoom", &Training},
                          {"Barbershop", &Training},  {"ShearingRoom", &Wool},
                          {"Spindle", &Yarn},         {"Research", &Tricks},
                          {"OnlineShop", &Generated}, {"Kitchen", &Generated},
                          {"LumberMill", &Generated}, {"RecyclingYard", &Generated},
                          {"Storage", &Stored}};

}  // namespace

std::string WriteValue(float value, float addedTo) {
    constexpr float Whole = 100, TooLong = 100'000;
    return value >= Whole && std::max(value, addedTo) < TooLong ? BaseRessourcesManager::RessourceFormating(int(value))
                                                                : KVRUtils::ConvertNumberToShortFormat(value);
}

Values ValuesOf(const Building& room) {
    const auto kind = std::ranges::find(kinds, room.ItemTypeName(), &Kind::type);
    return kind == std::end(kinds) ? Values() : kind->values(Levels{room});
}

}  // namespace tundrel
