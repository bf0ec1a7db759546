#include "shop/ui_premium_shop.h"

#include <algorithm>
#include <array>

#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/game_data_manager.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/play_sound.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/special_offer_manager.h"
#include "ui/framework/open_shop.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"
#include "ui/framework/ui_director_trading.h"
#include "ui/framework/ui_message_panel.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

Ref<UI_PremiumShop> UI_PremiumShop::Instance;

namespace {

const KnownType<UI_PremiumShop> known("UI_PremiumShop");

/// Whoever has too few diamonds in the shop itself is led on; it doesn't open a second time.
template <class Navigator>
void Enter(Navigator& ui, const EventArgs& args) {
    if (!ui.IsOnTop(ui.PremiumShopPanel)) ui.Open(ui.PremiumShopPanel);
    if (ui.IsOnTop(ui.PremiumShopPanel)) ui.PremiumShopPanel->InitShop(args);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenPremiumShop, &Enter<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenPremiumShop, &Enter<UI_DirectorTrading>);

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
const PanelExample pets("PremiumShop-Pets", [] { Example(Pets); });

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
    Bus::TriggerEventWithID(EventName::AnimateIngameUI, 0);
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

/// Where there is nothing left to get, others come first.
void UI_PremiumShop::ShuffleGroups() {
    int place = 0;
    for (const bool onEnd : {false, true})
        for (const auto& group : uI_ShopLayerGroups)
            if (group->IsOnEnd() == onEnd) group->object().SetIndex(place++);
    EmptyObject->SetActive(ActiveGroups().empty());
    ShowTabs();
}

void UI_PremiumShop::LeadToDiamonds() {
    for (const auto& group : uI_ShopLayerGroups)
        if (group->Layer() == Diamonds) Open(*group);
    ShuffleGroups();
    if (!GameDataManager::Instance->ShopIsInit()) return UI_MessagePanel::Show("ShopIsClosed");
    ScrollToLayer(Diamonds);
}

// --- Along the shelf

void UI_PremiumShop::ScrollToLayer(ShopLayer layer) {
    const auto groups = ActiveGroups();
    const auto group = std::ranges::find(groups, layer, [](const auto& one) { return one->Layer(); });
    if (group == groups.end()) return;
    ChooseTab(layer);

    constexpr float Edge = 24, Seconds = 0.5f;
    ui::Relayout(m_shelf->object());
    const float longer = m_shelf->Content().Width() - m_shelf->object().Get<Rect>()->Width();
    if (longer <= 0) return;
    const float from = (*group)->object().Get<Rect>()->InParent().min.x - m_shelf->Content().Local().min.x - Edge;
    m_shelf->StopGliding();
    m_scrollroutine.Kill();
    m_scrollroutine = Tween::Of(*m_shelf, &ScrollView::Place, &ScrollView::SetPlace,
                                Vec2(std::clamp(from / longer, 0.0f, 1.0f), 1), Seconds)
                          .Ease(Ease::InOutQuad);
}

void UI_PremiumShop::ShowTabs() {
    for (std::size_t i = 0; i < m_tabs.size(); ++i)
        m_tabs[i]->object().SetActive(
            std::ranges::any_of(ActiveGroups(), [&](const auto& group) { return group->Layer() == tabLayers.at(i); }));
}

void UI_PremiumShop::ChooseTab(ShopLayer layer) {
    const auto tab = std::ranges::find(tabLayers, layer);
    if (tab == tabLayers.end()) return;
    m_isChoosing = true;
    m_tabs[std::size_t(tab - tabLayers.begin())]->SetOn(true);
    m_isChoosing = false;
}

/// The tab of what stands on the left; at the very end the last one.
void UI_PremiumShop::FollowFinger() {
    if (m_scrollroutine && m_scrollroutine.IsPlaying()) {
        if (!m_shelf->IsDragged()) return;
        m_scrollroutine.Kill();
    }
    constexpr float NearlyAll = 0.99f, Left = 200;
    const bool isAtEnd = m_shelf->Place().x > NearlyAll;
    const float seen = m_shelf->object().Get<Rect>()->Local().min.x + Left - m_shelf->ContentBox().min.x;
    ShopLayer layer = Diamonds;
    float nearest = -1;
    for (const auto& group : ActiveGroups()) {
        const float from = group->object().Get<Rect>()->InParent().min.x - m_shelf->Content().Local().min.x;
        if (std::ranges::count(tabLayers, group->Layer()) == 0 || from <= nearest || (from > seen && !isAtEnd))
            continue;
        nearest = from;
        layer = group->Layer();
    }
    ChooseTab(layer);
}

// --- Time

void UI_PremiumShop::Frame() {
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
        {"Auction Tickets", "OwnTickets"},
        {"PremiumCoin", "OwnDiamonds"},
        {"PowerBonbon", "OwnBerries"},
        {"Zadudo Vudar", "SupplyAlpacaCoin"},
        {"Food", "SupplyFood"},
        {"Wood", "SupplyWood"},
        {"Metal", "SupplyMetal"},
    };
    if (!object().IsActive()) return std::nullopt;
    for (const auto& [counted, counter] : counters)
        if (type == counted) return object().Find(counter)->Find("Icon")->WorldPosition();
    return std::nullopt;
}

}  // namespace tundrel
