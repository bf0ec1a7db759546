#include <algorithm>
#include <map>

#include "core/event_bus.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "framework/ask_to_proceed.h"
#include "game/game_data_manager.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/hike_pick_button.h"
#include "world/hikes/hike_rewards.h"
#include "world/hikes/single_hike_behavior.h"

// What lies on the way of a hike: pins that show it, and what happens when one picks it up.
namespace tundrel {

using namespace engine;

void SingleHikeBehavior::setupRewardButtons() {
    constexpr Vec2 OverTheStone{0, -8};
    auto& record = Record();
    if (!hike_rewards::FitsTrack(m_map.path, record)) {
        hike_rewards::RerollRewardTrack(m_map.path, record);
        HikeMapBehavior::Instance->SaveHike();
    }
    for (int i = 0; i < int(m_finds.size()); ++i) {
        Find& find = m_finds[std::size_t(i)];
        if (find.button) find.button->object().Destroy();
        if (find.print) find.print->Destroy();
        find = {};
        if (!m_map.path.Offers(i)) continue;
        if (std::ranges::count(record.cR, i)) {
            find.state = RewardState::Gone;
            LeavePrint(i);
            continue;
        }
        const auto item = hike_rewards::Preview(hike_rewards::KeyOf(m_map.path, record, i),
                                                hike_rewards::RarityOf(m_map.path, record, i));
        Object& pin = Template("panels/HikeReward").Copy(&m_scenery.Pins().object());
        pin.SetName("Find" + std::to_string(i));
        pin.Get<Rect>()->SetPosition(
            HikeScenery::OnSheet(m_map.path.hikeWaypoints[std::size_t(i)].Place + OverTheStone));
        find.button = pin.Get<HikePickButton>();
        find.button->SetButton(item, [this, i, item] { SelectItem(i, item); });
    }
}

void SingleHikeBehavior::LeavePrint(int waypoint) {
    m_finds[std::size_t(waypoint)].print =
        &m_scenery.PutOnTheWay("hike-print", m_map.path.hikeWaypoints[std::size_t(waypoint)].Place);
}

bool SingleHikeBehavior::FindsEverything() const {
    return hikedAlpaca && hikedAlpaca->HeroIndex == ItemFactory::ADVENTURE_HERO_INDEX;
}

/// What lies off the way is small.
void SingleHikeBehavior::ScaleButtons() {
    constexpr float Small = 0.6f, Change = 0.2f;
    for (int i = 0; i < int(m_finds.size()); ++i)
        if (const auto& button = m_finds[std::size_t(i)].button)
            Tween::Scale(button->object(), m_route.Holds(i) || FindsEverything() ? 1 : Small, Change);
}

/// She has taken the other way there, or the one that leads to it.
bool SingleHikeBehavior::IsLost(int waypoint, float walked) const {
    const auto& places = m_map.path.hikeWaypoints;
    const auto& place = places[std::size_t(waypoint)];
    return walked >= place.StartTrackPercentage ||
           (place.PreCheckID != HikeWaypoint::None &&
            walked >= places[std::size_t(place.PreCheckID)].StartTrackPercentage);
}

void SingleHikeBehavior::CheckRewards() {
    constexpr int Arrived = 1, Claimable = 1, Gone = 2;
    const float walked = GetPercentage();
    for (int i = 0; i < int(m_finds.size()); ++i) {
        Find& find = m_finds[std::size_t(i)];
        if (!find.button || find.state == RewardState::Gone) continue;
        const bool isOnTheWay = m_route.Holds(i);
        if (isOnTheWay || FindsEverything()) {
            if (find.state != RewardState::Pending ||
                walked < m_map.path.hikeWaypoints[std::size_t(i)].RewardPercentage)
                continue;
            find.state = RewardState::Claimable;
            find.button->SetRewardClaimAble(Claimable);
            if (!isOnTheWay) find.button->EnableAdventureCatchSkin();
        } else if (hikedAlpaca && IsLost(i, walked)) {
            find.state = RewardState::Gone;
            find.button->SetRewardClaimAble(Gone);
        }
    }
    if (walked == 1 && !std::exchange(CheckCompleted, true))
        Bus::TriggerEventWithID(EventName::ClaimableHikeState, Arrived);
}

// --- Picking up

void SingleHikeBehavior::SelectItem(int waypoint, const Shared<Item>& item) {
    if (m_finds[std::size_t(waypoint)].state == RewardState::Claimable) return AskToPick(waypoint);
    BlockPins();
    Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)});
}

