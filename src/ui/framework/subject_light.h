#pragma once

#include <vector>

#include "engine/ui/image.h"

namespace tundrel {

/// Evening falls over the farm while somebody talks, but for what he talks about: that stands in a soft light.
class SubjectLight : public engine::Component {
public:
    void FallOn(std::vector<engine::Ref<engine::Object>> subjects) { m_subjects = std::move(subjects); }

private:
    void Created() override;
    void LateFrame() override;

    std::vector<engine::Ref<engine::Object>> m_subjects;
    engine::Ref<engine::Image> m_near, m_far;  // two sheets of dusk: the nearer one's hole is larger

    BOOST_DESCRIBE_CLASS(SubjectLight, (engine::Component), (), (), (m_near, m_far))
};

}  // namespace tundrel
