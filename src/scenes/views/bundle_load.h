#pragma once

#include <string>

#include "engine/scene/object.h"
#include "scenes/item_factory.h"

namespace tundrel {

/// One request for the main asset of a bundle. It may have to wait for a download, for its turn, or for somebody who is
/// opening the same bundle. Whatever ends the request, others can go on.
class BundleLoad {
public:
    enum Needs {
        Nothing = 0,
        Check = 1,    // of the download that may still be on its way
        Turn = 2,     // while the farm starts, one comes after the other
        Shipped = 4,  // the bundle that came with the game, whatever was downloaded
        Retry = 8,    // takes the next best file when a download is damaged
    };
    /// Of an item's type, or of a mesh or a sound that has a type of its own.
    BundleLoad(ItemFactory& views, const std::string& typeName, int needs);
    BundleLoad(const BundleLoad&) = delete;
    ~BundleLoad() { GiveTurnBack(); }

    engine::Routine Bring();

    const engine::Asset& MainObject() const { return m_asset; }  ///< none when the bundle is damaged
    bool IsTemplate() const { return m_asset && m_asset.kind == engine::archive::Kind::Template; }
    bool WasLetGo() const { return m_wasLetGo; }  ///< all bundles were unloaded while it was opened

private:
    class Mark;
    engine::Routine TakeTurn();
    void GiveTurnBack();
    engine::Routine Open();
    bool DropDownload();

    engine::Ref<ItemFactory> m_views;
    std::string m_type, m_bundle;
    int m_needs;
    int m_turn = 0;
    bool m_isOver = false;
    bool m_wasLetGo = false;
    engine::Asset m_asset;
};

}  // namespace tundrel
