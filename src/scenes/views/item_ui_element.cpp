/*
 * Fills one cell of the interface with an item: its picture, frame, trend and count. SetSprite
 * first clears the cell, sets at once what the item itself knows, and asks ItemFactory for the
 * icon. When the icon arrives, LoadSprite copies its sprite and material into this cell and fades
 * them in. ShowIcon and TrendOf need no cell and serve other callers as well.
 */
#include "scenes/views/item_ui_element.h"

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "items/interfaces.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

static const KnownType<ItemUIElement> known;

void ItemUIElement::Show(const Ref<Object>& part, bool on) {
    if (part) part->SetActive(on);
}

void ItemUIElement::ResetStyle() {
    m_item = nullptr;
    if (Thing) Thing->SetSprite("");
    SetRarity(Rarity::common);
    SetTrend(Trends[0]);
    for (const auto& mark : {Many, New, Tick, Ring, BetterIndicator}) Show(mark, false);
}

void ItemUIElement::SetSprite(const Shared<Item>& item) {
    // Clears first, so a null item leaves an empty cell and no marks of the previous item remain.
    ResetStyle();
    m_item = item;
    if (!item) return;
    const auto rare = dynamic_cast<const IRarity*>(item.get());
    SetRarity(rare ? rare->ItemRarity() : Rarity::common);
    SetTrend(TrendOf(*item));
    ShowAmount();
    ItemFactory::Instance->SetSpriteFromIcon(item, this, [this, item](ItemUIElement& icon) {
        if (m_item == item) LoadSprite(icon);  // the cell may show something else by now
    });
}

void ItemUIElement::LoadSprite(const ItemUIElement& icon) {
    if (!Thing) return;
    ShowIcon(*Thing, *m_item, icon.LoadedMemberSprite, icon.LoadedMemberMaterial);
    Thing->SetAlpha(0);
    // Runs in real time, so the icon appears even while game time stands still.
    Tween::Fade(*Thing, 1, 0.12f).RealTime();
}

/// Supplies count by their amount, all else by what lies on the stack.
void ItemUIElement::ShowAmount() {
    const auto stack = dynamic_cast<const IStackable*>(m_item.get());
    const bool isSupply = dynamic_cast<const ResourceItem*>(m_item.get());
    // A supply of level 250 shows 250, and a stack of three boxes shows 3. A single box shows no
    // number, while any other stack of one shows 1. Text in overwritingInfo hides the count
    // altogether.
    const int count = isSupply ? int(m_item->Level()) : stack ? stack->GetStackSize() : 0;
    const bool isSingleBox = dynamic_cast<const LootboxItem*>(m_item.get()) && count == 1;
    const bool isShown = (isSupply || stack) && !isSingleBox && m_item->overwritingInfo.empty();
    Show(Many, isShown);
    if (isShown && Amount) Amount->SetText(GamedataHandler::ConvertAmount(count));
}

void ItemUIElement::ShowCount(int count) {
    Show(Many, true);
    if (Amount) Amount->SetText("×" + std::to_string(count));
}

void ItemUIElement::SetRarity(Rarity rarity) {
    const bool isUnique = rarity == Rarity::unique;
    // Unique items borrow the legendary frame.
    if (Frame) Frame->SetSprite("kit-frame-" + NameOf(isUnique ? Rarity::legendary : rarity));
    Show(Medal, rarity >= Rarity::legendary);
}

void ItemUIElement::SetTrend(const Trend& trend) {
    if (!TrendImage) return;
    const std::string picture = trend.skill;
    // The parent is switched, so whatever else hangs under it goes with the trend's picture.
    TrendImage->object().Parent()->SetActive(!picture.empty());
    if (!picture.empty()) TrendImage->SetSprite(picture);
}

void ItemUIElement::ClickOnElement() const {
    if (m_item) Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(m_item)});
}

void ShowIcon(Image& image, const Item& item, const std::string& sprite, const MaterialRef& material) {
    const auto dyed = dynamic_cast<const ICustomviewed*>(&item);
    const auto view = dyed ? dyed->GetCustomView() : std::nullopt;
    // Colours need all three: a loaded material, a custom view and a look whose ID isn't 0.
    const bool takesColours = material && view && view->LookStatsID != 0;
    // The look is written into a copy, or every icon that uses the same material would change
    // colour with it.
    const auto own = takesColours ? material->Copy() : nullptr;
    if (own) ItemFactory::Instance->SetLookStatsToMaterial(view->GetFullLook(), *own);
    // Null for an undyed item, which also removes the dyed material of whatever the image showed
    // before.
    image.SetMaterial(own);
    // A "wool-" sprite is used only together with the colours; without them the item's ordinary
    // sprite takes its place.
    image.SetSprite(takesColours || !sprite.starts_with("wool-") ? sprite
                                                                 : ItemFactory::GetItemSprite(item.ItemTypeName()));
}

const Trend& TrendOf(const Item& item) {
    if (const auto able = dynamic_cast<const IStatable*>(&item))
        for (const auto& stat : able->CombatStats())
            if (CombatStatContainer::GetStatCategory(stat.Key) == StatCategory::Trend) return Trend::Of(stat.Key);
    return Trends[0];
}

}  // namespace tundrel
