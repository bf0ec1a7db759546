#include "online/backend/cloud_save.h"

#include "core/file_based_prefs.h"
#include "core/stored_settings.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/log.h"
#include "engine/base/meanwhile.h"
#include "engine/base/strings.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/farm_name.h"
#include "online/given_goods.h"
#include "online/rules.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr const char* AgreementKey = "CloudSave";
constexpr float SecondsUntilUpload = 4, LongestLook = 60;

/// What the player was given counts as a second of playing, each: a farm that differs from the cloud's in nothing else
/// would not get there. It can't have a field of its own, as older games on his other phones compare these two.
FireRealDataRatingSet Local() {
    return {.PlayerXP = GamedataHandler::GetPlayerLevel().currentXP,
            .PlayedTime =
                ProgressManager::Instance->GetRawValue("PlayedTime").AllTimeCollectedAmount() + GivenGoods::Count()};
}

}  // namespace

// --- Which farm goes on

void CloudSave::CheckSavegameLookup() {
    ratingSet.reset();
    Inventory::QueueAction([host = Ref(&Host()), this] {
        if (host) host->Start(DelayedSavegameCheck());
    });
}

void CloudSave::LookAgain() {
    if (!m_isAsking && HasSharedAccount()) CheckSavegameLookup();
}

bool CloudSave::NeedsSavegameLookup() const { return IsSignedIn() && !ratingSet && !m_isBusy; }

bool CloudSave::HasLookedForFarm() {
    return offeredSave || (ratingSet && !m_isAsking) || m_unsure >= LongestLook || !HasSharedAccount();
}

Routine CloudSave::DelayedSavegameCheck() {
    if (!IsSignedIn() || m_isBusy) co_return;
    const std::string player = m_firebaseUser->id;
    {
        const Meanwhile reading(m_isBusy);
        const auto answer = co_await Data().Read(Own("PlayerRating"));
        if (!answer.IsDone() || !Is(player)) co_return;  // nobody knows what lies there
        m_cloud = answer.value;
    }
    const auto local = Local();
    if (!m_cloud) {
        ratingSet = local;
        co_return SubmitDataToFirebase(true);
    }
    const auto cloud = FireRealDataRatingSet::Of(m_cloud);
    if (!cloud) co_return log::Error("the farm in the cloud has no readable progress");
    ratingSet = cloud;
    const auto agreement = LoadAgreement();
    const bool isAgreed = *cloud == agreement.agreed;
    const bool isOurs = isAgreed || *cloud == agreement.sent || *cloud == local;
    m_isAsking = false;
    offeredXP = cloud->PlayerXP;
    if (HasSharedAccount() && cloud != m_answered && (!isAgreed || *cloud > local))
        co_return co_await DownloadSaveAndApply(!isOurs || *cloud > local);
    if (isOurs) Agree(*cloud);
    BestNextMomentSubmitData = local > *cloud;
}

/// He isn't asked about one that seems to be ours. But another phone may have come just as far, and what he was given
/// there must not be lost.
Routine CloudSave::DownloadSaveAndApply(bool asks) {
    m_isAsking = true;  // until he has answered, both farms stay
    const std::string player = m_firebaseUser->id;
    Answer<Value> answer;
    {
        const Meanwhile reading(m_isBusy);
        answer = co_await Data().Read(Own("PlayerSaves"));
    }
    if (!answer.IsDone() || !Is(player)) co_return ratingSet.reset();
    const std::string save = answer.value["savefile"].Text();
    if (!FileBasedPrefs::GetFileFromString(save)) {
        log::Error("the farm in the cloud can't be read");
        co_return DropOfferedSave();
    }
    offeredSave = save;
    asks ? OnSaveOffered() : DropOfferedSave();
}

bool CloudSave::ApplySave(const std::string& text) {
    auto model = FileBasedPrefs::GetFileFromString(text);
    if (!model) return false;
    GivenGoods::Remember();
    Inventory::Instance().ApplySaveGame(std::move(*model));
    OnSaveApplied();
    if (!offeredSave) SubmitDataToFirebase(true);  // this farm is not in the cloud
    return true;
}

