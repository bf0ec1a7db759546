#include "quests/quest_manager.h"

#include <algorithm>
#include <set>

#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/scene/type.h"
#include "farm/jobs/crafting_behavior.h"
#include "items/inventory.h"
#include "quests/hints/fallback_state_manager.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<QuestManager> known;

namespace {

constexpr const char* Markets = "COMPLETE-Market-3";
constexpr int MarketsATask = 3;

}  // namespace

// --- The record

void QuestManager::Created() {
    SaveOwners::Register(QUESTPROGRESSSAVEKEY, this, [this](bool resetData) { ResetValues(resetData); });
}

QuestProgress& QuestManager::GetQuestProgress() {
    if (!m_isLoaded) ResetValues(!FileBasedPrefs::HasKey(QUESTPROGRESSSAVEKEY));
    CheckQuestSaveState();
    const bool areLookedAt = m_list && m_list->IsActive() && m_questProgress.DailyTimeStamp != 0;
    if (HasLearned(Lesson::ReplayMission) && Inventory::IsLoaded() && !areLookedAt && IsNewDay()) ResetDailyQuest();
    return m_questProgress;
}

void QuestManager::KeepDayFor(Object& list) {
    m_list = nullptr;
    GetQuestProgress();
    m_list = &list;
}

void QuestManager::SaveQuestState() const { FileBasedPrefs::Store(QUESTPROGRESSSAVEKEY, m_questProgress, true); }

void QuestManager::ResetValues(bool resetData) {
    m_isLoaded = true;
    if (resetData) FileBasedPrefs::Store(QUESTPROGRESSSAVEKEY, QuestProgress{}, true);
    const auto text = FileBasedPrefs::GetString(QUESTPROGRESSSAVEKEY);
    auto saved = FileBasedPrefs::Load<QuestProgress>(QUESTPROGRESSSAVEKEY);
    if (!saved && text && !text->empty())
        FileBasedPrefs::SetString(std::string(QUESTPROGRESSSAVEKEY) + ".damaged", *text, true);
    m_questProgress = saved ? std::move(*saved) : QuestProgress{};
    m_questProgress.Repair();
    // A chapter may have grown since: without its chest, whose place is the last one, it would never end
    const auto& quests = GamedataHandler::GetStoryQuests(m_questProgress.HQTier);
    const int chest = int(quests.size());
    if (!quests.empty() && !m_questProgress.setNewQuest && !m_questProgress.HasQuest(chest))
        m_questProgress.AddQuest(chest);
}

/// Older records, and new ones, do not know what the farm has done already.
void QuestManager::CheckQuestSaveState() {
    if (m_questProgress.TutorialSaveState >= QuestProgress::CURRENT_SAVE_STATE || !CraftingBehavior::Instance ||
        !ProgressManager::Instance)
        return;
    m_questProgress.TutorialSaveState = QuestProgress::CURRENT_SAVE_STATE;  // first: it may be done at once
    Inventory::QueueAction(*this, [this] { ResetToNewState(); });
}

/// What is done counts as claimed, but for the last few: they still bring something.
void QuestManager::ResetToNewState() {
    constexpr std::size_t StillClaimable = 5;
    const auto& quests = GamedataHandler::GetStoryQuests(m_questProgress.HQTier);
    if (!quests.empty()) {
        m_questProgress.setNewQuest = false;
        m_questProgress.QUID.clear();
        m_questProgress.QUV.clear();
        std::vector<int> done;
        for (int place = 1; place <= int(quests.size()); ++place) {
            if (Measure(quests[std::size_t(place - 1)], m_questProgress).IsCompleted())
                done.push_back(place);
            else
                m_questProgress.AddQuest(place);
        }
        const auto first = done.size() - std::min(done.size(), StillClaimable);
        for (auto at = first; at < done.size(); ++at) m_questProgress.AddQuest(done[at]);
    }
    if (HasLearned(Lesson::ReplayMission)) ResetDailyQuest();
    SaveQuestState();
}

void QuestManager::OpenChapter() {
    auto& progress = GetQuestProgress();
    const auto& quests = GamedataHandler::GetStoryQuests(progress.HQTier);
    if (!progress.setNewQuest || quests.empty()) return;
    progress.setNewQuest = false;
    progress.QUID.clear();
    progress.QUV.clear();
    for (int place = 1; place <= int(quests.size()); ++place) progress.AddQuest(place);
    SaveQuestState();
}

