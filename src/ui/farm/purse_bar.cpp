#include "ui/farm/purse_bar.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "economy/resources.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/controls.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/base_grid_system.h"
#include "items/inventory.h"
#include "ui/characters/widgets/explain.h"
#include "ui/framework/open_shop.h"

namespace tundrel {

using namespace engine;

static constexpr const char* Berries = "PowerBonbon";

static const KnownType<PurseBar> known("PurseBar");

struct Counters {
    struct Counter {
        const char* resource;
        Ref<Object> PurseBar::* object;
        bool isAlwaysOpen;
    };
    static constexpr Counter All[] = {{BaseRessourcesManager::ALPACACOINKEY, &PurseBar::m_coins, true},
                                      {BaseRessourcesManager::FOODKEY, &PurseBar::m_food, true},
                                      {BaseRessourcesManager::WOODKEY, &PurseBar::m_wood, false},
                                      {BaseRessourcesManager::METALKEY, &PurseBar::m_metal, false},
                                      {BaseRessourcesManager::PREMIUMCOINKEY, &PurseBar::m_diamonds, true}};
};

void PurseBar::Created() {
    KVREventManager::StartListening(EventName::UpdateResourceUI, this, &PurseBar::Refresh);
    for (const auto& counter : Counters::All) {
        Object& object = *(this->*counter.object);
        object.Get<Button>()->OnClick.Add([this, &object, resource = counter.resource] { Explain(resource, object); });
    }
    m_berries->Get<Button>()->OnClick.Add([this] {
        tundrel::Explain(*m_berries->Get<Rect>(), LocaHelper::GetItemName(Berries),
                         LocaHelper::GetItemDescription(Berries));
    });
    Refresh();
}

void PurseBar::Shown() {
    const auto height = [](const Rect& banner) { return banner.Position().y; };
    const auto hang = [](Rect& banner, float y) { banner.SetPosition({banner.Position().x, y}); };
    Tween::KillAll(*m_banner);
    hang(*m_banner, 80);
    Tween::Of(*m_banner, height, hang, 0.0f, 0.45f).Ease(Ease::OutBack);
    Refresh();
}

static void ShowAmount(Object& counter, int amount) {
    const auto text = counter.Find("Amount")->Get<Text>();
    const std::string now = BaseRessourcesManager::RessourceFormating(amount);
    if (text->GetText() == now) return;
    if (!text->GetText().empty())
        Tween::Sequence().Append(Tween::Scale(counter, 1.12f, 0.08f)).Append(Tween::Scale(counter, 1, 0.16f));
    text->SetText(now);
}

/// What doesn't fit any more is lost: a full bar warns.
static void ShowFill(Object& counter, int amount, int limit) {
    constexpr auto Honey = Color::Hex(0xF2AE3D), Brick = Color::Hex(0xC94B3B);
    const auto fill = counter.Find("Fill");
    fill->SetActive(limit > 0);
    if (limit <= 0) return;
    fill->Get<ProgressBar>()->SetValue(float(amount) / float(limit));
    fill->Find("Bar")->Get<Image>()->SetColor(amount >= limit ? Brick : Honey);
}

void PurseBar::Refresh() {
    if (!BaseRessourcesManager::Instance) return;
    int shown = 0;
    for (const auto& counter : Counters::All) {
        Object& object = *(this->*counter.object);
        const auto* kind = Resource::Of(counter.resource);  // none for diamonds
        const int limit = kind ? kind->Limit() : 0;
        const int held = kind ? kind->Held() : BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins;
        const bool isNeeded = !m_countsBerries || counter.resource != std::string(BaseRessourcesManager::METALKEY);
        const bool isOpen = isNeeded && (counter.isAlwaysOpen || limit > 0);
        object.SetActive(isOpen);
        if (!isOpen) continue;
        ++shown;
        ShowAmount(object, held);
        ShowFill(object, held, limit);
    }
    m_berries->SetActive(m_countsBerries);
    if (m_countsBerries) {
        ++shown;
        ShowAmount(*m_berries, Inventory::Instance().GetCountByType(Berries));
        ShowFill(*m_berries, 0, 0);
    }
    MakeRoom(shown);
}

void PurseBar::MakeRoom(int counters) {
    constexpr float Gap = 14, Wide = 150, Narrow = 126, Air = 20, FarmTag = 258;  // the counters begin beside its words
    const bool isOnTour = m_land->object().IsActiveSelf();
    const float width = isOnTour ? Narrow : Wide;
    for (const auto& counter : Counters::All) (this->*counter.object)->Get<Rect>()->SetWidth(width);
    m_berries->Get<Rect>()->SetWidth(width);
    m_banner->SetWidth(float(counters) * (width + Gap) + 44);

    const float middle = object().Get<Rect>()->Width() / 2, left = middle - m_banner->Width() / 2;
    const float sign = isOnTour ? m_land->Position().x + m_land->Width() + Air : FarmTag;
    m_banner->SetPosition({std::max(0.0f, sign - left), m_banner->Position().y});
}

void PurseBar::ShowLand(const std::string& name) {
    constexpr float Margins = 56;
    m_land->object().SetActive(!name.empty());
    const auto text = m_land->object().GetInChildren<Text>(true);
    text->SetText(name);
    m_land->SetWidth(text->PreferredSize().x + Margins);
    Refresh();
}

void PurseBar::SetBerryBarState(bool on) {
    m_countsBerries = on;
    Refresh();
}

std::optional<Vec3> PurseBar::IconPosition(const std::string& resource) const {
    if (resource == Berries && m_countsBerries) return m_berries->Find("Icon")->WorldPosition();
    for (const auto& counter : Counters::All)
        if (resource == counter.resource) return (this->*counter.object)->Find("Icon")->WorldPosition();
    return std::nullopt;
}

void PurseBar::Explain(const std::string& resource, const Object& counter) const {
    constexpr int Below = 1;
    const auto grids = BaseGridSystem::Instance;
    if (grids && grids->baseState != BaseState::BaseIdle) return;
    if (resource == BaseRessourcesManager::PREMIUMCOINKEY)
        return OpenPremiumShop({ShopLayer::Diamonds, ShopLayer::AllLayer}, "Premium Bar Click");
    const Ref<Rect> rect = counter.Get<Rect>();
    KVREventManager::TriggerEventGeneric(
        EventName::OpenInfoPopupPanel,
        {EventArgSpec(rect, {.valueString = "Resource", .valueInt = Below}), EventArg{.valueString = resource}});
}

}  // namespace tundrel
