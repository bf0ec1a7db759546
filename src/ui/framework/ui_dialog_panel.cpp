#include "ui/framework/ui_dialog_panel.h"

#include <utility>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/worker.h"
#include "looks/style_factory.h"
#include "scenes/audio_manager.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"
#include "ui/framework/ui_director_trading.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UIDialogPanel> known("UIDialogPanel");

template <class Navigator>
void Talk(Navigator& ui, const EventArgs& args) {
    if (!ui.IsOnTop(ui.DialogUIPanel)) ui.Open(ui.DialogUIPanel);
    ui.DialogUIPanel->StartDialog(args);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenDialogUI, &Talk<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenDialogUI, &Talk<UI_DirectorTrading>);
const PanelEvent<UI_DirectorTalentShow> onStage(EventName::OpenDialogUI, &Talk<UI_DirectorTalentShow>);

const PanelExample example("Dialog", [] {
    const Dialog welcome{.CharacterName = "Items/Names/Worker", .LocaKey = "FeedbackMessage/Text/AreYouSureFireHuman"};
    KVREventManager::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(welcome)});
});

void ReplaceAll(std::string& text, const std::string& code, const std::string& name) {
    std::string plain = name;
    for (std::size_t at = 0; (at = plain.find('<', at)) != plain.npos;) plain.replace(at, 1, "\u2039");
    for (std::size_t at = 0; (at = text.find(code, at)) != text.npos; at += plain.size())
        text.replace(at, code.size(), plain);
}

std::string TranslationOr(const std::string& key) {
    const std::string text = LocaHelper::GetDialog(key);
    return text.empty() ? key : text;
}

}  // namespace

std::string UIDialogPanel::CheckMarkUp(std::string text) {
    if (text.find("{FARMNAME}") != text.npos) ReplaceAll(text, "{FARMNAME}", StyleFactory::GetFarmName());
    if (IsLearning(Lesson::Crafting)) {
        const auto workers = Inventory::Instance().GetWorker(InventoryOwner::All);
        if (!workers.empty()) ReplaceAll(text, "{EMPLOYEENAME}", workers.front()->Name);
    }
    if (IsLearning(Lesson::Building) && SpecialEventManager::Instance)
        ReplaceAll(text, "{EMPLOYEENAME}", SpecialEventManager::Instance->GetHumanHireName());
    return text;
}

/// The music lets people speak.
void UIDialogPanel::Shown() {
    if (AudioManager::Instance) AudioManager::Instance->SetMusicVolume(0.4f);
}
void UIDialogPanel::Hidden() {
    if (AudioManager::Instance) AudioManager::Instance->SetMusicVolume(1);
}

void UIDialogPanel::StartDialog(const EventArgs& args) {
    const Dialog& dialog = args.Value<Dialog>(0);
    m_dialogStepAction = nullptr;
    if (args.Holds<std::function<void()>>(1)) m_endDialogEvent = args.Value<std::function<void()>>(1);
    if (args.Holds<std::function<void(int)>>(2)) m_dialogStepAction = args.Value<std::function<void(int)>>(2);

    nameText->SetText(TranslationOr(dialog.CharacterName));
    const std::string text = dialog.LocaKey.empty() ? "Loca not found " + dialog.name : TranslationOr(dialog.LocaKey);
    m_sentences.clear();
    for (std::size_t from = 0, to = 0; to != text.npos; from = to + 2) {
        to = text.find("##", from);
        std::string sentence = TranslationOr(text.substr(from, to == text.npos ? to : to - from));
        if (sentence.starts_with(' ')) sentence.erase(0, 1);
        m_sentences.push_back(CheckMarkUp(std::move(sentence)));
    }
    DisplayNextSentence();
}

void UIDialogPanel::DisplayNextSentence() {
    if (m_sentences.empty()) return EndDialog();
    if (m_dialogStepAction) m_dialogStepAction(int(m_sentences.size()));
    m_currentSentence = std::move(m_sentences.front());
    m_sentences.pop_front();
    StopAll();
    if (object().IsActive()) Start(typeSentenceSequence());
    KVREventManager::TriggerEvent(EventName::TriggerDialogStep);
}

Routine UIDialogPanel::typeSentenceSequence() {
    dialogText->SetText(m_currentSentence);
    dialogText->SetVisibleCharacters(0);
    continueIndicatorImg->SetActive(false);
    m_sentenceIsRunning = true;
    const int letters = dialogText->CharacterCount();
    for (int shown = 1; shown <= letters; ++shown) {
        dialogText->SetVisibleCharacters(shown);
        co_await RealSeconds(TEXT_SPEED);
    }
    m_sentenceIsRunning = false;
    continueIndicatorImg->SetActive(true);
}

void UIDialogPanel::InstantFinishSentence() {
    StopAll();
    m_sentenceIsRunning = false;
    dialogText->SetText(m_currentSentence);
    dialogText->SetVisibleCharacters(-1);
    continueIndicatorImg->SetActive(true);
}

void UIDialogPanel::Frame() {
    if (!input::GetPointer().isDown) return;
    if (m_sentenceIsRunning)
        InstantFinishSentence();
    else
        DisplayNextSentence();
}

void UIDialogPanel::EndDialog() {
    if (const auto ended = std::exchange(m_endDialogEvent, nullptr)) ended();
    ScreenCancel();
    KVREventManager::TriggerEvent(EventName::EndDialog);
    Tell(Trigger::TRIGGERTUTORIALENDINGDUDE);
    Tell(HintStep::TRIGGERTUTORIALENDINGDUDE);
}

}  // namespace tundrel
