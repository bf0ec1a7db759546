#pragma once

#include <string>

#include "data/enums.h"
#include "data/trends.h"
#include "engine/base/shared.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace tundrel {

class Item;

/// Any item in a list: its picture in the frame of its rarity, how many there are, and whether it is new. Its layout is
/// kit/cell. Every item's bundle has one as well, without the parts: ItemFactory::SetSpriteFromIcon hands out its
/// picture.
class ItemUIElement : public engine::Component {
public:
    void SetSprite(const engine::Shared<Item>& item);
    void ResetStyle();  ///< an empty cell
    void SetRarity(Rarity rarity);
    void SetTrend(const Trend& trend);
    void ShowCount(int count);  ///< of a pile
    void ShowAsNew(bool on) { Show(New, on); }
    void ShowAsBetter(bool on) { Show(BetterIndicator, on); }  ///< than what somebody wears
    void SelectForRecycling(bool on) { Show(Tick, on); }
    void ShowAsChosen(bool on) { Show(Ring, on); }
    void ClickOnElement() const;  ///< tells all about the item

    engine::Shared<Item> m_item;               // for which it was asked last
    std::string LoadedMemberSprite;            // the sprite's name
    engine::MaterialRef LoadedMemberMaterial;  // none draws it plain

private:
    static void Show(const engine::Ref<engine::Object>& part, bool on);
    void ShowAmount();
    void LoadSprite(const ItemUIElement& icon);

    engine::Ref<engine::Image> Thing, Frame, TrendImage;
    engine::Ref<engine::Text> Amount;
    engine::Ref<engine::Object> Many, New, Tick, Ring, Medal, BetterIndicator;

    BOOST_DESCRIBE_CLASS(ItemUIElement, (engine::Component), (LoadedMemberSprite, LoadedMemberMaterial), (),
                         (Thing, Frame, TrendImage, Amount, Many, New, Tick, Ring, Medal, BetterIndicator))
};

/// Paints something made of wool in the colours of its alpaca; all else gets the plain picture.
void ShowIcon(engine::Image& image, const Item& item, const std::string& sprite, const engine::MaterialRef& material);

/// The trend that an item serves best, by its stats.
const Trend& TrendOf(const Item& item);

}  // namespace tundrel
