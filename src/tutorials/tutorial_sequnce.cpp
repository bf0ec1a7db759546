#include "tutorials/tutorial_sequnce.h"

#include <algorithm>
#include <utility>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "farm/input/base_handler.h"
#include "framework/farm_in_sight.h"
#include "framework/panel_navigator.h"
#include "framework/spectacle.h"
#include "items/kinds/character.h"
#include "online/firebase_manager.h"
#include "tutorials/tutorial_manager.h"
#include "world/map/over_world_manager.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

static const KnownType<TutorialSequnce> known("TutorialSequnce");

namespace {

constexpr float fixedDelay = 0.2f, fixedDelayEnding = 0.5f;  // before a talk, and behind the last row

/// One panel opens in a frame, and none while the clouds of the maps are closed.
bool MayOpenPanel() {
    const auto panels = PanelNavigator::Instance;
    const auto maps = Maps();
    return panels && !panels->IsOnTransmissionCooldown() && !(maps && maps->IsBlending());
}

}  // namespace

void TutorialSequnce::Created() {
    Bus::StartListeningGeneric(EventName::NextTutorialStep, this, &TutorialSequnce::CheckNextStep);
    Bus::StartListening(EventName::TriggerDialogStep, this, &TutorialSequnce::OnSentence);
    Bus::StartListening(EventName::FinishTrading, this, &TutorialSequnce::OnMatchOver);
}

bool TutorialSequnce::ChooseWhom() {
    if (!m_tutorial->who) return true;
    m_chosen = m_tutorial->who();
    return m_chosen != nullptr;
}

// --- From row to row

void TutorialSequnce::Begin(int row) {
    m_next = std::min(row, m_tutorial->RowCount());
    m_runs = true;
    if (m_isBeginning) return;
    m_isBeginning = true;
    while (m_next != NoRow && !m_isEnding) {
        SequenceIndex = std::exchange(m_next, NoRow);
        Try([this] { BeginRow(); });
    }
    m_isBeginning = false;
}

/// On a farm that nobody thought of.
void TutorialSequnce::Try(const std::function<void()>& part) {
    try {
        part();
    } catch (const std::exception& problem) {
        log::Error(Where() + ": " + problem.what());
        Begin(SequenceIndex + 1);
    }
}

std::string TutorialSequnce::Where() const { return m_tutorial->name + ", row " + std::to_string(SequenceIndex); }

void TutorialSequnce::BeginRow() {
    if (SequenceIndex >= m_tutorial->RowCount()) {
        TutorialManager::Instance->SetSaveGame();
        return FinishTutorial();
    }
    m_step = {};
    m_sentence = 0;
    m_untilTalk = fixedDelay;
    m_unseen = m_waited = 0;
    m_tries.clear();
    for (const Act& act : m_tutorial->steps[std::size_t(SequenceIndex)].acts) {
        act(m_step);
        if (LeadsOn()) return;  // what stands behind isn't needed any more
    }
    TutorialManager::Instance->SetSaveGame();
    if (!m_step.pointers.empty() && m_step.Exits().empty() && m_step.later.empty())
        log::Error(Where() + " doesn't say what ends it");
    if (m_step.IsOver() && m_next == NoRow) m_next = SequenceIndex + 1;
}

/// The game has paused or the player was led elsewhere: what is told meanwhile is not for this row.
void TutorialSequnce::CheckNextStep(const EventArgs& args) {
    if (!m_runs || m_isEnding) return;
    for (const auto& exit : m_step.Exits())
        if (exit.told != 0 && exit.told == args[0].ID)
            return Begin(exit.row == Step::NextRow ? SequenceIndex + 1 : exit.row);
}

bool TutorialSequnce::LeadsOn() {
    for (const auto& exit : m_step.Exits())
        if (exit.isSo && exit.isSo()) {
            Begin(exit.row == Step::NextRow ? SequenceIndex + 1 : exit.row);
            return true;
        }
    return false;
}

void TutorialSequnce::Frame() {
    if (m_runs && !m_isEnding) Try([this] { GoOn(); });
}

void TutorialSequnce::GoOn() {
    const float passed = clock::UnscaledDelta();
    for (auto& [seconds, act] : m_step.later) seconds -= passed;
    const auto due = std::ranges::stable_partition(m_step.later, [](auto& one) { return one.first > 0; });
    const std::vector<std::pair<float, Act>> acts(due.begin(), due.end());
    m_step.later.erase(due.begin(), due.end());
    for (const auto& [seconds, act] : acts) act(m_step);

    m_untilTalk -= passed;
    if (LeadsOn()) return;
    OpenWhatWaits();
    if (m_step.IsOver()) Begin(SequenceIndex + 1);
}

