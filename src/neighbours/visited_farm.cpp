#include "neighbours/visited_farm.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <tuple>

#include "core/calls.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "farm/characters/pet_model.h"
#include "farm/dress/farm_dress.h"
#include "farm/dress/style_factory.h"
#include "farm/new_farm.h"
#include "farm/rooms/room_comfort.h"
#include "farm/rooms/room_slot.h"
#include "farm/rooms/types/booth_showcase_room.h"
#include "farm/scene/camera_behavior.h"
#include "farm/scene/farm_view.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "items/visited_inventory.h"
#include "online/farm_name.h"
#include "online/online_manager.h"
#include "scenes/audio_manager.h"
#include "scenes/item_factory.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<VisitedFarm>("VisitedFarm")
                       .Call<&VisitedFarm::GoHome>("GoHome")
                       .Call<&VisitedFarm::JumpLeft>("JumpLeft")
                       .Call<&VisitedFarm::JumpRight>("JumpRight");

const Object& PlanOf(const std::string& roomType) { return Template("rooms/" + roomType); }

}  // namespace

void VisitedFarm::Started() {
    auto& player = *OnlineManager::Instance;
    if (!player.m_FarmSetup.onlinePlayerSave)  // nobody has invited him: he sees his own farm as others do
        Guarded("a look at the own farm", [&] {
            player.SetTransmitedSave(
                {std::make_shared<OnlinePlayerSave>(FarmSnapshot::Read(player.GenerateOnlineSave()))});
        });
    if (!player.m_FarmSetup.onlinePlayerSave) return;
    const VisitedInventory visit;
    const auto grids = PlaceRooms();
    ShowRooms();
    DressFarm(grids);
    ShowPeople();
    Introduce();
    m_view = world::Find<CameraBehavior>();
    if (m_view) farm_view::Begin(*m_view, m_places);
    farm_view::Fit(*m_bounds, m_places);
    AudioManager::Instance->PlayMusicSoundLoop(SoundType::Base_Theme);
}

void VisitedFarm::Frame() {
    constexpr float Far = 6;
    if (input::WasPressed("Escape")) Leave(&OnlineManager::GoBack);
    if (!m_view || m_places.empty()) return;
    farm_view::LookOverRoofs(*m_view, m_places);
    const float x = Camera::Main()->object().WorldPosition().x;
    const auto house = MiddleOf(false), barn = MiddleOf(true);
    m_toHouse->SetActive(house && x > *house + Far);
    m_toBarn->SetActive(barn && x < *barn - Far);
}

std::optional<float> VisitedFarm::MiddleOf(bool barn) const {
    float sum = 0, count = 0;
    for (const auto& place : m_places)
        if (!place.IsOpenAir() && place.isBarn == barn) sum += place.Middle().x, ++count;
    return count > 0 ? std::optional(sum / count) : std::nullopt;
}

void VisitedFarm::Jump(bool toBarn) const {
    if (const auto x = MiddleOf(toBarn); x && m_view) LookAt(farm_view::Whole(m_view->MainCamera(), m_places, *x));
}

void VisitedFarm::GoHome() { Leave(&OnlineManager::GoBackHome); }

void VisitedFarm::Leave(void (OnlineManager::*way)()) {
    if (!std::exchange(m_isLeaving, true)) ((*OnlineManager::Instance).*way)();
}

// --- Houses

/// What lies outside of the land or over another room is left out.
std::vector<GridShape> VisitedFarm::PlaceRooms() {
    auto grids = LoadGrids();
    for (const auto& [id, columns, floors] :
         OnlineManager::Instance->m_FarmSetup.onlinePlayerSave->gridSizeInfos.gridSizeInfos)
        for (auto& grid : grids)
            if (grid.GridID == id) grid.gridDimension.x = std::clamp(columns, 0, GridSetup::MostColumns);

    auto buildings = Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Me);
    std::ranges::stable_partition(buildings, [](auto& room) { return !room->IsField(); });
    std::set<std::pair<int, int>> taken;
    for (const auto& building : buildings) {
        const auto grid = std::ranges::find(grids, building->GridID, &GridShape::GridID);
        auto& cells = *building->GridIndicies;
        std::ranges::sort(cells);
        if (grid == grids.end() || cells.empty() || cells.front() < 0) continue;
        const int floors = grid->gridDimension.y;
        const bool fits = std::ranges::all_of(cells, [&](const int& cell) {
            const int expected = cells.front() + int(&cell - cells.data()) * floors;
            return cell == expected && cell / floors < grid->gridDimension.x && !taken.contains({grid->GridID, cell});
        });
        if (!fits) continue;
        for (const int cell : cells) taken.insert({grid->GridID, cell});
        m_rooms.push_back({building, PlaceOf(*building, *grid), {}});
    }
    std::ranges::sort(m_rooms, {}, [](const Room& room) {
        return std::tuple(room.place.grid, room.place.corner.y, room.place.corner.x);
    });
    return grids;
}

