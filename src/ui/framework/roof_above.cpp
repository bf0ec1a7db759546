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
    constexpr float Height = 1.9f, Floor = 1.5f, Widest = 12;  // of a roof, and what is seen of who lives below it
    if (!FarmScene::Instance) return;
    const auto roofs = RoofsOver(FarmScene::Instance->Rooms());
    if (const RoofRun* roof = MainRoof(roofs))
        ShowBetweenPapers(Vec3((roof->left + roof->right) / 2, roof->bottom + (Height - Floor) / 2, 0),
                          Vec2(std::min(roof->right - roof->left, Widest), Height + Floor), m_right, m_below);
}

}  // namespace tundrel
