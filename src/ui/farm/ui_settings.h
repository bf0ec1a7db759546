#pragma once

#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "framework/ui_panel.h"
#include "game/game_data_manager.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

/// Music, sounds, language, and ways to those who made the game. What is switched here holds at once and is kept.
class UI_Settings : public UIPanel {
public:
    void onMusicToggleClick(bool state);
    void onSFXToggleClick(bool state);
    void OnTermsOfServiceButtonClick();
    void OnPrivacyPolictyButtonClick();
    void OnSupportButtonClick();
    void OnLoginWithFacebookButtonClick();
    void OpenFriendList();

    // The end of the account is asked about twice.
    void FlagToDeleted();
    void FlagToDeleted2();
    void CancelDeletion();
    void CheckedToDelete();

private:
    void Shown() override;
    engine::Routine RequestDeletion();
    void StyleLoginButton();
    void ShowBand();  ///< some of the farm play along; without music they have no notes

    // A way without an address is not offered.
    std::string m_termsAddress;    // of the page with the terms of service
    std::string m_supportAddress;  // where letters to the makers go

    engine::Ref<engine::Toggle> m_MusicToggle, m_SFXToggle;
    engine::Ref<engine::Object> m_helpButton, m_termsButton, m_privacyButton;
    engine::Ref<engine::Object> CheckUpDeletePanel, CheckUpDeletePanel2, LockedPanel;
    engine::Ref<engine::Object> m_loginButton;  // where there is a service to sign in with
    engine::Ref<engine::Text> FirebaseIDText, FB_LoginText;
    engine::Ref<engine::Object> m_notes;
    engine::Ref<HumanUIRendererBehavior> m_drummer;
    std::vector<engine::Ref<AlpacaUIRendererBehavior>> m_dancers;

    BOOST_DESCRIBE_CLASS(UI_Settings, (UIPanel), (), (),
                         (m_termsAddress, m_supportAddress, m_MusicToggle, m_SFXToggle, m_helpButton, m_termsButton,
                          m_privacyButton, CheckUpDeletePanel, CheckUpDeletePanel2, LockedPanel, m_loginButton,
                          FirebaseIDText, FB_LoginText, m_notes, m_drummer, m_dancers))
};

/// Beside a list of the languages, each in its own words and in the order of LanguageOption: the chosen one is spoken
/// at once.
class LanguageChangeWindow : public engine::Component {
public:
    void ApplyLanguage(OptionsSettings::LanguageOption language);

private:
    void Shown() override;
    void Frame() override;

    BOOST_DESCRIBE_CLASS(LanguageChangeWindow, (engine::Component), (), (), ())
};

}  // namespace tundrel
