#include "ui/trading/match/ui_trading_action_bar.h"

#include <algorithm>

#include "core/lessons.h"
#include "core/report.h"
#include "data/goods.h"
#include "economy/open_shop.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/goods.h"
#include "items/kinds/useables_loadout.h"
#include "scenes/play_sound.h"
#include "trading/outcome/paid_match.h"
#include "trading/trading.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<UI_TradingActionBar>().Call<&UI_TradingActionBar::PressPremiumUseable>();

void UI_TradingActionBar::Shown() {
    Bus::StartListeningGeneric(EventName::initTradingActionBarUI, this, &UI_TradingActionBar::init);
    Bus::StartListening(EventName::activateTradingActionBarUI, this, &UI_TradingActionBar::SetButtonsActiv);
}

void UI_TradingActionBar::Hidden() {
    Bus::StopListeningGeneric(EventName::initTradingActionBarUI, this, &UI_TradingActionBar::init);
    Bus::StopListening(EventName::activateTradingActionBarUI, this, &UI_TradingActionBar::SetButtonsActiv);
}

// --- What is there

void UI_TradingActionBar::init(const EventArgs& args) {
    for (const auto& button : actionBarButtons) {
        button->object().SetActive(false);
        button->button().OnClick.RemoveAll();
    }
    m_premiumActionBarButton->object().SetActive(false);
    if (GameDataManager::Instance->TradingType == TradingType::Endless) return;
    if (HasLearned(Lesson::PremiumUseable)) {
        m_premiumActionBarButton->object().SetActive(true);
        m_premiumActionBarButton->Init(goods::GoldenMegaphone);
        UpdatePremiumButton();
    } else {
        Bus::StartIDListening(EventName::PremiumUseableInit, this, &UI_TradingActionBar::InitPremiumUseable);
    }
    setupUseables(args.Value<Useables>(0));
    setupAlpacaAbilities();
}

void UI_TradingActionBar::setupUseables(const Useables& useables) {
    for (std::size_t i = 0; i < std::min(useables.size(), actionBarButtons.size()); ++i) {
        auto& action = *actionBarButtons[i];
        action.object().SetActive(true);
        action.Init(useables[i].Name);
        action.button().SetInteractable(false);
        action.button().OnClick.Add([this, i, useable = useables[i]] { OnUseableActionButtonClick(int(i), useable); });
    }
}

/// Robots and vampires wait for a word of the player; all other heroes know themselves when their time has come.
void UI_TradingActionBar::setupAlpacaAbilities() {
    const auto& alpacas = Trading::Instance->PlayerBooth.alpacas;
    std::size_t next = FirstAbilityButton;
    for (std::size_t i = 0; i < alpacas.size() && next < actionBarButtons.size(); ++i) {
        const int hero = alpacas[i]->HeroIndex;
        if (hero != int(HeroAbility::Vampire) && hero != int(HeroAbility::Robot)) continue;
        auto& action = *actionBarButtons[next];
        action.object().SetActive(true);
        action.Init(hero);
        action.button().SetInteractable(false);
        action.button().OnClick.Add([this, next, i, hero] { useAlpacaAbility(int(next), int(i), hero); });
        ++next;
    }
}

/// One after the other.
void UI_TradingActionBar::SetButtonsActiv() {
    constexpr float Apart = 0.1f;
    for (std::size_t i = 0; i < actionBarButtons.size(); ++i)
        After(Apart * float(i), [button = actionBarButtons[i]] { button->button().SetInteractable(true); });
}

// --- What is done

void UI_TradingActionBar::OnUseableActionButtonClick(int button, const TradingUseableElement& useable) {
    const auto match = Trading::Instance;
    if (!match->Undecided() || !match->CanUseUseable) return;
    actionBarButtons[std::size_t(button)]->button().SetInteractable(false);
    Bus::TriggerEventGeneric(EventName::UseTradingUseable, {EventArgSpec(std::vector{0, button, int(useable.ItemLevel)},
                                                                         {.valueString = useable.Name})});
    Report("use_useable", {{"useable_name", useable.Name}});

    const auto loadout = Inventory::Instance().OwnLoadout();
    if (!loadout) return;
    for (const auto& item : loadout->GetEquippedItem())
        if (item->ItemTypeName() == useable.Name && item->Level() == useable.ItemLevel) {
            item->Delete();
            PaidMatch::Use(useable);
            Inventory::Instance().SaveInventory(false);
        }
}

