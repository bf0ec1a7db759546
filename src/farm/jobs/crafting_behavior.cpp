#include "farm/jobs/crafting_behavior.h"

#include <algorithm>

#include "core/calls.h"
#include "core/file_based_prefs.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/slots.h"
#include "items/kinds/useables_loadout.h"
#include "scenes/item_factory.h"

namespace tundrel {

static const engine::KnownType<CraftingBehavior> known;

namespace {

constexpr auto Me = InventoryOwner::Me;

void Count(const std::string& type, int change) {
    if (ProgressManager::Instance) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, type, change);
}

// --- Ingredients

void Take(const CraftingLink& link) {
    Count(link.ItemType, -link.count);
    if (link.Rtype == 1) {
        if (BaseRessourcesManager::Instance)
            BaseRessourcesManager::Instance->RemoveResource(ResourceItem(link.Level, link.ItemType, Me));
        return;
    }
    // Of this very stack: wool of the first look would otherwise be taken from the others, and they owe their own.
    Inventory::Instance().ReduceCount(link.ItemType, link.count, true, link.Level, int(link.itemStats.LookStatsID), Me);
}

void GiveBack(const CraftingLink& link) {
    if (link.Rtype != 1)
        CraftingBehavior::SpawnRawmaterial(link.Level, link.ItemType, link.count, link.itemStats);
    else if (BaseRessourcesManager::Instance)
        BaseRessourcesManager::Instance->AddResource(ResourceItem(link.Level, link.ItemType, Me));
    else
        ResourceItem::Create(0, link.Level, link.ItemType, true, Me);
}

// --- Results

engine::Shared<Building> RoomOf(const CraftingData& job) {
    return engine::Cast<Building>(Inventory::Instance().GetItemByID(job.UniqueRoomID));
}

void TakeBubbleAway(const CraftingData& job) {
    const auto room = RoomOf(job);
    if (room && PressableButtonSubmitManager::Instance)
        PressableButtonSubmitManager::Instance->RemoveRoomSubmitButton(room->GetGridID(), room->GetRoomID());
}

void TrackCollected(const CraftingData& job, const std::string& type, uint level) {
    const auto building = RoomOf(job);
    const auto room = BaseRoom::Of(building);
    std::ptrdiff_t occupied = 0;
    if (room)
        for (const auto* slots : {&room->AlpacaSlots, &room->workerSlots, &room->specificSlots})
            occupied += std::ranges::count_if(*slots, [](auto& slot) { return slot->assignedDynamic() != nullptr; });
    Report("item_collect", {{"name_id", type}, {"item_level", level}, {"room_occupency", occupied}});
}

engine::Shared<FarmProduct> RecipeOf(const std::string& product) {
    const auto recipes = Inventory::Instance().GetItemByName(product, InventoryOwner::RecipeLevel);
    return recipes.empty() ? nullptr : engine::Cast<FarmProduct>(recipes.front());
}

void SetQuality(FarmProduct& product, Rarity rarity, const Customview& look) {
    product.SetRarity(rarity);
    product.SetStats(look);
    product.SetCombatStats(GamedataHandler::GetProductInfoDataStats(product.ItemTypeName(), product.Level()));
}

/// The recipe rises by a level, and a first piece of that level is made. Only older saves have such jobs.
engine::Shared<FarmProduct> ImproveRecipe(const std::string& type) {
    const auto recipe = RecipeOf(type);
    if (!recipe) return nullptr;
    recipe->ChangeLevel(recipe->Level() + 1);
    const auto rarity = GamedataHandler::GetItemProductCraftingInfo(type, recipe->Level()).ProductRarity;
    const Customview look{ItemFactory::Instance ? ItemFactory::Instance->GetFarmLookByRarity(rarity)
                                                : Inventory::Instance().AddLookStat({})};
    SetQuality(*recipe, rarity, look);
    const auto product = FarmProduct::Create(0, recipe->Level(), type, true, look, Me);
    SetQuality(*product, rarity, look);
    return product;
}

struct DecorationSlot {
    const char* name;
    SlotPosition position;
    const char* counter;  // of what is rarer than usual: R, E or L follows
};
constexpr DecorationSlot DecorationSlots[] = {{"Booth", SlotPosition::Booth, "CBO"},
                                              {"Stage", SlotPosition::Stage, "CST"},
                                              {"Addon", SlotPosition::Addon, "CAD"},
                                              {"MiniAddon", SlotPosition::MiniAddon, "CMAD"}};

engine::Shared<DecorationItem> MakeDecoration(const CraftingData& job) {
    const auto slot = std::ranges::find_if(DecorationSlots, [&](auto& slot) { return job.ItemToCraft == slot.name; });
    if (slot == std::end(DecorationSlots) || !ItemFactory::Instance) return nullptr;
    const auto possible = Inventory::Instance().GetPossibleDecorationBySlotPos(slot->position, false);
    const auto* type = engine::random::Pick(possible);
    if (!type) return nullptr;
    if (job.resultRarity >= Rarity::rare)
        Count(slot->counter + std::string(1, "REL"[int(job.resultRarity) - int(Rarity::rare)]), 1);
    return ItemFactory::Instance->GetFixedDecoItem(*type, true, job.AVGLevel, job.resultRarity, Me);
}

/// A timer that ended without a tap goes with what it was for.
void RemoveEndedDecoJob(const CraftingData& job) {
    const auto room = RoomOf(job);
    const auto jobs = ProcessManager::Instance;
    if (!room || !jobs) return;
    const auto queue = jobs->GetTimeCallLockQueueElements(IDRef::Room(room->GetGridID(), room->GetRoomID()),
                                                          int(RoomProcess::CraftingDeco));
    if (!queue.empty() && queue.front().IsReady())
        jobs->RemoveRoomEvent(RoomProcess::CraftingDeco, room->GetGridID(), room->GetRoomID());
}

void GiveYarn(const CraftingData& job, int amount) {
    CraftingBehavior::SpawnRawmaterial(1, "Yarn", amount, {});
    TakeBubbleAway(job);
    TrackCollected(job, "Yarn", 1);
}

int UnfinishedYarn(const CraftingData& job) {
    const auto room = RoomOf(job);
    if (!room || !ProcessManager::Instance) return 0;
    const auto queue = ProcessManager::Instance->GetTimeCallLockQueueElements(
        IDRef::Room(room->GetGridID(), room->GetRoomID()), int(RoomProcess::CraftingSpindle));
    return int(std::ranges::count_if(queue, [](auto& job) { return !job.IsReady(); }));
}

}  // namespace

