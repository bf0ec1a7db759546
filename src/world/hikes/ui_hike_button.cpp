#include "world/hikes/ui_hike_button.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/generic_item.h"
#include "items/kinds/lootbox.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/characters/widgets/ui_pick_button.h"

namespace tundrel {

using namespace engine;

static const KnownType<UI_HikeButton> known;

Vec3 UI_HikeButton::HikePath::getCurrentPosition(float relativeTime) const {
    return glm::mix(Points.front().place, Points.back().place, std::clamp(relativeTime, 0.0f, 1.0f));
}

int UI_HikeButton::HikePath::GetHighestPassedPoint(float relativeTime) const {
    const auto ahead =
        std::ranges::find_if(Points, [=](const PathPoint& point) { return point.relativeTimeToPoint > relativeTime; });
    return std::max(0, int(ahead - Points.begin()) - 1);
}

void UI_HikeButton::Created() {
    for (std::size_t i = 0; i < m_stones.size(); ++i)
        m_Path.Points.push_back(
            {m_stones[i]->Position(), float(i) / float(std::max<std::size_t>(1, m_stones.size() - 1))});
    Every(
        1,
        [this] {
            if (object().IsActive()) setupRewards();
        },
        1);
}

void UI_HikeButton::Shown() {
    currentTime = HikeDuration;
    const auto herd = Inventory::Instance().GetAlpacas(false, InventoryOwner::Me);
    if (!herd.empty()) placeAlpaca(herd.front());
    setupRewards();
}

void UI_HikeButton::placeAlpaca(const Shared<Alpaca>& alpaca) {
    updateAlpacaPosition(RelativeTime());
    m_dynRenderer->SetAlpaca(alpaca, [this] { m_dynRenderer->SetWalkSpeed(1); });
}

void UI_HikeButton::updateAlpacaPosition(float relativeTime) {
    constexpr float ALPACA_PLACEMENT_OFFSET = 2;
    m_dynRenderer->object().SetPosition(m_Path.getCurrentPosition(relativeTime) + Vec3(0, ALPACA_PLACEMENT_OFFSET, 0));
}

void UI_HikeButton::Frame() {
    currentTime -= clock::Delta();
    m_TimerText->SetText(KVRUtils::WithDecimals(currentTime, 1));
    updateAlpacaPosition(RelativeTime());
}

void UI_HikeButton::setupRewards() {
    constexpr auto OnlyShown = InventoryOwner::TradingMission;
    const int passed = m_Path.GetHighestPassedPoint(RelativeTime());
    for (int i = 0; i < int(m_RewardButtons.size()); ++i) {
        Shared<Item> item;
        if (random::Range(0, 2) == 0)
            item = std::make_shared<LootboxItem>(1, "Mystery Box", OnlyShown, 1);
        else
            item = std::make_shared<GenericItem>(1, "GenericAlpacaAccessorie", OnlyShown);
        auto& button = *m_RewardButtons[std::size_t(i)];
        button.button().OnClick.RemoveAll();
        button.SetIcon(item, [item, isPassed = i < passed] {
            if (isPassed) return claimReward(*item);
            Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)});
        });
    }
}

void UI_HikeButton::claimReward(const Item& item) { log::Info("Claim Reward " + item.ItemTypeName()); }

}  // namespace tundrel
