#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "data/enums.h"
#include "engine/base/shared.h"
#include "items/save_records.h"

namespace tundrel {

class SavedKind;

/// Everything a player can own. The constructor makes a thing to look at; a kind's Create puts it into the inventory.
class Item : public std::enable_shared_from_this<Item> {
public:
    Item(uint level, std::string typeName, InventoryOwner owner);
    virtual ~Item() = default;
    Item(const Item&) = delete;

    uint Level() const { return m_level; }  ///< of resources: the amount
    const std::string& ItemTypeName() const { return m_itemTypeName; }
    InventoryOwner Owner() const { return m_owner; }
    uint UniqueID = 0;          // 0 until the inventory hands one out
    uint AssignedUniqueID = 0;  // the item that wears or holds this one, 0 = free
    bool IsDeleted = false;
    std::string overwritingInfo;  // shown in place of level or amount; not saved

    template <class Kind>
    engine::Shared<Kind> As() {
        return engine::Cast<Kind>(shared_from_this());
    }

    void ApplyToInventory();
    void ChangeOwner(InventoryOwner newOwner, bool save);

    virtual void ChangeLevel(uint newLevel);
    virtual void Delete();
    virtual uint TradingPowerLevel() const { return 1; }
    virtual engine::Shared<Item> Clone(InventoryOwner owner, bool AddToInventory) const { return nullptr; }

    // Saved games: a kind's values stand in its SavedKind. What cannot be read gives none; Inventory keeps its record.
    std::vector<std::string> ItemToPairs() const;
    IBM GetIBM() const;
    static engine::Shared<Item> InitItem(const ItemInfo& info);
    static engine::Shared<Item> ShortInitItem(const IBM& record, bool rerollViewStat);
    static std::string GetValue(std::string_view key, const ItemInfo& info);  ///< "" when missing
    static std::string GetValue(std::string_view key, const IBM& record);
    template <class T>
    static T GetValue(std::string_view key, const ItemInfo& info);  ///< bool, int or uint

    // Kind numbers of compact records
    static constexpr int BUILDINGTYPE = 1, DECORATIONGTYPE = 2, LOOTBOXTYPE = 3, ALPACATYPE = 4, RAWMATERIALTYPE = 5,
                         PREMIUMTYPE = 6, FARMPRODUCTTYPE = 7, ALPACAACCESSFARMPRODUCTTYPE = 8, BOOTHTYPE = 9,
                         WORKERTYPE = 10, RESOURCETYPE = 11, USEABLETYPE = 12, USEABLELOADOUTTYPE = 13, PETSTYPE = 14;

    // Kind tags of pairs
    static constexpr std::string_view TYPEBUILDING = "TB", TYPEBOOTHDECORATION = "TBD", TYPELOOTBOX = "LB",
                                      TYPEALPACA = "TA", TYPERAWMATERIAL = "TR", TYPEPREMIUMITEM = "PREI",
                                      TYPEPRODUCT = "TP", TYPEALPACAACCESS = "AASL", TYPEBOOTH = "TO",
                                      TYPEWORKER = "TW", TYPERESOURCE = "TRES", TYPEUSEABLEITEM = "TUI",
                                      TYPEUSEABLESLOADOUT = "ULO", TYPEPETS = "PTI", TYPEGENERICITEM = "TGUI";

    // Keys of pairs
    static constexpr std::string_view UNIQUEID = "UID", ASSIGNEDUNIQUEID = "AUID", ITEMTYPE = "T", ITEMLEVEL = "L",
                                      ITEMOWNER = "O", ITEMNAME = "N", ITEMSTACKSIZE = "SS", LOOKSTATSID = "LID",
                                      GRIDID = "GID", GRIDINDEX = "GIDX", VIEWNAME = "VN", BUILDINGSTATE = "BST",
                                      BUILDINGINFORMATION = "BRID", BUILDINGINFORMATION_OLD = "BID",
                                      INTANTGROWUP = "IGST", EQUIPPMENTSLOTS = "EQSLOT", COMBATSTATS = "AC",
                                      SKILLLEVEL = "SLK", SKILLLEVEL_OLD = "SKL", HUMANSKINNING = "HSK",
                                      ITEMSTATS_OLD = "ST", EFFECTKEY = "EK", ITEMRARITY = "IR", ITEMNEWSTATE = "INS",
                                      ITEMPOWER = "IPOW";

    // Separators: key and value, parts of a record, information, lists of numbers
    static constexpr char sep = '|', subDatasep = '*', Infosep = '#', Datasep = '-';

    // Very old games stored each letter a few places further in the alphabet.
    static constexpr char16_t CONVERTVALUE = 7;
    static inline bool isConverted = false;  ///< the save that is being read is one of theirs
    static std::string TurnBack(std::string_view text);

    static inline std::vector<uint> removedInBooth;  // pieces that could not be restored while a booth held them

protected:
    static void Count(const std::string& key, int change);  ///< in the statistics, where somebody keeps them

    /// Enters the inventory: a new item gets an id there, a restored one keeps the given one. False, and a line in the
    /// log, when its type is unknown; it stays outside then.
    bool Store(uint uniqueID, bool validate);

    friend class Inventory;
    friend class SavedKind;
    uint m_level;
    std::string m_itemTypeName;
    InventoryOwner m_owner;
};

template <>
bool Item::GetValue<bool>(std::string_view key, const ItemInfo& info);
template <>
int Item::GetValue<int>(std::string_view key, const ItemInfo& info);
template <>
uint Item::GetValue<uint>(std::string_view key, const ItemInfo& info);

}  // namespace tundrel
