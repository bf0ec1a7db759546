#include "ui/farm/in_game_ui.h"

#include <algorithm>
#include <cmath>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "economy/openings.h"
#include "engine/base/clock.h"
#include "engine/data/json.h"
#include "engine/render/camera.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/characters/gestures.h"
#include "farm/rooms/building_rules.h"
#include "framework/panel_motion.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/google_mobile_ads_manager.h"
#include "online/online_manager.h"
#include "quests/achievement_manager.h"
#include "quests/quest_manager.h"
#include "shop/special_offer_manager.h"
#include "ui/farm/farm_ways.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/ui_room_action_bar.h"
#include "world/map/over_world_manager.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<InGameUI>("InGameUI")
                       .Call<&InGameUI::OnFarmIndicatorClick>("OnFarmIndicatorClick")
                       .Call<&InGameUI::OnSettingsButtonLogic>("OnSettingsButtonLogic")
                       .Call<&InGameUI::OnInventoryButtonLogic>("OnInventoryButtonLogic")
                       .Call<&InGameUI::OnLootboxButtonLogic>("OnLootboxButtonLogic")
                       .Call<&InGameUI::OnBuildButtonLogic>("OnBuildButtonLogic")
                       .Call<&InGameUI::OnShopButtonLogic>("OnShopButtonLogic")
                       .Call<&InGameUI::OnMapButtonLogic>("OnMapButtonLogic")
                       .Call<&InGameUI::OnCloseButtonClick>("OnCloseButtonClick")
                       .Call<&InGameUI::OnFarmersLeagueButtonClick>("OnFarmersLeagueButtonClick")
                       .Call<&InGameUI::OnQuestLogButtonLogic>("OnQuestLogButtonLogic")
                       .Call<&InGameUI::OnAchievementButtonLogic>("OnAchievementButtonLogic")
                       .Call<&InGameUI::OnHomeButtonLogic>("OnHomeButtonLogic")
                       .Call<&InGameUI::OnFarmOverviewButtonClick>("OnFarmOverviewButtonClick")
                       .Call<&InGameUI::OnSpinTheWheelButtonClick>("OnSpinTheWheelButtonClick")
                       .Call<&InGameUI::OnSpecialOfferButtonClick>("OnSpecialOfferButtonClick")
                       .Call<&InGameUI::CancelBuildingState>("CancelBuildingState");

bool IsWheelAllowed() { return GoogleMobileAdsManager::Instance->SpinningWheelIsAllowed(); }
bool IsLockedForOffers() { return GameDataManager::Instance->LockedForInitOffer; }

void ShowCount(const Ref<Object>& badge, int count, int most = 99) {
    badge->SetActive(count > 0);
    badge->GetInChildren<Text>(true)->SetText(count > most ? std::to_string(most) + "+" : std::to_string(count));
}
constexpr int Uncapped = 1000000;

}  // namespace

struct FarmButtons {
    using Button = Ref<Object> InGameUI::*;
    /// On the farm, but on no map.
    static constexpr Button OnFarm[] = {&InGameUI::m_TundrelIndicator,
                                        &InGameUI::m_SettingsButton,
                                        &InGameUI::m_QuestLogButton,
                                        &InGameUI::m_InventoryButton,
                                        &InGameUI::m_ShopButton,
                                        &InGameUI::m_ActivityBoardButton,
                                        &InGameUI::m_achievementButton,
                                        &InGameUI::m_QuickCamPanButton,
                                        &InGameUI::m_BuildingButton,
                                        &InGameUI::m_bank,
                                        &InGameUI::m_balloon};
    /// These come and go by rules of their own.
    static constexpr Button Others[] = {&InGameUI::m_MapButton, &InGameUI::m_LootBoxButton,
                                        &InGameUI::m_SpinTheWheelButton, &InGameUI::m_SpecialOfferButton,
                                        &InGameUI::m_FarmersLeagueButton};
    /// Come only after the lesson about decorations.
    static constexpr Button Late[] = {&InGameUI::m_QuickCamPanButton,   &InGameUI::m_SpinTheWheelButton,
                                      &InGameUI::m_ActivityBoardButton, &InGameUI::m_achievementButton,
                                      &InGameUI::m_SettingsButton,      &InGameUI::m_FarmersLeagueButton};
};

