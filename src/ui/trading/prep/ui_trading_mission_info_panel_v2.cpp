#include "ui/trading/prep/ui_trading_mission_info_panel_v2.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "core/hints.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "data/trends.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/overflow.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "farm/base_room.h"
#include "farm/characters/booth_helpers.h"
#include "farm/edit/preview_render_manager.h"
#include "farm/rooms/types/waiting_goods.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/goods.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/views/item_ui_element.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/outcome/mission_report.h"
#include "trading/outcome/paid_match.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/explain.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/example_rooms.h"
#include "ui/trading/prep/own_team.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_TradingMissionInfoPanel_v2>()
                       .Call<&UI_TradingMissionInfoPanel_v2::onStartButtonClick>()
                       .Call<&UI_TradingMissionInfoPanel_v2::ShowTrendIconUI>()
                       .Call<&UI_TradingMissionInfoPanel_v2::ExplainOurPower>()
                       .Call<&UI_TradingMissionInfoPanel_v2::ExplainTheirPower>()
                       .Call<&UI_TradingMissionInfoPanel_v2::CloseUseableInvetory>()
                       .Call<&UI_TradingMissionInfoPanel_v2::SendDataOnClose>();

const PanelEvent<UI_Director> opens(EventName::OpenTradingMissionInfoUI, [](UI_Director& ui, const EventArgs& args) {
    ui.TradingMissionInfoUIPanel->setTradingMissionInfo(args[0].ID, args[0].valueInt, args.Value<TradingLevel>(0));
    ui.Open(ui.TradingMissionInfoUIPanel);
});
const PanelEvent<UI_Director> opensReplay(EventName::OpenReplayTradingInfoUI, [](UI_Director& ui) {
    ui.TradingMissionInfoUIPanel->setTradingInfo();
    ui.Open(ui.TradingMissionInfoUIPanel);
});

/// The next market of this kind: its land and its place there.
std::pair<int, int> NextMarket(const std::function<bool(const TradingSequence&)>& isWanted) {
    const auto& areas = TradingLoadingManager::TradingBioms();
    for (int area = 0; area < int(areas.size()); ++area)
        for (int i = 0; i < int(areas[std::size_t(area)].tradingLevel.size()); ++i)
            if (!ProgressManager::Instance->AllreadyCompleted(area, i) &&
                isWanted(*TradingLoadingManager::Mission(area, i)))
                return {area, i};
    return {0, 0};
}

/// Its guests like something about the team, and it brings a lot.
bool IsInviting(const TradingSequence& market) {
    constexpr std::size_t ALot = 3;
    const auto isLiked = [&](const auto& alpaca) { return TrendOf(*alpaca).kind == market.customerTrend; };
    return market.customerTrend != CustomerTrend::NoSpecial && MissionReward::Promised(market).size() >= ALot &&
           std::ranges::any_of(Booth::GetBoothAlpaca(), isLiked);
}

/// Our sellers don't look like the rivals, who wear them too.
void TakeOffHats() {
    for (const auto& seller : Booth::GetBoothWorker()) {
        for (const auto& item : seller->GetEquippedItem())
            if (item->ItemTypeName() == "Hat") seller->UnequipItem(item);
        if (const auto portraits = PreviewRenderManager::instance) portraits->UpdateID(seller->UniqueID, true);
    }
}

/// As strong as one is who has come that far.
void TrainTeam() {
    const auto [area, next] = NextMarket([](const auto&) { return true; });
    const auto& rivals = TradingLoadingManager::Mission(area, next)->EnemyTraidingSet.spawnElements;
    const int level = std::max(12, int(rivals.back().ItemLevel) + 4);
    for (const auto& alpaca : Booth::GetBoothAlpaca())
        alpaca->SetCombatStats(Alpaca::GetCombatValues(true, Rarity::epic, uint(level),
                                                       GamedataHandler::GetAlpacaStatTemplateData(level), true));
}

const PanelExample example("TradingMissionInfo", [] {
    ExampleRoom("Research", 4);
    const auto confetti = UseableItem::Create(0, 1, "Confetti", true, InventoryOwner::Me);
    if (const auto loadout = Inventory::Instance().OwnLoadout()) loadout->EquipItem(confetti);
    if (const auto showcase = BaseRoom::Of(Booth::GetShowcase()))
        showcase->SetDynamicToRoom(ExampleAlpaca(), true, Vec3(0), nullptr);
    TakeOffHats();
    TrainTeam();
    const auto [area, mission] = NextMarket(IsInviting);
    Bus::TriggerEventGeneric(
        EventName::OpenTradingMissionInfoUI,
        {EventArgSpec(TradingLevel{TradingLoadingManager::Mission(area, mission)}, {.ID = area, .valueInt = mission})});
});

