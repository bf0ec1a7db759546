#include "game/game_data_manager.h"

#include "core/file_based_prefs.h"
#include "core/language_codes.h"
#include "core/texts.h"
#include "core/unbiased_time.h"
#include "economy/progress_manager.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/text.h"
#include "game/save_migration.h"

namespace tundrel {

namespace {

const engine::KnownType<GameDataManager> known({.order = -2000});

const engine::world::OnReset s_onReset([] {
    GameDataManager::FARMERS_LEAGUE = GameDataManager::Use_Adds = GameDataManager::Gather_Online_Data = true;
    GameDataManager::LoadedSavegameVersion = 0;
});

}  // namespace

bool GameDataManager::FARMERS_LEAGUE = true;
bool GameDataManager::Use_Adds = true;
bool GameDataManager::Gather_Online_Data = true;

OptionsSettings::LanguageOption OptionsSettings::GetInitLanguageOption(const std::string& deviceLanguage) {
    using enum LanguageOption;
    constexpr std::pair<const char*, LanguageOption> names[] = {{"English", EN},    {"German", DE},  {"French", FR},
                                                                {"Portuguese", PT}, {"Italian", IT}, {"Spanish", ES},
                                                                {"Russian", RU}};
    for (const auto& [name, language] : names)
        if (deviceLanguage.find(name) != std::string::npos) return language;
    return EN;
}

OptionsSettings OptionsSettings::ForThisDevice() {
    return {.Language = GetInitLanguageOption(engine::app::Language())};
}

void GameDataManager::Created() {
    if (Instance) return object().Destroy();  // the game has one already
    Instance = this;
    object().SurviveSceneChange();
    FileBasedPrefs::IsGameRunning = [] { return Instance && Instance->m_isRunning; };
    InitManager();
}

/// The system may end a game that is left at any time.
void GameDataManager::Paused() { FileBasedPrefs::WaitForWriter(); }

void GameDataManager::InitManager() {
    UnbiasedTime::GetNetworkTime(true);
#ifdef NDEBUG
    engine::log::SetPrinting(false);
#endif
    BringSaveUpToDate(RootStarted);
    if (const auto camera = engine::Camera::Main()) StartUpAspect = camera->Aspect();
    ResetOptions(!FileBasedPrefs::Load<OptionsSettings>(OPTIONS_KEY));
    ReloadBundlesAndContainer();
    if (VersionText) VersionText->SetText("v " + std::to_string(CURRENT_SAVEGAME_VERSION));
    LoadInit();
}

void GameDataManager::UpdateDebugText() {
    const auto id = std::to_string(BalancingID);
    if (VersionText) VersionText->SetText("v " + std::to_string(CURRENT_SAVEGAME_VERSION) + " B " + id);
    engine::log::Error("BalancingID " + id);
}

void GameDataManager::SetLocaKeyByCode(OptionsSettings::LanguageOption currentLanguage) {
    const auto index = std::size_t(currentLanguage);
    if (index < LanguageCodes.size()) texts::SetLanguage(LanguageCodes[index]);
}

void GameDataManager::setOptions(const OptionsSettings& settings) {
    m_optionsSetting = settings;
    FileBasedPrefs::Store(OPTIONS_KEY, settings, true);
}

void GameDataManager::ResetOptions(bool resetData) {
    if (resetData) FileBasedPrefs::Store(OPTIONS_KEY, OptionsSettings::ForThisDevice(), true);
    m_optionsSetting = FileBasedPrefs::Load<OptionsSettings>(OPTIONS_KEY).value_or(OptionsSettings::ForThisDevice());
    SetLocaKeyByCode(m_optionsSetting.Language);
}

bool GameDataManager::AllreadyCompleted(int Biom, int level) {
    const auto done = FileBasedPrefs::LoadOrNew<ProgressProfil>(ProgressManager::PROGRESSSAVEKEY).CompletedLevel;
    return done.Biom > Biom || (done.Biom == Biom && done.Level >= level);
}

}  // namespace tundrel
