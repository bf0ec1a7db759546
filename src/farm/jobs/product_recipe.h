#pragma once

#include <string>
#include <vector>

#include "data/combat_stat.h"
#include "engine/base/shared.h"

namespace tundrel {

class Building;
class FarmProduct;
struct LookStats;

/// A product that a workshop makes better and better. Five steps of wool and yarn, or diamonds for what is left of
/// them, make a first piece of the next level; the workshop says how far that goes. The steps belong to the recipe and
/// stay when the player leaves.
class ProductRecipe {
public:
    static constexpr int StepCount = 5;

    ProductRecipe(std::string product, const engine::Shared<Building>& workshop);

    // Not every recipe is known from the start
    bool IsKnown() const;
    bool CanUnlock() const;
    static std::string MarketBefore(const std::string& product);  ///< a line about the one that must be won first
    std::string Requirement() const;                              ///< what opens it, as a line for the player
    engine::Shared<FarmProduct> Unlock() const;  ///< costs nothing and gives a first piece; none if it can't be yet

    void Learn() const;                              ///< without a first piece
    void SetFirstLook(const LookStats& look) const;  ///< of the very first piece that is made, else it is drawn

    uint Level() const;  ///< of the best piece so far
    uint LevelCap() const;
    bool HasReachedCap() const { return Level() >= LevelCap(); }
    int Steps() const;
    engine::Shared<FarmProduct> Next() const;  ///< the piece that is being made
    std::vector<CombatStat> Stats(uint level) const;

    // What the next step takes, and all that are left in diamonds
    int Wool() const { return Cost("Wool"); }
    int Yarn() const { return Cost("Yarn"); }
    int Diamonds() const;

    /// Pays and goes on: false when something is missing, and nothing has changed then. A level that is full is ended
    /// with the call; its first piece is then in the result.
    struct Progress {
        bool isPaid = false;
        engine::Shared<FarmProduct> product;
    };
    Progress FillStep() const;
    Progress FillAll() const;
    Progress FillForFree() const { return IsKnown() ? Complete(StepCount - Steps(), 0) : Progress{}; }

private:
    engine::Shared<FarmProduct> Record() const;  ///< the level that was reached
    int Cost(const char* material) const;
    Progress Complete(int steps, int diamonds) const;

    std::string m_product;
    engine::Shared<Building> m_workshop;
};

}  // namespace tundrel