void InGameUI::Created() {
    m_LootBoxButton->SetActive(false);
    m_homeButton->SetActive(false);
    Inventory::QueueAction(*this, [this] { Begin(); });
}

void InGameUI::Shown() {
    UpdateAlpacaCount();  // a new farm has been settled behind the first picture
    if (m_says->IsActiveSelf()) WelcomeHim();
}

void InGameUI::Begin() {
    UpdateAlpacaCount();
    Bus::StartListening(EventName::UpdateUI, this, &InGameUI::UpdateAlpacaCount);
    Bus::StartIDListening(EventName::SwitchBaseUpdateState_WithIdx, this, &InGameUI::OnState);
    Bus::StartListeningGeneric(EventName::HideInGameUI, this, &InGameUI::OnHide);
    Bus::StartListeningGeneric(EventName::HideInGameUI_ForBuildingRoom, this, &InGameUI::OnHideForBuilding);
    Bus::StartListening(EventName::UpdateBaseHappiness, this, &InGameUI::ShowMood);
    Bus::StartListening(EventName::UpdateNewBuildingIndicator, this, &InGameUI::UpdateBuildings);
    Bus::StartListeningGeneric(EventName::PickHappiness, this, &InGameUI::HearSmile);
    Bus::StartListening(EventName::ShowIngameUIAfterTutorial, this, &InGameUI::ShowIngameUIAfterTutorial);
    Bus::StartListening(EventName::UpdateAlpacaCount, this, &InGameUI::AnimateAlpacaCount);
    Bus::StartListening(EventName::UpdateUI, this, &InGameUI::ResetIndicatorTimer);
    Bus::StartListening(EventName::UpdateResourceUI, this, &InGameUI::ResetIndicatorTimer);
    OnState(int(State::Farm));
    UpdateLootboxes();
    UpdateBuildings();
}

void InGameUI::UpdateAlpacaCount() {
    const auto& inventory = Inventory::Instance();
    const auto& level = GamedataHandler::GetPlayerLevel();
    m_alpacaCount->SetText(std::to_string(inventory.GetFarmAlpacaCount()) + "/" +
                           std::to_string(inventory.GetAlpacaSize()));
    m_PlayerLvl->SetText(std::to_string(level.Level));
    ShowPoints();
    ShowMood();
}

/// How many points the next level takes is said when some have come in; the sun's paper always knows.
void InGameUI::ShowPoints() {
    constexpr float Seconds = 4, SeenBefore = 0.3f, Fills = 0.5f;
    const auto& level = GamedataHandler::GetPlayerLevel();
    const std::string points = std::to_string(level.currentXP) + "/" + std::to_string(level.NextLVLXP) + " EXP";
    if (points == m_PlayerXP->GetText()) return;
    const bool isFirst = m_PlayerXP->GetText().empty();
    m_PlayerXP->SetText(points);
    const float share = float(level.currentXP) / float(std::max(1, level.NextLVLXP));
    if (isFirst) return m_points->SetValue(share);
    if (share < m_points->Value()) m_points->SetValue(0);  // a new level begins
    m_points->object().SetActive(true);
    Tween::Of(*m_points, &ProgressBar::Value, &ProgressBar::SetValue, share, Fills).Delay(SeenBefore).RealTime();
    Cancel("points");
    After(Seconds, [this] { m_points->object().SetActive(false); }, "points");
}

/// The sun feels as the farm does. When it is sad, it says why; nobody misses who has only been to a market.
void InGameUI::ShowMood() {
    constexpr const char* faces[] = {"farm-face-misses", "farm-face-happy", "farm-face-beaming", "farm-face-beaming"};
    const auto happiness = BaseHappinessManager::Instance;
    if (!happiness) return;
    const auto mood = happiness->CurrentHappinessState();
    m_face->SetSprite(faces[int(mood)]);
    const bool wasAway = GameDataManager::Instance->TriedMissionIndex == 0;
    const bool isMissed = wasAway && m_isMissed && mood == HappinessState::Unhappy;
    if (isMissed && !m_says->IsActiveSelf()) WelcomeHim();
    m_says->SetActive(isMissed);
}

