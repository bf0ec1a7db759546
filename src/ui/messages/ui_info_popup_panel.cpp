#include "ui/messages/ui_info_popup_panel.h"

#include <utility>

#include "core/event_bus.h"
#include "core/hints.h"
#include "core/loca_helper.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "economy/progress_manager.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "online/farm_name.h"
#include "ui/farm/in_game_ui.h"
#include "ui/farm/ui_farm_activity_board.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known =
    KnownType<UI_InfoPopupPanel>("UI_InfoPopupPanel").Call<&UI_InfoPopupPanel::PressedButton>("PressedButton");

const PanelEvent<UI_Director> opens(EventName::OpenInfoPopupPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.InfoPopupPanel);
    ui.InfoPopupPanel->Init(args);
});

/// With the buttons round the farm.
InGameUI& FarmButtons() { return *UI_Director::Get().InGameUIPanel; }

/// Other examples have filled the stables.
void MakeRoomForAll() {
    const auto& inventory = Inventory::Instance();
    const int homeless = inventory.GetFarmAlpacaCount() - inventory.GetAlpacaSize();
    if (homeless > 0) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "ACTK", homeless + 1);
    Bus::TriggerEvent(EventName::UpdateUI);
}
constexpr float LevelIsCheered = 4;
const PanelExample resource(
    "InfoPopup",
    [] {
        MakeRoomForAll();
        const Ref<Rect> food = FarmButtons().object().Find("Food")->Get<Rect>();
        Bus::TriggerEventGeneric(
            EventName::OpenInfoPopupPanel,
            {EventArgSpec(food, {.valueString = "Resource", .valueInt = 1}), EventArg{.valueString = "Food"}});
    },
    LevelIsCheered);
const PanelExample mood("InfoPopup-Mood", [] {
    MakeRoomForAll();
    FarmButtons().OnFarmIndicatorClick();
});
const PanelExample board("InfoPopup-Board", [] {
    MakeRoomForAll();
    FarmButtons().OnFarmOverviewButtonClick();
    ShowHouseFromNear(640);
});

}  // namespace

void UI_InfoPopupPanel::Init(const EventArgs& args) {
    const std::string kind = args[0].valueString, words = args[1].valueString;
    const bool isBoard = kind == "ActivityBoard", isResource = kind == "Resource", isMood = kind == "Happiness";
    m_leadsToMission = kind == "InfoWithButton";
    m_farmOverviewListPanel->SetActive(isBoard);
    m_farmInfoPopup->SetActive(isMood);
    m_ResourceInfoPopUpPanel->SetActive(isResource);
    m_buttonToInfo->SetActive(m_leadsToMission || isResource);
    constexpr float Wide = 624, Middle = 470, Narrow = 400;
    m_paper->SetWidth(isBoard ? Wide : isMood ? Middle : Narrow);
    m_TitleText->object().SetActive(!isBoard);
    if (isBoard) m_farmOverviewListPanel->Get<UI_FarmActivityBoard>()->FitRows();
    if (isBoard && object().IsActive()) ClearSurroundings();  // another panel may have come first
    m_TitleText->SetText(isResource         ? LocaHelper::GetItemName(words)
                         : m_leadsToMission ? LocaHelper::GetItemName(goods::Fabric)
                         : isMood           ? AsTyped(FarmNameOnSigns())
                                            : kind);
    m_DescriptionText->object().SetActive(!isBoard && !isResource && !isMood);
    m_DescriptionText->SetText(words);
    m_farmInfoPopup->Find("Why")->Get<Text>()->SetText(words);  // there it stands beside the sum
    m_buttonText->SetText(LocaHelper::GetSingleWord(isResource ? "More" : "View"));
    if (isResource) ShowResource(words);
    if (isBoard)  // its button went with the menu
        PointAt(*FarmButtons().object().Find("MenuButton")->Get<Rect>(), AnchorDirection::BottomAnchored);
    else
        PointAt(*args.Value<Ref<Rect>>(0), AnchorDirection(args[0].valueInt));
}

/// The farm's buttons would look out from below the board.
void UI_InfoPopupPanel::ClearSurroundings() {
    const auto& farm = FarmButtons().object();
    for (const char* name : {"ResourceUI", "SpecialOfferButtonPlace", "QuickCamPanButton"}) {
        const auto button = farm.Find(name);
        if (!button || !button->IsActiveSelf()) continue;
        button->SetActive(false);
        m_cleared.push_back(button);
    }
}

void UI_InfoPopupPanel::Hidden() {
    for (const auto& button : std::exchange(m_cleared, {}))
        if (button) button->SetActive(true);
}

void UI_InfoPopupPanel::ShowResource(const std::string& resource) {
    auto& purse = *BaseRessourcesManager::Instance;
    m_ResourceProductionPerHour->SetText(ShortAmount(purse.GetOverallResourceProductionPerHour(resource)));
    m_ResourceCapacity->SetText(ShortAmount(purse.GetResourceCapacity(resource)));
}

/// It stays on the screen; only its tip follows the target to the very edge.
void UI_InfoPopupPanel::PointAt(const Rect& target, AnchorDirection side) {
    constexpr float Tip = 24, Margin = 12;
    ui::Relayout(object());
    const Box safe = m_safeAreaRect->Local();
    const auto middle = m_safeAreaRect->FromScreen(target.ScreenCenter()).value_or(safe.center());
    const Vec2 half = target.Size() / 2.0f, paper = m_paper->Size();
    const bool isAbove = side == AnchorDirection::TopAnchored, isBelow = side == AnchorDirection::BottomAnchored;
    Vec2 place = middle;
    if (isAbove || isBelow)
        place.y += (isAbove ? 1.0f : -1.0f) * (half.y + Tip + paper.y / 2);
    else
        place.x += (side == AnchorDirection::LeftAnchored ? 1.0f : -1.0f) * (half.x + Tip + paper.x / 2);
    const Vec2 room = paper / 2.0f + Margin;
    place = glm::clamp(place, safe.min + room, glm::max(safe.min + room, safe.max() - room));
    m_paper->SetPosition(place - safe.center());
    m_tip->object().SetActive(isAbove || isBelow);
    m_tip->SetPosition({middle.x - place.x, (isAbove ? -1.0f : 1.0f) * paper.y / 2});
    m_tip->object().SetRotationZ(isAbove ? 0 : 180);
}

void UI_InfoPopupPanel::PressedButton() {
    if (m_leadsToMission) {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        ShowWay(HintType::GoToEndlessQuest);
        return;
    }
    Bus::TriggerEvent(EventName::ScreenCancel_Instant);
    OpenPremiumShop({ShopLayer::Ressources, ShopLayer::Diamonds}, "Resource Bar Click");
}

}  // namespace tundrel
