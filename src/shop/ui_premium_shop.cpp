#include "shop/ui_premium_shop.h"

#include <algorithm>
#include <array>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/play_sound.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/special_offer_manager.h"
#include "ui/characters/widgets/bystander.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<UI_PremiumShop> known;

/// Whoever has too few diamonds in the shop itself is led on; it doesn't open a second time.
template <class Navigator>
void Enter(Navigator& ui, const EventArgs& args) {
    if (!ui.IsOnTop(ui.PremiumShopPanel)) ui.Open(ui.PremiumShopPanel);
    if (ui.IsOnTop(ui.PremiumShopPanel)) ui.PremiumShopPanel->InitShop(args);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenPremiumShop, &Enter<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenPremiumShop, &Enter<UI_DirectorTrading>);

constexpr float Edge = 24;  // of the shelf's window

using enum ShopLayer;
constexpr std::array tabLayers{Diamonds, Ressources, Berries, Pets, PremiumUseables};

/// Everything is there, as for somebody who has played for a while.
void Example(ShopLayer first) {
    GameDataManager::Instance->VexmoorIsInit = true;
    GameDataManager::IsStoreOpen = [] { return true; };
    for (const auto lesson : {Lesson::Breeding, Lesson::Bonbon, Lesson::BaseSkinning}) SetLearned(lesson);
    OpenPremiumShop({first, AllLayer}, "Shop Button");
}
const PanelExample diamonds("PremiumShop", [] { Example(Diamonds); });
const PanelExample supplies("PremiumShop-Supplies", [] { Example(Ressources); });
const PanelExample berries("PremiumShop-Berries", [] { Example(Berries); });
constexpr float TillEyesAreOpen = 1.7f;
const PanelExample pets("PremiumShop-Pets", [] { Example(Pets); }, TillEyesAreOpen);
const PanelExample offers("PremiumShop-Offers", [] { Example(PremiumUseables); });
const PanelExample closed("PremiumShop-Closed", [] {
    GameDataManager::IsStoreOpen = [] { return false; };
    OpenPremiumShop({Diamonds}, "Shop Button");
});

}  // namespace

void UI_PremiumShop::Created() {
    Instance = this;
    SaveOwners::Register(PremiumShopSave::PREMIUMSHOP_KEY, this, [this](bool resetData) {
        if (resetData) FileBasedPrefs::DeleteString(PremiumShopSave::PREMIUMSHOP_KEY);
        premiumShopSave = PremiumShopSave::Load();
        if (resetData) FileBasedPrefs::Store(PremiumShopSave::PREMIUMSHOP_KEY, premiumShopSave, true);
        if (object().IsActive()) Refresh();
    });
    SaveOwners::Call(PremiumShopSave::PREMIUMSHOP_KEY, !FileBasedPrefs::HasKey(PremiumShopSave::PREMIUMSHOP_KEY));
    for (std::size_t i = 0; i < m_tabs.size(); ++i)
        m_tabs[i]->OnChange.Add([this, layer = tabLayers.at(i)](bool on) {
            if (on && !m_isChoosing) ScrollToLayer(layer);
        });
    m_shelf->OnScroll.Add([this](Vec2) { FollowFinger(); });
}

void UI_PremiumShop::Shown() {
    ShowHud(false);
    Berry_Bar->SetActive(HasLearned(Lesson::Bonbon));
    if (const auto store = InAppPurchasingStore::Instance)
        store->FindCounter = [this](const std::string& type) { return CounterOf(type); };
    SetBlockState(false);
    ShowTimes();
}

void UI_PremiumShop::Hidden() {
    m_scrollroutine.Kill();
    if (const auto store = InAppPurchasingStore::Instance) store->FindCounter = nullptr;
}

// --- What is on the shelf

void UI_PremiumShop::Open(UI_ShopLayerGroup& group) {
    if (group.Layer() == Diamonds && !GameDataManager::Instance->ShopIsInit()) return group.Deactivate();
    group.Activate();
}

void UI_PremiumShop::InitShop(const EventArgs& args) {
    const auto& layers = args.Value<std::vector<ShopLayer>>(0);
    std::vector<ParameterElement> origin;
    if (args.size() > 1) origin.emplace_back("open_origin", args[1].valueString);
    Report("premium_open", origin);

    const auto isAsked = [&](ShopLayer layer) { return std::ranges::count(layers, layer) != 0; };
    for (const auto& group : uI_ShopLayerGroups) {
        if (isAsked(AllLayer) || group->Layer() == AllLayer || isAsked(group->Layer()))
            Open(*group);
        else if (group->Layer() != NotIncluded)
            group->Deactivate();
    }
    ShuffleGroups();
    m_shelf->SetPlace({0, 1});
    FollowFinger();
    ScrollToLayer(layers.front());
    PlaySound(SoundType::Open_Shop);
}

