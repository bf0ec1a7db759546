/*
 * Loads the three hike maps, shows one at a time and keeps the records of all hikes. Loading runs
 * through callbacks: LoadMaps copies each map and asks for its alpaca, GetLoadedAlpaca hands that
 * over, and the open event lets switchHike start the selected map. Closing destroys the maps but
 * keeps the selected index. The records don't need the maps: they go through FindRecord, which
 * reads the save on first use and again after hikeSave was dropped.
 */
#include "world/hikes/hike_map_behavior.h"

#include <algorithm>
#include <utility>

#include "core/file_based_prefs.h"
#include "core/report.h"
#include "core/save_owners.h"
#include "core/unbiased_time.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "scenes/item_factory.h"
#include "world/hikes/single_hike_behavior.h"
#include "world/map/map_camera.h"

namespace tundrel {

using namespace engine;

static const KnownType<HikeMapBehavior> known;

void HikeMapBehavior::Created() {
    Instance = this;
    Bus::StartListening(EventName::OpenAlpacaHikeUI_V2, this, &HikeMapBehavior::initMap);
    Bus::StartListening(EventName::CloseAlpacaHikeUI_V2, this, &HikeMapBehavior::deinitMap);
    Bus::StartIDListening(EventName::SwitchHike, this, &HikeMapBehavior::switchHike);
    Bus::StartListeningGeneric(EventName::SelectAlpacaForHike, this, &HikeMapBehavior::SelectAlpacaForHike);
    SaveOwners::Register(HIKE_SAVE_KEY, this, [this](bool resetData) {
        hikeSave.reset();
        if (resetData) ResetSave();
    });
}

// --- Maps

void HikeMapBehavior::LoadMaps() {
    for (std::size_t i = 0; i < m_hikeMaps.size(); ++i)
        ItemFactory::Instance->LoadBundle(Bundles[i], this, [this, i](Object& original) {
            // A slot that is already filled keeps its map, so a second LoadMaps makes no second
            // copy.
            if (m_hikeMaps[i]) return;
            Object& map = original.Copy(&object());
            map.SetActive(false);
            m_hikeMaps[i] = map.Get<SingleHikeBehavior>();
            ItemFactory::Instance->LoadBundle(std::string(Alpaca::ADAULT_KEY), m_hikeMaps[i],
                                              [this, i](Object& alpaca) { GetLoadedAlpaca(i, alpaca); });
        });
}

void HikeMapBehavior::GetLoadedAlpaca(std::size_t index, Object& original) {
    const auto& map = m_hikeMaps[index];
    // The maps may have been released before the alpaca arrived.
    if (!map) return;
    map->SetAlpaca(original);
    // If this hike is already on view, switchHike has left out InitHike for want of an alpaca, so
    // it is made up for here.
    const bool isAwaited = m_hikeCamera->object().IsActive() && int(index) == m_currentSelectedHikeIdx;
    if (!isAwaited) return;
    map->object().SetActive(true);
    map->InitHike(*m_hikeCamera);
}

bool HikeMapBehavior::AreMapsLoaded() const {
    return std::ranges::all_of(m_hikeMaps, [](const auto& map) { return map && map->HasAlpaca(); });
}

void HikeMapBehavior::initMap() {
    hikeSave.reset();
    m_hikeCamera->object().SetActive(true);
    // The index is set to -1 first, or switchHike would return early because nothing changes. With
    // 2 selected last, the field becomes -1, switchHike(2) passes its check and sets 2 again.
    switchHike(std::exchange(m_currentSelectedHikeIdx, -1));
    Report("hike_open");
}

void HikeMapBehavior::switchHike(int hikeIdx) {
    if (hikeIdx == m_currentSelectedHikeIdx || hikeIdx < 0 || hikeIdx >= Count) return;
    m_currentSelectedHikeIdx = hikeIdx;
    for (int i = 0; i < Count; ++i)
        if (const auto& map = m_hikeMaps[std::size_t(i)]) map->object().SetActive(i == hikeIdx);
    const auto& shown = m_hikeMaps[std::size_t(hikeIdx)];
    if (shown && shown->HasAlpaca()) shown->InitHike(*m_hikeCamera);
}

int HikeMapBehavior::SecondsToWalk() const {
    const auto& shown = m_hikeMaps[std::size_t(m_currentSelectedHikeIdx)];
    return shown ? int(shown->GetHikeTimeInSec()) : 0;
}

void HikeMapBehavior::ShowWay(bool on) {
    const auto index = std::size_t(m_currentSelectedHikeIdx);
    // An index of -1 turns into a huge std::size_t and fails the size check.
    if (index < m_hikeMaps.size() && m_hikeMaps[index]) m_hikeMaps[index]->ShowWay(on);
}

void HikeMapBehavior::deinitMap() {
    // A close event while the camera is off does nothing, so it doesn't release maps that were
    // never opened.
    if (!m_hikeCamera || !m_hikeCamera->object().IsActiveSelf()) return;
    m_hikeCamera->object().SetActive(false);
    ReleaseAndDeleteMaps();
}

void HikeMapBehavior::ReleaseAndDeleteMaps() {
    for (auto& map : m_hikeMaps) {
        if (map) map->object().Destroy();
        // Emptied slots are what lets the next LoadMaps fill them again.
        map = nullptr;
    }
    std::vector<std::string> bundles;
    for (const char* type : Bundles) bundles.push_back(Inventory::Instance().GetAssetBundle(type));
    ItemFactory::Instance->UnloadBundles(bundles);
}

void HikeMapBehavior::OpenAlpacaSelection(SingleHikeBehavior& singleHikeBehavior) {
    selectedHike = &singleHikeBehavior;
    Bus::TriggerEvent(EventName::OpenHikeAlpacaSelection);
}

void HikeMapBehavior::SelectAlpacaForHike(const EventArgs& eventArgs) {
    if (selectedHike) selectedHike->StartHike(eventArgs.Value<Shared<Alpaca>>(0));
}

// --- Records

DateTime HikeMapBehavior::Now() { return UnbiasedTime::GetNetworkTime(); }

// Reads the stored save and not hikeSave, so it works without an instance but sees only what
// SaveHike has written. An id of 0 is on no hike.
bool HikeMapBehavior::IsOnHike(UniqueId alpaca) {
    const auto save = FileBasedPrefs::LoadOrNew<HikeSave>(HIKE_SAVE_KEY);
    return uint(alpaca) != 0 && std::ranges::count(save.hikeSaveElements, uint(alpaca), &HikeSaveElement::AID) > 0;
}

// Needs a loaded hikeSave: after a reset, a record has to be asked for first.
void HikeMapBehavior::SaveHike() { FileBasedPrefs::Store(HIKE_SAVE_KEY, *hikeSave, true); }

void HikeMapBehavior::ResetSave() {
    hikeSave.emplace();
    SaveHike();
}

// Returns null if the hike has no record. The pointer leads into hikeSave and must not be kept
// beyond its reset.
HikeSaveElement* HikeMapBehavior::FindRecord(int hikeIndex) {
    if (!hikeSave) {
        hikeSave = FileBasedPrefs::Load<HikeSave>(HIKE_SAVE_KEY);
        if (!hikeSave) ResetSave();
    }
    auto* record = hikeSave->Find(hikeIndex);
    if (record && record->HoldToClock(Now())) SaveHike();
    return record;
}

HikeSaveElement& HikeMapBehavior::GetHikeSaveElement(int hikeIndex) {
    if (auto* record = FindRecord(hikeIndex)) return *record;
    // FindRecord has filled hikeSave by now, even where no save existed.
    auto& record = hikeSave->hikeSaveElements.emplace_back();
    record.HID = hikeIndex;
    SaveHike();
    return record;
}

int HikeMapBehavior::GetClaimableRewards(int hikeIndex) {
    const auto* record = FindRecord(hikeIndex);
    return record ? record->ClaimableRewards(Now()) : 0;
}

int HikeMapBehavior::GetAllHikeClaimable() {
    int hikes = 0;
    // Each comparison adds 0 or 1: rewards of 3, 0 and 1 on the three hikes give 2.
    for (int i = 0; i < Count; ++i) hikes += GetClaimableRewards(i) != 0;
    return hikes;
}

}  // namespace tundrel
