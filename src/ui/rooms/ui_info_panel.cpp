#include "ui/rooms/ui_info_panel.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/products.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "farm/base_room.h"
#include "farm/rooms/types/generator_room.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "online/farm_name.h"
#include "scenes/item_factory.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/room_title.h"
#include "ui/rooms/room_values.h"
#include "ui/rooms/ui_info_bar_behavior.h"
#include "ui/rooms/ui_room_places.h"
#include "ui/rooms/ui_room_staff.h"
#include "ui/rooms/ui_upgrade_info_office.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const KnownType<UI_InfoPanel> known("UI_InfoPanel");

const PanelEvent<UI_Director> opens(EventName::OpenInfoUI, [](UI_Director& ui, const EventArgs& args) {
    ui.InfoUIPanel->SetInformation(args.Value<RoomInfo>(0));
    LookInBesideSheet(*args.Value<RoomInfo>(0).baseRoom->m_buildingData);
    ui.Open(ui.InfoUIPanel);
});

void OpenFirst(const char* type) {
    const auto room = ExampleRoom(type, 1);
    Bus::TriggerEventGeneric(EventName::OpenInfoUI, {EventArgSpec(room->SpawnedMesh->Get<IDetails>()->GetDetails())});
}
const PanelExample shearing("Info", [] { OpenFirst("ShearingRoom"); });
const PanelExample storage("Info-Storage", [] {
    GreetFromRoom(*ExampleRoom("Storage", 1));
    OpenFirst("Storage");
});
const PanelExample office("Info-Office", [] { OpenFirst("Office"); });
const PanelExample barbershop("Info-Barbershop", [] { OpenFirst("Barbershop"); });
const PanelExample booth("Info-BoothShowcase", [] { OpenFirst("BoothShowcase"); });
const PanelExample makesCoins("Info-OnlineShop", [] {
    const auto shop = ExampleRoom("OnlineShop", 1);
    shop->ChangeLevel(std::max(shop->Level(), 8u));
    for (auto& entry : shop->roomInformation->enterLists) entry.EnterTime = 0;  // it is full
    OpenFirst("OnlineShop");
});

/// Rooms where somebody has work to do.
bool HasStaff(const BaseRoom& room) {
    constexpr const char* others[] = {"ShearingRoom", "FitnessRoom", "Barbershop", "DecorationWorkshop"};
    const auto& type = room.m_buildingData->ItemTypeName();
    return Resource::MadeIn(type) || !ProductsOf(type).empty() || std::ranges::count(others, type);
}

bool IsOffice(const BaseRoom& room) { return room.m_buildingData->ItemTypeName() == "Office"; }

}  // namespace

void UI_InfoPanel::Created() {
    m_farmName->OnBegin.Add([this] {
        if (originName == LocaHelper::GetSingleWord("MyFarm")) m_farmName->SetText("");  // nobody keeps a part of it
        Tell(Trigger::CLICKONCHANGENAME);
    });
    m_farmName->OnEnd.Add([this](const std::string& name) { OnNameChanged(name); });
}

void UI_InfoPanel::Shown() { Start(Refresh()); }

/// The pot fills while one looks.
Routine UI_InfoPanel::Refresh() {
    for (;;) {
        co_await Seconds(30);
        if (m_roomInfo.baseRoom && m_roomInfo.baseRoom->object().Get<GeneratorRoom>()) SetInformation(m_roomInfo);
    }
}

void UI_InfoPanel::Hidden() {
    if (m_roomInfo.baseRoom && IsOffice(*m_roomInfo.baseRoom)) Tell(Trigger::ClOSEHQINFOUI);
}

void UI_InfoPanel::SetInformation(const RoomInfo& room) {
    m_roomInfo = room;
    const auto& building = *room.baseRoom->m_buildingData;
    m_levels->object().SetActive(GamedataHandler::MaxBuildingLevel(building.ItemTypeName()) > 1);
    m_level->SetText(std::to_string(building.Level()));
    ShowRoomTitle(*NameText, room.RoomInfoTitle, *m_levels);
    ShowDescription();
    ShowValues();
    const bool hasStaff = HasStaff(*room.baseRoom);
    m_staff->object().SetActive(hasStaff);
    if (hasStaff) m_staff->Show(*room.baseRoom);
    ShowNextLevel(IsOffice(*room.baseRoom));
    ShowWhoLivesHere();
    m_farmName->object().SetActive(IsOffice(*room.baseRoom));
    m_farmName->SetText(originName = FarmNameOnSigns());
}

