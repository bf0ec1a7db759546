#pragma once

#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/text.h"
#include "framework/ui_panel.h"
#include "scenes/startup_news_roller.h"

namespace tundrel {

class Item;
class UI_InventoryContainer;
struct RedeemModul;

/// A parcel for the player: diamonds and things, or a whole farm. What he doesn't take waits for the next time; only a
/// farm that he doesn't want goes back.
class UI_RedeemPopUpPanel : public UIPanel {
public:
    using Items = std::vector<engine::Shared<Item>>;

    void Init(const NewsElement& news);
    void SubmitNews();

    /// What the codes of a parcel mean: to be looked at, or handed over.
    static Items GetItemsByCode(const RedeemModul& parcel, bool addToInventory);
    static Items HandOver(const RedeemModul& parcel);  ///< its goods, with the diamonds

private:
    void Shown() override;
    void Hidden() override;
    void AskForFarm();
    void ClaimGoods();
    void ClaimSaveGame();
    static void DropSaveGame();

    NewsElement m_newsElement;
    bool Redeeming = false;  // the farm in it was taken

    engine::Ref<engine::Object> m_here;  // the way to stay, beside the one to the other farm
    engine::Ref<engine::Text> m_titleText, m_bodyText, m_submitButtonText, m_levelHere, m_levelOnline;
    engine::Ref<UI_InventoryContainer> reward_pickMaterial;

    BOOST_DESCRIBE_CLASS(UI_RedeemPopUpPanel, (UIPanel), (), (),
                         (m_here, m_titleText, m_bodyText, m_submitButtonText, m_levelHere, m_levelOnline,
                          reward_pickMaterial))
};

}  // namespace tundrel
