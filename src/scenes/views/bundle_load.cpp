/*
 * Brings the main asset of one bundle, sharing the work through the factory's bundleItems. Whoever
 * finds no entry there sets a Mark and opens the file; others wait until that entry is filled or
 * gone. After a failure the entry disappears, and a waiting request goes round the loop in Bring
 * and opens the bundle itself. A turn number in the factory can also make requests go one by one.
 */
#include "scenes/views/bundle_load.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "online/firebase_manager.h"

namespace tundrel {

/// Tells others that a bundle is being opened.
class BundleLoad::Mark {
public:
    Mark(ItemFactory& views, const std::string& bundle)
        : m_views(&views), m_bundle(bundle), m_item(std::make_shared<ItemFactory::BundleItem>()) {
        views.bundleItems[bundle] = m_item;
    }
    ~Mark() {
        // An entry that was never filled must go, or those who wait for it would wait on. Mark
        // lives in the routine's frame, so this also happens when the routine is destroyed
        // halfway.
        if (!m_item->Bundle && IsSet()) m_views->bundleItems.erase(m_bundle);
    }
    Mark(const Mark&) = delete;

    /// Not if all bundles were let go in the meantime.
    bool IsSet() const {
        if (!m_views) return false;
        const auto found = m_views->bundleItems.find(m_bundle);
        // The name alone isn't enough: after a clearing, another request may have put its own
        // entry under it.
        return found != m_views->bundleItems.end() && found->second == m_item;
    }
    void Fill(engine::Asset main, engine::BundleRef bundle) {
        m_item->MainObject = std::move(main);
        m_item->Bundle = std::move(bundle);
        // Puts the entry back if it was cleared meanwhile, but leaves a newer one from another
        // request in place.
        m_views->bundleItems.try_emplace(m_bundle, m_item);
    }

private:
    engine::Ref<ItemFactory> m_views;
    std::string m_bundle;
    std::shared_ptr<ItemFactory::BundleItem> m_item;
};

BundleLoad::BundleLoad(ItemFactory& views, const std::string& typeName, int needs)
    : m_views(&views),
      m_type(typeName),
      m_bundle(engine::Lower(Inventory::Instance().GetAssetBundle(typeName))),
      m_needs(needs) {}

engine::Routine BundleLoad::Bring() {
    while (!m_asset && !m_isOver) {
        if ((m_needs & Check) && !FirebaseManager::CheckItemBundle(m_type, true))
            co_await FirebaseManager::CheckBundleItemWait(m_type, true);
        if (m_needs & Turn) co_await TakeTurn();

        const auto& items = m_views->bundleItems;
        const auto found = items.find(m_bundle);
        if (found == items.end()) {
            co_await Open();
            continue;
        }
        // A copy of the shared pointer, so the item outlives its removal from the map during the
        // wait.
        const auto item = found->second;
        while (!item->Bundle && items.contains(m_bundle) && items.at(m_bundle) == item) co_await engine::NextFrame();
        m_asset = item->MainObject;  // none if whoever opened it has failed: now it is the next one's task
    }
}

engine::Routine BundleLoad::TakeTurn() {
    // Bring may come here once per round, but a request keeps the turn it has.
    if (m_turn != 0) co_return;
    if (!m_views->m_isInLoadingBurst) m_views->m_loadingLock = 0;
    while (m_views->m_loadingLock != 0) co_await engine::NextFrame();
    // Each turn has its own number. If 3 holds the lock when the burst ends and 4 takes it over,
    // the late return of 3 doesn't free the lock of 4.
    m_views->m_loadingLock = m_turn = ++m_views->m_lastTurn;
}

void BundleLoad::GiveTurnBack() {
    if (m_turn != 0 && m_views && m_views->m_loadingLock == m_turn) m_views->m_loadingLock = 0;
}

engine::Routine BundleLoad::Open() {
    Mark mark(*m_views, m_bundle);
    const auto path = m_needs & Shipped ? engine::bundles::PackagePath() + "/" + m_bundle + BundleCatalogue::FILE_END
                                        : GameDataManager::Instance->GetAssetBundleItemPath(m_bundle);
    const auto bundle = co_await engine::bundles::Open(path);
    auto main = bundle ? co_await bundle->Load() : engine::Asset{};
    if (main) {
        m_asset = main;
        // Asked before Fill, which may set the entry again and hide that it was gone.
        m_wasLetGo = !mark.IsSet();
        mark.Fill(std::move(main), bundle);
        co_return;
    }
    engine::log::Error("a damaged bundle: " + path);
    engine::bundles::CloseAll(path);
    // Another round makes sense only if the damaged download is really gone and Retry was asked
    // for; otherwise the same file would fail again.
    m_isOver = !DropDownload() || !(m_needs & Retry);
}

/// False for the bundle that came with the game: there is no other one.
bool BundleLoad::DropDownload() {
    if ((m_needs & Shipped) || !GameDataManager::Instance->HasPersistentAssetBundle(m_bundle)) return false;
    GameDataManager::Instance->DropDamaged(m_bundle);
    return !GameDataManager::Instance->HasPersistentAssetBundle(m_bundle);  // else the next try would find it again
}

}  // namespace tundrel
