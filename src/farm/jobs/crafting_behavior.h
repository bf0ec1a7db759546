#pragma once

#include <boost/describe.hpp>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/event_bus.h"
#include "core/serializable_dictionary.h"
#include "data/crafting_tables.h"
#include "data/ids.h"
#include "engine/scene/component.h"
#include "items/look.h"

namespace tundrel {

class RawMaterial;

/// An ingredient that was taken when the work began.
struct CraftingLink {
    tundrel::MaterialData materialData;
    Customview itemStats;
    std::string ItemType;
    uint Level = 0;  // of a resource: the amount
    int count = 0;
    int Rtype = 0;  // 0 from the inventory, 1 from the purse
};
BOOST_DESCRIBE_STRUCT(CraftingLink, (), (materialData, itemStats, ItemType, Level, count, Rtype))

/// What one job eats and gives.
struct CraftingData {
    enum class Kind : int { Recipe, Useable, Decoration, Yarn };

    uint UniqueRoomID = 0, ItemUniqueID = 0;
    std::vector<CraftingLink> craftLinks;
    std::string ItemToCraft;  // of a decoration: the place it goes to
    int CraftedAmount = 0;
    Customview statComponent;
    uint AVGLevel = 0;
    Rarity resultRarity{};
    Kind CraftingType{};
};
BOOST_DESCRIBE_STRUCT(CraftingData, (),
                      (UniqueRoomID, ItemUniqueID, craftLinks, ItemToCraft, CraftedAmount, statComponent, AVGLevel,
                       resultRarity, CraftingType))

struct CraftingProcess {
    SerializableDictionary<uint, std::vector<CraftingData>> craftingDatas;  // by the id of the room's item
};
BOOST_DESCRIBE_STRUCT(CraftingProcess, (), (craftingDatas))

/// Takes ingredients, hands out what was made of them, and gives them back when the work is called off. How long it
/// takes is a job of the room.
class CraftingBehavior : public engine::Component {
public:
    static inline engine::Ref<CraftingBehavior> Instance;
    static constexpr const char* CRAFTINGPROCESSKEY = "CPK";

    int GetCraftedAmountByID(UniqueId room, int completed) const;
    const CraftingData* GetCraftingByID(UniqueId room, int index) const;
    int GetProductRecipieLevel(const std::string& product) const;
    bool RecipieIsOnRoomMax(const std::string& product, const std::string& roomType, uint roomLevel) const;

    static engine::Shared<RawMaterial> SpawnRawmaterial(uint level, const std::string& type, int count,
                                                        const Customview& look);

    void SwitchRoomID(const std::vector<std::pair<uint, uint>>& oldAndNew);  ///< rooms that were built anew elsewhere
    void ValidateProcesses();
    void ResetCrafting(bool resetData);

private:
    void Created() override;
    void Craft(const EventArgs& job);
    void CompleteCrafting(const EventArgs& rooms);
    void CompleteCraftingByID(const EventArgs& place);
    void InterruptCrafting(const EventArgs& place);
    std::optional<CraftingData> TakeOut(uint room, int index);
    bool EmptyWrongSlots();
    std::vector<uint> LooksInUse() const;
    void Save();

    CraftingProcess m_process;
};

}  // namespace tundrel
