/*
 * Keeps the farm's name in the prefs, always written together with its form filtered for swear
 * words.
 */
#include "looks/style_factory.h"

#include "core/file_based_prefs.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "online/online_manager.h"

namespace tundrel {

engine::Ref<StyleFactory> StyleFactory::m_instance;

static void Store(const std::string& name, bool isOfPlayer) {
    FileBasedPrefs::Store(FarmnameSave::Key, FarmnameSave{name, OnlineManager::FilterSwearWords(name), isOfPlayer},
                          true);
}

std::string StyleFactory::GetFarmName() {
    // The first call stores the default name in the language of that moment; later calls read it
    // back even after the language has changed.
    if (!FileBasedPrefs::HasKey(FarmnameSave::Key)) Store(LocaHelper::GetSingleWord("MyFarm"), false);
    return FileBasedPrefs::LoadOrNew<FarmnameSave>(FarmnameSave::Key).Farmname;
}

void StyleFactory::SetFarmName(const std::string& name) {
    Store(name, true);
    Report("farm_name_changed");
}

}  // namespace tundrel
