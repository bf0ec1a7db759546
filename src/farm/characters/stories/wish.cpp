#include "farm/characters/stories/wish.h"

#include <algorithm>
#include <limits>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/berries.h"
#include "economy/resources.h"
#include "farm/base_room.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/object_pooler.h"

namespace tundrel {

using namespace engine;

const Wish& Wish::Of(EmergingStoryType type) {
    using enum EmergingStoryType;
    static constexpr Wish Wishes[] = {{BetterAtTrading, "BoothShowcase", "item-Booth", "skill-Trading"},
                                      {BetterAtKitchen, "Kitchen", "item-Kitchen", "skill-Food"},
                                      {BetterAtOnlineShop, "OnlineShop", "item-OnlineShop", "skill-Coin"},
                                      {BetterAtLumberMill, "LumberMill", "item-LumberMill", "skill-Wood"},
                                      {BetterAtMetal, "RecyclingYard", "item-RecyclingYard", "skill-Metal"},
                                      {FeedAlpacaBerry, nullptr, "item-PowerBonbon", "item-PowerBonbon"}};
    return Wishes[int(type)];
}

// --- Who has it

namespace {

/// The first one of the highest value above the limit.
template <class Somebody, class Value>
Shared<Somebody> Best(const std::vector<Shared<Somebody>>& all, int limit, Value valueOf) {
    const auto best = std::ranges::max_element(all, {}, valueOf);
    return best != all.end() && valueOf(*best) > limit ? *best : nullptr;
}

template <class Somebody>
std::vector<Shared<Somebody>> Free(std::vector<Shared<Somebody>> all) {
    std::erase_if(all, [](const auto& one) { return one->IsBusy(true, false); });
    return all;
}

/// Who works in a room, with a null for each free place, up to the first of them.
std::vector<Shared<Worker>> WorkersIn(const Building& building) {
    std::vector<Shared<Worker>> workers;
    const auto room = BaseRoom::Of(building);
    if (!room) return workers;
    for (const auto& slot : room->workerSlots) {
        if (building.Level() < slot->LevelDependency) continue;
        workers.push_back(Cast<Worker>(slot->assignedDynamic()));
        if (!workers.back()) break;
    }
    return workers;
}

std::vector<Shared<Building>> OpenRooms(const char* type) {
    std::vector<Shared<Building>> rooms;
    for (const auto& item : Inventory::Instance().GetItemByName(type, InventoryOwner::Me))
        if (const auto room = Cast<Building>(item); room && room->IsBuilded && room->IsNotOnUpgrade())
            rooms.push_back(room);
    return rooms;
}

Shared<Alpaca> WhoWantsBerry() {
    if (!HasLearned(Lesson::Bonbon) ||
        UnbiasedTime::GetNetworkTime().Ticks < GameDataManager::Instance->LastTriggeredBerry)
        return nullptr;
    const int berries = Inventory::Instance().GetCountByType(goods::Berry);
    const auto leastFed = [berries](std::vector<Shared<Alpaca>> all) {
        std::erase_if(all, [&](const auto& alpaca) { return Berries::CostFor(*alpaca) > berries; });
        const auto least = std::ranges::min_element(all, {}, [](const auto& alpaca) { return alpaca->PowerInfused; });
        return least == all.end() ? nullptr : *least;
    };
    const auto atBooth = leastFed(Booth::GetBoothAlpaca());
    return atBooth ? atBooth : leastFed(Free(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me)));
}

}  // namespace

int Wish::ValueOf(const Character& somebody) const {
    if (!room) return Berries::CostFor(dynamic_cast<const Alpaca&>(somebody));
    const auto& skill = dynamic_cast<const Worker&>(somebody).SkillLevel();
    const auto* made = Resource::MadeIn(room);
    return made ? skill.Making(made->type) : skill.CombatLevel;
}

Shared<Character> Wish::WhoHasIt() const {
    if (!room) return WhoWantsBerry();
    constexpr int Nobody = std::numeric_limits<int>::max();
    const auto valueOf = [this](const auto& worker) { return worker ? ValueOf(*worker) : 0; };
    int weakest = Nobody;
    const auto compare = [&](const auto& workers) {
        for (const auto& worker : workers) weakest = std::min(weakest, valueOf(worker));
    };
    if (Resource::MadeIn(room))
        for (const auto& building : OpenRooms(room)) compare(WorkersIn(*building));
    else
        compare(Booth::GetBoothWorker());
    return Best(Free(Inventory::Instance().GetWorker(InventoryOwner::Me)), weakest, valueOf);
}

// --- And gets it

namespace {

void Send(const Shared<Character>& somebody, const Shared<Building>& where) {
    if (const auto room = BaseRoom::Of(where))
        room->SetDynamicToRoom(somebody, false, Vec3(0), nullptr);
    else
        Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(somebody->UniqueID));
}

/// The one goes where the other was.
void Exchange(const Shared<Worker>& newcomer, const Shared<Worker>& old) {
    const auto target = old->GetPlacedBuilding();
    Send(old, newcomer->GetPlacedBuilding());
    Send(newcomer, target);
}

void SendToMarket(const Shared<Worker>& newcomer) {
    const auto team = Booth::GetBoothWorker();
    const auto weakest =
        std::ranges::min_element(team, {}, [](const auto& worker) { return worker->SkillLevel().CombatLevel; });
    if (weakest == team.end()) return Send(newcomer, Booth::GetShowcase());
    const auto old = *weakest;
    Exchange(newcomer, old);
    for (const auto& item : newcomer->GetEquippedItem()) newcomer->UnequipItem(item);
    for (const auto& item : old->GetEquippedItem()) {
        old->UnequipItem(item);
        newcomer->EquipItem(item);
    }
}

/// Somebody else may have eaten them since she dreamt of them.
void Feed(Alpaca& alpaca) {
    if (Inventory::Instance().GetCountByType(goods::Berry) < Berries::CostFor(alpaca))
        return TellPlayer(LocaHelper::GetFeedbackMessageText("NoBerries"));
    const int before = alpaca.GetTradingPower();
    Berries::Feed(alpaca);
    const auto body = alpaca.SpawnedMesh;
    if (!body) return;
    if (const auto hearts = ObjectPooler::instance->SpawnFromPool("FX_BerryLove", body->WorldPosition()))
        hearts->SetParent(body.Get());
    Bus::TriggerEventGeneric(
        EventName::DisplayFloatingText,
        {EventArgSpec(body->WorldPosition() + Vec3(1, 2, 0),
                      {.ID = 1, .valueString = "+" + std::to_string(alpaca.GetTradingPower() - before)})});
}

}  // namespace

void Wish::Grant(const Shared<Character>& somebody) const {
    if (!room) return Feed(*Cast<Alpaca>(somebody));
    const auto newcomer = Cast<Worker>(somebody);
    if (!Resource::MadeIn(room)) return SendToMarket(newcomer);
    Shared<Worker> weakest;
    for (const auto& building : OpenRooms(room))
        for (const auto& worker : WorkersIn(*building)) {
            if (!worker) return Send(newcomer, building);
            if (!weakest || ValueOf(*worker) < ValueOf(*weakest)) weakest = worker;
        }
    if (weakest) Exchange(newcomer, weakest);
}

}  // namespace tundrel
