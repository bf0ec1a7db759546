#include "visitors/games/room_minigame.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "economy/overflow.h"
#include "economy/resources.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/farm/fly_home.h"

namespace tundrel {

using namespace engine;

void RoomMinigame::Begin() {
    isCompleted = false;
    m_isPlayed = true;
    ClaimButton->SetInteractable(false);
    m_claimLabel->SetText(LocaHelper::GetPhrase(m_prize.task));
    m_feast->SetActive(false);
    ShowReward(0);
}

/// While it is asked whether he really wants to go, the game waits.
bool RoomMinigame::IsPlaying() const {
    return m_isPlayed && !isCompleted && PanelNavigator::Instance->currentActivePanel == this;
}

bool RoomMinigame::AnswerBack() {
    if (!IsPlaying() || m_soFar == 0) return false;
    AskPlayer(LocaHelper::GetFeedbackMessageText("LeaveGame"),
              [] { Bus::TriggerEvent(EventName::ScreenCancel_Instant); });
    return true;
}

Shared<Worker> RoomMinigame::HelperIn(const Building& room) {
    const auto all = Inventory::Instance().GetWorker(InventoryOwner::Me);
    const auto own =
        std::ranges::find_if(all, [&](const auto& worker) { return worker->GetPlacedBuilding().get() == &room; });
    if (own != all.end()) return *own;
    if (!all.empty()) return all.front();
    const auto look = ItemFactory::GetRandomHumanLook(HumanType::Employee);
    return std::make_shared<Worker>(1, std::string(Worker::WORKER), look, InventoryOwner::Me, false);
}

void RoomMinigame::ShowReward(int soFar) {
    m_soFar = soFar;
    m_rewardText->SetText(ShortAmount(soFar));
    ClaimButton->object().Find("Cost")->SetActive(soFar > 0);
    if (soFar > 0) m_firstTry->End();
}

void RoomMinigame::Finish() {
    if (!IsPlaying()) return;
    isCompleted = true;
    ClaimButton->SetInteractable(true);
    m_claimLabel->SetText(LocaHelper::GetSingleWord("Claim"));
    m_feast->SetActive(true);
    ShowReward(Pay(Reward()));
    Tell(true);
}

void RoomMinigame::Claim() {
    if (!isCompleted) return;
    PlaySound(m_prize.sound);
    Collect();
    ScreenCancel();
}

void RoomMinigame::Hidden() {
    if (isCompleted)
        Collect();
    else if (m_isPlayed)
        Tell(false);
    m_isPlayed = false;
}

void RoomMinigame::Collect() {
    isCompleted = m_isPlayed = false;
    if (m_soFar > 0) FlyHome(ClaimButton->object().WorldPosition(), m_prize.resource, 8);
}

int RoomMinigame::Pay(int amount) {
    const auto kind = Resource::Of(m_prize.resource)->type;
    const int lost = BaseRessourcesManager::Instance->Add(kind, amount, false);
    Overflow::Note(kind, lost);
    return amount - lost;
}

void RoomMinigame::Tell(bool isComplete) const {
    Report("farm_activity_pop_up", {{"activity_complete", isComplete ? 1 : 0}, {"activity_type", m_prize.activity}});
}

}  // namespace tundrel
