#include "farm/characters/stories/emerging_story_manager.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/farm_steps.h"
#include "core/unbiased_time.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/characters/base_happiness_manager.h"
#include "farm/dress/style_factory.h"
#include "framework/panel_navigator.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/character.h"

namespace tundrel {

using namespace engine;

static const KnownType<EmergingStoryManager> known;

void EmergingStoryManager::Created() {
    Instance = this;
    FarmSteps::Join(FarmStep::ResetAllButton, this, [this] { ResetAllStories(); });
}

// --- When

/// Nobody builds, and no story is told.
bool EmergingStoryManager::IsQuiet() const {
    const auto grids = BaseGridSystem::Instance;
    if (StyleFactory::Instance->IsInBaseSkinning) return false;
    return grids && grids->baseState == BaseState::BaseIdle && PressableButtonSubmitManager::Instance &&
           GameDataManager::IsFarmReady();
}

void EmergingStoryManager::Frame() {
    if (!IsQuiet()) return;
    if (m_story && (m_story->who->IsDeleted || m_story->who->Owner() != InventoryOwner::Me)) ResetAllStories();
    constexpr PanelRef<> StoryPanel{"EmergingStory"};
    const bool waits = m_story ? m_story->Arrived : PanelNavigator::Instance->IsShown(StoryPanel);
    eventCheckupCounter = waits ? 0 : eventCheckupCounter + clock::Delta();
    if (eventCheckupCounter <= EventCheckupTime) return;
    eventCheckupCounter = 0;
    if (m_story) return ResetAllStories();  // he has not come to where one could meet him
    const auto possible = PossibleStories();
    if (const auto* type = random::Pick(possible)) StartStory(*type);
}

/// The market comes first.
std::vector<EmergingStoryType> EmergingStoryManager::PossibleStories() const {
    if (!opens::Visitors.IsReached()) return {};
    std::vector<EmergingStoryType> possible;
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<EmergingStoryType>>([&](auto kind) {
        const bool isLocked = IsWaiting("hired") && kind.value != EmergingStoryType::FeedAlpacaBerry;
        if (!isLocked && Wish::Of(kind.value).WhoHasIt()) possible.push_back(kind.value);
    });
    if (std::ranges::count(possible, EmergingStoryType::BetterAtTrading)) return {EmergingStoryType::BetterAtTrading};
    return possible;
}

void EmergingStoryManager::LockedAllHumanEvents() {
    constexpr float HalfAMinute = 30;
    if (!IsWaiting("hired")) After(HalfAMinute, [] {}, "hired");
}

// --- Who

bool EmergingStoryManager::HasStory(const Character& somebody) {
    return Instance && Instance->m_story && Instance->m_story->who.get() == &somebody;
}

void EmergingStoryManager::StartStory(EmergingStoryType type) {
    const auto who = Wish::Of(type).WhoHasIt();
    if (!who) return;
    m_story = EmergingElement{type, who};
    if (BaseHappinessManager::Instance) BaseHappinessManager::Instance->RemoveMoveable(who);
    ValidateStoryStartPos();
}

static bool IsOpen(const Shared<Building>& room) { return room && room->IsBuilded && room->IsNotOnUpgrade(); }

/// Who is nowhere in particular goes where one can meet him.
void EmergingStoryManager::ValidateStoryStartPos() {
    const auto who = m_story->who;
    if (IsOpen(who->GetPlacedBuilding())) return ShowCloud();
    const char* places[] = {"LivingQuarter", "Office"};
    if (random::Range(0, 2) == 1) std::swap(places[0], places[1]);
    for (const char* place : places) {
        const auto building = Cast<Building>(Inventory::Instance().GetFirstItem(place));
        if (!IsOpen(building) || !BaseRoom::Of(building)) continue;
        return BaseRoom::Of(building)->SetDynamicToRoom(who, false, Vec3(0), [this, who] {
            if (HasStory(*who)) ShowCloud();
        });
    }
    m_story.reset();
}

void EmergingStoryManager::ShowCloud() {
    m_story->Arrived = true;
    const auto cloud = Template("farm/Wishes").Find(Wish::Of(m_story->type).Name());
    PressableButtonSubmitManager::Instance->AddStoryPressable(*cloud, m_story->who);
}

// --- What becomes of it

void EmergingStoryManager::ActivateStory(UniqueId id) {
    constexpr std::int64_t MinBerryWaitMin = 30;
    if (!m_story || m_story->who->UniqueID != id) return;
    const auto [type, who, hasArrived] = *m_story;
    if (type == EmergingStoryType::FeedAlpacaBerry)
        GameDataManager::Instance->LastTriggeredBerry =
            UnbiasedTime::GetNetworkTime().Ticks + MinBerryWaitMin * 60 * clock::TicksPerSecond;
    ResetAllStories();
    const std::function<void()> grant = [type, who] { Wish::Of(type).Grant(who); };
    Bus::TriggerEventGeneric(EventName::OpenEmergingStoryPanel,
                             {EventArgSpec(Shared<Item>(who), {.valueInt = int(type)}), EventArgSpec(grant)});
}

void EmergingStoryManager::RemoveEmeringID(UniqueId id) {
    if (m_story && m_story->Arrived && m_story->who->UniqueID == id) ResetAllStories();
}

void EmergingStoryManager::RoomHasChanged(UniqueId room) {
    if (!m_story || !m_story->Arrived) return;
    const char* wanted = Wish::Of(m_story->type).room;
    const auto changed = Inventory::Instance().GetItemByID(room);
    if (wanted && changed && changed->ItemTypeName() == wanted) ResetAllStories();
}

void EmergingStoryManager::ResetAllStories() {
    if (const auto story = std::exchange(m_story, std::nullopt); story && PressableButtonSubmitManager::Instance)
        PressableButtonSubmitManager::Instance->RemoveStoryButton(UniqueId(story->who->UniqueID));
}

}  // namespace tundrel
