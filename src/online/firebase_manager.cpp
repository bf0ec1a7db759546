#include "online/firebase_manager.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/given_goods.h"
#include "online/google_mobile_ads_manager.h"
#include "online/login_handlers.h"
#include "online/online_manager.h"
#include "online/redeem_modul.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<FirebaseManager> known;

constexpr const char* FirebaseSaveKey = "FBSKEX";
constexpr double LongestWait = 3;  // of the player, for an answer that may never come
constexpr double FirstPause = 30, LongestPause = 600;

struct LocationData {
    std::string country;
};
BOOST_DESCRIBE_STRUCT(LocationData, (), (country))

/// Did he sign in with an account of his own?
bool IsLoggedIn() {
    auto& services = Services::Get();
    return services.social->IsLoggedIn() || services.apple->IsLoggedIn();
}

/// The account that they vouched for is gone.
void LogOutElsewhere() {
    AppleLoginHandler::Instance->Logout();
    FacebookLoginHandler::Instance->Logout();
}

}  // namespace

Backend& FirebaseManager::GetBackend() { return *Services::Get().backend; }
LeaguePlayer* FirebaseManager::GetLeaguePlayer() {
    return OnlineManager::Instance ? &*OnlineManager::Instance : nullptr;
}

std::string FirebaseManager::GetFirebaseID() {
    return Instance && Instance->m_firebaseUser ? Instance->m_firebaseUser->id : "no ID";
}

// --- The record of this client

void FirebaseManager::Created() {
    Instance = this;
    if (OnlineManager::Instance) farmGallery = &*OnlineManager::Instance;
    const auto record = FileBasedPrefs::Load<FirebaseSaveFile>(FirebaseSaveKey);
    firebaseSaveFile = record.value_or(FirebaseSaveFile());
    if (!record) StoreRecord();
    m_mayStay = !IsFlaggedToDelete();
    SaveOwners::Register(FirebaseSaveKey, this, [this](bool resetData) {
        const auto old = std::exchange(firebaseSaveFile, FirebaseSaveFile());
        if (!resetData) {
            firebaseSaveFile = FileBasedPrefs::LoadOrNew<FirebaseSaveFile>(FirebaseSaveKey);
            firebaseSaveFile.neighbourData = old.neighbourData;  // whose farms lie on this phone
        }
        firebaseSaveFile.SetPlayer(old.TokenID);
        firebaseSaveFile.AcceptTOS |= old.AcceptTOS;
        ResetFarmersLeague();
        StoreRecord();
    });
    LoadRedeem();
    LoadIndex(bundles::Text(IndexName).value_or(""));
    if (HasIndex()) {
        BundleCatalogue::IsVersionOfServer = [](const std::string& file) { return Instance->CheckContainerFile(file); };
        GameDataManager::RequestDownloads = [](const std::vector<std::string>& names) {
            Instance->Download(names, names.front());
        };
    }
    Inventory::QueueAction([manager = Ref(this)] {
        if (manager) manager->CheckStartupValidation();
    });
}

void FirebaseManager::StoreRecord() { FileBasedPrefs::Store(FirebaseSaveKey, firebaseSaveFile, true); }

void FirebaseManager::Frame() {
    if (std::exchange(changedID, false)) StoreRecord();
    UpdateDownstates();
    DriveUpload(clock::Delta());
    if (m_isFarmToBeShown && IsSignedIn() && StandsFarm()) ShowFarm();
    KeepTrying();
}

void FirebaseManager::Resumed() {
    if (!fireBaseInit || GoogleMobileAdsManager::IsOnRealAddPause()) return;  // the game has just begun, or goes on
    LookAgain();
    SetForcedVersionUpdate();
    CheckDiskSpace();
}

void FirebaseManager::ShareFarm() {
    SubmitDataToFirebase(false);
    ShowFarm();
}

void FirebaseManager::ShowFarm() {
    m_isFarmToBeShown = false;
    if (GameDataManager::Gather_Online_Data) SubmitOnlineState();
}

// --- The start

Routine FirebaseManager::CheckUpdates() {
    init();
    const double patience = clock::SinceStart() + LongestWait;
    co_await Until([this, patience] {
        return (fireBaseInit && fireBaseInitAuth) || m_hasFailedToStart || clock::SinceStart() >= patience;
    });
    LastInitTime = float(clock::SinceStart());
}

void FirebaseManager::init() {
    if (fireBaseInit || std::exchange(m_isStarting, true)) return;
    m_hasFailedToStart = false;
    if (!app::IsOnline()) fireBaseInitAuth = true;  // nobody waits for a sign-in that can't come
    Start(StartBackend());
    Start(GetUserCountry());
}

Routine FirebaseManager::StartBackend() {
    const auto answer = co_await GetBackend().Start();
    m_isStarting = false;
    m_hasFailedToStart = !answer.IsDone();
    if (m_hasFailedToStart) co_return log::Warning("the game plays on without its far side: " + answer.error);
    fireBaseInit = true;
    StartUpSignin();
    GetBackend().GetAnalytics().SetUserProperty("af_user_id", Services::Get().attribution->UserId());
    GetBackend().GetAnalytics().SetUserProperty("fb_id", GetFirebaseID());
    UpdateServerTimeOffset();
}

void FirebaseManager::UpdateServerTimeOffset() {
    Data().Read(".info/serverTimeOffset").Then(*this, [](const Answer<Value>& offset) {
        const auto clock = world::Find<UnbiasedTime>();
        if (offset.IsDone() && offset.value && clock) clock->SetServerOffset(offset.value.Number());
    });
}

