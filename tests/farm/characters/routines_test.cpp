#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "engine/assets/bundles.h"
#include "engine/base/random.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/controller.h"
#include "engine/scene/template.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/characters/human_model.h"
#include "farm/characters/routines/room_kinds.h"
#include "farm/characters/routines/room_routine.h"
#include "farm/characters/stories/emerging_story_manager.h"
#include "farm/rooms/types/service_rooms.h"
#include "items/kinds/worker.h"

namespace tundrel {

using engine::Shared;

namespace {

struct Routines : testing::Test, FarmWithRooms {
    /// One who has a body, at his place in the room at once.
    template <class Kind>
    Shared<Kind> Seat(Shared<Kind> character, const Shared<Building>& room) {
        auto& body = engine::Template("items/" + character->ItemTypeName()).Copy();
        character->SetSpawnedMesh(&body);
        if constexpr (std::is_same_v<Kind, Worker>)
            body.template GetInChildren<HumanModel>()->SkinHuman(character, HumanType::Employee);
        character->SetRoomIndex(-1);
        RoomOf(room).SetDynamicToRoom(character, true, engine::Vec3(0), nullptr);
        return character;
    }
    Shared<Worker> Hire(const Shared<Building>& room) {
        return Seat(Worker::Create(0, 1, "Worker", true, {}, InventoryOwner::Me, false), room);
    }
    Shared<Alpaca> Buy(const Shared<Building>& room) {
        return Seat(Alpaca::Create(0, 1, "Alpaca", true, std::nullopt, InventoryOwner::Me), room);
    }
    Routines() { game.factory(); }  // dresses them
    static BaseRoom& RoomOf(const Shared<Building>& building) { return *building->SpawnedMesh->Get<BaseRoom>(); }

    static std::string PoseOf(const Character& character) {
        const auto animator = character.SpawnedMesh->GetInChildren<engine::Animator>();
        for (const auto& state : engine::animators::Find(animator->GetController())->layers.at(0).states)
            if (state.name.Text().starts_with("Is") && animator->GetBool(state.name)) return state.name.Text();
        return "";
    }
    /// Where they stand and work.
    static std::set<int> PlacesOf(const std::vector<Shared<Worker>>& workers) {
        std::set<int> places;
        for (const auto& worker : workers) {
            EXPECT_NE(PoseOf(*worker), "");
            places.insert(int(std::lround(worker->SpawnedMesh->WorldPosition().x * 10)));
        }
        return places;
    }
    /// All poses that somebody takes meanwhile.
    static std::set<std::string> Watch(const Character& character, int seconds) {
        std::set<std::string> poses;
        for (int i = 0; i < seconds * 4; ++i) {
            PlayFrame(0.25);
            poses.insert(PoseOf(character));
        }
        return poses;
    }
};

}  // namespace

TEST_F(Routines, GiveEverybodyInAWorkshopAPlaceOfHisOwn) {
    const auto knittery = Build("Knittery", {0, 0});
    const auto one = Hire(knittery), other = Hire(knittery);
    PlayFrames(5 * 60);
    EXPECT_EQ((std::set{PoseOf(*one), PoseOf(*other)}), (std::set<std::string>{"IsKnittery1", "IsKnittery2"}));
}

TEST_F(Routines, LendAPlaceToTheNextOneWhenSomebodyLeaves) {
    const auto knittery = Build("Knittery", {0, 0});
    const auto one = Hire(knittery), other = Hire(knittery);
    PlayFrames(5 * 60);
    const auto before = PlacesOf({one, other});
    RoomOf(knittery).RemoveWorkerFromRoom(*one);
    const auto next = Hire(knittery);
    PlayFrames(5 * 60);
    EXPECT_EQ(PlacesOf({next, other}), before);
    EXPECT_EQ(before.size(), 2u);
}

TEST_F(Routines, LetACookCookAndRest) {
    engine::random::Seed(1);
    const auto cook = Hire(Build("Kitchen", {0, 0}));
    const auto poses = Watch(*cook, 15 * 60);
    EXPECT_EQ(poses, (std::set<std::string>{"", "IsKitchen1", "IsKitchen2", "IsUniversal1", "IsUniversal2"}));
}

TEST_F(Routines, BeginAnewWithMorePlacesWhenRoomsBecomeOne) {
    const auto first = Build("Knittery", {0, 0});
    const auto one = Hire(first), other = Hire(first);
    PlayFrames(5 * 60);
    Build("Knittery", {2, 0});
    const auto third = Hire(first), fourth = Hire(first);
    PlayFrames(15 * 60);
    EXPECT_EQ(PlacesOf({one, other, third, fourth}).size(), 4u);
}

TEST_F(Routines, LetAlpacasSleepInTheirBoxes) {
    const auto stable = Build("Stable", {0, 0}, Barn);
    Buy(stable);  // the first one has the place under the lantern
    const auto poses = Watch(*Buy(stable), 10 * 60);
    EXPECT_TRUE(poses.contains("IsSleeping"));
    EXPECT_TRUE(poses.contains("")) << "it gets up now and then";
}

TEST_F(Routines, MakeWhoHasSomethingToTellWaveFromHisPlace) {
    Build("Kitchen", {2, 0});
    const auto somebody = Hire(Build("LivingQuarter", {0, 0}));
    EmergingStoryManager::Instance->StartStory(EmergingStoryType::BetterAtKitchen);
    PlayFrames(4 * 60, 0.25);  // until he has done what he was at
    EXPECT_EQ(Watch(*somebody, 3 * 60), (std::set<std::string>{"", "IsWaving"}));
}

namespace {

/// Rooms that work as one, with somebody in each place.
struct FullRooms {
    std::string name;
    std::vector<Shared<Character>> everybody;
    std::vector<float> before;
    int framesHidden = 0;  // a face, by another head

