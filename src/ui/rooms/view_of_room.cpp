#include "ui/rooms/view_of_room.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/scene/world.h"
#include "farm/base_room.h"
#include "farm/rooms/room_feast.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/scene/camera_behavior.h"
#include "framework/subject_light.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "ui/farm/beside_sheet.h"

namespace tundrel {

namespace {

/// Its middle and size, with all that belong to it; no size for one that stands nowhere.
std::pair<engine::Vec3, engine::Vec2> PlaceOf(const Building& room) {
    const auto body = BaseRoom::Of(room);
    if (!body) return {};
    const auto border = SelectionBehaviour::Border(*body);
    return {engine::Vec3(border.center(), 0), border.size};
}

/// Whoever works, rests or passes by there just now.
template <class Everybody>
std::vector<engine::Ref<engine::Object>> PeopleIn(const Everybody& everybody, engine::Vec3 middle, engine::Vec2 size) {
    std::vector<engine::Ref<engine::Object>> people;
    for (const auto& who : everybody) {
        const auto body = who->GetSpawnedMesh();
        if (!body) continue;
        const engine::Vec3 from = body->WorldPosition() - middle;
        if (std::abs(from.x) < size.x / 2 && std::abs(from.y) < size.y / 2) people.push_back(body);
    }
    return people;
}

/// Those who have a place there, also while they are on their way to it.
std::vector<engine::Ref<engine::Object>> PeopleOf(const Building& room) {
    std::vector<engine::Ref<engine::Object>> people;
    if (const auto body = BaseRoom::Of(room))
        for (const auto& slot : body->GetAllRoomSlots())
            if (const auto& who = slot->assignedDynamic(); who && who->GetSpawnedMesh())
                people.push_back(who->GetSpawnedMesh());
    return people;
}

}  // namespace

void ShowBesideSheet(const Building& room, bool hasShelf) {
    if (const auto [middle, size] = PlaceOf(room); size.x > 0) ShowBesideSheet(middle, size, hasShelf);
}

void LookInBesideSheet(const Building& room, bool hasShelf) {
    constexpr float Ears = 0.24f;  // they reach the ceiling, where the purse hangs
    auto [middle, size] = PlaceOf(room);
    if (size.x == 0) return;
    const auto workers = PeopleIn(Inventory::Instance().GetWorker(InventoryOwner::Me), middle, size);
    auto people = PeopleIn(Inventory::Instance().GetAllFarmAlpacas(false), middle, size);
    const bool hasAlpaca = !people.empty();
    people.insert(people.end(), workers.begin(), workers.end());
    // The view can't follow several who walk about, nor one who only passes by
    if (people.size() != 1 || people != PeopleOf(room)) return ShowBesideSheet(middle, size, hasShelf);
    if (hasAlpaca) middle.y += Ears / 2, size.y += Ears;
    LookInBesideSheet(middle, size, people[0]->WorldPosition().x, *people[0], hasShelf);
}

void StayForFeast(const Building& room) {
    const auto view = engine::world::Find<CameraBehavior>();
    if (const auto [middle, size] = PlaceOf(room); view && size.x > 0) view->StayAfterVisit(middle, RoomFeast::All);
}

constexpr float Speaker = 480, Paper = 232, Number = 200;  // what a talk takes at the right, below and at the left

void ShowSpeakerHimself(engine::Object& somebody, SubjectLight& light) {
    // Where he is seen large, right of it and above; so small he himself doesn't look out behind his own head.
    constexpr float Around = 470, Beside = 100, Purse = 66, Unit = 89;
    ShowInAnyShape([body = engine::Ref<engine::Object>(&somebody)] {
        const auto camera = engine::Camera::Main();
        if (!camera || !body) return;
        const engine::Vec2 screen = UnitsOf(*camera), surroundings(1, (screen.y - Paper - Purse) / Unit);
        const engine::Vec3 middle = body->WorldPosition() + engine::Vec3(0, surroundings.y / 2, 0);
        ShowBetweenPapers(middle, surroundings, Beside, Paper, screen.x - Around - Beside);
    });
    light.FallOn({&somebody});
}

void ShowBesideSpeaker(const Building& room, SubjectLight& light) {
    constexpr engine::Vec3 Upstairs(0, 0.7f, 0);
    constexpr engine::Vec2 WithNeighbours(1.28f, 1.5f);  // whole ones: nobody upstairs loses his head
    const auto [middle, size] = PlaceOf(room);
    if (size.x > 0) ShowBetweenPapers(middle + Upstairs, size * WithNeighbours, Speaker, Paper, Number);
    light.FallOn(middle, size);
}

void ShowAboveBar(const Building& room, float height) {
    const auto view = engine::world::Find<CameraBehavior>();
    const auto camera = engine::Camera::Main();
    if (!view || !camera) return;
    if (const auto [middle, size] = PlaceOf(room); size.x > 0)
        view->RiseAbovePaper(middle.y - size.y / 2, height / UnitsOf(*camera).y);
}

void BarIsGone() {
    if (const auto view = engine::world::Find<CameraBehavior>()) view->PaperIsGone();
}

}  // namespace tundrel
