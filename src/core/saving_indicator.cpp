#include "core/file_based_prefs.h"
#include "core/game_data_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"

namespace tundrel {

namespace {
const engine::KnownType<SavingIndicator> known("SavingIndicator");
}

engine::Ref<SavingIndicator> SavingIndicator::m_instance;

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
    m_isInSaving = false;
    savingCounter = 0;
}

void SavingIndicator::Frame() {
    savingCounter += engine::clock::UnscaledDelta();
    if (m_isInSaving || savingCounter <= m_minSavingTime) return;
    savingCounter = 0;
    if (GameDataManager::CanSaveState()) Save();
}

void SavingIndicator::Save() {
    m_isInSaving = true;
    FileBasedPrefs::ManualySave();
}

/// The system may end the game at any time from now on. Not every change of the inventory has armed a save.
void SavingIndicator::Paused() {
    if (GameDataManager::CanSaveState()) Save();
    FileBasedPrefs::WaitForWriter();
}

void SavingIndicator::Destroyed() {
    if (m_instance != this) return;
    Save();
}

}  // namespace tundrel
