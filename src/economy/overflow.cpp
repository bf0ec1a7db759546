#include "economy/overflow.h"

#include <algorithm>
#include <utility>

#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/resources.h"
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

void Overflow::Note(ResourceType resource, int amount) {
    Note(BaseRessourcesManager::MapResourceEnumToItemTypeName(resource), amount);
}

void Overflow::Wait() { BaseRessourcesManager::Instance->Cancel(Telling); }

void Overflow::Tell() {
    if (const auto lost = std::exchange(s_lost, {}); !lost.empty()) TellPlayer(Words(lost));
}

int Overflow::Lost(const std::string& resource) {
    const auto found = s_lost.find(resource);
    return found == s_lost.end() ? 0 : found->second;
}

int Overflow::WouldLose(const std::string& resource, int amount) {
    const auto* kind = Resource::Of(resource);
    return kind ? std::clamp(kind->Held() + amount - kind->Limit(), 0, std::max(0, amount)) : 0;
}

std::string Overflow::Words(const std::map<std::string, int>& lost) {
    std::string things;
    for (const auto& [resource, amount] : lost)
        things += (things.empty() ? "" : ", ") + LocaHelper::GetItemName(resource) + " " +
                  BaseRessourcesManager::RessourceFormating(amount);
    return LocaHelper::GetPhrase("StorageOverflow", things);
}

void Overflow::Say(const std::string& resource, int amount) { TellPlayer(Words({{resource, amount}})); }

}  // namespace tundrel
