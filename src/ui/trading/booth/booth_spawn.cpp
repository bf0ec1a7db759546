/*
 * Draws a booth from its table, piece by piece, and sets the team round it. Show is reached
 * through the SpawnBooth event or called directly, as the swap panel does. It first lays down
 * default pictures, then lets the equipped pieces replace them, and leaves the people to ShowTeam.
 * That one remembers the team in m_shown, so that a repeated call for the same people doesn't set
 * them up again.
 */
#include "ui/trading/booth/booth_spawn.h"

#include <string>
#include <utility>

#include "economy/gamedata_handler.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "items/booth_table.h"
#include "items/built_pictures.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/worker.h"

namespace tundrel {

using namespace engine;

static const KnownType<BoothSpawn> known;

void BoothSpawn::Created() { Bus::StartListeningGeneric(EventName::SpawnBooth, this, &BoothSpawn::InitBooth); }

// The first argument carries both the table and the golden flag. Without a table the old picture
// stays.
void BoothSpawn::InitBooth(const EventArgs& args) {
    if (const auto& table = args.Value<Shared<BoothTable>>(0)) Show(*table, args[0].valueBool);
}

/// The larger the stand, the further away one looks from.
void BoothSpawn::Show(const BoothTable& table, bool isGolden) {
    // Factors for the scale of the stand by booth size: size 0 gives 0.74, size 1 gives 0.62, and
    // from 2 on it is 0.54, since the index is clamped below.
    constexpr float Distances[] = {0.74f, 0.62f, 0.54f};
    const bool isMine = table.InventoryOwner == InventoryOwner::Me;
    const std::string side = isMine ? "player" : "rival";
    std::string built;
    int size = 0;
    const std::pair<SlotPosition, Image*> places[] = {{SlotPosition::Stage, m_stage.Get()},
                                                      {SlotPosition::Addon, m_addon.Get()},
                                                      {SlotPosition::MiniAddon, m_miniAddon.Get()}};
    // Defaults come before the loop, or a place without a piece would keep the picture of the
    // booth shown before.
    m_stage->SetSprite("podium-" + side);
    m_addon->SetSprite("built-Addon");
    m_miniAddon->SetSprite("built-AddonMini");
    for (const auto& item : table.Booth ? table.Booth->GetEquippedItem() : std::vector<Shared<Item>>()) {
        const auto piece = Cast<DecorationItem>(item);
        const std::string drawn = BuiltPicture(item->ItemTypeName());
        // The wall is what bounces for a piece that has none of the three places, such as the
        // booth piece itself.
        Image* picture = m_wall.Get();
        if (piece->m_slotPosition == SlotPosition::Booth) {
            built = drawn;
            size = GamedataHandler::GetBoothSize(item->ItemTypeName());
        }
        for (const auto& [position, place] : places)
            if (piece->m_slotPosition == position) (picture = place)->SetSprite(drawn);
        // Reads the flag and clears it at once, so a new piece bounces in one time and stays still
        // at the next Show.
        if (!std::exchange(piece->m_isEquipped, false)) continue;  // it has just been put there
        picture->object().SetScale(Vec3(0.8f));
        Tween::Scale(picture->object(), 1, 0.3f).Ease(Ease::OutBack);
    }
    // Without a booth piece the plain parts are used, coloured by side; with one, they follow its
    // picture.
    const bool isBare = built.empty();
    m_wall->SetSprite(isBare ? "booth-wall-" + side : BuiltBack(built));
    m_frame->SetSprite(isBare ? "booth-frame" : "");
    m_counter->SetSprite(isBare ? "booth-counter-" + side : built + "-front");
    m_cloth->SetSprite((isBare ? "booth-cloth-" : "side-cloth-") + side);
    m_roof->SetSprite(!isBare ? "" : isMine ? "roof-daisy" : "roof-hat");
    m_stand->SetScale(Vec3(Distances[std::clamp(size, 0, 2)]));
    m_shine->SetActive(isGolden);
    ShowTeam(table);
}

// Forgetting the team makes the next ShowTeam set everybody up again.
void BoothSpawn::Hidden() { m_shown.clear(); }

/// Whoever is there already goes on with what he does.
void BoothSpawn::ShowTeam(const BoothTable& table) {
    m_hen->SetActive(table.Alpacas.empty());
    m_sellingHen->SetActive(table.Worker.empty());
    // The first podium is left alone here. With three alpacas, podiums 1 and 2 are on and the rest
    // are off.
    for (std::size_t i = 1; i < m_podiums.size(); ++i) m_podiums[i]->SetActive(i < table.Alpacas.size());
    // Leaves before m_shown is written, so a team that came while this was inactive still counts
    // as new later.
    if (!object().IsActive()) return;
    std::vector<const Item*> team;
    for (const auto& worker : table.Worker) team.push_back(worker.get());
    for (const auto& alpaca : table.Alpacas) team.push_back(alpaca.get());
    // An empty team is not skipped: after Hidden m_shown is empty as well, and the places would
    // keep whoever stood there. The order counts too, so the same people in another order are set
    // again.
    if (!team.empty() && team == m_shown) return;
    m_shown = std::move(team);
    const auto show = [](const auto& places, const auto& people, auto set) {
        // Places without a person are switched off, and people beyond the last place are left out:
        // three alpacas on two places show the first two.
        for (std::size_t i = 0; i < places.size(); ++i) {
            places[i]->object().SetActive(i < people.size());
            if (i < people.size()) set(*places[i], people[i]);
        }
    };
    show(m_helpers, table.Worker, [](auto& place, auto& worker) { place.SetHuman(worker); });
    show(m_alpacas, table.Alpacas, [](auto& place, auto& alpaca) { place.SetAlpaca(alpaca); });
}

}  // namespace tundrel
