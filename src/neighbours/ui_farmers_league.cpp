#include "neighbours/ui_farmers_league.h"

#include <algorithm>
#include <functional>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/unbiased_time.h"
#include "economy/base_ressources_manager.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "framework/ask_to_proceed.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/lootbox.h"
#include "online/farm_name.h"
#include "online/firebase_manager.h"
#include "online/online_manager.h"
#include "scenes/item_factory.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<MultiplayerRankingButton> row;
const auto known = KnownType<UI_FarmersLeague>().Call<&UI_FarmersLeague::ClaimReward>();

const PanelEvent<UI_Director> opens(EventName::openFarmersLeaguePanel, &UI_Director::FarmerRankingListPanel);

constexpr int RanksWithChest = 10;

/// On the podium everybody beams.
LookStats Beaming(LookStats look) {
    const auto& eyes = ItemFactory::Instance->data.ParentEyeLabel;
    look.PEI = int(std::ranges::find(eyes, "Eye_Happy") - eyes.begin());
    return look;
}

/// Somebody who has won enough markets to take part, and some more.
void TakePart() {
    ProgressManager::Instance->SetLastTriedLevel(1, 9);
    ProgressManager::Instance->CompleteLevel();
    OnlineManager::Instance->onlineHighscoreSaveList.CurrentTradeMissions = 11;
}

const PanelExample example("FarmerRankingList", [] {
    TakePart();
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
});
void EndPeriod(int rank, int markets) {
    TakePart();
    OnlineManager::Instance->onlineHighscoreSaveList.RewardedRank = rank;
    OnlineManager::Instance->onlineHighscoreSaveList.RewardedTradeMissions = markets;
    Bus::TriggerEvent(EventName::openFarmersLeaguePanel);
}
const PanelExample won("FarmerRankingList-Won", [] { EndPeriod(3, 41); });
const PanelExample lost("FarmerRankingList-Lost", [] { EndPeriod(12, 6); });

}  // namespace

// --- A farm

void MultiplayerRankingButton::Init(int rank, int score, const std::string& FarmName, bool isPlayer,
                                    const std::string& IconReward) {
    constexpr Color Milk = Color::Hex(0xFFF9EE), Cream = Color::Hex(0xFAE4C3), Butter = Color::Hex(0xF8D077),
                    Medals[] = {Color::Hex(0xF2AE3D), Color::Hex(0xDCECEA), Color::Hex(0xC48A58)};
    constexpr float Sizes[] = {68, 64, 60, 56};
    YourRank->SetActive(isPlayer);
    Paper->SetColor(isPlayer ? Butter : Cream);
    FarmNameText->SetText(FarmName);
    ScoreText->SetText(BaseRessourcesManager::RessourceFormating(score));
    RankText->SetText(std::to_string(rank));
    Medal->SetColor(rank >= 1 && rank <= 3 ? Medals[rank - 1] : Milk);
    RewardImage->object().SetActive(rank <= RanksWithChest && score > 0);
    RewardImage->SetSprite(IconReward);
    const float size = Sizes[std::clamp(rank, 1, 4) - 1];
    RewardImage->object().Get<Rect>()->SetSize({size, size});
    FirstRankTrophy->SetActive(rank == 1);
}

/// Always the same for the same farm. What its alpacas look like, the list doesn't know.
void MultiplayerRankingButton::ShowFace(const std::string& farm, bool isPlayer) {
    constexpr std::size_t Neighbours = 6;
    const std::size_t neighbour = std::hash<std::string>()(farm) % Neighbours + 1;
    Face->SetSprite(isPlayer ? "item-Alpaca" : "neighbour-" + std::to_string(neighbour));
}

// --- All of them

void UI_FarmersLeague::Created() {
    Farms->Fill(0, [this](RecyclingList& list, int index) { return OnGetItemByIndex(list, index); });
}

void UI_FarmersLeague::Shown() {
    TimeTillFinished->SetText("-");
    featureIsActivated = OnlineManager::Instance && OnlineManager::Instance->FarmersLeagueIsActivated();
    RewardPanel->SetActive(false);
    IsOutOfOrderOverlay->SetActive(!featureIsActivated);
    IsOfflineOverlay->SetActive(false);
    LoadingSymbol->SetActive(featureIsActivated);
    Empty->SetActive(!featureIsActivated);
    TimeLeft->SetActive(featureIsActivated);
    if (!featureIsActivated) {
        nodes.clear();
        Farms->SetCount(0, true);
        return ShowRank();
    }
    m_loadingSince = clock::UnscaledNow();
    RefreshList(false);
    WasOfflineOnOpen = !app::IsOnline();
    ShowAnswer();
    if (!WasOfflineOnOpen) Refresh();
}

