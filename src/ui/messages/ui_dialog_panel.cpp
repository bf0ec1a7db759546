#include "ui/messages/ui_dialog_panel.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/base/clock.h"
#include "engine/base/strings.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/pointers.h"
#include "framework/talk_taps.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "online/farm_name.h"
#include "online/firebase_manager.h"
#include "scenes/audio_manager.h"
#include "scenes/paper_sheet.h"
#include "scenes/view_blend.h"
#include "ui/farm/beside_sheet.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"
#include "visitors/special_event_manager.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UIDialogPanel> known;

template <class Navigator>
void Talk(Navigator& ui, const EventArgs& args) {
    if (!ui.IsOnTop(ui.DialogUIPanel)) ui.Open(ui.DialogUIPanel);
    ui.DialogUIPanel->StartDialog(args);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenDialogUI, &Talk<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenDialogUI, &Talk<UI_DirectorTrading>);
/// Whoever is talked about stands in the light.
const PanelEvent<UI_DirectorTalentShow> onStage(EventName::OpenDialogUI,
                                                [](UI_DirectorTalentShow& ui, const EventArgs& args) {
                                                    Talk(ui, args);
                                                    ui.DialogUIPanel->LeaveLight();
                                                });

/// He speaks of those who stand together.
const PanelExample example(
    "Dialog",
    [] {
        constexpr float Sam = 200, Paper = 84, Length = 5, Height = 3.2f, Together = 5;
        Dialog welcome{.CharacterName = "Characters/Sam", .LocaKey = "Dialogs/Crafting/1"};
        std::vector<Ref<Object>> herd;
        for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::All))
            if (const auto place = alpaca->GetPlacedBuilding(); place && place->ItemTypeName() == "Entrance")
                if (alpaca->SpawnedMesh) herd.push_back(alpaca->SpawnedMesh);
        const auto x = [](const Ref<Object>& who) { return who->WorldPosition().x; };
        std::ranges::sort(herd, {}, x);
        for (auto first = herd.begin(); first != herd.end(); ++first) {
            const auto last =
                std::find_if(first, herd.end(), [&](const auto& one) { return x(one) > x(*first) + Together; });
            if (std::size_t(last - first) > welcome.About.size()) welcome.About.assign(first, last);
        }
        if (const auto& about = welcome.About; !about.empty()) {
            const float from = x(about.front()), to = x(about.back()), ground = about.front()->WorldPosition().y;
            ShowBetweenPapers({(from + to) / 2, ground + Height / 2, 0}, {to - from + Length, Height}, 0, Paper, Sam);
        }
        Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(welcome)});
    },
    2);

void ReplaceAll(std::string& text, const std::string& code, const std::string& name) {
    for (std::size_t at = 0; (at = text.find(code, at)) != text.npos; at += name.size())
        text.replace(at, code.size(), name);
}

/// What is said may also come in words instead of their key.
std::string TranslationOr(const std::string& key) {
    const bool isKey = key.find('/') != key.npos && key.find_first_of(" #") == key.npos;
    const std::string text = isKey ? LocaHelper::GetDialog(key) : "";
    return text.empty() ? key : text;
}

}  // namespace

std::string UIDialogPanel::CheckMarkUp(std::string text) {
    if (text.find("{FARMNAME}") != text.npos) ReplaceAll(text, "{FARMNAME}", AsTyped(FarmNameOnSigns()));
    if (IsLearning(Lesson::Crafting) || IsLearning(Lesson::Producing)) {
        const auto workers = Inventory::Instance().GetWorker(InventoryOwner::All);
        if (!workers.empty()) ReplaceAll(text, "{EMPLOYEENAME}", AsTyped(workers.front()->Name));
    }
    if (IsLearning(Lesson::Building) && SpecialEventManager::Instance)
        ReplaceAll(text, "{EMPLOYEENAME}", SpecialEventManager::Instance->GetHumanHireName());
    return text;
}

/// The music lets people speak.
void UIDialogPanel::Shown() { AudioManager::Instance->SetMusicVolume(0.4f); }
void UIDialogPanel::Hidden() {
    ShowTheGround(false);
    m_speaker.clear();
    if (AudioManager::Instance) AudioManager::Instance->SetMusicVolume(1);
}

