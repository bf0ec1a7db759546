#include "farm/rooms/types/service_rooms.h"

#include <algorithm>
#include <limits>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/openings.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/building.h"

namespace tundrel {

using engine::Ref;
using engine::Shared;
using engine::Vec3;

namespace {

const engine::KnownType<UseableRoom> knownUseable;
const engine::KnownType<OfficeRoom> knownOffice;
const engine::KnownType<EntranceRoom> knownEntrance;
const engine::KnownType<FieldRoom> knownField;

/// What the buttons of the action bar do, in their order.
struct Use {
    const char* room;
    const char* icon;
    void (*open)();
    uint office = 1;  // level that it needs
};
const Use uses[] = {
    {"Stable", "icon-medal",
     [] {
         Bus::TriggerEvent(EventName::OpenCertificatePanel);
         Tell(HintStep::TRIGGERCERTIFICATE);
     }},
    {"Storage", "icon-pack", [] { Bus::TriggerEventWithID(EventName::OpenInventoryUI, -1); }},
    {"Office", "icon-sun",
     [] {
         Bus::TriggerEvent(EventName::OpenBaseSkinningUI);
         Tell(Trigger::PRESSBASESKINNINGINROOMACTIONBAR);
     },
     opens::BaseSkinning.office},
    {"Office", "icon-build",
     [] {
         Bus::TriggerEvent(EventName::OpenBaseEditorUI);
         Tell(HintStep::TRIGGEREDITUI);
     },
     opens::BaseEditing.office},
    {"BoothShowcase", "icon-suitcase", [] { Bus::TriggerEvent(EventName::OpenBoothShowCaseUI); }},
    {"BoothWorkshop", "icon-build",
     [] { Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(BoothTable::OfPlayer())}); }},
};

}  // namespace

// --- Rooms that open something

std::vector<RoomActionsData> UseableRoom::roomActionsData() const {
    constexpr int HerdWithCertificates = 7;
    const auto& type = m_buildingData->ItemTypeName();
    const bool isReady = type == "Office"   ? true
                         : type == "Stable" ? Inventory::Instance().GetAlpacaSize() >= HerdWithCertificates
                                            : IsBuilt();
    std::vector<RoomActionsData> actions;
    for (const auto& use : uses)
        if (isReady && type == use.room)
            actions.push_back(
                {type + std::to_string(actions.size()), use.icon, Inventory::Instance().GetHQLevel() >= use.office});
    return actions;
}

void UseableRoom::UseRoomFunction(int function) {
    for (const auto& use : uses)
        if (m_buildingData->ItemTypeName() == use.room && function-- == 0) return use.open();
}

// --- The office

namespace {

struct Growth {
    uint level;
    BuildingType side;
    int columns;
};
constexpr Growth growths[] = {{2, BuildingType::Field, 2},     {4, BuildingType::Field, 2},
                              {5, BuildingType::Farmhouse, 1}, {6, BuildingType::Field, 2},
                              {7, BuildingType::Farmhouse, 1}, {7, BuildingType::Field, 2},
                              {8, BuildingType::Field, 2},     {9, BuildingType::Both, 2}};

}  // namespace

/// An office whose upgrade ended without the farm has its land by now.
void OfficeRoom::SetGridAndID(::tundrel::GridId gridID, RoomId room, const Shared<Building>& buildingData) {
    UseableRoom::SetGridAndID(gridID, room, buildingData);
    if (!BaseGridSystem::Instance || buildingData->Owner() == InventoryOwner::Editor) return;
    for (const auto& grid : BaseGridSystem::Instance->gridSystems) {
        int due = grid->gridDimensionOrigin.x;
        for (const auto& growth : growths)
            if (growth.level <= buildingData->Level() &&
                (growth.side == grid->buildingType || growth.side == BuildingType::Both))
                due += growth.columns;
        if (grid->gridDimension.x < due) BaseGridSystem::Instance->GrowAreaToSize(grid->buildingType, due);
    }
}

void OfficeRoom::Upgrade(bool InstantUpgrade) {
    auto& inventory = Inventory::Instance();
    if (!InstantUpgrade) {
        PreUpgrade(false);
        return inventory.SaveInventory(false);
    }
    Bus::TriggerEvent(EventName::OpenOfficeUpgradeRewardPanel);
    PreUpgrade(true);
    const uint level = m_buildingData->Level();
    for (const auto& growth : growths)
        if (growth.level == level) BaseGridSystem::Instance->GrowArea(growth.side, growth.columns);
    for (const auto* type : {"Booth", "BoothShowcase"})
        if (const auto item = inventory.GetFirstItem(type)) item->ChangeLevel(level);
    inventory.SaveInventory(false);
}

// --- The yard

void EntranceRoom::Created() {
    for (const auto& slot : AlpacaSlots) m_alpacaOrigins.push_back(slot->object().Position());
    for (const auto& slot : workerSlots) m_humanOrigins.push_back(slot->object().Position());
}

void EntranceRoom::Move(const std::vector<Ref<RoomSlot>>& slots, const std::vector<Vec3>& places) {
    for (std::size_t i = 0; i < std::min(slots.size(), places.size()); ++i) slots[i]->object().SetPosition(places[i]);
}

void EntranceRoom::Move(const std::vector<Ref<RoomSlot>>& slots, const Spots& spots) {
    std::vector<Vec3> places;
    for (const auto& spot : spots) places.push_back(spot->Position());
    Move(slots, places);
}

// --- The meadow

void FieldRoom::SetGridAndID(::tundrel::GridId grid, RoomId room, const Shared<Building>& buildingData) {
    auto points = RandomRoomPoints;
    for (const auto& slot : AlpacaSlots) {
        if (points.empty()) break;
        const auto chosen = points.begin() + engine::random::Range(0, int(points.size()));
        m_chosen = *chosen;
        points.erase(chosen);
        slot->object().SetWorldPosition(m_chosen->WorldPosition());
    }
    BaseRoom::SetGridAndID(grid, room, buildingData);
}

std::vector<Vec3> FieldRoom::GetAlpacaSlotSpecifiTransforms() const {
    std::vector<Vec3> free;
    for (const auto& point : RandomRoomPoints)
        if (point != m_chosen) free.push_back(point->WorldPosition());
    return free;
}

std::vector<Vec3> FieldRoom::GetAlpacaSlotTransforms() const {
    std::vector<Vec3> free;
    for (const auto& room : Group())
        if (const auto field = room->object().Get<FieldRoom>()) {
            const auto own = field->GetAlpacaSlotSpecifiTransforms();
            free.insert(free.end(), own.begin(), own.end());
        }
    return free;
}

int FieldRoom::GetCombinedSlotIndex(Vec3 point) const {
    const auto group = Group();
    float best = std::numeric_limits<float>::max();
    int found = 0;
    for (std::size_t i = 0; i < group.size(); ++i)
        for (const auto& slot : group[i]->AlpacaSlots) {
            const float distance = glm::distance(point, slot->object().WorldPosition());
            if (distance > best) continue;
            best = distance;
            found = int(i);
        }
    return found;
}

}  // namespace tundrel
