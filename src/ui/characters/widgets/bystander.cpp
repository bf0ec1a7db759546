#include "ui/characters/widgets/bystander.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

using namespace engine;

static const KnownType<Bystander> known;

static bool IsOverTheFarm() {
    const auto panels = PanelNavigator::Instance;
    return panels && panels->object().Child(0).IsActive();
}

void Bystander::FeelSorry(bool on) {
    m_isSorry = on;
    if (const auto stage = object().Get<AlpacaUIRendererBehavior>()) stage->Do(on ? "IsSorry" : "");
}

void Bystander::Shown() {
    const auto stage = object().Get<CharacterStage>();
    if (!m_standsInSheet && !IsOverTheFarm()) return stage->disableCamera();
    if (const auto helpers = object().Get<HumanUIRendererBehavior>()) {
        const auto all = Inventory::Instance().GetWorker(InventoryOwner::Me);
        const auto own = std::ranges::find_if(all, [this](const auto& worker) {
            const auto room = worker->GetPlacedBuilding();
            return room && room->ItemTypeName() == m_worksIn;
        });
        if (!all.empty()) helpers->SetHuman(own == all.end() ? all.front() : *own);
        return;
    }
    auto herd = Inventory::Instance().GetAllFarmAlpacas(true);
    if (!m_besides.empty()) std::erase_if(herd, [this](auto& alpaca) { return alpaca->Name == m_besides; });
    if (herd.empty()) return stage->disableCamera();
    if (m_isSorry) FeelSorry(true);
    object().Get<AlpacaUIRendererBehavior>()->SetAlpaca(herd[std::size_t(m_who) % herd.size()]);
}

}  // namespace tundrel
