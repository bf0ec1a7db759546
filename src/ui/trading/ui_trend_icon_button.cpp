#include "ui/trading/ui_trend_icon_button.h"

#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<UI_TrendIconButton> known("UI_TrendIconButton");

const char* UI_TrendIconButton::NameOf(CustomerTrend trend) {
    constexpr const char* Names[] = {"", "Entertainment", "Prestige", "Conscious", "Boss"};
    return Names[int(trend)];
}

std::string UI_TrendIconButton::IconOf(CustomerTrend trend) {
    if (trend == CustomerTrend::Boss) return "gift-boss";
    return std::string("stat-") + NameOf(trend) + "Attraction";
}

void UI_TrendIconButton::init(CustomerTrend trend) {
    if (trend != CustomerTrend::NoSpecial) m_image->SetSprite(IconOf(trend));
}

}  // namespace tundrel
