#include "neighbours/ui_multiplayer_list.h"

#include <algorithm>
#include <tuple>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/gamedata_handler.h"
#include "engine/app/system.h"
#include "engine/base/strings.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "framework/ask_to_proceed.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "neighbours/online_player_list_button.h"
#include "online/firebase_manager.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_MultiplayerList>()
                       .Call<&UI_MultiplayerList::AddFriendPanelOpen>()
                       .Call<&UI_MultiplayerList::CancelAddFriendPanel>()
                       .Call<&UI_MultiplayerList::AddnewFriend>()
                       .Call<&UI_MultiplayerList::RefreshNeighbourhood>()
                       .Call<&UI_MultiplayerList::ShareID>();

const PanelEvent<UI_Director> opens(EventName::OpenMultiplayerListUI, &UI_Director::MultiplayerListPanel);

/// Somebody else of the herd comes first.
void LetNextLookOut(OnlinePlayerSave& farm, int number) {
    for (auto& [type, values] : farm.FarmData.l) {
        if (type != "LS") continue;
        auto looks = JsonHelper::FromJson<std::string>(values.front());
        if (looks.empty()) continue;
        std::ranges::rotate(looks, looks.begin() + number % std::ssize(looks));
        values.front() = JsonHelper::ToJson(looks);
    }
}

/// The player's own farm, as others would see it under other names.
const PanelExample example("MultiplayerList", [] {
    auto& online = *OnlineManager::Instance;
    const std::string farm = FarmSnapshot::OfOwnFarm();
    const std::tuple<const char*, const char*, int> friends[] = {{"4f7c-19ab", "Villa Wool", 14},
                                                                 {"81d0-33e2", "Hay Five", 11},
                                                                 {"c5a9-7b10", "Muddy Paradise", 9},
                                                                 {"02ee-d4f6", "Grandma's Revenge", 12},
                                                                 {"9b3c-5a7d", "Soup & Sons", 8}};
    int number = 0;
    for (const auto& [id, name, level] : friends) {
        online.GenerateFarmLookByCompressed(id, farm, UI_MultiplayerList::FriendList);
        auto& known = *online.GetFriendList().back().onlinePlayerSave;
        known.FarmName = name;
        known.PlayerLevel = level;
        LetNextLookOut(known, ++number);
    }
    Bus::TriggerEvent(EventName::OpenMultiplayerListUI);
});
const PanelExample neighbours("MultiplayerList-Neighbours", [] {
    auto& online = *OnlineManager::Instance;
    for (const char* name : {"Three Hens Left", "", "Blue Monday", "", "Carrot Cake"}) {
        const int number = int(online.GetNeighbourList().size());
        online.GenerateFarmLookByCompressed("hill-" + std::to_string(number), FarmSnapshot::OfOwnFarm(),
                                            UI_MultiplayerList::Neighbourhood);
        auto& farm = *online.GetNeighbourList().back().onlinePlayerSave;
        farm.FarmName = name;
        farm.PlayerLevel = 11 + number;
        LetNextLookOut(farm, number);
        if (farm.FarmName.empty()) farm.FarmData = {};
    }
    online.ReturnsToList = UI_MultiplayerList::Neighbourhood;
    Bus::TriggerEvent(EventName::OpenMultiplayerListUI);
});

constexpr int LowestLevel = 10;  // that has neighbours

bool IsYoung() { return int(GamedataHandler::GetPlayerLevel().Level) < LowestLevel; }

}  // namespace

void UI_MultiplayerList::Created() {
    Players->Fill(0, [this](RecyclingList& list, int index) { return RowOf(list, index); });
    ToFriendBtn->OnChange.Add([this](bool on) {
        if (on) SetTap(FriendList);
    });
    ToNeighbourBtn->OnChange.Add([this](bool on) {
        if (on) SetTap(Neighbourhood);
    });
    Tween::MoveX(*Binoculars, Binoculars->Position().x - 18, 0.7f).Ease(Ease::InOutSine).LoopForthAndBack();
}

void UI_MultiplayerList::Shown() {
    AddFriendPanel->SetActive(false);
    loaded = false;
    if (const auto tab = std::exchange(OnlineManager::Instance->ReturnsToList, std::nullopt))
        (*tab == FriendList ? ToFriendBtn : ToNeighbourBtn)->SetOn(true);
    UpdateList();
}

// --- The list

std::vector<FarmSetup> UI_MultiplayerList::Farms() const {
    auto& online = *OnlineManager::Instance;
    return SelectedTab == FriendList ? online.GetFriendList() : online.GetNeighbourList();
}

void UI_MultiplayerList::SetTap(int selectedTab) {
    if (std::exchange(SelectedTab, selectedTab) != selectedTab) Players->SetCount(0, true);
    UpdateList();
}

void UI_MultiplayerList::UpdateList() {
    wasFetching = false;
    m_farms = Farms();
    Players->SetCount(int(m_farms.size()));
    ShowFirstCard();
}

