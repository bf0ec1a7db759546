/*
 * Lets a designer add an alpaca, a worker, a ware or a decoration to the line-up in the editor, or
 * change the market's settings. The ToolOpen event brings a row and a kind, which the window keeps
 * until it is closed; it shows the panel for that kind, and CloseWindow takes the new element from
 * this panel and gives it to the editor. The market panel works otherwise: ChangedValue writes
 * each change into the mission at once, so closing has nothing to add.
 */
#include "tools/tool_add_window.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "core/event_bus.h"
#include "data/trends.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "tools/line_up_rules.h"
#include "tools/tool_booth_setting_creator.h"
#include "tools/tool_scene.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<Tool_AlpacaAddUI> knownAlpaca;
const KnownType<Tool_WorkerAddUI> knownWorker;
const KnownType<Tool_ProductAddUI> knownProduct;
const auto knownMission = KnownType<Tool_MissionUI>().Call<&Tool_MissionUI::PickValuesFromExel>();
const auto known = KnownType<Tool_AddWindow>().Call<&Tool_AddWindow::CloseWindow>().Call<&Tool_AddWindow::Cancel>();

// The position in this list is cast to Rarity, so the order has to follow that enum.
const std::vector<std::string> Rarities{"common", "uncommon", "rare", "epic", "legendary"};

Tool_BoothSettingCreator& Editor() { return *Tool_BoothSettingCreator::Instance; }

std::vector<std::string> Products() { return Inventory::Instance().GetAllTypesByCategory("products"); }

// An empty list gives an empty name, which AddPiece refuses later on.
std::string ChosenIn(const Dropdown& list) {
    return list.Options().empty() ? "" : list.Options().at(std::size_t(list.Value()));
}

}  // namespace

// --- Somebody new

void Tool_AlpacaAddUI::Created() {
    std::vector<std::string> abilities;
    // The list starts with -1, so an id is always its position minus 1: position 0 is no ability,
    // position 20 is id 19.
    for (int id = -1; id < 20; ++id) abilities.push_back(std::to_string(id));
    InputSpecialAbility->SetOptions(std::move(abilities));
    InputRarity->SetOptions(Rarities);
    InputSpecialAbility->OnChange.Add(*this, [this](int) { OnValueChange(); });
    InputLevel->OnChange.Add(*this, [this] { OnValueChange(); });
}

void Tool_AlpacaAddUI::Shown() {
    InputLevel->SetValue(1);
    // Called directly, so that the text fits whether or not setting the level reports a change.
    OnValueChange();
}

void Tool_AlpacaAddUI::OnValueChange() {
    const int id = InputSpecialAbility->Value() - 1;
    if (id < 0) return AbilityText->SetText("no Ability");
    // This is a copy, so filling in the numbers for the chosen level leaves the table's entry as
    // it is.
    auto effect = GamedataHandler::GetEffectData(id);
    Alpaca::SetEffectData(uint(InputLevel->Value()), effect);
    AbilityText->SetText(effect.Description);
}

EquippableSpawnElement Tool_AlpacaAddUI::GetSpawnElement() const {
    EquippableSpawnElement alpaca;
    alpaca.TradingElementType = TradingElementType::Alpaca;
    alpaca.ItemLevel = uint(InputLevel->Value());
    alpaca.Rarity = Rarity(InputRarity->Value());
    alpaca.SpecialAbility = InputSpecialAbility->Value() - 1;
    alpaca.Name = InputViewName->GetText();
    alpaca.TypeName = Alpaca::ADAULT_KEY;
    return alpaca;
}

void Tool_WorkerAddUI::Shown() { InputLevel->SetValue(1); }

EquippableSpawnElement Tool_WorkerAddUI::GetSpawnElement() const {
    EquippableSpawnElement worker;
    worker.TradingElementType = TradingElementType::Worker;
    worker.ItemLevel = uint(InputLevel->Value());
    worker.Name = InputViewName->GetText();
    worker.Reynholm = m_reynholm->IsOn();
    worker.TypeName = Worker::WORKER;
    return worker;
}

// --- Something new

