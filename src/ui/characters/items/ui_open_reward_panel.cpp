#include "ui/characters/items/ui_open_reward_panel.h"

#include <utility>

#include "core/event_bus.h"
#include "core/game_data_manager.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/input/pointer.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "ui/characters/widgets/sounds.h"
#include "ui/framework/panel_event.h"
#include "ui/framework/panel_example.h"
#include "ui/framework/ui_director.h"
#include "ui/framework/ui_validation_popup.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_OpenRewardPanel>("UI_OpenRewardPanel")
                       .Call<&UI_OpenRewardPanel::ClaimLockedRewardByAds>("ClaimLockedRewardByAds")
                       .Call<&UI_OpenRewardPanel::Finish>("Finish");

/// A second present takes the place of the first.
const PanelEvent<UI_Director> opens(EventName::OpenRewardPanel, [](UI_Director& ui, const EventArgs& args) {
    if (ui.IsOnTop(ui.OpenRewardPanel)) ui.goBackToPreviousMenuPanel(true);
    ui.setActiveMenuPanel(*ui.OpenRewardPanel, true);
    const auto& how = args[0];
    ui.OpenRewardPanel->init(args.Value<UI_OpenRewardPanel::Rewards>(0), how.valueBool ? how.valueString : "",
                             how.valueInt == 1, how.ID == 1);
});

const PanelExample example("OpenReward", [] {
    constexpr auto Me = InventoryOwner::Me;
    auto& factory = *ItemFactory::Instance;
    UI_OpenRewardPanel::Rewards rewards;
    rewards.push_back(std::make_shared<ResourceItem>(1200, "Zadudo Vudar", Me));
    rewards.push_back(factory.GetFixedDecoItem("AddonMini Parrot", false, 3, Rarity::rare, Me));
    rewards.push_back(factory.GetFixedDecoItem("Stage Campfire", false, 5, Rarity::epic, Me));
    rewards.push_back(std::make_shared<ResourceItem>(5, "Auction Tickets", Me));
    Bus::TriggerEventGeneric(EventName::OpenRewardPanel,
                             {EventArgSpec(rewards, {.valueString = "VIP Chest", .valueBool = true})});
});

constexpr int Closed = -18;  // the step that a lesson waits for
constexpr float BetweenTwo = 0.75f, PopIn = 0.35f, LongestShake = 3;
constexpr float AboveTheChest = -80, InTheMiddle = -230;  // where the things appear

}  // namespace

void UI_OpenRewardPanel::init(const Rewards& rewards, const std::string& box, bool AdExtended,
                              bool preventScreenCancelOnBG) {
    Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, {EventArg{}});
    ++m_showing;
    m_isHurried = m_isRevealed = m_flies = false;
    const bool hasFilm = AdExtended && GameDataManager::Use_Adds && UI_ValidationPopup::ShowRewardedAd;
    lockedByAds = hasFilm ? rewards : Rewards();
    m_RewardText->SetText(box.empty() ? LocaHelper::GetPhrase("ClaimReward") : LocaHelper::GetItemName(box));
    m_chest->SetActive(!box.empty());
    reward_pickMaterial->object().Get<Rect>()->SetPosition({0, box.empty() ? InTheMiddle : AboveTheChest});
    m_closed->SetActive(true);
    for (const auto& later : {m_opened, m_burst, m_rain, m_doubleRewardButton, m_CloseButton, m_bag})
        later->SetActive(false);
    reward_pickMaterial->Init(
        rewards,
        [this](const Shared<Item>& item) {
            if (m_isRevealed) Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)});
        },
        false, false);
    StopAll();
    Start(Reveal(!box.empty()));
}

void UI_OpenRewardPanel::Frame() {
    if (input::GetPointer().isDown) m_isHurried = true;
}

/// It can hardly wait. Whoever taps gets it sooner.
Routine UI_OpenRewardPanel::ShakeBox() {
    PlaySound(SoundType::Lootbox_Open_BuildUp_Quality_1);
    auto shaking = Tween::Sequence();
    for (int i = 1; i <= 6; ++i)
        shaking.Append(Tween::ShakeRotation(*m_closed, {0, 0, 2.0f + float(i)}, 0.28f)).Interval(0.2f);
    shaking.With(*this);
    for (float passed = 0; passed < LongestShake && !m_isHurried; passed += 1.0f / 30) co_await Seconds(1.0f / 30);
    shaking.Kill();
    m_closed->SetRotationZ(0);
    const bool wasHurried = std::exchange(m_isHurried, false);
    Tween::Sequence()
        .Append(Tween::Scale(*m_chest, 0.94f, 0.12f))
        .Append(Tween::Scale(*m_chest, 1, 0.2f).Ease(Ease::OutBack));
    co_await Seconds(wasHurried ? 0.15f : 0.25f);
    m_closed->SetActive(false);
    m_opened->SetActive(true);
    m_burst->SetActive(true);
    PlaySound(SoundType::Lootbox_Open_Reveal_1);
    co_await Seconds(0.3f);
}

