#include "shop/offers/ui_special_offer_panel.h"

#include <algorithm>

#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/deliberate.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "game/game_data_manager.h"
#include "shop/in_app_purchasing_store.h"
#include "shop/special_offer_manager.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/farm/beside_sheet.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_SpecialOfferPanel>()
                       .Call<&UI_SpecialOfferPanel::Next>()
                       .Call<&UI_SpecialOfferPanel::Previous>()
                       .Call<&UI_SpecialOfferPanel::ScreenCancel>();

const PanelEvent<UI_Director> opens(EventName::OpenSpecialOfferPanel, [](UI_Director& ui) {
    const auto offers = SpecialOfferManager::Instance;
    if (!offers) return;
    if (offers->GetAvailableOffers().empty()) return offers->UpdateOfferButton();  // the last one has just ended
    ui.Open(ui.SpecialOfferPanel);
});

/// A farm on which there are all offers at once.
void OpenExample(OfferType type) {
    GameDataManager::Instance->VexmoorIsInit = true;
    GameDataManager::IsStoreOpen = [] { return true; };
    ExampleAlpaca();
    auto& progress = *ProgressManager::Instance;
    progress.SetLastTriedLevel(1, progress.MissionCountByBiom(1) - 2);
    progress.CompleteLevel();
    if (!InAppPurchasingStore::IsPurchaser())
        progress.ChangeValue(FilterCategory::Time, InAppPurchasingStore::IAP_PURCHASEING_KEY, 1);
    Bus::TriggerEvent(EventName::OpenSpecialOfferPanel);
    if (const auto panel = world::Find<UI_SpecialOfferPanel>()) panel->ShowOffer(type);
}
const PanelExample starter("SpecialOffer", [] { OpenExample(OfferType::StarterPack); });
const PanelExample alpaca("SpecialOffer-Alpaca", [] { OpenExample(OfferType::Alpaca); });
const PanelExample booth("SpecialOffer-Booth", [] { OpenExample(OfferType::GoldenBooth); });
const PanelExample look("SpecialOffer-Look", [] { OpenExample(OfferType::SkinPackage); });
const PanelExample big("SpecialOffer-Big", [] { OpenExample(OfferType::BigPack); });
const PanelExample berries("SpecialOffer-Berries", [] { OpenExample(OfferType::BerryPack); });
const PanelExample love("SpecialOffer-Love", [] { OpenExample(OfferType::AlpacaLove); });
const PanelExample sale("SpecialOffer-Sale", [] { OpenExample(OfferType::SuperSale); });

constexpr float SlideSeconds = 0.5f;

/// The end of the farmhouse, the garden and the gate, on the ground right above the arrows.
void LookAtFarm() {
    constexpr float Roof = 2, Garden = 8.2f, House = 7.5f, Meadow = 1.2f, Sheet = 588, Arrows = 148;
    auto house = FarmScene::Instance ? RoofsOver(FarmScene::Instance->Rooms()) : std::vector<RoofRun>();
    std::erase_if(house, &RoofRun::isBarn);
    if (house.empty()) return;
    const float right = std::ranges::max(house, {}, &RoofRun::right).right;
    const float top = std::ranges::max(house, {}, &RoofRun::bottom).bottom + Roof;
    ShowAbovePaper({right - House, -Meadow}, {right + Garden, top}, Sheet, Arrows);
}

}  // namespace

void UI_SpecialOfferPanel::Created() {
    m_free->SetIndex(0);  // what leaves goes behind the sheet
    m_sheetHome = m_sheet->Position();
}

void UI_SpecialOfferPanel::Shown() {
    isOnTransmission = false;
    SetBlockState(false);
    m_free->SetActive(true);
    m_sheet->SetPosition(m_sheetHome);
    SelectOffers();
    LookAtFarm();
}

void UI_SpecialOfferPanel::Hidden() { Bus::TriggerEvent(EventName::DisableDynamicObjectRenderCamera); }

void UI_SpecialOfferPanel::ScreenCancel() {
    if (!OfferItemsUsed.empty() && Current().IsLookedAtCloser()) return Current().ScreenCancel();
    UIPanel::ScreenCancel();
}

// --- Which offers

void UI_SpecialOfferPanel::SelectOffers() {
    const auto manager = SpecialOfferManager::Instance;
    std::vector<OfferType> types;
    if (manager) types = manager->GetAvailableOffers();
    if (manager && GameDataManager::Instance->LockedForInitOffer) types = manager->GetInitOffers(types);
    std::vector<int> looks;
    for (int i = 0; i < int(OfferItems.size()); ++i)
        if (OfferItems[std::size_t(i)]->OfferType() == OfferType::SkinPackage &&
            OfferItems[std::size_t(i)]->IsAllowed())
            looks.push_back(i);
    const int lookOfTheDay = looks.empty() || !manager ? -1 : manager->GetRolledSkin(looks);

    OfferItemsUsed.clear();
    for (int i = 0; i < int(OfferItems.size()); ++i) {
        const auto& offer = OfferItems[std::size_t(i)];
        offer->object().SetActive(false);
        offer->m_stage->SetActive(false);
        if (offer->m_place) offer->m_place->SetActive(false);
        const auto type = offer->OfferType();
        if (std::ranges::count(types, type) == 0 || (type == OfferType::SkinPackage && i != lookOfTheDay)) continue;
        offer->init();
        OfferItemsUsed.push_back(offer);
    }
    currentActiveIdx = 0;
    if (!OfferItemsUsed.empty()) Place(0, 0);  // else the next frame closes it
}