/// The mission's place in the whole story, from 1.
int StoryPosition(int area, int mission) {
    int position = mission + 1;
    for (int i = 0; i < area; ++i)
        position += int(TradingLoadingManager::TradingBioms()[std::size_t(i)].tradingLevel.size());
    return position;
}

}  // namespace

// --- What is shown

void UI_TradingMissionInfoPanel_v2::setTradingMissionInfo(int biomIdx, int levelIdx, const TradingLevel& tradingLevel) {
    m_currentBiomIdx = biomIdx;
    m_currentLevelIdx = levelIdx;
    const auto& mission = tradingLevel.TradingSequence;
    Fill(TradingType::Mission, mission, mission->Name(),
         !ProgressManager::Instance->AllreadyCompleted(biomIdx, levelIdx));
}

void UI_TradingMissionInfoPanel_v2::setTradingInfo() {
    Fill(TradingType::Replay, GameDataManager::Instance->CustomtradingSequenceToLoad,
         LocaHelper::GetSingleWord("ReplayMission"), true);
}

void UI_TradingMissionInfoPanel_v2::Fill(TradingType type, std::shared_ptr<TradingSequence> mission,
                                         const std::string& name, bool showsReward) {
    m_mission = std::move(mission);
    GameDataManager::Instance->TradingType = type;
    GameDataManager::Instance->currentEnemyLevel = m_mission->EnemyLevel;
    MissionName->SetText(name);
    ShowFoodCost();
    m_won->SetActive(!showsReward);
    constexpr float OneRow = 138, TwoRows = 196;
    constexpr std::size_t Few = 3, InOneRow = 4;
    m_rewards = showsReward ? MissionReward::Promised(*m_mission) : std::vector<RewardLine>();
    reward_pickMaterial->object().Get<Grid>()->Columns = int(m_rewards.size() == InOneRow ? InOneRow : Few);
    reward_pickMaterial->Show(m_rewards, false);
    reward_pickMaterial->object().Parent()->Get<Rect>()->SetHeight(m_rewards.size() > InOneRow ? TwoRows : OneRow);
}

/// Who has too little sees before he taps how much he has, and where the rest is: in the kitchen, or for diamonds.
void UI_TradingMissionInfoPanel_v2::ShowFoodCost() {
    auto& purse = *BaseRessourcesManager::Instance;
    const int held = purse.PlayerPurse().Food, cost = m_mission->FoodCost, missing = std::max(0, cost - held);
    ShowCost(*FoodCost, missing == 0 ? ShortAmount(cost) : ShortAmount(held) + " / " + ShortAmount(cost), missing == 0);
    m_rest->SetActive(missing > 0 && purse.FitsStorage(CostModul(0, cost, 0, 0, 0, 0)));
    if (!m_rest->IsActiveSelf()) return;
    const int cooked = WaitingGoods::In("Kitchen").amount, diamonds = purse.GetPremiumCost(ResourceType::Food, missing);
    const bool isCooked = cooked >= missing;
    m_rest->Find("From")->Get<Image>()->SetSprite(isCooked ? "item-Kitchen" : "icon-gem");
    ShowCost(*m_rest->Find("Price")->Get<Text>(), isCooked ? "+" + ShortAmount(cooked) : std::to_string(diamonds),
             isCooked || purse.CanPurchaseWithPremium(diamonds));
}

void UI_TradingMissionInfoPanel_v2::Shown() {
    if (!m_mission) return;
    m_hasStarted = false;
    const CustomerTrend trend = m_mission->customerTrend;
    TrendPanel->SetActive(trend != CustomerTrend::NoSpecial);
    m_UITrendIconButton->init(trend);
    CloseUseableInvetory();
    FillEmptyBooth();
    updatePlayerState();
    enemyBoothPowerEstimate->SetText(
        BaseRessourcesManager::RessourceFormating(GetSumOfPowerEstimates(m_mission->EnemyTraidingSet)));
    Bus::StartListening(EventName::UpdateBoothUI, this, &UI_TradingMissionInfoPanel_v2::updatePlayerState);
    Bus::StartListening(EventName::UpdateUI, this, &UI_TradingMissionInfoPanel_v2::ShowFoodCost);
    OfferHelp();
}

