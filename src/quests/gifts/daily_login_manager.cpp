#include "quests/gifts/daily_login_manager.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "engine/scene/type.h"
#include "farm/characters/newcomers.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<DailyLoginManager> known;

// --- The record

void DailyLoginManager::Created() {
    Instance = this;
    SaveOwners::Register(DAILYSAVE_KEY, this, [this](bool resetData) { Reset(resetData); });
    Reset(!FileBasedPrefs::HasKey(DAILYSAVE_KEY));
}

void DailyLoginManager::Reset(bool resetData) {
    if (resetData) FileBasedPrefs::Store(DAILYSAVE_KEY, DailyLoginSave{}, true);
    dailyLoginSave = FileBasedPrefs::LoadOrNew<DailyLoginSave>(DAILYSAVE_KEY);
    dailyLoginSave.CDC = std::max(0, dailyLoginSave.CDC);
    if (dailyLoginSave.RTID != 0 || dailyLoginSave.CDC < MaxDaysWeek) return;
    Inventory::QueueAction(*this, [this] {  // from before there were tracks
        RollNewTrack();
        SaveState();
    });
}

void DailyLoginManager::SaveState() const { FileBasedPrefs::Store(DAILYSAVE_KEY, dailyLoginSave, true); }

/// A clock that had gone far ahead doesn't keep it back.
bool DailyLoginManager::CheckDailyLogin() const {
    if (!opens::DailyPresent.IsReached()) return false;
    const auto left = ToSeconds(dailyLoginSave.NRT - UnbiasedTime::GetNetworkTime().Ticks);
    return left < 0 || left > UnbiasedTime::SECS_PER_ONEANDHALF_DAY;
}

// --- The week

DailyReward DailyLoginManager::RewardOf(int dayOfWeek) const {
    const int track = std::clamp(dailyLoginSave.RTID, 0, int(rolledTracks.size()));
    const auto& week = track == 0 ? firstWeek : rolledTracks[std::size_t(track - 1)];
    return week.RewardedDays.at(std::size_t(dayOfWeek));
}

void DailyLoginManager::RollNewTrack() {
    if (++dailyLoginSave.RTID >= int(rolledTracks.size())) dailyLoginSave.RTID = 1;
    const auto& week = rolledTracks.at(std::size_t(dailyLoginSave.RTID - 1)).RewardedDays;
    if (std::ranges::count(week, DailyReward::RareAlpaca) == 0) return;
    dailyLoginSave.ALS.clear();
    GetAlpacaLookStats();
}

LookStats DailyLoginManager::GetAlpacaLookStats() {
    if (dailyLoginSave.ALS.empty())
        dailyLoginSave.ALS =
            Inventory::Instance().GetLookStat(ItemFactory::Instance->createLook({}, {}, Rarity::rare, 0)).ToString();
    LookStats look;
    look.SetData(dailyLoginSave.ALS);
    return look;
}

// --- The present

bool DailyLoginManager::ClaimReward() {
    if (!CheckDailyLogin()) return false;
    const auto reward = RewardOf(CurrentClaimableReward());
    DisableContentAfterLogin = false;
    if (reward == DailyReward::CrownAccessoire)
        GiveCrown();
    else if (reward == DailyReward::OrangeCat)
        GiveCat();
    else if (reward == DailyReward::RareAlpaca)
        GiveAlpaca();
    else
        GiveToPlayer(GiftOf(reward));
    dailyLoginSave.NRT = UnbiasedTime::GetLocalResetTime(true).Ticks;
    dailyLoginSave.LCR = dailyLoginSave.CDC++;
    if (CurrentClaimableReward() == 0) RollNewTrack();
    SaveState();
    Inventory::Instance().SaveInventory(false);
    return true;
}

/// Who doesn't know outfits yet is shown them, crown in hand.
void DailyLoginManager::GiveCrown() {
    const auto type = GiftOf(DailyReward::CrownAccessoire).type;
    const uint level = uint(std::max(1, GamedataHandler::GetPlayerLevel().Level));
    const auto crown = AlpacaAccessoirieItem::Create(0, level, type, true, InventoryOwner::Me);
    crown->SetRarity(Rarity::legendary);
    crown->SetCombatStats(AlpacaAccessoirieItem::GetCombatValues(Rarity::legendary, level, type));
    DisableContentAfterLogin = true;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    if (!HasLearned(Lesson::AlpacaAccessory)) BeginLesson(Lesson::AlpacaAccessory);
    if (!IsTaught()) ShowReward({crown});
}

void DailyLoginManager::GiveCat() {
    const auto type = GiftOf(DailyReward::OrangeCat).type;
    DisableContentAfterLogin = true;
    WelcomeNewPet(type);
}

void DailyLoginManager::GiveAlpaca() {
    const Customview look{Inventory::Instance().AddLookStat(GetAlpacaLookStats())};
    DisableContentAfterLogin = true;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    const uint level = uint(std::max(1, GamedataHandler::GetPlayerLevel().Level));
    WelcomeNewAlpaca(DynamicManager::Instance->SpawnAlpacaInEntrance(level, Rarity::rare, look, InventoryOwner::Me));
}

}  // namespace tundrel