/// What did not work is tried again after half a minute, then after one, two and more; soon when the network is back.
void FirebaseManager::KeepTrying() {
    const double now = clock::SinceStart();
    const bool isOnline = app::IsOnline(), wasOnline = std::exchange(m_wasOnline, isOnline);
    const bool isBack = isOnline && !wasOnline;
    const bool hasUser = m_firebaseUser && GetBackend().GetAccounts().Current();  // the far side may have forgotten him
    const bool isMissing = !fireBaseInit || !hasUser || NeedsSavegameLookup() || !UnbiasedTime::HasServerTime() ||
                           m_checkedVersion == NonInit || (IsFlaggedToDelete() && m_mayStay);
    if (!isMissing || isBack || m_nextTry == 0) {
        m_pause = FirstPause;
        m_nextTry = now + (isBack ? 1 : m_pause);
    }
    if (!isMissing || !isOnline || now < m_nextTry) return;
    m_nextTry = now + m_pause;
    m_pause = std::min(m_pause * 2, LongestPause);
    if (!fireBaseInit) return init();
    if (!hasUser) return StartUpSignin();
    if (NeedsSavegameLookup()) CheckSavegameLookup();
    if (!UnbiasedTime::HasServerTime()) UpdateServerTimeOffset();
    if (m_checkedVersion == NonInit) SetForcedVersionUpdate();
    if (IsFlaggedToDelete()) UnFlagToDelete();
}

/// In which country the device is. Nothing is asked without the address of somebody who knows.
Routine FirebaseManager::GetUserCountry() {
    if (m_countryAddress.empty()) co_return;
    constexpr std::array InUnion{"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE",
                                 "IT", "LV", "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE"};
    const auto answer = co_await Services::Get().web->Get(m_countryAddress);
    if (!answer.IsDone()) co_return log::Warning("the country is not known: " + answer.error);
    const auto location = json::Read<LocationData>(answer.value);
    if (!location) co_return;
    countryCode = location->country;
    isInEU = std::ranges::count(InUnion, countryCode) > 0;
}

// --- Who plays

void FirebaseManager::StartUpSignin() {
    if (const auto user = GetBackend().GetAccounts().Current())
        Adopt(Answer<User>::Done(*user));
    else
        InitialAnonymousLogin();
}

/// However a sign-in ends, nobody waits for it any longer.
void FirebaseManager::Adopt(const Answer<User>& answer) {
    fireBaseInitAuth = true;
    m_isSigningIn = false;
    if (!answer.IsDone()) return log::Warning("a sign-in came to nothing: " + answer.error);
    const bool isNew = !Is(answer.value.id);
    if (isNew && m_firebaseUser && !m_firebaseUser->providers.empty()) RedeemParcel::KeepGoodsFor(m_firebaseUser->id);
    m_firebaseUser = answer.value;
    const std::string before = firebaseSaveFile.TokenID;
    const bool isGuest = answer.value.providers.empty();
    if (!isGuest) GivenGoods::ChangePlayer("", answer.value.id);
    if (firebaseSaveFile.SetPlayer(answer.value.id)) {
        changedID = true;
        if (!before.empty() && isGuest) {
            GivenGoods::ChangePlayer(before, "");
            LogOutElsewhere();
        }
    }
    if (isNew) {
        ResetFarmersLeague();
        offeredSave.reset();  // that of whom has played here before
    }
    m_answered.reset();
    CheckSavegameLookup();
}

void FirebaseManager::InitialAnonymousLogin() {
    if (GetBackend().GetAccounts().Current()) return StartUpSignin();  // his account stays his
    if (std::exchange(m_isSigningIn, true)) return;
    GetBackend().GetAccounts().SignInAnonymously().Then(*this, [this](auto& answer) { Adopt(answer); });
}

void FirebaseManager::InitialCredentialLogin(const Credential& credential) {
    GetBackend().GetAccounts().SignIn(credential).Then(*this, [this](auto& answer) { Adopt(answer); });
}

void FirebaseManager::CheckSignIn(const Credential& credential) { Start(SignIn(credential)); }

/// Another sign-in may still be on its way: its late answer would take the player's account from him.
Routine FirebaseManager::SignIn(Credential credential) {
    co_await Until([this] { return fireBaseInit && !m_isSigningIn; });
    if (GetBackend().GetAccounts().Current())
        co_await linkCredential(credential);
    else
        InitialCredentialLogin(credential);
}

Routine FirebaseManager::linkCredential(Credential credential) {
    const auto answer = co_await GetBackend().GetAccounts().Link(credential);
    if (answer.IsDone() || answer.state == Outcome::Cancelled) co_return Adopt(answer);
    if (answer.updated)
        InitialCredentialLogin(*answer.updated);  // the farm that this account has already
    else if (IsLoggedIn())
        InitialCredentialLogin(credential);
    else
        InitialAnonymousLogin();
}

void FirebaseManager::LogoutFirebaseAuth() {
    if (fireBaseInit) GetBackend().GetAccounts().SignOut();
}

bool FirebaseManager::HasSharedAccount() {
    const auto user = m_firebaseUser ? m_firebaseUser : GetBackend().GetAccounts().Current();
    return IsLoggedIn() || (user && !user->providers.empty());
}

}  // namespace tundrel
