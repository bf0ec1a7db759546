#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "core/tell_player.h"
#include "data/costs.h"
#include "engine/base/shared.h"
#include "engine/ui/text.h"
#include "framework/ui_download_indicator.h"
#include "framework/ui_panel.h"
#include "ui/characters/widgets/bystander.h"

namespace tundrel {

class Building;
class EventArgs;
enum class HintType : int;

/// Tells the player something: a plain notice, what is missing and what it costs in diamonds, or a problem with the one
/// button that leads to where it is solved.
class UI_MessagePanel : public UIPanel, public MessageKind {
public:
    /// "This is still missing": with the way to get it for diamonds. Who buys it there wants to go on.
    static void ShowMissing(const CostModul& cost, std::function<void()> goOn = {});

    /// What is about to come finds no room: the way to a larger storage, and the one on all the same, if there is any.
    static void ShowNoRoom(const std::string& words, std::function<void()> goOn = {});

    /// Leaves the panel that is open and shows the first room of that type; what its upgrade takes opens, too.
    static void GoToRoom(const std::string& type, bool opensUpgrade);

    void setMessage(const EventArgs& message, bool comesFromShopUI);
    void UpdateCost();

    // What its buttons do
    void Submit();
    void BuyRessource();
    void GoToStorage() { GoToRoom("Storage", true); }
    void GoToOffice() { GoToRoom("Office", true); }
    void GoToLivingQuater() { GoToRoom("LivingQuarter", true); }
    void GoToShearing() { GoToRoom("ShearingRoom", false); }
    void GoToSource();
    void GoToSpindle();
    void GoToUnconnected();
    void GoToStable();
    void GoToWorldShop();
    void GoToDecoRecyle();
    void GotoRearrangeFarm();

private:
    void Created() override;
    void Shown() override { UpdateUI(); }
    void Frame() override;
    static void SetGoOn(std::function<void()> goOn);
    void GoOn();
    void UpdateUI();
    void GoByHint(HintType hint);
    static void Visit(const engine::Shared<Building>& room, bool opensUpgrade);
    void ShowSource(const CostModul& missing);

    std::optional<CostModul> m_tempInfoData;  // the bill that is shown
    std::function<void()> m_goOn;             // as soon as it is paid
    engine::Shared<Building> m_source;        // where what is missing lies ready
    std::string m_toBuild;                    // the room that would make it
    bool m_comesFromShopUI = false;
    float m_sinceLook = 0;  // at what has been made there
    std::vector<engine::Ref<engine::Object>> spawnedCostElements, spawnedRequirementElements;

    engine::Ref<engine::Text> HeaderText, MessageText, MessageRequirmentText, GemCostText;
    engine::Ref<engine::Object> CostElement, CostElementParent, CostCaption, RequirementElement,
        RequirementElementParent;
    engine::Ref<engine::Object> BuyResourceButton, SourceButton, StorageUpgradeButton, OfficeUpgradeButton,
        GoToShearingButton, GoToStableButton, GoToWorldShopButton, GoToSpindleButton, GoToLivingQuaterButton,
        GoToDecoRecylingButton, GoToRearrangeFarm, GoToUnconnectedButton, SubmitButton, ConvertDecoMaterials,
        ConvertTicket;
    engine::Ref<UI_DownloadIndicator> m_downloadingIndicator;
    engine::Ref<engine::Object> m_purse;
    std::vector<engine::Ref<engine::Object>> m_owned;  // in it, as many as there are things to lack
    engine::Ref<Bystander> m_bystander;
    engine::Ref<engine::Rect> m_card;

    BOOST_DESCRIBE_CLASS(UI_MessagePanel, (UIPanel), (), (),
                         (HeaderText, MessageText, MessageRequirmentText, GemCostText, CostElement, CostElementParent,
                          CostCaption, RequirementElement, RequirementElementParent, BuyResourceButton, SourceButton,
                          StorageUpgradeButton, OfficeUpgradeButton, GoToShearingButton, GoToStableButton,
                          GoToWorldShopButton, GoToSpindleButton, GoToLivingQuaterButton, GoToDecoRecylingButton,
                          GoToRearrangeFarm, GoToUnconnectedButton, SubmitButton, ConvertDecoMaterials, ConvertTicket,
                          m_downloadingIndicator, m_purse, m_owned, m_bystander, m_card))
};

}  // namespace tundrel
