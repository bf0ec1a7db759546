#include "ui/farm/ui_settings.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/language_codes.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "core/texts.h"
#include "engine/app/system.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "online/firebase_manager.h"
#include "online/login_handlers.h"
#include "scenes/audio_manager.h"
#include "scenes/scene_management.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_Settings>()
                       .Call<&UI_Settings::OnTermsOfServiceButtonClick>()
                       .Call<&UI_Settings::OnPrivacyPolictyButtonClick>()
                       .Call<&UI_Settings::OnSupportButtonClick>()
                       .Call<&UI_Settings::OnLoginWithFacebookButtonClick>()
                       .Call<&UI_Settings::OpenFriendList>()
                       .Call<&UI_Settings::FlagToDeleted>()
                       .Call<&UI_Settings::FlagToDeleted2>()
                       .Call<&UI_Settings::CancelDeletion>()
                       .Call<&UI_Settings::CheckedToDelete>();
const KnownType<LanguageChangeWindow> knownLanguages;

const PanelEvent<UI_Director> opens(EventName::OpenSettingsUI, &UI_Director::SettingsUIPanel);
const PanelExample example("Settings", [] {
    ExampleAlpaca();
    ExampleWorker();
    Bus::TriggerEvent(EventName::OpenSettingsUI);
});

template <class Change>
void ChangeOptions(Change change) {
    OptionsSettings options = GameDataManager::Instance->OptionsSetting();
    change(options);
    GameDataManager::Instance->setOptions(options);
}

void ReportSwitch(const char* event, bool enabled) { Report(event, {{"enabled", enabled ? "1" : "0"}}); }

/// What those who help have to know. The player writes above it.
std::string SupportLetter(const std::string& id) {
    const auto& device = app::GetDevice();
    return "\r\n \r\n \r\n \r\n " + std::string(53, '-') +
           "\r\n Please do not remove the following information"
           "\r\n we need it to be able to help you as quick as possible"
           "\r\n ID : " +
           id + "\r\n Build : " + app::Version() + "\r\n " + device.system + " " + device.model + " " + device.kind +
           "\r\n \r\n \r\n ";
}

}  // namespace

void UI_Settings::Shown() {
    const auto& options = GameDataManager::Instance->OptionsSetting();
    const auto follow = [this](Toggle& toggle, bool isOn, void (UI_Settings::*change)(bool)) {
        toggle.OnChange.RemoveAll();
        toggle.SetOn(isOn);
        toggle.OnChange.Add([this, change](bool state) { (this->*change)(state); });
    };
    follow(*m_MusicToggle, options.MusicVolume, &UI_Settings::onMusicToggleClick);
    follow(*m_SFXToggle, options.SFXVolume, &UI_Settings::onSFXToggleClick);

    CancelDeletion();
    StyleLoginButton();
    m_loginButton->SetActive(Services::Get().social->IsSupported());
    LockedPanel->SetActive(false);
    m_helpButton->SetActive(!m_supportAddress.empty());
    m_termsButton->SetActive(!m_termsAddress.empty());
    m_privacyButton->SetActive(Services::Get().publisher->IsReady());
    const auto makers = {m_helpButton, m_termsButton, m_privacyButton};
    m_helpButton->Parent()->SetActive(
        std::ranges::any_of(makers, [](const auto& button) { return button->IsActiveSelf(); }));
    FirebaseIDText->SetText("ID: " + FirebaseManager::GetFirebaseID());

    ShowBand();
    Tell(HintStep::OPENSETTING);
    ShowHud(false);
}

void UI_Settings::ShowBand() {
    const auto& inventory = Inventory::Instance();
    const auto herd = inventory.GetAlpacas(true, InventoryOwner::Me);
    for (std::size_t i = 0; i < std::min(herd.size(), m_dancers.size()); ++i) m_dancers[i]->SetAlpaca(herd[i]);
    if (const auto helpers = inventory.GetWorker(InventoryOwner::Me); !helpers.empty())
        m_drummer->SetHuman(helpers.front());
    m_notes->SetActive(!herd.empty() && GameDataManager::Instance->OptionsSetting().MusicVolume);
}

