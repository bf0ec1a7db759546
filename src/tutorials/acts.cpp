#include "tutorials/acts.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/scene/world.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "quests/quest_claims.h"
#include "quests/quest_manager.h"
#include "tutorials/clear_view.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_sequnce.h"

namespace tundrel {

using engine::Shared, engine::Vec3;
using Bus = KVREventManager;

namespace {

TutorialSequnce& Lessons() { return *TutorialManager::Instance->currentSequence; }

/// The end of a way that began in this row. A later row waits for its own.
std::function<void()> Arrival() {
    return [lesson = TutorialManager::Instance->currentSequence, row = Lessons().SequenceIndex] {
        if (lesson) lesson->Arrived(row);
    };
}

Act LeadTo(std::function<std::vector<Vec3>()> places, float seconds) {
    return [places = std::move(places), seconds](Step& step) {
        auto points = places();
        if (points.empty()) return;
        ++step.ways;
        step.EndsBy(Step::Takes::AWay, {int(Trigger::ACTIONAFTERBLEND)});
        Bus::TriggerEventGeneric(EventName::BlendToPosition,
                                 {EventArgSpec(std::move(points), {.valueFloat = seconds}), EventArgSpec(Arrival())});
    };
}

template <class Somebody>
std::vector<Shared<Character>> ThoseIn(const std::string& room, const std::vector<Shared<Somebody>>& all) {
    std::vector<Shared<Character>> there;
    for (const auto& somebody : all)
        if (const auto place = somebody->GetPlacedBuilding(); place && place->ItemTypeName() == room)
            there.push_back(somebody);
    return there;
}

}  // namespace

Act Say(std::string key, Voice voice) {
    return [key = std::move(key), voice = std::move(voice)](Step& step) {
        step.talk = Dialog{.CharacterName = voice.name, .LocaKey = key, .name = key, .Mood = voice.mood};
        if (voice.helper) step.talk->Helper = voice.helper();
        if (voice.about)
            for (const auto& somebody : voice.about()) step.talk->About.push_back(somebody->SpawnedMesh);
        step.EndsBy(Step::Takes::ATalk, {int(Trigger::TRIGGERTUTORIALENDINGDUDE)});
    };
}

Act Point(Target target, int sentence, PresettedSetting form) {
    return [=](Step& step) { step.pointers.push_back({{target}, form, sentence}); };
}

Act Visit(Target target) {
    return LeadTo(
        [=]() -> std::vector<Vec3> {
            const auto thing = target->OnFarm();
            return thing ? std::vector{clear_view::Near(*thing)} : std::vector<Vec3>();
        },
        0);
}
Act Visit(std::vector<Vec3> places, float seconds) {
    return LeadTo([=] { return places; }, seconds);
}

Act Play(std::function<engine::Routine()> scene) {
    return [scene = std::move(scene)](Step& step) {
        ++step.ways;
        step.EndsBy(Step::Takes::AWay, {int(Trigger::ACTIONAFTERBLEND)});
        Lessons().Play(scene());
    };
}

Act Press(std::vector<Target> targets, PresettedSetting form) {
    return [=](Step& step) {
        step.pointers.push_back({targets, form});
        if (const int told = targets.back()->Told()) step.EndsBy(Step::Takes::ADeed, {told});
    };
}

/// A row's words in one.
static Act Together(std::vector<Act> acts) {
    return [acts = std::move(acts)](Step& step) {
        for (const Act& act : acts) act(step);
    };
}

// Functions: lessons of other files ask for them while they are set up.
static Target TaskList() { return "QuestLogButton"; }
static Target TrackedTask() { return "QuestLogWay/Tracked"; }

Act OpenTasks() {
    return Together({Press(TaskList(), TrackedTask()), Await(Trigger::TRIGGERQUESTBUTTON),
                     Await(Trigger::TRIGGERTRACKINGQUESTBUTTON)});
}
Act GoToTask() { return Together({Press(TaskList(), "QuestLog/GoToButton"), Await(Trigger::TRIGGERGOTOQUESTBUTTON)}); }
Act ClaimTask(std::string key) {
    const Act claim = Await(Trigger::TRIGGERCLAIMREWARDBUTTON);
    const std::string ofChosen = "QuestLog/ClaimRewardButton";
    if (key.empty()) return Together({Press(TaskList(), ofChosen), claim});
    return Together({Press(TaskList(), ofChosen, "QuestLog/" + key + "/ClaimRewardButton"), claim,
                     Until([key] { return !IsTaskOpen(key); })});  // also when the game was left meanwhile
}
bool IsTaskOpen(const std::string& key) {
    const auto open = engine::world::Find<QuestManager>()->GetActiveStoryQuests();
    return std::ranges::count(open, key, &StoryQuest::ProgressionCheck) > 0;
}

Act Drag(People who, std::string room) {
    return [=](Step& step) {
        const auto isThere = [room](const Shared<Character>& somebody) {
            const auto place = somebody->GetPlacedBuilding();
            return place && place->ItemTypeName() == room && !DynamicManager::Instance->IsDragging();
        };
        auto people = who();
        std::erase_if(people, isThere);
        if (people.empty()) return;
        step.carrying = {people, Room(room)};
        step.EndsBy(Step::Takes::ADeed, {.isSo = [=] { return std::ranges::any_of(people, isThere); }});
    };
}

Act ChoosePlace(int grid, engine::Vec2 cell, int catalogue) {
    const auto hasLeft = [] { return BaseGridSystem::Instance->baseState != BaseState::Building; };
    return Together({Until(hasLeft, catalogue), Press(FreeCell(grid, cell)), Await(Trigger::PLACEDROOM)});
}

Act AlsoAllow(Target target) {
    return [=](Step& step) { step.allowed.push_back(target); };
}

Act Await(Trigger trigger, int row) {
    return [=](Step& step) { step.exits.push_back({.told = int(trigger), .row = row}); };
}
Act AwaitTap(Target target, int row) {
    return [=](Step& step) { step.exits.push_back({.told = target->Told(), .row = row}); };
}
Act Until(std::function<bool()> condition, int row) {
    return [=](Step& step) { step.exits.push_back({.isSo = condition, .row = row}); };
}

Act Do(std::function<void()> deed) {
    return [=](Step&) { deed(); };
}
Act Open(std::function<void()> panel) {
    return [=](Step& step) { step.toOpen.push_back(panel); };
}
Act Select(std::string type) {
    return Do([=] {
        if (const auto room = FindRoom(type)) SelectRoom(*room);
    });
}
Act Later(float seconds, std::vector<Act> acts) {
    return [=](Step& step) {
        for (const Act& act : acts) step.later.emplace_back(seconds, act);
    };
}
Act Keep() {
    return Do([] { TutorialManager::Instance->SaveHere(); });
}
/// In the next frame: whoever has led here is still handing out what the player gets for it.
Act Checkpoint() {
    return Later(0, [](Step&) { TutorialManager::Instance->Checkpoint(); });
}
Act ToMatch(int rowIfNot) {
    return [=](Step& step) {
        constexpr double LongestWay = 15;
        TutorialManager::Instance->SaveHere();
        step.exits.push_back(
            {.isSo = [since =
                          engine::clock::UnscaledNow()] { return engine::clock::UnscaledNow() > since + LongestWay; },
             .row = rowIfNot});
    };
}
Act Count() {
    return Do([] { Lessons().SendEventIDAndIncrement(); });
}

void CloseTopPanel() { Bus::TriggerEvent(EventName::ScreenCancel); }
void CloseAllPanels() { Bus::TriggerEvent(EventName::CloseAllPanels); }
void ReleaseFocus() { TutorialManager::ReleaseFocus(); }
void LetThemWalk(bool on) { Bus::TriggerEventWithID(EventName::StopMoving, on ? 0 : 1); }

Shared<Character> Chosen() { return Lessons().Chosen(); }
People AlpacasIn(std::string room) {
    return [=] { return ThoseIn(room, Inventory::Instance().GetAlpacas(true, InventoryOwner::All)); };
}
People HelpersIn(std::string room) {
    return [=] { return ThoseIn(room, Inventory::Instance().GetWorker(InventoryOwner::All)); };
}

void FillUp(const std::string& type, unsigned need) {
    auto owned = Inventory::Instance().GetFirstItem(type);
    if (!owned) owned = ResourceItem::Create(0, 0, type, true, InventoryOwner::Me);
    if (owned->Level() < need) owned->ChangeLevel(need);
}

void SettleIn() {
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Init)) Seat(alpaca, "Stable");
}

