#include "world/areas/area_map_behavior.h"

#include "core/game_data_manager.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<AreaMapButton> knownButton("AreaMapButton");
static const KnownType<AreaMapBehavior> known("AreaMapBehavior");

void AreaMapButton::init(MapButtonState state, bool isBossLevel, bool commingSoonOverride) {
    m_buttonState = state;
    m_isBossLevel = isBossLevel;
    m_previousIsCommingSoon = commingSoonOverride;
}

void AreaMapButton::SelectForHint() {
    if (m_arrowAnimation) m_arrowAnimation->SetActive(true);
}
void AreaMapButton::DeselectForHint() {
    if (m_arrowAnimation) m_arrowAnimation->SetActive(false);
}

bool AreaMapBehavior::HasPicture() const {
    return GameDataManager::Instance->AssetBundleExist("KVRItem_" + LoadedAreaMap, true);
}

void AreaMapBehavior::LoadMap() {
    ItemFactory::Instance->LoadBundle(LoadedAreaMap, this, [this](Object& original) { GetLoadedOverworld(original); });
}

void AreaMapBehavior::GetLoadedOverworld(Object& original) {
    if (!spawnedAreaMap) spawnedAreaMap = &original.Copy(&object());
    m_isLoaded = true;
}

void AreaMapBehavior::UnloadOldMap() {
    if (!m_isLoaded) return;
    if (spawnedAreaMap) spawnedAreaMap->Destroy();
    spawnedAreaMap = nullptr;
    ItemFactory::Instance->UnloadBundles({Inventory::Instance().GetAssetBundle(LoadedAreaMap)});
    m_isLoaded = false;
}

bool AreaMapBehavior::CollectBerry(const Ray&) { return false; }

AreaMapButton& AreaMapBehavior::Button(int mission) { return *m_areaMapButtons.at(std::size_t(mission)); }

}  // namespace tundrel
