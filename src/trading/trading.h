#pragma once

#include <functional>
#include <optional>

#include "core/event_bus.h"
#include "engine/scene/component.h"
#include "trading/match/trading_match.h"
#include "trading/outcome/match_outcome.h"

namespace tundrel {

/// The match that is on the screen: plays it with the clock of the game, hears what the player does and tells the rest
/// of the game what happens. There is none on the farm.
class Trading : public engine::Component, public TradingMatch {
public:
    static engine::Ref<Trading> Instance;

    std::optional<MatchOutcome> Outcome;  ///< none until the match is over

    bool HasUsedTrick = false;  ///< one that the player had brought

    const TradingElementContainer* ActingHero = nullptr;  ///< shows his gift just now
    /// A hero of either side uses its gift.
    std::function<void(const TradingElementContainer& hero, int ability)> ShowHero;
    std::function<void(int side, engine::Vec3 at)> ShowPoint;  ///< a guest has decided ...
    std::function<void(int side, engine::Vec3 at)> SendPoint;  ///< ... and it flies to the score

    int triggerTutorial = -1;  ///< a TradingTutorialManager::Place: the lesson that waits for its moment

    /// An effect, before all figures; gifts of heroes stand among them. None when there is no such effect.
    engine::Ref<engine::Object> Appear(std::string_view tag, engine::Vec3 at, float seconds);

    void Open(TradingType type, std::shared_ptr<TradingSequence> mission);  ///< begins with new luck
    LoadingProgress::Elements GetLoadingElements() const;                   ///< nothing is saved before all is there

private:
    void Created() override;
    void Started() override;
    void Destroyed() override;
    void Frame() override;
    void OpenAlone();
    void LoadLevel();
    void UseUseable(const EventArgs& args);
    void UseAbility(const EventArgs& args);
    void Teach(int tutorial);
    bool WaitsForTrick() const;  // the lesson, until one would help

    // What the match tells
    void Announce(EventName event) override;
    void Announce(EventName event, int id) override;
    void TutorialStep(Trigger step) override;
    void Count(const char* statistic) override;
    void PlaySound(SoundType sound) override;
    void ShowEffect(const char* tag, engine::Vec3 at, float seconds) override;
    void ShowText(const std::string& text, engine::Vec3 at, engine::Color color) override;
    void Hit(const CombatLogEventData& hit, engine::Vec3 at) override;
    void PointFlies(int side, engine::Vec3 from, float seconds) override;
    void Sold(const TradingPoduct& product, int side) override;
    void HeroActs(TradingElementContainer& hero, int ability) override;
    void FirstOnStage() override;
    void SecondPassed() override;
    void Ended() override { Outcome.emplace(*this); }

    bool isLoading = false;
    std::string m_loadedLvl = "Base";

    BOOST_DESCRIBE_CLASS(Trading, (engine::Component), (), (), (m_loadedLvl))
};

}  // namespace tundrel
