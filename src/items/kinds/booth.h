#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "items/item.h"
#include "items/spawnable.h"

namespace engine {
class Animator;
}

namespace tundrel {

class Alpaca;
class Building;
class Worker;

/// The trading booth, dressed with decorations. Its people stand in the room "BoothShowcase".
class Booth : public Item, public Spawnable, public IEquippable {
public:
    static constexpr std::string_view BOOTH_KEY = "Booth";
    static constexpr float GoldenMultiplier = 1.1f;

    Booth(uint level, const std::string& typeName, InventoryOwner owner);
    static engine::Shared<Booth> Create(uint uniqueID, uint level, const std::string& typeName, bool validate,
                                        InventoryOwner owner);

    EquippedItems& Equipment() override { return m_Equipment; }
    const EquippedItems& Equipment() const { return m_Equipment; }
    void SetEquipment(EquippedItems equipment) { m_Equipment = std::move(equipment); }
    void EquipItem(const engine::Shared<Item>& item) override;
    void UnequipItem(const engine::Shared<Item>& item) override;
    void UnequipItem(uint uniqueID);
    std::vector<engine::Shared<Item>> GetEquippedItem() const;
    engine::Shared<Item> GetEquippedItem(int index) const;
    std::vector<CombatStat> GetEquippedCombatStats() const;
    uint TradingPowerLevel() const override;  ///< the mean level of its pieces
    bool IsGolden() const;
    engine::Ref<engine::Animator> GetBoothAnimator() const;  ///< of the stand, or of the bare booth

    static engine::Shared<Building> GetShowcase();
    static int GetMaxAlpacaSlots();  ///< of the showcase: farm/rooms/types/booth_showcase_room.cpp
    static int GetMaxWorkerSlots();
    static std::vector<engine::Shared<Alpaca>> GetBoothAlpaca();
    static std::vector<engine::Shared<Worker>> GetBoothWorker();

    void Delete() override;
    static const SavedKind Saved;

private:
    engine::Shared<Item> Stand() const;  // what lies in its first slot, none without one

    EquippedItems m_Equipment;
};

}  // namespace tundrel
