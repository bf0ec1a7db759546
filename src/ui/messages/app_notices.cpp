#include "ui/messages/app_notices.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "engine/app/system.h"
#include "engine/scene/type.h"
#include "engine/services/services.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "online/firebase_manager.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto knownVersion = KnownType<UI_VersionInformation>()
                              .Call<&UI_VersionInformation::GoToStore>()
                              .Call<&UI_VersionInformation::CloseAndContinue>();
const auto knownReview =
    KnownType<UI_ReviewAppPanel>().Call<&UI_ReviewAppPanel::GoToReview>().Call<&UI_ReviewAppPanel::CloseAndContinue>();
const auto knownTerms =
    KnownType<UI_AcceptTOS>().Call<&UI_AcceptTOS::OnAcceptButtonClick>().Call<&UI_AcceptTOS::ReadTerms>();
const auto knownReturn = KnownType<UI_AcceptToUnflagDeletion>().Call<&UI_AcceptToUnflagDeletion::OnAcceptButtonClick>();

const PanelEvent<UI_Director> version(EventName::OpenVersionPanel, [](UI_Director& ui, int state) {
    ui.VersionInformationPopupPanel->init(state);
    ui.Open(ui.VersionInformationPopupPanel);
});
const PanelEvent<UI_Director> review(EventName::OpenReviewPanel, &UI_Director::ReviewAppPanel);

const PanelExample versionExample("VersionInformationPopup", [] {
    Bus::TriggerEventWithID(EventName::OpenVersionPanel, FirebaseManager::AvailableUpdate);
});
const PanelExample reviewExample("ReviewApp", [] { Bus::TriggerEvent(EventName::OpenReviewPanel); });

/// These two belong to the start of the game; nothing on the farm opens them.
void OpenOverFarm(const std::string& layout) {
    auto& ui = *PanelNavigator::Instance;
    ui.setActiveMenuPanel(ui.Find(layout));
}
const PanelExample termsExample("AcceptTOS", [] { OpenOverFarm("AcceptTOS"); });
const PanelExample returnExample("AcceptToUnflagDeletion", [] { OpenOverFarm("AcceptToUnflagDeletion"); });

}  // namespace

void UI_VersionInformation::init(int state) {
    const bool isNeeded = state == FirebaseManager::NeededUpdate;
    const bool hasStore = !m_storeAddress.empty();
    CloseButton->SetActive(hasStore && !isNeeded);
    m_storeButton->SetActive(hasStore);
    m_onlyWay->SetActive(!hasStore);  // nobody is left without a way on
    m_words->SetText(LocaHelper::GetFeedbackMessageText(isNeeded ? "NeededVersion" : "NewVersion"));
}

void UI_VersionInformation::GoToStore() { app::OpenUrl(m_storeAddress); }

void UI_VersionInformation::CloseAndContinue() {
    FirebaseManager::Instance->m_checkedVersion = FirebaseManager::NoChanges;
    ScreenCancel();
}

void UI_ReviewAppPanel::GoToReview() {
    Services::Get().publisher->AskForReview();
    CloseAndContinue();
}

void UI_ReviewAppPanel::CloseAndContinue() {
    FirebaseManager::Instance->SaveAskingForReview();
    ScreenCancel();
}

void UI_AcceptTOS::Shown() {
    const bool hasPage = !m_termsAddress.empty();
    m_termsButton->SetActive(hasPage);
    m_words->SetText(LocaHelper::GetFeedbackMessageText(hasPage ? "AcceptTOS" : "HouseRules"));
}

void UI_AcceptTOS::ReadTerms() { app::OpenUrl(m_termsAddress); }

void UI_AcceptTOS::OnAcceptButtonClick() {
    FirebaseManager::Instance->AcceptTos();
    object().SetActive(false);
}

void UI_AcceptToUnflagDeletion::OnAcceptButtonClick() { object().SetActive(false); }

}  // namespace tundrel