/// A prettier booth first; who has been in the world shop may also need a berry.
void UI_TradingMissionInfoPanel_v2::OfferHelp() const {
    HelpLoser(HintType::EquipBetterDeco);
    const auto isStrengthened = [](const auto& alpaca) { return alpaca->PowerInfused != 0; };
    if (HasLearned(Lesson::Bonbon) && std::ranges::none_of(Booth::GetBoothAlpaca(), isStrengthened))
        HelpLoser(HintType::DisplayAlpacaBerry);
}

/// That was given since the game was started: who doesn't take it has heard it.
static std::set<HintType> s_advice;
static const world::OnReset s_onReset([] { s_advice.clear(); });

void UI_TradingMissionInfoPanel_v2::HelpLoser(HintType hint) {
    if (FallbackState::Get().LosesTillLastWon == 0 || IsHintRunning()) return;
    const auto& inventory = Inventory::Instance();
    const bool isThere = hint == HintType::EquipBetterDeco      ? bool(inventory.GetBetterItemToEquipForBooth())
                         : hint == HintType::EquipBetterProduct ? bool(inventory.GetBetterProductToEquipForBooth())
                                                                : true;
    if (isThere && s_advice.insert(hint).second) ShowWay(hint);
}

/// A message takes the bill's place: one card would look out below the other.
void UI_TradingMissionInfoPanel_v2::LateFrame() {
    const auto& ui = UI_Director::Get();
    m_bill->SetActive(!m_smallInventoryBehavior->IsActiveSelf() && !ui.IsShown(ui.MessageUIPanel));
}

void UI_TradingMissionInfoPanel_v2::Hidden() {
    Bus::StopListening(EventName::UpdateBoothUI, this, &UI_TradingMissionInfoPanel_v2::updatePlayerState);
    Bus::StopListening(EventName::UpdateUI, this, &UI_TradingMissionInfoPanel_v2::ShowFoodCost);
    ClearRivals();
}

void UI_TradingMissionInfoPanel_v2::ClearRivals() {
    auto& inventory = Inventory::Instance();
    for (const auto& item : inventory.GetItemsByOwner(InventoryOwner::TradingObjects)) inventory.Remove(item);
}

void UI_TradingMissionInfoPanel_v2::updatePlayerState() {
    SetPlayerTeam(*m_mission);
    playerBoothPowerEstimate->SetText(
        BaseRessourcesManager::RessourceFormating(GetSumOfPowerEstimates(m_mission->PlayerTraidingSet)));
    ShowTeams();
    setTrendAffinity();
    ShowHelp();
}

int UI_TradingMissionInfoPanel_v2::EasedPercent() const {
    return int(std::lround(100 * TradingBalanceManager::ApplyBalancingModifier(*m_mission)));
}

/// Who keeps losing sees beside the rival's power how much of it he will not meet this time.
void UI_TradingMissionInfoPanel_v2::ShowHelp() {
    const int percent = EasedPercent();
    m_rivalHelp->SetActive(percent > 0);
    m_rivalHelp->GetInChildren<Text>(true)->SetText(LocaHelper::GetPhrase("Percent", -percent));
}

void UI_TradingMissionInfoPanel_v2::ShowTeams() {
    const auto team = BoothTable::OfPlayer();
    PlayerTransform->Show(*team, true);
    PlayerTransform->ShowPlaces(*team, Booth::GetMaxAlpacaSlots(), Booth::GetMaxWorkerSlots(),
                                MAX_PLAYER_TEAM_SLOT_AMOUNT);
    ClearRivals();
    auto rivals = GetBoothTable(m_mission->EnemyTraidingSet, InventoryOwner::TradingObjects);
    rivals.InventoryOwner = InventoryOwner::TradingObjects;
    EnemyTransform->Show(rivals, true);
    ShowFigures(m_playerFigures, *team);
    ShowFigures(m_enemyFigures, rivals);
}

static int CharmOf(const TradingSet& team) {
    int charm = 0;
    for (const auto& member : team.spawnElements)
        for (const auto& stat : GetCombatStats(member))
            if (stat.Key == StatType::BaseAttraction) charm += stat.Value;
    return charm;
}

