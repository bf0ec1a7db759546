#pragma once

#include "engine/ui/image.h"

namespace tundrel {

/// Tells what the guests of the next bus like.
class BusHintViewer : public engine::Component {
public:
    void SetHint(int state);  ///< 1 fun, 2 conscious, 3 prestige, 4 a boss; -1 and 0 hide it

private:
    void Frame() override;

    int m_state = -1;
    engine::Ref<engine::Object> HintObject;
    engine::Ref<engine::Image> HintImage;

    BOOST_DESCRIBE_CLASS(BusHintViewer, (engine::Component), (), (), (HintObject, HintImage))
};

}  // namespace tundrel
