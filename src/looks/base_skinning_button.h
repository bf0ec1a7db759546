#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace tundrel {

/// A look for one part of the farm. Its screen says whether it is owned, and what it costs.
class BaseSkinningButton : public engine::Component {
public:
    enum State { NotOwned, Owned, Selected };
    void InitIcon(const std::string& category, const std::string& skin);
    void SetState(int state);

    std::string m_category, m_skin;
    engine::Ref<engine::Object> OwnedIcon, m_skinCost;
    engine::Ref<engine::Button> PressableButton;

private:
    engine::Ref<engine::Image> IconImage;
    engine::Ref<engine::Object> BaseBGImage, SelectedBGImage;
    BOOST_DESCRIBE_CLASS(BaseSkinningButton, (engine::Component), (OwnedIcon, m_skinCost, PressableButton), (),
                         (IconImage, BaseBGImage, SelectedBGImage))
};

/// A part of the farm that has looks of its own. Chosen, it is shown.
class BaseSkinningCategory : public engine::Component {
public:
    void SelectCategory(bool select);
    void switchCameraPosition() const;                  ///< shows it whole above the papers, until they are gone
    static void ShowPart(const std::string& category);  ///< leads the player's view there
    const std::string& Category() const { return m_category; }

private:
    std::string m_category;
    engine::Ref<engine::Object> SelectedBGImage, DeselectedBGImage;
    BOOST_DESCRIBE_CLASS(BaseSkinningCategory, (engine::Component), (), (),
                         (m_category, SelectedBGImage, DeselectedBGImage))
};

}  // namespace tundrel
