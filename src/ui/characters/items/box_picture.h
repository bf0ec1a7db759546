#pragma once

#include <string>

#include "engine/ui/image.h"

namespace tundrel {

/// A box or chest as large as it is opened: its back, its lid and its front, drawn for each type.
class BoxPicture : public engine::Component {
public:
    void Show(const std::string& type);

private:
    engine::Ref<engine::Image> m_back, m_lid, m_front;
    BOOST_DESCRIBE_CLASS(BoxPicture, (engine::Component), (), (), (m_back, m_lid, m_front))
};

}  // namespace tundrel
