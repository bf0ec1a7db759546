#include "flow/new_game.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/farm_steps.h"
#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "engine/assets/bundles.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "game/game_data_manager.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/item.h"
#include "online/farm_name.h"
#include "online/online_manager.h"

// A new game, and going on with a save from elsewhere. Each record of the save has its owner among the managers; while
// there is none, the reset itself writes the record.
namespace tundrel {

namespace {

struct FreshRecord {
    const char* key;
    std::string text;
    bool saveFile;
};

void BeginAnew(const std::vector<FreshRecord>& records) {
    for (const auto& record : records)
        if (!SaveOwners::Call(record.key, true)) FileBasedPrefs::SetString(record.key, record.text, record.saveFile);
}

struct HappinessRecord {
    float Happiness = 0.5f;
    std::int64_t LastTimeStep = 0;
};
BOOST_DESCRIBE_STRUCT(HappinessRecord, (), (Happiness, LastTimeStep))

template <class Record>
std::string Fresh(const Record& record = {}) {
    return engine::json::Write(record);
}

void CloseWhatIsOpen() {
    GoToFarm();
    SetFarmState(BaseState::BaseIdle);
    SelectNoRoom();
}

void DestroyViews(const Inventory& farm) {
    for (const auto& item : farm.GetItemByISpawnable()) {
        const auto* spawnable = dynamic_cast<const ISpawnable*>(item.get());
        const auto view = spawnable ? spawnable->GetSpawnedMesh() : nullptr;
        if (!view) continue;
        if (const auto room = view->Get<BaseRoom>()) room->ResetRoomRoutine();
        view->Destroy();
    }
}

void BeginAt(const OverrideSavegameReset& start, bool Init) {
    ProcessManager::TimeCallProcessTable jobs;
    for (const auto& element : start.ProcessInit.processElements)
        jobs.timeCallProcess.Set(element.iDRef, element.timeCallLockProcesses);
    FileBasedPrefs::Store("TCL", jobs, true);
    SaveOwners::Call("TCL", false);
    FileBasedPrefs::Store("PSK", start.GetProgressProfil(), false);
    SaveOwners::Call("PSK", false);
    FileBasedPrefs::Store("TUTS", start.TutorialSave, true);
    SaveOwners::Call("TUTS", false);
    if (!Init) Bus::TriggerEvent(EventName::Loading_Complete);
}

}  // namespace

std::optional<OverrideSavegameReset> OverrideSavegameReset::Load() {
    const auto text = engine::bundles::Text("newgame/OverrideSavegameReset");
    return text ? engine::json::Read<OverrideSavegameReset>(*text) : std::nullopt;
}

ProgressProfil OverrideSavegameReset::GetProgressProfil() const {
    const BiomLevel start{ProgressInit.CurrentLevel.BiomIndex, ProgressInit.CurrentLevel.LevelIndex};
    return {.CompletedLevel = start, .LastTriedLevel = start};
}

void Inventory::ResetInventory(bool resetData) {
    DestroyViews(*this);
    Clear();
    if (SettedInstance != 0) return;  // a visited farm leaves the save alone
    if (!resetData) LoadInventorySaveGame(ReadRecord());
    WriteRecord();
}

void Inventory::ApplySaveGame(FileBasedPrefsSaveFileModel fileBasedPrefsSave) {
    FarmSteps::Take(FarmStep::ReleaseSpawn);
    DestroyViews(*this);
    FileBasedPrefs::Install(std::move(fileBasedPrefsSave));

    const auto reload = [](std::initializer_list<const char*> keys) {
        for (const char* key : keys) SaveOwners::Call(key, false);
    };
    reload({"PBP", "ACHS", "SPOK", OnlineManager::ONLINESAVEKEY, "FBSKEX"});
    if (GameDataManager::Instance) GameDataManager::Instance->ResetOptions(false);
    FileBasedPrefs::SetInt(GameDataManager::GAME_VERSION_KEY, GameDataManager::CURRENT_SAVEGAME_VERSION);
    reload({"SPEK", "QPSK", "DLBSK", "FBSK", "EXHSK", "HSK", "CPK", "PSK", "SSKN", "TUTS", "TCL"});
    FarmSteps::Take(FarmStep::ResetAllButton);
    CloseWhatIsOpen();
    FarmSteps::Take(FarmStep::ResetAllBuilding);

    ResetInventory(false);
    reload({"GSK"});
    FarmSteps::Take(FarmStep::StartUpManager);
    reload({"STYLEN", "PRESSK"});
    Bus::TriggerEvent(EventName::Loading_Complete);
    FarmSteps::Take(FarmStep::FillUpWithFields);
    GamedataHandler::UpdatePlayerLevel();
    Bus::TriggerEvent(EventName::UpdateResourceUI);
    if (const auto indicator = SavingIndicator::Instance()) indicator->StartSaving();
}

void Inventory::ResetSaveGame(bool Init) {
    const auto override = OverrideSavegameReset::Load();
    MissionReplaySave replays = LoadReplay();
    replays.replayElements.clear();
    SaveReplay(replays);

    FileBasedPrefs::CreateNewFile();
    SaveOwners::Call("PBP", true);
    if (!Init) FarmSteps::Take(FarmStep::ReleaseSpawn);
    FarmSteps::Take(FarmStep::ResetManager);
    if (GameDataManager::Instance) GameDataManager::Instance->ResetOptions(true);
    FileBasedPrefs::SetInt(GameDataManager::GAME_VERSION_KEY, GameDataManager::CURRENT_SAVEGAME_VERSION);
    BeginAnew({{"QPSK", R"({"QUID":[],"QUV":[]})", false},
               {"FBSKEX", "{}", false},
               {"EMSK", "{}", true},
               {"DLBSK", "{}", true},
               {"SPOK", "{}", true},
               {"FBSK", "{}", true},
               {"EXHSK", "{}", true},
               {"ACS", "{}", true}});

    const auto now = UnbiasedTime::GetNetworkTime().Ticks;
    BeginAnew({{"HSK", Fresh(HappinessRecord{.LastTimeStep = now}), true},
               {"CPK", "{}", false},
               {"PSK", Fresh<ProgressProfil>(), false},
               {"SSKN", Fresh<SumStats>(), false}});
    if (!override)
        BeginAnew({{"TUTS", Fresh(TutorialSave{.TutorialSaveState = TutorialManager::CURRENT_SAVE_STATE}), true}});
    BeginAnew({{"TCL", Fresh<ProcessManager::TimeCallProcessTable>(), true}});

    // At the start the saved farm is not there yet; later the one on the screen has to go.
    if (Init) {
        SaveInventory(false);
    } else {
        FarmSteps::Take(FarmStep::ResetAllButton);
        CloseWhatIsOpen();
        FarmSteps::Take(FarmStep::ResetAllBuilding);
        ResetInventory(true);
    }
    SaveOwners::Call("GSK", true);
    if (!Init) FarmSteps::Take(FarmStep::StartUpManager);
    BeginAnew({{"STYLEN", R"({"intiStyles":[]})", false},
               {"SKSK", R"({"UnlockedSkins":[]})", true},
               {FarmnameSave::Key, Fresh(FarmnameSave{.Farmname = LocaHelper::GetSingleWord("MyFarm")}), false}});
    if (!Init && !override) Bus::TriggerEvent(EventName::Loading_Complete);
    SaveOwners::Call("PRESSK", true);  // the shop's; without it there is none
    BeginAnew({{"SPEK", "{}", true}, {"ACHS", "{}", true}});
    if (override) BeginAt(*override, Init);
}

}  // namespace tundrel