std::vector<Ref<UI_ShopLayerGroup>> UI_PremiumShop::ActiveGroups() const {
    auto groups = uI_ShopLayerGroups;
    std::erase_if(groups, [](const auto& group) { return !group->object().IsActiveSelf(); });
    return groups;
}

void UI_PremiumShop::Refresh() {
    for (const auto& group : ActiveGroups()) Open(*group);
    ShuffleGroups();
}

/// Where there is nothing left to get, others come first: in each part of the shelf, and along all of it.
void UI_PremiumShop::ShuffleGroups() {
    const auto groups = ActiveGroups();
    for (const bool onEnd : {false, true})
        for (const auto& group : uI_ShopLayerGroups)
            if (group->IsOnEnd() == onEnd && !IsPart(group->object()))
                group->object().SetIndex(group->object().Parent()->ChildCount() - 1);
    int place = 0;
    for (const bool onEnd : {false, true})
        for (const auto& part : m_parts) {
            const auto isIn = [&](const auto& group) { return &PartOf(*group) == part.Get(); };
            const bool isSoldOut =
                std::ranges::all_of(groups, [&](const auto& group) { return !isIn(group) || group->IsOnEnd(); });
            if (isSoldOut == onEnd) part->SetIndex(place++);
            part->SetActive(std::ranges::any_of(groups, isIn));
        }
    FillWindow();
    EmptyObject->SetActive(groups.empty());
    ShowTabs();
}

bool UI_PremiumShop::IsPart(const Object& object) const {
    return std::ranges::any_of(m_parts, [&](const auto& part) { return part.Get() == &object; });
}

const Object& UI_PremiumShop::PartOf(const UI_ShopLayerGroup& group) const {
    return IsPart(group.object()) ? group.object() : *group.object().Parent();
}

/// As many cards as there are share the width of the window: no neighbour looks in. Only very many go on beyond it.
void UI_PremiumShop::FillWindow() {
    constexpr float Between = 14, Narrowest = 235;
    const float window = m_shelf->object().Get<Rect>()->Width() - 2 * Edge;
    for (const auto& part : m_parts) {
        float cards = 0;
        for (int i = 0; i < part->ChildCount(); ++i)
            if (part->Child(i).IsActiveSelf()) cards += part->Child(i).Get<LayoutItem>()->Weight;
        part->Get<Rect>()->SetWidth(std::max(window, cards * (Narrowest + Between) - Between));
    }
}

void UI_PremiumShop::LeadToDiamonds() {
    for (const auto& group : uI_ShopLayerGroups)
        if (group->Layer() == Diamonds) Open(*group);
    ShuffleGroups();
    if (!GameDataManager::Instance->ShopIsInit()) return TellInPanel("ShopIsClosed");
    ScrollToLayer(Diamonds);
}

// --- Along the shelf

void UI_PremiumShop::ScrollToLayer(ShopLayer layer) {
    const auto groups = ActiveGroups();
    const auto group = std::ranges::find(groups, layer, [](const auto& one) { return one->Layer(); });
    if (group == groups.end()) return;
    ChooseTab(PartOf(**group));

    ui::Relayout(m_shelf->object());
    ScrollTo(Reach(PartOf(**group)).first);
}

/// How far along the shelf one can stand and see only this part.
std::pair<float, float> UI_PremiumShop::Reach(const Object& part) const {
    const Box place = part.Get<Rect>()->InParent();
    const float from = place.min.x - m_shelf->Content().Local().min.x - Edge;
    return {from, from + std::max(0.0f, place.size.x + 2 * Edge - m_shelf->object().Get<Rect>()->Width())};
}

void UI_PremiumShop::ScrollTo(float along) {
    constexpr float Seconds = 0.5f;
    const float longer = m_shelf->Content().Width() - m_shelf->object().Get<Rect>()->Width();
    if (longer <= 0) return;
    m_shelf->StopGliding();
    m_scrollroutine.Kill();
    m_scrollroutine = Tween::Of(*m_shelf, &ScrollView::Place, &ScrollView::SetPlace,
                                Vec2(std::clamp(along / longer, 0.0f, 1.0f), 1), Seconds)
                          .Ease(Ease::InOutQuad);
}