void UIDialogPanel::StartDialog(const EventArgs& args) {
    const Dialog& dialog = args.Value<Dialog>(0);
    m_dialogStepAction = nullptr;
    if (args.Holds<std::function<void()>>(1)) m_endDialogEvent = args.Value<std::function<void()>>(1);
    if (args.Holds<std::function<void(int)>>(2)) m_dialogStepAction = args.Value<std::function<void(int)>>(2);

    ShowSpeaker(dialog);
    const std::string text = dialog.LocaKey.empty() ? "Loca not found " + dialog.name : TranslationOr(dialog.LocaKey);
    m_sentences.clear();
    for (std::size_t from = 0, to = 0; to != text.npos; from = to + 2) {
        to = text.find("##", from);
        std::string sentence = TranslationOr(text.substr(from, to == text.npos ? to : to - from));
        if (sentence.starts_with(' ')) sentence.erase(0, 1);
        m_sentences.push_back(CheckMarkUp(std::move(sentence)));
    }
    m_dialogLocaKey = dialog.LocaKey;
    m_dialogStartTime = clock::Now();
    FirebaseManager::sendFirebaseAnalyticsEvents("dialogue_started", {{"dialogue_id", m_dialogLocaKey}});
    DisplayNextSentence();
}

/// Sam stands left, all others right. Who speaks on stays where he is; only his mood changes.
void UIDialogPanel::ShowSpeaker(const Dialog& dialog) {
    std::string type = dialog.CharacterName;
    std::erase(type, '/');
    m_belongsLeft = type == "CharactersSam";
    nameText->SetText(dialog.Helper ? AsTyped(dialog.Helper->Name) : TranslationOr(dialog.CharacterName));
    Ribbon->SetColor(type == "CharactersOdette" ? Color::Hex(0xC5B0DA) : Color::Hex(0xF8D077));
    Light->FallOn(dialog.About);
    m_lit.reset();
    LeaveLightFree();

    if (PaperPicture::IsSeen()) {  // he sits there himself
        m_speaker.clear();
        return Stage->disableCamera();
    }
    Stage->SetMood(dialog.Mood);
    const std::string who = dialog.Helper ? std::to_string(dialog.Helper->UniqueID) : type;
    if (std::exchange(m_speaker, who) == who) return;
    if (dialog.Helper)
        Stage->Show(dialog.Helper);
    else if (!Inventory::Instance().GetAssetBundle(type).empty())
        Stage->Show(type);
    else
        Stage->disableCamera();  // the name alone is enough
}

void UIDialogPanel::StandOn(bool isLeft) {
    const auto place = [isLeft](Rect& rect, float fromEdge, float pivot) {
        rect.SetAnchor({isLeft ? 0 : 1, rect.AnchorMin().y});
        rect.SetPivot({isLeft ? pivot : 1 - pivot, rect.Pivot().y});
        rect.SetPosition({isLeft ? fromEdge : -fromEdge, rect.Position().y});
    };
    place(*Ribbon->object().Get<Rect>(), 84, 0);
    place(*Stage->object().Get<Rect>(), 200, 0.5f);
    Stage->object().SetScale({isLeft ? -1 : 1, 1, 1});  // all are drawn looking left
}

/// What a lesson has lit is what the words are about: nobody stands before it, and the paper ends beside it. The
/// lesson's own evening is dark enough.
void UIDialogPanel::LeaveLightFree() {
    constexpr float Speaker = 400, Paper = 232, Beside = 40, Shortest = 720, Bleeds = -200;
    constexpr float StandsStill = 0.5f, AnotherOne = 150;  // in one picture
    const bool isNothingLit = pointing::IsNothingLit();
    Light->object().SetActive(isNothingLit && !m_isBright && !PaperPicture::IsSeen());
    ShowTheGround(!PaperPicture::IsSeen() && object().Parent()->Child(0).IsActive());
    const Box sheet = m_low->ParentRect()->InParent();  // within the notches of a phone
    const float width = sheet.size.x, notch = sheet.min.x - object().Get<Rect>()->Local().min.x;
    const auto lit = pointing::LitInTalk(), before = std::exchange(m_lit, lit);
    const float moved = lit && before ? glm::distance(lit->center(), before->center()) : 0;
    const bool isPassing = moved > StandsStill && moved < AnotherOne;  // the view is still on its way
    bool isLeft = m_belongsLeft;
    float left = 0, right = 0;
    if (lit) {
        const float from = lit->min.x - notch, to = from + lit->size.x;
        const float freeLeft = std::max(from, 0.f), freeRight = std::max(width - to, 0.f);
        if (std::min(freeLeft, freeRight) < Speaker && freeLeft != freeRight) isLeft = freeLeft > freeRight;
        if (lit->min.y < Paper)
            (from + to < width ? left : right) = from + to < width ? to + Beside : width - from + Beside;
        if (width - left - right < Shortest) left = right = 0;
    }
    if (!isPassing) StandOn(isLeft);
    m_low->SetSize({width - left - right, m_low->Height()});
    m_low->SetPosition({(left - right) / 2, 0});
    m_paper->Fill({left > 0 ? 0 : Bleeds, 0, right > 0 ? 0 : Bleeds, Bleeds});
    m_cutLeft->SetActive(left > 0);
    m_cutRight->SetActive(right > 0);
}