/// What they are after, and what they feel at either booth: its charm, and how much of that there is. Somebody
/// important likes both.
void UI_TradingMissionInfoPanel_v2::setTrendAffinity() {
    const CustomerTrend trend = m_mission->customerTrend;
    if (trend == CustomerTrend::NoSpecial) return;
    m_trendName->SetText(LocaHelper::GetTrendName(Trend::Of(trend).name));
    const auto show = [&](Text& text, const TradingSet& team) {
        text.SetText(BaseRessourcesManager::RessourceFormating(CharmOf(team)) + " +" +
                     BaseRessourcesManager::RessourceFormating(GetTrendAffinity(team, trend)));
    };
    show(*m_trendText_Player, m_mission->PlayerTraidingSet);
    show(*m_trendText_Enemy, m_mission->EnemyTraidingSet);
    m_trendText_Player->object().Parent()->Parent()->SetActive(trend != CustomerTrend::Boss);
}

void UI_TradingMissionInfoPanel_v2::ShowTrendIconUI() {
    const CustomerTrend wish = m_mission->customerTrend;
    const char* trend = Trend::Of(wish).name;
    const std::string title = LocaHelper::GetPhrase("TrendIs", LocaHelper::GetTrendName(trend));
    std::string words = LocaHelper::GetTrendDescription(trend);
    const auto feltAt = [&](const TradingSet& team) { return CharmOf(team) + GetTrendAffinity(team, wish); };
    if (wish != CustomerTrend::Boss)
        words += " " + LocaHelper::GetPhrase("TrendShares", feltAt(m_mission->PlayerTraidingSet),
                                             feltAt(m_mission->EnemyTraidingSet));
    ExplainTrend(title, words);
}

void UI_TradingMissionInfoPanel_v2::ExplainTrend(const std::string& title, const std::string& words) const {
    constexpr int Below = 2;
    Bus::TriggerEventGeneric(
        EventName::OpenInfoPopupPanel,
        {EventArgSpec(m_UITrendIconButton->object().Get<Rect>().Get(), {.valueString = title, .valueInt = Below}),
         EventArg{.valueString = words}});
}

/// More is better, but it is not all.
void UI_TradingMissionInfoPanel_v2::ExplainOurPower() {
    Explain(*playerBoothPowerEstimate->object().Parent()->Get<Rect>(), LocaHelper::GetStatName("TradingPowerSummary"),
            LocaHelper::GetPhrase("PowerMeans"), UI_InfoPopupPanel::AnchorDirection::TopAnchored);
}

void UI_TradingMissionInfoPanel_v2::ExplainTheirPower() {
    const int less = EasedPercent();
    Explain(
        *enemyBoothPowerEstimate->object().Parent()->Get<Rect>(), LocaHelper::GetStatName("TradingPowerSummary"),
        less > 0 ? LocaHelper::GetPhrase("RivalEases", less) : LocaHelper::GetStatDescription("TradingPowerSummary"),
        UI_InfoPopupPanel::AnchorDirection::TopAnchored);
}

// --- Tools

void UI_TradingMissionInfoPanel_v2::setupUseableButtons() {
    const auto research = Inventory::Instance().GetFirstItem("Research");
    const auto loadout = Inventory::Instance().OwnLoadout();
    m_useables->SetActive(research && loadout && HasTools());
    if (!research || !loadout || !HasTools()) return;
    const int open = GamedataHandler::GetUseableRoomInfo(research->Level()).SlotSize;
    for (int i = 0; i < int(m_useableSlots.size()); ++i) {
        Object& slot = *m_useableSlots[std::size_t(i)];
        const auto useable = loadout->GetEquippedItem(i);
        slot.Find("Filled")->SetActive(useable != nullptr);
        slot.Find("Free")->SetActive(!useable && i < open);
        slot.Find("Locked")->SetActive(!useable && i >= open);
        if (useable)
            slot.Find("Filled/Icon")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(useable->ItemTypeName()));
        auto& tap = slot.Get<Button>()->OnClick;
        tap.RemoveAll();
        if (useable || i < open)
            tap.Add([this] { ClickOnEquipmentSlot(); });
        else
            tap.Add([] { TellPlayer(LocaHelper::GetFeedbackMessageText("UseableRecipeLocked")); });
    }
}

void UI_TradingMissionInfoPanel_v2::ClickOnEquipmentSlot() {
    Tell(HintStep::CLOSEPANEL);  // no arrow points through the bag
    m_smallInventoryBehavior->SetActive(true);
}

void UI_TradingMissionInfoPanel_v2::CloseUseableInvetory() {
    m_smallInventoryBehavior->SetActive(false);
    setupUseableButtons();
}

// --- Go!

/// Since there was room for the last time.
static bool s_knowsPurseIsFull = false;
static const world::OnReset s_forgets([] { s_knowsPurseIsFull = false; });

