/*
 * Lets the player choose who takes a place at the market, and carries the exchange out. The
 * opening event leads to init for a member or initEmpty for a free place; both set m_member and
 * then pass through ShowWhose, which fills the question, the trend, the list and the booth. A tap
 * on a row calls swapEntity, which moves the people, saves the inventory and starts again at init
 * with the newcomer. A null m_member means a free place throughout, so it must be right before
 * ShowWhose runs.
 */
#include "ui/trading/booth/ui_booth_entity_swap_panel.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/trends.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "scenes/views/item_ui_element.h"
#include "ui/characters/widgets/where_is.h"
#include "ui/trading/team_portrait.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const KnownType<BoothSwapEntity> row("BoothSwapEntity");
const KnownType<UI_BoothEntitySwapPanel> known("UI_BoothEntitySwapPanel");

// The kind of the first argument decides: an item is the member to be replaced, otherwise its
// number is the kind wanted for a free place. The panel is filled before it opens; while it is
// inactive ShowBooth draws nothing, and Shown makes up for it.
const PanelEvent<UI_Director> opens(EventName::OpenEntitySwapUI, [](UI_Director& ui, const EventArgs& args) {
    if (args.Holds<Shared<Item>>(0))
        ui.BoothEntitySwapPanel->init(Cast<Character>(args.Value<Shared<Item>>(0)));
    else
        ui.BoothEntitySwapPanel->initEmpty(UI_BoothEntitySwapPanel::EntityType(args[0].valueInt));
    ui.Open(ui.BoothEntitySwapPanel);
    Tell(HintStep::TRIGGERSWAPENTITIELIST);
});

// Hands the alpacas of the Init owner to the player first, so that there is somebody to choose
// from. With nobody in the booth it opens a free place instead of the first member's.
const PanelExample example("BoothEntitySwap", [] {
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Init))
        alpaca->ChangeOwner(InventoryOwner::Me, false);
    Bus::TriggerEvent(EventName::OpenBoothShowCaseUI);
    PanelExample::Then([] {
        const auto team = Booth::GetBoothAlpaca();
        if (team.empty()) return Bus::TriggerEventGeneric(EventName::OpenEntitySwapUI, {EventArg{.valueInt = 0}});
        Bus::TriggerEventGeneric(EventName::OpenEntitySwapUI, {EventArgSpec(Shared<Item>(team.front()))});
    });
});

// The pointer cast gives null for a worker, who then goes through the cast by reference. That one
// throws std::bad_cast for a character who is neither.
int CombatLevel(const Character& who) {
    const auto* alpaca = dynamic_cast<const Alpaca*>(&who);
    return alpaca ? alpaca->SkillLevel().CombatLevel : dynamic_cast<const Worker&>(who).SkillLevel().CombatLevel;
}

// Whoever has no mesh on the farm counts as standing at the origin.
Vec3 PlaceOf(const Character& who) { return who.SpawnedMesh ? who.SpawnedMesh->WorldPosition() : Vec3(0); }

void Leave(BaseRoom& room, const Shared<Character>& who) {
    room.RemoveFromRoom(*who);
    room.ExitRoom(who);
    who->SetRoomIndex(-1);
}

/// Who waits at the gate has no place to give in return: the other one goes for a walk.
void Exchange(const Shared<Character>& newcomer, const Shared<Character>& old, const Shared<Building>& showcase) {
    // Both places are read before anybody moves, because the steps below change them and still
    // need to know where each one came from.
    const auto before = newcomer->GetPlacedBuilding(), booth = old ? old->GetPlacedBuilding() : nullptr;
    const bool waitsAtGate = before && before->ItemTypeName() == "Entrance";
    // The direct exchange: the newcomer is put into the room of the old one, at the spot where he
    // stands.
    if (const auto room = BaseRoom::Of(booth); room && !waitsAtGate) {
        room->SetDynamicToRoom(newcomer, false, PlaceOf(*old), nullptr);
        // Only for a newcomer who came from nowhere, and only if the old one is still booked in
        // the booth after the move, is he taken out here.
        if (!before && old->GetPlacedBuilding() == booth) Leave(*room, old);
        return;
    }
    // Reached when the newcomer waits at the gate, or when there is no old one with a room. A
    // booth here means that old is not null, since it was read from him.
    if (booth) {
        if (const auto room = BaseRoom::Of(booth)) Leave(*room, old);
        Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(old->UniqueID));
    }
    // The showcase must have a room; swapEntity checks that before it calls.
    BaseRoom::Of(showcase)->SetDynamicToRoom(newcomer, false, PlaceOf(*newcomer), nullptr);
}

