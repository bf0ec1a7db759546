#include "ui/rooms/ui_useable_small_inventory.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/leap.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/useables_loadout.h"
#include "scenes/item_factory.h"
#include "ui/characters/items/trick_words.h"

namespace tundrel {

using namespace engine;
using Bag = UI_UseableSmallInventoryBehavior;

static const KnownType<Bag> known;

void Bag::Created() {
    for (int i = 0; i < int(m_pockets.size()); ++i)
        m_pockets[i]->Get<Button>()->OnClick.Add([this, i] { ClickOnAvailableSlot(i); });
    for (int i = 0; i < int(m_places.size()); ++i)
        m_places[i]->Get<Button>()->OnClick.Add([this, i] { ClickOnEquipmentSlot(i); });
    if (m_empty) m_empty->Get<Button>()->OnClick.Add([this] { GoToLaboratory(); });
}

// --- What is in it

void Bag::initUsableCrafting() {
    InitEquippedTradingSlots();
    InitAvailableUsables();
}

void Bag::InitAvailableUsables() {
    const auto owned = Inventory::Instance().GetAllUseables(InventoryOwner::Me, true);
    if (m_empty) m_empty->SetActive(owned.empty());
    for (std::size_t i = 0; i < m_pockets.size(); ++i) {
        const auto thing = m_pockets[i]->Find("Thing");
        thing->SetActive(i < owned.size());
        const bool isPacked = i < owned.size() && owned[i]->AssignedUniqueID != 0;
        m_pockets[i]->Find("Tick")->SetActive(isPacked);
        if (i >= owned.size()) continue;
        thing->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(owned[i]->ItemTypeName()));
        thing->Get<Image>()->SetAlpha(isPacked ? 0.3f : 1);  // its pocket keeps the place
        if (m_madeAt && !m_known.empty() && !m_known.contains(owned[i]->UniqueID)) Leap(*thing, *m_madeAt);
    }
    for (const auto& trick : owned) m_known.insert(trick->UniqueID);
    m_known.insert(0);  // open, and be it with nothing in it
}

static void WriteNote(Object& note, const Item* trick) {
    note.SetActive(trick != nullptr);
    if (!trick) return;
    note.Find("Name")->Get<Text>()->SetText(LocaHelper::GetUseableName(trick->ItemTypeName()));
    note.Find("Words")->Get<Text>()->SetText(TrickWords(trick->ItemTypeName()));
}

/// The laboratory says how many go along; without one there is none.
void Bag::InitEquippedTradingSlots() {
    const auto loadout = Inventory::Instance().OwnLoadout();
    const auto research = Inventory::Instance().GetFirstItem("Research");
    const int open = research ? GamedataHandler::GetUseableRoomInfo(research->Level()).SlotSize : 0;
    for (int i = 0; i < int(m_places.size()); ++i) {
        Object& place = *m_places[i];
        place.SetActive(research != nullptr);
        const auto item = loadout ? loadout->GetEquippedItem(i) : nullptr;
        place.Find("Filled")->SetActive(item != nullptr);
        place.Find("Free")->SetActive(!item && i < open);
        place.Find("Locked")->SetActive(!item && i >= open);
        if (item) place.Find("Filled/Icon")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(item->ItemTypeName()));
        if (std::size_t(i) < m_notes.size()) WriteNote(*m_notes[std::size_t(i)], item.get());
    }
}

// --- Packing

/// With both hands full it takes the place of the first one.
void Bag::ClickOnAvailableSlot(int index) {
    const auto owned = Inventory::Instance().GetAllUseables(InventoryOwner::Me, true);
    const auto loadout = Inventory::Instance().OwnLoadout();
    if (index >= int(owned.size()) || !loadout) return;
    const Shared<Item> chosen = owned[std::size_t(index)];
    const auto taken = loadout->GetEquippedItem();
    const auto isSame = [&](const auto& item) { return item && item->ItemTypeName() == chosen->ItemTypeName(); };
    if (std::ranges::any_of(taken, isSame)) return TellPlayer(LocaHelper::GetPhrase("OneOfEachTrick"));
    const auto& slots = loadout->Equipment().EquipSlots;
    if (!std::ranges::count(slots, 0u, &EquippmentSlot::DynID)) {
        const auto first = std::ranges::find_if(taken, [](const auto& item) { return bool(item); });
        if (first != taken.end()) loadout->UnequipItem(*first);
    }
    loadout->EquipItem(chosen);
    Change();
    for (int i = 0; i < int(m_places.size()); ++i)
        if (loadout->GetEquippedItem(i) == chosen) Leap(*m_places[i]->Find("Filled/Icon"), *m_pockets[index]);
}

void Bag::ClickOnEquipmentSlot(int index) {
    const auto loadout = Inventory::Instance().OwnLoadout();
    const auto item = loadout ? loadout->GetEquippedItem(index) : nullptr;
    if (m_places[std::size_t(index)]->Find("Locked")->IsActiveSelf())
        return TellPlayer(LocaHelper::GetFeedbackMessageText("UseableRecipeLocked"));
    if (!item && m_empty && m_empty->IsActiveSelf()) return GoToLaboratory();
    if (!item) return;
    loadout->UnequipItem(item);
    Change();
}

/// Its panel opens over this one, which is filled by the time the player comes back.
void Bag::GoToLaboratory() {
    const auto room = Cast<Building>(Inventory::Instance().GetFirstItem("Research"));
    if (!room || !room->IsBuilded) return TellInPanel("BuildingIsCurrentlyUpgrading");
    Bus::TriggerEventGeneric(EventName::OpenUseablesCraftingUI, {EventArgSpec(room)});
}

void Bag::Change() {
    initUsableCrafting();
    OnChange.Raise();
}

}  // namespace tundrel
