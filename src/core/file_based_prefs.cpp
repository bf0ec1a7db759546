#include "core/file_based_prefs.h"

#include <atomic>
#include <filesystem>
#include <memory>
#include <set>

#include "core/loading_progress.h"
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
    bool isUnreadable = false;         // a farm lies there that can't be opened now: this run writes nothing
    bool isExample = false;            // what is in memory is not what the player has
    std::string failure;               // why the last save came to nothing; it is tried again every second
};
Store s_store;
int s_pauses = 0;
engine::FileWriter s_writer;
std::atomic<int> s_failures = 0;       // counted in the background
std::atomic<bool> s_hasOlder = false;  // the farm of the last evening was put by

const engine::world::OnReset s_onReset([] {
    s_writer.Wait();
    s_store = {};
    s_hasOlder = false;
});

std::filesystem::path Main() { return engine::app::HomeFolder() / FileBasedPrefs::SaveFileName; }
std::filesystem::path Backup() { return engine::app::HomeFolder() / FileBasedPrefs::SaveFileNameBackup; }
std::filesystem::path Older() { return engine::app::HomeFolder() / FileBasedPrefs::SaveFileNameOlder; }

const std::string* InventoryIn(const Model& model) {
    const auto found = std::ranges::find(model.StringData, InventoryKey, &Model::StringItem::Key);
    return found == model.StringData.end() || found->Value.empty() ? nullptr : &found->Value;
}
bool HoldsFarm(const Model& model) { return InventoryIn(model) != nullptr; }

struct AnyRecord {};
BOOST_DESCRIBE_STRUCT(AnyRecord, (), ())

/// A save whose inventory breaks off would cost the player his farm, however whole the rest is. A game that was never
/// begun has none yet.
bool IsSound(const Model& model, std::string& reason) {
    const auto* inventory = InventoryIn(model);
    if (!inventory || engine::json::Read<AnyRecord>(*inventory, &reason)) return true;
    reason = "the inventory is damaged: " + reason;
    return false;
}

struct Found {
    std::optional<Model> save;
    std::string reason;       // why there is none; empty if there is no such file, or nothing in it
    bool mayBeWhole = false;  // it could not even be opened: tomorrow it may be read
};

Found ReadSave(const std::filesystem::path& file) {
    Found found;
    std::error_code problem;
    if (!std::filesystem::exists(file, problem) && !problem) return found;
    std::string bytes;
    try {
        bytes = engine::ReadFile(file);
    } catch (const std::exception& error) {
        found.reason = error.what();
        found.mayBeWhole = true;
        return found;
    }
    if (bytes.empty()) return found;
    found.save = engine::nrbf::Read<Model>(bytes, &found.reason);
    if (found.save && !IsSound(*found.save, found.reason)) found.save.reset();
    return found;
}

void NoteOutcome(const std::string& failure) {
    if (!failure.empty() && s_store.failure.empty()) engine::log::Error("the save could not be written: " + failure);
    s_store.failure = failure;
    if (failure.empty()) return;
    if (auto indicator = SavingIndicator::Instance()) indicator->StartSaving();
}

/// After half a minute both files hold the present evening. What the last one has left is put by first. This goes on in
/// the background, where nobody may ask for the home any more: the game may have ended meanwhile.
void PutLastEveningBy(const std::filesystem::path& backup, const std::filesystem::path& older) {
    if (s_hasOlder.exchange(true)) return;
    const auto last = ReadSave(backup).save;
    std::error_code none;  // then the next evening does it
    if (last && HoldsFarm(*last)) std::filesystem::rename(backup, older, none);
}

void WriteInBackground(const std::filesystem::path& file, const std::shared_ptr<const Model>& snapshot,
                       const std::function<void()>& prepare = {}) {
    s_writer.Write(
        file,
        [snapshot, prepare] {
            if (prepare) prepare();
            return engine::nrbf::Write(*snapshot);
        },
        [isMain = file == Main()](const std::string& failure) {
            if (!failure.empty()) ++s_failures;
            if (isMain || !failure.empty()) engine::world::Post([failure] { NoteOutcome(failure); });
        });
}

/// Backups come every half minute. Whoever plays for less than that has one of the farm all the same.
void WriteFirstBackup(const std::shared_ptr<const Model>& snapshot) {
    if (s_store.hasBackup || s_store.keepsBackup || !HoldsFarm(*snapshot)) return;
    const auto backup = ReadSave(Backup()).save;
    if (!backup || !HoldsFarm(*backup)) WriteInBackground(Backup(), snapshot);
    s_store.hasBackup = true;
}

void SaveState() {
    if (!FileBasedPrefs::MaySave() || !s_store.latestData) return;
    if (!std::exchange(s_store.knowsDisk, true)) engine::MoveAside(Main());  // a save that this run never looked at

    const auto snapshot = std::make_shared<const Model>(*s_store.latestData);
    WriteInBackground(Main(), snapshot);
    if (FileBasedPrefs::IsGameRunning && FileBasedPrefs::IsGameRunning()) {
        WriteFirstBackup(snapshot);
        const auto now = UnbiasedTime::GetNetworkTime().Ticks;
        const auto last = s_store.timeStampBackup;
        if (last >= now && last - now <= BackupPause) return;  // a clock that went back must not stop the backups
        s_store.timeStampBackup = now + BackupPause;
        if (last != 0 && !s_store.keepsBackup)
            WriteInBackground(Backup(), snapshot, std::bind_front(PutLastEveningBy, Backup(), Older()));
    } else {
        if (!s_store.keepsBackup) WriteInBackground(Backup(), snapshot);
        s_writer.Wait();
    }
}

