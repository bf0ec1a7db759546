#pragma once

#include <map>
#include <string>

#include "engine/render/rig.h"
#include "engine/scene/object.h"

namespace tundrel {

class TradingElementContainer;
class TradingShop;

/// One side of the market: its booth, and those who sell there. They dance to the beat of their own charm, and show how
/// they feel about what happens.
class MatchTeam {
public:
    enum class Mood { Busy, Greeting, Glad, Sorry, Winning };

    MatchTeam(engine::Object& stage, const TradingShop& shop);
    void Frame();

    void Feel(Mood mood, float gameSeconds);  ///< from now on; then they go back to work
    void Hop(float apart, float share = 1);   ///< one after the other
    engine::Vec3 NextKeepsake();              ///< a place on the counter, where hangs what a boss has thrown

private:
    void BuildBooth();
    void BringPeople();
    engine::Object& Put(const std::string& sprite, engine::Vec3 at, int order, bool isMirrored, float scale = 1);
    bool IsRival() const;

    engine::Object& m_stage;
    const TradingShop& m_shop;
    std::map<const TradingElementContainer*, engine::Ref<engine::Object>> m_people;
    Mood m_mood = Mood::Busy;
    double m_feelsUntil = 0;
    int m_keepsakes = 0;
};

/// Whoever only watches is a little paler than who does something.
void Illuminate(const engine::Object& figure, float share);

}  // namespace tundrel
