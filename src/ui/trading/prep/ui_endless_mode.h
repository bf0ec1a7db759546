#pragma once

#include <memory>
#include <vector>

#include "engine/ui/scroll_view.h"
#include "framework/ui_panel.h"
#include "trading/data/endless_save.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/trading/prep/bus_reward_element.h"
#include "ui/trading/team_column.h"

namespace tundrel {

class TradingSequence;

/// Before the bus rush: the team, the tickets, and what this week's buses bring.
class UI_EndlessMode : public UIPanel {
public:
    void Init();
    void StartMode();
    void RefillOpen();
    void ClaimElement(int selectedID);

private:
    void Shown() override;
    void Hidden() override;
    void Frame() override;

    void updatePlayerState();
    void UpdateTicker();
    bool BeginWeekIfDue();
    void SetupReward();
    void ScrollTo(const BusRewardElement& row);
    void Begin();

    EndlessSave endlessSave;
    std::shared_ptr<TradingSequence> m_mission;
    float updateTicker = 0;
    bool m_hasStarted = false;  // once for each time it is shown: the ticket is paid once
    std::vector<engine::Ref<BusRewardElement>> m_busRewardElements;

    engine::Ref<engine::Text> m_ticketCount, m_timeTicker, m_weeklyTimeTicker, m_weeklyWaveTicker,
        playerBoothPowerEstimate;
    engine::Ref<engine::Object> AddButton, BusRewardElementPrefab;
    engine::Ref<engine::ScrollView> m_scrollView;
    engine::Ref<TeamColumn> PlayerTransform;
    std::vector<engine::Ref<CharacterStage>> m_playerFigures;  // an alpaca and a worker

    BOOST_DESCRIBE_CLASS(UI_EndlessMode, (UIPanel), (), (),
                         (m_ticketCount, m_timeTicker, m_weeklyTimeTicker, m_weeklyWaveTicker, playerBoothPowerEstimate,
                          AddButton, BusRewardElementPrefab, m_scrollView, PlayerTransform, m_playerFigures))
};

}  // namespace tundrel