/// The first file that is whole. What those before it hold is kept aside. Last evening's farm only takes the place of
/// damaged ones: what can't be opened now may hold today's.
void ReadFiles() {
    s_store.knowsDisk = true;
    const std::filesystem::path files[] = {Main(), Backup(), Older()};
    std::vector<std::filesystem::path> broken;
    std::string problems;
    bool mayBeWhole = false;
    for (const auto& file : files) {
        if (mayBeWhole && file == Older()) break;
        auto found = ReadSave(file);
        s_store.latestData = std::move(found.save);
        if (s_store.latestData) break;
        broken.push_back(file);
        if (!found.reason.empty()) problems += (problems.empty() ? "" : "; ") + found.reason;
        mayBeWhole |= found.mayBeWhole;
    }
    if (!problems.empty()) engine::log::Error(WrongFormat + problems);
    if (!s_store.latestData && mayBeWhole) {
        engine::log::Error("the farm can't be opened now and stays as it is");
        s_store.isUnreadable = true;
        s_store.latestData.emplace();
        return;
    }
    for (const auto& file : broken) engine::MoveAside(file);
    if (s_store.latestData) return;
    FileBasedPrefs::CreateNewFile();
    problems.empty() ? engine::log::Info("a new farm begins") : engine::log::Error("Create new File");
}

Model& GetSaveFile() {
    if (s_store.latestData) return *s_store.latestData;
    if (FileBasedPrefs::IsPaused()) return s_store.latestData.emplace();  // lives in memory only
    ReadFiles();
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

/// Each farm has a time zone of its own: whatever is stamped from now on is in that one.
void Begin(Model farm) {
    s_store.latestData = std::move(farm);
    UnbiasedTime::GetNetworkTime(true);
}

void FlushInventory() {
    if (FileBasedPrefs::FlushInventory) FileBasedPrefs::FlushInventory();
}

}  // namespace

/// The fields that only the old record has stand behind those of the new one.
std::string FileBasedPrefs::KeepUnknown(std::string record, std::string_view old) {
    const auto eachField = [](std::string_view text, const auto& call) {
        std::string ignored;
        return engine::json::Guard(text, &ignored, [&](engine::json::Reader& reader) {
            if (reader.Next() != engine::json::Reader::Kind::Record) return;
            for (reader.Enter(); reader.More();) {
                const auto begin = reader.Place();
                const std::string name = reader.Key();
                reader.Skip();
                call(name, text.substr(begin, reader.Place() - begin));
            }
        });
    };
    if (old == record) return record;
    std::set<std::string, std::less<>> known;
    eachField(record, [&](const std::string& name, std::string_view) { known.insert(name); });
    std::string unknown;
    const bool isWhole = eachField(old, [&](const std::string& name, std::string_view field) {
        if (known.insert(name).second) unknown.append(known.size() > 1 ? "," : "").append(field);
    });
    if (isWhole && !unknown.empty()) record.insert(record.size() - 1, unknown);
    return record;
}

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

void FileBasedPrefs::BeExample() {
    GetSaveFile();
    s_store.isExample = true;
}

bool FileBasedPrefs::IsExample() { return s_store.isExample; }

bool FileBasedPrefs::MaySave() {
    return !IsPaused() && !s_store.isUnreadable && !IsExample() && !(ShowsOtherFarm && ShowsOtherFarm());
}

bool FileBasedPrefs::IsPaused() { return s_pauses > 0; }
SavingPause::SavingPause() { ++s_pauses; }
SavingPause::~SavingPause() { --s_pauses; }

bool FileBasedPrefs::IsUnreadable() {
    GetSaveFile();
    return s_store.isUnreadable;
}

bool FileBasedPrefs::HasFailed() { return !s_store.failure.empty(); }

bool FileBasedPrefs::SaveSafely() {
    if (!MaySave() || !LoadingProgress::CanSaveState()) return false;
    s_writer.Wait();
    const int before = s_failures;
    ManualySave();
    s_writer.Wait();
    return s_failures == before;
}

void FileBasedPrefs::CreateNewFile() {
    if (s_store.latestData && HoldsFarm(*s_store.latestData) && MaySave()) {
        s_writer.Wait();
        engine::MoveAside(Main());
    }
    Begin({});
    SaveState();
}

void FileBasedPrefs::WaitForWriter() { s_writer.Wait(); }

std::string FileBasedPrefs::GetFileToString(const Model* model) {
    tundrel::FlushInventory();
    return engine::json::Write(model ? *model : GetSaveFile());
}

std::optional<Model> FileBasedPrefs::GetFileFromString(std::string_view filestring) {
    auto model = engine::json::Read<Model>(filestring);
    if (!model) return std::nullopt;
    std::string reason = "it holds no inventory";
    if (HoldsFarm(*model) && IsSound(*model, reason)) return model;
    engine::log::Warning("this save is none: " + reason);
    return std::nullopt;
}

void FileBasedPrefs::Install(Model model) {
    GetSaveFile();
    SaveState();
    s_writer.Wait();
    if (MaySave()) {
        std::error_code none;  // without a file there is nothing to keep
        std::filesystem::rename(Main(), Backup(), none);
        s_store.keepsBackup = true;
    }
    Begin(std::move(model));
}

std::string FileBasedPrefs::RealAllData(const std::string& path) { return engine::ReadFile(path); }

}  // namespace tundrel
