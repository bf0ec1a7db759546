#include "ui/farm/roof_above.h"

#include <algorithm>

#include "engine/scene/type.h"
#include "farm/scene/farm_scene.h"
#include "ui/farm/beside_sheet.h"
#include "ui/farm/signs_away.h"

namespace tundrel {

static const engine::KnownType<RoofAbove> known;

/// The highest one over the farmhouse.
static const RoofRun* MainRoof(const std::vector<RoofRun>& roofs) {
    const RoofRun* main = nullptr;
    for (const RoofRun& roof : roofs)
        if (!roof.isBarn && (!main || roof.bottom >= main->bottom)) main = &roof;
    return main;
}

void RoofAbove::Shown() {
    SignsAway::Hide(true);
    ShowInAnyShape([self = engine::Ref<RoofAbove>(this)] {
        if (self && self->object().IsActive()) self->LookUp();
    });
}

void RoofAbove::LookUp() const {
    constexpr float Widest = 12, Purse = 66;
    constexpr float MuchSky = 3.2f, TopFloor = 2.1f;  // instead of much sky one sees who works up there
    if (!FarmScene::Instance) return;
    const auto roofs = RoofsOver(FarmScene::Instance->Rooms());
    const RoofRun* roof = MainRoof(roofs);
    const auto camera = engine::Camera::Main();
    if (!roof || !camera) return;
    const engine::Vec2 screen = UnitsOf(*camera);
    const float below = m_lowerPaper ? m_lowerPaper->Height() : m_below > 0 ? m_below : screen.y - m_above;
    const float middle = (roof->left + roof->right) / 2, half = std::min(roof->right - roof->left, Widest) / 2;
    const float seen = 2 * half * (screen.y - below - Purse) / (screen.x - m_right);
    const float floor = seen > MuchSky ? TopFloor : m_floor;
    ShowAbovePaper({middle - half, roof->bottom - floor}, {middle + half, roof->bottom + m_roof}, m_right, below);
}

void RoofAbove::Hidden() { SignsAway::Hide(false); }

}  // namespace tundrel
