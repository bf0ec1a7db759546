#include "quests/ui_quest_log.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "engine/base/strings.h"
#include "engine/input/pointer.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "framework/ask_to_proceed.h"
#include "framework/owned_amount.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/panel_motion.h"
#include "framework/spectacle.h"
#include "items/kinds/lootbox.h"
#include "online/farm_name.h"
#include "quests/achievement_manager.h"
#include "quests/example_quests.h"
#include "quests/ui_achievement_panel.h"
#include "scenes/fx_collect_items.h"
#include "scenes/item_factory.h"
#include "scenes/play_sound.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_QuestLog>()
                       .Call<&UI_QuestLog::CompleteSelectedQuest>()
                       .Call<&UI_QuestLog::GotoQuestTarget>()
                       .Call<&UI_QuestLog::OpenChest>();

const PanelEvent<UI_Director> opens(EventName::OpenQuestLogUI, [](UI_Director& ui, int wanted) {
    constexpr int WhatIsDone = 1;
    ui.QuestLogUIPanel->ScrollToCompleted = wanted == WhatIsDone;
    ui.Open(ui.QuestLogUIPanel);
});

/// The list as it is in the middle of the game, or at an end.
void ShowExample(UI_QuestLog::Tab tab, bool isAllDone) {
    FillExampleQuests();
    auto& progress = world::Find<QuestManager>()->GetQuestProgress();
    progress.SelectedQuestCategory = tab;
    if (isAllDone && tab == UI_QuestLog::Story) progress.QUID = {progress.QUID.back()};
    if (isAllDone && tab == UI_QuestLog::Daily) progress.DAYQUID.clear();
    progress.Repair();
    Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 0);
}
const PanelExample examples[] = {{"QuestLog", [] { ShowExample(UI_QuestLog::Story, false); }},
                                 {"QuestLog-Today", [] { ShowExample(UI_QuestLog::Daily, false); }},
                                 {"QuestLog-Chest", [] { ShowExample(UI_QuestLog::Story, true); }},
                                 {"QuestLog-Tomorrow", [] { ShowExample(UI_QuestLog::Daily, true); }}};

/// The very first lessons speak of one task only.
bool IsOnlyFirstShown() {
    return IsTaught() && !HasLearned(Lesson::Decoration) && !HasReached(LessonRow::AllTasksAreShown);
}

/// Some lessons wait until their task is looked at.
void TellOfChoice(const QuestContainer& quest) {
    if (!IsTaught() || !quest.StoryQuest || quest.StoryQuest->QuestType == QuestType::Mission) return;
    if (quest.Key() == "COMPLETE-Tutorial-1") Tell(Trigger::TRIGGERCOMPLETETUTORIALBUTTON);
    if (quest.Key() == "COLLECT-Wool") Tell(Trigger::TRIGGERCOMPLETEWOOLQUESTTUTORIALBUTTON);
}

}  // namespace

void UI_QuestLog::Created() {
    for (int i = 0; i < POOLAMOUNT; ++i) {
        auto& row = *Template("panels/Quest").Copy(&m_list->Content().object()).Get<UI_QuestItemButton>();
        row.button().OnClick.Add([this, i] { SelectQuest(i); });
        row.ClaimRewardButton->OnClick.Add([this, i] { CompleteQuestValue(i); });
        m_rows.push_back(&row);
    }
    for (int tab = 0; tab < int(CategoryButtons.size()); ++tab)
        CategoryButtons[std::size_t(tab)]->OnChange.Add([this, tab](bool on) {
            if (on) ChangeCategory(tab);
        });
}

