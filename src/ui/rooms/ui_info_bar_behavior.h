#pragma once

#include <string>

#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

class GrowingRow;
struct RoomValue;

/// A value of a room, and how far the next upgrade moves it: in numbers, and on a bar where that is to be seen, or else
/// as things that there will be more of.
class UI_InfoBarBehavior : public engine::Component {
public:
    void Show(const RoomValue& value, bool isCrowded = false);
    /// How full something is: "340 / 500".
    void ShowFill(const std::string& icon, const std::string& title, int amount, int most);

private:
    void Fill(float now, float next, float most);

    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Text> m_titleText, m_fillText, m_additionalTitleText;
    engine::Ref<engine::Object> m_bars;
    engine::Ref<engine::ProgressBar> m_fillImage, m_secondFillImage;
    engine::Ref<GrowingRow> m_row;
    BOOST_DESCRIBE_CLASS(UI_InfoBarBehavior, (engine::Component), (), (),
                         (m_icon, m_titleText, m_fillText, m_additionalTitleText, m_bars, m_fillImage,
                          m_secondFillImage, m_row))
};

}  // namespace tundrel
