#include "farm/characters/carrying.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "core/stored_settings.h"
#include "core/tell_player.h"
#include "farm/base_room.h"
#include "farm/rooms/room_slot.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel::carrying {

static constexpr const char* Knows = "knowsHowToCarry";

static void Say(const char* phrase) { TellPlayer(LocaHelper::GetPhrase(phrase)); }

using Places = std::vector<engine::Ref<RoomSlot>> BaseRoom::*;

static bool HasPlaces(const BaseRoom& room, Places places) {
    return std::ranges::any_of(room.Group(), [places](const auto& member) {
        return std::ranges::any_of((*member).*places, [](const auto& place) { return place->IsEnterable; });
    });
}

void TellWhyNot(const engine::Shared<Character>& character, const BaseRoom& room) {
    const bool isLed = !UIInputControllerBehaviour::AllowedUniqueDragRoomTarget.empty();  // by a lesson, elsewhere
    if (isLed && TellWhereTo(character)) return;
    if (!room.m_buildingData->IsNotOnUpgrade()) return Say("RoomIsBeingBuilt");
    const bool isAlpaca = bool(engine::Cast<Alpaca>(character));
    const Places his = isAlpaca ? &BaseRoom::AlpacaSlots : &BaseRoom::workerSlots;
    const Places others = isAlpaca ? &BaseRoom::workerSlots : &BaseRoom::AlpacaSlots;
    if (HasPlaces(room, his)) return Say("RoomIsFull");
    if (!HasPlaces(room, others) && TellWhereTo(character)) return;  // grass, or stairs
    Say(isAlpaca ? "NothingForAlpacas" : HasPlaces(room, others) ? "NothingForHelpers" : "NothingToDoHere");
}

/// Work comes before a bed.
bool TellWhereTo(const engine::Shared<Character>& character) {
    const auto home = character->GetPlacedBuilding();
    std::string bed;
    for (const auto& building : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me)) {
        const auto& type = building->ItemTypeName();
        const auto room = BaseRoom::Of(building);
        if (!room || building == home || type == "Entrance" || !room->AssigningIsAllowed(character, true)) continue;
        const bool isForSleep = type == "LivingQuarter" || type == "Stable";
        if (isForSleep) bed = type;
        if (isForSleep) continue;
        TellGladly(LocaHelper::GetPhrase("CouldStartIn", character->GetName(), LocaHelper::GetRoomName(type)));
        return true;
    }
    if (!bed.empty())
        TellGladly(LocaHelper::GetPhrase("CouldStartIn", character->GetName(), LocaHelper::GetRoomName(bed)));
    return !bed.empty();
}

void TellHow() {
    if (!StoredSettings::GetString(Knows)) Say("HoldToCarry");
}

void Learned() {
    if (!StoredSettings::GetString(Knows)) StoredSettings::SetString(Knows, "yes");
}

}  // namespace tundrel::carrying
