#pragma once

#include <optional>
#include <string>

#include "engine/scene/object.h"
#include "engine/ui/rect.h"

namespace tundrel {

/// The purse on the upper edge of the farm: a counter for each resource that the player can have by now, and how full
/// the storage is. A tap tells more.
class PurseBar : public engine::Component {
public:
    /// Where collected ones fly; none for what isn't counted here.
    std::optional<engine::Vec3> IconPosition(const std::string& resource) const;
    void SetBerryBarState(bool on);          ///< the maps of lands count power berries, too
    void ShowLand(const std::string& name);  ///< its name hangs beside the purse, which makes room; empty: none

private:
    friend struct Counters;
    void Created() override;
    void Shown() override;
    void Refresh();
    void MakeRoom(int counters);
    void Explain(const std::string& resource, const engine::Object& counter) const;

    engine::Ref<engine::Rect> m_banner, m_land;
    engine::Ref<engine::Object> m_coins, m_food, m_wood, m_metal, m_diamonds, m_berries;
    bool m_countsBerries = false;

    BOOST_DESCRIBE_CLASS(PurseBar, (engine::Component), (), (),
                         (m_banner, m_land, m_coins, m_food, m_wood, m_metal, m_diamonds, m_berries))
};

}  // namespace tundrel
