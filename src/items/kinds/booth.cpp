#include "items/kinds/booth.h"

#include <algorithm>

#include "engine/data/json.h"
#include "engine/scene/animator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/slots.h"
#include "items/kinds/worker.h"
#include "items/saved_kind.h"

namespace tundrel {

Booth::Booth(uint level, const std::string& typeName, InventoryOwner owner) : Item(level, typeName, owner) {}

engine::Shared<Booth> Booth::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                    InventoryOwner owner) {
    auto booth = std::make_shared<Booth>(level, typeName, owner);
    if (validate)
        for (const auto position :
             {SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon, SlotPosition::MiniAddon})
            booth->m_Equipment.EquipSlots.push_back({position, 0});
    booth->Store(uniqueID, validate);
    return booth;
}

void Booth::Delete() {
    Item::Delete();
    DestroyItem();
}

// --- What it is dressed with

void Booth::EquipItem(const engine::Shared<Item>& item) {
    const auto piece = engine::Cast<DecorationItem>(item);
    if (!piece) return;
    auto& all = m_Equipment.EquipSlots;
    auto slot = std::ranges::find(all, piece->m_slotPosition, &EquippmentSlot::slotPosition);
    if (slot == all.end()) slot = all.insert(all.end(), {piece->m_slotPosition, 0});
    slots::Release(*slot);
    slot->DynID = piece->UniqueID;
    piece->AssignedUniqueID = UniqueID;
    piece->m_isEquipped = true;
}

void Booth::UnequipItem(const engine::Shared<Item>& item) {
    const auto piece = engine::Cast<DecorationItem>(item);
    if (!piece) return;
    piece->AssignedUniqueID = 0;
    const auto slot = std::ranges::find(m_Equipment.EquipSlots, piece->m_slotPosition, &EquippmentSlot::slotPosition);
    if (slot != m_Equipment.EquipSlots.end()) slots::Release(*slot);
}

void Booth::UnequipItem(uint uniqueID) {
    const auto slot = std::ranges::find(m_Equipment.EquipSlots, uniqueID, &EquippmentSlot::DynID);
    if (slot != m_Equipment.EquipSlots.end()) slot->DynID = 0;
}

std::vector<engine::Shared<Item>> Booth::GetEquippedItem() const { return slots::Items(m_Equipment); }

engine::Shared<Item> Booth::GetEquippedItem(int index) const {
    if (index < 0 || index >= int(m_Equipment.EquipSlots.size())) return nullptr;
    return slots::ItemIn(m_Equipment.EquipSlots[std::size_t(index)]);
}

std::vector<CombatStat> Booth::GetEquippedCombatStats() const { return slots::Stats(m_Equipment, {}).combatStats; }

uint Booth::TradingPowerLevel() const { return slots::MeanLevel(m_Equipment); }

engine::Shared<Item> Booth::Stand() const {
    for (const auto& slot : m_Equipment.EquipSlots)
        if (slot.slotPosition == SlotPosition::Booth && slot.DynID != 0) return slots::ItemIn(slot);
    return nullptr;
}

bool Booth::IsGolden() const {
    const auto stand = Stand();
    return stand && DecorationItem::IsPremium(stand->ItemTypeName());
}

engine::Ref<engine::Animator> Booth::GetBoothAnimator() const {
    const auto stand = engine::Cast<DecorationItem>(Stand());
    const auto body = stand ? stand->SpawnedMesh : SpawnedMesh;
    return body ? body->GetInChildren<engine::Animator>(true) : nullptr;
}

// --- Its people

engine::Shared<Building> Booth::GetShowcase() {
    return engine::Cast<Building>(Inventory::Instance().GetFirstItem("BoothShowcase"));
}

namespace {

template <class Kind>
std::vector<engine::Shared<Kind>> InShowcase(std::vector<engine::Shared<Kind>> all) {
    const auto showcase = Booth::GetShowcase();
    std::erase_if(all, [&](const auto& one) {
        return !showcase || one->GridID != showcase->GridID || one->GridCellIndex != showcase->GetRoomID();
    });
    return all;
}

}  // namespace

std::vector<engine::Shared<Alpaca>> Booth::GetBoothAlpaca() {
    return InShowcase(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me));
}
std::vector<engine::Shared<Worker>> Booth::GetBoothWorker() {
    return InShowcase(Inventory::Instance().GetWorker(InventoryOwner::Me));
}

// --- Saved games

const SavedKind Booth::Saved{
    BOOTHTYPE,
    TYPEBOOTH,
    &SavedKind::New<Booth>,
    {SavedField::Older("", sD[0], &Booth::m_Equipment), {EQUIPPMENTSLOTS, sD[1], &Booth::m_Equipment}}};

}  // namespace tundrel
