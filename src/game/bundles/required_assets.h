#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace tundrel {

class BundleCatalogue;

/// Which assets the player will soon need and does not have yet, each followed by the category whose list names it.
/// The backend client downloads them.
class RequiredAssets {
public:
    explicit RequiredAssets(const BundleCatalogue& catalogue) : m_catalogue(catalogue) {}

    std::vector<std::string> ByStyle(bool forceDownloadInit) const;  ///< the chosen skins, or all that may be bought
    std::vector<std::string> ByBiom() const;                         ///< of all areas up to the one that comes next
    std::vector<std::string> OfBiom(int biomIndex) const;
    std::vector<std::string> EndlessMode() const;
    std::vector<std::string> TalentMode() const;
    std::vector<std::string> Hike() const;

    /// What the missions of an area bring to the screen.
    struct MissionAssets {
        std::string environment;
        std::vector<std::string> gear, customers;
    };
    /// Empty until somebody has read the missions, as the world map does: the farm opens without them.
    static inline std::function<MissionAssets(int biomIndex)> OfMissions;

    /// The area the player works in; two thirds of its missions open the next one.
    static int ReachedBiom(std::pair<int, int> highestLevel, int missionsOfBiom, int lastBiom);

private:
    bool IsMissing(const std::string& bundle) const;
    /// The names whose bundle is missing, then once the category if there were any.
    void AddMissing(std::vector<std::string>& list, const std::vector<std::string>& names,
                    const std::string& category) const;

    const BundleCatalogue& m_catalogue;
};

}  // namespace tundrel
