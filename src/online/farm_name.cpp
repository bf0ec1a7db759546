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

std::string FarmNameOnSigns() {
    static const std::vector<std::string> firstNames = texts::InAllLanguages("SingleWords/MyFarm");
    const auto name = GetFarmName();
    return std::ranges::count(firstNames, name) > 0 ? LocaHelper::GetSingleWord("MyFarm") : name;
}

}  // namespace tundrel
