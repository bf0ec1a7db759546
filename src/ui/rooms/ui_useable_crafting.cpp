#include "ui/rooms/ui_useable_crafting.h"

#include <algorithm>
#include <tuple>

#include "core/event_bus.h"
#include "core/kvr_utils.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/resources.h"
#include "engine/scene/type.h"
#include "farm/jobs/process_manager.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/leap.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "items/kinds/goods.h"
#include "scenes/item_factory.h"
#include "ui/characters/items/trick_words.h"
#include "ui/messages/ui_message_panel.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/ui_crafting_queue.h"
#include "ui/rooms/ui_useable_small_inventory.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Panel = UI_UseableCrafting;
using Manager = BaseRessourcesManager;

namespace {

const auto known =
    KnownType<Panel>().Call<&Panel::ClickOnCraft>().Call<&Panel::InstantAllClick>().Call<&Panel::PressInfoButton>();

const PanelEvent<UI_Director> opens(EventName::OpenUseablesCraftingUI, [](UI_Director& ui, const EventArgs& args) {
    ui.UseablesCraftingPanel->initUsableCrafting(args.Value<Shared<Building>>(0));
    ui.Open(ui.UseablesCraftingPanel);
});

const PanelExample example("UseablesCrafting", [] {
    const auto lab = ExampleRoom("Research", 4);
    RawMaterial::GiveToPlayer("Wool", 3802, {});
    auto& purse = Manager::Instance->PlayerPurse();
    purse.AlpacaCoins = 109'500;  // of a farm that has grown
    purse.Wood = 21'200;
    purse.Metal = 4800;
    for (const char* type : {"Confetti", "Treats", "Megaphone"})
        UseableItem::Create(0, 1, type, true, InventoryOwner::Me);
    Bus::TriggerEventGeneric(EventName::OpenUseablesCraftingUI, {EventArgSpec(lab)});
    const auto& panel = UI_Director::Get().UseablesCraftingPanel;
    for (const int next : {2, 0, -2}) {
        panel->ChangeSelection(next);
        panel->ClickOnCraft();
    }
});

constexpr const char* Wool = "Wool";
constexpr float Chosen = 1.2f;

Shared<Item> RecipeOf(const std::string& type) {
    const auto recipes = Inventory::Instance().GetItemByName(type, InventoryOwner::RecipeLevel);
    return recipes.empty() ? nullptr : recipes.front();
}
int LevelOf(const std::string& type) {
    const auto recipe = RecipeOf(type);
    return recipe ? int(recipe->Level()) : 1;
}

}  // namespace

void UI_UseableCrafting::Created() {
    Bus::StartListening(EventName::UpdateUI, this, &Panel::UpdateCost);
    Bus::StartListening(EventName::UpdateUseableQueue, this, &Panel::UpdateCost);
    m_queue->OnTap.Add([this](int index) { CallOff(index); });
    for (int i = 0; i < int(m_recipes.size()); ++i)
        m_recipes[i]->Get<Button>()->OnClick.Add([this, i] { ChangeSelection(i - selectedIndex); });
}

void UI_UseableCrafting::Hidden() { Inventory::Instance().SaveInventory(false); }

void UI_UseableCrafting::initUsableCrafting(const Shared<Building>& room) {
    m_selectedRoom = room;
    m_types = Inventory::Instance().GetUseableTypesbyKey();
    validateRecipies();
    UpdateCost();
}

void UI_UseableCrafting::UpdateCost() {
    if (!m_selectedRoom) return;
    selectRecipie();
    InitQueueElements();
    m_bag->initUsableCrafting();
}

// --- Recipes

bool UI_UseableCrafting::IsUnLocked(const std::string& type) const {
    struct State {
        const char* type;
        int UseableRoomInfoData::* state;
    };
    constexpr State states[] = {{"Confetti", &UseableRoomInfoData::ConfettiState},
                                {"Megaphone", &UseableRoomInfoData::MegaphoneState},
                                {"RainCloud", &UseableRoomInfoData::RainState},
                                {"SleepingPowder", &UseableRoomInfoData::SleepState},
                                {"Treats", &UseableRoomInfoData::TreatsState}};
    const auto found = std::ranges::find(states, type, &State::type);
    return found != std::end(states) && GamedataHandler::GetUseableRoomInfo(m_selectedRoom->Level()).*found->state == 1;
}

void UI_UseableCrafting::validateRecipies() const {
    for (const auto& type : m_types)
        if (IsUnLocked(type) && !RecipeOf(type)) UseableItem::Create(0, 1, type, true, InventoryOwner::RecipeLevel);
}

void UI_UseableCrafting::ChangeSelection(int direction) {
    const int count = int(m_types.size());
    selectedIndex = (selectedIndex + direction + count) % count;
    selectRecipie();
}

