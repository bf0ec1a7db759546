/*
 * Declares the navigator of the farm and gives each of its panels a typed reference bound to a
 * layout name. Callers reach it through Get, pick a panel and open it with setActiveMenuPanel; the
 * base class keeps the stack. The overloads with a bool get round the cooldown that separates
 * ordinary moves. Private Show and CloseTopmost carry out the moves and also settle when the farm
 * is drawn.
 */
#pragma once

#include <optional>

#include "framework/panel_navigator.h"

namespace tundrel {

// Names are enough for the references below and spare those who include this the panels' headers.
// Whoever calls a panel's own methods needs its full type.
class InGameUI;
class UIDialogPanel;
class UI_Alpaca;
class UI_AlpacaEditor;
class UI_AlpacaGear;
class UI_AuctionAnimationPanel;
class UI_AuctionHousePanel;
class UI_BoothEntitySwapPanel;
class UI_BoothPanel;
class UI_BoothShowcasePanel;
class UI_BreedingPanel;
class UI_BreedingResultPanel;
class UI_Crafting;
class UI_DecorationCraftingPanel;
class UI_EmergingStory;
class UI_EndlessMode;
class UI_EquipItemUI;
class UI_HireHuman;
class UI_Human;
class UI_InfoPanel;
class UI_InfoPopupPanel;
class UI_Inventory;
class UI_Item;
class UI_KitchenMinigame;
class UI_LockedVideoPanel;
class UI_MessagePanel;
class UI_OfficeUpgradeRewardPanel;
class UI_OnlineShopMinigame;
class UI_OpenRewardPanel;
class UI_Pet;
class UI_PremiumShop;
class UI_PremiumSpecificPanel;
class UI_QuestLog;
class UI_RedeemPopUpPanel;
class UI_ReviewAppPanel;
class UI_RoomUpgrade;
class UI_ShearingMinigame;
class UI_SpinTheWheel;
class UI_Shop;
class UI_SpindleCrafting;
class UI_TalentMode;
class UI_TradingMissionInfoPanel_v2;
class UI_UpgradeRoomPanel;
class UI_UseableCrafting;
class UI_ValidationPopup;
class UI_VersionInformation;
class UI_WorldShop;

/// The farm's navigator. At the bottom of its panels lies the farm's own interface.
class UI_Director : public PanelNavigator {
public:
    // Instance is dereferenced, so a navigator must exist. If it is of another type, the reference
    // cast throws std::bad_cast instead of returning null.
    static UI_Director& Get() { return dynamic_cast<UI_Director&>(*Instance); }  ///< throws at a market

