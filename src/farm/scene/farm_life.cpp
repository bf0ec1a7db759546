/*
 * Gives each character that moves in a room, a spot and a daily routine. MoveIn deals the
 * characters out over the rooms in the order of the haunt tables, and Show has the factory make a
 * view for each; a callback then puts that view on its spot, hangs a DailyRound on it and starts
 * it. From there a routine alternates poses, short walks and rests, while Answer can break in with
 * a hop and a wave. The rounds share one static list, by which walkers keep clear of one another.
 */
#include "farm/scene/farm_life.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/animator.h"
#include "engine/scene/type.h"
#include "farm/character_model.h"
#include "farm/scene/farm_sounds.h"
#include "items/inventory.h"
#include "items/item_factory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<FarmLife> known("FarmLife");
const KnownType<DailyRound> knownRound("DailyRound");

constexpr float ArmsLength = 2.4f;  // from one middle to the next: nobody walks into his neighbour

/// Where one would look for somebody, best places first. A place that is named twice takes two before the next one.
struct Haunt {
    const char* room;
    std::vector<std::string> poses;
};
const std::vector<Haunt> AlpacaHaunts = {{"Entrance", {"IsEating"}},
                                         {"Entrance", {"IsEating"}},
                                         {"Office", {}},
                                         {"Entrance", {"IsEating", "IsLying"}},
                                         {"Stable", {"IsEating", "IsSleeping"}},
                                         {"LoveShack", {"IsLove2"}},
                                         {"ShearingRoom", {"IsEating"}},
                                         {"Stable", {"IsLying", "IsEating"}},
                                         {"Field", {"IsEating"}},
                                         {"FitnessRoom", {"IsFitness1", "IsFitness3"}},
                                         {"Barbershop", {"IsBarberShop1"}}};
const std::vector<Haunt> WorkerHaunts = {
    {"Storage", {"IsToolbox", "IsUniversal2"}},          {"Knittery", {"IsKnittery1", "IsKnittery2"}},
    {"Kitchen", {"IsKitchen1", "IsKitchen2"}},           {"BoothShowcase", {"IsBoothShowcase1", "IsBoothShowcase2"}},
    {"LivingQuarter", {"IsUniversal3", "IsUniversal1"}}, {"LumberMill", {"IsLumber1", "IsLumber2"}},
    {"RecyclingYard", {"IsMetal1", "IsMetal2"}},         {"Tailor", {"IsTailor1", "IsTailor2"}},
    {"Stitchery", {"IsStitchery1", "IsStitchery2"}},     {"Spindle", {"IsSpindle1", "IsSpindle2"}},
    {"Research", {"IsResearch1", "IsResearch2"}},        {"DecorationWorkshop", {"IsDeco1", "IsDeco2"}},
    {"OnlineShop", {"IsOnlineShop1", "IsOnlineShop2"}}};

// Points into the caller's rooms and the haunt tables, so it must not be kept beyond the call of
// MoveIn.
struct Home {
    const RoomPlace* room;
    const std::vector<std::string>* poses;
};
// The order of the haunts leads. With one Entrance and one Stable the alpacas get Entrance three
// times, then Stable twice; the sixth alpaca starts again at the Entrance.
std::vector<Home> HomesAmong(const std::vector<RoomPlace>& rooms, const std::vector<Haunt>& haunts) {
    std::vector<Home> homes;
    for (const auto& haunt : haunts)
        for (const auto& room : rooms)
            if (room.type == haunt.room) homes.push_back({&room, &haunt.poses});
    return homes;
}

/// Within walls all stand on one floor. On the grass some come nearer; their feet stay on the same strip of it.
Vec3 Spot(const RoomPlace& room, int neighbours) {
    constexpr float shares[] = {0.66f, 0.26f, 0.46f, 0.14f, 0.88f};
    constexpr Vec3 grass[] = {{4.0f, -0.25f, -1.9f}, {1.4f, 0.1f, -0.4f}, {10.6f, 0, -0.6f}, {7.7f, -0.1f, -0.5f}};
    if (room.type == "Entrance") return Vec3(room.corner, 0) + grass[neighbours % 4];
    // In a room 10 wide that begins at x 0, the first three stand at 6.6, 2.6 and 4.6. The sixth
    // gets the first one's share again and differs only in depth.
    const float x = room.corner.x + room.width * shares[neighbours % 5];
    return {x, room.corner.y + (room.IsOpenAir() ? -0.1f : 0.16f), -0.02f * float(neighbours)};
}

}  // namespace

