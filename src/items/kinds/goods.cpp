#include "items/kinds/goods.h"

#include <algorithm>
#include <string_view>

#include "data/goods.h"
#include "items/inventory.h"
#include "items/kinds/useables_loadout.h"
#include "items/saved_kind.h"

namespace tundrel {

namespace {

struct TypeRarity {
    std::string_view type;
    Rarity rarity;
};
constexpr TypeRarity Rarities[] = {
    {"OddFleece", Rarity::uncommon},     {"OddParts", Rarity::uncommon},         {"CuriousFleece", Rarity::uncommon},
    {"CuriousParts", Rarity::uncommon},  {"NoteworthyFleece", Rarity::rare},     {"NoteworthyParts", Rarity::rare},
    {"OutstandingFleece", Rarity::epic}, {"OutstandingParts", Rarity::epic},     {"UniqueFleece", Rarity::legendary},
    {"UniqueParts", Rarity::legendary},  {goods::GoldenMegaphone, Rarity::epic}, {goods::Berry, Rarity::rare},
};

Rarity RarityOf(const std::string& typeName) {
    const auto* known = std::ranges::find(Rarities, typeName, &TypeRarity::type);
    return known == std::end(Rarities) ? Rarity::common : known->rarity;
}

template <class Kind>
engine::Shared<Kind> NewStack(uint level, const std::string& typeName, InventoryOwner owner) {
    return std::make_shared<Kind>(level, typeName, 0, owner);
}

void TakeOutOfLoadout(Item& item) {
    if (item.AssignedUniqueID == 0) return;
    if (const auto loadout = Inventory::Instance().OwnLoadout()) loadout->UnequipItem(item.shared_from_this());
}

}  // namespace

// --- Materials

RawMaterial::RawMaterial(uint level, const std::string& typeName, int stackSize, InventoryOwner owner)
    : Storeable(level, typeName, owner), m_stackSize(stackSize), m_Rarity(RarityOf(typeName)) {}

engine::Shared<RawMaterial> RawMaterial::Create(uint uniqueID, uint level, const std::string& typeName, int stackSize,
                                                bool validate, std::optional<tundrel::Customview> look,
                                                InventoryOwner owner) {
    auto stack = std::make_shared<RawMaterial>(level, typeName, stackSize, owner);
    stack->m_customview = look;
    stack->Store(uniqueID, validate);
    return stack;
}

engine::Shared<Item> RawMaterial::GiveToPlayer(const std::string& typeName, int amount,
                                               std::optional<tundrel::Customview> look) {
    const auto stored = Create(0, 1, typeName, amount, true, look, InventoryOwner::Me);
    auto shown = std::make_shared<RawMaterial>(1, typeName, amount, InventoryOwner::Me);
    shown->m_customview = look;
    return shown;
}

engine::Shared<Item> RawMaterial::Clone(InventoryOwner owner, bool AddToInventory) const {
    if (AddToInventory) return Create(0, Level(), ItemTypeName(), m_stackSize, true, m_customview, owner);
    auto copy = std::make_shared<RawMaterial>(Level(), ItemTypeName(), m_stackSize, owner);
    copy->m_customview = m_customview;
    return copy;
}

void RawMaterial::SetStackCopy(int amount) { Create(0, Level(), ItemTypeName(), amount, true, m_customview, Owner()); }

int RawMaterial::GetStatID() const { return m_customview ? int(m_customview->LookStatsID) : 0; }

int RawMaterial::GetCompareValue() const {
    const std::string_view type = ItemTypeName();
    const int group = type == "Wool"                     ? 30
                      : type == "Yarn"                   ? 25
                      : type.find("Parts") != type.npos  ? 20
                      : type.find("Fleece") != type.npos ? 10
                                                         : 0;
    return group + int(m_Rarity);
}

int RawMaterial::CompareTo(const Item* other) const {
    const auto* material = dynamic_cast<const RawMaterial*>(other);
    return material ? HighestFirst(GetCompareValue(), material->GetCompareValue()) : 1;
}

const SavedKind RawMaterial::Saved{RAWMATERIALTYPE,
                                   TYPERAWMATERIAL,
                                   &NewStack<RawMaterial>,
                                   {{LOOKSTATSID, iD[0], &RawMaterial::m_customview},
                                    SavedNewState(iD[1]),
                                    {ITEMSTACKSIZE, iD[2], &RawMaterial::m_stackSize}}};

// --- Premium goods

PremiumItem::PremiumItem(uint level, const std::string& typeName, int stackSize, InventoryOwner owner)
    : Storeable(level, typeName, owner), m_stackSize(stackSize), m_Rarity(RarityOf(typeName)) {}

engine::Shared<PremiumItem> PremiumItem::Create(uint uniqueID, uint level, const std::string& typeName, int stackSize,
                                                bool validate, InventoryOwner owner) {
    auto stack = std::make_shared<PremiumItem>(level, typeName, stackSize, owner);
    stack->Store(uniqueID, validate);
    return stack;
}

engine::Shared<Item> PremiumItem::Clone(InventoryOwner owner, bool AddToInventory) const {
    if (AddToInventory) return Create(0, Level(), ItemTypeName(), m_stackSize, true, owner);
    return std::make_shared<PremiumItem>(Level(), ItemTypeName(), m_stackSize, owner);
}

void PremiumItem::SetStackCopy(int amount) { Create(0, Level(), ItemTypeName(), amount, true, Owner()); }

void PremiumItem::Delete() {
    TakeOutOfLoadout(*this);
    Item::Delete();
}

const SavedKind PremiumItem::Saved{PREMIUMTYPE,
                                   TYPEPREMIUMITEM,
                                   &NewStack<PremiumItem>,
                                   {SavedNewState(iD[0]), {ITEMSTACKSIZE, iD[1], &PremiumItem::m_stackSize}}};

// --- Resources

ResourceItem::ResourceItem(uint level, const std::string& typeName, InventoryOwner owner)
    : Storeable(level, typeName, owner) {}

engine::Shared<ResourceItem> ResourceItem::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                  InventoryOwner owner) {
    auto amount = std::make_shared<ResourceItem>(level, typeName, owner);
    amount->Store(uniqueID, validate);
    return amount;
}