void UI_QuestLog::Shown() {
    m_questManager = world::Find<QuestManager>();
    Manager().KeepDayFor(object());
    m_isClaiming = m_isStoryClaimed = m_hasClaimed = false;
    SetPurse(false);
    m_farmNameTitle->SetText(AsTyped(FarmNameOnSigns()) + " " + LocaHelper::GetSingleWord("TaskList"));
    CategoryButtons[Medals]->object().SetActive(m_medals->ChildCount() > 0);
    if (IsTaught()) {
        Progress().SelectedQuest = Progress().SelectedQuestCategory = 0;
        ScrollToCompleted = false;
    }
    if (ScrollToCompleted) GoWhereSomethingWaits();
    m_tab = std::exchange(m_opensAt, std::nullopt).value_or(Progress().SelectedQuestCategory == Daily ? Daily : Story);
    CategoryButtons[std::size_t(m_tab)]->SetOn(true);
    getActiveQuests();
    Tell(HintStep::OPENQUESTUI);
    ShowHud(false);
}

void UI_QuestLog::Resumed() {
    Manager().KeepDayFor(object());
    UpdateIndicator();
    if (m_tab == Daily) getActiveQuests();
}

void UI_QuestLog::Hidden() {
    if (world::IsTearingDown()) return;
    FinishClaim();
    Tell(Trigger::ClOSEQUESTUI);
}

void UI_QuestLog::GoWhereSomethingWaits() {
    const int story = Manager().GetCompletedStoryCount(), daily = Manager().GetCompletedDailyCount();
    int& category = Progress().SelectedQuestCategory;
    if (category == Daily ? daily == 0 && story > 0 : story == 0 && daily > 0)
        category = category == Daily ? Story : Daily;
}

// --- Tabs

void UI_QuestLog::ChangeCategory(int newCategory) {
    if (newCategory == m_tab && !IsTaught()) return;
    CloseChest();
    FinishClaim();
    if (newCategory == Daily && !HasLearned(Lesson::ReplayMission)) {
        TellInPanel("CanNotOpenDailyQuests");
        return CategoryButtons[std::size_t(m_tab)]->SetOn(true);
    }
    m_tab = newCategory;
    if (m_tab != Medals && std::exchange(Progress().SelectedQuestCategory, m_tab) != m_tab) {
        Progress().SelectedQuest = 0;
        Manager().SaveQuestState();
    }
    ScrollToCompleted = true;
    if (m_tab == Daily) {
        Tell(Trigger::TRIGGERDAILYQUESTBUTTON);
        if (!IsTaught()) SetLearned(Lesson::DailyQuest);  // who finds them himself needs no lesson
    }
    getActiveQuests();
    Bus::TriggerEvent(EventName::ChangeQuest);
}

void UI_QuestLog::UpdateIndicator() {
    const int counts[] = {Manager().GetCompletedStoryCount(), Manager().GetCompletedDailyCount(),
                          AchievementManager::Instance ? AchievementManager::Instance->GetClaimableAchievement() : 0};
    for (std::size_t i = 0; i < std::size(counts); ++i) {
        m_badges[i]->SetActive(counts[i] > 0);
        m_badges[i]->GetInChildren<Text>(true)->SetText(std::to_string(counts[i]));
    }
}

/// Whoever chooses something else no longer looks into the chest.
void UI_QuestLog::CloseChest() {
    if (PanelNavigator::Instance->currentActivePanel != this && !IsTaught())
        Bus::TriggerEvent(EventName::ScreenCancel_Instant);
}

// --- The list

void UI_QuestLog::FindQuests() {
    m_quests.clear();
    if (m_tab == Daily)
        for (auto& quest : Manager().GetRelevantDailyQuest()) m_quests.push_back({.DailyQuest = std::move(quest)});
    if (m_tab == Story)
        for (auto& quest : Manager().GetShownStoryQuests(true)) m_quests.push_back({.StoryQuest = std::move(quest)});
    const int most = IsOnlyFirstShown() && m_tab == Story ? 1 : POOLAMOUNT;
    if (int(m_quests.size()) > most) m_quests.resize(std::size_t(most));
    m_views.clear();
    for (const auto& quest : m_quests) m_views.push_back(ViewOf(Manager(), quest));
}