    /// Between the nearest two of those who stand; who walks may pass the others.
    float Nearest() {
        std::vector<float> places;
        before.resize(everybody.size());
        for (std::size_t i = 0; i < everybody.size(); ++i) {
            const float now = everybody[i]->SpawnedMesh->WorldPosition().x;
            if (now == std::exchange(before[i], now)) places.push_back(now);
        }
        std::ranges::sort(places);
        float nearest = 100;
        for (std::size_t i = 1; i < places.size(); ++i) nearest = std::min(nearest, places[i] - places[i - 1]);
        return nearest;
    }
    /// From the eyes or the mouth of one to the middle of another one's head.
    float NearestFace() const {
        std::vector<std::pair<engine::Vec2, engine::Vec2>> faces;
        for (const auto& somebody : everybody) {
            const auto figure = somebody->SpawnedMesh->GetInChildren<engine::Rig>();
            const char* mouth = engine::Cast<Alpaca>(somebody) ? "muzzle" : "mouth";
            faces.emplace_back(figure->BonePlace("eyes")[3], figure->BonePlace(mouth)[3]);
        }
        float nearest = 100;
        for (const auto& [eyes, mouth] : faces)
            for (const auto& other : faces) {
                const auto head = (other.first + other.second) / 2.0f;
                if (&other.first == &eyes) continue;
                nearest = std::min({nearest, glm::distance(eyes, head), glm::distance(mouth, head)});
            }
        return nearest;
    }
};

}  // namespace

TEST_F(Routines, KeepAllApartAndTheirFacesFreeInEveryRoomHoweverWideAndFull) {
    std::vector<FullRooms> all;
    constexpr float Head = 0.78f;
    constexpr int Moment = 3 * 4;
    GridPos at{0, 0};
    GridId grid = Barn;
    for (const auto& template_ : engine::bundles::Names(engine::archive::Kind::Template)) {
        const std::string type = template_.starts_with("rooms/") ? template_.substr(6) : "";
        if (!RoomKind::Of(type) || game.inventory().GetTypeSlotSize(type) != 2) continue;
        for (const int width : {3, 2}) {
            FullRooms rooms{type + " x " + std::to_string(width), {}, {}, 0};
            std::vector<Shared<Building>> built;
            for (int i = 0; i < width; ++i) built.push_back(Build(type, {at.x + 2 * i, at.y}, grid));
            for (const auto& room : built) {
                for (std::size_t i = 0; i < RoomOf(room).AlpacaSlots.size(); ++i) rooms.everybody.push_back(Buy(room));
                for (std::size_t i = 0; i < RoomOf(room).workerSlots.size(); ++i) rooms.everybody.push_back(Hire(room));
            }
            all.push_back(rooms);
            at.x += 2 * width + 1;
        }
        at = {0, at.y + 1};
        if (at.y == 8) at.y = 0, grid = House;
    }
    EXPECT_GT(all.size(), 30u);
    PlayFrames(10 * 4, 0.25);  // all have found something to do
    for (int i = 0; i < 3 * 60 * 4 && !HasFailure(); ++i) {
        PlayFrame(0.25);
        for (auto& rooms : all) EXPECT_GT(rooms.Nearest(), 0.79f) << rooms.name;
        for (auto& rooms : all) {
            rooms.framesHidden = rooms.NearestFace() < Head ? rooms.framesHidden + 1 : 0;
            EXPECT_LT(rooms.framesHidden, Moment) << "somebody hides a face in " << rooms.name;
        }
    }
}

TEST_F(Routines, LeaveTheLawnBeforeTheGateFree) {
    constexpr float Lawn = 1;  // to each side at least half of it, and half of who stands there
    auto& yard = engine::Template("rooms/Entrance").Copy();
    const float gate = yard.Get<EntranceRoom>()->SpecialEventSlotHuman->Position().x;
    for (const auto& place : yard.GetAllInChildren<RoomSlot>(true))
        EXPECT_GE(std::abs(place->object().Position().x - gate), Lawn) << place->object().Name();
    for (const auto& place : yard.GetAllInChildren<WorkPlace>(true))
        EXPECT_GE(std::abs(place->Elements.back().x - gate), Lawn) << place->object().Name();
}

TEST_F(Routines, ShowTheFacesOfAllNewcomersInTheYard) {
    constexpr float Neck = 0.57f, Head = 0.85f;  // an alpaca's head is so far before its feet
    const auto& yard = *engine::Template("rooms/Entrance").Copy().Get<BaseRoom>();
    std::vector<float> heads;
    for (const auto& place : yard.AlpacaSlots)
        heads.push_back(place->object().Position().x +
                        (place->object().Get<RoomAnimationEndpoint>()->Isleft ? -Neck : Neck));
    for (const auto& place : yard.workerSlots) heads.push_back(place->object().Position().x);
    std::ranges::sort(heads);
    for (std::size_t i = 1; i < heads.size(); ++i) EXPECT_GT(heads[i] - heads[i - 1], Head) << "at " << heads[i];
}

/// Whoever adds a room or a pose sees here what doesn't fit.
TEST_F(Routines, FindInEveryRoomWhatTheyNeed) {
    for (const auto& name : engine::bundles::Names(engine::archive::Kind::Template)) {
        if (!name.starts_with("rooms/")) continue;
        auto& room = engine::Template(name).Copy();
        const auto* kind = RoomKind::Of(room.Name());
        if (!kind) continue;
        std::map<int, int> places;
        for (const auto& place : room.GetAllInChildren<WorkPlace>(true)) {
            ++places[place->Piece];
            const auto what = room.Name() + " " + place->object().Name();
            const auto activity = std::ranges::find(kind->activities, place->Routine, &Activity::key);
            if (room.Name() != "BoothShowcase") EXPECT_NE(activity, kind->activities.end()) << what;
            const auto end = place->object().Get<RoomAnimationEndpoint>();
            if (!end || end->EndAnimation.empty()) continue;
            const bool isAlpaca = kind->activities.front().alpaca && !kind->activities.front().worker;
            const auto& states = engine::animators::Find(isAlpaca ? "alpaca" : "person")->layers.at(0).states;
            EXPECT_TRUE(std::ranges::any_of(states, [&](auto& state) { return state.name == end->EndAnimation; }))
                << what;
        }
        if (kind->restsPerSlot > 0) continue;
        const auto& body = *room.Get<BaseRoom>();
        for (const int piece : {1, 2, 3})
            EXPECT_GE(places[0] + places[piece], int(body.AlpacaSlots.size() + body.workerSlots.size()))
                << "somebody in the " << room.Name() << " has nothing to do";
    }
}

}  // namespace tundrel
