#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/enums.h"
#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/scene/component.h"
#include "items/factory_data.h"
#include "items/look.h"

namespace engine {
class Material;
class TextureStack;
}  // namespace engine

namespace tundrel {

class Alpaca;
class DecorationItem;

/// Rolls new things and new looks from the palettes and lists of FactoryData. There is one for the whole run: the
/// ItemFactory, which also shows them.
class ItemRolls : public engine::Component {
public:
    static inline engine::Ref<ItemRolls> Instance;

    static constexpr int ChestPlayerHelpLevel = 15;  // below it, boxes favour the worst slot of the booth
    static constexpr int UNIQUEHORN_HERO_INDEX = 1, PRIRATE_HERO_INDEX = 2, PRINCESS_HERO_INDEX = 3,
                         ROBOT_HERO_INDEX = 4, ANGEL_HERO_INDEX = 5, DEVIL_HERO_INDEX = 6, BUILDING_HERO_INDEX = 7,
                         ADVENTURE_HERO_INDEX = 8, VAMPIRE_HERO_INDEX = 9;

    FactoryData data;
    std::shared_ptr<engine::TextureStack> Gradients, Pattern;  // what coats are painted with
    SlotPosition lastBadestSlot = SlotPosition::Wares;

    // Decorations
    /// "" rolls a type; level 0 and rarity -1 are rolled too.
    engine::Shared<DecorationItem> GetLootboxItem(const std::string& fixedItem, bool AddToInventory, uint overrideLevel,
                                                  int overrideRarity, InventoryOwner inventoryOwner, bool categoryFree);
    engine::Shared<DecorationItem> GetFixedDecoItem(const std::string& fixedItem, bool AddToInventory,
                                                    uint overrideLevel, Rarity overrideRarity,
                                                    InventoryOwner inventoryOwner);
    SlotPosition GetBestSlotPosition() const;  ///< the slot of the booth that needs a new piece most

    // Humans and heroes; -1 is rolled
    static HumanSkinning GetRandomHumanLook(HumanType humanType, int forcedGender = -1, int forcedSkin = -1);
    static int GetSpecialHumanHatByHairIndex(int profession, int gender, int hairIndex);
    static int GetSpecialHumanHairByProfessionIndex(int gender, int shirtIndex);
    HeroSet GetHeroSet(int index) const;  ///< 0 is the empty one, and so is a hero of a newer game

    static std::string GetItemSprite(std::string itemTypeName);  ///< the picture that stands for a type in lists

    // Looks of alpacas. Every rarity has the layers of those below it and one more. Parents that don't exist are {}.
    uint GetFarmLookByRarity(Rarity rarity);
    uint createLook(const FullLook& a, const FullLook& b, Rarity rareity, float inheritendChance,
                    const std::vector<int>& usedAlpacaColors = {}, int forcedColor = -1);
    void SetCommonStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance,
                        const std::vector<int>& usedAlpacaColors, int forcedColor);
    void SetUnCommonStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance);
    void SetRareStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance);
    void SetEpicStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance);
    void SetLegendaryStats(LookStats& look, const FullLook& a, const FullLook& b, float inheritendChance);

    int ColorCount(ColorType type) const;
    int LowestThreeColorGradientIndex() const;
    engine::Color GetColor(const Alpaca& alpaca, int id) const;
    /// The paint that looks like its hair, if that has none of the coat's colours.
    std::optional<int> GrownHair(const FullLook& look) const;
    void SetLookStatsToMaterial(const FullLook& fullLook, engine::Material& material) const;
    void SetColorToType(int colorType, const std::string& ColorSlot, int index, engine::Material& material) const;

protected:
    void Created() override;
};

}  // namespace tundrel
