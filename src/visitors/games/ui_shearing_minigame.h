#pragma once

#include <optional>

#include "engine/base/shared.h"
#include "visitors/games/fleece.h"
#include "visitors/games/room_minigame.h"
#include "visitors/games/shearing_renderer.h"

namespace tundrel {

/// A part of the alpaca that wool grows on; its rectangle lies on the picture.
class ColliderPartElement : public engine::Component {
public:
    float PartPercentage = 0;  // all of them together are 100
    float TargetMovement = 100;

    BOOST_DESCRIBE_CLASS(ColliderPartElement, (engine::Component), (PartPercentage, TargetMovement), (), ())
};

/// Shearing: the mower follows the finger, and the wool flies into the basket.
class UI_ShearingMinigame : public RoomMinigame {
public:
    UI_ShearingMinigame();
    void initMinigame(const engine::Shared<Alpaca>& alpaca);
    void ClaimShearedWool() { Claim(); }
    void CloseAndClaimPanel() { ScreenCancel(); }

private:
    void Frame() override;
    void Hidden() override;
    int Reward() const override { return shearedWoolMax; }
    int Pay(int amount) override;

    void Drive(engine::Vec2 finger);
    void Steer(engine::Vec2 way);
    void Park();
    void Hum(bool touchesWool);
    void ThrowWool(float way);
    void ShowProgress();

    float brushSize = 37;
    int shearedWoolMax = 0;
    bool canShear = false;
    engine::Shared<Alpaca> m_alpaca;
    std::optional<Fleece> m_fleece;
    std::optional<engine::Vec2> m_lastPoint;  // of the finger, in pixels
    engine::Vec2 m_heading{-1, 0};
    float m_unthrown = 0;  // way over wool since the last flake
    float m_inWool = 0;    // seconds until the mower sounds empty

    engine::Ref<ShearingRenderer> m_renderer;
    engine::Ref<engine::Rect> ImageRect, StartArea, Shearmaschine, m_machineHome, m_mirror;
    engine::Ref<engine::Object> m_basket, m_flake, m_light;
    engine::Ref<engine::Image> m_air;          // the wall's colour
    engine::Ref<engine::Rect> FilledShearing;  // the wool rises in the basket
    engine::Ref<engine::Text> PercentageText;
    BOOST_DESCRIBE_CLASS(UI_ShearingMinigame, (RoomMinigame), (), (),
                         (brushSize, m_renderer, ImageRect, StartArea, Shearmaschine, m_machineHome, m_basket, m_flake,
                          m_light, m_air, m_mirror, FilledShearing, PercentageText))
};

}  // namespace tundrel
