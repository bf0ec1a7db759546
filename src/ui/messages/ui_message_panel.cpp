#include "ui/messages/ui_message_panel.h"

#include <algorithm>

#include "core/at_home.h"
#include "core/calls.h"
#include "core/event_bus.h"
#include "core/hints.h"
#include "core/kvr_utils.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "economy/resources.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/input/base_handler.h"
#include "farm/jobs/process_manager.h"
#include "farm/rooms/selection_behaviour.h"
#include "farm/rooms/types/waiting_goods.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;
using Panel = UI_MessagePanel;

namespace {

const auto known = KnownType<Panel>()
                       .Call<&Panel::Submit>()
                       .Call<&Panel::BuyRessource>()
                       .Call<&Panel::GoToSource>()
                       .Call<&Panel::GoToStorage>()
                       .Call<&Panel::GoToOffice>()
                       .Call<&Panel::GoToLivingQuater>()
                       .Call<&Panel::GoToShearing>()
                       .Call<&Panel::GoToSpindle>()
                       .Call<&Panel::GoToStable>()
                       .Call<&Panel::GoToUnconnected>()
                       .Call<&Panel::GoToWorldShop>()
                       .Call<&Panel::GoToDecoRecyle>()
                       .Call<&Panel::GotoRearrangeFarm>();

const PanelEvent<UI_Director> onFarm(EventName::PopupMessage, [](UI_Director& ui, const EventArgs& message) {
    const bool comesFromShopUI = ui.IsOnTop(ui.ShopUIPanel);
    if (!ui.IsOnTop(ui.MessageUIPanel)) ui.setActiveMenuPanel(*ui.MessageUIPanel, true);
    ui.MessageUIPanel->setMessage(message, comesFromShopUI);
});
const PanelEvent<UI_DirectorTrading> atMarket(EventName::PopupMessage,
                                              [](UI_DirectorTrading& ui, const EventArgs& message) {
                                                  if (!ui.IsOnTop(ui.MessageUIPanel)) ui.Open(ui.MessageUIPanel);
                                                  ui.MessageUIPanel->setMessage(message, false);
                                              });

const PanelExample notice("Message", [] { TellInPanel("BuildingIsCurrentlyUpgrading"); });
const PanelExample bill("Message-Missing", [] {
    auto& purse = BaseRessourcesManager::Instance->PlayerPurse();
    purse.AlpacaCoins = 580;
    purse.Food = 22;
    Panel::ShowMissing(CostModul(850, 40, 0, 0, 0, 0));
    ShowHouseFromNear();
});

using Manager = BaseRessourcesManager;

constexpr ResourceType OnBill[] = {ResourceType::Food, ResourceType::AlpacaCoin, ResourceType::Wood,
                                   ResourceType::Metal};

/// What the purse lacks for it.
CostModul MissingOf(const CostModul& cost) {
    CostModul missing;
    for (const auto& kind : Resources) missing.*kind.cost = std::max(0, cost.*kind.cost - kind.Held());
    return missing;
}

int PriceOf(const CostModul& missing) {
    int diamonds = 0;
    for (const auto& kind : Resources) diamonds += Manager::Instance->GetPremiumCost(kind.type, missing.*kind.cost);
    return diamonds;
}

void Clear(std::vector<Ref<Object>>& rows) {
    for (const auto& row : rows)
        if (row) row->Destroy();
    rows.clear();
}

/// Each is a copy of the row, and leads to where it can be met.
std::vector<Ref<Object>> ListOfficeNeeds(Object& pattern, Object& list) {
    std::vector<Ref<Object>> rows;
    for (const auto& requirement : GamedataHandler::GetHQUpgradeRequirement()) {
        Object& row = pattern.Copy(&list);
        row.GetInChildren<Text>(true)->SetText(requirement->ToString());
        row.Get<Button>()->OnClick.Add([requirement] { ShowWayTo(*requirement); });
        row.SetActive(true);
        rows.push_back(&row);
    }
    return rows;
}

/// The first one on the rearranged farm that has no way to the stairs, or nothing below it.
Ref<BaseRoom> LostRoom() {
    for (const auto& room : Inventory::Instance().GetItemByIPlaceable(InventoryOwner::Editor)) {
        const auto body = BaseRoom::Of(room);
        if (body && !room->IsField() && !body->ValidState()) return body;
    }
    return nullptr;
}

/// The camera has arrived: what can be done there opens, unless a finger says otherwise.
Routine OpenWhenQuiet(Shared<Building> room, int grid, int cell) {
    constexpr float Quiet = 0.35f;
    float waited = 0;
    while (waited < Quiet) {
        if (input::GetPointer().isDown) co_return;
        co_await NextFrame();
        waited += engine::clock::Delta();
    }
    Bus::TriggerEventGeneric(EventName::SelectBuildingRoom,
                             {EventArg{.ID = grid, .valueString = room->ItemTypeName(), .valueInt = cell}});
    Bus::TriggerEvent(EventName::CloseAllPanels);
    Bus::TriggerEventGeneric(EventName::OpenUpgradeRoomUI, {EventArgSpec(room)});
}

void ComeHome() {
    if (!BaseHandler::Instance || BaseHandler::Instance->IsOnFarm()) return;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    GoToFarm();
}

void LeadToBuild(std::string room) {
    Bus::TriggerEvent(EventName::UpdateUI);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    ComeHome();
    ShowWayToBuild(room);
}

Routine FlyTo(Shared<Building> room, int grid, int cell, bool opensUpgrade) {
    co_await NextFrame();
    Bus::TriggerEvent(EventName::ScreenCancel);
    co_await NextFrame();
    ComeHome();
    const auto target =
        BaseGridSystem::Instance ? BaseGridSystem::Instance->getRoom(RoomId(cell), GridId(grid)) : nullptr;
    if (!target || !target->SpawnedMesh) co_return;
    const Vec3 middle = target->SpawnedMesh->WorldPosition() + Vec3(target->GetRoomGridCenterPosition(), 0);
    const std::function<void()> arrived = [=] {
        if (opensUpgrade && PanelNavigator::Instance) PanelNavigator::Instance->Start(OpenWhenQuiet(room, grid, cell));
    };
    LookAt(middle, arrived);
}

}  // namespace

