#include "ui/characters/widgets/rarity_card.h"

#include "core/loca_helper.h"
#include "engine/scene/type.h"

namespace tundrel {

using engine::Color;

static const engine::KnownType<RarityCard> known;

Color RarityCard::ColorOf(Rarity rarity) {
    static constexpr std::uint32_t Papers[] = {0xEFCC9E, 0x93B552, 0x4C7BA6, 0x7A4A78, 0xF2AE3D, 0xC94B3B};
    return Color::Hex(Papers[int(rarity)]);
}

Color RarityCard::InkOn(Rarity rarity) {
    constexpr auto Milk = Color::Hex(0xFFF9EE), Cocoa = Color::Hex(0x5B3129);
    const bool isDark = rarity == Rarity::rare || rarity == Rarity::epic || rarity == Rarity::unique;
    return isDark ? Milk : Cocoa;
}

void RarityCard::SetRarity(Rarity rarity) {
    object().Get<engine::Image>()->SetColor(ColorOf(rarity));
    m_word->SetColor(InkOn(rarity));
    m_word->SetText(LocaHelper::GetSingleWord(NameOf(rarity)));
}

}  // namespace tundrel
