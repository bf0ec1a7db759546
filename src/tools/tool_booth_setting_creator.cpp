/*
 * Keeps one draft for each area and market that was looked at and shows the draft picked by
 * BiomIndex and SelectedMissionIndex. InitWindow brings both indices into range first, then
 * redraws the list of markets and the team. Edits go into LineUp() and end in Changed, which
 * completes the members, marks the draft and lets ShowTeam refresh rows, sheet and totals. The
 * pictures rest on m_things, objects built from the draft and held in the inventory under the
 * owner TradingObjects; they are cleared before each rebuild and when the window hides. Save
 * carries a draft to the sources first and to the loaded missions after that.
 */
#include "tools/tool_booth_setting_creator.h"

#include <algorithm>

#include "core/event_bus.h"
#include "data/trends.h"
#include "engine/scene/type.h"
#include "engine/ui/image.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "tools/line_up_rules.h"
#include "tools/mission_sources.h"
#include "tools/tool_booth_section_element.h"
#include "tools/tool_scene.h"
#include "trading/data/trading_loading_manager.h"
#include "ui/trading/team_portrait.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<Tool_BoothSettingCreator>()
                       .Call<&Tool_BoothSettingCreator::SwitchToLeft>()
                       .Call<&Tool_BoothSettingCreator::SwitchToRight>()
                       .Call<&Tool_BoothSettingCreator::PickLess>()
                       .Call<&Tool_BoothSettingCreator::PickMore>()
                       .Call<&Tool_BoothSettingCreator::OpenSettings>()
                       .Call<&Tool_BoothSettingCreator::AddAlpacaButton>()
                       .Call<&Tool_BoothSettingCreator::AddWorkerButton>()
                       .Call<&Tool_BoothSettingCreator::Save>();

constexpr Color Chosen = Color::Hex(0xC8DCA0), Plain = Color::Hex(0xFFF9EE);

// Indices count from 0, the shown numbers from 1: area 0 and market 2 read "1-3".
std::string NumberOf(int biom, int mission) { return std::to_string(biom + 1) + "-" + std::to_string(mission + 1); }

// The id -1 stands for no row: what is asked for is a new member, not a piece for one that is
// there.
void AskFor(TradingElementType type) { Bus::TriggerIdValueEvent(EventName::ToolOpen, -1, int(type)); }

}  // namespace

void Tool_BoothSettingCreator::Created() {
    Instance = this;
    // A change of 0 keeps the step but writes its text for the first time.
    ChangeMultiplierPick(0);
}

void Tool_BoothSettingCreator::Shown() { InitWindow(); }
void Tool_BoothSettingCreator::Hidden() { ClearThings(); }

// --- Which market

Tool_BoothSettingCreator::Draft& Tool_BoothSettingCreator::CurrentDraft() {
    // try_emplace makes an empty draft only if the market has none, so earlier edits survive a
    // switch to another market and back. A new draft is a copy of the loaded mission, which stays
    // untouched until Save. What Complete does to it here does not count as a change. References
    // to a draft stay valid when others are added, as std::map does not move its entries.
    const auto [draft, isNew] = m_drafts.try_emplace({BiomIndex, SelectedMissionIndex});
    if (isNew) {
        draft->second.mission = *TradingLoadingManager::Mission(BiomIndex, SelectedMissionIndex);
        Complete(draft->second.mission.EnemyTraidingSet.spawnElements);
    }
    return draft->second;
}

TradingSequence& Tool_BoothSettingCreator::Mission() { return CurrentDraft().mission; }

void Tool_BoothSettingCreator::SwitchBiom(int by) {
    // The index may leave the range by one for a moment; InitWindow clamps it. MoveTo comes last
    // because the market index may be clamped there too.
    BiomIndex += by;
    m_chosenRow = 0;
    InitWindow();
    m_missions->MoveTo(SelectedMissionIndex);
}

