#include "ui/framework/roof_above.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "farm/scene/farm_scene.h"
#include "ui/framework/beside_sheet.h"

namespace tundrel {

using engine::Vec2;
using engine::Vec3;

static const engine::KnownType<RoofAbove> known("RoofAbove");

/// The highest one over the farmhouse.
static const RoofRun* MainRoof(const std::vector<RoofRun>& roofs) {
    const RoofRun* main = nullptr;
    for (const RoofRun& roof : roofs)
        if (!roof.isBarn && (!main || roof.bottom >= main->bottom)) main = &roof;
    return main;
}

void RoofAbove::Shown() {
    constexpr float Widest = 12;
    if (!FarmScene::Instance) return;
    const auto roofs = RoofsOver(FarmScene::Instance->Rooms());
    if (const RoofRun* roof = MainRoof(roofs))
        ShowBetweenPapers(Vec3((roof->left + roof->right) / 2, roof->bottom + (m_roof - m_floor) / 2, 0),
                          Vec2(std::min(roof->right - roof->left, Widest), m_roof + m_floor), m_right, m_below);
}

}  // namespace tundrel