/// What finds no room may wait on the way. Whoever takes what lies at the goal takes all the rest.
void SingleHikeBehavior::AskToPick(int waypoint) {
    const bool takesAll = waypoint == m_map.path.LastWaypoint();
    std::map<std::string, int> sums;
    for (int i = 0; i < int(m_finds.size()); ++i) {
        if ((!takesAll && i != waypoint) || m_finds[std::size_t(i)].state != RewardState::Claimable) continue;
        const auto [type, amount] = hike_rewards::AmountOf(hike_rewards::KeyOf(m_map.path, Record(), i));
        sums[type] += amount;
    }
    AskIfTooMuch(Supplies(sums.begin(), sums.end()), [hike = Ref(this), waypoint, takesAll] {
        if (hike) takesAll ? hike->ClaimAllRestRewards() : hike->pickReward(waypoint);
    });
}

void SingleHikeBehavior::pickReward(int waypoint) {
    constexpr int Gone = 2;
    auto& record = Record();
    Find& find = m_finds[std::size_t(waypoint)];
    if (find.state != RewardState::Claimable) return;
    find.state = RewardState::Gone;
    find.button->SetRewardClaimAble(Gone);
    LeavePrint(waypoint);
    record.cR.push_back(waypoint);
    record.CRP = hike_rewards::RewardingPercentage(m_map.path, record, m_route);
    const auto reward = hike_rewards::GetReward(hike_rewards::KeyOf(m_map.path, record, waypoint),
                                                hike_rewards::RarityOf(m_map.path, record, waypoint));
    HikeMapBehavior::Instance->SaveHike();
    if (reward) ShowRewards({reward});
}

std::vector<Shared<Item>> SingleHikeBehavior::CollectAll() {
    const auto& record = Record();
    std::vector<Shared<Item>> rewards;
    for (int i = 0; i < int(m_finds.size()); ++i) {
        if (m_finds[std::size_t(i)].state != RewardState::Claimable) continue;
        m_finds[std::size_t(i)].state = RewardState::Gone;
        if (const auto reward = hike_rewards::GetReward(hike_rewards::KeyOf(m_map.path, record, i),
                                                        hike_rewards::RarityOf(m_map.path, record, i)))
            rewards.push_back(reward);
    }
    return rewards;
}

void SingleHikeBehavior::ShowRewards(const std::vector<Shared<Item>>& rewards) {
    constexpr int StaysOpen = 1;  // a tap beside it doesn't close it
    BlockPins();
    Bus::TriggerEventGeneric(EventName::OpenRewardPanel,
                             {EventArgSpec(rewards, {.ID = StaysOpen, .valueInt = GameDataManager::Use_Adds ? 1 : 0})});
}

void SingleHikeBehavior::BlockPins() {
    for (Canvas* sheet : {&m_scenery.Pins(), &m_scenery.Buttons()}) sheet->SetTakesPointer(false);
    for (const auto closed : {EventName::ScreenCancel, EventName::ScreenCancel_Instant})
        Bus::StartListening(closed, this, &SingleHikeBehavior::FreePins);
}

void SingleHikeBehavior::FreePins() {
    for (Canvas* sheet : {&m_scenery.Pins(), &m_scenery.Buttons()}) sheet->SetTakesPointer(true);
    for (const auto closed : {EventName::ScreenCancel, EventName::ScreenCancel_Instant})
        Bus::StopListening(closed, this, &SingleHikeBehavior::FreePins);
}

}  // namespace tundrel