void CloudSave::DropOfferedSave() {
    if (offeredSave) GivenGoods::Remember(*offeredSave);
    offeredSave.reset();
    m_isAsking = false;
    if (!ratingSet) return;
    m_answered = ratingSet;
    Agree(*ratingSet);
    BestNextMomentSubmitData = Local() > *ratingSet;
}

CloudSave::Agreement CloudSave::LoadAgreement() const {
    const auto text = StoredSettings::GetString(AgreementKey);
    auto agreement = text ? json::Read<Agreement>(*text) : std::nullopt;
    const std::string& player = m_firebaseUser->id;
    return agreement && agreement->uid == player ? *agreement : Agreement{player, {-1, -1}, {-1, -1}};
}

void CloudSave::Agree(const FireRealDataRatingSet& on) {
    if (!m_firebaseUser) return;
    const Agreement agreement{m_firebaseUser->id, on, on};
    if (const auto text = json::Write(agreement); StoredSettings::GetString(AgreementKey) != text)
        StoredSettings::SetString(AgreementKey, text);
}

// --- Uploading

bool CloudSave::StandsFarm() {
    return GameDataManager::IsFarmLoadedAndStyled && GameDataManager::IsFarmLoadedAndStyled().value_or(false);
}

void CloudSave::DriveUpload(float seconds) {
    m_unsure = ratingSet && !m_isAsking ? 0 : m_unsure + seconds;
    if (!BestNextMomentSubmitData || !StandsFarm()) return;
    bestTimeCounter += seconds;
    if (bestTimeCounter <= SecondsUntilUpload) return;
    bestTimeCounter = 0;
    SubmitDataToFirebase(false);
}

void CloudSave::SubmitDataToFirebase(bool overriteRights) {
    if (m_isBusy) BestNextMomentSubmitData = true;  // what is on its way is older
    if (!IsSignedIn() || !ratingSet || m_isAsking || m_isBusy || !ProgressManager::Instance) return;
    const bool isPlayersOwn =
        !FileBasedPrefs::IsExample() && !FileBasedPrefs::IsPaused() && !FileBasedPrefs::IsUnreadable();
    if (!isPlayersOwn) return;
    BestNextMomentSubmitData = false;
    const auto local = Local();
    if (!overriteRights && local <= *ratingSet) return;
    Host().Start(Upload(local));
    OnUpload();
}

/// Save and progress are written together, and only over the farm that this phone knows of.
Routine CloudSave::Upload(FireRealDataRatingSet local) {
    const Meanwhile writing(m_isBusy);
    auto agreement = LoadAgreement();
    agreement.sent = local;
    StoredSettings::SetString(AgreementKey, json::Write(agreement));

    const Value progress = local.ToDictionary();
    const FireRealDataPlayerSet save{m_firebaseUser->id, std::string(CutBytes(GetFarmName(), FarSide::LongestName)),
                                     UnbiasedTime::GetNetworkTime().ToText(), FileBasedPrefs::GetFileToString()};
    const std::string place = Own("PlayerRating");
    const auto answer = co_await Data().Update("", {{Own("PlayerSaves"), save.ToDictionary()}, {place, progress}},
                                               Database::Known{place, m_cloud});
    if (!answer.IsDone() || !answer.value || !Is(save.uid)) co_return ratingSet.reset();  // look what lies there now
    m_cloud = progress;
    ratingSet = local;
    Agree(local);
}

// --- The end of an account

void CloudSave::FlagToDelete(std::function<void(bool)> done) {
    if (IsFlaggedToDelete() || !IsSignedIn()) return done(IsFlaggedToDelete());
    Data()
        .Update(Own("DeleteFlags"), {{"datumtime", UnbiasedTime::GetNetworkTime().ToText()}})
        .Then(Host(), [this, done](const Answer<bool>& answer) {
            firebaseSaveFile.FTD = answer.IsDone();
            m_mayStay = !answer.IsDone();
            changedID = true;
            done(answer.IsDone());
        });
}

void CloudSave::UnFlagToDelete() {
    if (!IsSignedIn() || !m_mayStay) return;
    Data().Update("DeleteFlags", {{m_firebaseUser->id, Value()}}).Then(Host(), [this](const Answer<bool>& answer) {
        if (!answer.IsDone() || !firebaseSaveFile.FTD) return;
        firebaseSaveFile.FTD = false;
        changedID = true;
    });
}

}  // namespace tundrel