// --- Today's tasks

/// A clock that had gone far ahead doesn't keep them back.
bool QuestManager::IsNewDay() const {
    const auto left = ToSeconds(m_questProgress.DailyTimeStamp - UnbiasedTime::GetNetworkTime().Ticks);
    return left < 0 || left > UnbiasedTime::SECS_PER_ONEANDHALF_DAY;
}

void QuestManager::ResetDailyQuest() {
    constexpr int ToRecycle = 5;
    m_questProgress.DailyTimeStamp = UnbiasedTime::GetLocalResetTime(true).Ticks;
    m_questProgress.DailyRecyleTarget = ToRecycle;
    m_questProgress.DAYQUID.clear();
    m_questProgress.DAYQUV.clear();
    for (const auto& quest : GamedataHandler::GetDailyQuests())
        if (quest.questType != QuestType::Reward) m_questProgress.AddDailyQuest(quest.OverallId);
    if (m_questProgress.SelectedQuestCategory == int(QuestCategory::DailyQuest))
        m_questProgress.SelectedQuest = m_questProgress.SelectedQuestCategory = 0;
    ProgressManager::Instance->ResetValue(FilterCategory::Time, "DCAB");  // berries that were picked
    GetCompletedDailyCount();                                             // measures them all: the day begins here
    SaveQuestState();
    CheckReplayMissionCount();
}

bool QuestManager::HasRecycledToday() const {
    const auto now = ProgressManager::Instance->GetRawValue("RecycleProduct").AllTimeCollectedAmount();
    bool hasRecycled = false;
    for (const auto& quest : GamedataHandler::GetDailyQuests()) {
        const auto& ids = m_questProgress.DAYQUID;
        const auto at = std::size_t(std::ranges::find(ids, quest.OverallId) - ids.begin());
        if (quest.questType == QuestType::DailyRecyle && at < ids.size())
            hasRecycled = float(now) != m_questProgress.DAYQUV[at];
    }
    return hasRecycled;
}

bool QuestManager::QuestTypeIsUnlock(QuestType questType) const {
    if (questType == QuestType::Daily) return true;
    switch (questType) {
        case QuestType::DailyHike:
            return opens::Hikes.IsReached();
        case QuestType::DailyEndless:
            return HasLearned(Lesson::EndlessModeUI);
        case QuestType::DailyTalent:
            return HasLearned(Lesson::TalentMode);
        case QuestType::DailyRecyle:
            return HasRecycledToday() || (opens::Recycling.IsReached() && Inventory::Instance().HasEnoughToRecyle());
        default:
            return false;
    }
}

std::vector<DailyQuest> QuestManager::GetRelevantDailyQuest(bool AddDublicates) {
    const auto& progress = GetQuestProgress();
    std::vector<DailyQuest> quests;
    for (auto& quest : GamedataHandler::GetDailyQuests()) {
        const bool isThere = std::ranges::count(quests, quest.QuestProgression, &DailyQuest::QuestProgression) > 0;
        if (progress.HasDailyQuest(quest.OverallId) && QuestTypeIsUnlock(quest.questType) &&
            (AddDublicates || !isThere))
            quests.push_back(std::move(quest));
    }
    return quests;
}

void QuestManager::CheckReplayMissionCount() {
    int wanted = 0;
    for (const auto& quest : GetRelevantDailyQuest(true)) wanted += MarketsATask * (quest.QuestProgression == Markets);
    for (const auto& quest : GetRelevantDailyQuest())
        if (quest.QuestProgression == Markets && GetQuestProgressElement(quest).IsCompleted()) wanted -= MarketsATask;
    auto replays = Inventory::LoadReplay();
    if (int(replays.replayElements.size()) >= wanted) return;
    MissionReplayManager::GenerateMissions(replays, wanted, false);
    Inventory::SaveReplay(replays);
}

// --- The story's tasks

std::vector<StoryQuest> QuestManager::GetActiveStoryQuests(int checkedHQ, bool includeEndWhenEmpty) {
    const auto& progress = GetQuestProgress();
    const uint chapter = checkedHQ == -1 ? progress.HQTier : uint(checkedHQ);
    std::vector<StoryQuest> quests, chests;
    if (chapter > LastChapter) return quests;
    for (const int id : progress.QUID)
        for (const auto& quest : GamedataHandler::GetStoryQuests(chapter))
            if (quest.OverallProgressionId == id)
                (quest.QuestType == QuestType::ChapterEnd ? chests : quests).push_back(quest);
    return quests.empty() && includeEndWhenEmpty ? chests : quests;
}

