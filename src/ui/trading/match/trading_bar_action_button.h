#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace tundrel {

/// One thing that the player can do in a match. It waits until the first guest stands on the mat.
class TradingBarActionButton : public engine::Component {
public:
    void Init(const std::string& itemType);
    void Init(int heroIdx);   ///< the gift of that hero
    void SetUsed();           ///< it stays so until the match ends
    void PremiumExtension();  ///< how many golden megaphones there are

    engine::Button& button() const { return *object().Get<engine::Button>(); }
    bool wasInteractable = false;  ///< before the golden megaphone stopped everything

private:
    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Object> m_used, InactivPanel, ActivPanel;
    engine::Ref<engine::Text> PremiumCount;

    BOOST_DESCRIBE_CLASS(TradingBarActionButton, (engine::Component), (), (),
                         (m_icon, m_used, InactivPanel, ActivPanel, PremiumCount))
};

}  // namespace tundrel
