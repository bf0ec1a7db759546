#pragma once

#include "engine/ui/text.h"

namespace tundrel {

/// On the farm: on how many hikes something waits to be picked up.
class HikeIndicator : public engine::Component {
private:
    void Created() override;
    void Shown() override { UpdateIndicator(); }
    void UpdateIndicator();

    engine::Ref<engine::Text> m_indicatorText;
    engine::Ref<engine::Object> m_indicatorImage;

    BOOST_DESCRIBE_CLASS(HikeIndicator, (engine::Component), (), (), (m_indicatorText, m_indicatorImage))
};

}  // namespace tundrel
