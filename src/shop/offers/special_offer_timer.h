#pragma once

#include <cstdint>

#include "engine/ui/text.h"

namespace tundrel {

/// How long the golden booth stays, on the button that leads to the offers. With the last offer the button goes.
class SpecialOfferTimer : public engine::Component {
private:
    void Shown() override { Update(); }
    void Frame() override;
    void Update();

    float m_tick = 0;
    std::int64_t lastUpdate = 0;  // seconds that were left then
    engine::Ref<engine::Text> Timer;
    engine::Ref<engine::Object> ParentToDeactivate;

    BOOST_DESCRIBE_CLASS(SpecialOfferTimer, (engine::Component), (), (), (Timer, ParentToDeactivate))
};

}  // namespace tundrel
