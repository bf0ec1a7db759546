#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/scene/world.h"
#include "game/game_data_manager.h"
#include "items/item.h"
#include "items/visited_inventory.h"
#include "online/online_manager.h"
#include "online/word_filter.h"

// The farms of others: which ones the player knows, and going there.
namespace tundrel {

using namespace engine;

namespace {

constexpr int Friends = 0, Neighbours = 1;

std::vector<FarmSetup> SetupsOf(const OnlinePlayerSaveList::Farms& farms) {
    std::vector<FarmSetup> setups;
    for (const auto& farm : farms) setups.push_back({farm});
    return setups;
}

}  // namespace

// --- Friends and neighbours

OnlinePlayerSaveList& OnlineManager::Lists() {
    if (!SaveList) {
        const std::string text = LoadFile(app::HomeFolder() / AssetOnlineSaveFileName);
        SaveList = text.empty() ? OnlinePlayerSaveList()
                                : json::Read<OnlinePlayerSaveList>(text).value_or(OnlinePlayerSaveList());
        std::erase(SaveList->onlinePlayerFriendSaves, nullptr);
        std::erase(SaveList->onlinePlayerNeighbourSaves, nullptr);
    }
    return *SaveList;
}

std::vector<FarmSetup> OnlineManager::GetFriendList() { return SetupsOf(Lists().onlinePlayerFriendSaves); }
std::vector<FarmSetup> OnlineManager::GetNeighbourList() { return SetupsOf(Lists().onlinePlayerNeighbourSaves); }

void OnlineManager::RemoveID(const std::string& id) {
    auto& friends = Lists().onlinePlayerFriendSaves;
    const auto found = std::ranges::find_if(friends, [&](auto& farm) { return farm->FireID == id; });
    if (found != friends.end()) friends.erase(found);
    SaveFile();
}

void OnlineManager::AddEmptyFarmNeighbour(const std::vector<NeighbourData>& neighbourDatas) {
    auto& neighbours = Lists().onlinePlayerNeighbourSaves;
    neighbours.clear();
    for (const auto& neighbour : neighbourDatas)
        neighbours.push_back(
            std::make_shared<OnlinePlayerSave>(OnlinePlayerSave{.FireID = neighbour.ID, .PlayerLevel = -1}));
    SaveFile();
}

void OnlineManager::GenerateFarmLookByCompressed(const std::string& id, const std::string& compressedDataJson,
                                                 int EntityType) {
    if (id.empty()) return;
    auto farm = FarmSnapshot::Read(compressedDataJson);
    farm.FireID = id;
    auto& lists = Lists();
    auto& list = EntityType == Neighbours ? lists.onlinePlayerNeighbourSaves : lists.onlinePlayerFriendSaves;
    bool isKnown = false;
    for (const auto& known : list) {
        if (known->FireID != id) continue;
        *known = farm;
        isKnown = true;
    }
    if (!isKnown) list.push_back(std::make_shared<OnlinePlayerSave>(std::move(farm)));
    SaveFile();
}

void OnlineManager::SaveFile() {
    savedConfig = false;
    saveConfigTime = 0;
}

void OnlineManager::CheckBundleConfigSave(bool atOnce) {
    constexpr float Pause = 0.2f, PauseAfterFailure = 30;
    if (savedConfig) return;
    saveConfigTime += clock::UnscaledDelta();
    if (!atOnce && saveConfigTime <= Pause) return;
    savedConfig = StoreFile(app::HomeFolder() / AssetOnlineSaveFileName, json::Write(Lists()));
    if (!savedConfig) saveConfigTime = -PauseAfterFailure;
}

// --- Visits

void OnlineManager::SetTransmitedSave(const FarmSetup& farmSetup) {
    if (!farmSetup.onlinePlayerSave) return;
    auto farm = farmSetup.onlinePlayerSave->FarmData;  // a copy: the list keeps the owners
    const auto looks = farm.Looks();
    if (!looks) return;
    farm.DropUnknown();  // it may have been stored by another version
    m_FarmSetup = farmSetup;
    {
        const VisitedInventory visit;
        auto& inventory = Inventory::Instance();
        inventory.SetValues(Inventory::GetInstance(0));
        inventory.ResetInventory(true);
        inventory.SwitchLookStats(*looks);
        for (auto& record : farm.d) {
            record.O = InventoryOwner::Me;
            const bool rollsLook = record.IT == Item::FARMPRODUCTTYPE;  // only the alpacas have brought theirs
            Guarded("a thing on a visited farm", [&] { Item::ShortInitItem(record, rollsLook); });
        }
    }
    Bus::TriggerEvent(EventName::UpdateUI);  // whoever counted meanwhile counts his own again
}

bool OnlineManager::VisitFarm(const FarmSetup& farmSetup) {
    SetTransmitedSave(farmSetup);
    if (!m_FarmSetup.onlinePlayerSave || m_FarmSetup.onlinePlayerSave != farmSetup.onlinePlayerSave) return false;
    GameDataManager::Instance->DynamicBundles.clear();
    Travel(Journey::ToNeighbour);
    return true;
}

void OnlineManager::GoBackHome() {
    m_FarmSetup = {};
    Travel(Journey::Home);
}

void OnlineManager::GoBack() {
    const auto& neighbours = Lists().onlinePlayerNeighbourSaves;
    ReturnsToList = std::ranges::count(neighbours, m_FarmSetup.onlinePlayerSave) != 0 ? Neighbours : Friends;
    GoBackHome();
}

std::string OnlineManager::FilterSwearWords(const std::string& text) {
    static const WordFilter swearWords(bundles::Text("manners/UnkindWords").value_or(""));
    return swearWords.Filter(text);
}

}  // namespace tundrel