void CraftingBehavior::Created() {
    Instance = this;
    Bus::StartListeningGeneric(EventName::CraftItem, this, &CraftingBehavior::Craft);
    Bus::StartListeningGeneric(EventName::CompleteCraftItem, this, &CraftingBehavior::CompleteCrafting);
    Bus::StartListeningGeneric(EventName::CompleteCraftItemByID, this, &CraftingBehavior::CompleteCraftingByID);
    Bus::StartListeningGeneric(EventName::InterruptCraftItem, this, &CraftingBehavior::InterruptCrafting);
    SaveOwners::Register(CRAFTINGPROCESSKEY, this, [this](bool resetData) { ResetCrafting(resetData); });
    Inventory::Instance().OnSavingLooks(this, [this] { return LooksInUse(); });
    ResetCrafting(false);
}

/// Of the wool that was taken, and of what it becomes: nothing else on the farm may have them.
std::vector<uint> CraftingBehavior::LooksInUse() const {
    std::vector<uint> looks;
    for (const auto& [room, jobs] : m_process.craftingDatas.list)
        for (const auto& job : jobs) {
            looks.push_back(job.statComponent.LookStatsID);
            for (const auto& link : job.craftLinks) looks.push_back(link.itemStats.LookStatsID);
        }
    return looks;
}