/// Two or three equal rooms side by side have one picture, as on the own farm.
void VisitedFarm::ShowRooms() {
    const auto goTogether = [](const Room& left, const Room& right) {
        return left.place.grid == right.place.grid && left.place.corner.y == right.place.corner.y &&
               std::abs(left.place.Right() - right.place.corner.x) < 0.01f &&
               left.building->ItemTypeName() == right.building->ItemTypeName() &&
               left.building->Level() == right.building->Level() && left.building->IsCombinable(false) &&
               right.building->IsCombinable(false);
    };
    const auto hasStairsAbove = [this](const RoomPlace& stairs) {
        return std::ranges::any_of(m_rooms, [&](const Room& room) {
            return room.place.type == "Stairs" && room.place.Contains(stairs.Middle() + Vec2(0, stairs.height));
        });
    };
    for (auto first = m_rooms.begin(); first != m_rooms.end();) {
        auto end = first + 1;
        while (end != m_rooms.end() && goTogether(end[-1], *end)) ++end;
        const auto size = end - first;
        std::string picture = "room-" + first->place.type;
        const bool isOnePicture = size > 1 && size <= 3 && !first->building->IsField();
        if (isOnePicture) picture += "-" + std::to_string(size);
        if (first->place.type == "Stairs" && !hasStairsAbove(first->place)) picture += "-top";
        for (auto room = first; room != end; ++room) ShowRoom(*room, picture, !isOnePicture || room == first);
        first = end;
    }
    for (const auto& room : m_rooms)
        if (!room.building->IsField()) m_places.push_back(room.place);
}

/// In what its owner has chosen.
void VisitedFarm::DressFarm(const std::vector<GridShape>& grids) {
    Outline outline;
    for (const auto& grid : grids) {
        CellGrid cells;
        cells.Resize(grid.gridDimension);
        for (const auto& place : m_places) {
            if (place.grid != grid.GridID) continue;
            const bool isFixed = place.IsOpenAir() || place.type == "BoothShowcase";
            for (int i = 0; i < int(std::lround(place.width / place.column)); ++i)
                cells.At({place.cell / grid.gridDimension.y + i, place.cell % grid.gridDimension.y})->cellState =
                    isFixed ? CellState::Locked : CellState::Occupied;
        }
        outline.Add(grid, cells);
    }
    m_land->Fit({m_places, outline});
    const auto& chosen = OnlineManager::Instance->m_FarmSetup.onlinePlayerSave->styleTableSave.intiStyles;
    for (const auto& category : Inventory::Instance().GetAllSkinCategories()) {
        const auto style = std::ranges::find(chosen, category, &StyleSave::Category);
        m_land->Wear(category, StyleFactory::KnownSkin(category, style == chosen.end() ? "" : style->Type));
    }
}

void VisitedFarm::ShowRoom(const Room& room, const std::string& picture, bool isDrawn) {
    const Object& plan = PlanOf(room.place.type);
    const auto put = [&](const char* part, const std::string& sprite) {
        if (!plan.Find(part)) return;
        Object& drawn = plan.Find(part)->Copy(&*m_houses, Vec3(room.place.corner, 0));
        drawn.Get<SpriteRenderer>()->SetSprite(sprite);
        drawn.Get<SpriteRenderer>()->SetEnabled(isDrawn);
        ShowComforts(drawn, *room.building);
    };
    put("Walls", picture);
    if (isDrawn && !picture.ends_with("-top")) put("Front", picture + "-front");
    if (const auto booth = Inventory::Instance().OwnBooth(); booth && room.place.type == "BoothShowcase") {
        const auto piece = [&](const char* name) {
            const auto place = plan.Find(name);
            return place->Copy(&*m_houses, place->Position() + Vec3(room.place.corner, 0)).Get<SpriteRenderer>();
        };
        BoothShowcaseRoom::ShowBooth(*booth, {piece("Booth"), piece("Stage"), piece("Addon"), piece("MiniAddon")});
    }
}

