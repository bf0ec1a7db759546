#pragma once

#include <string>

#include "engine/ui/text.h"
#include "framework/ui_panel.h"

namespace tundrel {

/// There is a newer version of the game. One that is too old can't be left for later.
class UI_VersionInformation : public UIPanel {
public:
    void init(int state);  ///< FirebaseManager::VersionUpdateState
    void GoToStore();
    void CloseAndContinue();

private:
    std::string m_storeAddress;  // of the game's page; the way there is not offered without it
    engine::Ref<engine::Object> CloseButton, m_storeButton, m_onlyWay;
    engine::Ref<engine::Text> m_words;

    BOOST_DESCRIBE_CLASS(UI_VersionInformation, (UIPanel), (), (),
                         (m_storeAddress, CloseButton, m_storeButton, m_onlyWay, m_words))
};

/// Asks once for a few words in the store.
class UI_ReviewAppPanel : public UIPanel {
public:
    void GoToReview();
    void CloseAndContinue();

private:
    BOOST_DESCRIBE_CLASS(UI_ReviewAppPanel, (UIPanel), (), (), ())
};

/// The terms of service, which a player accepts once.
class UI_AcceptTOS : public UIPanel {
public:
    void OnAcceptButtonClick();
    void ReadTerms();

private:
    void Shown() override;

    std::string m_termsAddress;  // of their page; the way there is not offered without it
    engine::Ref<engine::Object> m_termsButton;
    engine::Ref<engine::Text> m_words;

    BOOST_DESCRIBE_CLASS(UI_AcceptTOS, (UIPanel), (), (), (m_termsAddress, m_termsButton, m_words))
};

/// Tells somebody who had asked for the end of his account, and has come back, that his farm stays.
class UI_AcceptToUnflagDeletion : public UIPanel {
public:
    void OnAcceptButtonClick();

private:
    BOOST_DESCRIBE_CLASS(UI_AcceptToUnflagDeletion, (UIPanel), (), (), ())
};

}  // namespace tundrel
