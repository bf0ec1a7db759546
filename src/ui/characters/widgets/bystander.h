#pragma once

#include <string>

#include "engine/scene/component.h"

namespace tundrel {

/// Sits on a stage over the farm, beside a window or above the edge of a list: one of the herd, or of those who work in
/// a room, feels with the player. Where a sheet lies below a window, somebody stands there already.
class Bystander : public engine::Component {
public:
    void FeelSorry(bool on);
    int Who() const { return m_who; }

private:
    void Shown() override;

    int m_who = 0;          // of the herd
    std::string m_besides;  // the name of one who doesn't count: he is there already
    bool m_isSorry = false, m_standsInSheet = false;
    std::string m_worksIn;

    BOOST_DESCRIBE_CLASS(Bystander, (engine::Component), (), (),
                         (m_who, m_besides, m_isSorry, m_standsInSheet, m_worksIn))
};

}  // namespace tundrel
