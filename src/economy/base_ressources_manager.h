#pragma once

#include <string>

#include "data/building_tables.h"
#include "data/costs.h"
#include "data/enums.h"
#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace tundrel {

class ResourceItem;

/// The player's purse: coins, food, wood and metal up to what the storage room holds, and diamonds.
class BaseRessourcesManager : public engine::Component {
public:
    static inline engine::Ref<BaseRessourcesManager> Instance;
    using ResourceType = tundrel::ResourceType;

    static constexpr const char* SAVEGAME_KEY_PURSE = "PBP";
    static constexpr const char *ALPACACOINKEY = "Zadudo Vudar", *FOODKEY = "Food", *WOODKEY = "Wood",
                                *METALKEY = "Metal", *PREMIUMCOINKEY = "PremiumCoin";
    static constexpr int startAlpacaCoinAmount = 6000, startFoodAmount = 500, startPremiumAmount = 100;

    class Purse {
    public:
        Purse() = default;
        Purse(int diamonds, int coins, int food, int wood, int metal);  ///< without a storage room it holds just that

        int AlpacaCoins = 0, Food = 0, PremiumCoins = 0, Wood = 0, Metal = 0;

        // The most it holds at the moment; 0 while a resource is locked
        int GetAlpacaCoinLimit() { return UpdateMax(), lastSettedCoinMax; }
        int GetFoodLimit() { return UpdateMax(), lastSettedFoodMax; }
        int GetWoodLimit() { return UpdateMax(), lastSettedWoodMax; }
        int GetMetalLimit() { return UpdateMax(), lastSettedMetalMax; }
        void UpdateMax();
        void ForceUpdate();  ///< takes the capacities of the storage room's slots

        int lastSettedCoinMax = 0, lastSettedFoodMax = 0, lastSettedWoodMax = 0, lastSettedMetalMax = 0;

    private:
        int Max_AlpacaCoins = 0, Max_Food = 0;  // without a storage room, which alone has shelves for wood and metal
        uint lastCheckedStorageLevel = 0;

        BOOST_DESCRIBE_CLASS(Purse, (), (AlpacaCoins, Food, PremiumCoins, Wood, Metal), (), ())
    };
    Purse& PlayerPurse() { return m_purse; }

    /// Adds as much as finds room and answers the rest. Whoever hands out says what becomes of it: `Overflow::Note`
    /// tells the player that it is lost.
    [[nodiscard]] int Add(ResourceType kind, int amount, bool updateBarInstant = true);

    /// Adds or, below 0, spends. False when it would not fit; clampOnMax fills up to the brim instead.
    /// Spending more than there is changes nothing.
    [[nodiscard]] bool AddAlpacaCoins(int amount, bool clampOnMax, bool updateBarInstant) {
        return Change(ResourceType::AlpacaCoin, amount, clampOnMax, updateBarInstant);
    }
    [[nodiscard]] bool AddFood(int amount, bool clampOnMax, bool updateBarInstant) {
        return Change(ResourceType::Food, amount, clampOnMax, updateBarInstant);
    }
    [[nodiscard]] bool AddWood(int amount, bool clampOnMax, bool updateBarInstant) {
        return Change(ResourceType::Wood, amount, clampOnMax, updateBarInstant);
    }
    [[nodiscard]] bool AddMetal(int amount, bool clampOnMax, bool updateBarInstant) {
        return Change(ResourceType::Metal, amount, clampOnMax, updateBarInstant);
    }
    bool AddPremiumCoins(int amount, bool updateBarInstant);

    void AddResource(const ResourceItem& item);  ///< what does not fit is lost, and the player hears of it
    void RemoveResource(const ResourceItem& item);
    int GetResourceCapacity(const std::string& key);
    int GetOverallResourceProductionPerHour(const std::string& key) const;  ///< farm/rooms/types/generator_room.cpp
    void ResetPurse(bool resetData);

    // Prices: `if (!purse.Pay(cost, goods)) return UI_MessagePanel::ShowMissing(cost);`
    bool CanPay(const CostModul& cost) const;  ///< coins, food, wood, metal and wool; its diamonds are the other price
    bool FitsStorage(const CostModul& cost);   ///< else nobody can ever save up for it

    /// Takes all of it, or nothing. What is bought and goes into the purse comes with it; where it finds no room, the
    /// player is told so and nothing is taken.
    [[nodiscard]] bool Pay(const CostModul& cost, const CostModul& goods = {});

    // What things cost, in resources and in diamonds
    CostModul GetCost(const BuildingInfoData& row, int combinedCount, bool justPayDiamonds, bool isOffice) const;
    void ApplyCostModul(const CostModul& cost);  ///< pays; whether it can is asked before
    int GetPremiumCost(ResourceType type, int value) const;
    int GetPremiumCostForFillUpDifference(ResourceType type, int valueToFill, bool justPayDiamonds) const;
    int PremiumTimeCost(int seconds) const;
    int PremiumBuildingTimeCost(int seconds, bool isOffice) const;
    static bool IsTutorialFree();  ///< time costs nothing now
    bool CanPurchaseWithPremium(int cost) const { return m_purse.PremiumCoins >= cost; }
    [[nodiscard]] bool Purchase_WithPremium(int cost, const CostModul& goods = {});  ///< the same for diamonds

    static std::string RessourceFormating(int amount);  ///< "1 234 567"
    static std::string GetRessourceType(int type) { return MapResourceEnumToItemTypeName(ResourceType(type)); }
    static std::string MapResourceEnumToItemTypeName(ResourceType type);

private:
    void Created() override;
    void CheckIventory();  // older games kept resources as items
    bool Change(ResourceType kind, int amount, bool clampOnMax, bool updateBarInstant);
    bool HasRoomFor(const CostModul& goods);  ///< says so where there is none
    void Exchange(const CostModul& cost, const CostModul& goods);
    void Save();

    Purse m_purse;
};

}  // namespace tundrel
