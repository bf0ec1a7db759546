#pragma once

#include <optional>
#include <string>

#include "engine/scene/object.h"
#include "engine/ui/rect.h"

namespace tundrel {

/// The purse in the sky of the farm says one number: the coins. It opens for those of everything else while they change
/// or are touched, when something has a price, and when a lesson points into it. A line below each thing tells how full
/// the storage is.
class PurseBar : public engine::Component {
public:
    static constexpr float MakesWay = 0.12f;  ///< seconds, for the menu's paper, which falls where it hangs

    /// Where collected ones fly; none for what isn't counted here. The purse stays as it is until they arrive.
    std::optional<engine::Vec3> IconPosition(const std::string& resource);
    void Give(const std::string& resource);  ///< under what arrives there
    void SetBerryBarState(bool on);          ///< the maps of lands count power berries, too
    void ShowLand(const std::string& name);  ///< its name hangs in the other corner; empty: none

private:
    friend struct Counters;
    void Created() override;
    void Shown() override;
    void Frame() override;
    void Refresh();
    bool HasReasonToOpen() const;
    void StayOpen();
    float RoomFor(float fromRight) const;
    void Arrange(float open);
    void Explain(const std::string& resource, const engine::Object& counter);

    engine::Ref<engine::Rect> m_banner, m_land, m_sun;
    engine::Ref<engine::Object> m_coins, m_food, m_wood, m_metal, m_berries, m_diamonds;
    engine::Ref<engine::Object> m_shop, m_menu;  // the purse's end leads into the shop; the open menu takes its place
    bool m_countsBerries = false;
    float m_open = 0;       // 0: coins only, 1: every number
    float m_openFor = 0;    // seconds
    float m_aside = 0;      // 1: beside the menu
    float m_sinceMenu = 1;  // seconds
    float m_widest = 0;     // when open
    float m_room = 0;       // for it, when it was arranged
    bool m_leadsToShop = false;
    bool m_isNew = true;  // its first numbers are no change

    BOOST_DESCRIBE_CLASS(PurseBar, (engine::Component), (), (),
                         (m_banner, m_land, m_sun, m_coins, m_food, m_wood, m_metal, m_berries, m_diamonds, m_shop,
                          m_menu))
};

}  // namespace tundrel
