/*
 * Shows the icon of a customer trend; for NoSpecial the image keeps the sprite it had.
 */
#include "ui/trading/ui_trend_icon_button.h"

#include "data/trends.h"
#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<UI_TrendIconButton> known("UI_TrendIconButton");

void UI_TrendIconButton::init(CustomerTrend trend) {
    if (trend != CustomerTrend::NoSpecial) m_image->SetSprite(Trend::Of(trend).icon);
}

}  // namespace tundrel