/// Whoever stands before the house is mostly whom the words are about: the paper doesn't hide him. Where panels lead
/// the view, it stays.
void UIDialogPanel::ShowTheGround(bool on) {
    constexpr float Higher = 0.15f, Seconds = 0.25f;
    if (std::exchange(m_showsGround, on) == on) return;
    if (const auto view = world::Find<ViewBlend>()) view->LookLower(on ? Higher : 0, Seconds);
}

void UIDialogPanel::Write(Text& paper, const std::string& words) {
    const float width = paper.GetRect().Width();
    const auto findsRoom = [&](const std::string& row) {
        paper.SetText(row);
        return paper.PreferredSize().x <= width;
    };
    for (const char* end : {". ", "! ", "? "})
        if (const auto at = words.find(end); at != words.npos) {
            const std::string first = words.substr(0, at + 1), second = words.substr(at + 2);
            if (findsRoom(first) && findsRoom(second)) return paper.SetText(first + "\n" + second);
        }
    paper.SetText(words);
}

void UIDialogPanel::DisplayNextSentence() {
    if (m_sentences.empty()) return EndDialog();
    if (m_dialogStepAction) m_dialogStepAction(int(m_sentences.size()));
    m_currentSentence = std::move(m_sentences.front());
    m_sentences.pop_front();
    StopAll();
    if (object().IsActive()) Start(typeSentenceSequence());
    Bus::TriggerEvent(EventName::TriggerDialogStep);
}

Routine UIDialogPanel::typeSentenceSequence() {
    Write(*dialogText, m_currentSentence);
    dialogText->SetVisibleCharacters(0);
    continueIndicatorImg->SetActive(false);
    m_sentenceIsRunning = true;
    Stage->Talk(true);
    const int letters = dialogText->CharacterCount();
    for (int shown = 1; shown <= letters; ++shown) {
        dialogText->SetVisibleCharacters(shown);
        co_await RealSeconds(TEXT_SPEED);
    }
    SentenceIsThere();
}

void UIDialogPanel::InstantFinishSentence() {
    StopAll();
    Write(*dialogText, m_currentSentence);
    dialogText->SetVisibleCharacters(-1);
    SentenceIsThere();
}

void UIDialogPanel::SentenceIsThere() {
    m_sentenceIsRunning = false;
    Stage->Talk(false);
    continueIndicatorImg->SetActive(true);
}

void UIDialogPanel::Frame() {
    LeaveLightFree();
    if (input::GetPointer().isDown) GoOn();
}

void UIDialogPanel::GoOn() {
    TouchSounds::Play("tap");
    if (m_sentenceIsRunning) return InstantFinishSentence();
    if (m_sentences.empty()) TalkWasTappedAway();
    DisplayNextSentence();
}

bool UIDialogPanel::AnswerBack() {
    GoOn();
    return true;
}

void UIDialogPanel::EndDialog() {
    if (const auto ended = std::exchange(m_endDialogEvent, nullptr)) ended();
    FirebaseManager::sendFirebaseAnalyticsEvents(
        "dialogue_ended",
        {{"dialogue_id", m_dialogLocaKey}, {"dialogue_time", float(clock::Now() - m_dialogStartTime)}});
    ScreenCancel();
    Bus::TriggerEvent(EventName::EndDialog);
    Tell(Deed::TRIGGERTUTORIALENDINGDUDE);
}

}  // namespace tundrel
