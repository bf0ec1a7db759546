#include "core/game_data_manager.h"

#include <array>

#include "core/file_based_prefs.h"
#include "core/texts.h"
#include "engine/app/system.h"
#include "engine/scene/type.h"

namespace tundrel {

namespace {

const engine::KnownType<GameDataManager> known("GameDataManager", {.order = -2000});

bool IsComplete(const GameDataManager::LoadingElements& elements) {
    return !elements.required.empty() && elements.required.size() == elements.loaded.size();
}

template <class Answer>
std::optional<Answer> Ask(const std::function<std::optional<Answer>()>& mode) {
    return mode ? mode() : std::nullopt;
}

}  // namespace

engine::Ref<GameDataManager> GameDataManager::Instance;
int GameDataManager::LoadedSavegameVersion = 0;
std::function<std::optional<GameDataManager::LoadingElements>()> GameDataManager::TalentShowElements;
std::function<std::optional<GameDataManager::LoadingElements>()> GameDataManager::TradingElements;
std::function<std::optional<bool>()> GameDataManager::IsFarmLoadedAndStyled;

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
}

void GameDataManager::SetLocaKeyByCode(OptionsSettings::LanguageOption currentLanguage) {
    constexpr std::array Codes{"en", "de", "fr", "es", "it", "pt", "ru"};
    const auto index = std::size_t(currentLanguage);
    if (index < Codes.size()) texts::SetLanguage(Codes[index]);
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

bool GameDataManager::CanSaveState() {
    const auto show = Ask(TalentShowElements);
    const auto match = Ask(TradingElements);
    const auto farm = Ask(IsFarmLoadedAndStyled);
    if (show) {
        if (!IsComplete(*show)) return false;
    } else if (match) {
        if (!IsComplete(*match)) return false;
    } else if (farm && !*farm) {
        return false;
    }
    return match || farm || !IsFarmLoadedAndStyled;
}

}  // namespace tundrel