/// The first office comes last in its chapter, and only its lesson shows it.
std::vector<StoryQuest> QuestManager::GetShownStoryQuests(bool includeEndWhenEmpty) {
    std::vector<StoryQuest> shown;
    std::set<QuestType> types;
    for (auto& quest : GetActiveStoryQuests(-1, includeEndWhenEmpty)) {
        const bool isTooEarly =
            quest.ProgressionCheck == "UPGRADEBUILDING-Office-2" && !HasLearned(Lesson::UpgradeRoom);
        if (types.insert(quest.QuestType).second && !isTooEarly) shown.push_back(std::move(quest));
    }
    return shown;
}

const StoryQuest* QuestManager::GetChapterEnd() {
    const auto& quests = GamedataHandler::GetStoryQuests(GetQuestProgress().HQTier);
    const auto found = std::ranges::find(quests, QuestType::ChapterEnd, &StoryQuest::QuestType);
    return found == quests.end() ? nullptr : &*found;
}

QuestContainer QuestManager::GetCurrentQuestContainer() {
    auto& progress = GetQuestProgress();
    const auto chosenOf = [&]<class Quest>(std::vector<Quest> quests) -> std::optional<Quest> {
        if (quests.empty()) return {};
        const int chosen = std::clamp(progress.SelectedQuest, 0, int(quests.size()) - 1);
        if (std::exchange(progress.SelectedQuest, chosen) != chosen) SaveQuestState();
        return std::move(quests[std::size_t(chosen)]);
    };
    if (progress.SelectedQuestCategory == int(QuestCategory::DailyQuest))
        return {.DailyQuest = chosenOf(GetRelevantDailyQuest())};
    if (progress.SelectedQuestCategory == int(QuestCategory::StoryQuest))
        return {.StoryQuest = chosenOf(GetShownStoryQuests(true))};
    return {};
}

// --- How far

QuestProgressElement QuestManager::GetQuestProgressElement(const QuestContainer& quest) {
    if (quest.StoryQuest) return GetQuestProgressElement(*quest.StoryQuest);
    return quest.DailyQuest ? GetQuestProgressElement(*quest.DailyQuest) : QuestProgressElement{};
}

int QuestManager::GetChapterStoryQuestCount() {
    const auto& quests = GamedataHandler::GetStoryQuests(GetQuestProgress().HQTier);
    return int(quests.size() - std::size_t(std::ranges::count(quests, QuestType::ChapterEnd, &StoryQuest::QuestType)));
}

int QuestManager::GetCompletedChapterQuestCount() {
    const auto& progress = GetQuestProgress();
    if (progress.setNewQuest) return 0;
    return int(std::ranges::count_if(GamedataHandler::GetStoryQuests(progress.HQTier), [&](const auto& quest) {
        return quest.QuestType != QuestType::ChapterEnd && !progress.HasQuest(quest.OverallProgressionId);
    }));
}

int QuestManager::GetCompletedStoryCount() {
    if (GetQuestProgress().HQTier > LastChapter) return 0;
    int count = IsChapterDone();
    std::set<QuestType> types;
    for (const auto& quest : GetActiveStoryQuests())
        if (types.insert(quest.QuestType).second) count += GetQuestProgressElement(quest).IsCompleted();
    return count;
}

int QuestManager::GetCompletedDailyCount() {
    const auto quests = GetRelevantDailyQuest();
    return int(std::ranges::count_if(
        quests, [this](const auto& quest) { return GetQuestProgressElement(quest).IsCompleted(); }));
}

int QuestManager::GetActiveAndCompletedQuestCount() {
    const int count = GetCompletedStoryCount() + GetCompletedDailyCount();
    if (previousCompleted != 0 && previousCompleted != count) SaveQuestState();  // with what was measured just now
    return previousCompleted = count;
}

// --- The way there

bool QuestManager::CheckQuestState(const std::string& questProgression) {
    return questProgression != "COMPLETE-DAILY-3" && questProgression != "OWN-Happy-5";
}

void QuestManager::StartGoTo(const QuestContainer& quest) const {
    if (quest) FallbackStateManager::Instance->StartQuestHint(quest);
}

}  // namespace tundrel
