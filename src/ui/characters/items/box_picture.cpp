#include "ui/characters/items/box_picture.h"

#include <algorithm>
#include <utility>

#include "engine/scene/type.h"

namespace tundrel {

using namespace engine;

static const KnownType<BoxPicture> known;

void BoxPicture::Show(const std::string& type) {
    constexpr std::pair<const char*, const char*> Drawn[] = {
        {"Mystery Box", "box-mystery"},    {"Splendid Box", "box-splendid"},  {"Effort Box", "box-effort"},
        {"Present", "box-present"},        {"Market Crate", "box-market"},    {"Supply Crate", "box-supply"},
        {"LeagueChest", "box-league"},     {"LeagueChest_1", "box-league-1"}, {"LeagueChest_2", "box-league-2"},
        {"LeagueChest_3", "box-league-3"}, {"LeagueChest_4", "box-league-4"}};
    const auto* found = std::ranges::find(Drawn, type, [](const auto& box) { return std::string(box.first); });
    const std::string name = found == std::end(Drawn) ? "chest" : found->second;
    m_back->SetSprite((name.starts_with("box-league") ? "chest" : name) + "-back");
    m_lid->SetSprite(name + "-lid");
    m_front->SetSprite(name + "-front");
}

}  // namespace tundrel
