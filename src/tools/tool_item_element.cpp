/*
 * Shows one piece of a member, or an alpaca itself, and edits its level, stats, rarity, type and
 * look. Row and index from InitItem are all it remembers; Piece() finds the data in the editor's
 * draft each time. Edits of level, type and rarity pass through Change, which settles the piece
 * before the editor redraws, while stats and looks go to the editor's Changed directly. That
 * redraw comes back to InitItem with fresh values and callbacks.
 */
#include "tools/tool_item_element.h"

#include <algorithm>
#include <iterator>

#include "data/products.h"
#include "engine/base/random.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "scenes/item_factory.h"
#include "scenes/views/item_ui_element.h"
#include "tools/line_up_rules.h"
#include "tools/tool_booth_section_element.h"
#include "tools/tool_booth_setting_creator.h"
#include "tools/tool_value_element.h"

namespace tundrel {

using namespace engine;

// Three methods are registered under a name other than their own, so renaming the method must
// leave its string alone.
static const auto known = KnownType<Tool_ItemElement>()
                              .Call<&Tool_ItemElement::DeleteObject>("DeletePiece")
                              .Call<&Tool_ItemElement::ClickOnImage>()
                              .Call<&Tool_ItemElement::SwitchRarity>()
                              .Call<&Tool_ItemElement::ChangeCustomViewRandom>("RollLook")
                              .Call<&Tool_ItemElement::ChangeCustomViewFromAlpaca>("TakeLookOfAlpaca");

static Tool_BoothSettingCreator& Editor() { return *Tool_BoothSettingCreator::Instance; }

// A negative index means the member itself, which is how an alpaca gets its stats edited here.
// Both lookups throw when row or index is out of date.
SpawnElement& Tool_ItemElement::Piece() const {
    auto& member = Editor().LineUp().at(std::size_t(m_row));
    return m_index < 0 ? member : member.equipedSpawnElements.at(std::size_t(m_index));
}

void Tool_ItemElement::InitItem(int rowID, int index, bool renderImage) {
    using State = Tool_ValueElement::State;
    m_row = rowID;
    m_index = index;
    const auto& piece = Piece();
    const bool isWare = piece.TradingElementType == TradingElementType::Wares;
    const bool isAlpaca = piece.TradingElementType == TradingElementType::Alpaca;
    const auto sheet = PieceStats::Of(piece);

    ItemName->SetText(piece.TypeName);
    m_rarity->SetText(NameOf(piece.Rarity));
    GearScore->SetText(std::to_string(sheet.GearScore) + " GS");
    LookDice->SetActive(isWare);
    LookOfAlpaca->SetActive(isWare);
    DeleteButton->SetActive(!isAlpaca);
    SwitchRarityButton->SetActive(isAlpaca);

    // The level of an alpaca is changed in the sheet around this element, so the control is hidden
    // here.
    ItemLevel->object().SetActive(!isAlpaca);
    ItemLevel->Show("Lvl:" + std::to_string(piece.ItemLevel),
                    piece.ItemLevel >= MAX_ITEM_LEVEL ? State::Full : State::Free, [this](int direction) {
                        Piece().ItemLevel = NextLevel(Piece().ItemLevel, direction);
                        Change(false);
                    });

    // Value i, type i and control i belong together, so there must be a control for each stat.
    // Locked is tested before Full: a stat that is not free shows as locked even when it is full.
    for (std::size_t i = 0; i < sheet.Stats.size(); ++i) {
        const auto& stat = sheet.Stats[i];
        const StatType type = PieceStats::Types[i];
        m_stats.at(i)->Show(PieceStats::ShortType(type) + std::string(":") + std::to_string(stat.Value),
                            !stat.IsFree  ? State::Locked
                            : stat.IsFull ? State::Full
                                          : State::Free,
                            [this, stat, type](int direction) {
                                // The stat is a snapshot from this redraw; the piece and the
                                // multiplier are read when the button is pressed.
                                SetStat(Piece(), type, stat.After(direction, Editor().GetPickMulti()));
                                Editor().Changed(false);
                            });
    }
    const auto points = [&](Text& text, const PieceStats::Points& given) {
        constexpr Color Ink = Color::Hex(0x5B3129), Red = Color::Hex(0xC94B3B);
        text.SetColor(sheet.IsLocked() ? Red : Ink);
        // A piece with 3 of 10 points shows "3/10"; a locked one shows the same red words in both
        // places.
        text.SetText(sheet.IsLocked() ? "Locked Item" : std::to_string(given.Given) + "/" + std::to_string(given.Most));
    };
    points(*PrimaryPoints, sheet.Primary);
    points(*SecPoints, sheet.Secondary);
    if (renderImage) ShowIcon();
}

void Tool_ItemElement::Change(bool isSeen) {
    // Settling comes first so that the redraw, and the power worked out in it, use the settled
    // piece.
    Settle(Piece());
    Editor().Changed(isSeen);
}

/// Its thing goes with those of the team.
void Tool_ItemElement::ShowIcon() {
    constexpr auto Owner = InventoryOwner::TradingObjects;
    const auto& piece = Piece();
    IconImage->object().SetActive(m_index >= 0);
    // An alpaca has its picture in the sheet, so it needs no icon.
    if (m_index < 0) return;
    const auto show = [&](const auto& thing) {
        // The rarity is set before the sprite is asked for, so the icon is made from the finished
        // thing.
        thing->SetRarity(piece.Rarity);
        IconImage->SetSprite(thing);
    };
    if (piece.TradingElementType == TradingElementType::Deco)
        return show(DecorationItem::Create(0, piece.ItemLevel, piece.TypeName, true, Owner));
    // The product takes its look by way of the inventory, so the stats of the draft are entered
    // there first.
    const Customview look{Inventory::Instance().AddLookStat(piece.lookStats)};
    show(FarmProduct::Create(0, piece.ItemLevel, piece.TypeName, true, look, Owner));
}

// --- Its buttons

void Tool_ItemElement::DeleteObject() { object().GetInParents<Tool_BoothSectionElement>()->DeletePiece(m_index); }

void Tool_ItemElement::ClickOnImage() {
    auto productList = AllProducts();
    // Sorting gives each click the same order, so repeated clicks pass through all products. With
    // A, B and C, B leads to C, and C leads back to A; a type that is not in the list also goes to
    // A.
    std::ranges::sort(productList);
    auto& piece = Piece();
    if (piece.TradingElementType != TradingElementType::Wares) return;
    const auto known = std::ranges::find(productList, piece.TypeName);
    const auto next = known == std::end(productList) ? known : known + 1;
    piece.TypeName = next == std::end(productList) ? productList[0] : *next;
    // The stats belonged to the former product; they are dropped before Change settles the new
    // one.
    piece.combatStats.clear();
    Change(true);
}

void Tool_ItemElement::SwitchRarity() {
    auto& piece = Piece();
    if (piece.Rarity == Rarity::unique) return;
    // Steps up by one and goes from legendary back to common, while unique is left alone above.
    // This needs the values from common to legendary to follow one another without gaps.
    piece.Rarity = piece.Rarity == Rarity::legendary ? Rarity::common : Rarity(int(piece.Rarity) + 1);
    Change(false);
}

LookStats Tool_ItemElement::RollLook(Rarity rarity) {
    // Hands back the stats themselves, which is what a draft stores. The sheet uses this for
    // alpacas as well.
    return Inventory::Instance().GetLookStat(ItemFactory::Instance->createLook({}, {}, rarity, 0));
}

void Tool_ItemElement::ChangeCustomViewRandom() {
    Piece().lookStats = RollLook(Piece().Rarity);
    Editor().Changed(true);
}

void Tool_ItemElement::ChangeCustomViewFromAlpaca() {
    std::vector<LookStats> looks;
    for (const auto& member : Editor().LineUp())
        if (member.TradingElementType == TradingElementType::Alpaca) looks.push_back(member.lookStats);
    // Picks among copies of the looks of this team's alpacas. If there is none to take, the piece
    // and the draft's mark stay as they were. The pointer leads into the local list, so the look
    // is copied before the method ends.
    const auto* look = random::Pick(looks);
    if (!look) return;
    Piece().lookStats = *look;
    Editor().Changed(true);
}

}  // namespace tundrel