/// Whose work nobody does now.
void TellOfEmptyRoom(const Building& room) {
    // Rooms that give no message when they are left empty.
    constexpr std::string_view WhereNobodyWorks[] = {"Entrance", "Stable", "Field", "Storage", "BoothShowcase"};
    if (std::ranges::count(WhereNobodyWorks, room.ItemTypeName())) return;
    // Compares addresses, so somebody without a building gives null and doesn't match.
    const auto isThere = [&](const auto& who) { return who->GetPlacedBuilding().get() == &room; };
    const auto& inventory = Inventory::Instance();
    if (std::ranges::any_of(inventory.GetWorker(InventoryOwner::Me), isThere) ||
        std::ranges::any_of(inventory.GetAlpacas(false, InventoryOwner::Me), isThere))
        return;
    TellPlayer(LocaHelper::GetPhrase("NobodyLeftIn", LocaHelper::GetRoomName(room.ItemTypeName())));
}

}  // namespace

// --- One who could come

void BoothSwapEntity::init(const Shared<Character>& candidate, const Shared<Character>& toSwap,
                           UI_BoothEntitySwapPanel& swapPanel) {
    // Must be set before the portrait is asked for, since the question passed along compares with
    // it.
    m_selectedItem = candidate;
    constexpr auto Cocoa = Color::Hex(0x5B3129), Moss = Color::Hex(0x5D8546);
    const int power = GetTradingPower(*candidate);
    // For a free place there is nobody to compare with, so no candidate is marked. Against a
    // member with 120, one with 150 is marked and one with 120 is not.
    const bool isBetter = toSwap && power > GetTradingPower(*toSwap);
    m_entityName->SetText(candidate->Name);
    m_powerText->SetText(BaseRessourcesManager::RessourceFormating(power));
    m_powerText->SetColor(isBetter ? Moss : Cocoa);
    m_better->SetActive(isBetter);
    m_roomName->SetText(WhereIs(*candidate));
    m_swapWord->SetText(LocaHelper::GetSingleWord(toSwap ? "Swap" : "Select"));
    m_skillsDisplayElement->setSkill(SkillsDisplayElement::Skill::Trading, CombatLevel(*candidate));
    ShowPortrait(*m_face, candidate, [this, candidate] { return m_selectedItem == candidate; });
    // A row can be filled again for somebody else; an old handler left here would swap him in as
    // well.
    m_swapButton->OnClick.RemoveAll();
    // Both people are held by value, but the panel only by reference, so it has to outlive the
    // row's handler.
    m_swapButton->OnClick.Add([candidate, toSwap, &swapPanel] { swapPanel.swapEntity(candidate, toSwap); });
}

// --- Whose place it is

void UI_BoothEntitySwapPanel::init(const Shared<Character>& member) {
    // Null for a worker. Exactly one of the three stages is switched on from it, and the kind for
    // the list follows from it as well.
    const auto alpaca = Cast<Alpaca>(member);
    m_member = member;
    m_entityName->SetText(member->Name);
    m_powerText->SetText(BaseRessourcesManager::RessourceFormating(GetTradingPower(*member)));
    m_skillsDisplayElement->setSkill(SkillsDisplayElement::Skill::Trading, CombatLevel(*member));
    m_emptyRenderImage->object().SetActive(false);
    m_alpacaRenderImage->object().SetActive(alpaca != nullptr);
    m_humanRenderImage->object().SetActive(!alpaca);
    if (alpaca)
        m_alpacaRenderImage->SetAlpaca(alpaca);
    else
        m_humanRenderImage->SetHuman(Cast<Worker>(member));
    ShowWhose(alpaca ? EntityType::Alpaca : EntityType::Worker);
}

// The common end of init and initEmpty. The kind is passed in because a free place has no member
// to read it from.
void UI_BoothEntitySwapPanel::ShowWhose(EntityType entityType) {
    m_question->SetText(LocaHelper::GetPhrase(m_member ? "WhoGoesInstead" : "WhoComesAlong"));
    m_questionIcon->SetSprite(entityType == EntityType::Alpaca ? "item-Alpaca" : "item-Worker");
    m_goesNow->SetActive(m_member != nullptr);
    m_facts->SetActive(m_member != nullptr);
    m_noFacts->SetActive(!m_member);
    m_noFacts->Find("Wish")->Get<Text>()->SetText(
        LocaHelper::GetPhrase(entityType == EntityType::Alpaca ? "NoPotato" : "HandsWanted"));
    SetTrend();
    generateEntityList(entityType);
    ShowBooth();
}

/// Those who go already look over the list.
void UI_BoothEntitySwapPanel::ShowBooth() {
    const auto team = BoothTable::OfPlayer();
    // Also skipped without a booth; then the picture drawn last stays.
    if (team->Booth && object().IsActive()) m_booth->Show(*team, team->Booth->IsGolden());
}