/// Whoever is in view is glad that he has come. The sun's words go by themselves.
void InGameUI::WelcomeHim() {
    constexpr float SoonAfter = 1, Read = 6;
    Cancel("welcome");
    After(
        SoonAfter,
        [this] {
            const auto camera = m_says->IsActive() ? Camera::Main() : nullptr;
            if (camera) gestures::Cheer(Vec3(Vec2(camera->object().WorldPosition()), 0));
        },
        "welcome");
    After(
        Read,
        [this] {
            if (!m_says->IsActive()) return;  // behind a panel nobody reads it
            m_isMissed = false;
            panel_motion::LeaveAlone(*m_says->Get<Rect>());
            ShowMood();
        },
        "welcome");
}

void InGameUI::HearSmile(const EventArgs&) {
    m_isMissed = false;
    ShowMood();
}

/// Before she has landed nobody looks there.
void InGameUI::AnimateAlpacaCount() {
    constexpr float Lands = 0.5f, High = 16;
    After(Lands, [this] {
        feel::Hop(*m_alpacaCount->object().Parent()->Find("Head"), High);
        feel::Hop(m_alpacaCount->object(), High);
    });
}

void InGameUI::setRoomUI(const Shared<Building>& room) {
    m_RoomActionBar->BlockClick();
    m_RoomActionBar->LeaveUnlessFor(room);
    m_RoomActionBar->object().SetActive(false);
    m_RoomActionBar->UpdateUI(room);
    m_RoomActionBar->object().SetActive(bool(room));
}

// --- Who is to be seen

/// Between farm and maps they change behind the closed clouds.
void InGameUI::OnState(int state) {
    const auto maps = engine::world::Find<OverWorldManager>();
    Cancel("state");
    if (!maps || !maps->IsBlending()) return ShowState(State(state));
    After(maps->BlendOutTime(), [this, state] { ShowState(State(state)); }, "state");
}

void InGameUI::ShowState(State state) {
    m_currentState = state;
    const bool isFarm = m_currentState == State::Farm;
    if (m_currentState != State::Loading) {
        WorldMapButtonImage->SetSprite(isFarm ? "icon-map" : "icon-farm");
        WorldMapButtonText->SetKey(isFarm ? "SingleWords/TradeShows" : "SingleWords/Farm");
        m_closeButton->SetActive(!isFarm);
        for (const auto button : FarmButtons::OnFarm) (this->*button)->SetActive(isFarm);
        m_LootBoxButton->SetActive(false);  // until the chests are counted
        m_MapButton->SetActive(true);
        m_MapButton->Find("Waiting")->SetActive(isFarm);  // elsewhere this button leads away from it
        // On the map of the world names of lands pass by below.
        const char* place = m_currentState == State::WorldMap ? "WayFromMap" : "MapButtonPlace";
        m_MapButton->SetParent(object().Find(place).Get(), false);
        m_FarmersLeagueButton->SetActive(isFarm && opens::FarmersLeague.IsReached());
        m_SpinTheWheelButton->SetActive(isFarm && IsWheelAllowed());
        m_SpecialOfferButton->SetActive(isFarm && SpecialOfferManager::HasOffers());
        if (isFarm) ResetIndicatorTimer();
    }
    HideButtonsInFixTutorial();
}

void InGameUI::ShowAll(bool on) {
    for (const auto button : FarmButtons::OnFarm) (this->*button)->SetActive(on);
    m_MapButton->SetActive(on);
    UpdateLootboxes();
    m_FarmersLeagueButton->SetActive(on && opens::FarmersLeague.IsReached());
    m_SpinTheWheelButton->SetActive(on && IsWheelAllowed());
    m_SpecialOfferButton->SetActive(on && SpecialOfferManager::HasOffers());
    HideButtonsInFixTutorial();
}

