#include "framework/cutout_hint_option.h"

#include <optional>
#include <unordered_map>

namespace tundrel {

using engine::Vec2;

namespace {

/// What a preset writes; the rest stays as the caller wants it.
struct Preset {
    std::optional<Vec2> rect;
    std::optional<float> radius;
    std::optional<Vec2> offset, arrowOffset;
};

const std::unordered_map<PresettedSetting, Preset> presets{
    {PresettedSetting::BuildingCardRect,
     {.rect = {{0.21f, 0.275f}}, .offset = {{0.006f, 0}}, .arrowOffset = {{0, 0.2f}}}},
    {PresettedSetting::BuildingCategory,
     {.rect = {{0.5f, 0.06f}}, .offset = {{-0.141875f, 0.004f}}, .arrowOffset = {{0, 0}}}},
    {PresettedSetting::StandardCircleCutout, {.radius = 0.13f}},
    {PresettedSetting::BiggerCircleCutout, {.radius = 0.25f}},
    {PresettedSetting::QuestElement, {.rect = {{0.41f, 0.16f}}, .arrowOffset = {{0, 0.45f}}}},
    {PresettedSetting::QuestDescription, {.rect = {{0.22f, 0.18f}}, .offset = {{0, -0.04f}}}},
    {PresettedSetting::ProductRecipieRect, {.rect = {{0.25f, 0.31f}}, .arrowOffset = {{0, -2.1f}}}},
    {PresettedSetting::StandardButton, {.rect = {{0.13f, 0.06f}}}},
    {PresettedSetting::AuctionPreview,
     {.rect = {{0.61f, 0.36f}}, .offset = {{0.166875f, 0.1285f}}, .arrowOffset = {{0, 1.4f}}}},
    {PresettedSetting::BonusStatCutout, {.rect = {{0.2f, 0.03f}}}},
    {PresettedSetting::SmallerUIButton, {.rect = {{0.09f, 0.05f}}}},
    {PresettedSetting::TrendCutout, {.rect = {{0.29f, 0.04f}}, .offset = {{0, 0.0289f}}}},
    {PresettedSetting::TradingPlayerBar, {.rect = {{0.27f, 0.02f}}}},
    {PresettedSetting::HQUpgradeDetails, {.rect = {{0.56f, 0.17f}}, .offset = {{0, 0.017f}}}},
    {PresettedSetting::TradingPowerCutout, {.rect = {{0.56f, 0.24f}}, .offset = {{0, 0}}}},
    {PresettedSetting::AlpacaCircleCutout, {.radius = 0.16f, .offset = {{0, 0.02f}}}},
    {PresettedSetting::AlpacaGroup, {.radius = 0.4f}},
    {PresettedSetting::SmallerButtonAndBonusStat,
     {.rect = {{0.26f, 0.28f}}, .offset = {{0.008f, 0.105f}}, .arrowOffset = {{0, -1.08f}}}},
    {PresettedSetting::TrackingQuestButton, {.rect = {{0.2f, 0.06f}}, .offset = {{0.0118f, 0}}}},
    {PresettedSetting::QuestAndTracking, {.rect = {{0.3f, 0.066f}}, .offset = {{-0.01f, 0}}}},
    {PresettedSetting::RenameHQFrame, {.rect = {{0.39f, 0.09f}}, .offset = {{0, 0}}}},
    {PresettedSetting::SkinningCategory, {.rect = {{0.15f, 0.06f}}, .offset = {{0, -0.004f}}}},
    {PresettedSetting::QuallityStat, {.rect = {{0.22f, 0.04f}}}},
    {PresettedSetting::PremiumSpecificBuy,
     {.rect = {{0.34f, 0.42f}}, .offset = {{0, 0.13375f}}, .arrowOffset = {{0, -1.6f}}}},
    {PresettedSetting::LootboxFrame, {.radius = 0.44f, .offset = {{0, -0.07f}}, .arrowOffset = {{1.94f, -1.7f}}}},
    {PresettedSetting::BoothSetupCutout, {.radius = 0.41f, .offset = {{0, 0}}}},
    {PresettedSetting::PowerCutout, {.radius = 0.17f, .offset = {{0, 0.03f}}}},
    {PresettedSetting::StartButtonCircleCutout, {.radius = 0.18f, .arrowOffset = {{0, -0.4f}}}},
    {PresettedSetting::RecipieStep, {.radius = 0.23f, .offset = {{-0.0766875f, 0.161875f}}}}};

}  // namespace

void CutoutHintOption::SetupPresettedValues() {
    using enum tundrel::PresettedSetting;
    if (PresettedSetting == CircleUnifromCutout) UseRectForm = false;
    if (PresettedSetting == ArrowFromTheRight) HintArrowDirection = tundrel::HintArrowDirection::right;
    const auto found = presets.find(PresettedSetting);
    if (found == presets.end()) return;
    const Preset& preset = found->second;
    UseRectForm = preset.rect.has_value();
    RectSize = preset.rect.value_or(RectSize);
    CircleRadius = preset.radius.value_or(CircleRadius);
    PositionOffset = preset.offset.value_or(PositionOffset);
    ArrowPositionOffset = preset.arrowOffset.value_or(ArrowPositionOffset);
    if (PresettedSetting != QuestElement) return;
    HintArrowDirection = tundrel::HintArrowDirection::Bottom;
    SpecificArrowID = 1;
}

}  // namespace tundrel