void UI_PremiumShop::ShowTabs() {
    for (std::size_t i = 0; i < m_tabs.size(); ++i) m_tabs[i]->object().SetActive(m_parts.at(i)->IsActiveSelf());
}

void UI_PremiumShop::ChooseTab(const Object& part) {
    m_isChoosing = true;
    for (std::size_t i = 0; i < m_tabs.size(); ++i)
        if (m_parts.at(i).Get() == &part) m_tabs[i]->SetOn(true);
    m_isChoosing = false;
}

/// The tab of what stands in the middle.
void UI_PremiumShop::FollowFinger() {
    if (m_scrollroutine && m_scrollroutine.IsPlaying()) {
        if (!m_shelf->IsDragged()) return;
        m_scrollroutine.Kill();
    }
    if (const Object* part = PartInSight()) ChooseTab(*part);
}

const Object* UI_PremiumShop::PartInSight() const {
    const float middle = m_shelf->object().Get<Rect>()->Local().center().x - m_shelf->ContentBox().min.x;
    for (const auto& part : m_parts) {
        const Box place = part->Get<Rect>()->InParent();
        const float from = place.min.x - m_shelf->Content().Local().min.x - Edge;
        if (part->IsActiveSelf() && from <= middle && middle <= from + place.size.x + 2 * Edge) return part.Get();
    }
    return nullptr;
}

/// Somebody looks over the edge, as long as nobody stands on the shelf himself.
void UI_PremiumShop::ShowGuest() {
    const Object* part = PartInSight();
    m_guest->SetActive(!EmptyObject->IsActiveSelf() && (!part || !part->GetInChildren<Bystander>()));
}

/// Let go between two parts, the shelf moves on until one fills the window.
void UI_PremiumShop::ComeToRest() {
    constexpr float Nearly = 1;
    if (m_shelf->IsDragged() || m_shelf->Glides() || (m_scrollroutine && m_scrollroutine.IsPlaying())) return;
    const Object* part = PartInSight();
    if (!part) return;
    const auto [from, to] = Reach(*part);
    const float along = m_shelf->object().Get<Rect>()->Local().min.x - m_shelf->ContentBox().min.x;
    if (along < from - Nearly || along > to + Nearly) ScrollTo(std::clamp(along, from, to));
}

// --- Time

void UI_PremiumShop::Frame() {
    ComeToRest();
    ShowGuest();
    const DateTime now = UnbiasedTime::GetNetworkTime();
    if (premiumShopSave.IsDayOver(now))
        PremiumShopSave::Change([](auto& save) { save.ResetTimeGated(UnbiasedTime::GetLocalResetTime(false)); });
    if (premiumShopSave.HasEnded(now)) PremiumShopSave::Change([&](auto& save) { save.RemoveEnded(now); });
    if (std::exchange(m_shownSecond, ToSeconds(now.Ticks)) != ToSeconds(now.Ticks)) ShowTimes();
}

void UI_PremiumShop::ShowTimes() {
    for (const auto& group : ActiveGroups()) group->ShowTime();
    const auto offers = SpecialOfferManager::Instance;
    const bool isSale = offers && offers->IsInSuperSale();
    saleTimePanel->SetActive(isSale);
    if (!isSale) return;
    const auto left = ToSeconds(offers->GetSuperSaleTimeStamp() - UnbiasedTime::GetNetworkTime().Ticks);
    saleTimerText->SetText(KVRUtils::ConvertSecToFormat(int(left), 2));
}

void UI_PremiumShop::SetBlockState(bool on) { UI_premiumBlockingFrame->SetActive(on); }

std::optional<Vec3> UI_PremiumShop::CounterOf(const std::string& type) const {
    constexpr std::pair<const char*, const char*> counters[] = {
        {goods::Tickets, "OwnTickets"}, {"PremiumCoin", "OwnDiamonds"},
        {goods::Berry, "OwnBerries"},   {"Zadudo Vudar", "SupplyAlpacaCoin"},
        {"Food", "SupplyFood"},         {"Wood", "SupplyWood"},
        {"Metal", "SupplyMetal"},
    };
    if (!object().IsActive()) return std::nullopt;
    for (const auto& [counted, counter] : counters)
        if (type == counted) return object().Find(counter)->Find("Icon")->WorldPosition();
    return std::nullopt;
}

}  // namespace tundrel
