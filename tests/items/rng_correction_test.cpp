#include "items/rng_correction.h"

#include <gmock/gmock.h>

#include "items/kinds/alpaca.h"

using namespace tundrel;
using enum RNGCategory;
using testing::ElementsAre;
using testing::Pair;

namespace {

std::unique_ptr<Alpaca> Parent(std::vector<StatType> trends, int combat, int product) {
    auto alpaca = std::make_unique<Alpaca>(1u, "Alpaca", std::nullopt, InventoryOwner::Me);
    std::vector<CombatStat> stats;
    for (const auto trend : trends) stats.push_back({trend, 5});
    alpaca->SetCombatStats(stats);
    SkillLevel skill;
    skill.CombatLevel = combat;
    skill.SubProductionStat.emplace().SubStats = {product};
    alpaca->SetSkillLevel(skill);
    return alpaca;
}

}  // namespace

TEST(RNGCorrection, BreedingsRaiseWhatTheParentsPromise) {
    auto& correction = engine::Object::Make("Breeding").Add<RNGCorrection>();
    const auto eco = StatType::ConsciousAttraction, fun = StatType::EntertainmentAttraction;
    correction.PreEvaluateRNG(*Parent({eco, fun}, 5, 3), *Parent({eco}, 5, 3));
    EXPECT_THAT(correction.History().RNGState, ElementsAre(Pair(Shearing, 1), Pair(Trading, 0), Pair(PrestigeTrend, 1),
                                                           Pair(EcoTrend, 4), Pair(FunTrend, 1)));
    correction.PreEvaluateRNG(*Parent({}, 5, 0), *Parent({eco}, 5, 0));
    correction.PostRegisterResult(EcoTrend);
    EXPECT_THAT(correction.History().RNGState, ElementsAre(Pair(Shearing, 2), Pair(Trading, 3), Pair(PrestigeTrend, 2),
                                                           Pair(EcoTrend, 0), Pair(FunTrend, 2)));
    correction.init();
    EXPECT_EQ(correction.History().RNGState.at(Trading), 0);
}
