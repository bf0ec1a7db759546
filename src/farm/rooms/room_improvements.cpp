#include "farm/rooms/room_improvements.h"

#include <algorithm>
#include <cmath>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "data/products.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "engine/base/strings.h"
#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

using Data = GamedataHandler;

namespace {

// --- What the steps are worth

std::string Percent(float value) {
    const bool isWhole = std::abs(value - std::round(value)) < 0.005f;
    return LocaHelper::GetPhrase("Percent", KVRUtils::WithDecimals(value, isWhole ? 0 : 2));
}
std::string Hours(float hours) { return KVRUtils::ConvertSecToFormat(int(hours * 3600), 2); }
std::string More(const std::string& value) { return "+" + value; }

using Step = SubUpgradeModul;
using Texts = std::pair<std::string, std::string>;  // a value, and how the next step changes it

Texts Whole(const Step& now, const Step& next) {
    return {std::to_string(now.ValueInfoInt), More(std::to_string(next.ValueInfoInt - now.ValueInfoInt))};
}
Texts Short(const Step& now, const Step& next) {
    const auto text = [](int value) { return KVRUtils::ConvertNumberToShortFormat(float(value)); };
    return {text(now.ValueInfoInt), More(text(next.ValueInfoInt - now.ValueInfoInt))};
}
Texts Share(const Step& now, const Step& next) {
    return {Percent(now.ValueInfoFF), More(Percent(next.ValueInfoFF - now.ValueInfoFF))};
}
Texts LeftOver(const Step& now, const Step& next) {  // of a price
    return {Percent(100 - now.ValueInfoFF), "-" + Percent(next.ValueInfoFF - now.ValueInfoFF)};
}
Texts Time(const Step& now, const Step& next) {
    return {Hours(now.ValueInfoFF), More(Hours(next.ValueInfoFF - now.ValueInfoFF))};
}
Texts Seconds(const Step& now, const Step& next) {
    const auto text = [](float value) {
        return KVRUtils::ConvertNumberToShortFormat(value) + " " + LocaHelper::GetSingleWord("Abbreviation_seconds");
    };
    return {text(now.ValueInfoFF), More(text(next.ValueInfoFF - now.ValueInfoFF))};
}

/// "8W:2Y": so much wool becomes so much yarn.
std::pair<int, int> Exchange(const Step& step) {
    int amounts[2] = {};
    std::size_t i = 0;
    for (const auto part : engine::SplitWords(step.ValueInfoS, ':'))
        if (i < 2 && !part.empty()) amounts[i++] = engine::ToNumber<int>(part.substr(0, part.size() - 1)).value_or(0);
    return {amounts[0], amounts[1]};
}
Texts Yarn(const Step& now, const Step& next) {
    const auto [wool, yarn] = Exchange(now);
    const auto [nextWool, nextYarn] = Exchange(next);
    const auto pair = [](int of, int to) { return std::to_string(of) + " > " + std::to_string(to); };
    return {pair(wool, yarn), pair(nextWool, nextYarn)};
}

// --- What there is to improve

struct Face {
    int slot;
    std::string icon;
    const char* words;
    Texts (*value)(const Step& now, const Step& next);
};
using Faces = std::vector<Face>;

constexpr const char *Helpers = "icon-friends", *Clock = "stat-AttractionSpeed";

/// There are steps for three products.
Faces Workshop(const std::string& type) {
    const auto& products = ProductsOf(type);
    const auto icon = [&](std::size_t index) { return "item-" + products.at(index); };
    return {{0, icon(0), "SlotWool", LeftOver},     {1, icon(1), "SlotWool", LeftOver},
            {2, icon(2), "SlotWool", LeftOver},     {3, icon(0), "MaxProductLevel", Whole},
            {4, icon(1), "MaxProductLevel", Whole}, {5, icon(2), "MaxProductLevel", Whole},
            {6, Helpers, "SlotHelpers", Share}};
}
Faces Maker(const char* icon) {
    return {{0, icon, "ProductionVolume", Whole},
            {1, icon, "RoomCapacity", Short},
            {2, Helpers, "SlotHelpers", Share},
            {3, Clock, "SlotAway", Time}};
}
Faces Home() { return {{0, "icon-sun", "SlotMood", Share}, {1, Clock, "SlotPace", Share}}; }
Faces Training(const char* skill) {
    return {{0, Clock, "SlotFaster", Share}, {1, Clock, "SlotFaster", Share}, {2, skill, "SlotSkill", Whole}};
}
Faces Storage() {
    Faces faces;
    int slot = 0;
    for (const auto& kind : Resources)
        for (int shelf = 0; shelf < 2; ++shelf) faces.push_back({slot++, kind.icon, "Capacity", Short});
    return faces;
}

const Faces* FacesOf(const std::string& type) {
    static const std::pair<const char*, Faces> all[] = {
        {"Storage", Storage()},
        {"Knittery", Workshop("Knittery")},
        {"Stitchery", Workshop("Stitchery")},
        {"Tailor", Workshop("Tailor")},
        {"OnlineShop", Maker("icon-coin")},
        {"Kitchen", Maker("icon-food")},
        {"LumberMill", Maker("icon-wood")},
        {"RecyclingYard", Maker("item-Metal")},
        {"Stable", Home()},
        {"LivingQuarter", Home()},
        {"Barbershop", Training("icon-horn")},
        {"FitnessRoom", Training("item-Wool")},
        {"ShearingRoom",
         {{0, "item-Wool", "ProductionVolume", Whole},
          {1, "item-Wool", "Bonus", Share},
          {2, "item-Wool", "Bonus", Share}}},
        {"LoveShack",
         {{0, Clock, "SlotFaster", Share},
          {1, "item-Alpaca-Baby", "SlotFaster", Share},
          {2, "icon-medal", "Bonus", Share},
          {3, "item-Alpaca-Baby", "Level", Whole}}},
        {"DecorationWorkshop",
         {{0, "item-GenericBooth", "MaxProductLevel", Whole},
          {1, "item-GenericStage", "MaxProductLevel", Whole},
          {2, "item-GenericAddon", "MaxProductLevel", Whole},
          {3, "item-GenericAddonMini", "MaxProductLevel", Whole},
          {4, Clock, "SlotFaster", Share},
          {5, Helpers, "SlotHelpers", Share}}},
        {"Research",
         {{0, "item-Megaphone", "Bonus", Whole},
          {1, "item-SleepingPowder", "Bonus", Seconds},
          {2, "item-Treats", "Bonus", Share},
          {3, "item-RainCloud", "Bonus", Share},
          {4, "item-Confetti", "Bonus", Share},
          {5, Helpers, "SlotHelpers", Share}}},
        {"Spindle",
         {{0, Clock, "SlotFaster", Share},
          {1, Clock, "SlotFaster", Share},
          {2, "item-Yarn", "ProductionVolume", Yarn},
          {3, Helpers, "SlotHelpers", Share}}},
    };
    const auto found = std::ranges::find(all, type, [](const auto& entry) { return std::string_view(entry.first); });
    return found == std::end(all) ? nullptr : &found->second;
}

/// The farm is told what it has to look at again.
void TellOf(const Building& room, int slot) {
    const bool isStable = room.ItemTypeName() == "Stable";
    if (isStable || room.ItemTypeName() == "LivingQuarter") {
        if (slot == 0) Bus::TriggerEvent(EventName::UpdateSubgradeHappieness);
        if (slot == 1) Bus::TriggerEvent(EventName::UpdateMoveSpeed);
        if (slot == 2 && isStable) Bus::TriggerEvent(EventName::UpdateUI);
    }
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

CostModul CostOf(const std::pair<ResourceType, int>& price) {
    CostModul cost;
    const auto* kind = Resource::Of(price.first);
    cost.*(kind ? kind->cost : &CostModul::WoolCost) = price.second;
    return cost;
}

}  // namespace

bool SlotIsLocked(int slot, const Building& room) { return Data::GetSubUpgradeMax(slot, room) < 1; }

bool CanUpgradeSlot(int slot, const Building& room) {
    const auto& steps = room.roomInformation->SubUpgrades;
    return slot < int(steps.size()) && !SlotIsLocked(slot, room) && steps[slot] < Data::GetSubUpgradeMax(slot, room);
}

int Improvement::Step() const { return room->roomInformation->SubUpgrades.at(slot); }

std::pair<int, int> Improvement::Steps() const { return Data::GetSlotUpgradeSteps(slot, Step(), *room); }

std::pair<ResourceType, int> Improvement::Price() const { return Data::GetSubgradeCost(*room, slot); }

std::pair<std::string, std::string> Improvement::Value() const {
    const auto* now = Data::GetSubgradeCostRoomInfoData(*room, slot, 0);
    if (!now) return {};
    const auto* next = Data::GetSubgradeCostRoomInfoData(*room, slot, 1);
    const bool hasNext = next && next->RequiredRoomLevel != 0;
    auto texts =
        std::ranges::find(*FacesOf(room->ItemTypeName()), slot, &Face::slot)->value(*now, hasNext ? *next : *now);
    if (!hasNext) texts.second.clear();
    return texts;
}

bool Improvement::CanPay() const { return BaseRessourcesManager::Instance->CanPay(CostOf(Price())); }

bool Improvement::Improve() const {
    if (!BaseRessourcesManager::Instance->Pay(CostOf(Price()))) return false;
    ++room->roomInformation->SubUpgrades.at(slot);
    Inventory::Instance().SaveInventory(false);
    if (room->ItemTypeName() == "Storage") BaseRessourcesManager::Instance->PlayerPurse().ForceUpdate();
    TellOf(*room, slot);
    return true;
}

std::vector<Improvement> ImprovementsOf(const engine::Shared<Building>& room) {
    const auto* faces = FacesOf(room->ItemTypeName());
    if (!faces) return {};
    std::vector<engine::Shared<Building>> group;
    if (const auto grids = BaseGridSystem::Instance)
        for (const int id : *room->combinedRooms)
            if (const auto member = grids->getRoom(RoomId(id), room->GetGridID())) group.push_back(member);
    if (group.empty()) group.push_back(room);

    std::vector<Improvement> all;
    for (const auto& member : group) {
        auto& steps = member->roomInformation->SubUpgrades;
        if (int(steps.size()) != Data::GetArraySize(*member)) {
            steps = Data::GetInitArrayByRoom(*member, false);
            Inventory::Instance().SaveInventory(false);
        }
        for (const auto& face : *faces) all.push_back({member, face.slot, face.icon, face.words});
    }
    return all;
}

bool HasImprovements(const Building& room) {
    return room.ItemTypeName() == "Stable" || room.ItemTypeName() == "LivingQuarter";
}

}  // namespace tundrel
