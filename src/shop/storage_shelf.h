#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "engine/scene/tween.h"
#include "engine/ui/rect.h"

namespace tundrel {

/// The boards of a storage, filled from below: ten places, each a tenth of what fits in. As long as nothing stands on
/// the highest board, somebody with feathers lives there.
class StorageShelf : public engine::Component {
public:
    void Show(float share);  ///< what has come since falls onto its place

private:
    void Created() override;
    void Hidden() override { m_seen = -1; }
    void LateFrame() override;
    void Arrange();
    bool IsTopFree(int things) const;
    void ShowTenant(bool isThere);

    int m_rows = 2;
    int m_seen = -1;  // things on it; none while it is closed
    engine::Vec2 m_size{0};
    std::vector<engine::Ref<engine::Object>> m_things, m_boards;
    engine::Tween m_flight;  // of the tenant
    float m_perch = 0;       // where it sits
    engine::Ref<engine::Object> m_icon, m_board, m_tenant;

    BOOST_DESCRIBE_CLASS(StorageShelf, (engine::Component), (), (), (m_icon, m_board, m_tenant))
};

}  // namespace tundrel