void TutorialSequnce::LateFrame() {
    constexpr float Patience = 5, LongestWait = 45, LongestFrame = 0.1f;
    if (!m_runs) return;
    if (IsInVain()) return LetGo("points at what does nothing");
    bool isShown = true;
    Try([&] { isShown = m_pointing.Update(m_step, m_step.talk || IsTalkShown(), m_sentence); });
    const auto maps = Maps();
    const bool isOnTheWay = m_step.ways > 0 || (maps && maps->IsBlending()) || input::GetPointer().isHeld;
    m_unseen = isShown ? 0 : m_unseen + (isOnTheWay ? 0 : std::min(clock::UnscaledDelta(), LongestFrame));
    m_waited = isOnTheWay || !OnlyWaits() ? 0 : m_waited + std::min(clock::UnscaledDelta(), LongestFrame);
    if (m_unseen > Patience) return LetGo("can't show what is to be done");
    if (m_waited > LongestWait) LetGo("waits for what doesn't come");
}

/// The player sees his farm, and may do nothing. A match and the show have their own end.
bool TutorialSequnce::OnlyWaits() const {
    const bool hasToDo = !m_step.pointers.empty() || m_step.carrying || m_step.talk || IsTalkShown();
    return BaseHandler::Instance && !m_isEnding && !hasToDo && !PanelNavigator::Instance->HasOpenPanels();
}

/// His finger comes back to the same thing again and again, be it by way of others, and he gets no further. What is to
/// be pressed several times takes half as many.
bool TutorialSequnce::IsInVain() {
    constexpr int Enough = 10;
    constexpr double Apart = 2;  // taps in a row are one try: something opens still, or the finger is quick
    const std::string touched = m_pointing.Touched();
    if (touched.empty() || m_isEnding || IsTalkShown() || input::WantsText()) return false;
    auto& [count, next] = m_tries[touched];
    if (clock::UnscaledNow() < next) return false;
    next = clock::UnscaledNow() + Apart;
    return ++count >= Enough;
}

/// What can't be done isn't asked for. The opening goes on as if it were done, all else is offered another time.
void TutorialSequnce::LetGo(const char* why) {
    log::Error(Where() + " " + why);
    if (!m_tutorial->repair) return TutorialManager::Instance->GiveUpTutorial();
    TutorialManager::ReleaseFocus();  // the next one begins at home
    FinishTutorial();
}

void TutorialSequnce::OnMatchOver() {
    if (!m_isEnding) TutorialManager::Instance->InterruptTutorial();
}

void TutorialSequnce::FinishTutorial() {
    if (std::exchange(m_isEnding, true)) return;
    m_step = {};
    After(fixedDelayEnding, [this] {
        if (m_tutorial->countsEnd) SendEventIDAndIncrement();
        TutorialManager::Instance->CompleteTutorial();
    });
    if (m_tutorial->repair) m_tutorial->repair();
}

// --- What a row asks for

void TutorialSequnce::OpenWhatWaits() {
    if (m_step.ways > 0 || !MayOpenPanel() || IsTalkShown()) return;
    if (!m_step.toOpen.empty()) {
        const auto open = std::move(m_step.toOpen.front());
        m_step.toOpen.erase(m_step.toOpen.begin());
        const auto before = PanelNavigator::Instance->currentActivePanel;
        open();
        if (PanelNavigator::Instance->currentActivePanel == before) log::Error(Where() + " opens no panel");
        return;
    }
    if (!m_step.talk || m_untilTalk > 0 || Spectacle::IsOn()) return;
    Bus::TriggerEventGeneric(EventName::OpenDialogUI, {EventArgSpec(*std::exchange(m_step.talk, std::nullopt))});
}

void TutorialSequnce::OnSentence() {
    ++m_sentence;
    if (m_runs && m_tutorial->countsSentences) SendEventIDAndIncrement();
}

void TutorialSequnce::Play(Routine scene) { Start(PlayToItsEnd(std::move(scene), SequenceIndex)); }

Routine TutorialSequnce::PlayToItsEnd(Routine scene, int row) {
    co_await std::move(scene);
    Arrived(row);
}

void TutorialSequnce::Arrived(int row) {
    if (row != SequenceIndex || m_step.ways == 0 || --m_step.ways > 0) return;
    Tell(Trigger::ACTIONAFTERBLEND);
}

void TutorialSequnce::SendEventIDAndIncrement() {
    const int step = m_tutorial->EventStartIndex() + m_eventCounter++;
    TutorialManager::SetEventID(step);
    FirebaseManager::sendEngineAnalyticsEvents("tutorial_step", {{"tutorial_step", step}});
}

}  // namespace tundrel
