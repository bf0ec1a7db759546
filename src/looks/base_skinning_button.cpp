/*
 * Drives the buttons for dressing the farm: one kind for a single look, one for the part of the
 * farm that looks belong to. A look finds its icon in the tables of StyleFactory and shows its
 * state by its backgrounds. Choosing a part measures the rooms it covers and fits the view around
 * them, while ShowPart goes to a point set for each part.
 */
#include "looks/base_skinning_button.h"

#include <algorithm>
#include <optional>

#include "core/calls.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/dress/style_factory.h"
#include "farm/grid/outline.h"
#include "farm/scene/farm_scene.h"
#include "ui/farm/beside_sheet.h"

namespace tundrel {

using namespace engine;

static const KnownType<BaseSkinningButton> knownButton;
static const KnownType<BaseSkinningCategory> knownCategory;

// --- A look

void BaseSkinningButton::InitIcon(const std::string& category, const std::string& skin) {
    m_category = category;
    m_skin = skin;
    // The inner function owns its lowered copy of the name, so it outlives the argument. Lower
    // case on both sides lets "Barn" find "barn".
    const auto is = [](const std::string& name) {
        return [name = Lower(name)](const std::string& other) { return Lower(other) == name; };
    };
    const auto& all = StyleFactory::Instance->styleDatas;
    const auto list = std::ranges::find_if(all, is(category), &StyleFactory::StyleListData::Category);
    if (list == all.end()) return;
    const auto style = std::ranges::find_if(list->Styles, is(skin), &StyleFactory::StyleData::SkinName);
    if (style != list->Styles.end()) IconImage->SetSprite(style->Icon);
}

void BaseSkinningButton::SetState(int state) {
    // A number outside 0 to 2 changes nothing.
    if (state < NotOwned || state > Selected) return;
    SelectedBGImage->SetActive(state == Selected);
    if (state == NotOwned) BaseBGImage->SetActive(true);
}

// --- A part of the farm

void BaseSkinningCategory::SelectCategory(bool select) {
    SelectedBGImage->SetActive(select);
    DeselectedBGImage->SetActive(!select);
    // Deselecting leaves the view alone, so the old part may be switched off before or after the
    // new one is switched on.
    if (select) switchCameraPosition();
}

/// All that a look changes stands whole above the papers.
void BaseSkinningCategory::switchCameraPosition() const {
    constexpr float Papers = 258, Roof = 2, Lowest = 6, Beside = 0.6f, Yard = 5;
    if (!FarmScene::Instance) return;
    const bool isBarn = m_category == "barn", isYard = m_category == "gate" || m_category == "garden";
    // The box starts inside out. If no room matches, from.x stays above to.x and the view is not
    // moved.
    Vec2 from(1e6f), to(-1e6f);
    for (const RoomPlace& room : FarmScene::Instance->Rooms()) {
        if (room.IsOpenAir() != isYard || (!isYard && room.isBarn != isBarn)) continue;
        from = glm::min(from, room.corner);
        to = glm::max(to, Vec2(room.Right(), room.Top() + (isYard ? 0 : Roof)));
    }
    if (from.x > to.x) return;
    if (!isBarn && !isYard) to.x += Yard;
    constexpr float Gate = 5.5f, AroundGate = 2.8f, GateHeight = 4.8f;
    const bool isGate = m_category == "gate";
    // With the corner at x = 0 this gives 2.7 to 8.3, which is 2.8 to either side of the gate at
    // 5.5.
    if (isGate) from.x += Gate - AroundGate, to.x = from.x + 2 * AroundGate;
    // Low parts get a least height: a room from 0 to 3 ends at 5 with its roof and is raised to 6.
    to.y = std::max(to.y, from.y + (isGate ? GateHeight : Lowest));
    ShowAbovePaper(from - Vec2(Beside, 0), to + Vec2(Beside, 0), 0, Papers);
}

/// The barn grows to the right.
static float MiddleOfBarn() {
    constexpr float BesideIt = 4, OfNone = 22;
    // A first right side at x = 30 gives 26; an empty list gives 22.
    const auto sides =
        BaseGridSystem::Instance ? Outline::OfOwnFarm().GetRightSides(BuildingType::Field, 0, true) : Outline::Places();
    return sides.empty() ? OfNone : sides.front().x - BesideIt;
}

// The barn's x is worked out anew at each call; the other parts have fixed points. An unknown
// category gives nothing, and ShowPart then leaves the view where it is.
static std::optional<Vec3> ViewOf(const std::string& category) {
    if (category == "barn") return Vec3(MiddleOfBarn(), 5, -16);
    constexpr std::pair<const char*, Vec3> views[] = {{"enviroment", {12, 8, -13}},
                                                      {"garden", {10, 4, -13}},
                                                      {"gate", {8.5f, 3, -9}},
                                                      {"house", {5.5f, 7, -14}},
                                                      {"weather", {10, 5, -12}}};
    for (const auto& [name, view] : views)
        if (category == name) return view;
    return std::nullopt;
}

void BaseSkinningCategory::ShowPart(const std::string& category) {
    if (const auto view = ViewOf(category)) LookAt(*view);
}

}  // namespace tundrel
