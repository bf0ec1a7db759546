#include "ui/rooms/ui_room_action_button.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/numbers.h"
#include "engine/data/json.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/types/breeding_room.h"
#include "framework/cost_text.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "online/google_mobile_ads_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_RoomActionButton> button;
static const KnownType<UI_RoomActionInstantButton> instant;
static const auto film = KnownType<UI_RoomActionAdSpeedButton>().Call<&UI_RoomActionAdSpeedButton::Watch>();

void UI_RoomActionButton::setButton(const std::string& buttonName, const std::string& buttonIcon) {
    m_buttonName->SetText(buttonName);
    m_buttonIcon->SetSprite(buttonIcon);
}

// --- For diamonds

void UI_RoomActionInstantButton::Created() {
    Bus::StartListening(EventName::UpdateUI, this, &UI_RoomActionInstantButton::UpdateTick);
}

void UI_RoomActionInstantButton::Shown() { Start(Tick()); }

Routine UI_RoomActionInstantButton::Tick() {
    for (;;) {
        UpdateTick();
        co_await Seconds(UPDATEINTERVALL);
    }
}

void UI_RoomActionInstantButton::Init(const IDRef& job, bool isOffice) {
    const auto& jobs = *ProcessManager::Instance;
    const RoomId room(job.RID);
    const GridId grid(job.GID);
    m_isBuilding =
        jobs.HasRoomEvent(RoomProcess::Building, room, grid) || jobs.HasRoomEvent(RoomProcess::Upgrade, room, grid);
    m_isOffice = isOffice;
    m_IDRef = job;
    UpdateTick();
}

void UI_RoomActionInstantButton::UpdateTick() {
    if (!object().IsActive() || !ProcessManager::Instance) return;
    const auto& purse = *BaseRessourcesManager::Instance;
    const int seconds = ProcessManager::Instance->CompleteQueueTime(m_IDRef);
    const int price =
        m_isBuilding ? purse.PremiumBuildingTimeCost(seconds, m_isOffice) : purse.PremiumTimeCost(seconds);
    ShowCost(*PremiumCost, price == 0 ? LocaHelper::GetSingleWord("Free") : std::to_string(price),
             purse.CanPurchaseWithPremium(price));
    if (!BaseRessourcesManager::IsTutorialFree()) EnablePremiumCostDisplay(true);
}

void UI_RoomActionInstantButton::EnablePremiumCostDisplay(bool enabled) { m_PremiumCostPanel->SetActive(enabled); }

void UI_RoomActionInstantButton::SetAdditionalActionInfoText(const std::string& text) {
    if (m_additionalActionText) m_additionalActionText->SetText(text.empty() ? LocaHelper::GetSingleWord("Now") : text);
}

// --- For a film

using Film = UI_RoomActionAdSpeedButton;

static AdType KindOf(Film::Speedup actionType) {
    switch (actionType) {
        case Film::Speedup::Breeding:
            return AdType::BreedingTimeSpeedup;
        case Film::Speedup::Decoration:
            return AdType::DecorationTimeSpeedup;
        case Film::Speedup::Spindle:
            return AdType::SpindleTimeSpeedup;
        default:
            return AdType::BuildingTimeSpeedup;
    }
}

static const AdValueInfoData& Worth() {
    return GamedataHandler::GetAdValueInfoData(Inventory::Instance().GetHQLevel());
}

bool UI_RoomActionAdSpeedButton::Pays(Speedup actionType, const IDRef& job, bool isOffice) {
    constexpr int TooShort = 30;
    const auto& purse = *BaseRessourcesManager::Instance;
    const int seconds = ProcessManager::Instance->CompleteQueueTime(job);
    const int price = actionType == Speedup::Building ? purse.PremiumBuildingTimeCost(seconds, isOffice)
                                                      : purse.PremiumTimeCost(seconds);
    return GoogleMobileAdsManager::Instance->CheckAdsState(KindOf(actionType)) && seconds > TooShort && price != 0;
}

/// So little is left that a film is worth all of it.
bool UI_RoomActionAdSpeedButton::EndsJob() const {
    if (m_actionType == Speedup::Spindle) return true;
    const auto& worth = Worth();
    const float minutes = m_actionType == Speedup::Building ? worth.MinFinishInstantBuild
                          : m_actionType == Speedup::Wares  ? worth.MinFinishInstantWares
                                                            : worth.MinFinishInstantUsual;
    return ProcessManager::Instance->CompleteQueueTime(m_IDRef) <= ToInt(minutes * 60);
}

void UI_RoomActionAdSpeedButton::Created() { Bus::StartListening(EventName::UpdateUI, this, &Film::UpdateTick); }

void UI_RoomActionAdSpeedButton::Shown() { Start(Tick()); }

Routine UI_RoomActionAdSpeedButton::Tick() {
    for (;;) {
        co_await Seconds(UPDATEINTERVALL);
        UpdateTick();
    }
}

void UI_RoomActionAdSpeedButton::Init(Speedup actionType, const IDRef& job, bool isOffice) {
    m_actionType = actionType;
    m_IDRef = job;
    m_isOffice = isOffice;
    RewardText->SetText(LocaHelper::GetPhrase("Percent", "-" + json::Write(EndsJob() ? 100 : Worth().skipPercentage)));
}

void UI_RoomActionAdSpeedButton::UpdateTick() {
    if (!object().IsActive()) return;
    if (Pays(m_actionType, m_IDRef, m_isOffice)) return Init(m_actionType, m_IDRef, m_isOffice);
    object().SetActive(false);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void UI_RoomActionAdSpeedButton::updateButtonCooldown() {
    const float state = GoogleMobileAdsManager::Instance->CoolDownState();
    m_CooldownImage->SetFillAmount(state < 1 ? 1 - state : 0);
}

/// What the film is worth is settled when it begins.
void UI_RoomActionAdSpeedButton::Watch() {
    GoogleMobileAdsManager::Instance->ShowRewardedAd(
        [actionType = m_actionType, job = m_IDRef, endsJob = EndsJob(), share = Worth().skipPercentage] {
            auto& jobs = *ProcessManager::Instance;
            if (actionType == Speedup::Spindle) {
                jobs.FinishElementsInQueue(job, 1);
            } else if (!endsJob) {
                jobs.ReduceRelativPercentage(job, share);
            } else {
                const auto room = BaseGridSystem::Instance->getRoom(RoomId(job.RID), GridId(job.GID));
                const auto nest = room && room->SpawnedMesh ? room->SpawnedMesh->Get<BreedingRoom>() : nullptr;
                if (nest && actionType == Speedup::Breeding) nest->NextBreedInstant = true;
                jobs.FinishRoomEvent(job, false);
            }
            Bus::TriggerEvent(EventName::UpdateUI);
        },
        KindOf(m_actionType));
}

}  // namespace tundrel