void Tool_BoothSettingCreator::ChangeMissionIndex(int changedIndex) {
    SelectedMissionIndex = changedIndex;
    m_chosenRow = 0;
    InitWindow();
}

void Tool_BoothSettingCreator::InitWindow() {
    const auto& bioms = TradingLoadingManager::TradingBioms();
    // The area comes first, since it sets the limit for the market: with index 7 chosen, an area
    // of 5 markets gives index 4. There must be at least one area, and one market in it, as
    // std::clamp needs an upper bound that is not below the lower one.
    BiomIndex = std::clamp(BiomIndex, 0, int(bioms.size()) - 1);
    const auto& biom = bioms.at(std::size_t(BiomIndex));
    SelectedMissionIndex = std::clamp(SelectedMissionIndex, 0, int(biom.tradingLevel.size()) - 1);
    PickedBiom->SetText(biom.BiomName);
    UpdateSwitchButton();
    ShowMissions();
    ShowTeam(true);
}

void Tool_BoothSettingCreator::UpdateSwitchButton() {
    LeftButton->SetInteractable(BiomIndex > 0);
    RightButton->SetInteractable(BiomIndex + 1 < int(TradingLoadingManager::TradingBioms().size()));
}

void Tool_BoothSettingCreator::ShowMissions() {
    // Reads area, selection and drafts when it runs, not when it is made, so the function handed
    // over by the first Fill serves the other areas too. It looks drafts up with find, because
    // CurrentDraft would create one.
    const auto fill = [this](RecyclingList& list, int index) {
        const auto row = list.NewRow("Mission");
        const auto draft = m_drafts.find({BiomIndex, index});
        const bool isChanged = draft != m_drafts.end() && draft->second.isChanged;
        const auto mission = TradingLoadingManager::Mission(BiomIndex, index);
        const std::string number = "\n(" + NumberOf(BiomIndex, index) + ")";
        row->Find("ButtonText")->Get<Text>()->SetText(mission->MissionName + number + (isChanged ? " not saved" : ""));
        row->Get<Image>()->SetColor(index == SelectedMissionIndex ? Chosen : Plain);
        const auto button = row->Get<Button>();
        // A row that is used again may still carry the handler of its former index; without this a
        // click would also choose that market.
        button->OnClick.RemoveAll();
        button->OnClick.Add(*this, [this, index] { ChangeMissionIndex(index); });
        return row;
    };
    const int count = int(TradingLoadingManager::TradingBioms().at(std::size_t(BiomIndex)).tradingLevel.size());
    if (m_missions->Count() == 0)
        m_missions->Fill(count, fill);
    else
        m_missions->SetCount(count);
}

void Tool_BoothSettingCreator::ShowMission() {
    const auto& mission = Mission();
    MissionName->SetText("Mission Name:" + mission.MissionName);
    ObjectTrend->SetText("Object Trend:" + (mission.objectTrend.empty() ? "No Trend" : mission.objectTrend));
    CustomerTrend->SetText(std::string("Customer Trend:") + Trend::Of(mission.customerTrend).name);
    RequiredCustomer->SetText("Requ Customer:" + std::to_string(mission.RequiredCustomer));
    MissionTime->SetText("Mission Time:" + std::to_string(TradingSequence::Time));
    HumanHealth->SetText("Human Health:" + std::to_string(mission.HumanHealth));
    EnemyLevel->SetText("Enemy Level:" + std::to_string(mission.EnemyLevel));
}

void Tool_BoothSettingCreator::Save() {
    auto& draft = CurrentDraft();
    const std::string number = NumberOf(BiomIndex, SelectedMissionIndex);
    if (!draft.isChanged) return ToolScene::Say("Nothing has changed at market " + number + ".");
    // The order matters: if Write throws, the loaded mission is unchanged and the draft is still
    // marked, so nothing is lost and Save can be pressed again.
    try {
        MissionSources::Write(BiomIndex, SelectedMissionIndex, draft.mission);
    } catch (const std::exception& error) {
        return ToolScene::Refuse("Market " + number + " is not saved: " + error.what());
    }
    *TradingLoadingManager::Mission(BiomIndex, SelectedMissionIndex) = draft.mission;
    draft.isChanged = false;
    // Takes "not saved" off the row in the list and updates the Save button.
    InitWindow();
    ToolScene::Say("Market " + number + " is saved. ./test 'MatchBalance*' tells the player's chances.");
}

