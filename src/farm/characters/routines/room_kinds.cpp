#include "farm/characters/routines/room_kinds.h"

#include <limits>
#include <map>

#include "engine/base/random.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"

namespace tundrel {

float Span::Draw() const {
    const engine::random::Aside luck;
    if (m_isWhole) return float(engine::random::Range(int(m_from), int(m_to)));
    return m_from == m_to ? m_from : engine::random::Range(double(m_from), double(m_to));
}

const Pastime* Activity::For(const Character& character) const {
    if (dynamic_cast<const Worker*>(&character)) return worker ? &*worker : nullptr;
    if (dynamic_cast<const Alpaca*>(&character)) return alpaca ? &*alpaca : nullptr;
    return nullptr;
}

namespace {

constexpr float Forever = std::numeric_limits<float>::infinity();
constexpr Span Soon{0.1f, 0.5f}, TwoSeconds{2.0f, 2.0f};
const std::vector<std::string> Universal = {"IsUniversal1", "IsUniversal2", "IsUniversal3", "IsUniversal4"};

/// In a workshop everybody has his place and stays there. What he does is written at the place.
RoomKind Workshop(bool isForAlpacas) {
    const Pastime work{.before = {0.03f, 0.03f}, .during = {Forever, Forever}};
    Activity activity{"walknIdle"};
    (isForAlpacas ? activity.alpaca : activity.worker) = work;
    return {.activities = {activity}, .restsPerSlot = 0, .keepsAlpacas = true};
}

RoomKind Kitchen() {
    return {{{"chilling", Pastime{.poses = {"IsUniversal1", "IsUniversal2"}, .before = Soon, .during = {20, 60}}, {}},
             {"cooking", Pastime{.before = TwoSeconds, .during = {20, 60}}, {}}}};
}

RoomKind LivingQuarter() {
    const Pastime rest{.poses = Universal, .during = {10, 20}, .storyPoses = true};
    const Pastime think{.poses = Universal, .before = TwoSeconds, .during = {10, 20}};
    return {.activities = {{"chilling", rest, {}}, {"walknThink", think, {}}}, .storytellersStay = true};
}

RoomKind Storage() {
    auto kind = LivingQuarter();
    kind.activities[0].alpaca = Pastime{.during = {10, 20}};
    kind.activities[1].alpaca = Pastime{.before = TwoSeconds, .during = {10, 20}};
    return kind;
}

RoomKind Office() {
    const Pastime rest{.poses = {"IsUniversal4"}, .during = {4, 15}, .storyPoses = true};
    const Pastime think{.poses = {"IsUniversal3"}, .before = TwoSeconds, .during = {4, 15}};
    return {.activities = {{"chilling", rest, {}}, {"walknThink", think, {}}},
            .storytellersStay = true,
            .walksFromLevel = 6};
}

/// How long one packs or types is written at the place.
RoomKind OnlineShop() {
    return {{{"chilling", Pastime{.poses = {"IsUniversal1"}, .before = Soon, .during = {4, 15}}, {}},
             {"walknThink", Pastime{.poses = {"IsUniversal3"}, .before = TwoSeconds, .during = {4, 15}}, {}},
             {"walknPack", Pastime{.before = TwoSeconds}, {}},
             {"walknLaptop", Pastime{.before = TwoSeconds}, {}}}};
}

RoomKind Stable() {
    const Pastime rest{.poses = {"IsLying"}, .odds = 0.5f, .before = TwoSeconds, .during = {10.0f, 60.0f}};
    return {.activities = {{"chilling", {}, rest}, {"walknIdle", {}, rest}}, .calmInTutorials = true};
}

RoomKind Field() {
    const auto graze = [](Span before) {
        return Pastime{.poses = {"IsLying", "IsLying", "IsEating", "IsEating", "IsEating"},
                       .odds = 0.5f,
                       .before = before,
                       .during = {30.0f, 60.0f},
                       .facesHerd = true};
    };
    return {.activities = {{"chilling", {}, graze({1.0f, 2.0f})}, {"walknIdle", {}, graze({1.0f, 1.0f})}},
            .restsPerSlot = 2};
}

/// Somebody always walks, grazes or lies down. A newcomer stays and reads his notes: one looks for him where he was.
RoomKind Entrance() {
    const Pastime notes{.poses = {"IsUniversal1", "IsUniversal2", "IsUniversal4"},
                        .odds = 0.8f,
                        .before = {0.5f, 2.0f},
                        .during = {8.0f, 16.0f},
                        .storyPoses = true};
    const Pastime rest{.poses = {"IsEating", "IsEating", "IsLying", "IsHappy"},
                       .odds = 0.75f,
                       .before = {0.3f, 3.0f},
                       .during = {6.0f, 14.0f},
                       .staysUpright = true};
    const Pastime stroll{.poses = {"IsEating", "IsEating", "IsLying"},
                         .odds = 0.8f,
                         .before = {0.3f, 2.0f},
                         .during = {5.0f, 10.0f},
                         .meets = true};
    return {.activities = {{"chilling", notes, rest}, {"walknIdle", {}, stroll}}, .calmInTutorials = true};
}

RoomKind LoveShack() {
    return {
        .activities = {{"chilling", {}, Pastime{{"IsLying", "IsLove1", "IsLove2"}, 0.8f, TwoSeconds, {10.0f, 40.0f}}}},
        .keepsAlpacas = true};
}

RoomKind ShearingRoom() {
    const Pastime shearing{.poses = {"IsShearing"}, .before = {0.5f, 0.5f}, .during = {100.0f, 100.0f}};
    return {.activities = {{"shearing", {}, shearing}}, .keepsAlpacas = true};
}

RoomKind BoothWorkshop() {
    const std::vector<std::string> ideas = {"IsThinking", "IsBoothWorkshop2"};
    const Pastime dance{.poses = {"IsOnStage"}, .during = {20, 30}};
    return {.activities = {{"chilling", Pastime{.poses = ideas, .during = {20, 30}}, dance},
                           {"walknndIdle", Pastime{.poses = ideas, .before = TwoSeconds, .during = {20, 30}}, dance},
                           {"walknWork", Pastime{{"IsBoothWorkshop1"}, 1, TwoSeconds, {20, 30}}, {}}},
            .calmInTutorials = true,
            .keepsAlpacas = true};
}

RoomKind BoothShowcase() {
    return {.activities = {{"chilling", Pastime{.poses = {"IsBoothShowcase2"}, .odds = 0.5f, .during = {20, 30}},
                            Pastime{.poses = {"IsOnStage"}, .odds = 0.5f, .during = {20, 30}}}},
            .keepsAlpacas = true};
}

}  // namespace

const RoomKind* RoomKind::Of(const std::string& roomType) {
    static const std::map<std::string, RoomKind> kinds = {
        {"Barbershop", Workshop(true)},
        {"BoothShowcase", BoothShowcase()},
        {"BoothWorkshop", BoothWorkshop()},
        {"DecorationWorkshop", Workshop(false)},
        {"Entrance", Entrance()},
        {"Field", Field()},
        {"FitnessRoom", Workshop(true)},
        {"HeavySpindle", Workshop(false)},
        {"Kitchen", Kitchen()},
        {"Knittery", Workshop(false)},
        {"LivingQuarter", LivingQuarter()},
        {"LoveShack", LoveShack()},
        {"LumberMill", Workshop(false)},
        {"Office", Office()},
        {"OnlineShop", OnlineShop()},
        {"ParentingClass", Workshop(true)},
        {"RecyclingYard", Workshop(false)},
        {"Research", Workshop(false)},
        {"ShearingRoom", ShearingRoom()},
        {"Spindle", Workshop(false)},
        {"Stable", Stable()},
        {"Stitchery", Workshop(false)},
        {"Storage", Storage()},
        {"Tailor", Workshop(false)},
    };
    const auto kind = kinds.find(roomType);
    return kind == kinds.end() ? nullptr : &kind->second;
}

}  // namespace tundrel