void FarmLife::MoveIn(const std::vector<RoomPlace>& rooms) {
    // Counts by room, not by haunt: a room that is named several times goes on counting, so its
    // next guest gets the next spot.
    std::map<const RoomPlace*, int> taken;
    const auto settle = [&](const auto& everybody, const std::vector<Haunt>& haunts) {
        const auto homes = HomesAmong(rooms, haunts);
        // Without a fitting room this group stays unseen, and the modulo below never divides by
        // zero.
        if (homes.empty()) return;
        for (std::size_t i = 0; i < everybody.size(); ++i) {
            const auto& home = homes[i % homes.size()];
            Show(everybody[i], *home.room, *home.poses, taken[home.room]++);
        }
    };
    auto& inventory = Inventory::Instance();
    settle(inventory.GetAllFarmAlpacas(false), AlpacaHaunts);
    auto workers = inventory.GetWorker(InventoryOwner::All);
    std::erase_if(workers, [](const auto& worker) {
        return worker->Owner() != InventoryOwner::Me && worker->Owner() != InventoryOwner::Init;
    });
    settle(workers, WorkerHaunts);
}

void FarmLife::Show(const Shared<Character>& character, const RoomPlace& room, const std::vector<std::string>& poses,
                    int neighbours) {
    const Vec3 spot = Spot(room, neighbours);
    const bool works = Cast<Worker>(character) != nullptr;
    const float reach = room.IsOpenAir() ? 0.9f : 1.6f;  // each his own patch of grass
    // Holds copies of spot, poses and edges, so it doesn't lean on the caller's list of rooms.
    const auto begin = [character, works, poses, spot, reach, left = room.corner.x, right = room.Right()] {
        const auto view = character->GetSpawnedMesh();
        // One body gets one round at most: two of them would pull it to different places.
        if (!view || view->Get<DailyRound>()) return;
        view->SetWorldPosition(spot);
        auto& round = view->Add<DailyRound>();
        // Keeps 1.1 from the room's edges. Indoors, in a room from 0 to 10, somebody at 6.6 walks
        // between 5.0 and 8.2; somebody at 8.8 goes from 7.2 only to 8.9, not to 10.4.
        round.Left = std::max(left + 1.1f, spot.x - reach);
        round.Right = std::min(right - 1.1f, spot.x + reach);
        round.Poses = poses;
        round.IsWorking = works;
        if (const auto worker = Cast<Worker>(character))
            round.Voices = {worker->GetSkinning().Gender == 1 ? "woman" : "man"};
        // Comes last, because the round reads the fields set above as it starts.
        round.Begin();
    };
    auto& factory = *ItemFactory::Instance;
    const Quat upright(1, 0, 0, 0);
    if (const auto worker = Cast<Worker>(character))
        m_views->push_back(factory.SpawnWorkerView(m_views, true, spot, upright, worker, true, {this, {begin}}));
    else if (const auto alpaca = Cast<Alpaca>(character))
        m_views->push_back(factory.SpawnAlpacaView(m_views, true, spot, upright, alpaca, true, {this, {begin}}));
}

// Spans all rooms. Entries of those who have gone turn empty and stay until the next Begin clears
// them out, so whoever reads the list must skip them.
std::vector<Ref<DailyRound>> DailyRound::s_everybody;

void DailyRound::Begin() {
    m_model = object().GetInChildren<CharacterModel>();
    // Without a model no routine starts, which is why WalkTo and Greet can use it unchecked.
    if (!m_model) return;
    std::erase_if(s_everybody, [](const auto& other) { return !other; });
    s_everybody.push_back(this);
    m_model->SetViewDir({IsWorking && random::Range(0, 2) == 0 ? 1.0f : -1.0f, 0, 0});  // nobody begins nose to nose
    if (const auto animator = object().GetInChildren<Animator>()) {
        animator->Speed = random::Range(0.88f, 1.12f);  // nobody breathes in step
        animator->Play("Idle", -1, random::Range(0.0f, 1.0f));
        animator->Play("Alpaka_Idle", -1, random::Range(0.0f, 1.0f));
    }
    Start(Live());
}

