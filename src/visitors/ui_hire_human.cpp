/*
 * Shows one applicant at a time and turns the player's answer into an event. OpenHireHumanUI hands
 * over a Worker, setHumanInformation keeps him and fits the panel to his profession, and Shown
 * adds his figure and the price. Both hire buttons end in Hire, which adds nobody itself: it sends
 * SpecialEntranceEventHumanHire and then counts the workers again to see whether somebody has
 * come. The paid button takes its diamonds after that count, not before.
 */
#include "visitors/ui_hire_human.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "economy/base_ressources_manager.h"
#include "economy/open_shop.h"
#include "engine/scene/type.h"
#include "farm/base_grid_system.h"
#include "farm/characters/carrying.h"
#include "farm/dynamic_manager.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "ui/ui_director.h"
#include "visitors/applicant.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_HireHuman>("UI_HireHuman")
                       .Call<&UI_HireHuman::OnHireButtonClick>("OnHireButtonClick")
                       .Call<&UI_HireHuman::OnHirePremiumButtonClick>("OnHirePremiumButtonClick")
                       .Call<&UI_HireHuman::OnDeclineButtonClick>("OnDeclineButtonClick");

const PanelEvent<UI_Director> opens(EventName::OpenHireHumanUI, [](UI_Director& ui, const EventArgs& args) {
    // The candidate goes in before the panel opens, since Shown returns early without one.
    ui.HireHumanPanel->setHumanInformation(args.Value<Shared<Worker>>(0));
    ui.Open(ui.HireHumanPanel);
});

const PanelExample example("HireHuman", [] {
    constexpr int Saved = 320;
    auto& purse = *BaseRessourcesManager::Instance;
    // Tops the purse up to 320 and takes nothing away: 100 coins get 220 more, 400 get 0.
    purse.AddPremiumCoins(std::max(0, Saved - purse.PlayerPurse().PremiumCoins), true);
    constexpr int Cook = 1, Level = 6;
    Applicant offer{.look = ItemFactory::GetRandomHumanLook(HumanType::Employee)};
    hiring::RollSkills(offer, Level);
    hiring::Teach(offer, Cook, Level);
    const auto candidate =
        std::make_shared<Worker>(uint(Level), std::string(Worker::WORKER), offer.look, InventoryOwner::Init, true);
    candidate->SetName(DynamicManager::PickRandomNameForWorker(offer.look.Gender));
    // A profession other than 0 makes the example show the paid button and the player's diamonds.
    candidate->ProfessionID = Cook;
    candidate->SkillLevel().CombatLevel = offer.tradeLevel;
    candidate->SkillLevel().SubProductionStat->SubStats.assign(offer.production.begin(), offer.production.end());
    Bus::TriggerEventGeneric(EventName::OpenHireHumanUI, {EventArgSpec(candidate)});
});

std::size_t Workers() { return Inventory::Instance().GetWorker(InventoryOwner::Me).size(); }

}  // namespace

void UI_HireHuman::Shown() {
    if (!m_workerData) return;
    m_HumanImg->SetHuman(m_workerData);
    ShowCost(*DiamondPricetext, std::to_string(professionalDiamondCost),
             BaseRessourcesManager::Instance->CanPurchaseWithPremium(professionalDiamondCost));
}

void UI_HireHuman::setHumanInformation(const Shared<Worker>& candidate) {
    m_workerData = candidate;
    const int profession = candidate->ProfessionID;
    // A profession outside the table gives -1 instead of a read past its end.
    const int best =
        profession >= 0 && profession < int(std::size(hiring::MasterOf)) ? hiring::MasterOf[profession] : -1;
    // 0 gets the free button, any other number the paid one and the diamonds the player owns, so
    // exactly one of the two buttons is active.
    HireButton->SetActive(profession == 0);
    ProfessionalHireButton->SetActive(profession != 0);
    m_ownDiamonds->Parent()->SetActive(profession != 0);
    m_title->SetText(candidate->Name);
    m_skillDisplayElement_trading->setSkill(SkillsDisplayElement::Skill::Trading, candidate->SkillLevel().CombatLevel,
                                            best == hiring::Market);
    ShowProduction(m_skillDisplayElement_production, candidate->SkillLevel(), best);
    m_text->SetText(LocaHelper::GetPhrase(profession != 0 ? "PremiumJobApplicationText" : "JobApplicationText", "\n"));
    // An open panel is redrawn at once for the new candidate; a closed one leaves that to Shown.
    if (object().IsActive()) Shown();
}

/// Whoever brought the candidate lets him in, if there is a bed for him.
void UI_HireHuman::Hire() {
    // Counted before the event, because the trigger gives back nothing that says whether he was
    // let in. Listeners must have added him by the time it returns, or the comparison below misses
    // him.
    const auto before = Workers();
    Bus::TriggerEventGeneric(EventName::SpecialEntranceEventHumanHire, {EventArg{.valueBool = true}});
    Tell(Trigger::TRIGGERACCEPTHIRE);
    const auto all = Inventory::Instance().GetWorker(InventoryOwner::Me);
    // The newcomer is taken to be the worker with the highest UniqueID. As the count has grown,
    // the list can't be empty when max_element is dereferenced.
    if (all.size() > before && !IsTaught())
        carrying::TellWhereTo(*std::ranges::max_element(all, {}, [](auto& worker) { return worker->UniqueID; }));
}

void UI_HireHuman::OnHireButtonClick() { Hire(); }

/// Paid is who has come: the candidate may have left while the player was thinking.
void UI_HireHuman::OnHirePremiumButtonClick() {
    auto& purse = *BaseRessourcesManager::Instance;
    if (!purse.CanPurchaseWithPremium(professionalDiamondCost))
        return OpenPremiumShop({ShopLayer::Diamonds}, "Resource Redirect");
    // A full house is caught before the event goes out: with room for 5 and 5 workers here, the
    // player gets a message and pays nothing.
    if (int(Workers()) >= Inventory::Instance().GetWorkerSize()) {
        SetFarmState(BaseState::BaseIdle);
        return TellInPanel("EmployeeLimitReached", MessageKind::GOTOLIVINGQUATER);
    }
    const std::size_t before = Workers();
    Hire();
    // An unchanged count means that nobody came, so nothing is paid. With 3 workers before and 4
    // after, the price is taken, and the report follows if the purse gave it.
    if (Workers() <= before || !purse.AddPremiumCoins(-professionalDiamondCost, true)) return;
    // The purse is read after the payment, so diamonds_final is what is left: 320 less 250 gives
    // 70.
    Report("professional_employee_hired", {{"professional_id", m_workerData->ProfessionID},
                                           {"diamonds_used", professionalDiamondCost},
                                           {"diamonds_final", purse.PlayerPurse().PremiumCoins}});
}

void UI_HireHuman::OnDeclineButtonClick() {
    // The refusal goes out before the panel closes; inventory and purse are not touched here.
    Bus::TriggerEventGeneric(EventName::SpecialEntranceEventHumanHire, {EventArg{.valueBool = false}});
    ScreenCancel();
}

}  // namespace tundrel
