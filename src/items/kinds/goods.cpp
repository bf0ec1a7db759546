#include "items/kinds/goods.h"

#include <algorithm>
#include <string_view>

#include "items/inventory.h"
#include "items/kinds/stored_text.h"
#include "items/kinds/useables_loadout.h"

namespace tundrel {

namespace {

const Item::Kind rawMaterials{Item::RAWMATERIALTYPE, Item::TYPERAWMATERIAL, &RawMaterial::Read, &RawMaterial::Read};
const Item::Kind premiumItems{Item::PREMIUMTYPE, Item::TYPEPREMIUMITEM, &PremiumItem::Read, &PremiumItem::Read};
const Item::Kind resources{Item::RESOURCETYPE, Item::TYPERESOURCE, &ResourceItem::Read, &ResourceItem::Read};
const Item::Kind useables{Item::USEABLETYPE, Item::TYPEUSEABLEITEM, &UseableItem::Read, &UseableItem::Read};

struct TypeRarity {
    std::string_view type;
    Rarity rarity;
};
constexpr TypeRarity Rarities[] = {
    {"OddFleece", Rarity::uncommon},     {"OddParts", Rarity::uncommon},     {"CuriousFleece", Rarity::uncommon},
    {"CuriousParts", Rarity::uncommon},  {"NoteworthyFleece", Rarity::rare}, {"NoteworthyParts", Rarity::rare},
    {"OutstandingFleece", Rarity::epic}, {"OutstandingParts", Rarity::epic}, {"UniqueFleece", Rarity::legendary},
    {"UniqueParts", Rarity::legendary},  {"Premiumphone", Rarity::epic},     {"PowerBonbon", Rarity::rare},
};

Rarity RarityOf(const std::string& typeName) {
    const auto* known = std::ranges::find(Rarities, typeName, &TypeRarity::type);
    return known == std::end(Rarities) ? Rarity::common : known->rarity;
}

engine::Shared<UseablesLoadout> Loadout() {
    return engine::Cast<UseablesLoadout>(Inventory::Instance().GetFirstItem("UseablesLoadout"));
}

void TakeOutOfLoadout(Item& item) {
    if (item.AssignedUniqueID == 0) return;
    if (const auto loadout = Loadout()) loadout->UnequipItem(item.shared_from_this());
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

std::vector<std::string> RawMaterial::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPERAWMATERIAL));
    if (m_customview) pairs.push_back(Pair(LOOKSTATSID, GetStatID()));
    pairs.push_back(Pair(ITEMNEWSTATE, GetNewState()));
    pairs.push_back(Pair(ITEMSTACKSIZE, m_stackSize));
    return pairs;
}

IBM RawMaterial::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = RAWMATERIALTYPE;
    record.iD = {GetStatID(), GetNewState(), m_stackSize};
    return record;
}

engine::Shared<Item> RawMaterial::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    std::optional<tundrel::Customview> look;
    if (!GetValue(LOOKSTATSID, pairs).empty()) look = tundrel::Customview{GetValue<uint>(LOOKSTATSID, pairs)};
    auto stack = Create(saved.uniqueID, saved.level, saved.typeName, GetValue<int>(ITEMSTACKSIZE, pairs), false, look,
                        saved.owner);
    stack->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    stack->SetNewState(GetValue<int>(ITEMNEWSTATE, pairs) == 1, false);
    return stack;
}

engine::Shared<Item> RawMaterial::Read(const IBM& record, const std::string& typeName, bool) {
    std::optional<tundrel::Customview> look;
    if (record.Int(0) != 0) look = tundrel::Customview{uint(record.Int(0))};
    auto stack = Create(record.UI, record.L, typeName, record.Int(2), false, look, record.O);
    stack->AssignedUniqueID = record.AI;
    stack->SetNewState(record.Int(1) == 1, false);
    return stack;
}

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

std::vector<std::string> PremiumItem::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEPREMIUMITEM));
    pairs.push_back(Pair(ITEMNEWSTATE, GetNewState()));
    pairs.push_back(Pair(ITEMSTACKSIZE, m_stackSize));
    return pairs;
}

IBM PremiumItem::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = PREMIUMTYPE;
    record.iD = {GetNewState(), m_stackSize};
    return record;
}

engine::Shared<Item> PremiumItem::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto stack =
        Create(saved.uniqueID, saved.level, saved.typeName, GetValue<int>(ITEMSTACKSIZE, pairs), false, saved.owner);
    stack->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    stack->SetNewState(GetValue<int>(ITEMNEWSTATE, pairs) == 1, false);
    return stack;
}

engine::Shared<Item> PremiumItem::Read(const IBM& record, const std::string& typeName, bool) {
    auto stack = Create(record.UI, record.L, typeName, record.Int(1), false, record.O);
    stack->AssignedUniqueID = record.AI;
    stack->SetNewState(record.Int(0) == 1, false);
    return stack;
}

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

std::vector<std::string> ResourceItem::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPERESOURCE));
    pairs.push_back(Pair(ITEMNEWSTATE, GetNewState()));
    return pairs;
}

IBM ResourceItem::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = RESOURCETYPE;
    record.iD = {GetNewState()};
    return record;
}

engine::Shared<Item> ResourceItem::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto amount = Create(saved.uniqueID, saved.level, saved.typeName, false, saved.owner);
    amount->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    return amount;
}

engine::Shared<Item> ResourceItem::Read(const IBM& record, const std::string& typeName, bool) {
    auto amount = Create(record.UI, record.L, typeName, false, record.O);
    amount->AssignedUniqueID = record.AI;
    return amount;
}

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
    const auto loadout = wasInLoadout ? Loadout() : nullptr;
    if (!loadout) return;
    for (const auto& other : Inventory::Instance().GetItemByName(ItemTypeName(), Owner()))
        if (!other->IsDeleted && other->AssignedUniqueID == 0) return loadout->EquipItem(other);
}

std::vector<std::string> UseableItem::ItemToPairs() const {
    auto pairs = Item::ItemToPairs();
    pairs.push_back(Pair(ITEMTYPE, TYPEUSEABLEITEM));
    pairs.push_back(Pair(ITEMNEWSTATE, GetNewState()));
    return pairs;
}

IBM UseableItem::GetIBM() const {
    IBM record = Item::GetIBM();
    record.IT = USEABLETYPE;
    record.iD = {GetNewState()};
    return record;
}

engine::Shared<Item> UseableItem::Read(const ItemInfo& pairs) {
    const stored::Head saved(pairs);
    auto useable = Create(saved.uniqueID, saved.level, saved.typeName, false, saved.owner);
    useable->AssignedUniqueID = GetValue<uint>(ASSIGNEDUNIQUEID, pairs);
    useable->SetNewState(GetValue<int>(ITEMNEWSTATE, pairs) == 1, false);
    return useable;
}

engine::Shared<Item> UseableItem::Read(const IBM& record, const std::string& typeName, bool) {
    auto useable = Create(record.UI, record.L, typeName, false, record.O);
    useable->AssignedUniqueID = record.AI;
    useable->SetNewState(record.Int(0) == 1, false);
    return useable;
}

}  // namespace tundrel
