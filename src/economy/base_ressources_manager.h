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
    static engine::Ref<BaseRessourcesManager> Instance;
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

    private:
        int Max_AlpacaCoins = 0, Max_Food = 0, Max_Wood = 0, Max_Metal = 0;  // without a storage room
        int lastSettedCoinMax = 0, lastSettedFoodMax = 0, lastSettedWoodMax = 0, lastSettedMetalMax = 0;
        uint lastCheckedStorageLevel = 0;

        BOOST_DESCRIBE_CLASS(Purse, (), (AlpacaCoins, Food, PremiumCoins, Wood, Metal), (), ())
    };
    Purse& PlayerPurse() { return m_purse; }

    /// Adds or, below 0, spends. False when it would not fit; clampOnMax fills up to the brim instead.
    /// Spending more than there is changes nothing.
    bool AddAlpacaCoins(int amount, bool clampOnMax, bool updateBarInstant);
    bool AddFood(int amount, bool clampOnMax, bool updateBarInstant);
    bool AddWood(int amount, bool clampOnMax, bool updateBarInstant);
    bool AddMetal(int amount, bool clampOnMax, bool updateBarInstant);
    bool AddPremiumCoins(int amount, bool updateBarInstant);
    // A share of what the storage room holds
    bool AddAlpacaCoinsPercent(float percent) {
        return AddAlpacaCoins(ShareOf(ALPACACOINKEY, m_purse.AlpacaCoins, percent), false, true);
    }
    bool AddFoodPercent(float percent) { return AddFood(ShareOf(FOODKEY, m_purse.Food, percent), false, true); }
    bool AddWoodPercent(float percent) { return AddWood(ShareOf(WOODKEY, m_purse.Wood, percent), false, true); }
    bool AddMetalPercent(float percent) { return AddMetal(ShareOf(METALKEY, m_purse.Metal, percent), false, true); }

    void AddResource(const ResourceItem& item);  ///< what does not fit is lost
    void RemoveResource(const ResourceItem& item);
    int GetResourceCapacity(const std::string& key);
    int GetOverallResourceProductionPerHour(const std::string& key) const;
    void ResetPurse(bool resetData);

    // Prices. Ask before anything is handed out: `if (!purse.Pay(cost)) return ShowWhatIsMissing(cost);`
    bool CanPay(const CostModul& cost) const;  ///< coins, food, wood, metal and wool; its diamonds are the other price
    bool Pay(const CostModul& cost);           ///< takes all of it, or nothing

    // What things cost, in resources and in diamonds
    CostModul GetCost(const BuildingInfoData& row, int combinedCount, bool justPayDiamonds, bool isOffice) const;
    void ApplyCostModul(const CostModul& cost);  ///< pays; whether it can is asked before
    int GetPremiumCost(ResourceType type, int value) const;
    int GetPremiumCostForFillUpDifference(ResourceType type, int valueToFill, bool justPayDiamonds) const;
    int PremiumTimeCost(int seconds) const;
    int PremiumBuildingTimeCost(int seconds, bool isOffice) const;
    static bool IsTutorialFree();  ///< time costs nothing now
    bool CanPurchaseWithPremium(int cost) const { return m_purse.PremiumCoins >= cost; }
    bool Purchase_WithPremium(int cost);

    static std::string RessourceFormating(int amount);  ///< "1 234 567"
    static std::string GetRessourceType(int type) { return MapResourceEnumToItemTypeName(ResourceType(type)); }
    static std::string MapResourceEnumToItemTypeName(ResourceType type);

private:
    void Created() override;
    void CheckIventory();  // older games kept resources as items
    bool Add(int Purse::* value, int (Purse::*limit)(), const char* key, int amount, bool clamp, bool updateBar);
    int ShareOf(const char* key, int held, float percent);  ///< as far as there is room
    void Save();

    Purse m_purse;
};

}  // namespace tundrel
