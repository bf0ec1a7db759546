#include "tutorials/tutorial_manager.h"

#include <optional>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/input/base_handler.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"
#include "scenes/menu_blending.h"
#include "tutorials/pointing.h"
#include "tutorials/tutorial_sequnce.h"

namespace tundrel {

using namespace engine;

static const KnownType<TutorialManager> known;

namespace {

constexpr Lesson LastOfOpening = Lesson::Decoration;

/// Outlives the lesson when the game is closed: what has happened since its start must not reach the file then.
std::optional<SavingPause> s_pause;
const world::OnReset s_onReset([] {
    s_pause.reset();
    TutorialManager::MayBegin = false;
    TutorialManager::GivenUp.clear();
});

/// Lessons in a match leave alone what the farm's record says of a farm's lesson.
bool IsOfMatch(Lesson lesson) { return lesson >= Lesson::FirstMatch; }

void Report(const char* event, const Tutorial& tutorial) {
    tundrel::Report(event, {{"tutorial_num", tutorial.number}, {"tutorial_name", tutorial.name}});
}

}  // namespace

void TutorialManager::Created() {
    Instance = this;
    s_pause.reset();  // whoever paused has stayed in the scene before
    SaveOwners::Register(TutorialSave::Key, this, [this](bool resetData) { ResetTutorial(nullptr, resetData); });
    Bus::StartIDListening(EventName::StartTutorial, this, &TutorialManager::startTutorial);
    ResetTutorial(nullptr, false);
}

void TutorialManager::Started() {
    if (BaseHandler::Instance) Inventory::QueueAction(*this, [this] { applySaveGame(); });
}

// --- The start of the farm

/// The player doesn't see the farm yet. Only those who come from the first picture begin with the first lesson.
void TutorialManager::applySaveGame() {
    auto& save = tutorialSave;
    if (MenuBlending::Instance) MayBegin = true;
    const bool isNewHere = save.TutorialIndex < 0 && save.completedTutorials.empty();
    if (isNewHere && MenuBlending::Instance)
        save = {.isRunning = true, .TutorialIndex = int(Lesson::Intro), .TutorialSaveState = CURRENT_SAVE_STATE};
    if (!save.isRunning) return;
    const auto* tutorial = Tutorial::Find(Lesson(save.TutorialIndex));
    if (!tutorial || IsOfMatch(tutorial->lesson) || !Prepare(*tutorial)) return SetSaveGame();
    if (tutorial->pausesSaving) s_pause.emplace();
    if (tutorial->preStart) tutorial->preStart();
    if (isNewHere) Report("tutorial_started", *tutorial);
}

void TutorialManager::InitManager() {
    if (currentSequence) {
        const auto& plan = currentSequence->Plan();
        const bool wasOver = tutorialSave.SequnceIndex >= plan.RowCount();  // it was left while it ended
        const int row = wasOver ? AfterKill::End : plan.afterKill(tutorialSave.SequnceIndex);
        return row == AfterKill::Never ? InterruptTutorial() : currentSequence->Begin(row);
    }
    // A farm from before there were lessons, or one that was opened without them, has had the opening
    for (int lesson = 0; lesson <= int(LastOfOpening); ++lesson) SetLearned(Lesson(lesson));
    SetSaveGame();
    const bool isOfficeDue = ProgressManager::Instance->AllreadyCompleted(0, 9) && !HasLearned(Lesson::UpgradeRoom);
    if (isOfficeDue && !BaseGridSystem::Instance->AreBuildersBusy()) startTutorial(int(Lesson::UpgradeRoom));
    if (Tutorial::Wanted) ShowWanted();
}

void TutorialManager::PrepareFor(const Tutorial& tutorial) {
    MayBegin = true;
    for (const auto* other : Tutorial::All())
        if (other != &tutorial && !IsOfMatch(other->lesson)) SetLearned(other->lesson);
    if (tutorial.prepare) tutorial.prepare();
}

/// What it needs may take a moment to come.
void TutorialManager::ShowWanted() {
    const Tutorial& tutorial = *std::exchange(Tutorial::Wanted, nullptr);
    FileBasedPrefs::BeExample();
    PrepareFor(tutorial);
    Every(
        0.5f,
        [this, &tutorial] {
            startTutorial(int(tutorial.lesson));
            if (currentSequence) Cancel("wanted");
        },
        0.5f, "wanted");
}

// --- Begin and end

bool TutorialManager::Prepare(const Tutorial& tutorial) {
    Object& place = Object::Make(tutorial.name, &object());
    auto& sequence = place.Add<TutorialSequnce>();
    sequence.PreStart(tutorial);
    if (sequence.ChooseWhom()) {
        currentSequence = &sequence;
        return true;
    }
    place.Destroy();
    return false;
}

void TutorialManager::startTutorial(int tutID) {
    if (currentSequence || !MayBegin) return;
    if (tutID == -1) tutID = tutorialSave.TutorialIndex + 1;
    const auto* tutorial = Tutorial::Find(Lesson(tutID));
    if (!tutorial || IsOfMatch(tutorial->lesson) == bool(BaseHandler::Instance)) return;
    if (GivenUp.contains(tutorial->lesson) || !Prepare(*tutorial)) return;
    if (!IsOfMatch(tutorial->lesson)) tutorialSave.TutorialIndex = tutID;
    if (tutorial->pausesSaving) {
        SetSaveGame();
        FileBasedPrefs::ManualySave();  // whoever leaves from here on comes back to this moment
        s_pause.emplace();
    }
    if (tutorial->preStart) tutorial->preStart();
    Report("tutorial_started", *tutorial);
    currentSequence->Begin(0);
}

void TutorialManager::CompleteTutorial() {
    const auto* plan = currentSequence ? &currentSequence->Plan() : nullptr;
    End(plan && (!plan->isLearnt || plan->isLearnt()));
}
void TutorialManager::InterruptTutorial() { End(false); }
void TutorialManager::GiveUpTutorial() {
    if (currentSequence && !currentSequence->Plan().isAskedFor) GivenUp.insert(currentSequence->Plan().lesson);
    InterruptTutorial();
}

void TutorialManager::End(bool isCompleted) {
    if (!currentSequence) return;
    const Tutorial& tutorial = currentSequence->Plan();
    if (isCompleted) SetLearned(tutorial.lesson);
    currentSequence->object().Destroy();
    currentSequence = nullptr;
    Pointing::Clear();
    Bus::TriggerEventWithID(EventName::StopMoving, 0);
    if (tutorial.atEnd) tutorial.atEnd();
    Report("tutorial_ended", tutorial);
    FirebaseManager::sendAppsflyEvent("tutorial_ended");
    const bool hadPaused = s_pause.has_value();
    s_pause.reset();
    SetSaveGame();
    if (isCompleted && tutorial.next && !HasLearned(*tutorial.next)) startTutorial(int(*tutorial.next));
    if (hadPaused && !s_pause) FileBasedPrefs::ManualySave();
}

void TutorialManager::ReleaseFocus() {
    GoToFarm();
    SetFarmState(BaseState::BaseIdle);
    SelectNoRoom();
    Bus::TriggerEvent(EventName::ScreenCancel);
}

// --- For those who know it all

void TutorialManager::Frame() {
    constexpr float SkippedTime = 30;
    const auto& pointer = input::GetPointer();
    const bool isTaught = currentSequence && BaseHandler::Instance && !HasLearned(LastOfOpening);  // on the farm
    const bool isPressed = isTaught && (pointer.isDown || pointer.isHeld);
    pressedCounter = isPressed ? pressedCounter + clock::UnscaledDelta() : 0;
    if (pressedCounter <= SkippedTime) return;
    pressedCounter = 0;
    SkipAllFixTutorial();
}

void TutorialManager::SkipAllFixTutorial() {
    for (int lesson = 0; lesson <= int(LastOfOpening); ++lesson) {
        if (HasCompleted(lesson)) continue;
        const auto* tutorial = Tutorial::Find(Lesson(lesson));
        SetLearned(Lesson(lesson));
        if (!tutorial) continue;
        for (const auto& deed : {tutorial->repair, tutorial->atEnd, tutorial->atSkip})
            if (deed) deed();
    }
    ReleaseFocus();
    InterruptTutorial();
}

// --- The record

void TutorialManager::SetSaveGame() {
    const bool runs = currentSequence && !IsOfMatch(currentSequence->Plan().lesson);
    if (BaseHandler::Instance) {
        tutorialSave.isRunning = runs;
        tutorialSave.SequnceIndex = runs ? currentSequence->SequenceIndex : -1;
    }
    FileBasedPrefs::Store(TutorialSave::Key, tutorialSave, true);
}

void TutorialManager::SaveHere() {
    s_pause.reset();
    SetSaveGame();
    FileBasedPrefs::ManualySave();
}

void TutorialManager::Checkpoint() {
    const bool isPaused = s_pause.has_value();
    SaveHere();
    if (isPaused) s_pause.emplace();
}

void TutorialManager::ResetTutorial(const TutorialSave* override, bool resetData) {
    if (resetData) {
        TutorialSave fresh{.TutorialSaveState = CURRENT_SAVE_STATE};  // an old state would be begun anew at the start
        if (override) {
            fresh.isRunning = override->isRunning;
            fresh.TutorialIndex = override->TutorialIndex;
            fresh.SequnceIndex = override->SequnceIndex;
            fresh.completedTutorials = override->completedTutorials;
        }
        FileBasedPrefs::Store(TutorialSave::Key, fresh, true);
    }
    tutorialSave = FileBasedPrefs::LoadOrNew<TutorialSave>(TutorialSave::Key);
    tutorialSave.TutorialSaveState = std::max(tutorialSave.TutorialSaveState, CURRENT_SAVE_STATE);
}

void TutorialManager::SetEventID(int eventID) {
    if (!Instance) return;
    Instance->tutorialSave.EventID = eventID;
    Instance->SetSaveGame();
}

int TutorialManager::GetEventID() {
    if (!Instance) return 0;
    auto& save = Instance->tutorialSave;
    if (save.EventID == 0) SetEventID(GetMaxIDByTutorial(save.TutorialIndex - (save.isRunning ? 1 : 0)));
    return save.EventID;
}

int TutorialManager::GetMaxIDByTutorial(int tutorialID) {
    const auto* tutorial = Tutorial::Find(Lesson(tutorialID));
    return tutorial ? tutorial->EventStartIndex() : 0;
}

bool AreLessonsGiven() { return bool(TutorialManager::Instance); }
bool IsNewHere() { return !AreLessonsGiven() || TutorialManager::Instance->tutorialSave.completedTutorials.size() < 2; }
bool IsTaught() { return TutorialManager::IsRunning(); }
bool IsLearning(Lesson lesson) {
    const auto tutorials = TutorialManager::Instance;
    const auto sequence = tutorials ? tutorials->currentSequence : nullptr;
    return (sequence && sequence->Plan().lesson == lesson) ||
           (IsTaught() && tutorials->tutorialSave.TutorialIndex == int(lesson));
}
bool TutorialSave::HasReached(LessonRow row) const {
    const auto [lesson, index] = Tutorial::Find(row);
    return isRunning && TutorialIndex == int(lesson) && SequnceIndex >= index;
}
bool HasReached(LessonRow row) {
    return TutorialManager::Instance && TutorialManager::Instance->tutorialSave.HasReached(row);
}
bool HasLearned(Lesson lesson) { return TutorialManager::HasCompleted(int(lesson)); }
void SetLearned(Lesson lesson) {
    const auto tutorials = TutorialManager::Instance;
    if (!tutorials || HasLearned(lesson)) return;
    tutorials->tutorialSave.completedTutorials.push_back(int(lesson));
    tutorials->SetSaveGame();
}

}  // namespace tundrel
