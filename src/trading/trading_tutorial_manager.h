#pragma once

#include <utility>
#include <vector>

#include "core/lessons.h"
#include "engine/scene/component.h"
#include "game/game_data_manager.h"
#include "trading/data/trading_sequence.h"

namespace tundrel {

/// Knows which lesson a match has, and begins it when its moment has come. There is one in a match at most.
class TradingTutorialManager : public engine::Component {
public:
    static engine::Ref<TradingTutorialManager> Instance;

    static constexpr int FIRSTCOMBATTUTORIALIDX = 200, PREMIUMUSEABLETUTORIALIDX = 201, ENDLESSMODETUTORIALIDX = 202,
                         TALENTMODETUTORIALIDX = 203, REYNHOLMTTRADEPOWERTUTORIALIDX = 204;
    /// Land and market, both counted from 1.
    static constexpr std::pair<int, int> FirstCombatTriggerMission{1, 1}, ReynholmTradePowerTriggerMission{1, 4},
        PremiumUseableTriggerMission{2, 3}, EndlessModeTriggerMission{3, 2};

    enum Place { None = -1, FirstMatch, Megaphone, BusRush, DuckPond, FirstMegaphone, FirstTreats };
    /// What Trading::triggerTutorial begins with, where the player has brought these tricks.
    static Place ChooseFor(TradingType type, const std::vector<TradingUseableElement>& tricks = {});
    void TriggerTradingTutorial(int tutorialIndex);
    bool IsRunning() const { return m_hasTaught; }  ///< until the match is left

private:
    void Created() override;
    bool m_hasTaught = false;
    BOOST_DESCRIBE_CLASS(TradingTutorialManager, (engine::Component), (), (), ())
};

}  // namespace tundrel
