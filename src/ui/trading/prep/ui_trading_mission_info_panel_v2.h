#pragma once

#include <map>
#include <memory>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "game/game_data_manager.h"
#include "trading/data/trading_loading_manager.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/trading/reward_row.h"
#include "ui/trading/team_column.h"
#include "ui/trading/ui_trend_icon_button.h"

namespace tundrel {

enum class HintType : int;

/// Before a match: who stands against whom, what the guests like, what there is to win, and one button. The match is
/// played with the team that was seen here last.
class UI_TradingMissionInfoPanel_v2 : public UIPanel {
public:
    static constexpr int MAX_PLAYER_TEAM_SLOT_AMOUNT = 5;

    void setTradingMissionInfo(int biomIdx, int levelIdx, const TradingLevel& tradingLevel);
    void setTradingInfo();  ///< one of the daily matches

    void onStartButtonClick();
    void SendDataOnClose();
    void ShowTrendIconUI();
    void ExplainOurPower();
    void ExplainTheirPower();
    void CloseUseableInvetory();

protected:
    // What the older bills do in their own way
    virtual bool HasTools() const { return true; }
    virtual void AskForFood(int cost);
    virtual void ExplainTrend(const std::string& title, const std::string& words) const;
    virtual void OfferHelp() const;
    static void HelpLoser(HintType hint);  ///< who won the last time needs no help

private:
    void Shown() override;
    void Hidden() override;
    void LateFrame() override;

    void Fill(TradingType type, std::shared_ptr<TradingSequence> mission, const std::string& name, bool showsReward);
    void ShowFoodCost();
    void updatePlayerState();
    void ShowTeams();
    void setTrendAffinity();
    void ShowHelp();
    int EasedPercent() const;  ///< of the rival
    void setupUseableButtons();
    void ClickOnEquipmentSlot();
    std::map<std::string, int> WhatFindsNoRoom() const;
    void StartMission();
    void TrackDataForStart() const;
    static void ClearRivals();

    std::shared_ptr<TradingSequence> m_mission;
    std::vector<RewardLine> m_rewards;
    int m_currentBiomIdx = 0, m_currentLevelIdx = 0;
    bool m_hasStarted = false;  // once for each time it is shown: the food is paid once

    engine::Ref<engine::Text> MissionName, FoodCost, m_trendText_Player, m_trendText_Enemy, playerBoothPowerEstimate,
        enemyBoothPowerEstimate, m_trendName;
    engine::Ref<UI_TrendIconButton> m_UITrendIconButton;
    engine::Ref<TeamColumn> PlayerTransform, EnemyTransform;
    engine::Ref<RewardRow> reward_pickMaterial;
    engine::Ref<engine::Object> TrendPanel, m_won, m_useables, m_bill, m_smallInventoryBehavior, m_rivalHelp, m_rest;
    std::vector<engine::Ref<engine::Object>> m_useableSlots;
    std::vector<engine::Ref<CharacterStage>> m_playerFigures, m_enemyFigures;  // an alpaca and a worker

    BOOST_DESCRIBE_CLASS(UI_TradingMissionInfoPanel_v2, (UIPanel), (), (),
                         (MissionName, FoodCost, m_trendText_Player, m_trendText_Enemy, playerBoothPowerEstimate,
                          enemyBoothPowerEstimate, m_UITrendIconButton, PlayerTransform, EnemyTransform,
                          reward_pickMaterial, TrendPanel, m_won, m_useables, m_bill, m_smallInventoryBehavior,
                          m_trendName, m_rivalHelp, m_rest, m_useableSlots, m_playerFigures, m_enemyFigures))
};

}  // namespace tundrel