void UI_QuestLog::getActiveQuests() {
    if (m_isClaiming) return;
    Manager().OpenChapter();
    const bool showsTasks = m_tab != Medals;
    m_list->object().SetActive(showsTasks);
    m_foot->SetActive(showsTasks);
    m_medals->SetActive(!showsTasks);
    PhaseText->SetText(LocaHelper::GetPhrase("ChapterX", int(std::min(Progress().HQTier, QuestManager::LastChapter))));
    UpdateIndicator();
    m_way->object().SetActive(false);
    if (!showsTasks) return m_empty->SetActive(false);  // medals fill the sheet themselves

    FindQuests();
    if (std::exchange(ScrollToCompleted, false) && !IsTaught()) {
        const auto done = std::ranges::find_if(m_views, [](const auto& view) { return view.done.IsCompleted(); });
        if (done != m_views.end()) Progress().SelectedQuest = int(done - m_views.begin());
    }
    m_selected = std::clamp(Progress().SelectedQuest, 0, std::max(0, int(m_quests.size()) - 1));
    m_list->SetPlace({0, 0});  // from below the chosen one comes up as the first
    ShowRows();
    ShowChest();
    ShowWay();
}

void UI_QuestLog::ShowRows() {
    const bool isEmpty = m_quests.empty();
    for (int i = 0; i < POOLAMOUNT; ++i) {
        auto& row = *m_rows[std::size_t(i)];
        row.object().SetActive(i < int(m_quests.size()));
        if (i >= int(m_quests.size())) continue;
        row.object().SetName(m_quests[std::size_t(i)].Key());
        row.Show(m_views[std::size_t(i)], i == m_selected);
    }
    m_empty->SetActive(isEmpty);
    m_emptyText->SetKey(m_tab == Daily ? "Phrases/WaitForNewDailys" : "Phrases/AllChaptersDone");
    m_sheet->object().SetActive(!isEmpty);
    if (isEmpty) return;
    m_list->Reveal(*m_rows[std::size_t(m_selected)]->object().Find("Ring")->Get<Rect>());
    const auto& chosen = m_quests[std::size_t(m_selected)];
    m_sheet->Show(m_views[std::size_t(m_selected)], QuestManager::CheckQuestState(chosen.Key()));
    TellOfChoice(chosen);
}

void UI_QuestLog::SelectQuest(int index) {
    if (m_isClaiming || index >= int(m_quests.size())) return;
    CloseChest();
    m_selected = Progress().SelectedQuest = index;
    Manager().SaveQuestState();
    ShowRows();
    Bus::TriggerEvent(EventName::ChangeQuest);
}

void UI_QuestLog::GotoQuestTarget() {
    if (IsTaught()) {
        Bus::TriggerEvent(EventName::ScreenCancel);
        Tell(Trigger::TRIGGERGOTOQUESTBUTTON);
        return Tell(Trigger::TRIGGERSHOWQUESTBUTTON);
    }
    const auto quest = m_selected < int(m_quests.size()) ? m_quests[std::size_t(m_selected)] : QuestContainer{};
    if (!quest) return;
    if (quest.Key() == "COMPLETE-Tutorial-1") return BeginLesson(Lesson::RenameFarm);
    // The way to a task of the day may open something in this very moment.
    Bus::TriggerEvent(quest.StoryQuest ? EventName::ScreenCancel : EventName::ScreenCancel_Instant);
    Manager().StartGoTo(quest);
}

// --- Collecting

bool UI_QuestLog::IsChapterEnd() const {
    return !m_quests.empty() && m_quests[0].StoryQuest && m_quests[0].StoryQuest->QuestType == QuestType::ChapterEnd;
}

