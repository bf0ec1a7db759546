/*
 * Declares two navigators that name their panels by strings and tell the base class which one lies
 * at the bottom. ShowResult is a template that needs only a ResultUIPanel with initResultUI, so a
 * navigator that uses it must keep that member's name.
 */
#pragma once

#include "framework/panel_navigator.h"

namespace tundrel {

// Names are enough for the references below; whoever instantiates ShowResult must include the full
// type of the result panel.
class UIDialogPanel;
class UI_Alpaca;
class UI_Human;
class UI_Item;
class UI_LockedVideoPanel;
class UI_MessagePanel;
class UI_PremiumShop;
class UI_TalentShowResult;
class UI_TradingPremiumUseablePanel;
class UI_TradingResultPanel;
class UI_ValidationPopup;

/// The navigator of a trade show.
class UI_DirectorTrading : public PanelNavigator {
public:
    // No panel class is given, as BottomPanel needs it only as a UIPanel.
    PanelRef<> TradingUIPanel{"Trading"};
    PanelRef<UI_TradingResultPanel> ResultUIPanel{"TradingResult"};
    PanelRef<UI_Item> ItemUIPanel{"Item"};
    PanelRef<UI_Human> HumanUIPanel{"Human"};
    PanelRef<UI_Alpaca> AlpacaUIPanel{"Alpaca"};
    PanelRef<UIDialogPanel> DialogUIPanel{"Dialog"};
    PanelRef<UI_PremiumShop> PremiumShopPanel{"PremiumShop"};
    PanelRef<UI_TradingPremiumUseablePanel> PremiumUseablePanel{"TradingPremiumUseable"};
    PanelRef<UI_ValidationPopup> ValidationPopupPanel{"ValidationPopup"};
    PanelRef<UI_LockedVideoPanel> VideoAdPanel{"VideoAd"};
    PanelRef<UI_MessagePanel> MessageUIPanel{"Message"};

    void closeUIPanelLogic() override;  ///< behind the result there is only the farm

private:
    UIPanel& BottomPanel() override { return *TradingUIPanel; }
    BOOST_DESCRIBE_CLASS(UI_DirectorTrading, (PanelNavigator), (), (), ())
};

/// Opens the result, even if something else has opened or closed in this very frame.
template <class Navigator>
void ShowResult(Navigator& ui) {
    // During the cooldown nothing is opened or filled: the call puts itself off by 0.02 seconds
    // and asks again until the cooldown is over.
    if (ui.IsOnTransmissionCooldown()) return ui.After(0.02f, [&ui] { ShowResult(ui); });
    // A result that is already shown isn't opened twice, but it is initialised again.
    if (!ui.IsShown(ui.ResultUIPanel)) ui.Open(ui.ResultUIPanel);
    ui.ResultUIPanel->initResultUI();
}

/// The navigator of a talent show.
class UI_DirectorTalentShow : public PanelNavigator {
public:
    PanelRef<> TalentShowUIPanel{"TalentShowStage"};
    PanelRef<UI_TalentShowResult> ResultUIPanel{"TalentShowResult"};
    PanelRef<UIDialogPanel> DialogUIPanel{"Dialog"};
    PanelRef<UI_LockedVideoPanel> VideoAdPanel{"VideoAd"};

private:
    UIPanel& BottomPanel() override { return *TalentShowUIPanel; }
    BOOST_DESCRIBE_CLASS(UI_DirectorTalentShow, (PanelNavigator), (), (), ())
};

}  // namespace tundrel
