#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/component.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

/// A bundle that a scene needs.
struct BundleRefID {
    std::string ElementName, SearchPath, AssetBundleName;
};
BOOST_DESCRIBE_STRUCT(BundleRefID, (), (ElementName, SearchPath, AssetBundleName))

struct TradingLevel {
    std::shared_ptr<tundrel::TradingSequence> TradingSequence;
    bool ByHand = false;  ///< a designer has changed it: ./play --scene Tools
};
BOOST_DESCRIBE_STRUCT(TradingLevel, (), (TradingSequence, ByHand))

/// An area of the map with its missions in order.
struct TradingBiom {
    std::string BiomName;
    std::vector<BundleRefID> TradingBundle;
    std::vector<TradingLevel> tradingLevel;

    std::string Environment() const;  ///< the bundle of its scenery
};
BOOST_DESCRIBE_STRUCT(TradingBiom, (), (BiomName, TradingBundle, tradingLevel))

/// Knows all missions, and leads into a match and out of it.
class TradingLoadingManager : public engine::Component {
public:
    static inline engine::Ref<TradingLoadingManager> Instance;

    /// Areas and missions count from 0. They are read when somebody asks for the first time.
    static std::vector<TradingBiom>& TradingBioms();
    static std::shared_ptr<TradingSequence> Mission(int biomIdx, int mission);  ///< none outside the table
    static int GetCurrentMissionPower();                                        ///< of the rival in the last won one
    static bool IsBossLevel(int biomIdx, int mission) {
        return TradingBioms().at(biomIdx).tradingLevel.at(mission).TradingSequence->IsBossMission();
    }

    static inline std::pair<int, int> PlayedReplay{-1, -1};  ///< area and mission of the daily match that is played

    /// To this match. With biome -1: -1 the match that the caller has prepared, -2 a visited farm, -3 home.
    void LoadLevel(int biomID, int levelID);

private:
    void Created() override { Instance = this; }
    void Started() override;
    void StartLoading();

    std::string m_loadedLvl;
    bool isLoading = false;
};

}  // namespace tundrel