void UI_MessagePanel::ShowMissing(const CostModul& cost, std::function<void()> goOn) {
    if (Manager::Instance->CanPay(cost)) return;  // it was the room that was missing: he has heard of it
    Bus::TriggerEventGeneric(
        EventName::PopupMessage,
        {EventArg{.ID = RESSOUCEMESSAGE, .valueString = LocaHelper::GetFeedbackMessageHeader("NotEnoughResources")},
         EventArgSpec(cost)});
    SetGoOn(std::move(goOn));
}

void UI_MessagePanel::ShowNoRoom(const std::string& words, std::function<void()> goOn) {
    TellInPanel(LocaHelper::GetFeedbackMessageHeader("NotEnoughStorageCapacity"), words, STORAGETOSMALLMESSAGE);
    SetGoOn(std::move(goOn));
}

/// For the message that has just been filled.
void UI_MessagePanel::SetGoOn(std::function<void()> goOn) {
    const auto made = PanelNavigator::Instance ? PanelNavigator::Instance->Made("Message") : nullptr;
    if (!made) return;
    auto& panel = dynamic_cast<Panel&>(*made);
    panel.m_goOn = std::move(goOn);
    if (!panel.m_goOn || panel.m_tempInfoData || !panel.StorageUpgradeButton->IsActiveSelf()) return;
    panel.SubmitButton->SetActive(true);
    panel.SubmitButton->GetInChildren<Text>(true)->SetText(LocaHelper::GetSingleWord("Start"));
}

/// Not before this panel has gone.
void UI_MessagePanel::GoOn() {
    ScreenCancel();
    const auto wait = [](std::function<void()> next) -> Routine {
        do co_await NextFrame();
        while (PanelNavigator::Instance->IsOnTransmissionCooldown());
        next();
    };
    if (const auto next = std::exchange(m_goOn, nullptr)) PanelNavigator::Instance->Start(wait(next));
}

void UI_MessagePanel::Submit() { GoOn(); }

void UI_MessagePanel::Created() { Bus::StartListening(EventName::UpdateUI, this, &Panel::UpdateUI); }

