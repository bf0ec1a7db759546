#include "farm/ledger/books.h"

#include <algorithm>

#include "core/unbiased_time.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "farm/base_room.h"
#include "farm/dress/style_factory.h"
#include "farm/jobs/crafting_behavior.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/types/generator_room.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "items/kinds/useables_loadout.h"
#include "items/kinds/worker.h"
#include "support/shorthands.h"

namespace tundrel {

using engine::Cast;
using enum InventoryOwner;

namespace {

int WoolSkill(const Alpaca& alpaca) { return std::max(0, alpaca.SkillLevel().Making(ResourceType::Wool)); }

int CraftsIn(const Building& room) {
    int count = 0;
    while (CraftingBehavior::Instance->GetCraftingByID(UniqueId(room.UniqueID), count)) ++count;
    return count;
}

void CountHerd(Books& books) {
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(false, All)) {
        if (alpaca->Owner() == Breeding) ++books.waiting["foals"];
        if (alpaca->Owner() != Me && alpaca->Owner() != Hikeing) continue;
        ++books.owned["herd"];
        books.owned["skill"] += alpaca->SkillLevel().CombatLevel + WoolSkill(*alpaca) + alpaca->PowerInfused;
    }
    for (const auto& [key, jobs] : ProcessManager::Instance->timeCallProcess.timeCallProcess) {
        const auto alpaca = key.IsCreature() ? Cast<Alpaca>(Inventory::Instance().GetItemByID(key.DID)) : nullptr;
        for (const auto& job : jobs) {
            if (!alpaca) break;
            const bool isLesson = job.Is(DynamicProcess::TrainingCombat) || job.Is(DynamicProcess::TrainingProduce);
            if (isLesson && job.IsReady()) ++books.waiting["skill"];
            if (job.Is(DynamicProcess::Shearing))
                books.waiting["Wool"] +=
                    long(job.ED) * GamedataHandler::GetShearingInfoData(uint(WoolSkill(*alpaca))).WoolAmount;
        }
    }
}

void CountRooms(Books& books) {
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(Me)) {
        if (room->IsField()) continue;
        ++books.owned[room->ItemTypeName()];
        books.owned["rooms' levels"] += room->Level();
        books.owned["being made"] += CraftsIn(*room);
        const auto generator = room->SpawnedMesh ? room->SpawnedMesh->Get<GeneratorRoom>() : nullptr;
        if (generator) books.waiting[generator->GetGeneratedType()] += generator->GetCombinedGeneratedResource();
    }
}

void CountThings(Books& books) {
    for (const auto& item : Inventory::Instance().GetItemsByOwner(Me)) {
        if (Cast<Alpaca>(item) || Cast<Worker>(item) || Cast<Building>(item)) continue;
        const auto* stack = dynamic_cast<const IStackable*>(item.get());
        const bool isCounted = bool(Cast<ResourceItem>(item));
        books.owned[item->ItemTypeName()] += isCounted ? long(item->Level()) : stack ? stack->GetStackSize() : 1;
        if (dynamic_cast<const IStatable*>(item.get())) books.owned["things' levels"] += item->Level();
        if (item->AssignedUniqueID) ++books.owned["in use"];
    }
}

}  // namespace

Books Books::Read() {
    Books books;
    books.date = Now();
    for (const auto& resource : Resources) {
        books.owned[resource.item] = resource.Held();
        books.perHour[resource.item] =
            BaseRessourcesManager::Instance->GetOverallResourceProductionPerHour(resource.item);
    }
    books.owned["diamonds"] = Purse().PremiumCoins;
    books.owned["helpers"] = long(Inventory::Instance().GetWorker(Me).size());
    books.owned["looks"] = long(SkinningSave::Load().UnlockedSkins.size());
    CountHerd(books);
    CountRooms(books);
    CountThings(books);
    return books;
}

std::vector<std::string> Impossible() {
    auto& inventory = Inventory::Instance();
    std::vector<std::string> found;
    std::map<uint, std::string> wearers;
    const auto lookAt = [&](EquippedItems& worn, uint wearer, const std::string& name) {
        for (const auto& slot : worn.EquipSlots) {
            if (!slot.DynID) continue;
            const auto item = inventory.GetItemByID(slot.DynID);
            if (!item || item->AssignedUniqueID != wearer) found.push_back(name + " wears what isn't " + name + "'s");
            if (!wearers.emplace(slot.DynID, name).second) found.push_back(name + " wears what another one wears");
        }
    };
    std::map<uint, int> places;
    const auto visit = [&](auto& who) {
        lookAt(who.Equipment(), who.UniqueID, who.Name);
        if (who.Owner() == Me && !who.SpawnedMesh) found.push_back(who.Name + " can't be seen");
    };
    for (const auto& alpaca : inventory.GetAlpacas(false, All)) visit(*alpaca);
    for (const auto& helper : inventory.GetWorker(All)) visit(*helper);
    if (const auto booth = inventory.OwnBooth()) lookAt(booth->Equipment(), booth->UniqueID, "the booth");
    if (const auto bag = inventory.OwnLoadout()) lookAt(bag->Equipment(), bag->UniqueID, "the bag");
    for (const auto& item : inventory.GetItemsByOwner(Me))
        if (item->AssignedUniqueID && !wearers.contains(item->UniqueID))
            found.push_back(item->ItemTypeName() + " is in use, but nobody wears it");

    auto& jobs = *ProcessManager::Instance;
    for (const auto& room : inventory.GetItemByIPlaceable(Me)) {
        if (const auto body = BaseRoom::Of(room))
            for (const auto* slots : {&body->AlpacaSlots, &body->workerSlots})
                for (const auto& slot : *slots)
                    if (const auto& who = slot->assignedDynamic()) {
                        if (who->IsDeleted || who->Owner() == Hikeing)
                            found.push_back("a ghost sits in " + room->ItemTypeName());
                        if (++places[who->UniqueID] == 2) found.push_back(who->Name + " has two places");
                    }
        using enum RoomProcess;
        int timers = 0;
        for (const auto process : {CraftingDeco, CraftingSpindle, CraftingUseable})
            timers +=
                int(jobs.GetTimeCallLockQueueElements(IDRef::Room(room->GetGridID(), room->GetRoomID()), int(process))
                        .size());
        if (timers != CraftsIn(*room))
            found.push_back(room->ItemTypeName() + " makes " + std::to_string(CraftsIn(*room)) + " things with " +
                            std::to_string(timers) + " timers");
    }
    return found;
}

}  // namespace tundrel
