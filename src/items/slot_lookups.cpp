/*
 * Works out what a room's slots are worth, how far they can be improved and what that costs. The
 * Kinds table ties a room type to its number of slots and to the place where a step keeps them.
 * The building holds one step number for each slot; RoomSlots pairs these with the step tables,
 * and the Get...ValueInfo methods add or reorder the results into plain structs. Building a
 * RoomSlots can rewrite the building's step numbers and save the inventory, so even these reading
 * calls take a Building they may change.
 */
#include "items/slot_lookups.h"

#include <stdexcept>

#include "data/game_data.h"
#include "engine/base/strings.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

namespace {

using Slots = std::vector<SubUpgradeModul>;

// The member is a template argument, so each instance is an ordinary function whose address fits
// the plain pointer in SlotKind.
template <auto Member>
const Slots& SlotsOf(const SubUpgradeInfoData& step) {
    return (step.*Member).InfoData;
}

using Step = SubUpgradeInfoData;
// The count must not exceed the number of slots a step holds for the type, since slots are read
// with at(), which throws past the end.
constexpr SlotKind Kinds[] = {
    {"Storage", 8, SlotsOf<&Step::StorageData>},
    {"Knittery", 7, SlotsOf<&Step::KnitteryData>},
    {"Stitchery", 7, SlotsOf<&Step::SticheryData>},
    {"Tailor", 7, SlotsOf<&Step::TailorData>},
    {"OnlineShop", 4, SlotsOf<&Step::OnlineshopData>},
    {"Kitchen", 4, SlotsOf<&Step::KitchenData>},
    {"LumberMill", 4, SlotsOf<&Step::LumbermillData>},
    {"RecyclingYard", 4, SlotsOf<&Step::MetalroomData>},
    {"Stable", 3, SlotsOf<&Step::StableData>},
    {"LivingQuarter", 3, SlotsOf<&Step::LivingData>},
    {"ShearingRoom", 3, SlotsOf<&Step::ShearingData>},
    {"Barbershop", 3, SlotsOf<&Step::TradeTrainingData>},
    {"FitnessRoom", 3, SlotsOf<&Step::WoolTrainingData>},
    {"LoveShack", 4, SlotsOf<&Step::BreedingData>},
    {"DecorationWorkshop", 6, SlotsOf<&Step::DecoData>},
    {"Research", 6, SlotsOf<&Step::ResearchData>},
    {"Spindle", 4, SlotsOf<&Step::SpindleData>},
};

const SlotKind* KindOf(const std::string& type) {
    for (const auto& kind : Kinds)
        if (type == kind.type) return &kind;
    return nullptr;
}

const SlotKind& KindOf(const std::string& type, std::initializer_list<const char*> allowed) {
    // A name in the allowed list must also stand in Kinds, because the pointer from the other
    // KindOf is followed unchecked.
    for (const char* name : allowed)
        if (type == name) return *KindOf(type);
    throw std::invalid_argument(type + " has other slots");
}

const auto& Steps() { return Tables().SubUpgradeInfo.SubUpgradeInfoData; }

const SubgradeCostRoomInfoData& CostsOf(const Building& building) {
    return Tables().SubgradeCostRoomInfo.SubgradeCostRoomInfoData[building.ItemTypeName()];
}

std::vector<int>& RepairedSlots(Building& building) {
    auto& slots = building.roomInformation->SubUpgrades;
    // A list of the wrong length cannot be matched to slots, so it is replaced as a whole and
    // earlier steps in it are dropped.
    if (int(slots.size()) != SlotLookups::GetArraySize(building) || slots.empty()) {
        slots = SlotLookups::GetInitArrayByRoom(building, false);
        Inventory::Instance().SaveInventory(true);
    }
    return slots;
}

/// The slots of a room at their steps, or some steps further.
class RoomSlots {
public:
    // Keeps references to the kind and to the building's own step list, so it must not outlive the
    // building. The offset shifts the steps that Value reads, which shows the values of a later
    // step without changing the room; StoredInt does not use it.
    RoomSlots(Building& building, const SlotKind& kind, uint offset = 0)
        : m_kind(kind), m_level(int(building.Level())), m_offset(int(offset)), m_steps(RepairedSlots(building)) {}

    int Int(int slot) const { return Value(slot, &SubUpgradeModul::ValueInfoInt); }
    float Fraction(int slot) const { return Value(slot, &SubUpgradeModul::ValueInfoFF); }
    std::string Text(int slot) const { return Value(slot, &SubUpgradeModul::ValueInfoS); }

