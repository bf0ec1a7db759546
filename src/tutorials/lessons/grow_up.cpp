#include "tutorials/lessons/grow_up.h"

#include <algorithm>

#include "core/event_bus.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "tutorials/acts.h"

namespace tundrel {

using engine::Shared;

Shared<Character> Baby() {
    const auto herd = Inventory::Instance().GetAlpacas(false, InventoryOwner::Me);
    const auto baby = std::ranges::find_if(herd, [](auto& alpaca) { return !alpaca->isAdult(); });
    return baby == herd.end() ? nullptr : *baby;
}
bool HasNoBaby() { return !Baby(); }
void LetBabyGrow() {
    if (const auto baby = Baby()) ProcessManager::Instance->ReduceRelativPercentage({.DID = baby->UniqueID}, 100);
}

static Shared<Character> WhoHasGrown() {
    const auto all = Inventory::Instance().GetAlpacas(false, InventoryOwner::Me);
    const auto found = std::ranges::find_if(
        all, [](auto& alpaca) { return !alpaca->isAdult() && ProcessManager::Instance->IsReady(alpaca->UniqueID); });
    return found == all.end() ? nullptr : *found;
}

/// A young alpaca becomes a grown one at a tap. The farm begins the lesson when it is opened and one is due.
static const Tutorial growUp({
    .lesson = Lesson::GrowUp,
    .name = "Growup",
    .number = 8,
    .afterKill = AfterKill::Drop,
    .who = WhoHasGrown,
    .steps =
        {
            {Do([] { LetThemWalk(false); }), Say("Dialogs/Growup/1")},
            {Press(BubbleOver(Chosen, PressableType::UseGrowUp)), Await(Trigger::USEGROWUP)},
            {Do([] { LetThemWalk(true); }), Say("Dialogs/Growup/2")},
        },
    .prepare =
        [] {
            DynamicManager::Instance->SpawnRandomBabyAlpacaInStable();
            for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, InventoryOwner::Me)) {
                if (alpaca->isAdult()) continue;
                const IDRef key{.DID = alpaca->UniqueID};
                ProcessManager::Instance->AddDynamicEvent(key, DynamicProcess::GrowingUp);
                ProcessManager::Instance->ChangeTimeIntervall(key, 1);
            }
        },
});

}  // namespace tundrel
