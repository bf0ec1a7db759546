#include "tutorials/due_lessons.h"

#include <algorithm>

#include "core/lessons.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/scene/world.h"
#include "farm/dress/style_factory.h"
#include "farm/jobs/process_manager.h"
#include "farm/quiet_moment.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "online/firebase_manager.h"
#include "quests/hints/fallback_state_manager.h"
#include "quests/quest_manager.h"

namespace tundrel {

namespace {

bool IsDue(Lesson lesson, const Opening& opening = {}) {
    return IsQuiet() && !HasLearned(lesson) && opening.IsReached();
}

bool SomebodyIsGrown() {
    return std::ranges::any_of(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me), [](auto& alpaca) {
        return !alpaca->isAdult() && ProcessManager::Instance->IsReady(alpaca->UniqueID);
    });
}

/// The lesson itself knows whether somebody would give more wool.
void ShowHowToShearBetter() {
    if (!IsDue(Lesson::BetterShearingAlpaca, {.market = {0, 6}})) return;
    const auto rooms = Inventory::Instance().GetItemByName("ShearingRoom");
    if (rooms.size() != 1 || ProgressManager::Instance->AllreadyCompleted(2, 0))
        return SetLearned(Lesson::BetterShearingAlpaca);
    const auto room = engine::Cast<Building>(rooms.front());
    if (room && room->IsBuilded) BeginLesson(Lesson::BetterShearingAlpaca);
}

/// A windmill for the garden, once the office is large enough to think of such things.
void ShowHowToDress() {
    if (!IsDue(Lesson::BaseSkinning)) return;
    const std::string windmill = "GAWindmill";
    if (SkinningSave::Load().Owns(windmill)) return SetLearned(Lesson::BaseSkinning);
    if (opens::BaseSkinning.IsReached() && FirebaseManager::CheckStyleBundle(windmill, "garden", true))
        BeginLesson(Lesson::BaseSkinning);
}

/// It is taught when the barbershop is finished, unless the player was busy then.
void ShowTheBarber() {
    if (!IsDue(Lesson::Training)) return;
    const auto shop = engine::Cast<Building>(Inventory::Instance().GetFirstItem("Barbershop"));
    if (shop && shop->IsBuilded) BeginLesson(Lesson::Training);
}

}  // namespace

void BeginDueLessons() {
    if (IsDue(Lesson::GrowUp, {.market = {0, 8}}) && SomebodyIsGrown()) BeginLesson(Lesson::GrowUp);
    ShowHowToShearBetter();
    const auto tasks = engine::world::Find<QuestManager>();
    if (IsDue(Lesson::DailyQuest) && tasks && tasks->GetCompletedDailyCount() > 0) BeginLesson(Lesson::DailyQuest);
    ShowHowToDress();
    ShowTheBarber();
    if (IsDue(Lesson::AlpacaAccessory, opens::AlpacaOutfits)) BeginLesson(Lesson::AlpacaAccessory);
    if (IsDue(Lesson::AlpacaAccessoryUpgrade) && HasLearned(Lesson::BusRush))
        BeginLesson(Lesson::AlpacaAccessoryUpgrade);
    if (IsQuiet()) FallbackStateManager::Instance->CheckColorFallback();
    if (IsDue(Lesson::FarmersLeague, opens::FarmersLeague)) BeginLesson(Lesson::FarmersLeague);
}

}  // namespace tundrel
