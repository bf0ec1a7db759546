#pragma once

#include <vector>

#include "data/combat_stat.h"
#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

class Alpaca;

namespace talent_show {

/// The charm that counts most; StatType::None when there is none above 0. Of equal ones it is the first.
CombatStat StrongestCharm(const std::vector<CombatStat>& stats, CombatStat before = {});

}  // namespace talent_show

/// What matters of somebody before a show: his power, his charm, his skills, and what his outfit adds.
class TalentSummary : public engine::Component {
public:
    void Show(const engine::Shared<Alpaca>& alpaca);

private:
    static void ShowCharm(engine::Object& panel, engine::Image& icon, engine::Text& text, const CombatStat& charm);

    engine::Ref<engine::Text> NameText, PowerText, m_levelText, m_woolText, AlpacaTrendText, AccessoryTrendText,
        m_charmWords;
    engine::Ref<engine::Image> AlpacaTrendIcon, AccessoryTrendIcon, AccessoryIcon;
    engine::Ref<engine::Object> AlpacaTrendPanel, AccessoryTrendPanel;
    BOOST_DESCRIBE_CLASS(TalentSummary, (engine::Component), (), (),
                         (NameText, PowerText, m_levelText, m_woolText, AlpacaTrendText, AccessoryTrendText,
                          AlpacaTrendIcon, AccessoryTrendIcon, AccessoryIcon, AlpacaTrendPanel, AccessoryTrendPanel,
                          m_charmWords))
};

}  // namespace tundrel
