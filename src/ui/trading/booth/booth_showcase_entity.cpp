/*
 * Fills one card of the booth showcase with the booth itself, a member of the team, a free place
 * or a locked one. The init methods store the item and its kind and then call SetUp, which wipes
 * the handlers and the buttons of the card's former content. After that they switch either to the
 * side with the power or to the side of the free place. A tap ends in an event, an opened sheet or
 * a message, so the card itself changes nobody's place.
 */
#include "ui/trading/booth/booth_showcase_entity.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "engine/scene/type.h"
#include "items/better_piece.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/worker.h"
#include "ui/trading/booth/ui_booth_entity_swap_panel.h"
#include "ui/trading/team_portrait.h"

namespace tundrel {

using namespace engine;

static const KnownType<BoothShowcaseEntity> known;

// Handlers are cleared first because a card can be filled again; otherwise one tap would also act
// for its former content. This hides the swap button unless it is the chosen one, so whoever wants
// it as a second button must turn it on afterwards.
void BoothShowcaseEntity::SetUp(const std::string& name, const Ref<Button>& button, std::function<void()> tap) {
    for (const auto& any : {m_viewButton, m_editBoothButton, m_EquipHumanButton, m_swapButton}) {
        any->OnClick.RemoveAll();
        any->object().SetActive(any == button);
    }
    m_entityName->SetText(name);
    m_entityPickButton->OnClick.RemoveAll();
    m_entityPickButton->OnClick.Add(tap);
    // The picture got a copy of the tap above, so only this last use may move it.
    button->OnClick.Add(std::move(tap));
    // The swap button is the main one just for a free place, where there is nobody to swap yet.
    m_swapWord->SetText(LocaHelper::GetSingleWord(button == m_swapButton ? "Select" : "Swap"));
}

// Reads selectedItem without a check, so it must be set before. CombatPower stays behind as the
// measure for the candidates in init.
void BoothShowcaseEntity::ShowPower() {
    CombatPower = GetTradingPower(*selectedItem);
    m_tradingPower->SetText(BaseRessourcesManager::RessourceFormating(CombatPower));
    m_totalPowerIcon->SetActive(true);
    m_member->SetActive(true);
    m_place->SetActive(false);
}

void BoothShowcaseEntity::init(const Shared<Booth>& booth) {
    selectedItem = booth;
    m_entityType = EntityType::Booth;
    SetUp(LocaHelper::GetSingleWord("Booth"), m_editBoothButton, &BoothShowcaseEntity::ShowBoothUI);
    ShowPower();
    // One slot with a better piece is enough for the mark.
    m_better->SetActive(std::ranges::any_of(booth->Equipment().EquipSlots, [&](const EquippmentSlot& slot) {
        return BetterPiece::For(*booth, slot).piece != nullptr;
    }));
}

void BoothShowcaseEntity::init(const Shared<Item>& member) {
    const bool isAlpaca = Cast<Alpaca>(member) != nullptr;
    selectedItem = member;
    m_entityType = isAlpaca ? EntityType::Alpaca : EntityType::Worker;
    // The member is captured by value, so the tap opens the one the card was filled with and keeps
    // him alive.
    SetUp(Cast<Character>(member)->Name, isAlpaca ? m_viewButton : m_EquipHumanButton, [member, isAlpaca] {
        OpenSheetOf(member, false);
        Tell(isAlpaca ? HintStep::OPENALPACAUI : HintStep::OPENHUMANUI);
    });
    ShowPower();
    m_swapButton->object().SetActive(true);
    // SetUp has emptied this button already, so this is its only handler. The member goes along as
    // an item, by which the swap panel tells an exchange from a free place.
    m_swapButton->OnClick.Add(
        [member] { Bus::TriggerEventGeneric(EventName::OpenEntitySwapUI, {EventArgSpec(member)}); });
    const auto others = UI_BoothEntitySwapPanel::Candidates(m_entityType, Cast<Character>(member));
    // Only a greater power counts: with 120 on the card, another with 120 gives no mark, one with
    // 121 does.
    m_better->SetActive(std::ranges::any_of(
        others, [this](const Shared<Character>& other) { return GetTradingPower(*other) > CombatPower; }));
    // Answers false as soon as the card holds somebody else.
    ShowPortrait(*m_face, member, [this, member] { return selectedItem == member; });
}

void BoothShowcaseEntity::initEmpty(EntityType entityType) {
    const bool isAlpaca = entityType == EntityType::Alpaca;
    selectedItem = nullptr;
    m_entityType = entityType;
    SetUp(LocaHelper::GetSingleWord(isAlpaca ? "Alpaca" : "Employee"), m_swapButton, [entityType] {
        // Without an item, the panel reads the kind from this number.
        Bus::TriggerEventGeneric(EventName::OpenEntitySwapUI, {EventArg{.valueInt = int(entityType)}});
    });
    m_wish->SetText(LocaHelper::GetPhrase(isAlpaca ? "FluffWanted" : "HandsWanted"));
    m_better->SetActive(false);
    m_totalPowerIcon->SetActive(false);
    m_member->SetActive(false);
    m_place->SetActive(true);
    m_place->Find("Plus")->SetActive(true);
    m_later->SetActive(false);
    m_missing->SetColor(Color::Hex(0xFFFFFF, 0.5f));
    m_missing->SetSprite(isAlpaca ? "item-Alpaca" : "item-Worker");
}

// A locked place is a free one with some parts replaced, so initEmpty must run first; called later
// it would bring back the plus, the button and the tap that opens the swap panel.
void BoothShowcaseEntity::initLocked(EntityType entityType, uint level) {
    initEmpty(entityType);
    const auto reason = LocaHelper::GetPhrase("RequiresOfficeLevel", level);
    m_wish->SetText(LocaHelper::GetRoomName("Office"));
    m_later->SetActive(true);
    m_laterLevel->SetText(std::to_string(level));
    m_missing->SetSprite("sign-lock");
    m_missing->SetColor(Color::Hex(0xC48A58));
    m_place->Find("Plus")->SetActive(false);
    m_swapButton->object().SetActive(false);
    m_entityPickButton->OnClick.RemoveAll();
    m_entityPickButton->OnClick.Add([reason] { TellPlayer(reason); });
}

void BoothShowcaseEntity::ShowBoothUI() {
    Bus::TriggerEventGeneric(EventName::OpenBoothUI, {EventArgSpec(BoothTable::OfPlayer())});
    Tell(Trigger::TRIGGEREDITBOOTHBUTTON);
    Tell(HintStep::OPENBOOTHUI);
}

}  // namespace tundrel