void Tool_ProductAddUI::Created() {
    InputRarity->SetOptions(Rarities);
    // Only the panel for decorations has a choice of areas; the one for wares must not touch that
    // list.
    if (!m_isDecoration) return;
    // With "All" in front, the position is the area's number, and 0 is what FreeDecorations takes
    // for all areas.
    std::vector<std::string> areas{"All"};
    for (int biom = 1; biom <= GamedataHandler::MAX_BIOM; ++biom) areas.push_back("BIOM" + std::to_string(biom));
    BiomPreselection->SetOptions(std::move(areas));
    BiomPreselection->OnChange.Add(*this, [this](int) { SelectItemOptions(); });
}

void Tool_ProductAddUI::Shown() {
    InputLevel->SetValue(1);
    SelectItemOptions();
}

void Tool_ProductAddUI::SelectItemOptions() {
    // Back to the first entry before the options change: an old position could lie beyond the end
    // of a shorter list, and ChosenIn would then throw.
    InputTypeName->SetValue(0);
    // What is free depends on the booth as it is now, so the list is made anew each time the panel
    // is shown.
    InputTypeName->SetOptions(m_isDecoration ? FreeDecorations(Editor().LineUp(), BiomPreselection->Value())
                                             : Products());
}

// No stats are set here; Settle adds what the type fixes when the piece is given to its member.
SpawnElement Tool_ProductAddUI::GetSpawnElement() const {
    SpawnElement piece;
    piece.TradingElementType = m_isDecoration ? TradingElementType::Deco : TradingElementType::Wares;
    piece.ItemLevel = uint(InputLevel->Value());
    piece.Rarity = Rarity(InputRarity->Value());
    piece.TypeName = ChosenIn(*InputTypeName);
    return piece;
}

// --- The market

void Tool_MissionUI::Created() {
    const auto names = std::views::transform(Trends, &Trend::name);
    // The names stand in the order of Trends, and the position is later cast to CustomerTrend, so
    // the two orders have to agree.
    InputCustomerTrend->SetOptions({names.begin(), names.end()});
    for (const auto& list : {InputObjectTrend, InputCustomerTrend})
        list->OnChange.Add(*this, [this](int) { ChangedValue(); });
    for (const auto& number : {InputRequiredCustomer, InputHumanHealth, InputEnemyLevel})
        number->OnChange.Add(*this, [this] { ChangedValue(); });
    // The name is taken over when writing ends, not with each letter.
    InputMissionName->OnEnd.Add(*this, [this](const std::string&) { ChangedValue(); });
}

void Tool_MissionUI::Shown() {
    const auto& mission = Editor().Mission();
    auto products = Products();
    const auto trend = std::ranges::find(products, mission.objectTrend);
    // One is added for the empty entry that is put in front below: the second product gets place
    // 2, and an unknown or empty trend gets 0. This has to be worked out before the insert, which
    // makes the iterator invalid.
    const int place = trend == products.end() ? 0 : int(trend - products.begin()) + 1;
    products.insert(products.begin(), "");
    // While this is set, ChangedValue returns at once. Otherwise the first control to report a
    // change would write the others, still holding old values, into the mission.
    m_isFilling = true;
    InputMissionName->SetText(mission.MissionName);
    InputMissionTime->SetText("Mission Time: " + std::to_string(TradingSequence::Time));
    InputObjectTrend->SetOptions(std::move(products));
    InputObjectTrend->SetValue(place);
    InputCustomerTrend->SetValue(int(mission.customerTrend));
    InputRequiredCustomer->SetValue(mission.RequiredCustomer);
    InputHumanHealth->SetValue(mission.HumanHealth);
    InputEnemyLevel->SetValue(int(mission.EnemyLevel));
    m_isFilling = false;
}