std::string Tool_BoothSettingCreator::Unsaved() const {
    std::string markets;
    for (const auto& [place, draft] : m_drafts)
        if (draft.isChanged) markets += (markets.empty() ? "" : " ") + NumberOf(place.first, place.second);
    return markets;
}

// --- Who stands there

EquippableSpawnElement* Tool_BoothSettingCreator::Member(int rowID) {
    auto& lineUp = LineUp();
    return rowID < 0 || rowID >= int(lineUp.size()) ? nullptr : &lineUp[std::size_t(rowID)];
}

void Tool_BoothSettingCreator::OpenSettings() { AskFor(TradingElementType::Booth); }
void Tool_BoothSettingCreator::AddAlpacaButton() { AskFor(TradingElementType::Alpaca); }
void Tool_BoothSettingCreator::AddWorkerButton() { AskFor(TradingElementType::Worker); }

void Tool_BoothSettingCreator::AddElement(EquippableSpawnElement member) {
    LineUp().push_back(std::move(member));
    // The new member is chosen before Changed, so that the redraw opens its sheet.
    m_chosenRow = int(LineUp().size()) - 1;
    Changed(true);
}

void Tool_BoothSettingCreator::RemoveElement(int rowID) {
    if (!Member(rowID)) return;
    // Members behind the removed one move up a row, so row numbers held elsewhere are out of date
    // after this.
    LineUp().erase(LineUp().begin() + rowID);
    m_chosenRow = 0;
    Changed(true);
}

void Tool_BoothSettingCreator::ChooseRow(int rowID) {
    m_chosenRow = rowID;
    ShowRows();
    // The things of the team still fit, so nothing is rebuilt; the sheet alone needs its pictures
    // drawn, as it now shows another member.
    m_sheet->InitBoothElement(m_chosenRow, true);
}

// Pass true whenever members are added, removed or change places: ThingOf finds things by
// position, and only a repaint brings m_things in line again.
void Tool_BoothSettingCreator::Changed(bool isSeen) {
    Complete(LineUp());
    // The exchange gives the old mark, so the list of markets is redrawn just once, when the first
    // change makes "not saved" appear.
    if (!std::exchange(CurrentDraft().isChanged, true)) ShowMissions();
    ShowTeam(isSeen);
}

void Tool_BoothSettingCreator::ShowTeam(bool isPaintedAnew) {
    // Needs a line-up with at least one member, or the upper bound would be -1.
    m_chosenRow = std::clamp(m_chosenRow, 0, int(LineUp().size()) - 1);
    if (isPaintedAnew) {
        // The things must be there before faces and sheet are drawn, as both ask ThingOf for them.
        // ShowRows has to precede ShowFaces, which walks the rows.
        ClearThings();
        m_things = GetBoothTable(Mission().EnemyTraidingSet, InventoryOwner::TradingObjects);
        m_things.InventoryOwner = InventoryOwner::TradingObjects;
    }
    ShowMission();
    ShowRows();
    if (isPaintedAnew) ShowFaces();
    m_sheet->InitBoothElement(m_chosenRow, isPaintedAnew);
    UpdateStats();
}

