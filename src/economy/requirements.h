#pragma once

#include <string>
#include <utility>

namespace tundrel {

/// Something that the next headquarters level asks for, as a line for the player.
struct BaseUpgradeRequirement {
    virtual ~BaseUpgradeRequirement() = default;
    virtual std::string ToString() const = 0;
};

struct MissionRequirement : BaseUpgradeRequirement {
    int Biom, Level;  // from 0
    MissionRequirement(int biom, int level) : Biom(biom), Level(level) {}
    std::string ToString() const override;
};

struct ProductLevelRequirement : BaseUpgradeRequirement {
    int ProductLevel;
    explicit ProductLevelRequirement(int level) : ProductLevel(level) {}
    std::string ToString() const override;
};

struct AlpacaTradeshowSkillRequirement : BaseUpgradeRequirement {
    int AlpacaTradeshowSkill;
    explicit AlpacaTradeshowSkillRequirement(int skill) : AlpacaTradeshowSkill(skill) {}
    std::string ToString() const override;
};

struct AlpacaAmountRequirement : BaseUpgradeRequirement {
    int AlpacaAmount;
    explicit AlpacaAmountRequirement(int amount) : AlpacaAmount(amount) {}
    std::string ToString() const override;
};

struct ConstructBuildingRequirement : BaseUpgradeRequirement {
    std::string BuildingType;
    int Count;
    ConstructBuildingRequirement(std::string type, int count) : BuildingType(std::move(type)), Count(count) {}
    std::string ToString() const override;
};

struct UpgradeBuildingRequirement : BaseUpgradeRequirement {
    std::string BuildingType;
    int Level;
    bool MultiRoomUpgrade;
    UpgradeBuildingRequirement(std::string type, int level, bool many)
        : BuildingType(std::move(type)), Level(level), MultiRoomUpgrade(many) {}
    std::string ToString() const override;
};

}  // namespace tundrel