void InGameUI::OnHide(const EventArgs& args) {
    resourceUI->SetActive(args[0].valueBool);
    ShowAll(args[0].valueBool);
}

void InGameUI::OnHideForBuilding(const EventArgs& args) {
    ShowAll(args[0].valueBool);
    m_BuildRoomOverlay->SetActive(!args[0].valueBool);
}

void InGameUI::HideButtonsInFixTutorial() {
    if (!IsTaught() || HasLearned(Lesson::Decoration)) return;
    for (const auto button : FarmButtons::Late) (this->*button)->SetActive(false);
}

void InGameUI::ShowIngameUIAfterTutorial() {
    for (const auto& button : {m_QuickCamPanButton, m_ActivityBoardButton, m_achievementButton, m_SettingsButton})
        button->SetActive(true);
}

void InGameUI::SetOnlineUI() {
    resourceUI->SetActive(false);
    for (const auto button : FarmButtons::OnFarm) (this->*button)->SetActive(false);
    for (const auto button : FarmButtons::Others) (this->*button)->SetActive(false);
    m_TundrelIndicator->SetActive(true);
    m_QuickCamPanButton->SetActive(true);
    m_homeButton->SetActive(true);
}

// --- What waits there

void InGameUI::ResetIndicatorTimer() {
    UpdateIndicator = 0;
    updatedIndicator = false;
}

/// However much changes at once, the badges are counted a moment later, and once.
void InGameUI::DirectorUpdateMode() {
    UpdateIndicator += clock::Delta();
    if (updatedIndicator || UpdateIndicator <= 0.1f) return;
    updatedIndicator = true;
    After(0.4f, [this] {
        ShowCount(m_QuestsCompletedIndicator, world::Find<QuestManager>()->GetActiveAndCompletedQuestCount());
    });
    After(0.2f, [this] {
        ShowCount(m_ClaimableAchievementsIndicator, AchievementManager::Instance->GetClaimableAchievement(), Uncapped);
    });
    UpdateLootboxes();
    UpdateWheel();
}

/// While a room is put down or the farm dressed up, nothing else can be done.
bool InGameUI::IsFarmIdle() const { return m_currentState == State::Farm && m_MapButton->IsActiveSelf(); }

/// After the last spin of the day it rests until the next one.
void InGameUI::UpdateWheel() {
    m_SpinTheWheelButton->SetActive(IsFarmIdle() && IsWheelAllowed());
    HideButtonsInFixTutorial();
}

void InGameUI::UpdateLootboxes() {
    const int count = Inventory::Instance().GetLootboxesCount(InventoryOwner::Me, "");
    ShowCount(m_NewChestAmountIndicator, count);
    m_LootBoxButton->SetActive(count > 0 && IsFarmIdle());
}

void InGameUI::UpdateBuildings() {
    const int left = RoomsLeftToBuild(BuildingType::Field) + RoomsLeftToBuild(BuildingType::Farmhouse);
    ShowCount(m_AvailableBuildingIndicator, left, Uncapped);
}

// --- Where things fly

Vec3 InGameUI::MiddleOf(const Object& element) const {
    Vec3 middle(0);
    for (const Vec3& corner : element.Get<Rect>()->WorldCorners()) middle += corner * 0.25f;
    const auto ways = object().Get<FarmWays>();
    return ways ? ways->AtHome(element, middle) : middle;
}

static void Bounce(Object& button) {
    Tween::KillAll(button);
    button.SetScale(Vec3(1));
    Tween::Scale(button, 1.2f, 0.12f).LoopForthAndBack(2);
}

Ref<Object> InGameUI::KeeperOf(const std::string& itemType) const {
    const bool isBox = Inventory::Instance().GetLootboxesCount(InventoryOwner::Me, itemType) > 0;
    return isBox ? m_LootBoxButton : m_InventoryButton;
}

void InGameUI::Receive(const std::string& itemType) {
    UpdateLootboxes();
    Bounce(*KeeperOf(itemType));
}

void InGameUI::AnimateFarmersLeagueIconScale() { Bounce(*m_FarmersLeagueButton); }

