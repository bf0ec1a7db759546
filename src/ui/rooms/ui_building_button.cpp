#include "ui/rooms/ui_building_button.h"

#include <algorithm>
#include <tuple>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/hints.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "economy/resources.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/rooms/building_rules.h"
#include "framework/cost_text.h"
#include "scenes/item_factory.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/room_picture.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

static const auto known =
    KnownType<UI_BuildingButton>("UI_BuildingButton").Call<&UI_BuildingButton::PressBuild>("PressBuild");

static const KnownType<RoomOnCard> knownCard("RoomOnCard");

static const BuildingInfoData& FirstLevel(const std::string& type) {
    return GamedataHandler::GetBuildingInfoData(type, 1);
}

// --- What it shows

void RoomOnCard::Show(const std::string& roomType) {
    constexpr float Height = 300, Lowest = 156;
    m_name->SetText(LocaHelper::GetRoomName(roomType));
    m_words->SetText(LocaHelper::GetShortRoomDescription(roomType));
    const float width = RoomWidth(roomType), scale = std::max(Lowest / Height, m_picture->Width() / width);
    ShowRoom(roomType, scale, *m_room, *m_things);
    if (!m_roofs) return;
    m_roofs->object().SetScale(Vec3(scale));
    m_roofs->SetPosition({-width * scale / 2, Height * scale});
}

bool UI_BuildingButton::InitButton(const std::string& roomType) {
    m_roomType = roomType;
    const bool isOpen = LockOf(roomType) == BuildingLock::None;
    LockedPanel->SetActive(!isOpen);
    UnlockedPanel->SetActive(isOpen);
    (isOpen ? UnlockedPanel : LockedPanel)->Get<RoomOnCard>()->Show(roomType);
    if (isOpen)
        ShowPrice();
    else
        ShowLock();
    return isOpen;
}

static std::string MissionText(const std::string& roomType) {
    const auto mission = MissionFor(roomType);
    return LocaHelper::GetPhrase("CompleteMissionXInY", mission.Level + 1, LocaHelper::GetBiomName(mission.Biom));
}

void UI_BuildingButton::ShowLock() {
    const auto lock = LockOf(m_roomType);
    RequieredHQLevelText->SetText(
        lock == BuildingLock::Mission ? MissionText(m_roomType)
        : lock == BuildingLock::RoomLimit
            ? LocaHelper::GetFeedbackMessageHeader("MaxRoomLimitReached")
            : LocaHelper::GetPhrase("RequiresOfficeLevel", GamedataHandler::GetNextRoomUpgradeHQLVL(m_roomType)));
    const bool isPlan = !IsLast();
    m_paper->SetColor(Color::Hex(isPlan ? 0xDCECEA : 0xFFF9EE));
    RequieredHQLevelText->SetColor(Color::Hex(isPlan ? 0x4C7BA6 : 0x5D8546));
    m_tint->SetActive(isPlan);
    m_lines->SetActive(isPlan);
    m_tick->SetActive(!isPlan);
}

bool UI_BuildingButton::IsLast() const { return LockOf(m_roomType) == BuildingLock::RoomLimit; }

void UI_BuildingButton::ShowPrice() {
    const auto& row = FirstLevel(m_roomType);
    BuildingCapText->SetText(std::to_string(OwnedRooms(m_roomType)) + "/" + std::to_string(AllowedRooms(m_roomType)));
    m_capIcon->SetSprite(ItemFactory::GetItemSprite(m_roomType));
    BuildingTimeText->object().Parent()->SetActive(row.BuildingTime > 0);
    BuildingTimeText->SetText(KVRUtils::ConvertSecToFormat(int(row.BuildingTime * 60), 2));
    const std::tuple<ResourceType, Ref<Text>, int> prices[] = {
        {ResourceType::AlpacaCoin, AlpacaCoinCostText, row.AlpacaCoinCost},
        {ResourceType::Wood, WoodCostText, row.WoodCost},
        {ResourceType::Metal, MetalCostText, row.MetalCost}};
    for (const auto& [type, text, amount] : prices) {
        text->object().Parent()->SetActive(amount != 0);
        ShowCost(*text, KVRUtils::ConvertNumberToShortFormat(float(amount)), Resource::Of(type)->Held() >= amount);
    }
}

void UI_BuildingButton::SetPressable(bool on) { m_build->SetInteractable(on); }

int UI_BuildingButton::GetCompareValue() const {
    const bool isEarly = ProgressManager::Instance->GetHighestCompletedLevel(false).first < 1;
    if (isEarly && m_roomType == "Kitchen") return 1;
    if (isEarly && m_roomType == "OnlineShop") return 4;
    const bool isFull = OwnedRooms(m_roomType) == AllowedRooms(m_roomType);
    return isFull ? 100 + int(GamedataHandler::GetNextRoomUpgradeHQLVL(m_roomType)) : 0;
}

// --- A new room

bool UI_BuildingButton::TellLock() const {
    switch (LockOf(m_roomType)) {
        case BuildingLock::Mission:
            TellInPanel(LocaHelper::GetFeedbackMessageHeader("YouHaveToCompleteMissionX"), MissionText(m_roomType));
            return true;
        case BuildingLock::RoomLimit:
            TellInPanel("MaxRoomLimitReached");
            return true;
        case BuildingLock::OfficeLevel:
            TellInPanel("RequiredOfficeLevel");
            return true;
        default:
            return false;
    }
}

void UI_BuildingButton::PressBuild() {
    if (TellLock()) return;
    const auto& row = FirstLevel(m_roomType);
    const auto& purse = *BaseRessourcesManager::Instance;
    if (const auto cost = purse.GetCost(row, 1, false, false); !purse.CanPay(cost))
        return UI_MessagePanel::ShowMissing(cost);
    auto& grids = *BaseGridSystem::Instance;
    if (row.BuildingTime > 0 && grids.AreBuildersBusy()) return TellInPanel("MaxBuildingProcessLimitReached");
    if (grids.HasSlotSpacesForRoom(m_roomType)) return Place();

    SetRoomWithoutPlace(m_roomType);
    SetFarmState(BaseState::BaseIdle);
    SelectNoRoom();
    Bus::TriggerEventGeneric(EventName::PopupMessage,
                             {EventArg{.ID = MessageKind::REARRANGEYOURFARM,
                                       .valueString = LocaHelper::GetFeedbackMessageHeader("RearrangeFarm")},
                              EventArg{.valueString = LocaHelper::GetFeedbackMessageText("RearrangeFarm")},
                              EventArg{.valueString = m_roomType}});
}

/// The farm shows where it can stand; the tap there pays for it.
void UI_BuildingButton::Place() const {
    const std::string type = m_roomType;  // the catalogue closes
    const auto side = SelectedSide;
    SetFarmState(BaseState::Building);
    Bus::TriggerEventGeneric(EventName::SetBuilding, {EventArg{.valueString = type}});
    Bus::TriggerEvent(EventName::ScreenCancel);
    Tell(Trigger::TRIGGERBUILDELEMENT);
    if (IsTaught()) return;
    const auto& grids = *BaseGridSystem::Instance;
    const bool isStairs = type == "Stairs";
    const Vec3 place = isStairs ? grids.GetBestStairPosBySide(side) : grids.GetAvailableBuildingSlotPosition();
    if (place != Vec3(0)) LookAt(Vec3(place.x, place.y, -10));
    Tell(isStairs ? HintStep::TRIGGERSTAIRBUILDING : HintStep::TRIGGERNOTSTAIRBUILDING);
}

}  // namespace tundrel
