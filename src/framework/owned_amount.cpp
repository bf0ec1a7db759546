#include "framework/owned_amount.h"

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "economy/resources.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "items/inventory.h"
#include "items/kinds/goods.h"

namespace tundrel {

static const engine::KnownType<OwnedAmount> known;

void OwnedAmount::Created() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &OwnedAmount::Refresh);
    Bus::StartListening(EventName::UpdateUI, this, &OwnedAmount::Refresh);
}

void OwnedAmount::Hidden() { m_coming = 0; }

void OwnedAmount::Expect(int coming) {
    constexpr float Latest = 1.5f;  // seconds; other things may take the place of what flies
    m_coming += coming;
    Refresh();
    After(Latest, [this] { Arrive(); });
}

void OwnedAmount::Arrive() {
    constexpr float Seconds = 0.3f;
    const auto show = [](OwnedAmount& counter, int coming) {
        counter.m_coming = coming;
        counter.Refresh();
    };
    engine::Tween::Of(*this, &OwnedAmount::m_coming, show, 0, Seconds).RealTime();
}

void OwnedAmount::Refresh() {
    using Manager = BaseRessourcesManager;
    if (!Manager::Instance) return;
    int amount;
    bool isOpen = true;
    if (const auto* kind = Resource::Of(m_type)) {
        amount = kind->Held();
        isOpen = amount > 0 || kind->Limit() > 0;
    } else if (m_type == Manager::PREMIUMCOINKEY)
        amount = Manager::Instance->PlayerPurse().PremiumCoins;
    else if (const auto counter = engine::Cast<ResourceItem>(Inventory::Instance().GetFirstItem(m_type)))
        amount = int(counter->Level());
    else
        amount = Inventory::Instance().AllElementSize(m_type);
    m_amount->SetText(Manager::RessourceFormating(amount - m_coming));
    for (auto* part : object().Children()) part->SetActive(isOpen);
    const auto place = object().Get<engine::LayoutItem>();
    (place ? *place : object().Add<engine::LayoutItem>()).Ignored = !isOpen;  // it leaves no hole
}

}  // namespace tundrel
