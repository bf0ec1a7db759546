#include <compare>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "core/tutorial_save.h"
#include "data/goods.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"
#include "online/firebase_manager.h"
#include "online/redeem_modul.h"

/// What the far side has for the player of today, and when he hears of it: never in the middle of something.
namespace tundrel {

using namespace engine;

namespace {

bool IsTutorialBusy() { return !AreLessonsGiven() || IsTaught(); }

/// "1.0.48"; none for anything else.
std::optional<std::vector<int>> ReadVersion(std::string_view text) {
    std::vector<int> numbers;
    for (const auto part : Split(text, '.')) {
        const auto number = ToNumber<int>(part);
        if (!number || *number < 0) return std::nullopt;
        numbers.push_back(*number);
    }
    return numbers;
}

/// A setting of the day, or nothing if it is missing or can't be read: then all stays as it is.
template <class Record>
std::optional<Record> ReadSetting(const RemoteConfig& settings, const char* key) {
    const std::string text = settings.Get(key).Text();
    if (text.empty()) return std::nullopt;
    std::string error;
    const auto record = json::Read<Record>(text, &error);
    if (!record) log::Warning(std::string(key) + " can't be read: " + error);
    return record;
}

void ReadSwitch(const RemoteConfig& settings, const char* key, bool& state, bool whenOn = true) {
    if (const auto isOn = ToBool(settings.Get(key).Text())) state = *isOn == whenOn;
}

}  // namespace

// --- The settings of the day

void FirebaseManager::checkForVersionAndRedeem() {
    m_forcedVersionCheck = false;
    if (!fireBaseInit || !app::IsOnline()) return;
    if (m_checkedVersion != WaitingInput) {
        m_checkedVersion = NonInit;
        Start(FetchConfiguration());
    }
    Start(FetchRedeem());
    UnFlagToDelete();
}

Routine FirebaseManager::FetchConfiguration() {
    const auto answer = co_await GetBackend().GetConfig().Fetch();
    if (m_checkedVersion != NonInit) co_return;
    m_checkedVersion = NoChanges;
    if (answer.IsDone()) ReadConfiguration();
}

/// Key by key: one slip of the pen costs no more than its own setting.
void FirebaseManager::ReadConfiguration() {
    const auto& settings = GetBackend().GetConfig();
    if (const auto events = ReadSetting<FireConfigPremiumEventSet>(settings, "AndroidPremiumEvents"))
        PremiumEvents = events->fireConfigPremiumEvents;
    ReadSwitch(settings, "disable_video_ads", GameDataManager::Use_Adds, false);
    ReadSwitch(settings, "GatherOnlineData", GameDataManager::Gather_Online_Data);
    ReadSwitch(settings, "FarmersLeague", GameDataManager::FARMERS_LEAGUE);
    auto& balancing = GameDataManager::Instance->BalancingID;
    balancing = int(settings.Get("BalancingSetup").Whole(balancing));

    const auto read = [&](const char* key) {
        const auto set = ReadSetting<FireConfigVersionSet>(settings, key);
        return set ? ReadVersion(set->VersionNumber) : std::nullopt;
    };
    const auto current = read("AndroidGameVersionCurrent"), forced = read("AndroidGameVersionForced");
    const auto own = ReadVersion(app::Version());
    if (!own || !current || *own >= *current) return;
    m_checkedVersion = forced && *own < *forced ? NeededUpdate : AvailableUpdate;
}

// --- One thing at a time

void FirebaseManager::CheckOnlineState(bool isQuiet) {
    if (!fireBaseInit || !GameDataManager::Instance) return;
    auto& game = *GameDataManager::Instance;
    const bool isGreeted = !triggerNextTimeStartup || IsFarmOffered();  // nothing does before he has chosen his farm
    if (m_forcedVersionCheck && isGreeted && !game.LockedForInitOffer) {
        LastInitTime = float(clock::SinceStart());
        checkForVersionAndRedeem();
    }
    const bool isFarmSure = HasLookedForFarm() && !IsFarmOffered();  // another one brings its own place in the league
    if (m_checkedVersion != NonInit && isFarmSure) InitFarmersLeagueScore();
    if ((m_checkedVersion == NeededUpdate || m_checkedVersion == AvailableUpdate) && isQuiet)
        Start(waitForTutorialVersion(std::exchange(m_checkedVersion, WaitingInput)));
    else if (m_checkedVersion == NoChanges)
        TellNext(isQuiet);
    if (isQuiet && !HasParcel()) CheckSpaceWarning();
}

/// A farm or a gift first, then a question, then news.
void FirebaseManager::TellNext(bool isQuiet) {
    auto& game = *GameDataManager::Instance;
    if (HasParcel()) {
        if (hasReceviedRedeem && isQuiet && HasLookedForFarm()) {
            hasReceviedRedeem = false;
            Start(waitForTutorial());
        }
    } else if (game.TriggerReviewNextTime && !firebaseSaveFile.AskedForReview) {
        game.TriggerReviewNextTime = false;
        Start(waitForTutorialReview());
    } else if (firebaseSaveFile.CTF == FirebaseSaveFile::Due && !ConvertTicketFlagIsWaiting && isQuiet) {
        ConvertTicketFlagIsWaiting = true;
        Start(waitForConvertTicketFlag());
    }
}

bool FirebaseManager::HasParcel() const { return offeredSave || RedeemParcel::Waiting(); }

bool FirebaseManager::IsFarmOffered() const {
    const auto& parcel = RedeemParcel::Waiting();
    return offeredSave || (parcel && parcel->HasSaveGame());
}

void FirebaseManager::OnSaveOffered() { hasReceviedRedeem = true; }

Routine FirebaseManager::WaitForTutorial() {
    co_await NextFrame();
    while (IsTutorialBusy()) co_await NextFrame();
}

Routine FirebaseManager::waitForTutorialVersion(VersionUpdateState state) {
    co_await WaitForTutorial();
    Bus::TriggerEventWithID(EventName::OpenVersionPanel, state);
}

Routine FirebaseManager::waitForTutorial() {
    co_await WaitForTutorial();
    while (GameDataManager::Instance->LockedForInitOffer) co_await NextFrame();
    Bus::TriggerEventGeneric(EventName::AddRolloutEvent, {EventArg{.valueString = "Redeem"}});
}

Routine FirebaseManager::waitForTutorialReview() {
    co_await WaitForTutorial();
    co_await Seconds(1);
    Bus::TriggerEvent(EventName::OpenReviewPanel);
}

Routine FirebaseManager::waitForConvertTicketFlag() {
    co_await WaitForTutorial();
    while (GameDataManager::Instance->LockedForInitOffer) co_await NextFrame();
    co_await Seconds(0.5);
    TellInPanel(LocaHelper::GetPhrase("SomethingChanged"), LocaHelper::GetPhrase("ConversionUIInfoTickets"),
                MessageKind::CONVERTTICKETS);
    firebaseSaveFile.CTF = FirebaseSaveFile::Settled;
    StoreRecord();
}

/// Tickets of old farms are worth something else today: who has some hears of it once.
void FirebaseManager::CheckStartupValidation() {
    if (firebaseSaveFile.CTF != FirebaseSaveFile::Unknown) return;
    const auto tickets = Inventory::Instance().GetFirstItem(goods::Tickets);
    const auto count = tickets ? tickets->Level() : 0;
    firebaseSaveFile.CTF = count >= 1 && count <= 999 ? FirebaseSaveFile::Due : FirebaseSaveFile::Settled;
    StoreRecord();
}

// --- What the player is asked once

bool FirebaseManager::HasAskedForReview() const { return !app::IsOnline() || firebaseSaveFile.AskedForReview; }

void FirebaseManager::SaveAskingForReview() {
    firebaseSaveFile.AskedForReview = true;
    StoreRecord();
}

void FirebaseManager::AcceptTos() {
    firebaseSaveFile.AcceptTOS = true;
    StoreRecord();
    FileBasedPrefs::ManualySave();
}

Routine FirebaseManager::CheckSaveStateAndAcceptTos(Ref<Object> panel) {
    if (!firebaseSaveFile.AcceptTOS) panel->SetActive(true);
    while (!firebaseSaveFile.AcceptTOS) co_await NextFrame();
}

Routine FirebaseManager::CheckSaveStateAndAcceptUnflagDeletion(Ref<Object> panel) {
    panel->SetActive(true);
    while (panel && panel->IsActive()) co_await NextFrame();
    m_mayStay = true;
    SetForcedVersionUpdate();
}

}  // namespace tundrel