void UI_BoothEntitySwapPanel::initEmpty(EntityType entityType) {
    // Cleared first: the question, the trend and the candidates all read it, and a member left
    // over would be treated as the one to replace.
    m_member = nullptr;
    m_entityName->SetText(LocaHelper::GetFeedbackMessageHeader("EmptyProductionSlotInfo"));
    m_alpacaRenderImage->object().SetActive(false);
    m_humanRenderImage->object().SetActive(false);
    m_emptyRenderImage->object().SetActive(true);
    m_emptyRenderImage->SetPet(std::string(Pet::Pet_Dog));
    ShowWhose(entityType);
}

void UI_BoothEntitySwapPanel::SetTrend() {
    const auto alpaca = Cast<Alpaca>(m_member);
    // A worker or a free place falls back on the first trend. Either way the block is seen only if
    // the kind is not NoSpecial.
    const Trend& trend = alpaca ? TrendOf(*alpaca) : Trends[0];
    const bool isShown = trend.kind != CustomerTrend::NoSpecial;
    m_liking->SetActive(isShown);
    if (!isShown) return;
    TrendImage->SetSprite(trend.icon);
    m_trendName->SetText(LocaHelper::GetTrendName(trend.name));
}

std::vector<Shared<Character>> UI_BoothEntitySwapPanel::Candidates(EntityType entityType,
                                                                   const Shared<Character>& member) {
    const auto& inventory = Inventory::Instance();
    // With a member, his own building stands for the showcase; for a free place it is looked up in
    // the inventory.
    const auto showcase = member ? member->GetPlacedBuilding() : inventory.GetFirstItem("BoothShowcase");
    std::vector<Shared<Character>> candidates;
    const auto add = [&](const auto& all) {
        std::ranges::copy_if(all, std::back_inserter(candidates), [&](const auto& one) {
            // Leaves out the member and all who share his building. If A and B are in the booth
            // and C is in a field, asking for A gives only C. Without a known showcase, only the
            // member himself is left out.
            return one != member && (!showcase || one->GetPlacedBuilding() != showcase);
        });
    };
    if (entityType == EntityType::Alpaca)
        add(inventory.GetAlpacasSortedBySortingType(true, InventoryOwner::Me, 0, false));
    else
        add(inventory.GetWorkerSortedBySortingType(InventoryOwner::Me, 0, false));
    return candidates;
}

void UI_BoothEntitySwapPanel::generateEntityList(EntityType entityType) {
    // Kept in a field because the rows are made by index and read from it, also after this method
    // has returned. RowOf relies on the same order.
    m_candidates = Candidates(entityType, m_member);
    m_swapEntityList->Fill(int(m_candidates.size()), [this](RecyclingList& list, int index) {
        const auto row = list.NewRow("Candidate");
        row->Get<BoothSwapEntity>()->init(m_candidates[std::size_t(index)], m_member, *this);
        return row;
    });
}

Ref<Object> UI_BoothEntitySwapPanel::RowOf(const Character* candidate) const {
    // The third candidate gives row 2. Somebody who isn't in the list gives null, and so does an
    // empty list when the first one is asked for, as its beginning is its end.
    const auto place =
        candidate ? std::ranges::find(m_candidates, candidate, &Shared<Character>::get) : m_candidates.begin();
    return place == m_candidates.end() ? nullptr : m_swapEntityList->RowAt(int(place - m_candidates.begin()));
}

void UI_BoothEntitySwapPanel::swapEntity(const Shared<Character>& newcomer, const Shared<Character>& old) {
    auto& inventory = Inventory::Instance();
    const auto showcase = Booth::GetShowcase();
    // Without a room for the showcase nobody is moved and nothing is saved.
    if (!BaseRoom::Of(showcase)) return;
    // Has to be read before the exchange, which changes it; afterwards it tells which room may
    // have lost its last worker.
    const auto before = newcomer->GetPlacedBuilding();
    Exchange(newcomer, old, showcase);
    // Must follow the exchange, or the newcomer would still be counted in his former room.
    // Somebody who came from nowhere left no room behind.
    if (before) TellOfEmptyRoom(*before);
    if (Cast<Alpaca>(newcomer)) BaseRoom::Of(showcase)->SortAlpaca();
    inventory.SaveInventory(false);
    // The newcomer is the member now, so the panel is filled anew round him and the list is made
    // without him.
    init(newcomer);
    Tell(HintStep::TRIGGERSWAPENTITIELELEMENT);
}

void UI_BoothEntitySwapPanel::Hidden() { Bus::TriggerEvent(EventName::DisableDynamicObjectRenderCamera); }

}  // namespace tundrel