void Tool_BoothSettingCreator::ShowRows() {
    const auto& lineUp = LineUp();
    // Rows are taken off and added only at the end, so the rowID caught in a click handler stays
    // equal to the row's position. When 5 members become 3, rows 4 and 3 go and 0 to 2 keep their
    // handlers.
    for (; m_rows.size() > lineUp.size(); m_rows.pop_back()) m_rows.back()->Destroy();
    while (m_rows.size() < lineUp.size()) {
        const int rowID = int(m_rows.size());
        auto& row = m_row->Copy(m_row->Parent());
        row.SetName("Row" + std::to_string(rowID));
        row.SetActive(true);
        row.Get<Button>()->OnClick.Add(*this, [this, rowID] { ChooseRow(rowID); });
        m_rows.push_back(&row);
    }
    for (int i = 0; i < int(lineUp.size()); ++i) {
        const auto& member = lineUp[std::size_t(i)];
        auto& row = *m_rows[std::size_t(i)];
        const bool isBooth = member.TradingElementType == TradingElementType::Booth;
        row.Get<Image>()->SetColor(i == m_chosenRow ? Chosen : Plain);
        row.Find("Who")->Get<Text>()->SetText(member.Name.empty() ? member.TypeName : member.Name);
        row.Find("Level")->Get<Text>()->SetText(isBooth ? "" : "Lvl " + std::to_string(member.ItemLevel));
        row.Find("Power")->Get<Text>()->SetText(std::to_string(PowerOf(member)));
        row.Find("Stall")->SetActive(isBooth);
    }
}

/// A face that comes late may belong to a team that has gone.
void Tool_BoothSettingCreator::ShowFaces() {
    for (int i = 0; i < int(m_rows.size()); ++i) {
        const auto who = ThingOf(i);
        ShowPortrait(*m_rows[std::size_t(i)]->Find("Face")->Get<RawImage>(), who,
                     [this, i, who] { return i < int(LineUp().size()) && ThingOf(i) == who; });
    }
}

void Tool_BoothSettingCreator::UpdateStats() {
    const auto totals = TotalsOf(Mission().EnemyTraidingSet);
    PowerText->SetText("Power : " + std::to_string(totals.Power));
    TrendEntertainment->SetText("Ent : " + std::to_string(totals.Entertainment));
    TrendPrestige->SetText("Pre : " + std::to_string(totals.Prestige));
    TrendEco->SetText("Eco : " + std::to_string(totals.Conscious));
    GSText->SetText("GS : " + std::to_string(totals.GearScore));
    SaveButton->SetNotYet(!CurrentDraft().isChanged);
}

void Tool_BoothSettingCreator::ChangeMultiplierPick(int change) {
    // Moves along the table of steps and stops at its ends: from index 3 one press goes from x5 to
    // x10, and at index 9 it stays x1000.
    pickMultiIndex = std::clamp(pickMultiIndex + change, 0, int(std::size(pickMultiValues)) - 1);
    pickMultiText->SetText("Pick Multiplier x" + std::to_string(GetPickMulti()));
}

// --- Pictures

void Tool_BoothSettingCreator::ClearThings() {
    m_things = {};
    auto& inventory = Inventory::Instance();
    // Removes whatever has this owner, including the things that item icons are drawn from.
    // Nothing that should outlive a repaint may be stored under it.
    for (const auto& item : inventory.GetItemsByOwner(InventoryOwner::TradingObjects)) inventory.Remove(item);
}

Shared<Item> Tool_BoothSettingCreator::ThingOf(int rowID) {
    const auto& lineUp = LineUp();
    const auto type = lineUp.at(std::size_t(rowID)).TradingElementType;
    // Things are kept in one list per type, so the place in the list is the number of members of
    // that type in the rows above. For booth, worker, alpaca, worker, row 3 has one worker before
    // it and gets Worker.at(1). This relies on both lists following the order of the line-up.
    const auto before = std::size_t(std::count_if(lineUp.begin(), lineUp.begin() + rowID, [type](const auto& member) {
        return member.TradingElementType == type;
    }));
    if (type == TradingElementType::Worker) return m_things.Worker.at(before);
    if (type == TradingElementType::Alpaca) return m_things.Alpacas.at(before);
    return nullptr;
}

}  // namespace tundrel