/// What a larger office would open.
void UI_InfoPanel::ShowNextLevel(bool isOffice) {
    if (isOffice) m_opens->SetInfo();
    m_nextLevel->SetActive(isOffice && !m_opens->Cards().empty());
    if (!isOffice) return;
    const std::string level = std::to_string(Inventory::Instance().GetHQLevel() + 1);
    m_nextLevelStar->SetText(level);
    m_nextLevelText->SetText(LocaHelper::GetPhrase("LevelBrings", level));
}

/// Where nobody works there is a home to show, or a number, or at least what the room is there for.
void UI_InfoPanel::ShowWhoLivesHere() {
    const auto& building = *m_roomInfo.baseRoom->m_buildingData;
    const bool isFull = m_staff->object().IsActiveSelf() || m_nextLevel->IsActiveSelf() || m_freeShelf->IsActiveSelf();
    const auto values = isFull ? std::vector<RoomValue>() : ValuesOf(building);
    const bool hasPlaces = m_places->ShowNow(values);
    if (hasPlaces) m_values.front()->object().SetActive(false);
    m_about->SetActive(!isFull && values.empty());
    DescriptionText->object().SetActive(!m_about->IsActiveSelf());
    m_aboutText->SetText(DescriptionText->GetText());
    m_aboutPicture->SetSprite(ItemFactory::GetItemSprite(building.ItemTypeName()));
}

void UI_InfoPanel::ShowDescription() {
    const auto& type = m_roomInfo.baseRoom->m_buildingData->ItemTypeName();
    DescriptionText->SetText(type == "DecorationWorkshop" ? LocaHelper::GetPhrase("DecoCraftingText")
                             : type == "Research"         ? LocaHelper::GetPhrase("ResearchLabText")
                             : type == "Spindle"          ? LocaHelper::GetPhrase("SpindleText")
                             : type == "Office"           ? LocaHelper::GetInfoText(type)
                                                          : LocaHelper::GetRoomDescription(type));
}

void UI_InfoPanel::ShowValues() {
    const auto& room = *m_roomInfo.baseRoom;
    const auto& building = *room.m_buildingData;
    std::size_t shown = 0;
    m_freeShelf->SetActive(false);
    const auto next = [&]() -> UI_InfoBarBehavior& { return *m_values.at(shown++); };
    if (building.ItemTypeName() == "Storage") {
        for (const auto& kind : Resources)
            if (kind.Limit() > 0)
                next().ShowFill(kind.icon, LocaHelper::GetItemName(kind.item), kind.Held(), kind.Limit());
        m_freeShelf->SetActive(shown < std::size(Resources));
    } else {
        auto values = ValuesOf(building);
        const auto generator = room.object().Get<GeneratorRoom>();
        if (generator) {
            const int made = building.IsNotOnUpgrade() ? generator->GetCombinedGeneratedResource() : 0;
            next().ShowFill(values[0].icon, values[0].title, made, generator->StoreCapacity());
            values[1].now = float(generator->GetCurrentRessourcePerHour());
            values.erase(values.begin());
        }
        for (auto& value : values) {
            value.next = value.now;
            next().Show(value);
        }
    }
    constexpr float Usual = 96;
    const bool fillsSheet = building.ItemTypeName() == "Storage" || building.ItemTypeName() == "Research";
    for (std::size_t i = 0; i < m_values.size(); ++i) {
        m_values[i]->object().SetActive(i < shown);
        m_values[i]->object().Get<LayoutItem>()->Weight = fillsSheet ? 1 : 0;
        if (!fillsSheet) m_values[i]->object().Get<Rect>()->SetHeight(Usual);  // the last room may have filled it
    }
}

void UI_InfoPanel::OnNameChanged(const std::string& name) {
    if (name.empty()) return m_farmName->SetText(originName);
    if (!KVRUtils::IsLongEnoughName(name)) {
        TellInPanel("NameTooShort");
        return m_farmName->SetText(originName);
    }
    SetFarmName(originName = name);
    Bus::TriggerEvent(EventName::UpdateStyle);
    Tell(Trigger::CHANGEDNAME);
}

}  // namespace tundrel
