#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/activity_queue_element.h"
#include "core/loading_progress.h"
#include "engine/data/json.h"
#include "game/bundles/bundle_loading.h"

namespace engine {
class Text;
}

namespace tundrel {

struct ActivityQueueElement;
class TradingSequence;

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

/// The running game, not its balance tables: those answer in GamedataHandler.
/// The first manager to come alive and the last to go: starts the game, keeps the options and what scenes tell each
/// other. What it says of bundles stands in BundleLoading, and when the game may be saved in LoadingProgress.
class GameDataManager : public BundleLoading, public LoadingProgress {
public:
    static engine::Ref<GameDataManager> Instance;

    // --- Options
    using OptionsSettings = tundrel::OptionsSettings;
    static constexpr int CURRENT_SAVEGAME_VERSION = 1;
    static constexpr const char* GAME_VERSION_KEY = "GameVersion";
    static constexpr const char* OPTIONS_KEY = "options";

    const OptionsSettings& OptionsSetting() const { return m_optionsSetting; }
    void setOptions(const OptionsSettings& settings);  ///< and stores them
    void ResetOptions(bool resetData);                 ///< reads them from the save; resetData makes new ones first
    static void SetLocaKeyByCode(OptionsSettings::LanguageOption currentLanguage);

    // --- Saving
    /// Does the stored story stand at this mission or beyond it?
    static bool AllreadyCompleted(int Biom, int level);

    // --- Remembered from scene to scene
    static bool FARMERS_LEAGUE, Use_Adds, Gather_Online_Data;  ///< may be switched off from afar
    static int LoadedSavegameVersion;
    int BalancingID = 0;      ///< chooses some prices; set from afar
    bool useNewCrit = true;   ///< the formula for strong hits
    bool RootStarted = true;  ///< old saves that never got past the first steps begin anew
    float StartUpAspect = 0;  ///< width to height of the screen
    bool CanMakeReview = false;
    bool TriggerReviewNextTime = false;  ///< asks for a review at the next opportunity
    bool LockedForInitOffer = false;     ///< the offers of the start are still to come
    bool DisplayAlpacaBerry = false;
    bool IsDownloadScreen = false;
    bool AdWatchedReward = false;
    bool VexmoorIsInit = false;  ///< the publisher's services are there
    std::int64_t LastTriggeredBerry = 0;
    int TriedMissionIndex = 0;
    std::uint32_t currentEnemyLevel = 0;  ///< of the mission that is played or comes next
    std::pair<int, int> CurrentSelectedBiomAndMission{0, 0};
    tundrel::TradingType TradingType{};  ///< of the match that is played or comes next
    std::shared_ptr<TradingSequence> TradingSequenceToLoad, CustomtradingSequenceToLoad;
    std::vector<std::shared_ptr<ActivityQueueElement>> activityQueueElements;  ///< small events that wait on the farm

    /// Can things be bought for money? Asks the publisher's services once they are there.
    bool ShopIsInit() const { return VexmoorIsInit && IsStoreOpen && IsStoreOpen(); }
    static std::function<bool()> IsStoreOpen;

    engine::Ref<engine::Text> VersionText;
    void UpdateDebugText();

private:
    void Created() override;
    void Started() override { m_isRunning = true; }
    void Paused() override;
    void InitManager();

    OptionsSettings m_optionsSetting;
    bool m_isRunning = false;

    BOOST_DESCRIBE_CLASS(GameDataManager, (BundleLoading), (RootStarted, VersionText, BalancingID), (), ())
};

}  // namespace tundrel
