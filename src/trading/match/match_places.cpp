#include "trading/match/match_places.h"

#include <algorithm>

#include "engine/base/random_source.h"

namespace tundrel {

namespace {

constexpr engine::Vec3 StepForward{0.5f, -0.12f, 0};

Place Mirrored(Place place) {
    place.position.x = -place.position.x;
    return place;
}

std::vector<Place> Mirrored(std::vector<Place> places) {
    for (Place& place : places) place = Mirrored(place);
    return places;
}

MatchPlaces Build() {
    constexpr float Hill = 4, Mat = 0, Edge = -1;  // how far away
    MatchPlaces market;
    market.CustomerSpawns = {{{-3.4f, 3.6f, Hill}}, {{-2.2f, 3.6f, Hill}}, {{2.2f, 3.6f, Hill}}, {{3.4f, 3.6f, Hill}}};
    market.CustomerEnterPoints = {
        {{-1.9f, 3.72f, Hill}}, {{-1.0f, 3.74f, Hill}}, {{1.0f, 3.74f, Hill}}, {{1.9f, 3.72f, Hill}}};
    for (int i = 0; i < 9; ++i)
        market.InAreaStartPos.push_back(
            {{(i % 2 ? 1.0f : -1.0f) * (0.95f + 0.25f * float(i / 2)), i % 4 < 2 ? 3.68f : 3.76f, Hill}});
    market.AttractionInitPos = {{-0.9f, 3.66f, Hill}};
    market.AttractionEndPos = {{0, 1.66f, Mat}};
    market.AttractionLeftEndPos = {{-0.8f, 1.66f, Mat}};
    market.AttractionRightEndPos = {{0.8f, 1.66f, Mat}};
    market.CustomerPremiumSpawn = {{-1, 0.48f, Edge}};
    market.BusSpawnPosition = {{3.82f, 1.3f, Mat}};
    for (const float right : {0.64f, 1.7f, 2.76f, 3.82f})
        market.BallonTargetPos.push_back({{6.4f - right, 0.76f, Edge}});
    for (const float left : {1.72f, 2.78f}) market.BallonTargetPos.push_back({{left - 6.4f, 0.76f, Edge}});

    auto& own = market.sides[0];
    own.CustomerBoothPoints = {{{-3.6f, 0.48f, Edge}}, {{-4.3f, 0.48f, Edge}}, {{-3.95f, 0.48f, Edge}}};
    own.LeavingPos = {{-7, 0.48f, Edge}};
    own.HalfWayPosition = {{-1.9f, 0.48f, Edge}};
    own.HalfWayPosition_2 = {{-1.2f, 1.3f, Mat}};
    own.Booth = {{-4.42f, 1.38f, Mat}};
    own.Alpacas = {{{-2.76f, 1.38f, Mat}}, {{-2.62f, 1.24f, Mat}}, {{-3.22f, 1.31f, Mat}}, {{-3.84f, 1.36f, Mat}}};
    own.Workers = {{{-4.72f, 1.38f, Mat}}, {{-5.1f, 1.38f, Mat}}, {{-4.4f, 1.38f, Mat}}};
    own.Collectables = {{{-5.4f, 0.6f, Edge}}, {{-4.62f, 0.6f, Edge}}, {{-3.84f, 0.6f, Edge}}};  // beside the tricks

    auto& rival = market.sides[1];
    rival = own;
    for (auto* places : {&rival.CustomerBoothPoints, &rival.Alpacas, &rival.Workers, &rival.Collectables})
        *places = Mirrored(*places);
    for (auto* place : {&rival.LeavingPos, &rival.HalfWayPosition, &rival.HalfWayPosition_2, &rival.Booth})
        *place = Mirrored(*place);
    return market;
}

}  // namespace

MatchPlaces::Seen MatchPlaces::OnHisWay(engine::Vec3 position) const {
    constexpr float LooksOn = 0.1f, Faster = 3.2f;  // as long as the one before him is glad
    const engine::Vec3 from = AttractionInitPos.position, to = AttractionEndPos.position;
    const float share = std::clamp(1 - position.z / from.z, 0.0f, 1.0f),
                seen = std::clamp((share - LooksOn) * Faster, 0.0f, 1.0f);
    return {position + (to - from) * (seen - share) + StepForward * (1 - seen), seen == 1, seen == 0};
}

engine::Vec3 MatchPlaces::BeforeTheOthers(engine::Vec3 position) const {
    const float away = glm::distance(position, AttractionInitPos.position);
    return position + StepForward * std::max(0.0f, 1 - away);
}

const MatchPlaces& MatchPlaces::Market() {
    static const MatchPlaces market = Build();
    return market;
}

PlaceCycle::PlaceCycle(const std::vector<Place>& places) {
    for (const Place& place : places) m_unused.push_back(&place);
}

const Place* PlaceCycle::Next(engine::RandomSource& luck) {
    const auto at = m_unused.begin() + luck.Range(0, int(m_unused.size()));
    const Place* place = *at;
    m_used.push_back(place);
    m_unused.erase(at);
    if (m_unused.empty()) std::swap(m_unused, m_used);
    return place;
}

}  // namespace tundrel
