#pragma once

#include <vector>

#include "engine/scene/object.h"
#include "engine/scene/tween.h"
#include "engine/ui/rect.h"
#include "engine/ui/text.h"

namespace tundrel {

/// Ways of the farm that are needed now and then hang on a pennant behind three lines. The lines come with the first of
/// them. A dot tells that something waits there, unless the hammer has one: the farm calls with one voice.
class FarmMenu : public engine::Component {
public:
    void Open();
    void Close();
    void Reveal(const engine::Object& element);  ///< opens if it hangs there: somebody points at it

private:
    void Created() override;
    void Hidden() override;
    void LateFrame() override;
    void MakeWay(int lesson);

    std::vector<engine::Ref<engine::Object>> m_ways, m_badges;
    engine::Ref<engine::Object> m_lines, m_sum, m_first, m_open;
    engine::Ref<engine::Object> m_threeLines, m_close, m_cross;  // one becomes the other where the finger is
    engine::Ref<engine::Rect> m_pennant;
    engine::Ref<engine::Text> m_farmName;
    engine::Tween m_motion;
    BOOST_DESCRIBE_CLASS(FarmMenu, (engine::Component), (), (),
                         (m_ways, m_badges, m_lines, m_sum, m_first, m_open, m_threeLines, m_close, m_cross, m_pennant,
                          m_farmName))
};

}  // namespace tundrel
