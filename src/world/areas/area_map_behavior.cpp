/*
 * Runs one land seen from near: loads its picture, makes its market buttons, and lets a berry bush
 * grow. The plan of the area gives the places, while the states that init has put on the buttons
 * decide which market is next. Shown passes that market to the picture, the sign and the purse
 * bar, so the picture must be loaded and the buttons set up before the object is activated. Hidden
 * takes the picture and the bush away again.
 */
#include "world/areas/area_map_behavior.h"

#include <algorithm>

#include "core/lessons.h"
#include "core/loca_helper.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "items/inventory.h"
#include "scenes/item_factory.h"
#include "trading/data/trading_loading_manager.h"
#include "ui/farm/purse_bar.h"
#include "world/areas/area_layers.h"
#include "world/areas/area_picture.h"
#include "world/areas/area_plan.h"
#include "world/areas/berry_bush_behaviour.h"

namespace tundrel {

using namespace engine;

static const KnownType<AreaMapBehavior> known;

// What of a land is seen on every screen
static constexpr float RightOfFarmButton = -5.15f, HalfAScreen = 6.3f;

const AreaPlan& AreaMapBehavior::Plan() const { return AreaPlan::Of(LoadedAreaMap); }

/// Of the land, from 1.
int AreaMapBehavior::Number() const {
    // "AreaMap12" gives 12. A name without a number behind that prefix throws, so LoadedAreaMap
    // has to keep this form.
    return ToNumber<int>(std::string_view(LoadedAreaMap).substr(std::string_view("AreaMap").size())).value();
}

// Counted in the plan, so it is right even before a button has been made.
int AreaMapBehavior::ButtonCount() const { return int(Plan().markets.size()); }
float AreaMapBehavior::LastScreen() const { return Plan().LastScreen(); }

// --- The picture

void AreaMapBehavior::LoadMap() {
    ItemFactory::Instance->LoadBundle(LoadedAreaMap, this, [this](Object& original) { GetLoadedOverworld(original); });
}

void AreaMapBehavior::GetLoadedOverworld(Object& original) {
    // A copy that is still there is kept, so a second load does not lay one picture over another.
    if (!spawnedAreaMap) spawnedAreaMap = &original.Copy(&object());
    m_isLoaded = true;
}

void AreaMapBehavior::UnloadOldMap() {
    // Both OverWorldManager and Hidden call this; the flag turns the second call into nothing.
    if (!m_isLoaded) return;
    // The copy goes before the bundle that its drawings come from.
    if (spawnedAreaMap) spawnedAreaMap->Destroy();
    spawnedAreaMap = nullptr;
    ItemFactory::Instance->UnloadBundles({Inventory::Instance().GetAssetBundle(LoadedAreaMap)});
    m_isLoaded = false;
}

void AreaMapBehavior::Shown() {
    const int next = NextMarket();
    if (const auto picture = spawnedAreaMap ? spawnedAreaMap->Get<AreaPicture>() : nullptr) picture->ShowWay(next);
    // NextMarket may be -1 or one past the last button, and Button would throw for both; it is
    // asked for only when there is a mission.
    if (const auto mission = TradingLoadingManager::Mission(Number() - 1, next))
        Button(next).ShowName(mission->Name(), RightOfFarmButton, LastScreen() + HalfAScreen);
    if (const auto purse = world::Find<PurseBar>()) purse->ShowLand(LocaHelper::GetBiomName(Number() - 1));
    GrowBerries();
}

void AreaMapBehavior::Hidden() {
    // Comes before the check for tearing down, so the bundle is given back in that case too.
    UnloadOldMap();
    if (world::IsTearingDown()) return;  // a match begins
    if (m_berryBush) m_berryBush->object().Destroy();
    if (const auto purse = world::Find<PurseBar>()) {
        purse->SetBerryBarState(false);
        purse->ShowLand("");
    }
}

// --- Markets

/// They are made when somebody asks for the first one: a farm opens without 365 of them.
void AreaMapBehavior::MakeButtons() {
    const auto& plan = Plan();
    for (std::size_t i = 0; i < plan.markets.size(); ++i) {
        const Vec2 place = plan.markets[i].at;
        Object& market = Template("areas/Market").Copy(&object());
        // Names count from 1, indexes from 0: "Market1" is Button(0).
        market.SetName("Market" + std::to_string(i + 1));
        market.SetPosition(Vec3(place, 0));
        // A market at y -1.2 lies in the second row, so 100 is added to each of its drawings.
        area_layers::Lift(market, area_layers::RowOf(place.y));
        auto& button = *m_areaMapButtons.emplace_back(market.Get<AreaMapButton>());
        button.Dress(plan.land, "Boss" + std::to_string(Number()));
    }
}

AreaMapButton& AreaMapBehavior::Button(int mission) {
    if (m_areaMapButtons.empty()) MakeButtons();
    // A negative number becomes a huge index here, and at() throws instead of reading beside the
    // list.
    return *m_areaMapButtons.at(std::size_t(mission));
}

/// As many as there are when the land is won, -1 when nobody can trade here yet.
int AreaMapBehavior::NextMarket() const {
    const auto stateIs = [](MapButtonState state) {
        return [state](const auto& button) { return button->ButtonState() == state; };
    };
    // Reads the buttons, not the saved progress, so init must have run on them. No Current but a
    // Locked one gives -1; neither of them means that the land is won.
    const auto next = std::ranges::find_if(m_areaMapButtons, stateIs(MapButtonState::Current));
    if (next != m_areaMapButtons.end()) return int(next - m_areaMapButtons.begin());
    return std::ranges::any_of(m_areaMapButtons, stateIs(MapButtonState::Locked)) ? -1 : ButtonCount();
}

// --- Berries

void AreaMapBehavior::GrowBerries() {
    if (!HasLearned(Lesson::Bonbon)) return;
    if (const auto purse = world::Find<PurseBar>()) purse->SetBerryBarState(true);
    const auto& places = Plan().berries;
    if (!BerryBushBehaviour::CheckBerrySpawn(!places.empty())) return;
    Object& bush = Template("areas/BerryBush").Copy(&object());
    bush.SetPosition(Vec3(*engine::random::Pick(places), 0));
    m_berryBush = bush.Get<BerryBushBehaviour>();
}

bool AreaMapBehavior::CollectBerry(const Ray& ray) {
    if (!m_berryBush || !m_berryBush->Collider()->Hit(ray)) return false;
    m_berryBush->Collect();
    // Forgotten at once, so the next tap there goes on to the markets.
    m_berryBush = nullptr;
    return true;
}

}  // namespace tundrel
