#include "world/map/world_map_behavior.h"

#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<WorldMapButtonBehavior> knownButton("WorldMapButtonBehavior");
static const KnownType<WorldMapBehavior> known("WorldMapBehavior");

void WorldMapBehavior::Shown() {
    for (const auto& button : Bioms) button->init();
    for (const auto& button : Utils) button->init();
}

void WorldMapButtonBehavior::init() { m_mapButtonState = ProgressManager::Instance->GetBiomState(m_biomIndex); }

void WorldMapButtonBehavior::SelectForHint() { m_arrowAnimation->SetActive(true); }
void WorldMapButtonBehavior::DeselectForHint() { m_arrowAnimation->SetActive(false); }
void WorldMapButtonBehavior::AuctionHouseUpdate() {}

}  // namespace tundrel