void UI_SpecialOfferPanel::ShowOffer(OfferType type) {
    const auto found = std::ranges::find(OfferItemsUsed, type, [](const auto& offer) { return offer->OfferType(); });
    if (found != OfferItemsUsed.end()) Place(int(found - OfferItemsUsed.begin()), 0);
}

// --- From one to the next

void UI_SpecialOfferPanel::switchOffer(int direction) {
    const int count = int(OfferItemsUsed.size());
    if (isOnTransmission || count < 2) return;
    const int way = direction == 1 ? 1 : -1;
    const int idx = count == 2 ? std::clamp(currentActiveIdx + way, 0, 1) : (currentActiveIdx + way + count) % count;
    if (idx != currentActiveIdx) Place(idx, way);
}

/// What stood on the meadow leaves to one side while the next one comes from the other. Way 0: it is there already.
void UI_SpecialOfferPanel::Place(int idx, int way) {
    const float width = m_free->Get<Rect>()->Size().x;
    const auto leaving = OfferItemsUsed.at(std::size_t(currentActiveIdx));
    for (const auto& offer : OfferItemsUsed) {
        offer->object().SetActive(false);
        if (way == 0 || offer != leaving) offer->m_stage->SetActive(false);
        if (offer->m_place) offer->m_place->SetActive(false);
    }
    currentActiveIdx = idx;
    Current().m_stage->SetActive(true);
    if (Current().m_place) Current().m_place->SetActive(true);
    Current().object().SetActive(true);
    m_meadow->SetActive(Current().OfferType() != OfferType::SkinPackage);  // for new clothes one looks at the farm
    SetTitle(Current().Title());
    Current().ShowPrice(*Current().object().Find("Take"));
    const auto stage = Current().m_stage->Get<Rect>();
    stage->SetPosition({way * width, 0});
    if (way != 0) {
        isOnTransmission = true;
        Tween::Move(*stage, {0, 0}, SlideSeconds);
        Tween::Move(*leaving->m_stage->Get<Rect>(), {-way * width, 0}, SlideSeconds)
            .OnEnd([this, gone = leaving] {
                isOnTransmission = false;
                if (gone && !gone->object().IsActiveSelf()) gone->m_stage->SetActive(false);
            })
            .With(*this);
    }
    UpdateIdxText();
}

void UI_SpecialOfferPanel::UpdateIdxText() {
    const int count = int(OfferItemsUsed.size());
    currentOfferIdxText->SetText(std::to_string(currentActiveIdx + 1) + " / " + std::to_string(count));
    const bool hasWays = count > 1 && !Current().IsLookedAtCloser();
    currentOfferIdxText->object().Parent()->SetActive(hasWays);
    NavArrowLeft->SetActive(hasWays && (count > 2 || currentActiveIdx == 1));
    NavArrowRight->SetActive(hasWays && (count > 2 || currentActiveIdx == 0));
}

void UI_SpecialOfferPanel::Frame() {
    if (PanelNavigator::Instance->currentActivePanel != this) return;  // something is explained over it
    if (OfferItemsUsed.empty()) return Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    if (UI_premiumBlockingFrame->IsActiveSelf()) return;
    if (Current().IsOver()) {
        SelectOffers();
        return Deliberate::Rest(object());
    }
    Swipe();
}

void UI_SpecialOfferPanel::Swipe() {
    constexpr float Far = 40;  // units of the layout
    const auto& pointer = input::GetPointer();
    if (pointer.isDown || pointer.isChanged) originTouchPos = Vec3(pointer.position, 0);
    if (!pointer.isHeld || Current().IsLookedAtCloser()) return;
    const float way = (originTouchPos.x - pointer.position.x) / m_free->Get<Rect>()->GetCanvas()->Scale();
    if (std::abs(way) <= Far || !(way > 0 ? NavArrowRight : NavArrowLeft)->IsActive()) return;
    originTouchPos = Vec3(pointer.position, 0);
    switchOffer(way > 0 ? 1 : 0);
}

// --- Paying

void UI_SpecialOfferPanel::SetBlockState(bool state) {
    if (UI_premiumBlockingFrame->IsActiveSelf() == state) return;
    UI_premiumBlockingFrame->SetActive(state);
    m_rolls.Kill();
    if (state) m_rolls = Tween::Turn(*m_ball, -360, 1).Ease(Ease::Linear).Loop();
}

void UI_SpecialOfferPanel::HandOut(const std::string& product, std::function<void()> celebrate) {
    SetBlockState(true);
    const auto answer = [panel = Ref<UI_SpecialOfferPanel>(this), celebrate = std::move(celebrate)](bool hasIt) {
        if (panel) panel->SetBlockState(false);
        const bool isWaiting = panel && panel->object().IsActive();  // he may do something else by now
        if (hasIt && isWaiting) Bus::TriggerEvent(EventName::CloseAllPanels);
        if (const auto offers = SpecialOfferManager::Instance) offers->UpdateOfferButton();
        if (!hasIt || !isWaiting) return;
        if (celebrate) celebrate();
    };
    InAppPurchasingStore::Instance->Buy(product, Current().m_stage->WorldPosition(), answer);
}

void UI_SpecialOfferPanel::SetTitle(const std::string& title) { m_title->SetText(title); }

void UI_SpecialOfferPanel::ShowSheet(bool on) {
    const Vec3 outside(900, 0, 0);
    Tween::Move(*m_sheet, on ? m_sheetHome : m_sheetHome + outside, 0.3f);
    m_free->SetActive(on);
    if (on) LookAtFarm();
}

}  // namespace tundrel