void UI_FarmersLeague::Refresh() {
    m_askedAt = clock::UnscaledNow();
    if (!FirebaseManager::Instance) return;
    const auto tell = [panel = Ref(this)](void (UI_FarmersLeague::*what)()) {
        return [panel, what] {
            if (panel && panel->object().IsActive()) ((*panel).*what)();
        };
    };
    FirebaseManager::Instance->UpdateFarmersLeagueRankList(tell(&UI_FarmersLeague::UpdateHighScoreList),
                                                           tell(&UI_FarmersLeague::GetReward));
    if (OnlineManager::Instance->GetRewardedRank() != 0) GetReward();
}

void UI_FarmersLeague::Frame() {
    if (!featureIsActivated) return;
    if (WasOfflineOnOpen && app::IsOnline()) {
        WasOfflineOnOpen = false;
        m_loadingSince = clock::UnscaledNow();
        Refresh();
    }
    // While the player gets his place nobody answers, and a lost answer never comes.
    constexpr double Often = 2;
    if (LoadingSymbol->IsActiveSelf() && !WasOfflineOnOpen && clock::UnscaledNow() > m_askedAt + Often) Refresh();
    ShowAnswer();
    ShowTimeLeft();
}

/// Breathing rows for a moment, then calm words until the list comes.
void UI_FarmersLeague::ShowAnswer() {
    constexpr double Patience = 6;
    const bool isLate = LoadingSymbol->IsActiveSelf() && clock::UnscaledNow() > m_loadingSince + Patience;
    const bool isAlone = WasOfflineOnOpen || isLate;
    IsOfflineOverlay->SetActive(isAlone);
    TimeLeft->SetActive(!isAlone);
    Empty->SetActive(isAlone && nodes.empty());
}

void UI_FarmersLeague::ShowTimeLeft() {
    const auto end = FirebaseManager::Instance ? FirebaseManager::Instance->GetLeagueEndingStep() : 0;
    const auto left = end == 0 ? 0 : ToSeconds(end - UnbiasedTime::GetServerTime().Ticks);
    TimeTillFinished->SetText(left > 0 ? KVRUtils::ConvertSecToFormat(int(left), 2) : "-");
    if (end != 0 && left <= 0 && !std::exchange(TimeOutCheck, true)) Refresh();
}

void UI_FarmersLeague::UpdateHighScoreList() {
    LoadingSymbol->SetActive(false);
    RefreshList(true);
}

void UI_FarmersLeague::RefreshList(bool sendEvent) {
    TimeOutCheck = false;
    playerIndex = -1;
    nodes = FirebaseManager::Instance ? FirebaseManager::Instance->currentFarmersLeagueNodes
                                      : std::vector<FirebaseFarmersLeagueNode>();
    const std::string player = FirebaseManager::GetFirebaseID();
    std::erase_if(nodes, [&](const auto& node) { return node.Score == 0 && node.FirebaseID != player; });
    std::stable_sort(nodes.begin(), nodes.end());
    int rank = 0, score = -1;
    for (auto& node : nodes) {
        if (std::exchange(score, node.Score) != node.Score) ++rank;
        node.Rank = rank;
        const bool isPlayer = node.FirebaseID == player;
        node.FarmName = isPlayer ? FarmNameOnSigns() : FarmNameOnSigns(node.FarmName);
        if (!isPlayer) continue;
        playerIndex = int(&node - nodes.data());
        if (sendEvent) Report("farmers_league_open", {{"farmers_league_rank", rank}});
    }
    constexpr int Above = 2;  // of those before him
    Farms->SetCount(int(nodes.size()), true);
    if (playerIndex >= 0) Farms->MoveTo(std::max(0, playerIndex - Above));
    ShowRank();
}

