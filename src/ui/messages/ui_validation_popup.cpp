/*
 * Asks the player to confirm something and runs the action that came with the question. The event
 * reaches whichever director is listening, init fills the popup from the first argument, and the
 * buttons end in Confirm or CancelAction. The stored action is taken out before it runs, so each
 * question is answered once. A film may answer later, which is why questions are numbered.
 */
#include "ui/messages/ui_validation_popup.h"

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "game/game_data_manager.h"
#include "online/google_mobile_ads_manager.h"
#include "ui/farm/fly_home.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_ValidationPopup>("UI_ValidationPopup")
                       .Call<&UI_ValidationPopup::SubmitAction>("SubmitAction")
                       .Call<&UI_ValidationPopup::SubmitWithAdAction>("SubmitWithAdAction")
                       .Call<&UI_ValidationPopup::CancelAction>("CancelAction");

// init has to run before Open, or the popup would show the previous question.
template <class Navigator>
void Ask(Navigator& ui, const EventArgs& args) {
    ui.ValidationPopupPanel->init(args);
    ui.Open(ui.ValidationPopupPanel);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenValidationPopupPanel, &Ask<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenValidationPopupPanel, &Ask<UI_DirectorTrading>);

constexpr int OffersFilm = 1;

/// While it lives, whoever hands out the reward gives twice as much.
struct DoubledReward {
    // Copying is forbidden because the end of a copy would switch the doubling off too early.
    DoubledReward() { Set(true); }
    ~DoubledReward() { Set(false); }
    DoubledReward(const DoubledReward&) = delete;
    static void Set(bool on) {
        if (GameDataManager::Instance) GameDataManager::Instance->AdWatchedReward = on;
    }
};

}  // namespace

// A reward other than 0 selects the layout: 120 gives the height 434 and the button "Sell", 0
// gives 334 and "OK".
void UI_ValidationPopup::init(const EventArgs& args) {
    const EventArg& question = args[0];
    const bool hasReward = question.valueInt != 0;
    // Makes a film started for an earlier question worthless, as its callback compares this
    // number.
    ++m_question;
    m_validationAction = args.Value<std::function<void()>>(0);
    m_particleTarget.reset();
    if (question.valueGameObject) m_particleTarget = question.valueGameObject->WorldPosition();

    m_card->SetHeight(hasReward ? 434 : 334);
    m_panel_msg->SetActive(!hasReward);
    m_panel_withReward->SetActive(hasReward);
    m_adRewardSetting->SetActive(hasReward && question.ID == OffersFilm &&
                                 GoogleMobileAdsManager::Offers(AdType::DoubledSellAlpaca));
    m_messageText->SetText(question.valueString);
    m_messageText_withReward->SetText(question.valueString);
    m_amountText_wReward->SetText("+ " + BaseRessourcesManager::RessourceFormating(question.valueInt));
    m_cancelButtonText->SetText(LocaHelper::GetSingleWord("Cancel"));
    m_okButtonText->SetText(LocaHelper::GetSingleWord(hasReward ? "Sell" : "OK"));
}

void UI_ValidationPopup::CancelAction() {
    m_validationAction = nullptr;
    ScreenCancel();
}

// The member is emptied first, so a second tap finds nothing to run, and an action that asks a new
// question keeps the one it stores.
void UI_ValidationPopup::SubmitAction() { Confirm(std::exchange(m_validationAction, nullptr)); }

void UI_ValidationPopup::Confirm(std::function<void()> action) {
    if (!action) return;
    // Layout and position are read before the action runs, since it may fill this popup anew.
    const bool hasReward = m_panel_withReward->IsActive();
    const Vec3 from = m_amountText_wReward->object().WorldPosition();
    ScreenCancel();
    action();
    if (hasReward) FlyHome(from, goods::Tickets, 8, m_particleTarget);
}

/// The popup waits for the end of the film. Whoever has answered meanwhile gets nothing for it.
void UI_ValidationPopup::SubmitWithAdAction() {
    if (!GoogleMobileAdsManager::Instance || !m_validationAction) return;
    const auto confirm = [popup = Ref<UI_ValidationPopup>(this), question = m_question] {
        // If question 3 started the film and question 4 is open when it ends, the numbers differ
        // and nothing happens. The same goes for a popup that is gone or closed.
        if (!popup || popup->m_question != question || !popup->object().IsActive()) return;
        // Lasts until SubmitAction returns, so the action must give its reward within that call to
        // have it doubled.
        const DoubledReward doubled;
        popup->SubmitAction();
    };
    GoogleMobileAdsManager::Instance->ShowRewardedAd(confirm, AdType::DoubledSellAlpaca);
}

}  // namespace tundrel
