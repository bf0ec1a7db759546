#pragma once

#include "core/event_bus.h"
#include "engine/input/picking.h"
#include "engine/render/sprite_renderer.h"
#include "farm/rooms/types/service_rooms.h"

namespace tundrel {

class Booth;

/// Shows the player's booth as it goes to the next match, with its team round it.
class BoothShowcaseRoom : public UseableRoom {
public:
    void SetGridAndID(::tundrel::GridId grid, RoomId room, const engine::Shared<Building>& buildingData) override;
    bool HasSubupgrades() const override { return CanBeUpgrade(); }

    uint GetUniqueBoothID() const;  ///< of its skin, or else of the booth: guided steps know it by that
    engine::Ref<engine::BoxCollider> ClickCollider;  ///< round the booth alone

    /// The pictures of a booth and of what stands round it; any may be none.
    struct BoothPictures {
        engine::Ref<engine::SpriteRenderer> booth, stage, addon, miniAddon;
    };
    static void ShowBooth(const Booth& booth, const BoothPictures& pictures);

private:
    void InitBooth(const EventArgs& table);

    engine::Ref<engine::SpriteRenderer> m_booth, m_stage, m_addon, m_miniAddon;

    BOOST_DESCRIBE_CLASS(BoothShowcaseRoom, (UseableRoom), (ClickCollider), (),
                         (m_booth, m_stage, m_addon, m_miniAddon))
};

}  // namespace tundrel