Routine UI_OpenRewardPanel::Reveal(bool isBox) {
    if (isBox) co_await ShakeBox();
    while (!reward_pickMaterial->IsFilled()) co_await NextFrame();
    m_rain->SetActive(true);
    const int count = reward_pickMaterial->PickMaterialCount();
    for (int i = 0; i < count; ++i) {
        ShowReward(*reward_pickMaterial->itemButtons[std::size_t(i)]);
        for (float passed = 0; passed < BetweenTwo && !m_isHurried; passed += 1.0f / 30) co_await Seconds(1.0f / 30);
    }
    m_doubleRewardButton->SetActive(!lockedByAds.empty());
    m_CloseButton->SetActive(true);
    m_isRevealed = true;
}

/// Rare things burst into the light, all others just hop out.
void UI_OpenRewardPanel::ShowReward(UI_PickButton& cell) {
    const auto* rare = dynamic_cast<const IRarity*>(cell.GetItem().get());
    const bool isRare = rare && rare->ItemRarity() >= Rarity::rare;
    Object& object = cell.object();
    object.SetActive(true);
    object.SetScale(Vec3(0.2f));
    Tween::Scale(object, 1, PopIn).Ease(Ease::OutBack);
    if (isRare) Template("kit/stars").Copy(&object).Destroy(2);
    PlaySound(isRare ? SoundType::ItemReward_Popup_Rare : SoundType::ItemReward_Popup);
}

void UI_OpenRewardPanel::Finish() {
    if (m_isRevealed && !std::exchange(m_flies, true)) Start(FlyHome());
}

/// All of it lies in the bag: that is where the player sees it fly.
Routine UI_OpenRewardPanel::FlyHome() {
    constexpr float Flight = 0.32f;
    m_bag->SetActive(true);
    const Vec3 bag = m_bag->WorldPosition();
    float delay = 0;
    for (const auto& cell : reward_pickMaterial->itemButtons) {
        if (!cell->object().IsActive() || delay > 0.3f) continue;
        Tween::MoveWorld(cell->object(), bag, Flight).Ease(Ease::InQuad).Delay(delay);
        Tween::Scale(cell->object(), 0.25f, Flight).Ease(Ease::InQuad).Delay(delay);
        delay += 0.05f;
    }
    co_await Seconds(Flight + delay);
    PlaySound(SoundType::ItemCollect_Generic);
    ScreenCancel();
}

void UI_OpenRewardPanel::ClaimLockedRewardByAds() {
    if (lockedByAds.empty() || !UI_ValidationPopup::ShowRewardedAd) return;
    const auto give = [panel = Ref<UI_OpenRewardPanel>(this), showing = m_showing, copies = lockedByAds] {
        if (!panel || panel->m_showing != showing || panel->lockedByAds.empty()) return;
        panel->lockedByAds.clear();
        panel->m_doubleRewardButton->SetActive(false);
        for (const auto& copy : copies)
            if (const auto supply = Cast<ResourceItem>(copy))
                BaseRessourcesManager::Instance->AddResource(*supply);
            else
                copy->Clone(InventoryOwner::Me, true);
        Inventory::Instance().SaveInventory(false);
        Bus::TriggerEvent(EventName::UnlockByAd);
        PlaySound(SoundType::Generic_Unlock_Slot);
    };
    UI_ValidationPopup::ShowRewardedAd(give);
}

void UI_OpenRewardPanel::Hidden() {
    for (const auto& cell : reward_pickMaterial->itemButtons) {
        Tween::KillAll(cell->object());
        cell->object().SetScale(Vec3(1));
        cell->object().SetActive(false);
    }
    Bus::TriggerEventGeneric(EventName::NextTutorialStep, {EventArg{.ID = Closed}});
}

}  // namespace tundrel
