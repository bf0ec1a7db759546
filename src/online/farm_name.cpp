#include "online/farm_name.h"

#include <algorithm>
#include <vector>

#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/texts.h"
#include "online/online_manager.h"

namespace tundrel {

std::string GetFarmName() {
    if (!FileBasedPrefs::HasKey(FarmnameSave::Key)) {
        const auto name = LocaHelper::GetSingleWord("MyFarm");
        FileBasedPrefs::Store(FarmnameSave::Key, FarmnameSave{name, OnlineManager::FilterSwearWords(name)}, true);
    }
    return FileBasedPrefs::LoadOrNew<FarmnameSave>(FarmnameSave::Key).Farmname;
}

std::string GetOnlineFarmName() {
    const auto name = GetFarmName();
    auto save = FileBasedPrefs::LoadOrNew<FarmnameSave>(FarmnameSave::Key);
    if (save.OnlineFarmname.empty()) {
        save.OnlineFarmname = OnlineManager::FilterSwearWords(name);
        FileBasedPrefs::Store(FarmnameSave::Key, save, true);
    }
    return save.OnlineFarmname;
}

void SetFarmName(const std::string& name) {
    FileBasedPrefs::Store(FarmnameSave::Key, FarmnameSave{name, OnlineManager::FilterSwearWords(name), true}, true);
    Report("farm_name_changed", {{"farm_name", name}});
}

static bool IsFirstName(const std::string& name) {
    static const std::vector<std::string> firstNames = texts::InAllLanguages("SingleWords/MyFarm");
    return std::ranges::count(firstNames, name) > 0;
}

std::string FarmNameOnSigns() {
    const auto name = GetFarmName();
    return IsFirstName(name) ? LocaHelper::GetSingleWord("MyFarm") : name;
}

std::string FarmNameOnSigns(const std::string& ofOther) {
    return ofOther.empty() || IsFirstName(ofOther) ? LocaHelper::GetPhrase("UnnamedFarm")
                                                   : OnlineManager::FilterSwearWords(ofOther);
}

}  // namespace tundrel
