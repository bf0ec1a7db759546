#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "online/backend/records.h"

namespace tundrel {

class AlpacaUIRendererBehavior;

/// A farm of the league.
class MultiplayerRankingButton : public engine::Component {
public:
    /// No icon: there is no chest for this rank.
    void Init(int rank, int score, const std::string& FarmName, bool isPlayer, const std::string& IconReward);
    void ShowFace(const std::string& farm, bool isPlayer);

private:
    engine::Ref<engine::Text> FarmNameText, RankText, ScoreText;
    engine::Ref<engine::Object> YourRank, FirstRankTrophy;
    engine::Ref<engine::Image> Paper, Medal, Face, RewardImage;

    BOOST_DESCRIBE_CLASS(MultiplayerRankingButton, (engine::Component), (), (),
                         (FarmNameText, RankText, ScoreText, YourRank, FirstRankTrophy, Paper, Medal, Face,
                          RewardImage))
};

/// The player's farm among those of his bracket, what the best carry home, and his own chest once a period is over.
/// Without an answer from the far side it shows what it knows, and goes on asking.
class UI_FarmersLeague : public UIPanel {
public:
    void RefreshList(bool sendEvent);
    void UpdateHighScoreList();
    void GetReward();
    void ShowReward(int lastSeasionRank);
    static std::string GetIconByRank(int rank);
    void ClaimReward();

private:
    void Created() override;
    void Shown() override;
    void Frame() override;
    void Refresh();
    void ShowAnswer();
    void ShowTimeLeft();
    void ShowRank();
    engine::Ref<engine::Object> OnGetItemByIndex(engine::RecyclingList& listView, int index) const;

    std::vector<FirebaseFarmersLeagueNode> nodes;
    int playerIndex = -1;
    bool featureIsActivated = false, WasOfflineOnOpen = false;
    bool TimeOutCheck = false;                 // the end of the period has been asked about
    double m_loadingSince = 0, m_askedAt = 0;  // seconds

    engine::Ref<engine::Object> LoadingSymbol, IsOutOfOrderOverlay, IsOfflineOverlay, TimeLeft, RewardPanel,
        RewardSlotPanel, Empty;
    engine::Ref<engine::Text> Title, TimeTillFinished, RewardRankText, RewardTradeMissionsText, ClaimText;
    engine::Ref<engine::Image> RewardIcon;
    engine::Ref<engine::RecyclingList> Farms;
    std::vector<engine::Ref<engine::Object>> Reached;  // behind the four chests: the one that he would get now
    std::vector<engine::Ref<engine::Object>> Steps;    // of the podium, then the grass beside it
    engine::Ref<AlpacaUIRendererBehavior> Winner;
    std::vector<engine::Ref<AlpacaUIRendererBehavior>> Others;  // of other farms, on the steps that are left

    BOOST_DESCRIBE_CLASS(UI_FarmersLeague, (UIPanel), (), (),
                         (LoadingSymbol, IsOutOfOrderOverlay, IsOfflineOverlay, TimeLeft, RewardPanel, RewardSlotPanel,
                          Empty, Title, TimeTillFinished, RewardRankText, RewardTradeMissionsText, ClaimText,
                          RewardIcon, Farms, Reached, Steps, Winner, Others))
};

}  // namespace tundrel
