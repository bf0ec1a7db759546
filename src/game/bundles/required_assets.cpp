#include "game/bundles/required_assets.h"

#include <algorithm>

#include "core/file_based_prefs.h"
#include "data/item_types.h"
#include "data/style_table.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/strings.h"
#include "game/bundles/bundle_catalogue.h"

namespace tundrel {

namespace {

constexpr const char* Loadable = "loadableassets";

bool IsIn(const std::vector<std::string>& list, const std::string& name) {
    return std::ranges::find(list, name) != list.end();
}

std::vector<std::string> WithoutRepeats(const std::vector<std::string>& list) {
    std::vector<std::string> once;
    for (const auto& name : list)
        if (!IsIn(once, name)) once.push_back(name);
    return once;
}

bool HasCompleted(int biom, int level) {
    return ProgressManager::Instance && ProgressManager::Instance->AllreadyCompleted(biom, level);
}

int ReachedBiomNow() {
    if (!ProgressManager::Instance) return 0;
    const auto highest = ProgressManager::Instance->GetHighestCompletedLevel(false);
    constexpr int LastBiom = GamedataHandler::MAX_BIOM - 1;
    const int biom = std::clamp(highest.first, 0, LastBiom);
    return RequiredAssets::ReachedBiom(highest, ProgressManager::Instance->MissionCountByBiom(biom), LastBiom);
}

}  // namespace

bool RequiredAssets::IsMissing(const std::string& bundle) const { return !m_catalogue.AssetBundleExist(bundle, false); }

void RequiredAssets::AddMissing(std::vector<std::string>& list, const std::vector<std::string>& names,
                                const std::string& category) const {
    const auto before = list.size();
    for (const auto& name : names)
        if (!IsIn(list, name) && IsMissing("KVRItem_" + name)) list.push_back(name);
    if (list.size() > before) list.push_back(category);
}

int RequiredAssets::ReachedBiom(std::pair<int, int> highestLevel, int missionsOfBiom, int lastBiom) {
    const int biom = std::min(highestLevel.first, lastBiom);
    return biom < lastBiom && highestLevel.second >= missionsOfBiom * 2 / 3 ? biom + 1 : biom;
}

std::vector<std::string> RequiredAssets::ByStyle(bool forceDownloadInit) const {
    std::vector<StyleSave> styles;
    if (forceDownloadInit)
        styles = FileBasedPrefs::LoadOrNew<StyleTableSave>(StyleTableSave::Key).intiStyles;
    else if (ReachedBiomNow() >= 2)
        styles = GamedataHandler::GetAllSkinning("");

    std::vector<std::string> missing;
    for (const auto& style : styles)
        if (IsMissing("kvrstyle_" + engine::Lower(style.Category) + engine::Lower(style.Type)))
            missing.push_back(style.Type);
    if (!missing.empty())
        for (const auto& category : ItemTypes::styleBundleCategories)
            missing.push_back(category.substr(std::string_view("kvrcategorystyle").size()));
    return missing;
}

std::vector<std::string> RequiredAssets::ByBiom() const {
    std::vector<std::string> missing;
    if (HasCompleted(0, 9))
        AddMissing(missing,
                   {"RobotHeroSFX", "AngelHeroAbility", "AngelHeroGodray", "DevilHeroSFX", "VampireHeroBats",
                    "VampireHeroAbility"},
                   Loadable);
    for (int biom = 0; biom <= ReachedBiomNow(); ++biom) std::ranges::copy(OfBiom(biom), std::back_inserter(missing));
    return WithoutRepeats(missing);
}

std::vector<std::string> RequiredAssets::OfBiom(int biomIndex) const {
    std::vector<std::string> missing;
    const auto missions = OfMissions ? OfMissions(biomIndex) : MissionAssets{};
    if (!missions.environment.empty() && IsMissing(missions.environment)) missing.push_back(missions.environment);
    AddMissing(missing, {"AreaMap" + std::to_string(biomIndex + 1)}, Loadable);

    const auto& items = GamedataHandler::GetItemsPerBiom(biomIndex + 1);
    std::vector<std::string> meshes, cards;
    for (const auto& item : items) meshes.push_back(GamedataHandler::GetItemStatTemplateData(item).MeshToLoad);
    std::erase(meshes, "");
    const auto customers = WithoutRepeats(missions.customers);
    for (const auto& customer : customers) cards.push_back(customer + "Card");
    AddMissing(missing, customers, "humans");
    AddMissing(missing, cards, Loadable);
    AddMissing(missing, items, "boothdecoration");
    AddMissing(missing, meshes, "meshes");
    AddMissing(missing, WithoutRepeats(missions.gear), "products");
    return missing;
}

std::vector<std::string> RequiredAssets::EndlessMode() const {
    std::vector<std::string> missing;
    if (!HasCompleted(2, 16)) return missing;
    if (IsMissing("tradeenvbusrushbackground")) missing.push_back("tradeenvbusrushbackground");
    AddMissing(missing, {"BusObject"}, Loadable);
    return missing;
}

std::vector<std::string> RequiredAssets::TalentMode() const {
    std::vector<std::string> missing;
    if (!HasCompleted(1, 14)) return missing;
    if (IsMissing("tradeenvshowroomassets")) missing.push_back("tradeenvshowroomassets");
    AddMissing(missing, {"CharactersHost", "Talent_Sound_BG", "Talent_Show_Applaus", "Talent_Show_PointAdd"}, Loadable);
    return missing;
}

std::vector<std::string> RequiredAssets::Hike() const {
    std::vector<std::string> missing;
    if (HasCompleted(1, 3)) AddMissing(missing, {"HikeMap01", "HikeMap02", "HikeMap03"}, Loadable);
    return missing;
}

}  // namespace tundrel
