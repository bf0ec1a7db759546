#pragma once

#include "engine/ui/rect.h"

namespace tundrel {

/// On which side of what it points at an arrow stands.
enum class HintArrowDirection { Top, Bottom, left, right, UpperRight, UpperLeft };

/// Ready-made forms of the light, for what lessons and hints point at most often.
enum class PresettedSetting {
    UseManuelValue,
    BuildingCardRect,
    BuildingCategory,
    StandardCircleCutout,
    BiggerCircleCutout,
    QuestElement,
    QuestDescription,
    ProductRecipieRect,
    StandardButton,
    AuctionPreview,
    BonusStatCutout,
    SmallerUIButton,
    TrendCutout,
    TradingPlayerBar,
    HQUpgradeDetails,
    TradingPowerCutout,
    AlpacaCircleCutout,
    AlpacaGroup,
    CircleUnifromCutout,
    SmallerButtonAndBonusStat,
    TrackingQuestButton,
    QuestAndTracking,
    RenameHQFrame,
    SkinningCategory,
    QuallityStat,
    PremiumSpecificBuy,
    LootboxFrame,
    BoothSetupCutout,
    PowerCutout,
    StartButtonCircleCutout,
    RecipieStep,
    ArrowFromTheRight
};

/// What the overlay points at, and how: the farm goes dark but for the light on the target, and an arrow or a finger
/// shows what to tap.
///
///     CutoutHintOption hint;
///     hint.RectTransform = buildButton;
///     Bus::TriggerEventGeneric(EventName::SetTutorialUIHint, {EventArgSpec(hint, {.valueBool = true})});
///
/// Sizes and offsets count in widths of the screen.
struct CutoutHintOption {
    engine::Ref<engine::Rect> RectTransform;                   ///< what the light falls on
    engine::Ref<engine::Rect> Rect2Transform, Rect3Transform;  ///< have arrows of their own
    tundrel::PresettedSetting PresettedSetting{};              ///< written over the fields below when it is shown
    engine::Vec2 PositionOffset{0}, ArrowPositionOffset{0};
    bool UseRectForm = false;
    engine::Vec2 RectSize{0};
    float CircleRadius = 0;
    bool DisableUIHintArrow = false;  ///< only light, which then stays while somebody talks
    bool DisableUIHintCutout = false;
    bool StrongDarkerBackground = false;
    int SpecificArrowID = -1;  ///< 0 to 2: only the arrow of that target
    engine::Vec3 ArrowScale{0.6f};
    tundrel::HintArrowDirection HintArrowDirection{};
    bool UseFinger = false;  ///< a finger taps in place of the arrow: for the first time that something is tapped

    void SetupPresettedValues();
};

}  // namespace tundrel