// --- Who lives there

void VisitedFarm::ShowPeople() {
    const auto& inventory = Inventory::Instance();
    for (const auto& alpaca : inventory.GetAlpacas(false, InventoryOwner::Me)) Show(alpaca, "AlpacaSlots");
    for (const auto& worker : inventory.GetWorker(InventoryOwner::Me)) Show(worker, "WorkerSlots");
    for (const auto& pet : inventory.GetPets(InventoryOwner::Me)) Show(pet, "SpecificSlots");
}

/// A place of his room; who finds none free stands between the others, and who has no room waits in the yard.
VisitedFarm::Seat VisitedFarm::SeatFor(const Character& who, const char* places) {
    auto home = std::ranges::find_if(m_rooms, [&](const Room& room) {
        return room.place.grid == who.GridID && std::ranges::count(room.building->GetGridIndicies(), who.GridCellIndex);
    });
    if (home == m_rooms.end())
        home = std::ranges::find(m_rooms, "Entrance", [](auto& room) { return room.place.type; });
    if (home == m_rooms.end()) return {};
    const int number = home->taken[places]++;
    const Vec3 corner(home->place.corner, 0);
    const auto slots = PlanOf(home->place.type).Find(places);
    if (!slots || number >= slots->ChildCount()) {
        const float share = std::fmod(0.5f + float(number) * 0.618f, 1.0f);
        return {corner + Vec3(home->place.width * (0.1f + 0.8f * share), 0.05f, -0.1f - 0.01f * float(number))};
    }
    const Object& slot = slots->Child(number);
    const auto pose = slot.Get<RoomAnimationEndpoint>();
    return {corner + slot.Position(), pose && pose->Isleft, pose ? pose->EndAnimation : ""};
}

void VisitedFarm::Show(const Shared<Character>& who, const char* places) {
    ItemFactory::Instance->LoadBundle(who->ItemTypeName(), this,
                                      [this, who, seat = SeatFor(*who, places)](Object& prototype) {
                                          const VisitedInventory visit;
                                          Object& figure = prototype.Copy(&*m_people, seat.place);
                                          who->SetSpawnedMesh(&figure);
                                          Dress(figure, who);
                                          who->SetDir({seat.looksLeft ? -1 : 1, 0, 0});
                                          const auto animator = figure.GetInChildren<Animator>();
                                          if (animator && !seat.pose.empty()) animator->SetBool(seat.pose, true);
                                      });
}

void VisitedFarm::Dress(Object& figure, const Shared<Character>& who) const {
    if (const auto alpaca = Cast<Alpaca>(who)) {
        const auto look = alpaca->GetCustomView();
        if (const auto model = figure.GetInChildren<AlpacaModel>(true))
            model->SetStatsToMaterial(look ? look->GetFullLook() : FullLook{}, alpaca, false);
    } else if (const auto worker = Cast<Worker>(who)) {
        if (const auto model = figure.GetInChildren<HumanModel>(true)) model->SkinHuman(worker, HumanType::Employee);
    } else if (const auto pet = Cast<Pet>(who)) {
        if (const auto model = figure.GetInChildren<PetModel>(true)) model->Init(pet);
    }
}

void VisitedFarm::Introduce() {
    const auto& farm = *OnlineManager::Instance->m_FarmSetup.onlinePlayerSave;
    m_name->SetText(FarmNameOnSigns(farm.FarmName));
    m_level->SetText(std::to_string(farm.PlayerLevel));
    m_herd->SetText(std::to_string(Inventory::Instance().GetAlpacas(false, InventoryOwner::Me).size()));
}

}  // namespace tundrel
