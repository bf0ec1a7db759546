/*
 * Builds the column of buttons for one side of a match: the booth, the members and, on request,
 * free and locked places. Every button is a copy of a hidden template, made by Add and kept in
 * m_buttons until the next Show destroys it. Show therefore has to run before ShowPlaces, which
 * appends to the column. Taps send events or open sheets, and the badges are worked out once,
 * while a button is built.
 */
#include "ui/trading/team_column.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/tell_player.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "trading/booth/trading_element_container.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/trading/booth/ui_booth_entity_swap_panel.h"
#include "ui/trading/team_portrait.h"

namespace tundrel {

using namespace engine;

static const KnownType<TeamColumn> known;

// The buttons are added in the order in which they are to stand: the booth first, then the
// members, with the alpacas before or after the workers depending on m_isRival.
void TeamColumn::Show(const BoothTable& team, bool withBooth) {
    for (const auto& button : m_buttons) button->Destroy();
    m_buttons.clear();
    if (withBooth) AddBooth(team);
    if (m_isRival)
        for (const auto& alpaca : team.Alpacas) AddMember(alpaca);
    for (const auto& worker : team.Worker) AddMember(worker);
    if (!m_isRival)
        for (const auto& alpaca : team.Alpacas) AddMember(alpaca);
}

// Example: with room for 2 alpacas, 2 workers and 5 members, a team of 1 alpaca and 2 workers gets
// one free alpaca place. That makes 3 + 1 + 0 = 4, less than 5, so one locked place follows. A
// team larger than its limits gets no free places, as the differences stop at 0.
void TeamColumn::ShowPlaces(const BoothTable& team, int alpacas, int workers, int members) {
    const int freeAlpacas = std::max(0, alpacas - int(team.Alpacas.size()));
    const int freeWorkers = std::max(0, workers - int(team.Worker.size()));
    const int taken = int(team.Alpacas.size() + team.Worker.size());
    using enum TradingElementContainer::TradingEntityType;
    for (int i = 0; i < freeAlpacas; ++i) AddPlace("item-Alpaca", "EmptyAlpacaTradeShowSlot", int(Alpaca));
    for (int i = 0; i < freeWorkers; ++i) AddPlace("item-Worker", "EmptyEmployeeTradeShowSlot", int(Worker));
    if (taken + freeAlpacas + freeWorkers < members) AddPlace(nullptr, "LockedTradeShowSlot", 0);  // the next one
}

/// Who is asked to choose sees those who could come; without any he hears that somebody is missing.
void TeamColumn::AddPlace(const char* missing, const char* message, int kind) {
    // A null hint picture is what marks a locked place; its kind is then not used.
    Object& place = Add(*m_place, missing ? "FreePlace" : "LockedPlace");
    place.Find("Filled")->SetActive(false);
    place.Find("Free")->SetActive(missing != nullptr);
    place.Find("Locked")->SetActive(!missing);
    if (missing) place.Find("Hint")->Get<Image>()->SetSprite(missing);
    // Candidates are looked up at the tap, not while building, so the answer fits the inventory of
    // that moment. The message is kept as a bare pointer and must outlive the button, as the
    // literals from ShowPlaces do.
    place.Get<Button>()->OnClick.Add([message, kind, isFree = missing != nullptr] {
        using Choice = UI_BoothEntitySwapPanel;
        if (!isFree || Choice::Candidates(Choice::EntityType(kind), nullptr).empty()) return TellInPanel(message);
        Bus::TriggerEventGeneric(EventName::OpenEntitySwapUI, {EventArg{.valueInt = kind}});
    });
}

// Whatever is added here also goes into m_buttons; a copy made elsewhere would survive the next
// Show.
Object& TeamColumn::Add(const Object& original, const char* name) {
    Object& button = original.Copy(&object());
    button.SetName(name);
    button.SetActive(true);
    m_buttons.push_back(&button);
    return button;
}

/// A lesson leads elsewhere.
static bool HasBetterPiece(const Booth& booth) {
    return !IsTaught() && booth.Owner() == InventoryOwner::Me && Inventory::Instance().GetBetterItemToEquipForBooth();
}

/// Nothing stands in one of its places, though there is something for it.
static bool HasRoomForMore(Booth& booth) {
    // A slot with DynID 0 is empty. The inventory is searched only if there is such a slot.
    return std::ranges::any_of(booth.Equipment().EquipSlots, [](const auto& slot) { return slot.DynID == 0; }) &&
           HasBetterPiece(booth);
}

// A team may come without a booth: then neither badge is shown and the general booth picture is
// used, as it is when slot 0 is empty.
void TeamColumn::AddBooth(const BoothTable& team) {
    Object& button = Add(*m_portrait, "BoothButton");
    button.Find("Face")->SetActive(false);
    const auto stand = team.Booth ? team.Booth->GetEquippedItem(0) : nullptr;
    const auto picture = button.Find("Picture");
    picture->SetActive(true);
    const bool hasRoom = team.Booth && HasRoomForMore(*team.Booth);
    button.Find("Note")->SetActive(hasRoom);
    // The two badges exclude each other: an empty slot with something to fill it takes precedence
    // over a better piece.
    button.Find("Better")->SetActive(!hasRoom && team.Booth && HasBetterPiece(*team.Booth));
    picture->Get<Image>()->SetSprite(stand ? ItemFactory::GetItemSprite(stand->ItemTypeName()) : "item-Booth");
    // The handler owns a copy of the team, so a later tap opens the booth as it was when the
    // column was built, whatever the caller did with its table.
    button.Get<Button>()->OnClick.Add([team = std::make_shared<BoothTable>(team)] {
        const bool isMine = team->InventoryOwner == InventoryOwner::Me;
        Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(team)});
        Tell(isMine ? HintStep::OPENBOOTHUI : HintStep::CLOSEPANEL);
        if (isMine) Tell(Trigger::OPENBOOTHININFOUI);
    });
}