void CraftingBehavior::ResetCrafting(bool resetData) {
    if (resetData) FileBasedPrefs::Store(CRAFTINGPROCESSKEY, CraftingProcess{}, true);
    m_process = FileBasedPrefs::LoadOrNew<CraftingProcess>(CRAFTINGPROCESSKEY);
}

void CraftingBehavior::Save() {
    FileBasedPrefs::Store(CRAFTINGPROCESSKEY, m_process, true);
    Inventory::Instance().SaveInventory(false);
}

// --- Begin and call off

void CraftingBehavior::Craft(const EventArgs& args) {
    const auto& job = args.Value<CraftingData>(0);
    auto& rooms = m_process.craftingDatas;
    if (!rooms.ContainsKey(job.UniqueRoomID)) rooms.Add(job.UniqueRoomID, {});
    rooms[job.UniqueRoomID].push_back(job);
    for (const auto& link : job.craftLinks) Take(link);
    Save();
}

void CraftingBehavior::InterruptCrafting(const EventArgs& place) {
    const auto job = TakeOut(uint(place[0].ID), place[0].valueInt);
    if (!job) return;
    for (const auto& link : job->craftLinks) GiveBack(link);
    Save();
}

std::optional<CraftingData> CraftingBehavior::TakeOut(uint room, int index) {
    auto* jobs = m_process.craftingDatas.Find(room);
    if (!jobs || index < 0 || index >= int(jobs->size())) return std::nullopt;
    const auto place = jobs->begin() + index;
    auto job = std::move(*place);
    jobs->erase(place);
    return job;
}

// --- Hand out

void CraftingBehavior::CompleteCrafting(const EventArgs& args) {
    if (args[0].valueBool) return;  // an improved useable: its workshop hands it out
    List<Item> products;
    for (const uint room : args.Value<std::vector<uint>>(0)) {
        const auto job = TakeOut(room, 0);
        if (!job) continue;
        switch (job->CraftingType) {
            case CraftingData::Kind::Recipe:
                if (const auto product = ImproveRecipe(job->ItemToCraft)) {
                    products.push_back(product);
                    ShowReward(products);
                    TrackCollected(*job, job->ItemToCraft, product->Level());
                    Bus::TriggerEvent(EventName::UpdateResourceUI);
                }
                break;
            case CraftingData::Kind::Useable:
                UseableItem::Create(0, job->AVGLevel, job->ItemToCraft, true, Me);
                break;
            case CraftingData::Kind::Decoration:
                if (const auto decoration = MakeDecoration(*job)) {
                    ShowReward({decoration});
                    RemoveEndedDecoJob(*job);
                    TakeBubbleAway(*job);
                    TrackCollected(*job, decoration->ItemTypeName(), decoration->Level());
                    Bus::TriggerEvent(EventName::UpdateResourceUI);
                }
                break;
            case CraftingData::Kind::Yarn: {  // all that is ready comes at once
                int amount = job->CraftedAmount;
                const int stillSpun = UnfinishedYarn(*job);
                while (int(m_process.craftingDatas[room].size()) > stillSpun) amount += TakeOut(room, 0)->CraftedAmount;
                GiveYarn(*job, amount);
                break;
            }
        }
    }
    Save();
}

void CraftingBehavior::CompleteCraftingByID(const EventArgs& place) {
    const auto job = TakeOut(uint(place[0].ID), place[0].valueInt);
    if (!job) return;
    if (job->CraftingType == CraftingData::Kind::Useable)
        UseableItem::Create(0, job->AVGLevel, job->ItemToCraft, true, Me);
    if (job->CraftingType == CraftingData::Kind::Yarn) GiveYarn(*job, job->CraftedAmount);
    Save();
}

engine::Shared<RawMaterial> CraftingBehavior::SpawnRawmaterial(uint level, const std::string& type, int count,
                                                               const Customview& look) {
    Count(type, count);
    const auto stack = RawMaterial::Create(0, level, type, count, true, look, Me);
    Inventory::Instance().SaveInventory(false);
    return stack;
}

