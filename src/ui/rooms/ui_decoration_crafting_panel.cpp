#include "ui/rooms/ui_decoration_crafting_panel.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Panel = UI_DecorationCraftingPanel;

namespace {

const auto known = KnownType<Panel>()
                       .Call<&Panel::onCraftButtonClick>()
                       .Call<&Panel::onInstantButtonClick>()
                       .Call<&Panel::onInterruptButtonClick>()
                       .Call<&Panel::onPickButtonClick>();

const PanelEvent<UI_Director> opens(EventName::OpenDecorationCraftingUI, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.DecorationCraftingUIPanel);
    ui.DecorationCraftingUIPanel->Init(args);
    LookInBesideSheet(*args.Value<Shared<Building>>(0), true);
});

const PanelExample example("DecorationCrafting", [] {
    const auto workshop = ExampleRoom("DecorationWorkshop", 2);
    RawMaterial::GiveToPlayer("OddParts", 240, {});
    Bus::TriggerEventGeneric(EventName::OpenDecorationCraftingUI, {EventArgSpec(workshop)});
});

constexpr const char* Parts = "OddParts";
constexpr double SecondsOfATurn = 4;
constexpr const char* types[] = {"Booth", "Stage", "Addon", "MiniAddon"};
constexpr SlotPosition places[] = {SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon,
                                   SlotPosition::MiniAddon};

}  // namespace

void UI_DecorationCraftingPanel::Created() {
    for (int i = 0; i < int(recipeButtons.size()); ++i)
        recipeButtons[i]->Get<Button>()->OnClick.Add([this, i] { OnRecipeButtonClick(i); });
    raritySelectButtons.at(0)->OnClick.Add([this] { selectRarity(-1); });
    raritySelectButtons.at(1)->OnClick.Add([this] { selectRarity(1); });
}

std::string UI_DecorationCraftingPanel::TypeName() const { return types[m_DecorationType]; }

int UI_DecorationCraftingPanel::Cost() const {
    return GamedataHandler::GetDecoCraftingCost(Rarity(m_currentSelectedRarity));
}

int UI_DecorationCraftingPanel::SecondsFor(int rarity) const {
    return int(GamedataHandler::GetDecoCraftingTime(*m_selectedRoom, Rarity(rarity)) * 60);
}

// --- Opening

/// Older games had a kind of parts for each rarity.
void UI_DecorationCraftingPanel::ConvertOldParts() const {
    const std::pair<const char*, Rarity> old[] = {{"CuriousParts", Rarity::uncommon},
                                                  {"NoteworthyParts", Rarity::rare},
                                                  {"OutstandingParts", Rarity::epic},
                                                  {"UniqueParts", Rarity::legendary}};
    auto& inventory = Inventory::Instance();
    int total = 0;
    for (const auto& [type, rarity] : old)
        total += inventory.GetCountByType(type) * GamedataHandler::GetDecoScraps(rarity);
    if (total == 0) return;
    for (const auto& [type, rarity] : old)
        for (const auto& item : inventory.GetItemByName(type)) item->Delete();
    RawMaterial::GiveToPlayer(Parts, total, {});
    inventory.SaveInventory(false);
    TellInPanel(LocaHelper::GetPhrase("SomethingChanged"), LocaHelper::GetPhrase("ConversionUIInfoDecoCrafting"),
                MessageKind::CONVERTDECOMATERIALS);
}

void UI_DecorationCraftingPanel::Init(const EventArgs& args) {
    m_selectedRoom = args.Value<Shared<Building>>(0);
    ConvertOldParts();
    Open();
}

void UI_DecorationCraftingPanel::Open() {
    m_roomNameText->SetText(LocaHelper::GetRoomName(m_selectedRoom->ItemTypeName()));
    const auto jobs = Jobs();
    const auto* craft = jobs.At(0);
    m_craftingState = !craft            ? CraftingState::NotProducing
                      : jobs.IsReady(0) ? CraftingState::Ready
                                        : CraftingState::Producing;
    if (craft) {
        const auto type = std::ranges::find(types, craft->ItemToCraft);
        if (type != std::end(types)) m_DecorationType = int(type - std::begin(types));
        m_currentSelectedRarity = std::clamp(int(craft->resultRarity), MIN_RARITY, MAX_RARITY);
    }
    SetProducingInformation();
}

void UI_DecorationCraftingPanel::OnRecipeButtonClick(int index) {
    if (m_craftingState != CraftingState::NotProducing) return;
    if (index >= 0 && index < int(std::size(types))) m_DecorationType = index;
    SetProducingInformation();
}

void UI_DecorationCraftingPanel::selectRarity(int direction) {
    constexpr int Count = MAX_RARITY + 1;
    m_currentSelectedRarity = (m_currentSelectedRarity + direction + Count) % Count;
    SetProducingInformation();
}

