#include "ui/characters/items/ui_item.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "framework/ask_to_proceed.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/panel_navigator.h"
#include "framework/ui_input_controller.h"
#include "items/built_pictures.h"
#include "items/golden_booths.h"
#include "items/inventory.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/slots.h"
#include "scenes/item_factory.h"
#include "scenes/views/item_ui_element.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/items/gear_line.h"
#include "ui/characters/items/trick_words.h"
#include "ui/characters/widgets/ui_inventory_container.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_Item>()
                       .Call<&UI_Item::SalvageObject>()
                       .Call<&UI_Item::OnEquipButtonClick>()
                       .Call<&UI_Item::OpenObject>()
                       .Call<&UI_Item::ClickOnGear>();

/// Beside a list one thing after the other is looked at.
template <class Navigator>
void LookAt(Navigator& ui, const EventArgs& args) {
    ui.ItemUIPanel->setItemInfo(args.Value<Shared<Item>>(0));
    if (!ui.IsOnTop(ui.ItemUIPanel)) ui.Open(ui.ItemUIPanel);
}
const PanelEvent<UI_Director> onFarm(EventName::ClickOnUIItem, &LookAt<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::ClickOnUIItem, &LookAt<UI_DirectorTrading>);

const PanelExample example("Item", [] {
    FillExampleBag();
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 0);
    PanelExample::Then([] {
        const auto cactus = Inventory::Instance().GetItemByName("Addon Cactus").front();
        const auto& bag = PanelNavigator::Instance->currentActivePanel->object();
        if (const auto* cell = bag.GetInChildren<UI_InventoryContainer>()->ButtonOf(*cactus)) cell->button().Click();
    });
});

const char* KeyOf(SlotPosition position) {
    static constexpr const char* Keys[] = {
        "Booth", "Stage", "Addon", "MiniAddon", "Wares", "Useables", "AlpacaAccessoirie"};
    return Keys[int(position)];
}

bool IsGolden(const Item& item) { return std::ranges::count(GoldenBooths, item.ItemTypeName()) != 0; }

}  // namespace

void UI_Item::Created() { Bus::StartListening(EventName::UpdateUI, this, &UI_Item::ShowActions); }

void UI_Item::setItemInfo(const Shared<Item>& item) {
    m_Item = item;
    const auto* stored = dynamic_cast<const IStoreable*>(item.get());
    if (stored && stored->GetNewState()) Bus::TriggerEventGeneric(EventName::UpdateInventoryItem, {EventArgSpec(item)});
    ShowWords();
    ShowPicture();
    const auto* able = dynamic_cast<const IStatable*>(item.get());
    m_stats->Show(able ? able->CombatStats() : std::vector<CombatStat>());
    const auto* box = dynamic_cast<const ILootboxable*>(item.get());
    m_contents->object().Parent()->SetActive(box);
    if (box) {
        ui::Relayout(object());  // the list fills its window
        m_contents->Show(box->GetLootboxResult());
    }
    ShowActions();
    ShowBuilt();
}

void UI_Item::Refresh() {
    if (m_Item) setItemInfo(m_Item);
    Bus::TriggerEvent(EventName::UpdateUI);
}

void UI_Item::ShowWords() {
    const std::string& type = m_Item->ItemTypeName();
    const auto useable = Cast<UseableItem>(m_Item);
    const auto piece = Cast<DecorationItem>(m_Item);
    const std::string name = useable ? LocaHelper::GetUseableName(type) : LocaHelper::GetItemName(type);
    NameText->SetText(name.empty() ? type : name);
    TypeText->SetText(
        piece ? LocaHelper::GetSlotCategoryName(KeyOf(piece->m_slotPosition))
              : LocaHelper::GetItemPackageName(Inventory::Instance().GetPackageCategorieByItem(m_Item.get())));
    const std::string words = useable                                ? TrickWords(type)
                              : Cast<LootboxItem>(m_Item) != nullptr ? LocaHelper::GetSingleWord("WhatCouldItBe")
                                                                     : LocaHelper::GetItemDescription(type);
    DescriptionText->SetText(words);
    DescriptionText->object().SetActive(!words.empty());
}

void UI_Item::ShowPicture() {
    const auto item = m_Item;
    m_picture->SetSprite("");
    ItemFactory::Instance->SetSpriteFromIcon(item, this, [this, item](ItemUIElement& icon) {
        if (item == m_Item) ShowIcon(*m_picture, *item, icon.LoadedMemberSprite, icon.LoadedMemberMaterial);
    });
    const auto* rare = dynamic_cast<const IRarity*>(item.get());
    m_rarityCard->object().SetActive(rare);
    if (rare) m_rarityCard->SetRarity(rare->ItemRarity());
    const bool hasLevel = dynamic_cast<const IStatable*>(item.get()) || Cast<UseableItem>(item);
    constexpr auto Brick = Color::Hex(0xC94B3B), Cocoa = Color::Hex(0x5B3129);
    m_star->SetActive(hasLevel);
    m_level->SetText(std::to_string(item->Level()));
    m_level->SetColor(item->Level() > GamedataHandler::GetMaxItemLevel() ? Brick : Cocoa);
}