engine::Shared<Item> ResourceItem::Clone(InventoryOwner owner, bool AddToInventory) const {
    if (AddToInventory) return Create(0, Level(), ItemTypeName(), true, owner);
    return std::make_shared<ResourceItem>(Level(), ItemTypeName(), owner);
}

void ResourceItem::SetNewState(bool, bool save) { Storeable::SetNewState(false, save); }

const SavedKind ResourceItem::Saved{RESOURCETYPE, TYPERESOURCE, &SavedKind::New<ResourceItem>, {SavedNewState(iD[0])}};

// --- Useables

UseableItem::UseableItem(uint level, const std::string& typeName, InventoryOwner owner)
    : Storeable(level, typeName, owner), m_useableType(Inventory::Instance().GetUsableType(typeName)) {}

engine::Shared<UseableItem> UseableItem::Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                                InventoryOwner owner) {
    auto useable = std::make_shared<UseableItem>(level, typeName, owner);
    useable->Store(uniqueID, validate);
    return useable;
}

engine::Shared<Item> UseableItem::Clone(InventoryOwner owner, bool AddToInventory) const {
    if (AddToInventory) return Create(0, Level(), ItemTypeName(), true, owner);
    return std::make_shared<UseableItem>(Level(), ItemTypeName(), owner);
}

void UseableItem::Delete() {
    const bool wasInLoadout = AssignedUniqueID != 0;
    TakeOutOfLoadout(*this);
    Item::Delete();
    const auto loadout = wasInLoadout ? Inventory::Instance().OwnLoadout() : nullptr;
    if (!loadout) return;
    for (const auto& other : Inventory::Instance().GetItemByName(ItemTypeName(), Owner()))
        if (!other->IsDeleted && other->AssignedUniqueID == 0) return loadout->EquipItem(other);
}

const SavedKind UseableItem::Saved{USEABLETYPE, TYPEUSEABLEITEM, &SavedKind::New<UseableItem>, {SavedNewState(iD[0])}};

}  // namespace tundrel
