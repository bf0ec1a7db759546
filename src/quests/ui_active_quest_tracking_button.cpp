#include "quests/ui_active_quest_tracking_button.h"

#include <algorithm>
#include <array>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "framework/cost_text.h"
#include "framework/panel_motion.h"
#include "framework/panel_navigator.h"
#include "items/item.h"
#include "quests/quest_view.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_ActiveQuestTrackingButton>().Call<&UI_ActiveQuestTrackingButton::ClickOnTrackedQuest>();

/// The first lessons say themselves what is to be done.
bool IsTooEarly() {
    return IsLearning(Lesson::Intro) || (IsLearning(Lesson::Crafting) && !HasReached(LessonRow::TasksAreTracked));
}

/// "Shear wool: 800" becomes "Shear wool: 380/800". A task of one step has no number, and levels are no steps.
std::string WithSteps(const QuestView& view) {
    const auto [target, value] = view.done;
    if (target <= 1 || !view.hasSteps) return view.name;
    const std::string all = ShortAmount(target), steps = ShortAmount(value) + "/" + all;
    const auto at = view.name.rfind(all);
    return at == std::string::npos ? view.name + " " + steps : std::string(view.name).replace(at, all.size(), steps);
}

}  // namespace

void UI_ActiveQuestTrackingButton::Created() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &UI_ActiveQuestTrackingButton::CheckUpdate);
    Bus::StartListening(EventName::UpdateUI, this, &UI_ActiveQuestTrackingButton::CheckUpdate);
    Bus::StartListening(EventName::ChangeQuest, this, &UI_ActiveQuestTrackingButton::CheckQuestState);
    Every(1, [this] { CheckQuestState(); }, 1);
    After(3, [] { PanelNavigator::Instance->Find("QuestLog"); });  // in a quiet moment: then it opens at once
}

void UI_ActiveQuestTrackingButton::Shown() {
    m_tracked->SetActive(false);
    CheckQuestState();
}

void UI_ActiveQuestTrackingButton::Frame() {
    constexpr float FromLeft = 166;
    if (m_isAside == m_roomActionBar->IsActiveSelf()) return;
    m_isAside = !m_isAside;
    panel_motion::LeaveAlone(*object().Get<Rect>());
    const float middle = object().Parent()->Get<Rect>()->ParentRect()->Width() / 2;
    object().Get<Rect>()->SetPosition({m_isAside ? FromLeft - middle : 0, 0});
    CheckQuestState();
    Arrive(0.14f);  // what stood there has left by then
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
    m_quest = quest;
    m_tracked->SetActive(quest && !m_isAside);
    if (!m_tracked->IsActiveSelf()) return ShowList(false);
    Show(quest);
    if (isNew) Arrive();
}

void UI_ActiveQuestTrackingButton::Show(const QuestContainer& quest) {
    const auto view = ViewOf(*m_questManager, quest);
    const bool isDone = view.done.IsCompleted();
    m_picture->object().SetActive(!isDone);
    m_picture->SetSprite(view.icon);
    m_giver->SetActive(isDone);
    ShowGifts(isDone ? view.rewards : quest_claims::Items{});
    ShowList(isDone);
    SayWords(isDone ? LocaHelper::GetPhrase("SamThanksYou") : WithSteps(view), isDone);
}

/// Two at most: the rest is a surprise.
void UI_ActiveQuestTrackingButton::ShowGifts(const quest_claims::Items& rewards) {
    const std::array places{m_gift, m_secondGift};
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i]->SetActive(i < rewards.size());
        if (i >= rewards.size()) continue;
        places[i]->Find("Icon")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(rewards[i]->ItemTypeName()));
        places[i]->Find("Amount")->Get<Text>()->SetText(ShortAmount(int(rewards[i]->Level())));
    }
}

void UI_ActiveQuestTrackingButton::ShowList(bool isDone) {
    m_line->SetActive(!isDone && m_tracked->IsActiveSelf());
    m_listPaper->SetActive(isDone);
    m_paper->SetSprite(isDone ? "lawn-task-done" : "lawn-task");
}

/// Long ones get smaller letters.
void UI_ActiveQuestTrackingButton::SayWords(const std::string& words, bool isDone) {
    constexpr Color Milk = Color::Hex(0xFFF9EE), Cocoa = Color::Hex(0x5B3129);
    constexpr float Most = 620, Air = 2;
    m_nameText->SetText(words);
    m_nameText->SetColor(isDone ? Milk : Cocoa);
    const float needed = m_nameText->PreferredSize().x + Air;
    Rect& place = m_nameText->GetRect();
    place.SetWidth(needed);
    const float others = ui::PreferredSize(*object().Get<Rect>()).x - needed;
    place.SetWidth(std::min(needed, Most - others));
}

void UI_ActiveQuestTrackingButton::Arrive(float later) {
    constexpr float From = 0.85f, Unseen = 0.01f, Seconds = 0.28f;
    m_arrival.Complete();
    object().SetScale(Vec3(later > 0 ? Unseen : From));
    m_arrival = Tween::Scale(object(), 1, Seconds).Ease(Ease::OutBack).Delay(later).RealTime();
}

void UI_ActiveQuestTrackingButton::ClickOnTrackedQuest() {
    constexpr int AsItIs = 0;
    if (m_quest && m_questManager) m_questManager->GetQuestProgressElement(m_quest);
    Bus::TriggerEventWithID(EventName::OpenQuestLogUI, AsItIs);
    Tell(Trigger::TRIGGERTRACKINGQUESTBUTTON);
}

}  // namespace tundrel