// --- What the buttons do

void InGameUI::OnFarmIndicatorClick() {
    constexpr int Below = 1;
    const auto happiness = BaseHappinessManager::Instance;
    if (!happiness) return;
    const float bonus = happiness->GetProductionImprovePercentage();
    const Ref<Rect> sun = m_face->object().Get<Rect>();
    Bus::TriggerEventGeneric(EventName::OpenInfoPopupPanel,
                             {EventArgSpec(sun, {.valueString = "Happiness", .valueInt = Below}),
                              EventArg{.valueString = LocaHelper::GetPhrase("HappyFarm", int(std::lround(bonus)))}});
    Report("farm_happiness_open", {{"productivity_bonus", json::Write(bonus)}});
}

void InGameUI::OnSettingsButtonLogic() { Bus::TriggerEvent(EventName::OpenSettingsUI); }
void InGameUI::OnInventoryButtonLogic() {
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 0);
    Report("inventory_pop_up_open");
}
void InGameUI::OnLootboxButtonLogic() { Bus::TriggerEvent(EventName::OpenLootboxUI); }
void InGameUI::OnAchievementButtonLogic() { Bus::TriggerEvent(EventName::OpenAchievementUI); }

void InGameUI::OnBuildButtonLogic() {
    const int filter = IsTaught() ? 0 : -1;
    Bus::TriggerEventGeneric(EventName::OpenBuildingUI, {EventArg{.valueInt = filter}});
    Tell(Deed::TRIGGERBUILDBUTTON);
}

void InGameUI::OnShopButtonLogic() {
    Tell(HintStep::TRIGGERPREMIUMINGAMEBUTTON);
    OpenPremiumShop({ShopLayer::Diamonds, ShopLayer::AllLayer}, "Shop Button");
}

void InGameUI::OnMapButtonLogic() {
    if (IsLockedForOffers()) return;
    Bus::TriggerEvent(EventName::SwitchBaseUpdateState_OnMapButton);
}

void InGameUI::OnCloseButtonClick() {
    if (IsLockedForOffers()) return;
    Bus::TriggerEvent(EventName::SwitchBaseUpdateState_OnCloseButton);
    Tell(HintStep::CLOSEBUTTONCLICK);
}

void InGameUI::OnFarmersLeagueButtonClick() {
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
    Tell(Deed::TRIGGERFARMERSLEAGUEBUTTON);
}

void InGameUI::OnQuestLogButtonLogic() {
    Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 1);
    Tell(Trigger::TRIGGERQUESTBUTTON);
}

void InGameUI::OnHomeButtonLogic() {
    if (!std::exchange(loaded, true)) OnlineManager::Instance->GoBackHome();
}

void InGameUI::OnFarmOverviewButtonClick() {
    constexpr int Below = 3;
    const Ref<Rect> board = m_ActivityBoardButton->Get<Rect>();
    Bus::TriggerEventGeneric(EventName::OpenInfoPopupPanel,
                             {EventArgSpec(board, {.valueString = "ActivityBoard", .valueInt = Below}),
                              EventArgSpec(board, {.valueString = "Placeholder"})});
}

void InGameUI::OnSpinTheWheelButtonClick() {
    Bus::TriggerEvent(EventName::OpenSpinTheWheelUI);
    Tell(Deed::TRIGGERSPINNINGWHEELBUTTON);
}

void InGameUI::OnCertificatePanelAdd() {
    Bus::TriggerEvent(EventName::OpenCertificatePanel);
    Tell(HintStep::TRIGGERADDALPACACERTIFICATE);
}

void InGameUI::UpdateOfferButton() {
    m_SpecialOfferButton->SetActive(m_currentState == State::Farm && SpecialOfferManager::HasOffers());
}

void InGameUI::OnSpecialOfferButtonClick() {
    if (!IsLockedForOffers()) Bus::TriggerEvent(EventName::OpenSpecialOfferPanel);
}

void InGameUI::CancelBuildingState() { SetFarmState(BaseState::BaseIdle); }

}  // namespace tundrel