    /// Of storage: a step that the room has not reached yet counts as the one before.
    int StoredInt(int slot) const {
        // With slot step 3 asking for room level 5, a room of level 4 gets the value of step 2. It
        // looks back one step only, and an unreached step 0 gives 0.
        const auto& modul = At(slot, m_steps.at(slot));
        if (m_level >= modul.RequiredRoomLevel) return modul.ValueInfoInt;
        return m_steps[slot] > 0 ? At(slot, m_steps[slot] - 1).ValueInfoInt : 0;
    }

private:
    template <class T>
    T Value(int slot, T SubUpgradeModul::* value) const {
        const int step = m_steps.at(slot) + m_offset;
        const auto& modul = At(slot, step);
        // The room level matters at step 0 only: a slot there gives 0 or an empty text until the
        // room is high enough, while later steps give their value at once. The offset counts too,
        // so step 0 with offset 1 is read as step 1.
        return m_level >= modul.RequiredRoomLevel || step != 0 ? modul.*value : T{};
    }
    const SubUpgradeModul& At(int slot, int step) const { return m_kind.slots(Steps()[uint(step)]).at(slot); }

    const SlotKind& m_kind;
    int m_level, m_offset;
    const std::vector<int>& m_steps;
};

}  // namespace

std::span<const SlotKind> SlotKinds() { return Kinds; }

const std::vector<SubUpgradeModul>* SlotLookups::GetSpecRoomData(const Building& building,
                                                                 const SubUpgradeInfoData& step) {
    const auto* kind = KindOf(building.ItemTypeName());
    return kind ? &kind->slots(step) : nullptr;
}

int SlotLookups::GetArraySize(const Building& building) {
    const auto* kind = KindOf(building.ItemTypeName());
    return kind ? kind->count : 0;
}

std::vector<int> SlotLookups::GetInitArrayByRoom(const Building& building, bool IsNew) {
    std::vector<int> slots(GetArraySize(building));
    // A new room starts with its slots at step 0; otherwise each slot gets the highest step of the
    // room's level.
    if (!IsNew)
        for (int slot = 0; slot < int(slots.size()); ++slot) slots[slot] = GetSubUpgradeMax(slot, building);
    return slots;
}

int SlotLookups::GetSubUpgradeMax(int slot, const Building& building) {
    int highest = 0;
    for (const auto& [key, step] : Steps()) {
        const auto* slots = GetSpecRoomData(building, step);
        if (!slots) return 0;
        const int required = slots->at(slot).RequiredRoomLevel;
        // Stopping here relies on required levels that do not fall from step to step. If steps 0
        // to 4 ask for levels 1, 1, 2, 2, 3, a room of level 2 gets 3.
        if (required > int(building.Level())) break;
        if (required == int(building.Level())) highest = int(key);
    }
    return highest;
}

std::pair<int, int> SlotLookups::GetSlotUpgradeSteps(int slot, int subLevel, const Building& building) {
    int done = 0, all = 0;
    // Step 0 is where a slot begins, so it is not counted as an upgrade. If steps 2 and 3 ask for
    // the room's level and subLevel is 2, the result is 1 done of 2.
    for (int step = 1; step < Steps().Count(); ++step) {
        const auto* slots = GetSpecRoomData(building, Steps()[uint(step)]);
        if (!slots || slots->at(slot).RequiredRoomLevel != int(building.Level())) continue;
        ++all;
        done += subLevel >= step;
    }
    return {done, all};
}

const SubUpgradeModul* SlotLookups::GetSubgradeCostRoomInfoData(const Building& building, int slot, uint stepCheck) {
    const uint step = uint(building.roomInformation->SubUpgrades.at(slot)) + stepCheck;
    // Checked before the lookup, so a slot at the last step with stepCheck 1 gives nullptr.
    if (step >= uint(Steps().Count())) return nullptr;
    const auto* slots = GetSpecRoomData(building, Steps()[step]);
    return slots ? &slots->at(slot) : nullptr;
}

bool SlotLookups::IsInLastRoomMax(const Building& building) {
    return int(building.Level()) >= CostsOf(building).SubgradeCost.Count();
}

std::pair<ResourceType, int> SlotLookups::GetSubgradeCost(const Building& building, int slot) {
    const auto* modul = GetSubgradeCostRoomInfoData(building, slot, 0);
    if (!modul) throw std::out_of_range("the slot has no step to pay for");
    const bool isAtMax = building.roomInformation->SubUpgrades[slot] == GetSubUpgradeMax(slot, building);
    // A slot that has used up the steps of this level is priced by the next room level: at level 3
    // it pays the price of level 4. In the last room there is no further price, so the level
    // stays.
    const uint priceLevel = building.Level() + (isAtMax && !IsInLastRoomMax(building));
    const auto& cost = CostsOf(building).SubgradeCost[priceLevel];
    switch (modul->CostType) {
        case ResourceType::AlpacaCoin:
            return {ResourceType::AlpacaCoin, cost.GoldCost};
        case ResourceType::Wood:
            return {ResourceType::Wood, cost.WoodCost};
        case ResourceType::Metal:
            return {ResourceType::Metal, cost.MetalCost};
        case ResourceType::Wool:
            return {ResourceType::Wool, cost.WoolCost};
        // Other cost types are free, given as 0 coins.
        default:
            return {ResourceType::AlpacaCoin, 0};
    }
}

