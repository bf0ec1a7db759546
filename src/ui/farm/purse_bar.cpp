#include "ui/farm/purse_bar.h"

#include <algorithm>

#include "core/event_bus.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "economy/resources.h"
#include "engine/base/clock.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/base_grid_system.h"
#include "framework/pointers.h"
#include "items/inventory.h"

namespace tundrel {

using namespace engine;

static const KnownType<PurseBar> known;

constexpr float FromRight = 104, BesideMenu = 294;  // where its right end hangs

struct Counters {
    struct Counter {
        const char* resource;
        Ref<Object> PurseBar::* object;
        bool isAlwaysThere;
    };
    static constexpr Counter All[] = {{BaseRessourcesManager::ALPACACOINKEY, &PurseBar::m_coins, true},
                                      {BaseRessourcesManager::FOODKEY, &PurseBar::m_food, true},
                                      {BaseRessourcesManager::WOODKEY, &PurseBar::m_wood, false},
                                      {BaseRessourcesManager::METALKEY, &PurseBar::m_metal, false},
                                      {goods::Berry, &PurseBar::m_berries, false},
                                      {BaseRessourcesManager::PREMIUMCOINKEY, &PurseBar::m_diamonds, true}};
};

void PurseBar::Created() {
    Bus::StartListening(EventName::UpdateResourceUI, this, &PurseBar::Refresh);
    for (const auto& counter : Counters::All) {
        Object& object = *(this->*counter.object);
        object.Get<Button>()->OnClick.Add([this, &object, resource = counter.resource] { Explain(resource, object); });
    }
    Refresh();
}

void PurseBar::Shown() { Refresh(); }

// --- What it says

static void ShowFill(Object& counter, int amount, int limit) {
    constexpr auto Honey = Color::Hex(0xF2AE3D), Moss = Color::Hex(0x5D8546);
    const auto fill = counter.Find("Fill");
    fill->SetActive(limit > 0);
    if (limit <= 0) return;
    fill->Get<ProgressBar>()->SetValue(float(amount) / float(limit));
    fill->Find("Bar")->Get<Image>()->SetColor(amount >= limit ? Moss : Honey);
}

void PurseBar::Refresh() {
    for (const auto& counter : Counters::All) {
        Object& object = *(this->*counter.object);
        const bool isBerries = &object == m_berries.Get(), isCoins = &object == m_coins.Get();
        const auto* kind = Resource::Of(counter.resource);  // none for what needs no storage
        const int limit = kind ? kind->Limit() : 0;
        object.SetActive(counter.isAlwaysThere || limit > 0 || (isBerries && m_countsBerries));
        if (!object.IsActiveSelf()) continue;
        const int amount = kind        ? kind->Held()
                           : isBerries ? Inventory::Instance().GetCountByType(goods::Berry)
                                       : BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins;
        const auto text = object.Find("Amount")->Get<Text>();
        const std::string now = BaseRessourcesManager::RessourceFormating(amount);
        if (!m_isNew && !isCoins && text->GetText() != now) StayOpen();
        text->SetText(now);
        ShowFill(object, amount, isCoins ? 0 : limit);
    }
    m_isNew = false;
    Arrange(m_open);
}

// --- How wide it is

void PurseBar::StayOpen() {
    constexpr float Seconds = 4;
    m_openFor = Seconds;
}

/// Between what hangs in the left corner and the buttons on the right.
float PurseBar::RoomFor(float fromRight) const {
    constexpr float Gap = 16;
    float left = 0;
    for (const auto& other : {m_sun, m_land})
        if (other && other->object().IsActive()) left = std::max(left, other->Position().x + other->Width());
    return std::max(1.f, object().Get<Rect>()->Width() - fromRight - left - Gap);
}

bool PurseBar::HasReasonToOpen() const {
    constexpr float Readable = 0.85f;
    const auto grids = BaseGridSystem::Instance;
    if (m_menu->IsActiveSelf()) return m_widest * Readable <= RoomFor(BesideMenu);
    return m_openFor > 0 || m_countsBerries || (grids && grids->baseState != BaseState::BaseIdle) ||
           pointing::PointsInto(object());
}

void PurseBar::Frame() {
    constexpr float Unfolds = 0.2f, PaperLeaves = 0.14f;
    const float passed = clock::UnscaledDelta(), step = passed / Unfolds, stepAside = passed / MakesWay;
    m_sinceMenu = m_menu->IsActiveSelf() ? 0 : m_sinceMenu + passed;
    m_openFor = std::max(0.0f, m_openFor - passed);
    const float open = HasReasonToOpen() ? 1 : 0, aside = m_sinceMenu < PaperLeaves ? 1 : 0;
    const float room = RoomFor(FromRight);
    if (open == m_open && aside == m_aside && room == m_room && m_leadsToShop == m_shop->IsActiveSelf()) return;
    m_room = room;
    m_open = std::clamp(open, m_open - step, m_open + step);
    m_aside = std::clamp(aside, m_aside - stepAside, m_aside + stepAside);
    Arrange(m_open);
}

/// Its right end stays, the rest unfolds to the left; what would reach under the sun's tag is drawn smaller.
void PurseBar::Arrange(float open) {
    constexpr float Edge = 12, Closed = 50, BeforeNumber = 46, AfterNumber = 22, Line = 34, LineAt = 5, Lifted = 3;
    constexpr float RoundEnd = 10, Ring = 8;
    constexpr float RingAt = 40, RingOpenAt = 30, BesideRing = 30, AtEnd = 4;
    constexpr float HasRoom = 0.7f;  // from then on a number lies beside the next thing, not over it
    m_leadsToShop = m_shop->IsActiveSelf();
    const float end = RoundEnd + (m_leadsToShop ? Ring : 0);
    float at = Edge;
    m_widest = Edge + end;
    for (const auto& counter : Counters::All) {
        Object& object = *(this->*counter.object);
        if (!object.IsActiveSelf()) continue;
        const float share = &object == m_coins.Get() ? 1 : Eased(Ease::InOutQuad, open);
        const auto number = object.Find("Amount");
        const auto text = number->Get<Text>();
        const float width = text->PreferredSize().x;
        const bool isEnd = m_leadsToShop && &object == m_diamonds.Get();
        const float icon = isEnd ? Mix(RingAt, RingOpenAt, share) : BeforeNumber / 2 - 1;
        const float numberAt = isEnd ? icon + BesideRing : BeforeNumber;
        const float widest = isEnd ? RingOpenAt + BesideRing + width + AtEnd : BeforeNumber + width + AfterNumber;
        const float cell = Mix(Closed, widest, share);
        m_widest += widest;
        const bool hasLine = object.Find("Fill")->IsActiveSelf();
        const float lift = hasLine ? Lifted : 0;
        object.Get<Rect>()->SetPosition({at, 0});
        object.Get<Rect>()->SetWidth(cell);
        object.Find("Icon")->Get<Rect>()->SetPosition({icon, lift});
        number->SetActive(share > HasRoom);
        number->Get<Rect>()->SetPosition({numberAt, lift});
        number->Get<Rect>()->SetWidth(width + 2);
        text->SetAlpha((share - HasRoom) / (1 - HasRoom));
        if (hasLine) {
            const auto line = object.Find("Fill")->Get<Rect>();
            line->SetPosition({Mix(LineAt, BeforeNumber, share), line->Position().y});
            line->SetWidth(Mix(Line, width, share));
        }
        if (isEnd) m_shop->Parent()->Get<Rect>()->SetPosition({icon - cell - end, 0});
        at += cell;
    }
    const float fromRight = Mix(FromRight, BesideMenu, Eased(Ease::InOutQuad, m_aside));
    m_banner->SetWidth(at + end);
    m_banner->SetPosition({-fromRight, m_banner->Position().y});
    m_banner->object().SetScale(Vec3(std::min(1.f, RoomFor(fromRight) / (at + end))));
}

void PurseBar::ShowLand(const std::string& name) {
    constexpr float Margins = 56;
    m_land->object().SetActive(!name.empty());
    const auto text = m_land->object().GetInChildren<Text>(true);
    text->SetText(name);
    m_land->SetWidth(text->PreferredSize().x + Margins);
}

void PurseBar::SetBerryBarState(bool on) {
    m_countsBerries = on;
    Refresh();
}

std::optional<Vec3> PurseBar::IconPosition(const std::string& resource) {
    const auto counter = std::ranges::find(Counters::All, resource, &Counters::Counter::resource);
    if (counter == std::end(Counters::All) || (resource == goods::Berry && !m_countsBerries)) return std::nullopt;
    const Object& object = *(this->*counter->object);
    if (&object != m_coins.Get() || m_open > 0) StayOpen();
    Arrange(HasReasonToOpen() ? 1 : 0);
    const Vec3 place = object.Find("Icon")->WorldPosition();
    Arrange(m_open);
    return place;
}

void PurseBar::Give(const std::string& resource) {
    const auto counter = std::ranges::find(Counters::All, resource, &Counters::Counter::resource);
    if (counter != std::end(Counters::All)) feel::Squash(*(this->*counter->object)->Find("Icon")).RealTime();
}

/// It points at where the counter will be when the purse is open.
void PurseBar::Explain(const std::string& resource, const Object& counter) {
    constexpr int Below = 1;
    const auto grids = BaseGridSystem::Instance;
    if (grids && grids->baseState != BaseState::BaseIdle) return;
    if (resource == BaseRessourcesManager::PREMIUMCOINKEY)
        return OpenPremiumShop({ShopLayer::Diamonds, ShopLayer::AllLayer}, "Premium Bar Click");
    if (resource == goods::Berry)
        return OpenPremiumShop({ShopLayer::Berries, ShopLayer::Diamonds}, "Premium Bar Click");
    StayOpen();
    Arrange(1);
    const Ref<Rect> rect = counter.Get<Rect>();
    Bus::TriggerEventGeneric(
        EventName::OpenInfoPopupPanel,
        {EventArgSpec(rect, {.valueString = "Resource", .valueInt = Below}), EventArg{.valueString = resource}});
    Arrange(m_open);
}

}  // namespace tundrel
