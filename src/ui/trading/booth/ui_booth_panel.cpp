#include "ui/trading/booth/ui_booth_panel.h"

#include <algorithm>
#include <string>

#include "core/calls.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/better_piece.h"
#include "items/interfaces.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/slots.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/equip_choice.h"
#include "ui/characters/widgets/explain.h"
#include "ui/rooms/view_of_room.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known =
    KnownType<UI_BoothPanel>().Call<&UI_BoothPanel::OnPowerButtonClick>().Call<&UI_BoothPanel::PressonGoldenInfo>();

const PanelEvent<UI_Director> opens(EventName::OpenBoothUI, [](UI_Director& ui, const EventArgs& args) {
    ui.BoothUIPanel->init(args.Value<Shared<BoothTable>>(0));
    if (const auto stall = Booth::GetShowcase()) ShowBesideSheet(*stall, true);
    ui.Open(ui.BoothUIPanel);
});

const PanelExample example("Booth", [] {
    const auto showcase = BaseRoom::Of(Booth::GetShowcase());
    for (const Shared<Character>& who : {Shared<Character>(ExampleAlpaca()), Shared<Character>(ExampleWorker())})
        if (showcase) showcase->SetDynamicToRoom(who, true, Vec3(0), nullptr);
    const auto team = BoothTable::OfPlayer();
    const auto piece = [](const char* type, Rarity rarity) {
        return ItemFactory::Instance->GetFixedDecoItem(type, true, 2, rarity, InventoryOwner::Me);
    };
    team->Booth->EquipItem(piece("Booth Fruit Stand", Rarity::rare));
    piece("Stage Campfire", Rarity::epic);
    piece("AddonMini Parrot", Rarity::uncommon);
    piece("Addon Jukebox", Rarity::rare);
    piece("Addon Cactus", Rarity::common);
    piece("AddonMini Rubber Duck", Rarity::common);
    Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(team)});
});

constexpr ItemFilterType Filters[] = {
    ItemFilterType::AllUnassignedDecoration, ItemFilterType::AllUnassignedBoothDecoration,
    ItemFilterType::AllUnassignedStageDecoration, ItemFilterType::AllUnassignedAddonDecoration,
    ItemFilterType::AllUnassignedMiniAddonDecoration};

}  // namespace

void UI_BoothPanel::Created() {
    for (int i = 0; i < int(FilterButtonBGs.size()); ++i)
        FilterButtonBGs[std::size_t(i)]->OnChange.Add([this, i](bool on) {
            if (on && i != m_tab) ChangeFilter(i);
        });
    for (std::size_t i = 0; i < m_places.size(); ++i) {
        const auto worn = m_places[i]->GetInChildren<UI_PickButton>(true);
        worn->button().OnClick.Add(
            [this, worn] { EquipChoice::ShowWorn(Shared<Item>(m_table->Booth), worn->GetItem()); });
        m_places[i]->Find("Free")->Get<Button>()->OnClick.Add([this, i] { ChangeFilter(int(i) + 1); });
        m_places[i]->Find("Names")->Get<Button>()->OnClick.Add([this, i] { OfferBest(i); });
    }
}

void UI_BoothPanel::Shown() {
    if (!m_table) return;
    Bus::StartListening(EventName::UpdateUI, this, &UI_BoothPanel::UpdateUI);
    Bus::StartListeningGeneric(EventName::UpdateInventoryItem, this, &UI_BoothPanel::UpdateElement);
    UpdateUI();
    ShowHud(false);
}

void UI_BoothPanel::Hidden() {
    Bus::StopListening(EventName::UpdateUI, this, &UI_BoothPanel::UpdateUI);
    Bus::StopListeningGeneric(EventName::UpdateInventoryItem, this, &UI_BoothPanel::UpdateElement);
    Tell(Trigger::ClOSEBOOTHUI);
}

void UI_BoothPanel::init(const Shared<BoothTable>& table) {
    m_table = table;
    m_tab = 0;
    m_currentPower = 0;
    if (!IsMine()) Fill();  // a rival's things are gone as soon as the bill is covered
}

void UI_BoothPanel::UpdateUI() {
    if (!IsMine()) return;
    Fill();
    Bus::TriggerEvent(EventName::UpdateBoothUI);
}

void UI_BoothPanel::Fill() {
    if (!m_table->Booth) return;
    m_drawer->SetActive(IsMine());
    ShowSlots();
    Bus::TriggerEventGeneric(EventName::SpawnBooth,
                             {EventArgSpec(m_table, {.valueBool = IsMine() && m_table->Booth->IsGolden()})});
    ShowStats();
    setTradingPowerText();
    FillList();
}

void UI_BoothPanel::UpdateElement(const EventArgs& args) {
    if (auto* stored = dynamic_cast<IStoreable*>(args.Value<Shared<Item>>(0).get())) stored->SetNewState(false, true);
    UpdateUI();
}

// --- The booth

