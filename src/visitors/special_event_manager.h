#pragma once

#include <string>
#include <vector>

#include "visitors/applicant.h"
#include "visitors/special_base_event.h"

namespace tundrel {

/// Who visits the farm: decides when somebody comes, and remembers him until the player has answered.
class SpecialEventManager : public engine::Component {
public:
    static inline engine::Ref<SpecialEventManager> Instance;
    static constexpr const char* HumanHireSpecialEventKey = "HumanHireEvent";

    void AddEvent(const std::string& eventType);  ///< unless one of that kind is there
    void RemoveEvent(SpecialBaseEvent& specialBaseEvent);
    bool CheckClick(const engine::Camera& mainCamera) const;  ///< a visitor took the tap
    void ShowEvents(bool on) const;
    std::string GetHumanHireName() const;                            ///< of who waits at the gate; "" while nobody does
    static bool CheckEventCreation(const std::string& checkedType);  ///< a lesson has brought one of that kind

    /// resetData: a new game; else another save has taken the place of this one.
    void ResetSaveGame(bool resetData);

    /// The profession that the farm needs most, going by who works in its rooms; 0 for none.
    static int GetWorstProfession();
    static void GetProfessionSpawnChance(Applicant& applicant, SpecialEventSaveGame& record);  ///< he may know a trade
    static hiring::Story StorySoFar();

private:
    void Created() override;
    void Started() override { Start(ReadyWithLoading()); }
    engine::Routine ReadyWithLoading();
    void resetHireHuman(bool setByMission);
    void Restore();
    void Clear();
    void saveChanges() const;
    SpecialBaseEvent* Make(const std::string& eventType);

    int HireHumanDailyMissionResetCount = 5;  // so many repeated matches bring nobody yet
    std::vector<engine::Ref<SpecialBaseEvent>> specialBaseEvents;
    bool m_isRestored = false;             // until then the record knows more than the farm
    std::vector<std::string> m_announced;  // they come after those who were here before

    BOOST_DESCRIBE_CLASS(SpecialEventManager, (engine::Component), (), (), (HireHumanDailyMissionResetCount))
};

}  // namespace tundrel
