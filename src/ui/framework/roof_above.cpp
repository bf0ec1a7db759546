#include "ui/framework/roof_above.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "farm/scene/farm_scene.h"
#include "ui/framework/beside_sheet.h"
#include "ui/framework/signs_away.h"

namespace tundrel {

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
    SignsAway::Hide(true);
    if (!FarmScene::Instance) return;
    const auto roofs = RoofsOver(FarmScene::Instance->Rooms());
    const RoofRun* roof = MainRoof(roofs);
    const auto camera = engine::Camera::Main();
    if (!roof || !camera) return;
    const float below = m_paper ? m_paper->Height() : m_below > 0 ? m_below : UnitsOf(*camera).y - m_above;
    const float middle = (roof->left + roof->right) / 2, half = std::min(roof->right - roof->left, Widest) / 2;
    ShowAbovePaper({middle - half, roof->bottom - m_floor}, {middle + half, roof->bottom + m_roof}, m_right, below);
}

void RoofAbove::Hidden() { SignsAway::Hide(false); }

}  // namespace tundrel
