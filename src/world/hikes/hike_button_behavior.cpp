#include "world/hikes/hike_button_behavior.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/numbers.h"
#include "engine/scene/type.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/ui_inventory_container.h"

namespace tundrel {

using namespace engine;
using enum ExternalProcess;

static const auto known = KnownType<HikeButtonBehavior>()
                              .Call<&HikeButtonBehavior::OnClickLogic>()
                              .Call<&HikeButtonBehavior::ClaimRewardAndResetHikeButton>();

std::string HikeButtonBehavior::GetFormatedTime(int seconds) {
    const int days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60, rest = seconds % 60;
    const auto write = [](int number, const char* unit) {
        return std::to_string(number) + LocaHelper::GetSingleWord(unit);
    };
    const int fullHours = hours + (minutes != 0);
    if (days != 0) return write(days, "Abbreviation_days") + " " + write(fullHours, "Abbreviation_hours");
    if (hours != 0) return write(fullHours, "Abbreviation_hours");
    if (minutes != 0) return write(minutes + (rest != 0), "Abbreviation_minutes");
    return write(rest + 1, "Abbreviation_seconds");
}

void HikeButtonBehavior::init(int hikeIdx) {
    constexpr Color Grounds[] = {Color::Hex(0xB9D19C), Color::Hex(0xC5B0DA), Color::Hex(0xA3CDE3),
                                 Color::Hex(0xF8D077), Color::Hex(0xF5B3A6), Color::Hex(0xDCECEA)};
    m_HikeIdx = hikeIdx;
    m_isRunning = m_isCompleted = false;
    const auto& hike = GamedataHandler::GetHikingInformationData(hikeIdx);
    StartButton->SetActive(true);
    ClaimButton->SetActive(false);
    hikeRunningime->object().SetActive(false);
    hikeOverallTime->object().SetActive(true);
    hikeOverallTime->SetText(GetFormatedTime(engine::ToInt(double(hike.MissionTime) * 60)));
    ButtonBG->SetColor(Grounds[std::clamp(hikeIdx - 1, 0, int(std::size(Grounds)) - 1)]);
    m_hikeName->SetText(LocaHelper::GetHikeName(hike.MissionName));
    ShowWhoCouldGo();
    m_rewards->Init(
        GamedataHandler::GetPossibleHikingRewards(hike),
        [](const Shared<Item>& item) { Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)}); },
        false);
}

/// One of the herd looks forward to it.
void HikeButtonBehavior::ShowWhoCouldGo() {
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    if (herd.empty()) return dynRenderer->disableCamera();
    dynRenderer->SetAlpaca(herd[std::size_t(m_HikeIdx) % herd.size()], [this] { dynRenderer->SetWalkSpeed(0); });
}

// --- Somebody is on the way

void HikeButtonBehavior::setRunning(bool isRunning, uint DynamicID) {
    m_isRunning = isRunning;
    if (const auto alpaca = Cast<Alpaca>(Inventory::Instance().GetItemByID(DynamicID)))
        dynRenderer->SetAlpaca(alpaca, [this] { dynRenderer->SetWalkSpeed(m_isRunning ? 1 : 0); });
    hikeRunningime->object().SetActive(true);
    hikeOverallTime->object().SetActive(false);
}

void HikeButtonBehavior::SwapToRunning(std::int64_t EndTime, uint DynamicID) {
    m_isCompleted = false;
    StartButton->SetActive(false);
    ClaimButton->SetActive(false);
    m_EndingTime = EndTime;
    setRunning(true, DynamicID);
}

void HikeButtonBehavior::Frame() {
    if (!m_isRunning) return;
    const auto left = ToSeconds(m_EndingTime - UnbiasedTime::GetNetworkTime().Ticks);
    hikeRunningime->SetText(GetFormatedTime(engine::ToInt(double(left))));
}

// --- She is back

void HikeButtonBehavior::SwapToComplete(uint DynamicID) {
    if (!m_isRunning) setRunning(true, DynamicID);
    m_isRunning = false;
    m_isCompleted = true;
    dynRenderer->SetWalkSpeed(0);
    hikeOverallTime->SetText("");
    hikeOverallTime->object().SetActive(true);
    hikeRunningime->object().SetActive(false);
    StartButton->SetActive(false);
    ClaimButton->SetActive(true);
}

void HikeButtonBehavior::OnClickLogic() {
    if (!m_isRunning && !m_isCompleted && openAlpacaSelection) openAlpacaSelection(m_HikeIdx);
}

void HikeButtonBehavior::ClaimRewardAndResetHikeButton() {
    auto& jobs = *ProcessManager::Instance;
    const uint hike = uint(m_HikeIdx);
    if (!m_isCompleted || !jobs.HasExternalEvent(HikingEvent, hike)) return;
    const auto alpaca = Cast<Alpaca>(Inventory::Instance().GetItemByID(jobs.GetExternalEventData(HikingEvent, hike)));
    const auto rewards = GamedataHandler::GetRolledHikingRewards(GamedataHandler::GetHikingInformationData(m_HikeIdx),
                                                                 alpaca ? alpaca->SkillLevel().Average() : 0);
    jobs.RemoveExternalEvent(HikingEvent, hike);
    if (alpaca) jobs.Start(jobs.delayedSpawn(0, alpaca));
    init(m_HikeIdx);
    ShowReward(rewards);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "FHK", 1);
    Report("hike_ended", {{"hike_id", m_HikeIdx}});
}

}  // namespace tundrel
