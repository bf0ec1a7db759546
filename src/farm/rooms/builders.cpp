#include "engine/base/numbers.h"
#include "engine/scene/routine.h"
#include "farm/base_grid_system.h"
#include "farm/jobs/process_manager.h"
#include "farm/room_timer.h"
#include "items/kinds/building.h"

// Builders come to a new room, and shorten the time.
namespace tundrel {

namespace {

/// They take half of the remaining time off, in a few cuts that can be watched.
engine::Routine BuildersAtWork(engine::Shared<Building> building) {
    constexpr int Steps = 4;
    const IDRef job{0, building->GetRoomID(), building->GridID, 0};
    const auto timer = [job] { return TimerDrawer::Instance ? TimerDrawer::Instance->GetDrawerByIDRef(job) : nullptr; };
    co_await engine::Until([building, timer] { return building->IsDeleted || (building->SpawnedMesh && timer()); });
    if (building->IsDeleted) co_return;
    timer()->StartBuilderSequence();

    auto& processes = *ProcessManager::Instance;
    const int cut = engine::ToInt(float(processes.CompleteQueueTime(job)) * 0.5f / Steps);
    co_await engine::Seconds(1);
    for (int i = 0; i < Steps; ++i) {
        if (const int left = processes.CompleteQueueTime(job); left > 0)
            processes.ReduceRelativPercentage(job, float(cut) * 100.0f / float(left));
        co_await engine::Seconds(0.5);
    }
}

}  // namespace

void Building::BuildingAlpacaSequence() {
    if (BaseGridSystem::Instance) BaseGridSystem::Instance->Start(BuildersAtWork(As<Building>()));
}

}  // namespace tundrel