void UI_MultiplayerList::ShowFirstCard() {
    const bool isFriends = SelectedTab == FriendList;
    RefreshNeighbour->Get<Button>()->SetNotYet(IsYoung());
    DescriptionText->SetText(LocaHelper::GetPhrase(isFriends ? "FriendCode" : "FarmsLikeYours"));
    constexpr std::size_t Short = 10, Long = 18;
    std::string id = FirebaseManager::GetFirebaseID();
    if (id.size() > Long) id.insert(id.size() / 2, "\n");  // it has no blank to break at
    PlayerID->SetText((id.size() <= Short ? "ID: " : "ID: \n") + id);
    for (const auto& part : {Code, ShareButton, AddfriendButton}) part->SetActive(isFriends);
    Binoculars->SetActive(!isFriends);
    Nobody->SetActive(m_farms.empty());
    const char* why = !app::IsOnline() ? "FriendsAreOffline"
                      : isFriends      ? "NoFriendsYet"
                      : IsYoung()      ? "NeighboursComeLater"
                                       : "NobodyInSight";
    m_why->SetText(LocaHelper::GetPhrase(why, LowestLevel));
}

void UI_MultiplayerList::Frame() {
    const bool isFetching = FirebaseManager::Instance && FirebaseManager::Instance->fetchingNeighbour;
    if (isFetching)
        wasFetching = true;
    else if (std::exchange(wasFetching, false) && SelectedTab != FriendList)
        UpdateList();
    FetchingSymbol->SetActive(isFetching && SelectedTab != FriendList);
    RefreshNeighbour->SetActive(!isFetching && SelectedTab != FriendList);
}

Ref<Object> UI_MultiplayerList::RowOf(RecyclingList& list, int index) {
    if (index < 0 || index >= int(m_farms.size())) return nullptr;
    constexpr float Narrowest = 228, Edges = 20;
    const auto view = list.NewRow("OnlinePlayer");
    view->Get<Rect>()->SetWidth(list.LengthOfWholeRows(Narrowest, Edges));
    auto& row = *view->Get<OnlinePlayerListButton>();
    const auto& farm = *m_farms[std::size_t(index)].onlinePlayerSave;
    SelectedTab == FriendList ? row.InitButton(farm) : row.InitButtonNeighbour(farm);
    row.OnVisit.RemoveAll();
    row.OnVisit.Add([this](const std::string& id) { Visit(id); });
    row.OnDelete.RemoveAll();
    row.OnDelete.Add([this](const std::string& id) { Forget(id); });
    return view;
}

// --- The way there

/// The farm as it is today, or as it was last seen. Where there is none, the list begins anew.
void UI_MultiplayerList::Visit(const std::string& id) {
    if (!FirebaseManager::Instance) return;
    const int tab = SelectedTab;
    const auto go = [panel = Ref(this), id, tab] {
        if (!panel || !panel->object().IsActive() || panel->SelectedTab != tab) return;  // he thought better of it
        const auto farms = panel->Farms();
        const auto found = std::ranges::find(farms, id, [](auto& farm) { return farm.onlinePlayerSave->FireID; });
        if (found == farms.end() || !panel->GoToFarm(*found)) panel->UpdateList();
    };
    FirebaseManager::Instance->CheckOnlineSaveState(id, go, tab);
}

bool UI_MultiplayerList::GoToFarm(const FarmSetup& farmSetup) {
    if (loaded) return true;
    loaded = OnlineManager::Instance->VisitFarm(farmSetup);
    return loaded;
}

// --- Who belongs to it

void UI_MultiplayerList::Forget(const std::string& id) {
    AskPlayer(LocaHelper::GetPhrase("ForgetFriend"), [panel = Ref(this), id] {
        OnlineManager::Instance->RemoveID(id);
        if (panel) panel->UpdateList();
    });
}

void UI_MultiplayerList::AddFriendPanelOpen() {
    addPlayerText->SetText("");
    AddFriendPanel->SetActive(true);
    addPlayerText->Begin();
}

void UI_MultiplayerList::CancelAddFriendPanel() { AddFriendPanel->SetActive(false); }

void UI_MultiplayerList::AddnewFriend() {
    const std::string id(Trim(addPlayerText->GetText()));
    if (id.empty()) return TellPlayer(LocaHelper::GetPhrase("FriendCodeMissing"));
    AddFriendPanel->SetActive(false);
    if (!FirebaseManager::Instance) return;
    FirebaseManager::Instance->CheckOnlineSaveState(
        id,
        [panel = Ref(this)] {
            if (panel) panel->UpdateList();
        },
        FriendList);
}

void UI_MultiplayerList::RefreshNeighbourhood() {
    if (IsYoung()) return TellPlayer(LocaHelper::GetPhrase("NeighboursComeLater", LowestLevel));
    if (FirebaseManager::Instance) FirebaseManager::Instance->ResetNeighbour();
    ShowFirstCard();
}

void UI_MultiplayerList::ShareID() {
    Services::Get().shareSheet->Share("Share your Farm!", "Friendship begins!",
                                      "Visit my farm with ID:" + FirebaseManager::GetFirebaseID() + "\nCheers\n\n");
}

}  // namespace tundrel