void UI_FarmersLeague::ShowRank() {
    const int rank = playerIndex >= 0 ? nodes[std::size_t(playerIndex)].Rank : 0;
    const bool bringsChest = rank >= 1 && rank <= RanksWithChest && nodes[std::size_t(playerIndex)].Score > 0;
    Title->SetText(rank > 0 ? LocaHelper::GetPhrase("LeaguePlace", rank) : LocaHelper::GetSingleWord("FarmersLeague"));
    for (int chest = 1; chest <= int(Reached.size()); ++chest)
        Reached[std::size_t(chest - 1)]->SetActive(bringsChest && std::min(rank, 4) == chest);
}

Ref<Object> UI_FarmersLeague::OnGetItemByIndex(RecyclingList& listView, int index) const {
    constexpr float Least = 84;
    if (index < 0 || index >= int(nodes.size())) return nullptr;
    const auto& node = nodes[std::size_t(index)];
    const auto view = listView.NewRow("Multiplayer_RankingButton");
    view->Get<Rect>()->SetHeight(listView.LengthOfWholeRows(Least));
    const auto row = view->Get<MultiplayerRankingButton>();
    row->Init(node.Rank, node.Score, node.FarmName, index == playerIndex, GetIconByRank(node.Rank));
    row->ShowFace(node.FirebaseID, index == playerIndex);
    return view;
}

// --- The chest

std::string UI_FarmersLeague::GetIconByRank(int rank) {
    constexpr const char* RewardSprites[] = {"item-Addon-LeagueChest-Gold", "item-Addon-LeagueChest-Silver",
                                             "item-Addon-LeagueChest-Bronze", "item-Addon-LeagueChest-Iron"};
    return RewardSprites[rank >= 1 && rank <= 3 ? rank - 1 : 3];
}

void UI_FarmersLeague::GetReward() { ShowReward(OnlineManager::Instance->GetRewardedRank()); }

void UI_FarmersLeague::ShowReward(int lastSeasionRank) {
    if (!object().IsActive() || lastSeasionRank == 0) return;
    const bool hasChest = lastSeasionRank >= 1 && lastSeasionRank <= RanksWithChest;
    RewardSlotPanel->SetActive(hasChest);
    if (hasChest) RewardIcon->SetSprite(GetIconByRank(lastSeasionRank));
    ClaimText->object().Parent()->Get<Rect>()->Fill({hasChest ? 80.f : 14.f, 5, 14, 12});
    ClaimText->SetText(LocaHelper::GetSingleWord(hasChest ? "Claim" : "NextTime"));
    RewardRankText->SetText(LocaHelper::GetPhrase(hasChest ? "LeagueWon" : "LeaguePlace", lastSeasionRank));
    RewardTradeMissionsText->SetText(
        BaseRessourcesManager::RessourceFormating(OnlineManager::Instance->GetRewardedPoints()));
    if (RewardPanel->IsActiveSelf()) return;
    RewardPanel->SetActive(true);
    auto& inventory = Inventory::Instance();
    const auto herd = inventory.GetAlpacas(true, InventoryOwner::Me);
    const auto& step = *Steps[std::size_t(std::min(lastSeasionRank, int(Steps.size())) - 1)];
    Winner->object().Get<Rect>()->SetPosition(step.Get<Rect>()->Position());
    if (!herd.empty()) Winner->SetAlpaca(herd.front());
    for (std::size_t i = 0; i < Others.size(); ++i) {
        Others[i]->object().SetActive(int(i) != lastSeasionRank - 1);
        Others[i]->SetLook(Beaming(inventory.GetLookStat(inventory.GetRandomLookByRarity(Rarity::rare))));
    }
}

/// The record changes with what it brings: a save holds both, or neither.
void UI_FarmersLeague::ClaimReward() {
    const int rank = OnlineManager::Instance->GetRewardedRank();
    const auto end = [this] {
        RewardPanel->SetActive(false);
        OnlineManager::Instance->ClaimRewardedRank();
    };
    if (rank < 1 || rank > RanksWithChest) return end();
    const LootboxItem chest(uint(std::min(rank, 4)), "LeagueChest", InventoryOwner::TradingMission, 1);
    AskIfTooMuch(chest.GetLootboxResult(), 1, [rank, end, level = chest.Level()] {
        if (OnlineManager::Instance->GetRewardedRank() != rank) return;
        end();
        if (rank == 1) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "WFL", 1);
        LootboxItem::Create(0, level, "LeagueChest", true, InventoryOwner::Me, 1)->OpenObject(true);
    });
}

}  // namespace tundrel
