#include "core/file_based_prefs.h"

#include <atomic>
#include <filesystem>
#include <memory>

#include "core/game_data_manager.h"
#include "core/unbiased_time.h"
#include "engine/app/system.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "engine/scene/world.h"

namespace tundrel {

using Model = FileBasedPrefsSaveFileModel;

namespace {

constexpr const char* WrongFormat = "SAVE FILE IN WRONG FORMAT, CREATING NEW SAVE FILE : ";
constexpr const char* InventoryKey = "inventorySave";
constexpr std::int64_t BackupPause = 30 * DateTime::PerSecond;

struct Store {
    std::optional<Model> latestData;
    std::int64_t timeStampBackup = 0;  // game time before which no backup is written
    bool knowsDisk = false;            // what lay there was read, or written by this run
    bool keepsBackup = false;          // it holds what no other file does
    bool hasBackup = false;            // known to hold a farm
    bool hasFailed = false;            // said so already; it is tried again every second
};
Store s_store;
engine::FileWriter s_writer;
std::atomic<int> s_failures = 0;  // counted in the background

const engine::world::OnReset s_onReset([] {
    s_writer.Wait();
    s_store = {};
    FileBasedPrefs::CanSave = true;
});

std::filesystem::path Main() { return engine::app::HomeFolder() / FileBasedPrefs::SaveFileName; }
std::filesystem::path Backup() { return engine::app::HomeFolder() / FileBasedPrefs::SaveFileNameBackup; }

/// A file that can't be read now may be whole all the same: nothing ever takes its place, it only changes its name.
void MoveAside(const std::filesystem::path& file) {
    std::error_code problem;
    if (!std::filesystem::exists(file, problem) || std::filesystem::file_size(file, problem) == 0) return;
    auto aside = file;
    aside += ".damaged";
    for (int number = 2; std::filesystem::exists(aside, problem); ++number) {
        aside = file;
        aside += ".damaged" + std::to_string(number);
    }
    std::filesystem::rename(file, aside, problem);
    if (problem) engine::log::Error("a damaged save stays where it is: " + problem.message());
}

/// None with an empty reason: there is no such file, or it is empty.
std::optional<Model> ReadSave(const std::filesystem::path& file, std::string& reason) {
    reason.clear();
    std::error_code problem;
    if (!std::filesystem::exists(file, problem) && !problem) return std::nullopt;
    try {
        const auto bytes = engine::ReadFile(file);
        if (bytes.empty()) return std::nullopt;
        return engine::nrbf::Read<Model>(bytes, &reason);
    } catch (const std::exception& error) {
        reason = error.what();
        return std::nullopt;
    }
}

void WriteInBackground(const std::filesystem::path& file, const std::shared_ptr<const Model>& snapshot) {
    s_writer.Write(
        file, [snapshot] { return engine::nrbf::Write(*snapshot); },
        [](const std::string& reason) {
            ++s_failures;
            engine::world::Post([reason] {
                if (!std::exchange(s_store.hasFailed, true))
                    engine::log::Error("the save could not be written: " + reason);
                if (auto indicator = SavingIndicator::Instance()) indicator->StartSaving();
            });
        });
}

bool HoldsFarm(const Model& model) {
    return std::ranges::any_of(model.StringData, [](const auto& item) { return item.Key == InventoryKey; });
}

/// Backups come every half minute. Whoever plays for less than that has one of the farm all the same.
void WriteFirstBackup(const std::shared_ptr<const Model>& snapshot) {
    if (s_store.hasBackup || s_store.keepsBackup || !HoldsFarm(*snapshot)) return;
    std::string reason;
    const auto backup = ReadSave(Backup(), reason);
    if (!backup || !HoldsFarm(*backup)) WriteInBackground(Backup(), snapshot);
    s_store.hasBackup = true;
}

bool MaySave() {
    return FileBasedPrefs::CanSave && !(FileBasedPrefs::ShowsOtherFarm && FileBasedPrefs::ShowsOtherFarm());
}

void SaveState() {
    if (!MaySave() || !s_store.latestData) return;
    if (!std::exchange(s_store.knowsDisk, true)) MoveAside(Main());  // a save that this run never looked at

    const auto snapshot = std::make_shared<const Model>(*s_store.latestData);
    WriteInBackground(Main(), snapshot);
    if (GameDataManager::Instance && GameDataManager::Instance->IsRunning()) {
        WriteFirstBackup(snapshot);
        const auto now = UnbiasedTime::GetNetworkTime().Ticks;
        const auto last = s_store.timeStampBackup;
        if (last >= now && last - now <= BackupPause) return;  // a clock that went back must not stop the backups
        s_store.timeStampBackup = now + BackupPause;
        if (last != 0 && !s_store.keepsBackup) WriteInBackground(Backup(), snapshot);
    } else {
        if (!s_store.keepsBackup) WriteInBackground(Backup(), snapshot);
        s_writer.Wait();
    }
}

void RestoreBackup() {
    std::string reason;
    s_store.latestData = ReadSave(Backup(), reason);
    if (s_store.latestData) return;
    MoveAside(Backup());
    FileBasedPrefs::CreateNewFile();
    engine::log::Error("Create new File");
}

Model& GetSaveFile() {
    if (s_store.latestData) return *s_store.latestData;
    if (!FileBasedPrefs::CanSave) return s_store.latestData.emplace();  // lives in memory only

    std::string reason;
    s_store.latestData = ReadSave(Main(), reason);
    s_store.knowsDisk = true;
    if (!s_store.latestData) {
        if (!reason.empty()) engine::log::Error(WrongFormat + reason);
        MoveAside(Main());
        RestoreBackup();
    }
    return *s_store.latestData;
}

template <class T>
auto* FindItem(std::vector<T>& list, std::string_view key) {
    const auto found = std::ranges::find(list, key, &T::Key);
    return found == list.end() ? nullptr : &*found;
}

template <class T, class Value>
void UpdateOrAddData(std::vector<T>& list, std::string_view key, Value value) {
    if (T* item = FindItem(list, key))
        item->Value = std::move(value);
    else
        list.push_back({std::string(key), std::move(value)});
}

void FlushInventory() {
    if (FileBasedPrefs::FlushInventory) FileBasedPrefs::FlushInventory();
}

}  // namespace

bool FileBasedPrefs::CanSave = true;
std::function<void()> FileBasedPrefs::FlushInventory;
std::function<bool()> FileBasedPrefs::ShowsOtherFarm;

void FileBasedPrefs::SetString(std::string_view key, std::string value, bool saveFile) {
    UpdateOrAddData(GetSaveFile().StringData, key, std::move(value));
    if (!saveFile) return;
    if (auto indicator = SavingIndicator::Instance())
        indicator->StartSaving();
    else
        ManualySave();
}

std::optional<std::string> FileBasedPrefs::GetString(std::string_view key) {
    const auto* item = FindItem(GetSaveFile().StringData, key);
    return item ? std::optional(item->Value) : std::nullopt;
}

void FileBasedPrefs::SetInt(std::string_view key, int value) { UpdateOrAddData(GetSaveFile().IntData, key, value); }

int FileBasedPrefs::GetInt(std::string_view key, int defaultValue) {
    const auto* item = FindItem(GetSaveFile().IntData, key);
    return item ? item->Value : defaultValue;
}

bool FileBasedPrefs::HasKey(std::string_view key) {
    auto& save = GetSaveFile();
    return FindItem(save.StringData, key) || FindItem(save.IntData, key) || FindItem(save.FloatData, key) ||
           FindItem(save.BoolData, key);
}

void FileBasedPrefs::DeleteString(std::string_view key) {
    std::erase_if(GetSaveFile().StringData, [&](const auto& item) { return item.Key == key; });
}

void FileBasedPrefs::ManualySave() {
    tundrel::FlushInventory();
    SaveSaveFile(true);
}

void FileBasedPrefs::SaveSaveFile(bool manualSave) {
    if (!manualSave) return;
    GetSaveFile();
    SaveState();
}

bool FileBasedPrefs::SaveSafely() {
    if (!MaySave() || !GameDataManager::CanSaveState()) return false;
    s_writer.Wait();
    const int before = s_failures;
    ManualySave();
    s_writer.Wait();
    return s_failures == before;
}

void FileBasedPrefs::CreateNewFile() {
    s_store.latestData.emplace();
    SaveState();
}

void FileBasedPrefs::WaitForWriter() { s_writer.Wait(); }

std::string FileBasedPrefs::GetFileToString(const Model* model) {
    tundrel::FlushInventory();
    return engine::json::Write(model ? *model : GetSaveFile());
}

std::optional<Model> FileBasedPrefs::GetFileFromString(std::string_view filestring) {
    auto model = engine::json::Read<Model>(filestring);
    if (model && !HoldsFarm(*model)) {
        engine::log::Warning("a save without an inventory is none");
        model.reset();
    }
    return model;
}

void FileBasedPrefs::Install(Model model) {
    GetSaveFile();
    SaveState();
    s_writer.Wait();
    if (CanSave) {
        std::error_code none;  // without a file there is nothing to keep
        std::filesystem::rename(Main(), Backup(), none);
        s_store.keepsBackup = true;
    }
    s_store.latestData = std::move(model);
}

std::string FileBasedPrefs::RealAllData(const std::string& path) { return engine::ReadFile(path); }

}  // namespace tundrel