void UI_Settings::onMusicToggleClick(bool state) {
    m_notes->SetActive(state);
    ChangeOptions([&](OptionsSettings& options) { options.MusicVolume = state; });
    AudioManager::Instance->MuteMusic(!state);
    ReportSwitch("settings_music", state);
}

void UI_Settings::onSFXToggleClick(bool state) {
    ChangeOptions([&](OptionsSettings& options) { options.SFXVolume = state; });
    AudioManager::Instance->MuteSFX(!state);
    AudioManager::Instance->MuteAmbience(!state);
    ReportSwitch("settings_sound", state);
}

void UI_Settings::OnTermsOfServiceButtonClick() { app::OpenUrl(m_termsAddress); }

void UI_Settings::OnPrivacyPolictyButtonClick() { Services::Get().publisher->ShowPrivacyPolicy(); }

void UI_Settings::OnSupportButtonClick() {
    FirebaseManager::Instance->SubmitDataToFirebase(false);  // those who help see it
    const std::string id = FirebaseManager::GetFirebaseID();
    app::OpenUrl("mailto:" + m_supportAddress + "?subject=" + app::EscapeUrl("Tundrel! Support - ID : " + id) +
                 "&body=" + app::EscapeUrl(SupportLetter(id)));
}

void UI_Settings::StyleLoginButton() {
    const auto account = FacebookLoginHandler::Instance;
    FB_LoginText->SetText(account && account->IsLoggedIn ? "LOGOUT" : "LOGIN");
}

void UI_Settings::OnLoginWithFacebookButtonClick() {
    if (!app::IsOnline()) return TellInPanel("GoOnlineToDownload");
    const auto account = FacebookLoginHandler::Instance;
    if (!account) return;
    if (!account->IsLoggedIn)
        return account->Login([panel = Ref<UI_Settings>(this)] {
            if (panel) panel->StyleLoginButton();
        });
    account->Logout();
    StyleLoginButton();
}

void UI_Settings::OpenFriendList() { Bus::TriggerEvent(EventName::OpenMultiplayerListUI); }

void UI_Settings::FlagToDeleted() { CheckUpDeletePanel->SetActive(true); }

void UI_Settings::FlagToDeleted2() {
    CheckUpDeletePanel->SetActive(false);
    CheckUpDeletePanel2->SetActive(true);
}

void UI_Settings::CancelDeletion() {
    CheckUpDeletePanel->SetActive(false);
    CheckUpDeletePanel2->SetActive(false);
}

void UI_Settings::CheckedToDelete() {
    CancelDeletion();
    Start(RequestDeletion());
}

/// Only a wish that has been written down ends the game. Else the player hears that he has to be online for it.
Routine UI_Settings::RequestDeletion() {
    LockedPanel->SetActive(true);
    const auto isMarked = std::make_shared<std::optional<bool>>();
    if (FirebaseManager::Instance)
        FirebaseManager::Instance->FlagToDelete([isMarked](bool marked) { *isMarked = marked; });
    constexpr double Patience = 8;
    const double start = clock::UnscaledNow();
    co_await Until([=] { return *isMarked || clock::UnscaledNow() > start + Patience; });
    if (isMarked->value_or(false)) {
        co_await RealSeconds(1);
        SceneManagement::Instance->ExitGame();
    }
    LockedPanel->SetActive(false);
    if (!isMarked->value_or(false)) TellInPanel("GoOnlineToDownload");
}

/// The one that all texts are in, whoever has chosen it.
static int LanguageInUse() {
    const auto inUse = std::ranges::find(LanguageCodes, texts::Language());
    return inUse == LanguageCodes.end() ? 0 : int(inUse - LanguageCodes.begin());
}

void LanguageChangeWindow::Shown() {
    const auto list = object().Get<Dropdown>();
    list->OnChange.RemoveAll();
    list->SetValue(LanguageInUse());
    list->OnChange.Add([this](int chosen) { ApplyLanguage(OptionsSettings::LanguageOption(chosen)); });
}

void LanguageChangeWindow::Frame() {
    if (object().Get<Dropdown>()->Value() != LanguageInUse()) Shown();
}

void LanguageChangeWindow::ApplyLanguage(OptionsSettings::LanguageOption language) {
    GameDataManager::SetLocaKeyByCode(language);
    ChangeOptions([&](OptionsSettings& options) { options.Language = language; });
}

}  // namespace tundrel