void UI_TradingMissionInfoPanel_v2::onStartButtonClick() {
    Tell(HintStep::CLOSEPANEL);
    if (BaseRessourcesManager::Instance->PlayerPurse().Food < m_mission->FoodCost)
        return AskForFood(m_mission->FoodCost);
    if (Booth::GetBoothAlpaca().empty() && Booth::GetBoothWorker().empty()) {
        Bus::TriggerEvent(EventName::OpenBoothShowCaseUI);  // where that can be changed
        return TellInPanel("InvalidBoothSetup");
    }
    const auto go = [this] { SetOff([this] { StartMission(); }); };
    const auto lost = WhatFindsNoRoom();
    if (lost.empty() || std::exchange(s_knowsPurseIsFull, true)) return go();
    UI_MessagePanel::ShowNoRoom(Overflow::Words(lost), go);
}

/// Nobody plays for nothing without knowing it. Empty when at least some of the coins find room.
std::map<std::string, int> UI_TradingMissionInfoPanel_v2::WhatFindsNoRoom() const {
    bool isForNothing = false;
    std::map<std::string, int> lost;
    for (const auto& reward : m_rewards) {
        const std::string& type = reward.Item->ItemTypeName();
        const int all = int(reward.Item->Level()), without = Overflow::WouldLose(type, all);
        if (without <= 0) continue;
        lost[type] += without;
        isForNothing |= type == BaseRessourcesManager::ALPACACOINKEY && without == all;
    }
    if (isForNothing) return lost;
    s_knowsPurseIsFull = false;
    return {};
}

/// Who buys it has said already that he wants to go.
void UI_TradingMissionInfoPanel_v2::AskForFood(int cost) {
    UI_MessagePanel::ShowMissing(CostModul(0, cost, 0, 0, 0, 0), [panel = Ref(this)] {
        if (panel && panel->object().IsActive()) panel->onStartButtonClick();
    });
}

void UI_TradingMissionInfoPanel_v2::StartMission() {
    if (m_hasStarted || !BaseRessourcesManager::Instance->Pay(CostModul(0, m_mission->FoodCost, 0, 0, 0, 0))) return;
    m_hasStarted = true;
    const bool isStory = GameDataManager::Instance->TradingType == TradingType::Mission;
    const auto [area, mission] =
        isStory ? std::pair(m_currentBiomIdx, m_currentLevelIdx) : TradingLoadingManager::PlayedReplay;
    PaidMatch::Begin((isStory ? "" : "again ") + std::to_string(area + 1) + "-" + std::to_string(mission + 1),
                     m_mission->FoodCost, 0);
    if (isStory) GameDataManager::Instance->TriedMissionIndex = StoryPosition(m_currentBiomIdx, m_currentLevelIdx);
    TrackDataForStart();
    Tell(Trigger::TRIGGERSTARTBUTTON);
    auto& tools = m_mission->PlayerTradingUsableElements.tradingUsableElements;
    tools.clear();
    if (const auto loadout = Inventory::Instance().OwnLoadout())
        for (const auto& item : loadout->GetEquippedItem()) tools.push_back({item->ItemTypeName(), item->Level()});
    if (!isStory) return Travel(Journey::ToMatch);
    ProgressManager::Instance->SetLastTriedLevel(m_currentBiomIdx, m_currentLevelIdx);
    Bus::TriggerIdValueEvent(EventName::LoadLevel, m_currentBiomIdx, m_currentLevelIdx);
}

static void FindBestTeam() { ProgressManager::Instance->UpdateBestGear(uint(GamedataHandler::GetPlayerLevel().Level)); }

void UI_TradingMissionInfoPanel_v2::TrackDataForStart() const {
    FindBestTeam();
    const auto ratios = MissionReport(*m_mission).Ratios();
    if (GameDataManager::Instance->TradingType != TradingType::Mission)
        return Report("trade_show_daily_started", ratios);
    const int losses = FallbackState::Get().LosesTillLastWon;
    auto started = ratios, popup = ratios;
    started.push_back({"play_num", losses + 1});
    popup.push_back({"ts_started", "1"});
    Report("trade_show_started", started);
    Report("result_trade_show_started_pop_up", popup);
}

void UI_TradingMissionInfoPanel_v2::SendDataOnClose() {
    if (GameDataManager::Instance->TradingType == TradingType::Mission) {
        FindBestTeam();
        auto closed = MissionReport(*m_mission).Ratios();
        closed.push_back({"ts_started", "0"});
        Report("result_trade_show_started_pop_up", closed);
    }
    ScreenCancel();
}

}  // namespace tundrel