void UI_DecorationCraftingPanel::SetProducingInformation() {
    using enum CraftingState;
    for (int i = 0; i < int(recipeButtons.size()); ++i)
        recipeButtons[i]->Find("Ring")->SetActive(i == m_DecorationType);
    const std::string rarity = NameOf(Rarity(m_currentSelectedRarity));
    craftImage->SetSprite("item-Generic" + std::string(m_DecorationType == 3 ? "AddonMini" : TypeName()));
    m_DecorationNameText->SetText(LocaHelper::GetSlotCategoryName(TypeName()));
    m_rarityCard->SetRarity(Rarity(m_currentSelectedRarity));
    m_rarityImage->SetSprite("kit-frame-" + rarity);
    m_producingLevel->SetText(std::to_string(GamedataHandler::GetDecoCraftingLevel(m_selectedRoom->Level())));
    const int cost = Cost();
    ShowCost(*costMaterialCountText, std::to_string(cost), Inventory::Instance().GetCountByType(Parts) >= cost);

    const bool isFree = m_craftingState == NotProducing;
    m_hero->SetActive(!isFree);
    m_possible->SetActive(isFree);
    m_firstShown = 0;
    if (isFree) ShowPossible();
    for (const auto& button : raritySelectButtons) button->object().SetActive(isFree);
    craftButton->SetActive(isFree);
    m_progress->object().SetActive(!isFree);
    instantSpeedButton->SetActive(m_craftingState == Producing);
    interruptButton->SetActive(m_craftingState == Producing);
    pickButton->SetActive(m_craftingState == Ready);
    if (isFree) m_producingTime->SetText(KVRUtils::ConvertSecToFormat(SecondsFor(m_currentSelectedRarity), 2));
}

/// What one owns is in colour, all else a shadow. More than fit take turns.
void UI_DecorationCraftingPanel::ShowPossible() {
    if (!m_shadow) {
        m_shadow = Material::Make("Drag");  // all in one colour
        m_shadow->Set("_DragColor", Color::Hex(0x7A4A78));
    }
    const auto possible = Inventory::Instance().GetPossibleDecorationBySlotPos(places[m_DecorationType], false);
    if (m_firstShown >= possible.size()) m_firstShown = 0;
    for (std::size_t i = 0; i < m_silhouettes.size(); ++i) {
        const std::size_t index = m_firstShown + i;
        auto& picture = *m_silhouettes[i];
        picture.object().Parent()->SetActive(index < possible.size());
        if (index >= possible.size()) continue;
        picture.SetSprite(ItemFactory::GetItemSprite(possible[index]));
        const bool isKnown = !Inventory::Instance().GetItemByName(possible[index]).empty();
        picture.SetMaterial(isKnown ? nullptr : m_shadow);
        picture.object().Parent()->Find("Unknown")->SetActive(!isKnown);
    }
    m_nextTurn = clock::Now() + SecondsOfATurn;
}

// --- Work

void UI_DecorationCraftingPanel::Frame() {
    if (m_selectedRoom && m_craftingState == CraftingState::NotProducing && clock::Now() >= m_nextTurn) {
        m_firstShown += m_silhouettes.size();
        ShowPossible();
    }
    if (!m_selectedRoom || m_craftingState == CraftingState::NotProducing) return;
    const auto jobs = Jobs();
    if (!jobs.At(0)) return Open();
    if (m_craftingState == CraftingState::Producing && jobs.IsReady(0)) Open();
    ShowProgress();
}

void UI_DecorationCraftingPanel::ShowProgress() {
    const bool isReady = m_craftingState == CraftingState::Ready;
    const int left = isReady ? 0 : Jobs().SecondsLeft(0), whole = SecondsFor(m_currentSelectedRarity);
    m_progress->SetValue(isReady || whole == 0 ? 1 : 1 - float(left) / float(whole));
    m_progress->SetText(isReady ? LocaHelper::GetSingleWord("Ready") : KVRUtils::ConvertSecToFormat(left, 2));
    const auto& purse = *BaseRessourcesManager::Instance;
    const int price = purse.PremiumTimeCost(left);
    ShowCost(*instantCostText, price == 0 ? LocaHelper::GetSingleWord("Free") : std::to_string(price),
             purse.CanPurchaseWithPremium(price));
}

void UI_DecorationCraftingPanel::onCraftButtonClick() {
    const int cost = Cost();
    if (m_craftingState != CraftingState::NotProducing || Jobs().At(0)) return;
    if (Inventory::Instance().GetCountByType(Parts) < cost)
        return TellInPanel("NeedMoreParts", MessageKind::GOTODECORECYLING);
    Jobs().Add({.craftLinks = TakeFromStacks(Parts, cost),
                .ItemToCraft = TypeName(),
                .CraftedAmount = 1,
                .AVGLevel = GamedataHandler::GetDecoCraftingLevel(m_selectedRoom->Level()),
                .resultRarity = Rarity(m_currentSelectedRarity),
                .CraftingType = CraftingData::Kind::Decoration},
               {.valueInt = m_currentSelectedRarity});
    Open();
}

void UI_DecorationCraftingPanel::onInstantButtonClick() {
    if (m_craftingState != CraftingState::Producing) return;
    ProcessManager::Instance->FinishRoomEvent(IDRef::Room(m_selectedRoom->GetGridID(), m_selectedRoom->GetRoomID()),
                                              true);
}

void UI_DecorationCraftingPanel::onInterruptButtonClick() {
    if (m_craftingState != CraftingState::Producing) return;
    Jobs().CallOff(0);
    if (const auto bubbles = PressableButtonSubmitManager::Instance)
        bubbles->RemoveRoomSubmitButton(m_selectedRoom->GetGridID(), m_selectedRoom->GetRoomID());
    Open();
}

void UI_DecorationCraftingPanel::onPickButtonClick() {
    if (m_craftingState != CraftingState::Ready) return;
    m_craftingState = CraftingState::NotProducing;
    Bus::TriggerEventGeneric(EventName::CompleteCraftItem, {EventArgSpec(std::vector<uint>{m_selectedRoom->UniqueID})});
    Open();
}

}  // namespace tundrel
