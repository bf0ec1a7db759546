#pragma once

#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "farm/jobs/crafting_jobs.h"
#include "framework/ui_panel.h"

namespace tundrel {

struct SpindleInfoData;
class UI_CraftingQueue;

/// Wool becomes yarn, up to six portions one after the other. What is ready waits on the line to be taken down.
class UI_SpindleCrafting : public UIPanel {
public:
    void init(const engine::Shared<Building>& spindle);

    void ClickOnCraft();
    void InstantAllClick();
    void PressInfoButton();

private:
    void Created() override;
    void Frame() override;
    void InitQueueElements();
    void TakeDown(int index);
    CraftingJobs Jobs() const { return {m_selectedBuilding, RoomProcess::CraftingSpindle}; }
    const SpindleInfoData& Portion() const;

    engine::Shared<Building> m_selectedBuilding;

    engine::Ref<engine::Text> m_title, WoolCostText, m_yarn, m_time, InstantAllCostText;
    engine::Ref<engine::Button> CraftingButton;
    engine::Ref<engine::Object> ButtonPanelRight;
    engine::Ref<UI_CraftingQueue> m_queue;
    BOOST_DESCRIBE_CLASS(UI_SpindleCrafting, (UIPanel), (), (),
                         (m_title, WoolCostText, m_yarn, m_time, InstantAllCostText, CraftingButton, ButtonPanelRight,
                          m_queue))
};

}  // namespace tundrel
