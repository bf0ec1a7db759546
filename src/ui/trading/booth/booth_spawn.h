#pragma once

#include "core/event_bus.h"
#include "engine/ui/image.h"

namespace tundrel {

struct BoothTable;

/// A booth with all its pieces, as it stands at the market.
class BoothSpawn : public engine::Component {
public:
    void Show(const BoothTable& table, bool isGolden);

private:
    void Created() override;
    void InitBooth(const EventArgs& args);

    engine::Ref<engine::Object> m_stand, m_shine;
    engine::Ref<engine::Image> m_wall, m_frame, m_counter, m_cloth, m_roof, m_stage, m_addon, m_miniAddon;

    BOOST_DESCRIBE_CLASS(BoothSpawn, (engine::Component), (), (),
                         (m_stand, m_shine, m_wall, m_frame, m_counter, m_cloth, m_roof, m_stage, m_addon, m_miniAddon))
};

}  // namespace tundrel
