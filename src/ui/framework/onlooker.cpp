#include "ui/framework/onlooker.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "farm/scene/farm_scene.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "ui/framework/beside_sheet.h"

namespace tundrel {

using engine::Vec2;
using engine::Vec3;

static const engine::KnownType<Onlooker> known("Onlooker");

/// The highest one over the farmhouse.
static const RoofRun* MainRoof(const std::vector<RoofRun>& roofs) {
    const RoofRun* main = nullptr;
    for (const RoofRun& roof : roofs)
        if (!roof.isBarn && (!main || roof.bottom >= main->bottom)) main = &roof;
    return main;
}

void Onlooker::Shown() {
    constexpr float Height = 1.9f, Window = 0.7f;  // of a roof, and what is seen of the floor below it
    if (FarmScene::Instance && m_below > 0) {
        const auto roofs = RoofsOver(FarmScene::Instance->Rooms());
        if (const RoofRun* roof = MainRoof(roofs))
            ShowBetweenPapers(Vec3((roof->left + roof->right) / 2, roof->bottom + (Height - Window) / 2, 0),
                              Vec2(std::min(roof->right - roof->left, 10.0f), Height + Window), m_right, m_below);
    }
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    if (m_figure && !herd.empty()) m_figure->SetAlpaca(herd[std::size_t(m_who) % herd.size()]);
}

}  // namespace tundrel