/// What guests love about somebody: a liking that counts at least half as much as his plain charm.
static StatType LovedFor(const Alpaca& alpaca) {
    // The charm is compared after the loop, because it may come later in the list than the trends.
    // With a charm of 20, a trend of 10 is enough (2 * 10 >= 20) and one of 9 gives None. Of equal
    // trends the first wins.
    CombatStat most;
    int charm = 0;
    for (const CombatStat& stat : alpaca.CombatStats()) {
        if (stat.Key == StatType::BaseAttraction) charm = stat.Value;
        if (CombatStatContainer::GetStatCategory(stat.Key) == StatCategory::Trend && stat.Value > most.Value)
            most = stat;
    }
    return 2 * most.Value >= charm ? most.Key : StatType::None;
}

/// Knitting alone makes nobody prettier: somebody has to wear it.
static bool HasBetterAtHome(const Worker& worker) {
    // A product counts if it improves a slot of the worker's present equipment at his trading
    // power and combat level; one such product is enough.
    const auto isBetter = [&](const auto& product) {
        return product->CheckItemImprovementOnSlot(worker.Equipment(), worker.TradingPowerLevel(),
                                                   worker.SkillLevel().CombatLevel);
    };
    return !IsTaught() && worker.Owner() == InventoryOwner::Me &&
           std::ranges::any_of(Inventory::Instance().GetProducts(InventoryOwner::Me, false), isBetter);
}

// The casts decide on the badges: "Better" is for workers, "Loved" for alpacas. "Loved" is only
// ever switched on here, so the template has to keep it off.
void TeamColumn::AddMember(const Shared<Item>& who) {
    Object& button = Add(*m_portrait, "Member");
    ShowPortrait(*button.Find("Face")->Get<RawImage>(), who);
    if (const auto worker = Cast<Worker>(who)) button.Find("Better")->SetActive(HasBetterAtHome(*worker));
    if (const auto alpaca = Cast<Alpaca>(who))
        if (const StatType loved = LovedFor(*alpaca); loved != StatType::None) {
            button.Find("Loved")->SetActive(true);
            button.Find("Loved/Sign")->Get<Image>()->SetSprite("stat-" + NameOf(loved));
        }
    // The flag is copied, so the handler doesn't depend on the column itself.
    button.Get<Button>()->OnClick.Add([who, tellsHints = m_tellsHints] {
        OpenSheetOf(who, true);
        if (tellsHints) Tell(Cast<Alpaca>(who) ? HintStep::OPENALPACAUI : HintStep::OPENHUMANUI);
    });
}

// Index 0 has to be an alpaca stage and index 1 a human one; at() and the reference casts throw
// otherwise. A stage whose kind is missing from the team is hidden and keeps its old figure.
void ShowFigures(const std::vector<Ref<CharacterStage>>& figures, const BoothTable& team) {
    figures.at(0)->object().SetActive(!team.Alpacas.empty());
    figures.at(1)->object().SetActive(!team.Worker.empty());
    if (!team.Alpacas.empty()) dynamic_cast<AlpacaUIRendererBehavior&>(*figures[0]).SetAlpaca(team.Alpacas[0]);
    if (!team.Worker.empty()) dynamic_cast<HumanUIRendererBehavior&>(*figures[1]).SetHuman(team.Worker[0]);
}

}  // namespace tundrel