    // The bottom panel: Frame updates it while no cooldown holds, and CheckBaseState is false
    // unless it is shown. The string is the layout name by which CheckBaseState tells panels
    // apart, so two references shouldn't share one.
    PanelRef<InGameUI> InGameUIPanel{"InGame"};
    // Without a type argument the reference uses PanelRef's default panel type, which will do
    // where nobody needs methods of a special panel.
    PanelRef<> SettingsUIPanel{"Settings"};
    PanelRef<UI_Inventory> InventoryUIPanel{"Inventory"};
    PanelRef<UI_Shop> ShopUIPanel{"Shop"};
    PanelRef<UI_InfoPanel> InfoUIPanel{"Info"};
    PanelRef<UI_BreedingPanel> BreedingUIPanel{"Breeding"};
    PanelRef<UI_Crafting> CraftingUIPanel{"Crafting"};
    // One of the panels that CheckBaseState lets stay open without calling the farm busy; the list
    // stands there, not here, so a new reference counts as busy until it is added.
    PanelRef<UI_SpindleCrafting> SpindleUIPanel{"Spindle"};
    PanelRef<UI_DecorationCraftingPanel> DecorationCraftingUIPanel{"DecorationCrafting"};
    PanelRef<UI_Alpaca> AlpacaUIPanel{"Alpaca"};
    PanelRef<UIDialogPanel> DialogUIPanel{"Dialog"};
    PanelRef<UI_BreedingResultPanel> BreedingResultUIPanel{"BreedingResult"};
    PanelRef<UI_MessagePanel> MessageUIPanel{"Message"};
    PanelRef<> BaseSkinningUIPanel{"BaseSkinning"};
    PanelRef<UI_QuestLog> QuestLogUIPanel{"QuestLog"};
    PanelRef<> BaseEditingUIPanel{"BaseEditing"};
    PanelRef<UI_Item> ItemUIPanel{"Item"};
    PanelRef<UI_TradingMissionInfoPanel_v2> TradingMissionInfoUIPanel{"TradingMissionInfo"};
    PanelRef<UI_Human> HumanUIPanel{"Human"};
    PanelRef<UI_BoothShowcasePanel> BoothShowCasePanel{"BoothShowCase"};
    // Opened for a free place in a TeamColumn, but only if there are candidates for it.
    PanelRef<UI_BoothEntitySwapPanel> BoothEntitySwapPanel{"BoothEntitySwap"};
    PanelRef<UI_BoothPanel> BoothUIPanel{"Booth"};
    PanelRef<UI_EquipItemUI> EquipItemPanel{"EquipItem"};
    // This and the next are separate panels with layouts of their own; opening one doesn't stand
    // for the other.
    PanelRef<UI_UpgradeRoomPanel> UpgradeRoomPanel{"UpgradeRoom"};
    PanelRef<UI_RoomUpgrade> UpgradeRoomPanel_V2{"UpgradeRoom_V2"};
    PanelRef<UI_AuctionHousePanel> AuctionHousePanel{"AuctionHouse"};
    PanelRef<UI_OpenRewardPanel> OpenRewardPanel{"OpenReward"};
    PanelRef<UI_HireHuman> HireHumanPanel{"HireHuman"};
    PanelRef<UI_InfoPopupPanel> InfoPopupPanel{"InfoPopup"};
    PanelRef<UI_UseableCrafting> UseablesCraftingPanel{"UseablesCrafting"};
    PanelRef<UI_Pet> PetPanel{"Pet"};
    PanelRef<UI_ValidationPopup> ValidationPopupPanel{"ValidationPopup"};
    PanelRef<UI_OfficeUpgradeRewardPanel> OfficeUpgradeRewardPanel{"OfficeUpgradeReward"};
    PanelRef<UI_AuctionAnimationPanel> AlpacaAuctionAnimationPanel{"AlpacaAuctionAnimation"};
    PanelRef<UI_RedeemPopUpPanel> RedeemPopupPanel{"RedeemPopup"};
    PanelRef<UI_VersionInformation> VersionInformationPopupPanel{"VersionInformationPopup"};
    PanelRef<UI_ReviewAppPanel> ReviewAppPanel{"ReviewApp"};
    PanelRef<> LootboxPanel{"Lootbox"};
    PanelRef<UI_PremiumShop> PremiumShopPanel{"PremiumShop"};
    PanelRef<UI_EndlessMode> EndlessModePanel{"EndlessMode"};
    PanelRef<UI_AlpacaGear> AlpacaGearPanel{"AlpacaGear"};
    PanelRef<UI_PremiumSpecificPanel> PremiumSpecificPanel{"PremiumSpecific"};
    PanelRef<UI_LockedVideoPanel> VideoAdPanel{"VideoAd"};
    PanelRef<> HikePanel_V2{"Hike"};
    PanelRef<UI_SpinTheWheel> SpinTheWheelPanel{"SpinTheWheel"};
    PanelRef<> SpecialOfferPanel{"SpecialOffer"};
    PanelRef<> DailyLoginPanel{"DailyLogin"};
    PanelRef<UI_AlpacaEditor> AlpacaEditingPanel{"AlpacaEditing"};
    PanelRef<UI_ShearingMinigame> AlpacaShearingPanel{"AlpacaShearing"};
    PanelRef<> CertificatePanel{"Certificate"};
    PanelRef<UI_KitchenMinigame> KitchenPanel{"Kitchen"};
    PanelRef<UI_OnlineShopMinigame> OnlineShopPanel{"OnlineShop"};
    PanelRef<UI_WorldShop> WorldShopPanel{"WorldShop"};
    PanelRef<UI_TalentMode> TalentShowPanel{"TalentShow"};
    PanelRef<> MultiplayerListPanel{"MultiplayerList"};
    PanelRef<> FarmerRankingListPanel{"FarmerRankingList"};
    PanelRef<UI_EmergingStory> EmergingStoryPanel{"EmergingStory"};

    // Does nothing but mark the click if MayOpen refuses; otherwise it starts the cooldown, so a
    // second ordinary panel has to wait.
    void setActiveMenuPanel(UIPanel& menuPanel) override;
    /// Opens also while another panel has just opened: for messages and rewards.
    void setActiveMenuPanel(UIPanel& menuPanel, bool withoutTransmissionCooldown);
    // Ignored while the cooldown runs. With no panel open it changes nothing but the click mark.
    void goBackToPreviousMenuPanel() override;
    /// Makes room for a panel that takes the topmost one's place at once.
    void goBackToPreviousMenuPanel(bool withoutTransmission);
    // What ScreenCancel calls: it tells the CLOSEPANEL hint, then goes back like the ordinary way,
    // cooldown included.
    void closeUIPanelLogic() override;
    // Closes even during a cooldown and starts none of its own.
    void closeUIPanelInstant();  ///< another panel may open in the same frame
    // Empties the stack regardless of the cooldown, then draws the farm and shows its buttons
    // again, even if nothing was open.
    void closeAllOpenPanels() override;

    /// Nothing but the farm's own interface is open, or somebody talks over it.
    bool CheckBaseState() const;
    static bool IsUIClick();  ///< the pointer is over an element

    /// Daily presents (1) and special offers (2) that are shown after the start: flow/welcome_back.cpp.
    void TriggerDelayedStartupFeatures(int state);

private:
    // Gives the base class the farm's own interface as the panel beneath the others.
    UIPanel& BottomPanel() override;
    void Frame() override;
    // Pushes without asking MayOpen and without a cooldown; both are up to the caller.
    void Show(UIPanel& panel);
    // The flag starts a cooldown after the close. False starts none but doesn't end a running one.
    void CloseTopmost(bool keepsOthersWaiting);

    // In unscaled seconds; empty when no check is due. Frame clears it once the time has come, and
    // each newly shown panel sets it again, so the latest one counts.
    std::optional<double> m_coversFarmAt;  // the topmost panel, if it does: when it has arrived

    // The lists are empty on purpose of use: the panel references find their panels by layout name
    // and are not described members.
    BOOST_DESCRIBE_CLASS(UI_Director, (PanelNavigator), (), (), ())
};

}  // namespace tundrel
