#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "engine/ui/rect.h"
#include "engine/ui/text.h"

namespace tundrel {

class Character;

/// Everybody on the farm and where he is. A tap leads the camera there.
class UI_FarmActivityBoard : public engine::Component {
public:
    void OpenCertificate();
    void FitRows();  ///< whole rows, four at most; more scroll

private:
    void Shown() override;
    void ShowRow(std::size_t index, const engine::Shared<Character>& character);
    static void ZoomTo(const engine::Shared<Character>& character);

    std::vector<engine::Ref<engine::Object>> m_activityBoardButtons;
    engine::Ref<engine::Rect> m_rows;
    engine::Ref<engine::Text> m_places;
    engine::Ref<engine::Object> m_activityBoardContentParent, m_row, m_addCertificatesButton;
    BOOST_DESCRIBE_CLASS(UI_FarmActivityBoard, (engine::Component), (), (),
                         (m_rows, m_places, m_activityBoardContentParent, m_row, m_addCertificatesButton))
};

}  // namespace tundrel
