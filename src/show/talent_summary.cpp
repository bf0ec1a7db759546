#include "show/talent_summary.h"

#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "scenes/item_factory.h"
#include "scenes/views/item_ui_element.h"
#include "show/show_rules.h"

namespace tundrel {

static const engine::KnownType<TalentSummary> known;

CombatStat talent_show::StrongestCharm(const std::vector<CombatStat>& stats, CombatStat best) {
    for (const auto& stat : stats)
        if (CombatStatContainer::GetStatCategory(stat.Key) == StatCategory::Trend && stat.Value > best.Value)
            best = stat;
    return best;
}

void TalentSummary::Show(const engine::Shared<Alpaca>& alpaca) {
    using namespace talent_show;
    const auto talents = TalentsOf(*alpaca);
    const auto write = [&](const engine::Ref<engine::Text>& text, Talent talent) {
        if (text) text->SetText(BaseRessourcesManager::RessourceFormating(std::max(0, talents[std::size_t(talent)])));
    };
    NameText->SetText(alpaca->Name);
    write(PowerText, Talent::Power);
    write(m_levelText, Talent::Level);
    write(m_woolText, Talent::Wool);
    const CombatStat charm = StrongestCharm(alpaca->CombatStats());
    ShowCharm(*AlpacaTrendPanel, *AlpacaTrendIcon, *AlpacaTrendText, charm);
    if (m_charmWords && charm.Key != StatType::None) m_charmWords->SetText(LocaHelper::GetStatName(NameOf(charm.Key)));
    if (!AccessoryTrendPanel) return;  // a card that says only what counts most
    CombatStat worn;
    for (const auto& item : alpaca->GetEquippedItem()) {
        worn = StrongestCharm(engine::Cast<AlpacaAccessoirieItem>(item)->CombatStats(), worn);
        ItemFactory::Instance->SetSpriteFromIcon(
            item, this, [this](ItemUIElement& icon) { AccessoryIcon->SetSprite(icon.LoadedMemberSprite); });
    }
    ShowCharm(*AccessoryTrendPanel, *AccessoryTrendIcon, *AccessoryTrendText, worn);
}

void TalentSummary::ShowCharm(engine::Object& panel, engine::Image& icon, engine::Text& text, const CombatStat& charm) {
    const bool isThere = charm.Key != StatType::None;
    panel.SetActive(isThere);
    if (!isThere) return;
    icon.SetSprite("stat-" + NameOf(charm.Key));
    text.SetText(std::to_string(charm.Value));
}

}  // namespace tundrel