void Tool_MissionUI::ChangedValue() {
    if (m_isFilling) return;
    auto& mission = Editor().Mission();
    const auto trend = CustomerTrend(InputCustomerTrend->Value());
    // Checked before any field is written, so a refused choice leaves the mission as it was, and
    // the control goes back to the mission's trend.
    if (trend == CustomerTrend::Boss && mission.spawnSets.specialSpawns.empty()) {
        ToolScene::Refuse("No boss comes to this market, and without him it would never open.");
        return InputCustomerTrend->SetValue(int(mission.customerTrend));
    }
    mission.MissionName = InputMissionName->GetText();
    mission.objectTrend = ChosenIn(*InputObjectTrend);
    mission.customerTrend = trend;
    mission.RequiredCustomer = InputRequiredCustomer->Value();
    mission.HumanHealth = InputHumanHealth->Value();
    mission.EnemyLevel = uint(InputEnemyLevel->Value());
    Editor().Changed(false);
}

void Tool_MissionUI::PickValuesFromExel() {
    const auto& editor = Editor();
    // The editor counts area and mission from 0, the table from 1.
    const auto& row =
        GamedataHandler::GetTradingMissionInfoData(uint(editor.BiomIndex) + 1, uint(editor.SelectedMissionIndex) + 1);
    const auto products = Products();
    const auto trend = std::ranges::find(products, row.ObjectTrend);
    m_isFilling = true;
    InputMissionName->SetText(row.MissionName);
    // A trend that is no known product leaves the present choice. The enemy level is not taken
    // from the table either.
    if (trend != products.end()) InputObjectTrend->SetValue(int(trend - products.begin()) + 1);
    InputCustomerTrend->SetValue(int(row.customerTrend));
    InputRequiredCustomer->SetValue(int(row.RequiredCustomer));
    InputHumanHealth->SetValue(int(row.HumanHealth));
    m_isFilling = false;
    // Called once after the filling, so all values reach the mission together and the check for a
    // boss applies to them too.
    ChangedValue();
}

// --- The window

void Tool_AddWindow::Created() { Bus::StartIdValueListening(EventName::ToolOpen, this, &Tool_AddWindow::OpenWindow); }

void Tool_AddWindow::OpenWindow(int ID, int Value) {
    RowID = ID;
    tradingElementType = TradingElementType(Value);
    const std::pair<Component*, TradingElementType> panels[] = {{m_productAdd.Get(), TradingElementType::Wares},
                                                                {m_decoAdd.Get(), TradingElementType::Deco},
                                                                {m_workerAdd.Get(), TradingElementType::Worker},
                                                                {m_alpacaAdd.Get(), TradingElementType::Alpaca},
                                                                {m_missionSettings.Get(), TradingElementType::Booth}};
    // At most one panel is active. The market's settings come under Booth, and a kind without a
    // panel leaves all of them hidden.
    for (const auto& [panel, type] : panels) panel->object().SetActive(type == tradingElementType);
    m_window->SetActive(true);
}

// Adds nothing, but does not take back what the market panel has already written.
void Tool_AddWindow::Cancel() { m_window->SetActive(false); }

void Tool_AddWindow::CloseWindow() {
    // This has to come before the panel is read, so that a text still being typed is complete in
    // the new element.
    m_window->SetActive(false);  // ends what is being written
    switch (tradingElementType) {
        case TradingElementType::Wares:
            return AddPiece(m_productAdd->GetSpawnElement());
        case TradingElementType::Deco:
            return AddPiece(m_decoAdd->GetSpawnElement());
        case TradingElementType::Worker:
            return Editor().AddElement(m_workerAdd->GetSpawnElement());
        case TradingElementType::Alpaca:
            return Editor().AddElement(m_alpacaAdd->GetSpawnElement());
        default:
            return;
    }
}

void Tool_AddWindow::AddPiece(SpawnElement piece) const {
    // Looked up by its row only now, since the line-up may have changed while the window was open.
    auto* member = Editor().Member(RowID);
    if (!member) return ToolScene::Refuse("Whom it was meant for is not in this team any more.");
    if (piece.TypeName.empty()) return ToolScene::Refuse("Nothing was chosen.");
    // Brings rarity, level and stats in line with the type before the piece is attached; a ware,
    // for example, gets its crafted stats here.
    Settle(piece);
    member->equipedSpawnElements.push_back(std::move(piece));
    Editor().Changed(true);
}

}  // namespace tundrel
