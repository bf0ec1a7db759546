#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/loading_progress.h"
#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "show/show_rules.h"

namespace tundrel {

class Alpaca;
class AlpacaModel;

/// The talent show that is on the stage: leads from the host's welcome through five turns to the cards. Its panels show
/// what it knows and tell it whom the player sends. There is none on the farm.
class ShowManager : public engine::Component {
public:
    using TalentShowCategory = talent_show::TalentShowCategory;
    static inline engine::Ref<ShowManager> Instance;

    std::vector<engine::Shared<Alpaca>> playerAlpaca, enemyAlpaca;  // copies: the player's own stay at home
    std::vector<TalentShowCategory> possibleCategories;             ///< turns still to come, the present one first
    int playerPoints = 0, enemyPoints = 0;
    std::vector<bool> decided;                        ///< each past turn: has the player won it?
    int currentRolledStat = talent_show::CannotDoIt;  ///< what the rival shows
    bool Islocked = true;                             ///< nobody can be sent now

    const TalentShowCategory& GetCurrentCategory() const { return possibleCategories.front(); }
    const std::vector<engine::Shared<Alpaca>>& GetPlayerAlpaca() const { return playerAlpaca; }
    bool HasHero(int heroIndex) const;  ///< one of the player's three

    // A turn, in this order
    void SelectAlpacaForCategory(const engine::Shared<Alpaca>& alpaca);
    int GetAlpacaValue(bool isPlayer) const;
    bool IsPlayerWinner() const;
    void SpawnPrePointFX();
    void GivePoint();

    void ClearStage();  ///< the cards are to be dealt

    LoadingProgress::Elements GetLoadingElements() const;

private:
    void Created() override;
    void Started() override;
    void TakeTeams();
    void InventTeams();
    void ReadyWithLoading();
    engine::Routine startTrading();
    void TriggerDialogEvent();
    void AfterIntroDialog();
    void RolloutNewQuestion();
    void Sing(bool on);
    engine::Routine particleSequence(bool playerIsWinner);
    void React(bool playerIsWinner);
    engine::Routine ReleaseCurrentAlpacas(bool playerIsWinner);
    engine::Routine EndSequence(bool playerIsWinner);
    void AfterOutroDialog();
    void LoadLevel();

    engine::Shared<Alpaca> currentPlayerAlpaca, currentEnemyAlpaca;
    std::set<std::string> m_loaded;  // or lost for good: then the show goes on without it
    double loadingTime = 0;
    bool isLoading = false;
    std::string m_loadedLvl = "Base";
    engine::Ref<AlpacaModel> PlayerAlpaca, EnemyAlpaca;  // on the stage

    BOOST_DESCRIBE_CLASS(ShowManager, (engine::Component), (), (), (m_loadedLvl, PlayerAlpaca, EnemyAlpaca))
};

}  // namespace tundrel
