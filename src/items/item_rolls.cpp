/*
 * Makes random decorations, human looks and a few values derived from them. Both ways to a
 * decoration settle type, level and rarity first and then meet in MakeDecoration, which builds the
 * piece and, if wanted, stores and saves it. The looks draw from the palettes that Created reads
 * from the text "factory", so Created has to run before they can be complete. The hair and hat
 * rules are fixed tables that depend on each other.
 */
#include "items/item_rolls.h"

#include <algorithm>
#include <limits>

#include "economy/gamedata_handler.h"
#include "engine/assets/bundles.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/render/texture.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"

namespace tundrel {

namespace {

// Relies on Range leaving out its upper bound; otherwise the size itself could be drawn, which is
// no valid index.
int DrawIndex(const auto& list) { return engine::random::Range(0, int(list.size())); }

/// The level of a new piece: around the player's, `spread` hundredths up and down.
uint DrawLevel(int spread) {
    const int player = GamedataHandler::GetPlayerLevel().Level;
    const int levels = engine::ToInt(float(spread) * 0.01f);
    // Never below level 1. With the player at 20 and a spread of 300, levels is 3 and Range gets
    // 17 and 25, so 24 is the highest draw: one more above the player than below. With the player
    // at 2 the lowest is 1.
    const int lowest = player - levels > 1 ? player - levels : 1;
    return uint(engine::random::Range(lowest, player + levels + 2));
}

engine::Shared<DecorationItem> MakeDecoration(const std::string& type, uint level, Rarity rarity, bool AddToInventory,
                                              InventoryOwner owner) {
    // The id 0 asks the inventory for a new one. Without AddToInventory the piece stays loose and
    // nothing is saved.
    auto decoration = AddToInventory ? DecorationItem::Create(0, level, type, true, owner)
                                     : std::make_shared<DecorationItem>(level, type, owner);
    decoration->SetRarity(rarity);
    decoration->SetCombatStats(DecorationItem::GetCombatValues(rarity, level, type));
    // Saved only after rarity and combat stats are set, so that the save holds the finished piece.
    if (AddToInventory) Inventory::Instance().SaveInventory(false);
    return decoration;
}

}  // namespace

engine::Ref<ItemRolls> ItemRolls::Instance;

void ItemRolls::Created() {
    // Set even if the text turns out to be missing or broken; data then keeps its initial contents
    // and only the log tells.
    Instance = this;
    const auto text = engine::bundles::Text("factory");
    auto read = text ? engine::json::Read<FactoryData>(*text) : std::nullopt;
    if (read)
        data = std::move(*read);
    else
        engine::log::Error("No palettes: the text \"factory\" is missing or broken");
    Gradients = engine::TextureStack::Named("coat-gradient");
    Pattern = engine::TextureStack::Named("coat-pattern");
}

engine::Shared<DecorationItem> ItemRolls::GetLootboxItem(const std::string& fixedItem, bool AddToInventory,
                                                         uint overrideLevel, int overrideRarity,
                                                         InventoryOwner inventoryOwner, bool categoryFree) {
    std::string type = fixedItem;
    uint level;
    Rarity rarity;
    if (!type.empty()) {
        const auto& row = GamedataHandler::GetItemStatTemplateData(type);
        // MaxLevel is no upper limit here but the spread for DrawLevel, in hundredths of a level.
        // With -1 there is no roll, and MinLevel is the level itself.
        level = row.MaxLevel == -1 ? uint(row.MinLevel) : DrawLevel(row.MaxLevel);
        // A rarity of -1 in the row leaves the choice to the lootbox odds; any other value is
        // fixed.
        rarity = row.Rarity == -1 ? GamedataHandler::GetLootboxRarity() : Rarity(row.Rarity);
    } else {
        std::vector<std::string> types;
        if (categoryFree) {
            std::vector slots{SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon, SlotPosition::MiniAddon};
            // Below ChestPlayerHelpLevel the draw is narrowed to the slot that needs a piece most.
            // If that is the slot helped last time, all four stay open and lastBadestSlot is kept,
            // so the help pauses until another slot is the neediest.
            if (GamedataHandler::GetPlayerLevel().Level < ChestPlayerHelpLevel)
                if (const SlotPosition neediest = GetBestSlotPosition(); neediest != lastBadestSlot)
                    slots = {lastBadestSlot = neediest};
            // Pick can be dereferenced directly because slots holds at least one entry on both
            // paths.
            types = Inventory::Instance().GetPossibleDecorationBySlotPos(*engine::random::Pick(slots), false);
        } else {
            types = GamedataHandler::GetLevelDependentRolledItems();
        }
        const auto* drawn = engine::random::Pick(types);
        // An empty choice of types ends in an exception, not in a null item, so callers that leave
        // fixedItem empty must be ready for it.
        if (!drawn) throw std::out_of_range("no decoration can be rolled at this level");
        type = *drawn;
        level = DrawLevel(GamedataHandler::GetItemStatTemplateData(type).MaxLevel);
        rarity = GamedataHandler::GetLootboxRarity();
    }
    // The overrides come last and so beat both the row and the rolls; 0 and -1 mean that none is
    // given. They must be applied before MakeDecoration, which computes the combat values from the
    // final level and rarity.
    if (overrideLevel != 0) level = overrideLevel;
    if (overrideRarity != -1) rarity = Rarity(overrideRarity);
    return MakeDecoration(type, level, rarity, AddToInventory, inventoryOwner);
}

engine::Shared<DecorationItem> ItemRolls::GetFixedDecoItem(const std::string& fixedItem, bool AddToInventory,
                                                           uint overrideLevel, Rarity overrideRarity,
                                                           InventoryOwner inventoryOwner) {
    const auto& row = GamedataHandler::GetItemStatTemplateData(fixedItem);
    // A MinLevel of -1 asks for a roll around the player's level with MaxLevel as the spread; any
    // other value is the level. The rarity is not rolled, it comes from the caller.
    const uint rolled = row.MinLevel == -1 ? DrawLevel(row.MaxLevel) : uint(row.MinLevel);
    return MakeDecoration(fixedItem, overrideLevel ? overrideLevel : rolled, overrideRarity, AddToInventory,
                          inventoryOwner);
}

// Finds the slot of the own booth that would gain most from a new piece. Without a booth the
// answer is Booth.
SlotPosition ItemRolls::GetBestSlotPosition() const {
    auto best = SlotPosition::Booth;
    uint lowestLevel = std::numeric_limits<uint>::max();
    Rarity lowestRarity = Rarity::legendary;
    const auto booth = Inventory::Instance().OwnBooth();
    if (!booth) return best;
    for (const auto& slot : booth->Equipment().EquipSlots) {
        // An empty slot ends the search at once, even if weak pieces were already found; among
        // several empty ones the first in the list wins.
        if (slot.DynID == 0) return slot.slotPosition;
        const auto piece = Inventory::Instance().GetDecoItem(slot.DynID);
        // A slot whose id leads to no decoration is passed over; it counts neither as empty nor as
        // weak.
        if (!piece) continue;
        // Level decides and rarity only breaks ties: with pieces at levels 7, 4 and 4 the second
        // is chosen, unless the third has a lower rarity. On a full tie the earlier slot stays.
        const bool isWorse =
            piece->Level() < lowestLevel || (piece->Level() == lowestLevel && piece->ItemRarity() < lowestRarity);
        if (!isWorse) continue;
        best = slot.slotPosition;
        lowestLevel = piece->Level();
        lowestRarity = piece->ItemRarity();
    }
    return best;
}

// For both forced values -1 means that they are drawn. Before Created has run, only the gender is
// filled in and the rest keeps its defaults.
HumanSkinning ItemRolls::GetRandomHumanLook(HumanType humanType, int forcedGender, int forcedSkin) {
    HumanSkinning look;
    look.Gender = forcedGender == -1 ? engine::random::Range(0, 2) : forcedGender;
    if (!Instance) return look;
    if (look.Gender != 0 && look.Gender != 1) throw std::invalid_argument("there are no labels for this gender");
    const auto& data = Instance->data;
    // Gender 0 uses MaleSkins, 1 WomanSkins. A human type without an entry there makes at() throw
    // std::out_of_range.
    const auto& labels = (look.Gender == 0 ? data.MaleSkins : data.WomanSkins).at(std::size_t(humanType));
    look.ShirtIndex = DrawIndex(labels.ShirtLabel);
    look.NoseIndex = DrawIndex(labels.NoseLabel);
    look.HairIndex = DrawIndex(labels.HairLabel);
    look.EyeBrowIndex = DrawIndex(labels.EyeBrowLabel);
    // Hair and skin colours come from lists shared by all people; the other parts depend on gender
    // and human type. The indices mean something only together with the lists they were drawn
    // from.
    look.HairColorIndex = DrawIndex(data.possibleHairColors);
    look.SkinColorIndex = forcedSkin == -1 ? DrawIndex(data.possibleHumanSkinColors) : forcedSkin;
    look.BeardIndex = DrawIndex(labels.BeardLabel);
    return look;
}

// Only gender 0 has a table; for any other the shirt index serves as the hair index too. Shirt 1
// allows four hairs, shirt 4 two, and the remaining ones have exactly one.
int ItemRolls::GetSpecialHumanHairByProfessionIndex(int gender, int shirtIndex) {
    if (gender != 0) return shirtIndex;
    // The lists passed in below are never empty, so the result of Pick can be dereferenced.
    const auto pick = [](std::vector<int> hairs) { return *engine::random::Pick(hairs); };
    switch (shirtIndex) {
        case 1:
            return pick({0, 1, 3, 4});
        case 2:
            return 2;
        case 4:
            return pick({0, 5});
        default:
            return 0;
    }
}

// Fits the hair table above: every hair that shirts 1 to 4 can give has a hat other than 0 for the
// profession one number higher. Shirt 2 gives hair 2, and profession 3 with hair 2 gives hat 2. A
// hair added there needs its case here, or the hat falls back to 0.
int ItemRolls::GetSpecialHumanHatByHairIndex(int profession, int gender, int hairIndex) {
    if (gender != 0) return hairIndex;
    switch (profession) {
        case 2:
            return hairIndex == 0 || hairIndex == 1 || hairIndex == 3 || hairIndex == 4 ? 1 : 0;
        case 3:
            return hairIndex == 2 ? 2 : 0;
        case 4:
            return hairIndex == 0 ? 3 : 0;
        case 5:
            return 4;
        default:
            return 0;
    }
}

HeroSet ItemRolls::GetHeroSet(int index) const {
    // Sets are counted from 1. Index 0 wraps around to a huge number, so it fails the size check
    // just like an index that is too high, and an empty set is returned. With three sets, 3 gives
    // the last and 4 an empty one.
    const auto place = std::size_t(index) - 1;
    return place < data.HeroAlpacaSets.size() ? data.HeroAlpacaSets[place] : HeroSet{};
}

// Only spaces are replaced and case is kept: "Big Barn" becomes "item-Big-Barn". The name is taken
// by value, so the caller's text stays unchanged.
std::string ItemRolls::GetItemSprite(std::string itemTypeName) {
    std::ranges::replace(itemTypeName, ' ', '-');
    return "item-" + itemTypeName;
}

// The choice is left to the inventory; the palettes in data play no part in it.
uint ItemRolls::GetFarmLookByRarity(Rarity rarity) { return Inventory::Instance().GetRandomLookByRarity(rarity); }

}  // namespace tundrel