void UI_TradingActionBar::useAlpacaAbility(int button, int alpaca, int hero) {
    actionBarButtons[std::size_t(button)]->button().SetInteractable(false);
    Bus::TriggerEventGeneric(EventName::UseAlpacaAbility, {EventArgSpec(std::vector{button, 0, alpaca, hero})});
}

// --- The golden megaphone

void UI_TradingActionBar::PressPremiumUseable() {
    const auto match = Trading::Instance;
    if (!match->CanUseUseable) return;
    Tell(Trigger::PREMIUMUSEABLEPRESSED);
    auto& inventory = Inventory::Instance();
    if (inventory.GetCountByType(goods::GoldenMegaphone) < 1) {
        if (match->CheckPremiumUseableCondition(true))
            Bus::TriggerEventGeneric(EventName::OpenPremiumUseable,
                                     {EventArgSpec(std::vector{ShopLayer::PremiumUseables})});
        return;
    }
    if (!match->CheckPremiumUseableCondition(false)) return;
    Report("use_useable", {{"useable_name", goods::GoldenMegaphone}});
    inventory.ReduceCount(std::make_shared<PremiumItem>(1, goods::GoldenMegaphone, 1, InventoryOwner::Me));
    PaidMatch::Use({goods::GoldenMegaphone, 1});
    inventory.SaveInventory(false);
    match->UsePremiumUseable();
    m_isCrowdHere = true;
    UpdatePremiumButton();
    m_premiumActionBarButton->button().SetInteractable(false);
    for (const auto& action : actionBarButtons) {
        action->wasInteractable = action->button().IsInteractable();
        action->button().SetInteractable(false);
    }
}

void UI_TradingActionBar::Frame() {
    CallForHelp();
    if (!m_isCrowdHere || Trading::Instance->premiumCustomer) return;
    m_isCrowdHere = false;
    UpdatePremiumUseable();
}

/// One trick at most, so that it is clear which.
void UI_TradingActionBar::CallForHelp() {
    const auto match = Trading::Instance;
    const bool isTime =
        match && match->CanUseUseable && !match->StoppedSimulation && !match->IsEndless() && match->IsTrickNeeded();
    bool isFound = !isTime;
    for (const auto& action : actionBarButtons) {
        const bool calls = !isFound && action->object().IsActive() && action->button().IsInteractable();
        action->Call(calls);
        isFound |= calls;
    }
}

void UI_TradingActionBar::UpdatePremiumUseable() {
    if (Trading::Instance->AnyPlayerIsFinish()) return;
    UpdatePremiumButton();
    for (const auto& action : actionBarButtons) action->button().SetInteractable(action->wasInteractable);
}

void UI_TradingActionBar::InitPremiumUseable(int state) {
    m_premiumUseableInitState = state;
    if (state == 0) Start(GivePremiumUseables());
}

Routine UI_TradingActionBar::GivePremiumUseables() {
    co_await Seconds(0.8f);
    PlaySound(SoundType::ItemReward_Popup_Rare);
    premiumObject->SetActive(true);
    co_await Seconds(initTime);
    co_await Until([this] { return m_premiumUseableInitState != 0; });
    Tween::MoveWorld(*premiumObject, premiumTarget->WorldPosition(), moveTime).Ease(Ease::InOutQuad);
    co_await Seconds(moveTime);
    premiumObject->SetActive(false);

    // Whoever has bought some keeps them.
    const int missing = LessonPhones - Inventory::Instance().GetCountByType(goods::GoldenMegaphone);
    if (missing > 0) PremiumItem::Create(0, 1, goods::GoldenMegaphone, missing, true, InventoryOwner::Me);
    Inventory::Instance().SaveInventory(false);
    m_premiumActionBarButton->object().SetActive(true);
    m_premiumActionBarButton->Init(goods::GoldenMegaphone);
    UpdatePremiumButton();
    Tell(Trigger::PREMIUMUSEABLEARRIVE);
}

}  // namespace tundrel
