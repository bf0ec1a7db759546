#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace tundrel {

class UnbiasedTime;

/// What the player chose in the settings; stored under "options".
struct OptionsSettings {
    enum class LanguageOption : std::int32_t { EN, DE, FR, ES, IT, PT, RU };

    bool MusicVolume = true;
    bool SFXVolume = true;
    LanguageOption Language = LanguageOption::EN;
    bool ViewCombat = false;  ///< the combat log is shown in matches
    int CombatSpeed = 0;
    int SAVEGAME_VERSION = 1;

    /// The language of a device, by its English name; English for all that the game does not speak.
    static LanguageOption GetInitLanguageOption(const std::string& deviceLanguage);
    static OptionsSettings ForThisDevice();

    BOOST_DESCRIBE_CLASS(OptionsSettings, (),
                         (MusicVolume, SFXVolume, Language, ViewCombat, CombatSpeed, SAVEGAME_VERSION), (), ())
};

enum class TradingType : std::int32_t { Mission, Replay, Endless, AlpacaShow };

/// The first manager to come alive and the last to go: starts the game, keeps the options, and says when it may be
/// saved.
class GameDataManager : public engine::Component {
public:
    static engine::Ref<GameDataManager> Instance;

    using OptionsSettings = tundrel::OptionsSettings;
    static constexpr int CURRENT_SAVEGAME_VERSION = 1;
    static constexpr const char* GAME_VERSION_KEY = "GameVersion";
    static constexpr const char* OPTIONS_KEY = "options";

    const OptionsSettings& OptionsSetting() const { return m_optionsSetting; }
    void setOptions(const OptionsSettings& settings);  ///< and stores them
    void ResetOptions(bool resetData);                 ///< reads them from the save; resetData makes new ones first
    void SetLocaKeyByCode(OptionsSettings::LanguageOption currentLanguage);

    /// May the game be saved now? Not while a match or the farm is still being put together.
    static bool CanSaveState();
    /// True once the first frame has come: from then on files are written in the background.
    bool IsRunning() const { return m_isRunning; }

    /// What the modes of the game say about their loading; none while they don't run. Each mode sets its own once.
    struct LoadingElements {
        std::vector<std::string> required;
        std::vector<std::string> loaded;
    };
    static std::function<std::optional<LoadingElements>()> TalentShowElements;
    static std::function<std::optional<LoadingElements>()> TradingElements;
    static std::function<std::optional<bool>()> IsFarmLoadedAndStyled;

    int BalancingID = 0;     ///< chooses some prices; set from afar
    bool useNewCrit = true;  ///< the formula for strong hits
    tundrel::TradingType TradingType{};
    static int LoadedSavegameVersion;

private:
    void Created() override;
    void Started() override { m_isRunning = true; }

    OptionsSettings m_optionsSetting;
    bool m_isRunning = false;
};

}  // namespace tundrel
