#pragma once

#include <string>

#include "engine/scene/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace tundrel {

/// One thing that the player can do in a match. It waits until the first guest is in the light.
class TradingBarActionButton : public engine::Component {
public:
    void Init(const std::string& itemType);
    void Init(int heroIdx);   ///< the gift of that hero
    void PremiumExtension();  ///< how many golden megaphones there are
    void Call(bool on);       ///< it would help just now
    const std::string& Trick() const { return m_trick; }

    engine::Button& button() const { return *object().Get<engine::Button>(); }
    bool wasInteractable = false;  ///< before the golden megaphone stopped everything

private:
    void Frame() override;
    void Write(const std::string& name);

    std::string m_trick;
    std::string m_name;  // while it calls, "Now!" stands there
    bool m_isCalling = false;
    engine::Tween m_hops;
    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::Object> m_body, m_call, m_word, InactivPanel, ActivPanel;
    engine::Ref<engine::Text> PremiumCount;

    BOOST_DESCRIBE_CLASS(TradingBarActionButton, (engine::Component), (), (),
                         (m_icon, m_body, m_call, m_word, InactivPanel, ActivPanel, PremiumCount))
};

}  // namespace tundrel
