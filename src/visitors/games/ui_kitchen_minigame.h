#pragma once

#include <string>

#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "visitors/games/cuttings_renderer.h"
#include "visitors/games/room_minigame.h"

namespace tundrel {

class Building;

/// Cutting vegetables: the knife follows the finger, and a jar fills up.
class UI_KitchenMinigame : public RoomMinigame {
public:
    UI_KitchenMinigame();
    void initMinigame(const engine::Shared<Building>& kitchen);
    void ClaimFood() { Claim(); }
    int ThingsToCut() const { return m_board->CurrentItems(); }

private:
    void Frame() override;
    int Reward() const override { return createdFoodMax; }

    void ShowFirstCut();
    void HoldKnife(bool isHeld);
    void Slice(engine::Vec2 finger);
    void Watch(engine::Vec2 finger);
    void Cut(CuttableObjects& piece);
    void ShowProgress();

    int TargetCount = 30;
    float PercentageOfRoom = 0.25f;
    int cuttedCount = 0, createdFoodMax = 0;
    bool canSlice = false;
    std::string m_watches;        // the cook: how he stands there
    engine::Vec2 m_lastPoint{0};  // of the finger, in pixels

    engine::Ref<CuttingsRenderer> m_board;
    engine::Ref<engine::Rect> StartArea;
    engine::Ref<engine::Object> Knife, m_restingKnife, m_jar, m_lid, m_cook, m_guest;
    engine::Ref<engine::Text> CuttedText;
    engine::Ref<engine::Image> FilledImage;
    BOOST_DESCRIBE_CLASS(UI_KitchenMinigame, (RoomMinigame), (), (),
                         (TargetCount, PercentageOfRoom, m_board, StartArea, Knife, m_restingKnife, m_jar, m_lid,
                          m_cook, m_guest, CuttedText, FilledImage))
};

}  // namespace tundrel
