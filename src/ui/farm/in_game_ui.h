#pragma once

#include "engine/base/shared.h"
#include "engine/scene/tween.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

class EventArgs;
class Building;
class UIAnimator;
class UI_RoomActionBar;

/// The farm's own interface: what is owned, and the ways to everything else. It lies below all panels and never closes.
/// Each button raises an event; here it is decided who is to be seen, and what waits behind it.
class InGameUI : public UIPanel {
public:
    void ScreenCancel() override {}

    // Where collected things fly
    engine::Vec3 FarmIndicatorIconPosition() const { return MiddleOf(*m_TundrelIndicator); }
    engine::Vec3 InventoryIconPosition() const { return MiddleOf(*m_InventoryButton); }
    engine::Vec3 FarmersLeagueIconPosition() const { return MiddleOf(*m_FarmersLeagueButton); }
    /// Where something of the player's is kept: boxes lie with the parcels, all else in his bag. It gives a little when
    /// the thing arrives.
    engine::Vec3 HomeOf(const std::string& itemType) const { return MiddleOf(*KeeperOf(itemType)); }
    void Receive(const std::string& itemType);
    void AnimateFarmersLeagueIconScale();

    void UpdateAlpacaCount();
    void DirectorUpdateMode();  ///< each frame, while no panel opens or closes
    void ResetIndicatorTimer();
    void SetOnlineUI();  ///< on somebody else's farm

    void setRoomUI(const engine::Shared<Building>& room);  ///< what can be done with it; none: nothing is chosen
    engine::Ref<UI_RoomActionBar> m_RoomActionBar;

    // What the buttons do
    void OnFarmIndicatorClick();  ///< how happy the farm is, and what that brings
    void OnSettingsButtonLogic();
    void OnInventoryButtonLogic();
    void OnLootboxButtonLogic();
    void OnBuildButtonLogic();
    void OnShopButtonLogic();
    void OnMapButtonLogic();
    void OnCloseButtonClick();
    void OnFarmersLeagueButtonClick();
    void OnQuestLogButtonLogic();
    void OnAchievementButtonLogic();
    void OnHomeButtonLogic();
    void OnFarmOverviewButtonClick();
    void OnSpinTheWheelButtonClick();
    void OnCertificatePanelAdd();
    void OnSpecialOfferButtonClick();
    void UpdateOfferButton();  ///< it is there as long as there are offers
    void CancelBuildingState();

private:
    enum class State { Farm, WorldMap, AreaMap, Loading };

    void Created() override;
    void Shown() override;
    void Begin();
    void OnState(int state);
    void ShowState(State state);
    void OnHide(const EventArgs& args);
    void OnHideForBuilding(const EventArgs& args);
    void ShowAll(bool on);
    void HideButtonsInFixTutorial();
    void ShowIngameUIAfterTutorial();
    void AnimateAlpacaCount();
    void ShowMood();
    void WelcomeHim();
    void ShowPoints();
    void HearSmile(const EventArgs&);
    bool IsFarmIdle() const;
    void UpdateLootboxes();
    void UpdateWheel();
    void UpdateBuildings();
    engine::Ref<engine::Object> KeeperOf(const std::string& itemType) const;
    engine::Vec3 MiddleOf(const engine::Object& element) const;  ///< when nothing lies over the farm

    State m_currentState = State::Farm;
    float UpdateIndicator = 0;  // seconds since something changed
    bool updatedIndicator = false;
    bool loaded = false;     // on the way home
    bool m_isMissed = true;  // nobody has smiled yet since the farm was entered

    engine::Ref<engine::Text> m_alpacaCount, m_PlayerLvl, m_PlayerXP, WorldMapButtonText;
    engine::Ref<engine::ProgressBar> m_points;
    engine::Ref<engine::Image> WorldMapButtonImage, m_face;
    engine::Ref<engine::Object> m_TundrelIndicator, m_SettingsButton, m_QuestLogButton, m_InventoryButton, m_ShopButton,
        m_BuildingButton, m_MapButton, m_LootBoxButton, m_ActivityBoardButton, m_QuickCamPanButton, m_achievementButton,
        m_closeButton, m_homeButton, m_SpinTheWheelButton, m_SpecialOfferButton, m_FarmersLeagueButton,
        m_BuildRoomOverlay, resourceUI, m_bank, m_balloon, m_says;
    engine::Ref<engine::Object> m_NewChestAmountIndicator, m_QuestsCompletedIndicator, m_AvailableBuildingIndicator,
        m_ClaimableAchievementsIndicator;

    friend struct FarmButtons;
    BOOST_DESCRIBE_CLASS(InGameUI, (UIPanel), (m_RoomActionBar), (),
                         (m_alpacaCount, m_PlayerLvl, m_PlayerXP, m_points, WorldMapButtonText, WorldMapButtonImage,
                          m_face, m_TundrelIndicator, m_SettingsButton, m_QuestLogButton, m_InventoryButton,
                          m_ShopButton, m_BuildingButton, m_MapButton, m_LootBoxButton, m_ActivityBoardButton,
                          m_QuickCamPanButton, m_achievementButton, m_closeButton, m_homeButton, m_SpinTheWheelButton,
                          m_SpecialOfferButton, m_FarmersLeagueButton, m_BuildRoomOverlay, resourceUI, m_bank,
                          m_balloon, m_says, m_NewChestAmountIndicator, m_QuestsCompletedIndicator,
                          m_AvailableBuildingIndicator, m_ClaimableAchievementsIndicator))
};

}  // namespace tundrel
