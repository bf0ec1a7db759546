#include "ui/characters/others/online_player_list_button.h"

#include <utility>

#include "engine/scene/type.h"
#include "online/firebase_manager.h"
#include "online/online_manager.h"

namespace tundrel {

static const auto known = engine::KnownType<OnlinePlayerListButton>("OnlinePlayerListButton")
                              .Call<&OnlinePlayerListButton::VisitFarm>("VisitFarm")
                              .Call<&OnlinePlayerListButton::DeleteID>("DeleteID");

void OnlinePlayerListButton::InitButton(const Farm& friendsFarm) { Init(friendsFarm, true); }

void OnlinePlayerListButton::InitButtonNeighbour(const Farm& farm) { Init(farm, false); }

void OnlinePlayerListButton::Init(const Farm& farm, bool isFriend) {
    m_id = farm.FireID;
    DeleteButton->SetActive(isFriend);
    PlayerID->SetText("ID: " + m_id + (m_id == FirebaseManager::GetFirebaseID() ? "(ME)" : ""));
    const bool isUnknown = !isFriend && farm.FarmName.empty();
    FarmNameLevel->SetText(isUnknown ? "Name:Unknown Neighbour(?)"
                                     : "Name:" + OnlineManager::FilterSwearWords(farm.FarmName) + "(" +
                                           std::to_string(farm.PlayerLevel) + ")");
}

void OnlinePlayerListButton::VisitFarm() {
    if (!std::exchange(startedInFarm, true)) OnVisit.Raise(m_id);
}

}  // namespace tundrel
