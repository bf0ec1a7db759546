#pragma once

#include <string>
#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "visitors/games/room_minigame.h"

namespace tundrel {

class Building;
class FarmProduct;

/// Packing parcels: the box shows what it wants, and a finger brings it from one of three mats.
class UI_OnlineShopMinigame : public RoomMinigame {
public:
    UI_OnlineShopMinigame();
    void initMinigame(const engine::Shared<Building>& shop);
    void ClaimGold() { Claim(); }

private:
    void Frame() override;
    int Reward() const override { return goldRewardPerBox * BoxAmount; }

    void ShowFirstParcel();
    void InviteHelpers(const Building& shop);
    void ShowProduct(int index, const std::string& type);
    void AskFor(int index);
    void SkinBox();
    void SelectProduct(int index);
    void DragProduct();
    void Drop();
    void FloatHome(int index);
    void Pack();
    void Refuse();
    void ShowBox(const char* state);
    engine::Routine NewOrderSequence();

    static constexpr float maxUpdateDelay = 1.5f;  // a box stands there at least so long

    int BoxAmount = 5;
    float PercentageOfRoom = 0.5f;
    int goldRewardPerBox = 0, currentBox = 0;
    int requiredProduct = 1, dragIdx = -1;
    float updateDelay = 0;
    bool m_isOnTransmission = false;  // the next order is on its way
    bool m_isAsking = false;          // the label shows what lies on the mat
    engine::Vec2 m_boxPlace{0};
    std::vector<engine::Shared<FarmProduct>> m_offered;  // on the mats

    std::vector<engine::Ref<engine::Rect>> Products;
    std::vector<engine::Ref<engine::Image>> m_things;
    std::vector<engine::Ref<engine::Image>> m_parcels;  // on the cart
    engine::Ref<engine::Image> copyToMove, IconOnBox;
    engine::Ref<engine::Rect> DroppTargetArea, m_box;
    engine::Ref<engine::Object> m_light, m_cart, m_seller, m_puller;
    engine::Ref<engine::Text> ProgressText, m_gain;
    BOOST_DESCRIBE_CLASS(UI_OnlineShopMinigame, (RoomMinigame), (), (),
                         (BoxAmount, PercentageOfRoom, Products, m_things, m_parcels, copyToMove, IconOnBox,
                          DroppTargetArea, m_box, m_light, m_cart, m_seller, m_puller, ProgressText, m_gain))
};

}  // namespace tundrel
