#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <vector>

#include "core/event_bus.h"
#include "data/ids.h"
#include "engine/scene/component.h"

namespace tundrel {

class Character;

/// What is stored of the farm's mood (its name, with its slip, stands in saves); HappinessState is what players are
/// told.
struct HappienessState {
    float Happiness = 0.5f;  // 0 to 1
    std::int64_t LastTimeStep = 0;
};
BOOST_DESCRIBE_STRUCT(HappienessState, (), (Happiness, LastTimeStep))

enum class HappinessState : int { Unhappy, Happy, VeryHappy, PremiumHappy };

/// How the farm feels: worse while nobody looks after it, better with every sigh the player hears. A happy one makes
/// more.
class BaseHappinessManager : public engine::Component {
public:
    static inline engine::Ref<BaseHappinessManager> Instance;
    static constexpr const char* HAPPINESSSAVEKEY = "HSK";
    static constexpr int HAPPINESS_INCREASE = 2;      // percent that each better mood adds to what the farm makes
    static constexpr int PET_HAPPINESS_INCREASE = 2;  // ... and each pet

    float GetProductionImprovePercentage() const;
    HappinessState CurrentHappinessState() const;
    float BaseHappiness() const;
    void SetBaseHappiness(float happiness);

    void RemoveMoveable(const engine::Shared<Character>& character);  ///< it has something to do now
    void ResetSaveGame(bool resetData);

private:
    void Created() override;
    void Hidden() override;
    engine::Routine ShowEmotes();
    void Pick(const EventArgs& emote);
    void UpdateSubgrade();
    void Save();

    HappienessState m_state;
    float m_subgradeImprovement = 0;
    std::vector<engine::Shared<Character>> selecteditems;  // who shows an emote
    int overPickedDynamicsSinceGameStart = 0;
};

}  // namespace tundrel
