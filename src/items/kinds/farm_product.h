#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "items/kinds/gear.h"

namespace tundrel {

class Worker;

/// Something made of wool. Workers wear it in a match.
class FarmProduct : public Gear, public ICustomviewed {
public:
    static constexpr std::string_view BlanketKey = "Blanket", CoatKey = "Coat", GlovesKey = "Gloves", HatKey = "Hat",
                                      PillowKey = "Pillow", PlushyKey = "Plushy", PulloverKey = "Pullover",
                                      ScarfKey = "Scarf", SocksKey = "Socks";

    FarmProduct(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<FarmProduct> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                              std::optional<Customview> look, InventoryOwner owner);

    int CurrentUpgradeStep = 0;  // on the way to its next level

    int GetStatID() const override;
    std::optional<tundrel::Customview> GetCustomView() const override { return m_customview; }
    void SetStats(const tundrel::Customview& look) { m_customview = look; }

    bool CheckItemImprovementOnSlot(const EquippedItems& equipment, uint playerLevel,
                                    int ownerAttraction) const override;
    int PowerInEquipment(const Worker& worker, uint playerLevel) const;
    int GetCompareValue() const;
    int CompareTo(const Item* other) const override;

    bool CanSalvage() const override;
    SalvageResult GetSalvageResult() const;
    void SalvageObject() override;
    std::vector<engine::Shared<Item>> GetSalvageResultItems() override;

    static const SavedKind Saved;

private:
    std::optional<tundrel::Customview> m_customview;
};

}  // namespace tundrel
