#include "economy/overflow.h"

#include <algorithm>
#include <map>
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

static std::string Amount(const std::string& resource, int amount) {
    return LocaHelper::GetItemName(resource) + " " + BaseRessourcesManager::RessourceFormating(amount);
}

static std::string NoRoomFor(const std::string& things) { return LocaHelper::GetPhrase("StorageOverflow", things); }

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
    std::string things;
    for (const auto& [resource, amount] : std::exchange(s_lost, {}))
        things += (things.empty() ? "" : ", ") + Amount(resource, amount);
    if (!things.empty()) TellPlayer(NoRoomFor(things));
}

int Overflow::Lost(const std::string& resource) {
    const auto found = s_lost.find(resource);
    return found == s_lost.end() ? 0 : found->second;
}

int Overflow::WouldLose(const std::string& resource, int amount) {
    const auto* kind = Resource::Of(resource);
    return kind ? std::clamp(kind->Held() + amount - kind->Limit(), 0, std::max(0, amount)) : 0;
}

std::string Overflow::Words(const std::string& resource, int amount) { return NoRoomFor(Amount(resource, amount)); }

void Overflow::Say(const std::string& resource, int amount) { TellPlayer(Words(resource, amount)); }

}  // namespace tundrel
