#include "shop/supply_shelf.h"

#include <algorithm>

#include "core/event_bus.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "shop/storage_fill.h"
#include "shop/storage_shelf.h"

namespace tundrel {

using namespace engine;
using Manager = BaseRessourcesManager;

static const KnownType<SupplyCard> knownCard;
static const KnownType<SupplyShelf> knownShelf;

namespace {
constexpr auto Honey = Color::Hex(0xF2AE3D), Meadow = Color::Hex(0x93B552), Butter = Color::Hex(0xF8D077),
               Teal = Color::Hex(0x17898B), Milk = Color::Hex(0xFFF9EE), Cocoa = Color::Hex(0x5B3129);
}

// --- One of them

void SupplyCard::Created() { Bus::StartListening(EventName::UpdateResourceUI, this, &SupplyCard::Refresh); }

void SupplyCard::OnLook(std::function<void()> call) { m_look->OnClick.Add(std::move(call)); }

float SupplyCard::Share() const {
    const auto fill = StorageFill::Of(resourceType, FillState::Full);
    return fill.limit > 0 ? std::min(1.0f, float(fill.held) / float(fill.limit)) : 0;
}

void SupplyCard::SetOpen(bool on) {
    if (std::exchange(m_isOpen, on) != on) Refresh();
}

void SupplyCard::Refresh() {
    constexpr float Edge = 14, Top = 22, Foot = 132, Side = 18;
    const auto fill = StorageFill::Of(resourceType, FillState::Full);
    const bool isFull = fill.held >= fill.limit;
    m_picture->Get<Rect>()->Fill({Edge, Top, Edge, m_isOpen ? Foot : Edge});
    m_shelf->Show(Share());
    m_bar->SetValue(Share());
    m_filling->SetColor(isFull ? Meadow : Honey);
    m_bar->SetText(Manager::RessourceFormating(fill.held) + " / " + Manager::RessourceFormating(fill.limit));
    m_bar->object().SetActive(m_isOpen);
    m_tag->SetColor(m_isOpen ? Butter : Teal);
    m_name->SetColor(m_isOpen ? Cocoa : Milk);
    m_shelf->object().Get<Rect>()->Fill({Side, Top, Side, m_isOpen ? 50.0f : Side});
    m_full->SetActive(isFull && m_isOpen);
    m_offers->SetActive(!isFull && m_isOpen);
    m_look->object().SetActive(!m_isOpen);
}

// --- All of them

void SupplyShelf::Created() {
    for (const auto& card : object().GetAllInChildren<SupplyCard>(true))
        card->OnLook([this, one = card.Get()] { Look(*one); });
}

std::vector<Ref<SupplyCard>> SupplyShelf::Cards() const { return object().GetAllInChildren<SupplyCard>(); }

void SupplyShelf::Look(const SupplyCard& card) {
    m_looked = &card;
    Share(false);
}

void SupplyShelf::LateFrame() {
    const auto cards = Cards();
    const bool isThere = std::ranges::any_of(cards, [&](const auto& card) { return card.Get() == m_looked.Get(); });
    if (cards.empty() || (isThere && cards.size() == m_count)) return;
    if (!isThere) m_looked = std::ranges::min_element(cards, {}, [](const auto& card) { return card->Share(); })->Get();
    Share(true);
}

void SupplyShelf::Share(bool atOnce) {
    constexpr float Back = 0.58f, Seconds = 0.25f;
    const auto cards = Cards();
    m_count = cards.size();
    for (const auto& card : cards) {
        const bool isOpen = m_count <= 2 || card.Get() == m_looked.Get();
        const float share = m_count <= 2 ? 1 : isOpen ? float(m_count) - Back * float(m_count - 1) : Back;
        const auto place = card->object().Get<LayoutItem>();
        card->SetOpen(isOpen);
        Tween::KillAll(*place);
        if (atOnce)
            place->Weight = share;
        else
            Tween::Of(*place, &LayoutItem::Weight, &LayoutItem::Weight, share, Seconds).RealTime();
    }
}

}  // namespace tundrel
