#include "ui/farm/purse_bar.h"

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/text.h"

namespace tundrel {

using namespace engine;

static const KnownType<PurseBar> known("PurseBar");

void PurseBar::Created() {
    KVREventManager::StartListening(EventName::UpdateResourceUI, this, &PurseBar::Refresh);
    Refresh();
}

void PurseBar::Shown() {
    Tween::KillAll(*m_banner);
    m_banner->SetPosition({0, 70});
    Tween::Move(*m_banner, Vec2(0), 0.45f).Ease(Ease::OutBack);
}

void PurseBar::Refresh() {
    if (!BaseRessourcesManager::Instance) return;
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    const int shown = Show(*m_coins, purse.AlpacaCoins, true) + Show(*m_food, purse.Food, true) +
                      Show(*m_wood, purse.Wood, purse.GetWoodLimit() > 0) +
                      Show(*m_metal, purse.Metal, purse.GetMetalLimit() > 0) +
                      Show(*m_diamonds, purse.PremiumCoins, true);
    m_banner->SetWidth(float(shown) * 164 + 44);
}

std::optional<Vec3> PurseBar::IconPosition(const std::string& resource) const {
    using Purse = BaseRessourcesManager;
    const std::pair<const char*, Ref<Object>> counters[] = {{Purse::ALPACACOINKEY, m_coins},
                                                            {Purse::FOODKEY, m_food},
                                                            {Purse::WOODKEY, m_wood},
                                                            {Purse::METALKEY, m_metal},
                                                            {Purse::PREMIUMCOINKEY, m_diamonds}};
    for (const auto& [key, counter] : counters)
        if (key == resource) return counter->Find("Icon")->WorldPosition();
    return std::nullopt;
}

bool PurseBar::Show(Object& counter, int amount, bool isOpen) {
    counter.SetActive(isOpen);
    if (!isOpen) return false;
    const auto text = counter.GetInChildren<Text>(true);
    const std::string now = BaseRessourcesManager::RessourceFormating(amount);
    if (text->GetText() == now) return true;
    if (!text->GetText().empty())
        Tween::Sequence().Append(Tween::Scale(counter, 1.12f, 0.08f)).Append(Tween::Scale(counter, 1, 0.16f));
    text->SetText(now);
    return true;
}

}  // namespace tundrel