Routine DailyRound::Live() {
    co_await Seconds(IsWorking ? 0.1 : random::Range(0.5f, 4.0f));
    if (!IsWorking) {  // whoever comes to the farm sees faces first, not backs bent over the hay
        co_await WalkTo(random::Range(Left, Right));
        co_await Seconds(random::Range(7.0f, 12.0f));
    }
    while (true) {
        const int choice = random::Range(0, 10);
        // Workers pose on a draw below 9, alpacas below 4. An alpaca's draws from 4 to 7 mean a
        // walk and higher ones just a longer rest; without poses it walks on the low draws too.
        const bool takesPose = !Poses.empty() && choice < (IsWorking ? 9 : 4);
        if (takesPose) {
            // A copy, so that the very pose that was switched on is switched off after the wait.
            const std::string pose = *random::Pick(Poses);
            SetPose(pose, true);
            co_await Seconds(random::Range(6.0f, 14.0f));
            SetPose(pose, false);
        } else if (choice < 8 || IsWorking) {
            co_await WalkTo(random::Range(Left, Right));
        }
        co_await Seconds(IsWorking ? random::Range(0.2f, 1.0f) : random::Range(1.5f, 6.0f));
    }
}

Routine DailyRound::WalkTo(float x) {
    const Vec3 target(x, object().WorldPosition().y, object().WorldPosition().z);
    if (std::abs(x - object().WorldPosition().x) < 0.3f) co_return;  // not worth a step
    m_model->SetViewDir({x - object().WorldPosition().x, 0, 0});
    m_model->SetAnimationMoveSpeed(1);
    m_isWalking = true;
    // Ends in three ways: he arrives, a neighbour is in the way, or Answer clears the flag. Being
    // blocked just cuts the walk short; Live then rests and draws anew.
    while (m_isWalking && object().WorldPosition() != target) {
        co_await NextFrame();
        const Vec3 next = MoveTowards(object().WorldPosition(), target, 0.95f * clock::Delta());
        if (!IsFree(next.x)) break;
        // Asked again because Answer may have stopped him during the wait for this frame;
        // otherwise he would slide one more step while standing.
        if (m_isWalking) object().SetWorldPosition(next);
    }
    StopWalking();
}

void DailyRound::StopWalking() {
    // Both Answer and WalkTo end a walk; the exchange lets only the first of them reset the
    // animation.
    if (std::exchange(m_isWalking, false)) m_model->SetAnimationMoveSpeed(0);
}

// Blocks only steps that bring him closer. With a neighbour 2 away, a step to 1.9 is refused and
// one to 2.1 allowed, so two who begin too close can still part. The height test leaves out other
// storeys, but people in the next room count.
bool DailyRound::IsFree(float x) const {
    const Vec3 here = object().WorldPosition();
    return std::ranges::none_of(s_everybody, [&](const Ref<DailyRound>& other) {
        if (!other || &*other == this) return false;
        const Vec3 place = other->object().WorldPosition();
        const float distance = std::abs(place.x - x);
        return std::abs(place.y - here.y) < 1 && distance < ArmsLength && distance < std::abs(place.x - here.x);
    });
}

void DailyRound::Answer() {
    if (!m_model) return;
    FarmSounds::Play(*random::Pick(Voices));
    StopWalking();
    // The old hop must finish before the size is read. Otherwise a second touch in mid-hop would
    // take a height of 0.9 for the normal one, and he would stay squashed.
    m_hop.Complete();
    const Vec3 size = object().Scale();
    m_hop = Tween::Sequence()
                .Append(Tween::Scale(object(), size * Vec3(1.06f, 0.9f, 1), 0.08f))
                .Append(Tween::Scale(object(), size * Vec3(0.96f, 1.06f, 1), 0.12f))
                .Append(Tween::Scale(object(), size, 0.2f).Ease(Ease::OutBack));
    // An earlier greeting still running would lower the arm 1.8 seconds after its own start, in
    // the middle of the new wave.
    Stop(m_greeting);
    m_greeting = Start(Greet());
}

Routine DailyRound::Greet() {
    m_model->Trigger("Happy");
    SetPose("IsWaving", true);
    co_await Seconds(1.8);
    SetPose("IsWaving", false);
}

void DailyRound::SetPose(const std::string& pose, bool on) {
    if (const auto animator = object().GetInChildren<Animator>()) animator->SetBool(pose, on);
}

}  // namespace tundrel
