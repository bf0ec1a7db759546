#pragma once

#include <string>

#include "core/event_name.h"
#include "core/lessons.h"
#include "engine/base/math.h"
#include "scenes/sound_type.h"

namespace tundrel {

class CustomerBehaviour;
class TradingElementContainer;
struct TradingPoduct;

/// One hit, as the log of the match shows it.
struct CombatLogEventData {
    int DecidedSide = 0;  // 0 the player, 1 the rival
    int DamageValue = 0;
    int DamangeType = 0;  // 0 plain, 1 conscious, 2 entertaining, 3 prestigious
    bool isCrit = false, isReducedDamage = false;
};

/// What a match tells while it is played. Nobody has to look: without an answer it goes on all the same.
class MatchAudience {
public:
    virtual ~MatchAudience() = default;

    virtual void Announce(EventName event) {}
    virtual void Announce(EventName event, int id) {}
    virtual void TutorialStep(Trigger step) {}
    virtual void Count(const char* statistic) {}
    virtual void PlaySound(SoundType sound) {}
    virtual void ShowEffect(const char* tag, engine::Vec3 at, float seconds) {}  ///< -1: until it ends by itself
    virtual void ShowText(const std::string& text, engine::Vec3 at, engine::Color color) {}

    virtual void CustomerCame(CustomerBehaviour& customer) {}
    virtual void CustomerOnStage(CustomerBehaviour& customer, int bar) {}  ///< the two bars take turns
    virtual void CustomerDecided(CustomerBehaviour& customer, int bar) {}
    virtual void CustomerBuys(CustomerBehaviour& customer) {}
    virtual void Hit(const CombatLogEventData& hit, engine::Vec3 at) {}
    virtual void PointFlies(int side, engine::Vec3 from, float seconds) {}
    virtual void Sold(const TradingPoduct& product, int side) {}
    virtual void HeroActs(TradingElementContainer& hero, int ability) {}
};

}  // namespace tundrel