void Seat(const Shared<Character>& somebody, const std::string& type, bool atOnce) {
    const auto room = BaseRoom::Of(FindRoom(type));
    if (!somebody || !room) return;
    room->SetDynamicToRoom(somebody, atOnce, room->object().WorldPosition(), {});
    if (somebody->Owner() != InventoryOwner::Me) somebody->ChangeOwner(InventoryOwner::Me, true);
}

void PutUp(const std::string& type, int grid, engine::Vec2 cell) {
    auto& grids = *BaseGridSystem::Instance;
    const auto room = Building::Create(0, 1, type, true, InventoryOwner::Me);
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, type, 1);
    room->GridID = grid;
    room->GridIndicies->clear();
    for (int i = 0; i < Inventory::Instance().GetTypeSlotSize(type); ++i)
        room->GridIndicies->push_back(grids.GetCellID(int(cell.x) + i, int(cell.y), GridId(grid)));
    room->IsBuilded = true;
    grids.addRoom(room);
    grids.SetCells(room, CellState::Occupied);
    grids.SetMeshToGridPos(room, {[] { Bus::TriggerEvent(EventName::UpdateStyle); }});
    Inventory::Instance().SaveInventory(false);
}

void CloseTasks(std::initializer_list<int> places) {
    const auto tasks = engine::world::Find<QuestManager>();
    auto& progress = tasks->GetQuestProgress();
    for (const auto& quest : GamedataHandler::GetStoryQuests(progress.HQTier)) {
        const int place = quest.OverallProgressionId;
        if (!std::ranges::count(places, place) || !progress.HasQuest(place)) continue;
        quest_claims::Pay(quest_claims::RewardsOf({.StoryQuest = quest}));
        progress.RemoveQuest(place);
    }
    tasks->SaveQuestState();
}

bool HasWon(BiomLevel market) { return ProgressManager::Instance->AllreadyCompleted(market.Biom, market.Level); }

}  // namespace tundrel
