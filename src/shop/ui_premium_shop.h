#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui_panel.h"
#include "shop/shop_gates.h"
#include "shop/ui_shop_layer_group.h"
#include "ui/characters/widgets/character_stage.h"

namespace tundrel {

class EventArgs;

/// The diamond shop: one long shelf, on which tabs lead from part to part. `OpenPremiumShop` opens it.
class UI_PremiumShop : public UIPanel {
public:
    static inline engine::Ref<UI_PremiumShop> Instance;

    void InitShop(const EventArgs& args);  ///< the layers that are shown, and where the player came from
    void ScrollToLayer(ShopLayer layer);
    void LeadToDiamonds();  ///< for who has too few; without a store he hears that it is closed

    const PremiumShopSave& Gates() const { return premiumShopSave; }
    void Refresh();               ///< the player owns something else now
    void SetBlockState(bool on);  ///< while he pays, nothing else can be tapped
    std::optional<engine::Vec3> CounterOf(const std::string& type) const;  ///< where such things fly

private:
    void Created() override;
    void Shown() override;
    void Hidden() override;
    void Frame() override;

    void Open(UI_ShopLayerGroup& group);
    void ShuffleGroups();
    void FillWindow();
    bool IsPart(const engine::Object& object) const;
    const engine::Object& PartOf(const UI_ShopLayerGroup& group) const;
    void ShowTimes();
    void ShowTabs();
    void ScrollTo(float along);
    void FollowFinger();
    void ComeToRest();
    const engine::Object* PartInSight() const;
    std::pair<float, float> Reach(const engine::Object& part) const;
    void ChooseTab(const engine::Object& part);
    void ShowGuest();
    std::vector<engine::Ref<UI_ShopLayerGroup>> ActiveGroups() const;

    PremiumShopSave premiumShopSave;
    std::int64_t m_shownSecond = 0;
    engine::Tween m_scrollroutine;
    bool m_isChoosing = false;  // a tab follows the shelf, and not the other way round

    std::vector<engine::Ref<UI_ShopLayerGroup>> uI_ShopLayerGroups;  // in their fixed order
    std::vector<engine::Ref<engine::Object>> m_parts;                // of the shelf, one for each tab
    std::vector<engine::Ref<engine::Toggle>> m_tabs;                 // of the layers in `tabLayers`
    engine::Ref<engine::ScrollView> m_shelf;
    engine::Ref<engine::Object> EmptyObject, UI_premiumBlockingFrame, saleTimePanel, Berry_Bar, m_guest;
    engine::Ref<engine::Text> saleTimerText;

    BOOST_DESCRIBE_CLASS(UI_PremiumShop, (UIPanel), (), (),
                         (uI_ShopLayerGroups, m_parts, m_tabs, m_shelf, EmptyObject, UI_premiumBlockingFrame,
                          saleTimePanel, Berry_Bar, m_guest, saleTimerText))
};

}  // namespace tundrel
