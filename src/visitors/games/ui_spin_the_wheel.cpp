#include "visitors/games/ui_spin_the_wheel.h"

#include <cmath>
#include <utility>

#include "core/event_bus.h"
#include "economy/reward_lookups.h"
#include "engine/base/random.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "online/google_mobile_ads_manager.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/farm/in_game_ui.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known =
    KnownType<UI_SpinTheWheel>().Call<&UI_SpinTheWheel::StartAdButton>().Call<&UI_SpinTheWheel::StartWheel>();

const PanelEvent<UI_Director> opens(EventName::OpenSpinTheWheelUI,
                                    [](UI_Director& ui) { ui.Open(ui.SpinTheWheelPanel); });

const PanelExample example("SpinTheWheel", [] {
    ExampleAlpaca();
    Bus::TriggerEvent(EventName::OpenSpinTheWheelUI);
});

constexpr float PartAngle = 45, LampAngle = 22.5f;

float AngleOf(const Object& wheel) {
    const Quat turn = wheel.Rotation();
    return glm::degrees(2 * std::atan2(turn.z, turn.w));
}

}  // namespace

void UI_SpinTheWheel::Shown() {
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    if (!herd.empty()) m_guest->SetAlpaca(*random::Pick(herd));
    m_wheel->SetRotationZ(0);
    m_prize->SetActive(false);
    m_feast->SetActive(false);
    CloseButton->SetActive(true);
    StartButton->SetActive(true);
    setupRewards();
}

void UI_SpinTheWheel::setupRewards() {
    auto& films = *GoogleMobileAdsManager::Instance;
    SpinCountText->SetText(std::to_string(lucky_wheel::SpinsPerDay - films.GetSpinningWheelCount(true)));
    if (films.rolledRewards.empty()) films.rolledRewards = lucky_wheel::RollRewards();
    m_layout = lucky_wheel::LayOut(films.rolledRewards);
    for (std::size_t i = 0; i < wheelParts.size(); ++i) {
        const auto tag = m_layout[i].rewardTag;
        wheelParts[i]->SetSprite(lucky_wheel::PictureOf(tag));
        const int amount = lucky_wheel::AmountOf(tag);
        wheelParts[i]->object().Find("Many")->Get<Text>()->SetText(amount > 0 ? ShortAmount(amount) : "");
    }
}

void UI_SpinTheWheel::ResetUIAndRewards() {
    GoogleMobileAdsManager::Instance->rolledRewards.clear();
    Shown();
}

void UI_SpinTheWheel::StartAdButton() {
    GoogleMobileAdsManager::Instance->ShowRewardedAd(
        [panel = Ref(this)] {
            if (panel) panel->StartWheel();
        },
        AdType::SpinningWheel);
}

/// The film counts as soon as this is over, and whoever leaves now has won all the same.
void UI_SpinTheWheel::StartWheel() {
    auto& films = *GoogleMobileAdsManager::Instance;
    const int spin = films.GetSpinningWheelCount(false) + 1;
    const int target = lucky_wheel::GetRolledIndex(m_layout, RewardLookups::GetSpinningWheelInfo(), spin,
                                                   films.GetSpinningWheelColorPigment());
    const auto tag = m_layout[std::size_t(target)].rewardTag;
    m_unseen = lucky_wheel::Pay(tag);
    Inventory::Instance().SaveInventory(false);
    if (tag == RewardTag::RareColorPigment) films.ClaimColorPigment();
    films.rolledRewards.clear();
    CloseButton->SetActive(false);
    StartButton->SetActive(false);
    if (object().IsActive()) Start(Spin(target));
}

Routine UI_SpinTheWheel::Spin(int target) {
    constexpr float Turning = 5.5f, Pecking = 0.4f, Admiring = 2.6f;
    const float turns = 360.0f * float(random::Range(4, 7));
    m_lamp = 0;
    Tween::Turn(*m_wheel, turns + PartAngle * float(target), Turning).Ease(Ease::OutCubic);
    co_await Seconds(Turning);
    Tween::Sequence().Append(Tween::Turn(*m_hen, -14, 0.1f)).Append(Tween::Turn(*m_hen, 0, 0.2f));
    PlaySound(SoundType::UI_Click_Nr2);
    co_await Seconds(Pecking);
    Show(m_layout[std::size_t(target)]);
    co_await Seconds(Admiring);

    const auto won = std::exchange(m_unseen, {});
    const bool isOver = GoogleMobileAdsManager::Instance->GetSpinningWheelCount(true) >= lucky_wheel::SpinsPerDay;
    if (isOver)
        Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    else
        ResetUIAndRewards();
    Bus::TriggerEventGeneric(EventName::OpenRewardPanel, {EventArgSpec(won, {.ID = 1})});
    Bus::TriggerEvent(EventName::UpdateResourceUI);
}

/// The prize grows out of its part.
void UI_SpinTheWheel::Show(const lucky_wheel::WheelPart& part) {
    m_prizeFrame->SetSprite("kit-frame-" + std::string(NameOf(part.PartRarity)));
    m_prizeIcon->SetSprite(lucky_wheel::PictureOf(part.rewardTag));
    m_prizeAmount->SetText(ShortAmount(lucky_wheel::AmountOf(part.rewardTag)));
    m_prize->SetActive(true);
    m_prize->SetScale(Vec3(0.1f));
    Tween::Scale(*m_prize, 1, 0.4f).Ease(Ease::OutBack);
    m_feast->SetActive(true);
    m_guest->Cheer();
    PlaySound(part.PartRarity >= Rarity::epic ? SoundType::ItemReward_Popup_Rare : SoundType::ItemReward_Popup);
}

/// Her beak ticks along the lamps. The things hang upright like the seats of a big wheel.
void UI_SpinTheWheel::Frame() {
    m_go->SetNotYet(GoogleMobileAdsManager::Instance->IsTooSoon());
    const float angle = AngleOf(*m_wheel);
    for (const auto& thing : wheelParts) thing->object().SetRotationZ(-angle);
    const int lamp = int(std::floor(angle / LampAngle));
    if (std::exchange(m_lamp, lamp) == lamp) return;
    Tween::KillAll(*m_hen);
    m_hen->SetRotationZ(-5);
    Tween::Turn(*m_hen, 0, 0.12f);
    PlaySound(SoundType::UI_Click);
}

void UI_SpinTheWheel::Hidden() {
    Tween::KillAll(*m_wheel);
    if (!std::exchange(m_unseen, {}).empty()) Bus::TriggerEvent(EventName::UpdateResourceUI);
}

}  // namespace tundrel
