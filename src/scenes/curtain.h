#pragma once

#include "engine/scene/object.h"

namespace tundrel {

/// A stage's curtain, shut when it is shown. Halves `Left` and `Right` are gathered to the sides.
class Curtain : public engine::Component {
public:
    static constexpr float OpenSeconds = 0.9f, CloseSeconds = 0.4f;
    void Open(float gathered = 0.16f);  ///< this share of each half stays in sight
    void Close();                       ///< comes from the sides

private:
    void Hidden() override;
    engine::Ref<engine::Object> m_left, m_right;
    BOOST_DESCRIBE_CLASS(Curtain, (engine::Component), (), (), (m_left, m_right))
};

}  // namespace tundrel
