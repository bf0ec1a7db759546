#pragma once

#include "engine/ui/text.h"
#include "ui/characters/widgets/moment.h"

namespace tundrel {

class OfficeNews;

/// The office has grown: its star counts on, and everything that is possible now comes out of it. Then the farm shows
/// where that happened.
class UI_OfficeUpgradeRewardPanel : public Moment {
public:
    void init();
    void onCloseButtonClick() { ScreenCancel(); }

private:
    void Hidden() override;
    engine::Routine Grow(uint level);

    engine::Ref<OfficeNews> m_news;
    engine::Ref<engine::Text> m_level;
    engine::Ref<engine::Image> m_flash;
    engine::Ref<engine::Object> m_star, m_burst, m_rain, m_letter, m_closeButton;
    BOOST_DESCRIBE_CLASS(UI_OfficeUpgradeRewardPanel, (Moment), (), (),
                         (m_news, m_level, m_flash, m_star, m_burst, m_rain, m_letter, m_closeButton))
};

}  // namespace tundrel