void UI_BoothPanel::ShowSlots() {
    const auto& slots = m_table->Booth->Equipment().EquipSlots;
    for (std::size_t i = 0; i < m_places.size(); ++i) {
        m_places[i]->SetActive(i < slots.size());
        if (i < slots.size()) ShowPlace(*m_places[i], slots[i]);
    }
}

/// What "+46" is about; without any, all that would fit.
void UI_BoothPanel::OfferBest(std::size_t place) {
    if (IsTaught() || !IsMine()) return;
    const auto best = BetterPiece::For(*m_table->Booth, m_table->Booth->Equipment().EquipSlots.at(place));
    best.gain > 0 ? OnItemButtonClick(best.piece) : ChangeFilter(int(place) + 1);
}

void UI_BoothPanel::ShowPlace(Object& place, const EquippmentSlot& slot) {
    constexpr auto Moss = Color::Hex(0x5D8546), Chestnut = Color::Hex(0x8F573B);
    const auto piece = slots::ItemIn(slot);
    const int gain = IsMine() ? BetterPiece::For(*m_table->Booth, slot).Rise(*m_table->Booth) : 0;
    const auto worn = place.GetInChildren<UI_PickButton>(true);
    worn->object().SetActive(piece != nullptr);
    if (piece) worn->SetIcon(piece);
    place.Find("Free")->SetActive(!piece);
    place.Find("FreeEdge")->SetActive(!piece);
    place.Find("Gain")->SetActive(IsMine());
    place.Find("GainUp")->SetActive(gain > 0);
    place.Find("IsBest")->SetActive(gain <= 0 && piece);
    const auto words = place.Find("Gain")->Find("Words")->Get<Text>();
    words->SetColor(gain > 0 ? Moss : Chestnut);
    const bool isLittle = slot.slotPosition == SlotPosition::MiniAddon;
    words->SetText(gain > 0   ? "+" + BaseRessourcesManager::RessourceFormating(gain)
                   : piece    ? LocaHelper::GetSingleWord("BestOne")
                   : isLittle ? LocaHelper::GetPhrase("ParrotAsks")
                              : LocaHelper::GetSingleWord("Empty"));
}

/// How much guests like it stands above the others.
void UI_BoothPanel::ShowStats() {
    auto stats = CombatStatContainer::GetSortedCombatStats(m_table->Booth->GetEquippedCombatStats());
    const auto liked = std::ranges::find(stats, StatType::BaseAttraction, &CombatStat::Key);
    m_likedText->SetText(BaseRessourcesManager::RessourceFormating(liked == stats.end() ? 0 : int(liked->Value)));
    if (liked != stats.end()) stats.erase(liked);
    m_stats->object().SetActive(!stats.empty());
    m_stats->Show(stats);
}

void UI_BoothPanel::setTradingPowerText() {
    const int power = GetTradingPower(*m_table->Booth);
    if (m_currentPower != 0 && m_currentPower < power)
        Tween::Sequence()
            .Append(Tween::Scale(m_powerButton->object(), 1.2f, 0.12f))
            .Append(Tween::Scale(m_powerButton->object(), 1, 0.2f));
    m_currentPower = power;
    m_powerText->SetText(BaseRessourcesManager::RessourceFormating(power));
}

void UI_BoothPanel::OnPowerButtonClick() { ExplainPower(*m_powerButton->object().Get<Rect>()); }

void UI_BoothPanel::PressonGoldenInfo() {
    Explain(*GoldenInfo->Get<Rect>(), LocaHelper::GetSingleWord("GoldenShine"),
            LocaHelper::GetPhrase("GoldenShineDescription"));
}

// --- What could stand there

void UI_BoothPanel::ChangeFilter(int tab) {
    if (IsTaught() || !IsMine()) return;
    if (tab >= 0 && tab < int(std::size(Filters))) m_tab = tab;
    FillList();
}

void UI_BoothPanel::FillList() {
    if (!IsMine()) return inventoryPanel->Clear();
    FilterButtonBGs.at(std::size_t(m_tab))->SetOn(true);
    inventoryPanel->Init(
        Filters[m_tab], [this](const Shared<Item>& item) { OnItemButtonClick(item); }, true,
        &m_table->Booth->Equipment());
}

void UI_BoothPanel::OnItemButtonClick(const Shared<Item>& item) {
    const auto piece = Cast<DecorationItem>(item);
    const auto cell = inventoryPanel->ButtonOf(*item);
    const int place = cell ? cell->selectIndex : 0;
    Shared<Item> worn;
    for (const auto& slot : m_table->Booth->Equipment().EquipSlots)
        if (piece && slot.slotPosition == piece->m_slotPosition && !worn) worn = slots::ItemIn(slot);
    const Shared<Item> booth = m_table->Booth;
    if (worn)
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI,
                                 {EventArgSpec(booth), EventArgSpec(item), EventArgSpec(worn)});
    else
        Bus::TriggerEventGeneric(EventName::OpenEquipItemUI, {EventArgSpec(booth), EventArgSpec(item)});
    TellHint(worn ? -place : place);
    TellLesson(worn ? -place : place);
    Tell(Trigger::TRIGGERBOOTHCLICKONDECO);
}

}  // namespace tundrel
