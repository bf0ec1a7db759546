#include <utility>

#include "core/file_based_prefs.h"
#include "core/loading_progress.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {
const engine::KnownType<SavingIndicator> known;
constexpr float LongestWait = 10;  // somebody who never rests loses no more than this
}  // namespace

engine::Ref<SavingIndicator> SavingIndicator::Instance() {
    if (!m_instance) m_instance = engine::world::Find<SavingIndicator>();
    return m_instance;
}

void SavingIndicator::Created() {
    if (m_instance && m_instance != this)
        object().Destroy();
    else
        m_instance = this;
}

void SavingIndicator::StartSaving() {
    if (std::exchange(m_isInSaving, false)) m_firstCounter = 0;
    savingCounter = 0;
}

void SavingIndicator::Frame() {
    savingCounter += engine::clock::UnscaledDelta();
    m_firstCounter += engine::clock::UnscaledDelta();
    if (m_isInSaving || (savingCounter <= m_minSavingTime && m_firstCounter < LongestWait)) return;
    savingCounter = 0;
    if (FileBasedPrefs::MaySave() && LoadingProgress::CanSaveState()) Save();
}

void SavingIndicator::Save() {
    m_isInSaving = true;
    FileBasedPrefs::ManualySave();
}

/// The system may end the game at any time from now on. Not every change of the inventory has armed a save.
void SavingIndicator::Paused() {
    if (LoadingProgress::CanSaveState()) Save();
    FileBasedPrefs::WaitForWriter();
}

void SavingIndicator::Destroyed() {
    if (m_instance != this) return;
    Save();
}

}  // namespace tundrel