StorageValueInfo SlotLookups::GetStorageValueInfo(Building& building) {
    // Each stored amount is the sum of two neighbouring slots.
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"Storage"}));
    return {slots.StoredInt(0) + slots.StoredInt(1), slots.StoredInt(2) + slots.StoredInt(3),
            slots.StoredInt(4) + slots.StoredInt(5), slots.StoredInt(6) + slots.StoredInt(7)};
}

ProductValueInfo SlotLookups::GetProductValueInfo(Building& building) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"Knittery", "Stitchery", "Tailor"}));
    // Slots 0 to 2 hold the wool reductions and 3 to 5 the item levels, while the struct wants
    // them in pairs, one pair for each product.
    return {slots.Fraction(0), slots.Int(3), slots.Fraction(1), slots.Int(4),
            slots.Fraction(2), slots.Int(5), slots.Fraction(6)};
}

RessourceValueInfo SlotLookups::GetRessourceValueInfo(Building& building) {
    const RoomSlots slots(building,
                          KindOf(building.ItemTypeName(), {"Kitchen", "OnlineShop", "LumberMill", "RecyclingYard"}));
    return {slots.Int(0), slots.Int(1), slots.Fraction(2), slots.Fraction(3)};
}

ResidentValueInfo SlotLookups::GetResidentValueInfo(const std::string& roomType) {
    // Looked up before the loop, so a wrong type throws even when no such room is owned.
    const auto& kind = KindOf(roomType, {"Stable", "LivingQuarter"});
    ResidentValueInfo sum;
    // Values add up over all rooms of the type; with none the sums stay 0.
    for (const auto& item : Inventory::Instance().GetItemByName(roomType)) {
        const auto room = item->As<Building>();
        if (!room) continue;
        const RoomSlots slots(*room, kind);
        sum.Happieness += slots.Fraction(0);
        sum.ObjectMovementSpeed += slots.Fraction(1);
        sum.SlotSpace += slots.Int(2);
    }
    return sum;
}

ShearingValueInfo SlotLookups::GetShearingValueInfo(Building& building, uint offset) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"ShearingRoom"}), offset);
    return {slots.Int(0), slots.Fraction(1) + slots.Fraction(2)};
}

TrainingValueInfo SlotLookups::GetTrainingValueInfo(Building& building) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"Barbershop", "FitnessRoom"}));
    return {slots.Fraction(0) + slots.Fraction(1), slots.Int(2)};
}

BreedingValueInfo SlotLookups::GetBreedingValueInfo(Building& building) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"LoveShack"}));
    return {slots.Fraction(0), slots.Fraction(1), slots.Fraction(2), slots.Int(3)};
}

DecoCraftingValueInfo SlotLookups::GetDecoCraftingValueInfo(Building& building) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"DecorationWorkshop"}));
    // The cast is needed because braces do not allow an int variable to narrow to the float field.
    return {slots.Int(0), slots.Int(1), slots.Int(2), float(slots.Int(3)), slots.Fraction(4), slots.Fraction(5)};
}

ResearchCraftingValueInfo SlotLookups::GetResearchCraftingValueInfo(Building& building) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"Research"}));
    return {slots.Int(0),      slots.Fraction(1), slots.Fraction(2),
            slots.Fraction(3), slots.Fraction(4), slots.Fraction(5)};
}

SpindleValueInfo SlotLookups::GetSpindleValueInfo(Building& building, uint offset) {
    const RoomSlots slots(building, KindOf(building.ItemTypeName(), {"Spindle"}), offset);
    SpindleValueInfo info;
    info.TimeReduce = slots.Fraction(0) + slots.Fraction(1);
    info.HumanMultiplier = slots.Fraction(3);
    const std::string exchange = slots.Text(2);  // "8W:2Y"
    const auto amount = [&](std::string_view part) {
        // Cuts off the unit letter, so "8W" gives 8; anything left that is no number throws.
        const auto number = engine::ToNumber<int>(part.substr(0, part.size() - 1));
        return number ? *number : throw std::invalid_argument("no exchange: " + exchange);
    };
    const auto parts = engine::SplitWords(exchange, ':');
    // "8W:2Y" gives WoolCost 8 and YarnResult 2. Without parts both stay 0, and a single part sets
    // the cost only.
    if (!parts.empty()) info.WoolCost = amount(parts.front());
    if (parts.size() > 1) info.YarnResult = amount(parts.back());
    return info;
}

}  // namespace tundrel
