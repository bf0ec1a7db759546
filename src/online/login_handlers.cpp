#include "online/login_handlers.h"

#include "core/file_based_prefs.h"
#include "core/kvr_utils.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<AppleLoginHandler> knownApple;
const KnownType<FacebookLoginHandler> knownSocial;

constexpr int NonceLength = 32;

SignInProvider& Apple() { return *Services::Get().apple; }
SignInProvider& Social() { return *Services::Get().social; }

}  // namespace

// --- Apple

void AppleLoginHandler::Created() {
    Instance = this;
    if (Apple().IsSupported()) Inventory::QueueAction(*this, [this] { Init(); });
}

void AppleLoginHandler::Init() {
    m_creditalSave = FileBasedPrefs::LoadOrNew<AppleCredentialSave>(APPLE_USERID_KEY);
    Apple().OnRevoked.Add(*this, [this] { Logout(); });
    CheckLoginState();
}

void AppleLoginHandler::CheckLoginState() {
    if (m_creditalSave.UserID.empty()) return;
    Apple().Check(m_creditalSave.UserID).Then(*this, [this](const Answer<SignInProvider::State>& answer) {
        using enum SignInProvider::State;
        if (!answer.IsDone()) return;
        if (answer.value == Revoked || answer.value == NotFound) Logout();
        if (answer.value == Authorized) IsLoggedIn = !m_creditalSave.UserID.empty();  // he may have left meanwhile
    });
}

void AppleLoginHandler::Store(const std::string& userId) {
    m_creditalSave.UserID = userId;
    FileBasedPrefs::Store(APPLE_USERID_KEY, m_creditalSave, true);
}

void AppleLoginHandler::Login(std::function<void()> LoginComplete) {
    if (!Apple().IsSupported()) return;
    const std::string nonce = KVRUtils::GenerateRandomString(NonceLength);
    const auto enter = [this, nonce,
                        LoginComplete = std::move(LoginComplete)](const Answer<SignInProvider::Identity>& answer) {
        if (!answer.IsDone()) return;
        Store(answer.value.userId);
        IsLoggedIn = true;
        Credential credential = answer.value.credential;
        credential.nonce = nonce;  // the service has signed its sum
        if (FirebaseManager::Instance) FirebaseManager::Instance->CheckSignIn(credential);
        if (LoginComplete) LoginComplete();
    };
    Apple().LogIn(KVRUtils::GenerateSHA256NonceFromRawNonce(nonce)).Then(*this, enter);
}

void AppleLoginHandler::Logout() {
    if (!Apple().IsSupported()) return;
    Store("");
    IsLoggedIn = false;
}

// --- The other one

void FacebookLoginHandler::Created() {
    Instance = this;
    if (!Social().IsSupported()) return;
    Social().OnCovered.Add(*this, [](bool isCovered) { clock::SetScale(isCovered ? 0 : 1); });
    Social().Start().Then(*this, [this](const Answer<bool>& answer) {
        if (!answer.IsDone()) return log::Warning("the sign-in service doesn't start");
        IsLoggedIn = Social().IsLoggedIn();
    });
}

void FacebookLoginHandler::Login(std::function<void()> LoginComplete) {
    const auto enter = [this,
                        LoginComplete = std::move(LoginComplete)](const Answer<SignInProvider::Identity>& answer) {
        if (answer.IsDone()) {
            IsLoggedIn = true;
            if (FirebaseManager::Instance) FirebaseManager::Instance->CheckSignIn(answer.value.credential);
        }
        if (LoginComplete) LoginComplete();
    };
    Social().LogIn("").Then(*this, enter);
}

void FacebookLoginHandler::Logout() {
    Social().LogOut();
    IsLoggedIn = false;
}

}  // namespace tundrel