void UI_QuestLog::CompleteQuestValue(int index) {
    if (m_isClaiming || index >= int(m_quests.size())) return;
    if (IsChapterEnd()) return OpenChest();
    const auto quest = m_quests[std::size_t(index)];
    Supplies promised;
    for (const auto& reward : quest_claims::RewardsOf(quest))
        promised.emplace_back(reward->ItemTypeName(), int(reward->Level()));
    AskIfTooMuch(promised, [this, index, quest] { Collect(index, quest); });
}

void UI_QuestLog::Collect(int index, const QuestContainer& quest) {
    const auto paid = quest_claims::Claim(Manager(), quest);
    if (!paid) return getActiveQuests();
    m_isClaiming = m_hasClaimed = true;
    m_isStoryClaimed = quest.StoryQuest.has_value();
    PlaySound(SoundType::Quest_CompleteFanfare);
    Celebrate(*paid);
    Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArg{.valueBool = false}});
    Bus::TriggerEvent(EventName::ChangeQuest);
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    if (!m_way->object().IsActive()) ShowChest();
    UpdateIndicator();
    if (m_isStoryClaimed) Tell(Trigger::PRESSEDQUESTCLAIMBUTTON);
    m_rows[std::size_t(index)]->Fold([this] { FinishClaim(); });
}

void UI_QuestLog::CompleteSelectedQuest() {
    if (m_tab == Medals) return m_medals->Get<UI_AchievementPanel>()->ClaimChosen();
    CompleteQuestValue(m_selected);
}

void UI_QuestLog::Celebrate(const quest_claims::Items& paid) {
    Spectacle::Begin(1.2f);
    const bool comesNow = !m_purse->IsActiveSelf();
    ShowPurse(paid);
    LetFly(paid);
    if (comesNow) panel_motion::ArriveAlone(*m_purse->Get<Rect>());
    UpdateIndicator();
}

/// The row is gone, or the player was faster.
void UI_QuestLog::FinishClaim() {
    if (!std::exchange(m_isClaiming, false)) return;
    if (object().IsActive()) {
        for (const auto& row : m_rows) row->object().SetActive(false);
        ScrollToCompleted = true;  // whoever collects, collects all
        getActiveQuests();
        Bus::TriggerEvent(EventName::ChangeQuest);
    }
    if (std::exchange(m_isStoryClaimed, false)) Tell(Trigger::TRIGGERCLAIMREWARDBUTTON);
}

/// The purse takes the title's place.
void UI_QuestLog::SetPurse(bool on) {
    Object& title = *m_farmNameTitle->object().Parent();
    if (m_purse->IsActiveSelf() == on) return;
    if (object().IsActive()) panel_motion::LeaveAlone(*(on ? title : *m_purse).Get<Rect>());
    m_purse->SetActive(on);
    title.SetActive(!on);
    if (!on) panel_motion::ArriveAlone(*title.Get<Rect>());
}

/// The purse comes down for what flies into it.
void UI_QuestLog::ShowPurse(const quest_claims::Items& rewards) {
    constexpr float Stays = 2.5f;
    for (auto* counter : m_purse->Children()) {
        if (counter->Name() == "Hem" || counter->Name() == "Paper") continue;
        counter->SetActive(std::ranges::any_of(rewards, [&](const auto& reward) {
            return counter->Name() == (Cast<LootboxItem>(reward) ? "Bag" : reward->ItemTypeName());
        }));
    }
    SetPurse(true);
    ui::Relayout(*m_purse);
    Cancel("purse");
    After(Stays, [this] { SetPurse(false); }, "purse");
}

void UI_QuestLog::LetFly(const quest_claims::Items& rewards) {
    constexpr int Many = 6;
    const auto finger = FX_CollectItems::PlaceOf(input::GetPointer().position);
    if (!finger) return;
    for (const auto& reward : rewards) {
        const bool isBox = bool(Cast<LootboxItem>(reward));
        const auto counter = m_purse->Find(isBox ? "Bag" : reward->ItemTypeName());
        if (!counter) continue;
        const Vec3 target(Vec2(counter->Find("Icon")->WorldPosition()), 0);
        const auto amount = counter->Get<OwnedAmount>();
        if (amount) amount->Expect(int(reward->Level()));
        const auto arrive = [amount] {
            if (amount) amount->Arrive();
        };
        if (!FX_CollectItems::Fly(*finger, target, reward->ItemTypeName(), isBox ? 1 : Many, arrive)) arrive();
    }
    FX_CollectItems::Splash(*finger);
}

