#pragma once

#include "data/enums.h"
#include "engine/ui/image.h"

namespace tundrel {

/// Says what the guests of a mission like.
class UI_TrendIconButton : public engine::Component {
public:
    void init(CustomerTrend trend);

private:
    engine::Ref<engine::Image> m_image;

    BOOST_DESCRIBE_CLASS(UI_TrendIconButton, (engine::Component), (), (), (m_image))
};

}  // namespace tundrel