void UI_MessagePanel::UpdateUI() {
    if (m_tempInfoData && object().IsActive()) UpdateCost();
}

void UI_MessagePanel::setMessage(const EventArgs& message, bool comesFromShopUI) {
    struct Kind {
        int id;
        std::vector<Ref<Object>> shown;
        bool hasText = true;
    };
    const std::vector<Kind> kinds = {
        {TEXTMESSAGE, {SubmitButton}},
        {RESSOUCEMESSAGE, {BuyResourceButton, SourceButton, CostCaption, CostElementParent}, false},
        {STORAGETOSMALLMESSAGE, {StorageUpgradeButton}},
        {HQUPGRADEMESSAGE, {OfficeUpgradeButton}},
        {REQUIREMENTMESSAGE, {SubmitButton}, false},
        {GOTOSHEARINGMESSAGE, {GoToShearingButton}},
        {MISSINGDOWNLOAD, {SubmitButton, &m_downloadingIndicator->object()}},
        {REARRANGEYOURFARM, {GoToRearrangeFarm}},
        {GOTOUNCONNECTED, {LostRoom() ? GoToUnconnectedButton : SubmitButton}},
        {GOTOSPINDLEMESSAGE, {GoToSpindleButton}},
        {GOTOSTABLEMESSAGE, {GoToStableButton}},
        {CONVERTDECOMATERIALS, {SubmitButton, ConvertDecoMaterials}},
        {CONVERTTICKETS, {SubmitButton, ConvertTicket}},
        {NOBONBONS, {GoToWorldShopButton}},
        {GOTOLIVINGQUATER, {GoToLivingQuaterButton}},
        {GOTODECORECYLING, {GoToDecoRecylingButton}},
    };
    m_tempInfoData.reset();
    m_goOn = nullptr;
    SubmitButton->GetInChildren<Text>(true)->SetText(LocaHelper::GetSingleWord("OK"));
    m_comesFromShopUI = comesFromShopUI;
    Clear(spawnedCostElements);
    Clear(spawnedRequirementElements);
    for (const auto& kind : kinds)
        for (const auto& thing : kind.shown) thing->SetActive(false);

    const int id = message[0].ID;
    m_purse->SetActive(id == RESSOUCEMESSAGE);
    m_bystander->FeelSorry(id != TEXTMESSAGE);
    constexpr float ForWords = 372, ForMore = 460;
    const bool hasMore =
        id == RESSOUCEMESSAGE || id == MISSINGDOWNLOAD || id == CONVERTDECOMATERIALS || id == CONVERTTICKETS;
    m_card->SetHeight(hasMore ? ForMore : ForWords);
    MessageRequirmentText->SetText("");
    MessageRequirmentText->object().SetActive(id == REQUIREMENTMESSAGE);
    RequirementElementParent->Parent()->SetActive(id == REQUIREMENTMESSAGE);
    if (const auto kind = std::ranges::find(kinds, id, &Kind::id); kind != kinds.end()) {
        for (const auto& thing : kind->shown) thing->SetActive(true);
        HeaderText->SetText(message[0].valueString);
        MessageText->SetText(kind->hasText ? message[1].valueString : "");
        MessageText->object().SetActive(kind->hasText);
    }
    if (id == MISSINGDOWNLOAD) m_downloadingIndicator->DownloadTag = message[2].valueString;
    if (id == RESSOUCEMESSAGE) {
        m_tempInfoData = message.Value<CostModul>(1);
        UpdateCost();
        const bool fits = Manager::Instance->FitsStorage(*m_tempInfoData);
        CostCaption->Get<Text>()->SetText(
            LocaHelper::GetFeedbackMessageText(fits ? "NotEnoughResources" : "UpgradeStorageForMoreCapacity"));
        StorageUpgradeButton->SetActive(!fits);
        BuyResourceButton->Get<Button>()->SetNotYet(!fits);
    } else if (id == REQUIREMENTMESSAGE) {
        MessageRequirmentText->SetText(message[1].valueString);
        spawnedRequirementElements = ListOfficeNeeds(*RequirementElement, *RequirementElementParent);
        constexpr float Around = 276, Row = 72, MostRows = 5.5f;  // more are scrolled
        const float list = std::min(float(spawnedRequirementElements.size()), MostRows) * Row;
        RequirementElementParent->Parent()->Get<Rect>()->SetHeight(list);
        m_card->SetHeight(Around + list);
    }
    Tell(HintStep::OPENMESSAGEUI);
}