// --- The chest at the foot

void UI_QuestLog::ShowChest() {
    const auto show = [this](const char* sign, const std::string& text, const std::string& chest, int now, int all) {
        m_foot->SetActive(!chest.empty());
        m_chestSign->SetSprite(sign);
        m_chestText->SetText(text);
        m_chestImage->SetSprite(ItemFactory::GetItemSprite(chest));
        m_chestBar->initBar(std::min(now, all), all, false);
        m_chestBar->SetFillAmountAbsolut(now, true);
        m_chestRing->SetActive(all > 0 && now >= all);
    };
    if (m_tab == Daily) {
        const auto chest = quest_claims::GetScrollChest();
        show("item-Quest-Scrolls", LocaHelper::GetItemName(goods::Scrolls), chest.type, int(chest.scrolls),
             int(chest.price));
    } else {
        const auto* end = Manager().GetChapterEnd();
        show("icon-quest", LocaHelper::GetPhrase("CompleteAllQuestsText"), end ? end->LootboxReward : "",
             Manager().GetCompletedChapterQuestCount(), Manager().GetChapterStoryQuestCount());
    }
}

/// When all tasks of the chapter are done, the list becomes the way to its chest. While it has few, the way fills the
/// rest of the paper.
void UI_QuestLog::ShowWay() {
    constexpr float Left = 34, Top = 18, Hem = 14, Right = 12, Bottom = 34, Row = 140, Lowest = 250;
    if (m_tab != Story || m_quests.empty()) return;
    const bool isDone = IsChapterEnd();
    const float above = isDone ? Top : Top + Hem + Row * float(m_quests.size());
    Rect& place = m_way->GetRect();
    if (!isDone && place.ParentRect()->Height() - above - Bottom < Lowest) return;
    place.Fill({Left, above, Right, Bottom});
    const int tasks = Manager().GetChapterStoryQuestCount();
    const int done = isDone ? tasks : Manager().GetCompletedChapterQuestCount();
    m_list->object().SetActive(!isDone);
    m_foot->SetActive(false);
    m_way->object().SetActive(true);
    m_way->Show(tasks, done, isDone && m_hasClaimed);
    const auto* end = Manager().GetChapterEnd();
    m_wayImage->SetSprite(isDone ? m_views[0].thing : ItemFactory::GetItemSprite(end ? end->LootboxReward : ""));
    m_wayBar->initBar(done, tasks, false);
    m_wayBar->SetFillAmountAbsolut(done, true);
}

void UI_QuestLog::OpenChest() {
    if (m_isClaiming) return;
    const bool isDaily = m_tab == Daily;
    const auto scrolls = quest_claims::GetScrollChest();
    const auto* end = Manager().GetChapterEnd();
    const auto type = isDaily ? scrolls.type : end ? end->LootboxReward : "";
    const auto chest = std::make_shared<LootboxItem>(1, type, InventoryOwner::TradingMission, 1);
    if (isDaily ? scrolls.IsReady() : quest_claims::IsChapterChestReady(Manager()))
        return AskIfTooMuch(chest->GetLootboxResult(), 1, [this, isDaily] {
            if (!(isDaily ? quest_claims::OpenScrollChest() : quest_claims::OpenChapterChest(Manager()))) return;
            getActiveQuests();
            Bus::TriggerEvent(EventName::ChangeQuest);
        });
    if (!type.empty()) Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(Shared<Item>(chest))});
}

}  // namespace tundrel
