#pragma once

#include <functional>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui_panel.h"
#include "show/talent_summary.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/speaker_stage.h"

namespace tundrel {

class UI_TalentMode;

/// A place on the stage, for one of the three who come along.
class TalentShowAlpacaSelection : public engine::Component {
public:
    void InitSlot(UI_TalentMode& panel);
    void SelectAlpaca();
    void ChangeToAlpaca(const engine::Shared<Alpaca>& alpaca);
    void Rise(bool on);  ///< makes room for the choice below
    void Hop();

    engine::Shared<Alpaca> m_currentAlpaca;  ///< none while it is free

private:
    void Shown() override;

    engine::Ref<UI_TalentMode> talentMode;
    engine::Ref<engine::Object> EmptyAlpacaPanel, SelectedAlpacaPanel, m_place;
    engine::Ref<engine::Image> m_rarityCard;
    engine::Ref<TalentSummary> m_summary;
    engine::Ref<AlpacaUIRendererBehavior> m_figure;
    BOOST_DESCRIBE_CLASS(TalentShowAlpacaSelection, (engine::Component), (), (),
                         (EmptyAlpacaPanel, SelectedAlpacaPanel, m_place, m_rarityCard, m_summary, m_figure))
};

/// Somebody of the herd who could come along.
class AlpacaTalentSwapButton : public engine::Component {
public:
    void InitSwapButton(const engine::Shared<Alpaca>& alpaca, UI_TalentMode& panel);
    void ConfirmSwap();

private:
    engine::Shared<Alpaca> m_currentAlpaca;
    engine::Ref<UI_TalentMode> talentMode;
    engine::Ref<TalentSummary> m_summary;
    engine::Ref<engine::RawImage> m_face;
    engine::Ref<engine::Image> m_ring;
    BOOST_DESCRIBE_CLASS(AlpacaTalentSwapButton, (engine::Component), (), (), (m_summary, m_face, m_ring))
};

/// Backstage: who comes along to the talent show? It takes three alpacas and a ticket.
class UI_TalentMode : public UIPanel {
public:
    void Init();
    void RefillOpen();
    void StartMode();

    void OpenSelectAlpaca(std::function<void(const engine::Shared<Alpaca>&)> changeToAlpaca);
    void SetAlpaca(const engine::Shared<Alpaca>& selectedAlpaca);
    void CloseAlpacaSelection();
    void ShowWhetherReady();  ///< the button says who is missing

private:
    void Shown() override;
    void Frame() override;
    void NoticeClosedRoad();
    void UpdateTicker();
    void SpawnAlpacaSelection();
    std::vector<engine::Shared<Alpaca>> Team() const;

    std::vector<std::string> bundlesToLoadID;  // that the stage needs
    std::function<void(const engine::Shared<Alpaca>&)> m_changeToAlpaca;
    float updateTicker = 0;
    bool m_isOnItsWay = false;  // paid: the next scene is loading

    std::vector<engine::Ref<engine::Image>> m_tickets;
    engine::Ref<engine::Text> m_timeTicker, m_startWords;
    engine::Ref<engine::Object> m_clock, m_ticketCorner, AddButton, SelectAlapacaPanel, m_swapButton;
    engine::Ref<engine::ScrollView> m_shelf;
    engine::Ref<engine::Button> m_startButton;
    engine::Ref<UICloseButton> m_close;
    engine::Ref<SpeakerStage> m_host;
    std::vector<engine::Ref<TalentShowAlpacaSelection>> talentShowAlpacaSelections;
    std::vector<engine::Ref<AlpacaTalentSwapButton>> alpacaTalentSwapButtons;
    BOOST_DESCRIBE_CLASS(UI_TalentMode, (UIPanel), (), (),
                         (bundlesToLoadID, m_tickets, m_timeTicker, m_startWords, m_clock, m_ticketCorner, AddButton,
                          SelectAlapacaPanel, m_swapButton, m_shelf, m_startButton, m_close, m_host,
                          talentShowAlpacaSelections))
};

}  // namespace tundrel