void UI_MessagePanel::UpdateCost() {
    constexpr float Wide = 212;
    Clear(spawnedCostElements);
    const auto missing = MissingOf(*m_tempInfoData);
    const auto isMissing = [&](const Resource& kind) { return missing.*kind.cost > 0; };
    const bool hasRoom = std::ranges::count_if(Resources, isMissing) <= 2;
    for (const ResourceType type : OnBill) {
        const auto& kind = *Resource::Of(type);
        m_owned.at(std::size_t(type))->SetActive(isMissing(kind));
        if (!isMissing(kind)) continue;
        Object& row = CostElement->Copy(CostElementParent.Get());
        if (hasRoom) row.Get<Rect>()->SetWidth(Wide);
        row.Find("Icon")->Get<Image>()->SetSprite(kind.icon);
        row.Find("Amount")->Get<Text>()->SetText(ShortAmount(missing.*kind.cost));
        row.SetActive(true);
        spawnedCostElements.push_back(&row);
    }
    ShowSource(missing);
    const int price = PriceOf(missing);
    ShowCost(*GemCostText, std::to_string(price), Manager::Instance->CanPurchaseWithPremium(price));
}

/// Who lacks a single thing can fetch it where it is made, or sees how soon that will be, or that he could build such a
/// room.
void UI_MessagePanel::ShowSource(const CostModul& missing) {
    constexpr int AnHour = 3600;
    const auto isMissing = [&](const Resource& kind) { return missing.*kind.cost > 0; };
    const auto kind = std::ranges::find_if(Resources, isMissing);
    const bool isAlone = std::ranges::count_if(Resources, isMissing) == 1;
    m_source = nullptr;
    m_toBuild.clear();
    SourceButton->SetActive(false);
    if (!isAlone || !Manager::Instance->FitsStorage(*m_tempInfoData)) return;
    const auto show = [&](const char* icon, const std::string& amount, Color color = Color::Hex(0xFFFFFF)) {
        SourceButton->SetActive(true);
        SourceButton->Find("Label")->Get<Text>()->SetText(LocaHelper::GetRoomName(kind->room));
        SourceButton->Find("Amount")->Get<Text>()->SetText(amount);
        SourceButton->Find("Icon")->Get<Image>()->SetSprite(icon);
        SourceButton->Find("Icon")->Get<Image>()->SetColor(color);
    };
    const auto& inventory = Inventory::Instance();
    if (inventory.GetItemByName(kind->room).empty()) {
        if (!CanShowWay() || GamedataHandler::GetBuildingHQCap(kind->room, inventory.GetHQLevel()) == 0) return;
        m_toBuild = kind->room;
        return show("icon-build", LocaHelper::GetSingleWord("Build"));
    }
    const auto ready = WaitingGoods::In(kind->room);
    if (ready.room && !ready.room->IsBuilded) {
        m_source = ready.room;
        return show("icon-build", LocaHelper::GetSingleWord("Build"));
    }
    const int left = missing.*kind->cost - ready.amount;
    const int perHour = Manager::Instance->GetOverallResourceProductionPerHour(kind->item);
    if (left > 0 && (perHour <= 0 || missing.*kind->cost > ready.capacity)) return;
    m_source = ready.room;
    if (!m_source) return;
    if (left <= 0) return show(kind->icon, "+" + Manager::RessourceFormating(ready.amount));
    const int seconds = int(std::int64_t(left) * AnHour / perHour) + 1;
    show("sign-clock", KVRUtils::ConvertSecToFormat(seconds, 1), Color::Hex(0x8F573B));
}

void UI_MessagePanel::Frame() {
    constexpr float Often = 1;
    if (!m_tempInfoData || (m_sinceLook += engine::clock::Delta()) < Often) return;
    m_sinceLook = 0;
    ShowSource(MissingOf(*m_tempInfoData));
}

void UI_MessagePanel::GoToSource() {
    if (m_source) return Visit(m_source, false);
    if (!m_toBuild.empty()) LeadToBuild(m_toBuild);
}

