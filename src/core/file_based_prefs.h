#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/json.h"
#include "engine/scene/component.h"

namespace tundrel {

/// Everything the player has: values of four types under their keys, each list in the order of first storing.
class FileBasedPrefsSaveFileModel {
public:
    static constexpr const char* ClassName = "FileBasedPrefsSaveFileModel";

    template <class T>
    struct Item {
        static const char* const ClassName;
        std::string Key;
        T Value{};
        BOOST_DESCRIBE_CLASS(Item, (), (Key, Value), (), ())
    };
    using StringItem = Item<std::string>;
    using IntItem = Item<std::int32_t>;
    using FloatItem = Item<float>;
    using BoolItem = Item<bool>;

    std::vector<StringItem> StringData;
    std::vector<IntItem> IntData;
    std::vector<FloatItem> FloatData;
    std::vector<BoolItem> BoolData;

    BOOST_DESCRIBE_CLASS(FileBasedPrefsSaveFileModel, (), (StringData, IntData, FloatData, BoolData), (), ())
};

template <>
inline const char* const FileBasedPrefsSaveFileModel::StringItem::ClassName = "FileBasedPrefsSaveFileModel+StringItem";
template <>
inline const char* const FileBasedPrefsSaveFileModel::IntItem::ClassName = "FileBasedPrefsSaveFileModel+IntItem";
template <>
inline const char* const FileBasedPrefsSaveFileModel::FloatItem::ClassName = "FileBasedPrefsSaveFileModel+FloatItem";
template <>
inline const char* const FileBasedPrefsSaveFileModel::BoolItem::ClassName = "FileBasedPrefsSaveFileModel+BoolItem";

/// The save store. Values are read back at once; the file follows a second after the last change, written whole and
/// in the background, with a backup beside it and the farm of the evening before.
class FileBasedPrefs {
public:
    static constexpr const char* SaveFileName = "saveData.save";
    static constexpr const char* SaveFileNameBackup = "saveData_backup.save";
    static constexpr const char* SaveFileNameOlder = "saveData_older.save";
    static constexpr const char* BundleSeperator = "|";  ///< between the columns of bundle lists

    /// A whole record under its key, as JSON: `FileBasedPrefs::Load<TutorialSave>("TUTS")`.
    template <class T>
    static std::optional<T> Load(std::string_view key) {
        const auto text = GetString(key);
        return text ? engine::json::Read<T>(*text) : std::nullopt;
    }
    /// None or a broken one gives a new one.
    template <class T>
    static T LoadOrNew(std::string_view key) {
        return Load<T>(key).value_or(T{});
    }
    /// What a newer version of the game has added to the record stays in it.
    template <class T>
    static void Store(std::string_view key, const T& record, bool saveFile) {
        std::string text = engine::json::Write(record);
        if constexpr (boost::describe::has_describe_members<T>::value)
            if (const auto old = GetString(key)) text = KeepUnknown(std::move(text), *old);
        SetString(key, std::move(text), saveFile);
    }

    static void SetString(std::string_view key, std::string value, bool saveFile);
    static std::optional<std::string> GetString(std::string_view key);  ///< none differs from an empty text
    static void SetInt(std::string_view key, int value);
    static int GetInt(std::string_view key, int defaultValue);
    static bool HasKey(std::string_view key);
    static void DeleteString(std::string_view key);

    static void ManualySave();  ///< now, without the wait
    static void SaveSaveFile(bool manualSave);
    /// Saves and waits. Only after a true everything lies on the disk: what was paid for is the player's then.
    static bool SaveSafely();
    static void CreateNewFile();  ///< an empty save takes the place of the present one, which is kept aside
    static void BeExample();      ///< the farm is changed to show something: nothing is saved until the next start
    static bool IsExample();
    static bool MaySave();       ///< false while files must stay as they are
    static bool IsUnreadable();  ///< a farm lies on the disk that can't be opened now: nothing may take its place
    static bool HasFailed();     ///< the last save did not reach the disk; it is tried again every second
    /// Returns once all that was saved is on the disk; the game calls it when the player leaves.
    static void WaitForWriter();

    /// The save as text, for the cloud; and back. A text that is broken or holds no whole inventory is none.
    static std::string GetFileToString(const FileBasedPrefsSaveFileModel* model = nullptr);
    static std::optional<FileBasedPrefsSaveFileModel> GetFileFromString(std::string_view filestring);
    /// A save from elsewhere becomes the one in memory. The player's own stays in the backup until the next start.
    static void Install(FileBasedPrefsSaveFileModel model);
    static std::string RealAllData(const std::string& path);  ///< throws if the file can't be read

    static bool IsPaused();  ///< by a SavingPause

    /// The inventory writes itself into the store only when a save needs it, and never while another farm is shown.
    static inline std::function<void()> FlushInventory;
    static inline std::function<bool()> ShowsOtherFarm;
    /// From the first frame on files are written in the background.
    static inline std::function<bool()> IsGameRunning;

private:
    static std::string KeepUnknown(std::string record, std::string_view old);
};

/// As long as one is held, nothing is written and the files are not touched.
class SavingPause {
public:
    SavingPause();
    ~SavingPause();
    SavingPause(const SavingPause&) = delete;
};

/// Gathers changes: the file is written one second after the last of them, and ten after the first, if the game is in a
/// state worth saving.
class SavingIndicator : public engine::Component {
public:
    static engine::Ref<SavingIndicator> Instance();
    void StartSaving();

private:
    void Created() override;
    void Frame() override;
    void Paused() override;
    void Destroyed() override;
    void Save();

    static inline engine::Ref<SavingIndicator> m_instance;
    bool m_isInSaving = true;  // nothing pending
    float m_minSavingTime = 1;
    float savingCounter = 0;   // since the last change
    float m_firstCounter = 0;  // since the first one that is not written yet
};

}  // namespace tundrel
