#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "farm/jobs/job_table.h"

/// The buttons of the room's action bar that say more than a picture.
namespace tundrel {

/// Makes something, or opens what the room is there for.
class UI_RoomActionButton : public engine::Component {
public:
    void setButton(const std::string& buttonName, const std::string& buttonIcon);

private:
    engine::Ref<engine::Text> m_buttonName;
    engine::Ref<engine::Image> m_buttonIcon;
    BOOST_DESCRIBE_CLASS(UI_RoomActionButton, (engine::Component), (), (), (m_buttonName, m_buttonIcon))
};

/// Ends a job now; its price falls with the time that is left.
class UI_RoomActionInstantButton : public engine::Component {
public:
    static constexpr float UPDATEINTERVALL = 1;

    void Init(const IDRef& job, bool isOffice);
    void UpdateTick();
    void EnablePremiumCostDisplay(bool enabled);
    void SetAdditionalActionInfoText(const std::string& text);  ///< whose job it is; "" is the room's

private:
    void Created() override;
    void Shown() override;
    engine::Routine Tick();

    IDRef m_IDRef;
    bool m_isBuilding = false, m_isOffice = false;

    engine::Ref<engine::Object> m_PremiumCostPanel;
    engine::Ref<engine::Text> PremiumCost, m_additionalActionText;
    BOOST_DESCRIBE_CLASS(UI_RoomActionInstantButton, (engine::Component), (), (),
                         (m_PremiumCostPanel, PremiumCost, m_additionalActionText))
};

/// Shows a film that makes a job shorter, and how much. It goes when that no longer pays.
class UI_RoomActionAdSpeedButton : public engine::Component {
public:
    static constexpr float UPDATEINTERVALL = 1;
    enum class Speedup : int { Building, Wares, Breeding, Decoration, Spindle };

    /// Is a film offered for this job now, and worth it?
    static bool Pays(Speedup actionType, const IDRef& job, bool isOffice);

    void Init(Speedup actionType, const IDRef& job, bool isOffice);
    void UpdateTick();
    void updateButtonCooldown();
    void Watch();

private:
    void Created() override;
    void Shown() override;
    void Frame() override { updateButtonCooldown(); }
    engine::Routine Tick();
    bool EndsJob() const;

    Speedup m_actionType{};
    IDRef m_IDRef;
    bool m_isOffice = false;

    engine::Ref<engine::Text> RewardText;
    engine::Ref<engine::Image> m_CooldownImage;
    BOOST_DESCRIBE_CLASS(UI_RoomActionAdSpeedButton, (engine::Component), (), (), (RewardText, m_CooldownImage))
};

}  // namespace tundrel
