#pragma once

#include <string>

#include "engine/scene/component.h"

namespace tundrel {

/// Sits on a stage beside a window over the farm: one of the herd, or of those who work in a room, feels with the
/// player. Where a sheet lies below, somebody stands there already.
class Bystander : public engine::Component {
public:
    void FeelSorry(bool on);

private:
    void Shown() override;

    bool m_isSorry = false;
    std::string m_worksIn;

    BOOST_DESCRIBE_CLASS(Bystander, (engine::Component), (), (), (m_isSorry, m_worksIn))
};

}  // namespace tundrel
