#include "farm/characters/carrying.h"

#include <algorithm>

#include "core/loca_helper.h"
#include "core/stored_settings.h"
#include "core/tell_player.h"
#include "farm/base_room.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"

namespace tundrel::carrying {

static constexpr const char* Knows = "knowsHowToCarry";

static void Say(const char* phrase) { TellPlayer(LocaHelper::GetPhrase(phrase)); }

void TellWhyNot(const Character& character, const BaseRoom& room) {
    if (!room.m_buildingData->IsNotOnUpgrade()) return Say("RoomIsBeingBuilt");
    const bool isAlpaca = dynamic_cast<const Alpaca*>(&character);
    const bool hasPlaces = std::ranges::any_of(room.Group(), [isAlpaca](const auto& member) {
        const auto& places = isAlpaca ? member->AlpacaSlots : member->workerSlots;
        return std::ranges::any_of(places, [](const auto& place) { return place->IsEnterable; });
    });
    Say(hasPlaces ? "RoomIsFull" : isAlpaca ? "NothingForAlpacas" : "NothingForHelpers");
}

void TellHow() {
    if (!StoredSettings::GetString(Knows)) Say("HoldToCarry");
}

void Learned() {
    if (!StoredSettings::GetString(Knows)) StoredSettings::SetString(Knows, "yes");
}

}  // namespace tundrel::carrying
