#pragma once

#include <optional>
#include <vector>

#include "engine/ui/image.h"

namespace tundrel {

/// Evening falls over the farm while somebody talks, but for what he talks about: that stands in a soft light.
class SubjectLight : public engine::Component {
public:
    void FallOn(std::vector<engine::Ref<engine::Object>> subjects);
    void FallOn(engine::Vec3 middle, engine::Vec2 size);  ///< a part of the farm

private:
    void Created() override;
    void LateFrame() override;

    std::optional<engine::Box> Lit() const;

    std::vector<engine::Ref<engine::Object>> m_subjects;
    engine::Vec3 m_middle{0};
    engine::Vec2 m_size{0};
    engine::Color m_dusk;
    double m_since = 0;                        // it fell on them
    engine::Ref<engine::Image> m_near, m_far;  // two sheets of dusk: the nearer one's hole is larger

    BOOST_DESCRIBE_CLASS(SubjectLight, (engine::Component), (), (), (m_near, m_far))
};

}  // namespace tundrel