/// Pieces of the booth stand on the meadow as large as there is room, all else is its picture.
void UI_Item::ShowBuilt() {
    constexpr float Air = 60, Widest = 400, Largest = 2.4f;
    const auto piece = Cast<DecorationItem>(m_Item);
    m_built->SetActive(piece != nullptr);
    m_picture->object().SetActive(!piece);
    if (!piece) return;
    const std::string drawn = BuiltPicture(piece->ItemTypeName());
    const bool isStand = piece->m_slotPosition == SlotPosition::Booth;
    m_builtBack->SetSprite(isStand ? BuiltBack(drawn) : drawn);
    m_builtFront->SetSprite(isStand ? drawn + "-front" : "");
    const auto sprite = m_builtBack->GetSprite();
    if (!sprite) return;
    ui::Relayout(*m_pane->object().Parent());
    const auto front = m_builtFront->GetSprite();  // with the awning, which is larger than what is behind it
    const Vec2 size = front ? glm::max(sprite->DrawnSize(), front->DrawnSize()) : sprite->DrawnSize();
    const Vec2 room(Widest, m_pane->Height() - Air);
    m_built->SetScale(Vec3(std::min({room.x / size.x, room.y / size.y, Largest})));
}

/// A piece that has just been set up can neither be set up again nor recycled.
void UI_Item::ShowActions() {
    if (!m_Item) return;
    const bool isMine = m_Item->Owner() == InventoryOwner::Me;
    const auto* box = dynamic_cast<const ILootboxable*>(m_Item.get());
    equipButton->SetActive(isMine && Cast<DecorationItem>(m_Item) && m_Item->AssignedUniqueID == 0 && !IsTaught());
    SalvageButton->SetActive(CanSalvage(*m_Item) && !UIInputControllerBehaviour::DisableSalvage);
    OpenButton->SetActive(box && box->CanOpen());
    gear_line::Show(*m_gearButton, *gearPowerLevel, *m_Item);
}

// --- What can be done with it

bool UI_Item::CanSalvage(const Item& item) {
    const auto* waste = dynamic_cast<const ISalvageable*>(&item);
    if (!waste) return false;
    const bool isFree = item.AssignedUniqueID == 0 && item.Owner() == InventoryOwner::Me;
    return waste->CanSalvage() || (IsGolden(item) && isFree && opens::Recycling.IsReached());
}

void UI_Item::SalvageObject() {
    const auto item = m_Item;
    if (!CanSalvage(*item)) return;
    const auto salvage = [item](EventName close) {
        if (item->IsDeleted || !CanSalvage(*item)) return;
        Bus::TriggerEvent(close);
        dynamic_cast<ISalvageable&>(*item).SalvageObject();
        Bus::TriggerEvent(EventName::UpdateUI);
        Tell(HintStep::TRIGGERRECYLEBUTTON);
    };
    if (!IsGolden(*item)) return salvage(EventName::ScreenCancel);
    AskPlayer(LocaHelper::GetPhrase("SureToRecyclePremium"), [salvage] { salvage(EventName::ScreenCancel_Instant); });
}

/// The booth takes it at once; where something stands already, both are compared.
void UI_Item::OnEquipButtonClick() {
    const auto piece = Cast<DecorationItem>(m_Item);
    const auto booth = Inventory::Instance().OwnBooth();
    if (!piece || !booth) return;
    const auto& slots = booth->Equipment().EquipSlots;
    const auto slot = std::ranges::find(slots, piece->m_slotPosition, &EquippmentSlot::slotPosition);
    const auto worn = slot == slots.end() ? nullptr : slots::ItemIn(*slot);
    const EventArgSpec<Shared<Item>> owner(booth);
    if (!worn)
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI, {owner, EventArgSpec(m_Item)});
    else
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI, {owner, EventArgSpec(m_Item), EventArgSpec(worn)});
}

void UI_Item::OpenObject() {
    const auto box = Cast<LootboxItem>(m_Item);
    if (!box) return;
    AskIfTooMuch(box->GetLootboxResult(), 1, [box] {
        if (box->IsDeleted || !box->CanOpen()) return;
        const bool wasAsked = PanelNavigator::Instance->IsOnTransmissionCooldown();  // the question has just gone
        Bus::TriggerEvent(wasAsked ? EventName::ScreenCancel_Instant : EventName::ScreenCancel);
        box->OpenObject(true);
    });
    Bus::TriggerEvent(EventName::UpdateUI);
}

void UI_Item::ClickOnGear() { gear_line::Open(m_Item, false); }

}  // namespace tundrel
