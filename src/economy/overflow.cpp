#include "economy/overflow.h"

#include <map>
#include <utility>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/world.h"

namespace tundrel {

static constexpr const char* Telling = "overflow";
static std::map<std::string, int> s_lost;
static const engine::world::OnReset s_onReset([] { s_lost.clear(); });

void Overflow::Note(const std::string& resource, int amount) {
    constexpr float TillRewardIsSeen = 0.8f;
    if (amount <= 0) return;
    s_lost[resource] += amount;
    auto& purse = *BaseRessourcesManager::Instance;
    if (!purse.IsWaiting(Telling)) purse.After(TillRewardIsSeen, &Overflow::Tell, Telling);
}

void Overflow::Wait() { BaseRessourcesManager::Instance->Cancel(Telling); }

void Overflow::Tell() {
    std::string things;
    for (const auto& [resource, amount] : std::exchange(s_lost, {}))
        things += (things.empty() ? "" : ", ") + LocaHelper::GetItemName(resource) + " " +
                  BaseRessourcesManager::RessourceFormating(amount);
    if (things.empty()) return;
    KVREventManager::TriggerEventGeneric(EventName::SpawnFloatingText,
                                         {EventArg{.valueString = LocaHelper::GetPhrase("StorageOverflow", things)}});
}

}  // namespace tundrel
