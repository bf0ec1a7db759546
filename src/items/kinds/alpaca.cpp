#include "items/kinds/alpaca.h"

#include "core/event_bus.h"
#include "engine/data/json.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/building.h"
#include "items/kinds/slots.h"
#include "items/saved_kind.h"

namespace tundrel {

static constexpr int AlpacaProducer = 0;

Alpaca::Alpaca(uint level, const std::string& typeName, std::optional<tundrel::Customview> look, InventoryOwner owner)
    : Character(level, typeName, owner), m_customview(look) {}

engine::Shared<Alpaca> Alpaca::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                      std::optional<tundrel::Customview> look, InventoryOwner owner) {
    auto alpaca = std::make_shared<Alpaca>(level, typeName, look, owner);
    if (!alpaca->Store(uniqueID, validate)) return alpaca;
    if (owner == InventoryOwner::Me && validate) {
        Count(typeName, 1);
        Bus::TriggerEvent(EventName::UpdateAlpacaCount);
    }
    alpaca->RollSkills();
    Inventory::Instance().SaveInventory(false);
    return alpaca;
}

void Alpaca::RollSkills() {
    std::tie(m_skillLevel.ProduceLevel, m_skillLevel.CombatLevel) = RollSkillLevels(Level());
    m_skillLevel.SetProductionStat(m_skillLevel.ProduceLevel, AlpacaProducer);
}

int Alpaca::GetStatID() const { return m_customview ? int(m_customview->LookStatsID) : 0; }

bool Alpaca::IsExpecting() const {
    const auto home = GetPlacedBuilding();
    return home && home->ItemTypeName() == "LoveShack" && IsBusy(false, true);
}

// --- Accessories

void Alpaca::EquipItem(const engine::Shared<Item>& item) {
    if (!engine::Cast<AlpacaAccessoirieItem>(item)) return;
    slots::EquipOneOfEachType(*this, m_Equipment, *item);
    Bus::TriggerEventWithID(EventName::ChangeAlpacaAccessoire, int(UniqueID));
}

void Alpaca::UnequipItem(const engine::Shared<Item>& item) {
    if (!item) return;
    slots::Unequip(m_Equipment, *item);
    Bus::TriggerEventWithID(EventName::ChangeAlpacaAccessoire, int(UniqueID));
}

void Alpaca::ResizeEquipment(int count) { slots::Resize(m_Equipment, count, SlotPosition::AlpacaAccessoirie); }

std::vector<engine::Shared<Item>> Alpaca::GetEquippedItem() const { return slots::Items(m_Equipment); }

std::vector<CombatStat> Alpaca::GetEquippedCombatStats() const {
    return slots::Stats(m_Equipment, m_combatStats).combatStats;
}

int Alpaca::GetBadestSlot(uint playerLevel, const std::string& checkedType) const {
    return slots::Weakest(m_Equipment, m_combatStats, playerLevel, checkedType);
}

// --- Saved games

static std::string ToSaved(const AlpacaEffect& effect, SavedForm) { return engine::json::Write(effect); }
static void FromSaved(AlpacaEffect& effect, const std::string& text, SavedForm) {
    effect = engine::json::Read<AlpacaEffect>(text).value_or(AlpacaEffect());
}

const SavedKind Alpaca::Saved{
    ALPACATYPE,
    TYPEALPACA,
    [](uint level, const std::string& typeName, InventoryOwner owner) {
        engine::Shared<Alpaca> alpaca = std::make_shared<Alpaca>(level, typeName, tundrel::Customview{}, owner);
        alpaca->RollSkills();  // the oldest games have not saved them
        return alpaca;
    },
    {SavedLook<Alpaca>(iD[0]),
     {COMBATSTATS, sD[0], &Alpaca::m_combatStats},
     SavedField::Older(SKILLLEVEL_OLD, NoPlace, &Alpaca::m_skillLevel),
     SavedField::Of<Alpaca>(
         SKILLLEVEL, sD[1], [](const Alpaca& alpaca) { return alpaca.m_skillLevel.ToString(); },
         [](Alpaca& alpaca, const std::string& text) { alpaca.m_skillLevel.SetData(text, AlpacaProducer); }),
     {EFFECTKEY, sD[2], &Alpaca::alpacaEffect},
     {GRIDID, iD[1], &Alpaca::GridID},
     {GRIDINDEX, iD[2], &Alpaca::GridCellIndex},
     {VIEWNAME, sD[4], &Alpaca::Name},
     {ITEMRARITY, iD[3], &Alpaca::m_Rarity},
     SavedField::Older("", sD[3], &Alpaca::m_Equipment),
     {EQUIPPMENTSLOTS, sD[5], &Alpaca::m_Equipment},
     {INTANTGROWUP, iD[4], &Alpaca::InstantGrowup},
     {"", iD[5], &Alpaca::PowerInfused},
     {"", iD[6], &Alpaca::HeroIndex}}};

}  // namespace tundrel
