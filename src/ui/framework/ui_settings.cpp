#include "ui/framework/ui_settings.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/language_codes.h"
#include "core/texts.h"
#include "engine/app/system.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "online/firebase_manager.h"
#include "scenes/audio_manager.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_Settings>("UI_Settings")
                       .Call<&UI_Settings::OnTermsOfServiceButtonClick>("OnTermsOfServiceButtonClick")
                       .Call<&UI_Settings::OnPrivacyPolictyButtonClick>("OnPrivacyPolictyButtonClick")
                       .Call<&UI_Settings::OnSupportButtonClick>("OnSupportButtonClick");
const KnownType<LanguageChangeWindow> knownLanguages("LanguageChangeWindow");

const PanelEvent<UI_Director> opens(EventName::OpenSettingsUI, &UI_Director::SettingsUIPanel);
const PanelExample example("Settings", [] { Bus::TriggerEvent(EventName::OpenSettingsUI); });

constexpr int HintOpen = -19;

template <class Change>
void ChangeOptions(Change change) {
    OptionsSettings options = GameDataManager::Instance->OptionsSetting();
    change(options);
    GameDataManager::Instance->setOptions(options);
}

void Tell(const std::string& event, bool enabled) {
    FirebaseManager::sendFirebaseAnalyticsEvents(event, {{"enabled", enabled ? "1" : "0"}});
}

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

    m_helpButton->SetActive(!m_supportAddress.empty());
    m_termsButton->SetActive(!m_termsAddress.empty());
    m_privacyButton->SetActive(Services::Get().publisher->IsReady());
    FirebaseIDText->SetText("ID:" + FirebaseManager::GetFirebaseID());

    Bus::TriggerEventWithID(EventName::NextHintStep, HintOpen);
    Bus::TriggerEventWithID(EventName::AnimateIngameUI, 0);
}

void UI_Settings::onMusicToggleClick(bool state) {
    ChangeOptions([&](OptionsSettings& options) { options.MusicVolume = state; });
    if (AudioManager::Instance) AudioManager::Instance->MuteMusic(!state);
    Tell("settings_music", state);
}

void UI_Settings::onSFXToggleClick(bool state) {
    ChangeOptions([&](OptionsSettings& options) { options.SFXVolume = state; });
    if (AudioManager::Instance) {
        AudioManager::Instance->MuteSFX(!state);
        AudioManager::Instance->MuteAmbience(!state);
    }
    Tell("settings_sound", state);
}

void UI_Settings::OnTermsOfServiceButtonClick() { app::OpenUrl(m_termsAddress); }

void UI_Settings::OnPrivacyPolictyButtonClick() { Services::Get().publisher->ShowPrivacyPolicy(); }

void UI_Settings::OnSupportButtonClick() {
    const std::string id = FirebaseManager::GetFirebaseID();
    app::OpenUrl("mailto:" + m_supportAddress + "?subject=" + app::EscapeUrl("Tundrel! Support - ID : " + id) +
                 "&body=" + app::EscapeUrl(SupportLetter(id)));
}

void LanguageChangeWindow::Shown() {
    const auto list = object().Get<Dropdown>();
    list->OnChange.RemoveAll();
    const auto inUse = std::ranges::find(LanguageCodes, texts::Language());
    list->SetValue(inUse == LanguageCodes.end() ? 0 : int(inUse - LanguageCodes.begin()));
    list->OnChange.Add([this](int chosen) { ApplyLanguage(OptionsSettings::LanguageOption(chosen)); });
}

void LanguageChangeWindow::ApplyLanguage(OptionsSettings::LanguageOption language) {
    GameDataManager::SetLocaKeyByCode(language);
    ChangeOptions([&](OptionsSettings& options) { options.Language = language; });
}

}  // namespace tundrel