void UI_UseableCrafting::selectRecipie() {
    for (int i = 0; i < int(m_recipes.size()); ++i) {
        const auto& type = m_types[i];
        auto& pick = *m_recipes[i];
        const auto disc = pick.Find("Filled");
        disc->SetActive(IsUnLocked(type));
        disc->Get<Image>()->SetSprite(i == selectedIndex ? "kit-slot" : "kit-slot-free");
        disc->Find("Icon")->Get<Image>()->SetSprite(ItemFactory::GetItemSprite(type));
        pick.Find("Locked")->SetActive(!IsUnLocked(type));
        pick.SetScale(Vec3(i == selectedIndex ? Chosen : 1));
    }
    const auto& type = m_types[selectedIndex];
    const auto cost = GamedataHandler::GetUseableCostModul(type);
    BluePrintName->SetText(LocaHelper::GetUseableName(type));
    m_words->SetText(TrickWords(type));
    m_level->SetText(std::to_string(LevelOf(type)));
    CurrentSelected->SetSprite("large-" + ItemFactory::GetItemSprite(type));
    CurrentSelected->SetAlpha(IsUnLocked(type) ? 1 : 0.3f);
    m_lock->SetActive(!IsUnLocked(type));
    m_time->SetText(KVRUtils::ConvertSecToFormat(int(cost.BuildingTime * 60), 2));
    CraftingButton->SetNotYet(!IsUnLocked(type));
    ShowCosts(cost);
}

void UI_UseableCrafting::ShowCosts(const CostModul& cost) {
    const auto held = [](ResourceType type) { return Resource::Of(type)->Held(); };
    const std::tuple<Ref<Text>, int, int> prices[] = {
        {WoolCostText, cost.WoolCost, Inventory::Instance().GetCountByType("Wool")},
        {GoldCostText, cost.AlpacaCoinCost, held(ResourceType::AlpacaCoin)},
        {WoodCostText, cost.WoodCost, held(ResourceType::Wood)},
        {MetalCostText, cost.MetalCost, held(ResourceType::Metal)}};
    for (const auto& [text, amount, owned] : prices) {
        text->object().Parent()->SetActive(amount != 0);
        ShowCost(*text, KVRUtils::ConvertNumberToShortFormat(float(amount)), owned >= amount);
    }
}

// --- Work

void UI_UseableCrafting::InitQueueElements() {
    m_queue->Show(Jobs());
    InstantAllButton->SetActive(Jobs().Count() > 0);
}

void UI_UseableCrafting::Frame() {
    if (!m_selectedRoom || !InstantAllButton->IsActiveSelf()) return;
    const int price = Jobs().InstantPrice();
    ShowCost(*InstantAllCostText, std::to_string(price), Manager::Instance->CanPurchaseWithPremium(price));
}

void UI_UseableCrafting::CallOff(int index) {
    const auto* craft = Jobs().At(index);
    if (!craft) return;
    Supplies back;
    for (const auto& link : craft->craftLinks)
        if (link.Rtype == 1) back.emplace_back(link.ItemType, int(link.Level));
    const int fromEnd = Jobs().Count() - index;
    AskIfTooMuch(back, [this, fromEnd] {  // those before it may be ready by the time he answers
        if (const int now = Jobs().Count() - fromEnd; now >= 0) Jobs().CallOff(now);
        UpdateCost();
    });
}

bool UI_UseableCrafting::TellWhyNot(const std::string& type, const CostModul& cost) const {
    const auto& inventory = Inventory::Instance();
    const int queued = Jobs().Count(), owned = int(inventory.GetAllUseables(InventoryOwner::Me, true).size());
    if (!IsUnLocked(type))
        TellInPanel("UseableRecipeLocked");
    else if (owned + queued >= MaxPossibleProduceableSlot)
        TellInPanel("InventoryFull");
    else if (queued >= m_queue->Places())
        TellInPanel("QueueIsFull");
    else if (inventory.GetCountByType(Wool) < cost.WoolCost)
        TellInPanel("NotEnoughWool", MessageKind::GOTOSHEARINGMESSAGE);
    else if (!Manager::Instance->CanPay(cost))
        UI_MessagePanel::ShowMissing(cost);
    else
        return false;
    return true;
}

void UI_UseableCrafting::CraftNewUseable(const std::string& type) {
    const auto cost = GamedataHandler::GetUseableCostModul(type);
    if (TellWhyNot(type, cost)) return;
    validateRecipies();
    const int level = LevelOf(type);
    auto links = TakeFromStacks(Wool, cost.WoolCost);
    for (const auto& kind : Resources)
        if (const int amount = cost.*kind.cost; amount != 0) links.push_back(TakeFromPurse(kind.item, amount));
    Jobs().Add({.craftLinks = std::move(links),
                .ItemToCraft = type,
                .CraftedAmount = 1,
                .AVGLevel = uint(level),
                .CraftingType = CraftingData::Kind::Useable},
               {.valueString = type, .valueInt = level});
    UpdateCost();
    Leap(m_queue->IconAt(Jobs().Count() - 1), *m_recipes[std::size_t(selectedIndex)]);
}

/// What is done goes straight into the bag.
void UI_UseableCrafting::InstantAllClick() {
    auto jobs = Jobs();
    if (jobs.Count() == 0 || !ProcessManager::Instance->CheckCostByCoin(jobs.InstantPrice())) return;
    for (int left = jobs.Count(); left > 0; --left) jobs.Collect(0);
    Bus::TriggerEvent(EventName::UpdateUseableQueue);
}

void UI_UseableCrafting::PressInfoButton() {
    const auto& type = m_types[selectedIndex];
    const auto recipe = RecipeOf(type);
    if (!IsUnLocked(type) || !recipe) return TellInPanel("UseableRecipeLocked");
    Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(recipe)});
}

}  // namespace tundrel