// --- Questions

const CraftingData* CraftingBehavior::GetCraftingByID(UniqueId room, int index) const {
    const auto* jobs = m_process.craftingDatas.Find(room);
    return jobs && index >= 0 && index < int(jobs->size()) ? &(*jobs)[std::size_t(index)] : nullptr;
}

int CraftingBehavior::GetCraftedAmountByID(UniqueId room, int completed) const {
    int amount = 0;
    for (int i = 0; i < completed; ++i)
        if (const auto* job = GetCraftingByID(room, i)) amount += job->CraftedAmount;
    return amount;
}

int CraftingBehavior::GetProductRecipieLevel(const std::string& product) const {
    const auto recipe = RecipeOf(product);
    return recipe ? int(recipe->Level()) : 0;
}

bool CraftingBehavior::RecipieIsOnRoomMax(const std::string& product, const std::string& roomType,
                                          uint roomLevel) const {
    return GetProductRecipieLevel(product) >= int(GamedataHandler::GetProductLevelCap(int(roomLevel), roomType));
}

// --- Rooms and jobs that don't fit any more

void CraftingBehavior::SwitchRoomID(const std::vector<std::pair<uint, uint>>& oldAndNew) {
    auto& rooms = m_process.craftingDatas;
    std::vector<std::pair<uint, std::vector<CraftingData>>> taken;
    for (const auto& [old, now] : oldAndNew)
        if (auto* jobs = rooms.Find(old)) {
            taken.emplace_back(now, std::move(*jobs));
            rooms.Remove(old);
        }
    for (auto& [now, jobs] : taken) {
        if (!rooms.ContainsKey(now)) rooms.Add(now, {});
        for (auto& job : jobs) {
            job.UniqueRoomID = now;
            rooms[now].push_back(std::move(job));
        }
    }
    if (ProcessManager::Instance) ProcessManager::Instance->SwitchRoomID(oldAndNew);
    FileBasedPrefs::Store(CRAFTINGPROCESSKEY, m_process, true);
}

void CraftingBehavior::ValidateProcesses() {
    const auto timers = ProcessManager::Instance;
    bool hasChanged = false;
    for (auto& [roomID, jobs] : m_process.craftingDatas.list) {
        const auto room = engine::Cast<Building>(Inventory::Instance().GetItemByID(roomID));
        const auto before = jobs.size();
        std::erase_if(jobs, [&](const CraftingData& job) {
            if (job.CraftingType != CraftingData::Kind::Recipe) return false;
            ImproveRecipe(job.ItemToCraft);
            if (room && timers) timers->RemoveAllEventsFromRoom(room->GetGridID(), room->GetRoomID());
            return true;
        });
        if (room && timers) {  // what has no timer any more was handed out
            const auto running = std::size_t(timers->GetRoomEventCount(room->GetGridID(), room->GetRoomID()));
            if (jobs.size() > running) jobs.erase(jobs.begin(), jobs.end() - std::ptrdiff_t(running));
        }
        hasChanged |= jobs.size() != before;
    }
    hasChanged |= EmptyWrongSlots();
    if (hasChanged) Save();
}

/// Each kind of useable is taken along once.
bool CraftingBehavior::EmptyWrongSlots() {
    const auto loadout = Inventory::Instance().OwnLoadout();
    if (!loadout) return false;
    bool hasChanged = false;
    std::vector<std::string> taken;
    for (auto& slot : loadout->Equipment().EquipSlots) {
        if (slot.DynID == 0) continue;
        const auto item = Inventory::Instance().GetItemByID(slot.DynID);
        if (item && !std::ranges::count(taken, item->ItemTypeName())) {
            taken.push_back(item->ItemTypeName());
            continue;
        }
        slots::Release(slot);
        hasChanged = true;
    }
    return hasChanged;
}

}  // namespace tundrel
