#include "quests/ui_active_quest_tracking_button.h"

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "quests/quest_view.h"
#include "ui/framework/panel_navigator.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_ActiveQuestTrackingButton>("UI_ActiveQuestTrackingButton")
                       .Call<&UI_ActiveQuestTrackingButton::ClickOnTrackedQuest>("ClickOnTrackedQuest");

/// The first lessons say themselves what is to be done.
bool IsTooEarly() {
    return IsLearning(Lesson::Intro) || (IsLearning(Lesson::Crafting) && !HasReached(LessonRow::TasksAreTracked));
}

std::string Short(int number) { return KVRUtils::ConvertNumberToShortFormat(float(number)); }

}  // namespace

void UI_ActiveQuestTrackingButton::Created() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &UI_ActiveQuestTrackingButton::CheckUpdate);
    Bus::StartListening(EventName::UpdateUI, this, &UI_ActiveQuestTrackingButton::CheckUpdate);
    Bus::StartListening(EventName::ChangeQuest, this, &UI_ActiveQuestTrackingButton::CheckQuestState);
    Every(1, [this] { CheckQuestState(); }, 1);
    Every(5, [this] { HopWhileDone(); }, 5);
    After(3, [] { PanelNavigator::Instance->Find("QuestLog"); });  // in a quiet moment: then it opens at once
}

void UI_ActiveQuestTrackingButton::Shown() {
    m_tracked->SetActive(false);
    CheckQuestState();
}

/// However much changes at once, it is measured a moment later, and once.
void UI_ActiveQuestTrackingButton::CheckUpdate() {
    constexpr float Moment = 0.5f;
    Cancel("measure");
    After(Moment, [this] { CheckQuestState(); }, "measure");
}

void UI_ActiveQuestTrackingButton::CheckQuestState() {
    if (!object().IsActive()) return;
    if (!m_questManager) m_questManager = world::Find<QuestManager>();
    const auto quest = m_questManager && !IsTooEarly() ? m_questManager->GetCurrentQuestContainer() : QuestContainer{};
    const bool isNew = quest && !(quest == m_quest);
    const bool wasShown = m_tracked->IsActiveSelf();
    m_quest = quest;
    m_tracked->SetActive(bool(quest));
    if (!quest) return;
    Show(quest);
    if (isNew) SayName();
    if (!wasShown) SlideIn();
}

void UI_ActiveQuestTrackingButton::Show(const QuestContainer& quest) {
    constexpr Color Milk = Color::Hex(0xFFF9EE), Butter = Color::Hex(0xF8D077);
    const auto view = ViewOf(*m_questManager, quest);
    const auto [target, value] = view.done;
    const bool isDone = view.done.IsCompleted();
    m_paper->SetColor(isDone ? Butter : Milk);
    m_tick->SetActive(isDone);
    m_picture->SetSprite(isDone ? "item-Present" : view.icon);
    m_state->SetText(isDone        ? LocaHelper::GetSingleWord("Claim")
                     : target == 1 ? ShortNameOf(quest)
                                   : Short(value) + "/" + Short(target));
    m_nameText->SetText(view.name);
    m_bar->initBar(value, target, false);
    m_name->SetActive(m_saysName && !isDone);
    m_state->object().SetActive(!m_saysName || isDone);
}

void UI_ActiveQuestTrackingButton::SayName() {
    constexpr float Seconds = 4;
    m_saysName = true;
    Show(m_quest);
    Cancel("name");
    After(Seconds, [this] { RollUp(); }, "name");
}

void UI_ActiveQuestTrackingButton::RollUp() {
    m_saysName = false;
    if (m_quest && m_questManager) Show(m_quest);
}

void UI_ActiveQuestTrackingButton::SlideIn() {
    constexpr float Seconds = 0.6f;
    m_slide.Complete();
    m_tracked->SetScale({0, 1, 1});
    m_slide = Tween::ScaleX(*m_tracked, 1, Seconds).Ease(Ease::OutBack);
}

void UI_ActiveQuestTrackingButton::HopWhileDone() {
    if (m_tick->IsActive()) Tween::Jump(m_picture->object(), m_picture->object().Position(), 14, 0.35f);
}

void UI_ActiveQuestTrackingButton::ClickOnTrackedQuest() {
    constexpr int AsItIs = 0;
    if (m_quest && m_questManager) m_questManager->GetQuestProgressElement(m_quest);
    Bus::TriggerEventWithID(EventName::OpenQuestLogUI, AsItIs);
    Tell(Trigger::TRIGGERTRACKINGQUESTBUTTON);
}

}  // namespace tundrel
