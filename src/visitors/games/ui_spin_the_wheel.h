#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/character_stage.h"
#include "visitors/games/lucky_wheel.h"

namespace tundrel {

/// The lucky wheel at the fair: three films a day turn it. What it brings is the player's as soon as the film is over;
/// the wheel only makes him wait for it.
class UI_SpinTheWheel : public UIPanel {
public:
    void StartAdButton();
    void StartWheel();

private:
    void Shown() override;
    void Frame() override;
    void Hidden() override;
    void ResetUIAndRewards();
    void setupRewards();
    engine::Routine Spin(int target);
    void Show(const lucky_wheel::WheelPart& part);

    std::vector<lucky_wheel::WheelPart> m_layout;
    std::vector<engine::Shared<Item>> m_unseen;  // won, but not shown yet
    int m_lamp = 0;

    engine::Ref<engine::Object> m_wheel, m_hen, CloseButton, StartButton, m_prize, m_feast;
    std::vector<engine::Ref<engine::Image>> wheelParts;  // the things on them
    engine::Ref<engine::Image> m_prizeFrame, m_prizeIcon;
    engine::Ref<engine::Text> m_prizeAmount, SpinCountText;
    engine::Ref<engine::Button> m_go;
    engine::Ref<AlpacaUIRendererBehavior> m_guest;
    BOOST_DESCRIBE_CLASS(UI_SpinTheWheel, (UIPanel), (), (),
                         (m_wheel, m_hen, CloseButton, StartButton, m_prize, m_feast, wheelParts, m_prizeFrame,
                          m_prizeIcon, m_prizeAmount, SpinCountText, m_go, m_guest))
};

}  // namespace tundrel