/// The price that is shown is taken, once: the bill is gone with it.
void UI_MessagePanel::BuyRessource() {
    if (!m_tempInfoData) return;
    const CostModul cost = *m_tempInfoData;
    auto& manager = *Manager::Instance;
    if (!manager.FitsStorage(cost)) return TellInPanel("UpgradeStorageForMoreCapacity", STORAGETOSMALLMESSAGE);

    const auto missing = MissingOf(cost);
    const int price = PriceOf(missing);
    if (!manager.Purchase_WithPremium(price, missing)) {
        if (m_comesFromShopUI) Bus::TriggerEvent(EventName::CloseAllPanels);
        return OpenPremiumShop({ShopLayer::Diamonds, ShopLayer::Ressources}, "Resource Redirect");
    }
    m_tempInfoData.reset();
    Report("missing_ressource_fill_storage",
           {{"diamonds_used", price}, {"diamonds_final", manager.PlayerPurse().PremiumCoins}});
    Bus::TriggerEvent(EventName::UpdateUI);
    GoOn();
}

void UI_MessagePanel::GoToRoom(const std::string& type, bool opensUpgrade) {
    if (!BaseGridSystem::Instance) {  // at the market
        AtHome::Open([=] { GoToRoom(type, opensUpgrade); });
        return Bus::TriggerEvent(EventName::ExitLevel);
    }
    const auto room = Cast<Building>(Inventory::Instance().GetFirstItem(type));
    if (!room || room->GetGridIndicies().empty()) return Bus::TriggerEvent(EventName::ScreenCancel);
    const IDRef place{.RID = room->GetGridIndicies().front(), .GID = room->GetGridID()};
    const bool mustBeBuilt = type == "Storage" || type == "Office";
    const bool isBusy = ProcessManager::Instance && ProcessManager::Instance->CompleteQueueTime(place) > 1;
    if (mustBeBuilt && !room->IsBuilded && (type == "Storage" || isBusy))
        return TellInPanel("BuildingIsCurrentlyUpgrading");
    Visit(room, opensUpgrade);
}

void UI_MessagePanel::Visit(const Shared<Building>& room, bool opensUpgrade) {
    Bus::TriggerEvent(EventName::UpdateUI);
    Bus::TriggerEvent(EventName::ScreenCancel);
    SelectNoRoom();
    PanelNavigator::Instance->Start(FlyTo(room, room->GetGridID(), room->GetGridIndicies().front(), opensUpgrade));
}

void UI_MessagePanel::GoToSpindle() {
    if (Inventory::Instance().GetFirstItem("Spindle") || !CanShowWay()) return GoToRoom("Spindle", false);
    LeadToBuild("Spindle");
}

/// Away from the farm nobody can lead him.
void UI_MessagePanel::GoByHint(HintType hint) { CanShowWay() ? ShowWay(hint) : ScreenCancel(); }

void UI_MessagePanel::GoToWorldShop() { GoByHint(HintType::GoToWorldShop); }
void UI_MessagePanel::GoToDecoRecyle() { GoByHint(HintType::GoToDecoRecyle); }

void UI_MessagePanel::GoToUnconnected() {
    constexpr float Near = -10;
    const auto room = LostRoom();
    ScreenCancel();
    if (!room) return;
    Vec3 place = room->selectionBehaviour->CenterOfBorder(*room);
    place.z = Near;
    LookAt(place);
}

void UI_MessagePanel::GoToStable() {
    constexpr int LargeHerd = 7;
    if (Inventory::Instance().GetAlpacaSize() < LargeHerd) return GoByHint(HintType::GoToAuctionSellQuest);
    Bus::TriggerEvent(EventName::CloseAllPanels);
    GoByHint(HintType::GoToIncreaseAlpacaAmount);
}

void UI_MessagePanel::GotoRearrangeFarm() {
    const auto& inventory = Inventory::Instance();
    const int allowed = GamedataHandler::GetBuildingHQCap("Stairs", inventory.GetHQLevel());
    const bool hasAll = int(inventory.GetItemByName("Stairs").size()) >= allowed;
    GoByHint(hasAll ? HintType::GoToRearrageFarm : HintType::GoToBuildOpimumStair);
}

}  // namespace tundrel
