#include "world/hikes/hike_map_behavior.h"

#include <algorithm>

#include "core/event_bus.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<HikeMapBehavior> known("HikeMapBehavior");
Ref<HikeMapBehavior> HikeMapBehavior::Instance;

void HikeMapBehavior::Created() {
    Instance = this;
    KVREventManager::StartListening(EventName::OpenAlpacaHikeUI_V2, this, &HikeMapBehavior::initMap);
    KVREventManager::StartListening(EventName::CloseAlpacaHikeUI_V2, this, &HikeMapBehavior::deinitMap);
}

void HikeMapBehavior::LoadMaps() {
    for (std::size_t i = 0; i < m_hikeMaps.size(); ++i)
        ItemFactory::Instance->LoadBundle(Bundles[i], this, [this, i](Object& original) {
            if (m_hikeMaps[i]) return;
            m_hikeMaps[i] = &original.Copy(&object());
            m_hikeMaps[i]->SetActive(false);
        });
}

bool HikeMapBehavior::AreMapsLoaded() const {
    return std::ranges::all_of(m_hikeMaps, [](const auto& map) { return bool(map); });
}

bool HikeMapBehavior::IsOnHike(UniqueId) { return false; }

void HikeMapBehavior::initMap() {
    if (m_hikeCamera) m_hikeCamera->SetActive(true);
    if (m_hikeMaps[0]) m_hikeMaps[0]->SetActive(true);
}

void HikeMapBehavior::deinitMap() {
    if (!m_hikeCamera || !m_hikeCamera->IsActiveSelf()) return;
    m_hikeCamera->SetActive(false);
    ReleaseAndDeleteMaps();
}

void HikeMapBehavior::ReleaseAndDeleteMaps() {
    for (auto& map : m_hikeMaps) {
        if (map) map->Destroy();
        map = nullptr;
    }
    std::vector<std::string> bundles;
    for (const char* type : Bundles) bundles.push_back(Inventory::Instance().GetAssetBundle(type));
    ItemFactory::Instance->UnloadBundles(bundles);
}

}  // namespace tundrel
