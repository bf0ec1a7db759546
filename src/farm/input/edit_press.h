#pragma once

#include "engine/ui/image.h"

namespace tundrel {

/// A ring that fills above the finger while it rests on a room: then the farm can be rearranged.
class EditPress : public engine::Component {
public:
    static inline engine::Ref<EditPress> Instance;
    void Show(float held);  ///< 1 is long enough; 0 hides it

private:
    void Created() override { Instance = this; }

    engine::Ref<engine::Object> m_ring;
    engine::Ref<engine::Image> m_held;

    BOOST_DESCRIBE_CLASS(EditPress, (engine::Component), (), (), (m_ring, m_held))
};

}  // namespace tundrel
