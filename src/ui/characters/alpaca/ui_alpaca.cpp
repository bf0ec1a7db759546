#include "ui/characters/alpaca/ui_alpaca.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "data/trends.h"
#include "economy/base_ressources_manager.h"
#include "economy/berries.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/ask_to_proceed.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "framework/sheet_foot.h"
#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/slots.h"
#include "scenes/item_factory.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/alpaca_sale.h"
#include "ui/characters/alpaca/being_fed.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/characters/widgets/explain.h"
#include "ui/ui_director.h"
#include "ui/ui_director_trading.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_Alpaca>("UI_Alpaca")
                       .Call<&UI_Alpaca::OnColorButtonClick>("OnColorButtonClick")
                       .Call<&UI_Alpaca::OnInstantButtonClick>("OnInstantButtonClick")
                       .Call<&UI_Alpaca::OnSellButtonClick>("OnSellButtonClick")
                       .Call<&UI_Alpaca::UnlockAlpacaSlot>("UnlockAlpacaSlot")
                       .Call<&UI_Alpaca::ClickOnEquipmentSlot>("ClickOnEquipmentSlot")
                       .Call<&UI_Alpaca::OnPowerButtonClick>("OnPowerButtonClick")
                       .Call<&UI_Alpaca::OnAbilityButtonClick>("OnAbilityButtonClick")
                       .Call<&UI_Alpaca::GiveAlpacaPowerToken>("GiveAlpacaPowerToken")
                       .Call<&UI_Alpaca::PressedMaxInfuse>("PressedMaxInfuse");

template <class Navigator>
void OpenSheet(Navigator& ui, const EventArgs& args) {
    ui.AlpacaUIPanel->setAlpacaInformation(args.Value<Shared<Alpaca>>(0), args[0].valueBool);
    ui.Open(ui.AlpacaUIPanel);
}
const PanelEvent<UI_Director> onFarm(EventName::OpenAlpacaUI, &OpenSheet<UI_Director>);
const PanelEvent<UI_DirectorTrading> atMarket(EventName::OpenAlpacaUI, &OpenSheet<UI_DirectorTrading>);

const PanelExample example("Alpaca",
                           [] { Bus::TriggerEventGeneric(EventName::OpenAlpacaUI, {EventArgSpec(ExampleAlpaca())}); });

using goods::Berry, goods::Key;

bool HasReached(Lesson lesson) { return HasLearned(lesson) || IsLearning(lesson); }

bool HasBerriesFor(const Alpaca& alpaca) {
    return Inventory::Instance().GetCountByType(Berry) >= Berries::CostFor(alpaca);
}

bool MayDye(const Alpaca& alpaca) {
    return alpaca.isAdult() && !alpaca.IsHeroAlpaca() && opens::AlpacaColors.IsReached();
}

}  // namespace

std::string UI_Alpaca::GetFormatedTime(int seconds) {
    const int days = seconds / 86400, hours = seconds % 86400 / 3600, minutes = seconds % 3600 / 60;
    const auto write = [](int number, const char* unit) {
        return std::to_string(number) + LocaHelper::GetSingleWord(unit);
    };
    if (days != 0) return write(days, "Abbreviation_days") + " " + write(hours + 1, "Abbreviation_hours");
    if (hours != 0) return write(hours + 1, "Abbreviation_hours");
    if (minutes != 0) return write(minutes + 1, "Abbreviation_minutes");
    return write(seconds % 60 + 1, "Abbreviation_seconds");
}

// --- Coming and going

void UI_Alpaca::Created() {
    Bus::StartListening(EventName::UpdateUI, this, &UI_Alpaca::init);
    m_inventoryPanel->Dress = [this](UI_PickButton& cell) {
        const bool isCompared = PanelNavigator::Instance->currentActivePanel != this;
        cell.itemUIElement().ShowAsChosen(isCompared && m_choice.IsChosen(cell.GetItem()));
    };
    Bus::StartListeningGeneric(EventName::UpdateInventoryItem, this, &UI_Alpaca::UpdateElement);
    Bus::StartIDListening(EventName::ChangeHumanSlot, this, &UI_Alpaca::ChangeSelectionSlot);
    Every(0.5f, [this] { updateBabyTimer(); }, 0.5f);
}

void UI_Alpaca::Shown() {
    m_lockBerryButton = false;  // it was left with its mouth full
    m_wantedMore = 0;
    EndMeal();
    m_stage->Do("");
    m_currentBerryFeedStreak = 0;
    if (!m_alpacaData) return;
    Bus::TriggerEventGeneric(EventName::RenderDynamicAlpacaToUI, {EventArgSpec(m_alpacaData)});
    setAlpacaInformation(m_alpacaData, m_sellForbidden);
    ShowHud(false);
}

/// Who got berries is in love with the world for a while.
void UI_Alpaca::Hidden() {
    const auto body = m_alpacaData ? m_alpacaData->GetSpawnedMesh() : nullptr;
    if (m_currentBerryFeedStreak > 0 && body && ObjectPooler::instance)
        if (const auto hearts = ObjectPooler::instance->SpawnFromPool("FX_BerryLove", body->WorldPosition()))
            hearts->SetParent(body.Get());
    Bus::TriggerEvent(EventName::UpdateBoothUI);
    Tell(Trigger::CLOSEALPACAUI);
}

void UI_Alpaca::init() {
    const bool isBusy = m_lockBerryButton || m_growth.IsRunning() || NameText->IsWriting() || IsTaught();
    if (m_alpacaData && object().IsActive() && !isBusy) setAlpacaInformation(m_alpacaData, m_sellForbidden);
}

void UI_Alpaca::UpdateElement(const EventArgs& args) {
    if (!object().IsActive()) return;
    if (auto* stored = dynamic_cast<IStoreable*>(args.Value<Shared<Item>>(0).get())) stored->SetNewState(false, true);
    init();
}

// --- What it shows

void UI_Alpaca::setAlpacaInformation(const Shared<Alpaca>& alpaca, bool sellForbidden) {
    if (alpaca != m_alpacaData) {
        m_choice.Reset();
        m_wantedMore = 0;
    }
    m_alpacaData = alpaca;
    m_sellForbidden = sellForbidden || alpaca->IsHeroAlpaca();
    ShowWhoItIs();
    ShowWhatItCan();
    ShowAbility();
    ShowOutfit();
    ShowBerries();
    ShowFoot();
    updateBabyTimer();
}

void UI_Alpaca::ShowWhoItIs() {
    NameText->Show(m_alpacaData, m_alpacaData->Owner() == InventoryOwner::Me);
    m_rarityCard->SetRarity(m_alpacaData->ItemRarity());
    const Trend& trend = TrendOf(*m_alpacaData);
    const std::string picture = trend.skill;
    m_TrendIcon->object().Parent()->SetActive(!picture.empty());
    if (picture.empty()) return;
    m_TrendIcon->SetSprite(picture);
    m_TrendWords->SetText(LocaHelper::GetTrendName(trend.name));
}

int UI_Alpaca::EquippedPower() const { return GetTradingPower(*m_alpacaData); }

void UI_Alpaca::ShowWhatItCan() {
    using enum SkillsDisplayElement::Skill;
    const auto& skill = m_alpacaData->SkillLevel();
    Text_Skills_Trade->setSkill(Trading, skill.CombatLevel);
    Text_Skills_Production->setSkill(Wool, std::max(1, skill.Making(ResourceType::Wool)));
    m_stats->Show(m_alpacaData->GetEquippedCombatStats());
    ShowPower(EquippedPower());
}

void UI_Alpaca::ShowAbility() {
    const auto effect = m_alpacaData->GetEffect();
    const int hero = m_alpacaData->HeroIndex;
    const auto picture = ItemFactory::Instance->GetHeroSet(hero).AbilitySprite;
    m_ability->SetActive(effect || !picture.empty());
    if (!effect && picture.empty()) return;
    const std::string key = picture.empty() ? effect->Description : std::to_string(hero);
    m_abilityName->SetText(LocaHelper::GetSpecialAbilityName(key));
    m_abilityText->SetText(LocaHelper::GetSpecialAbilityDescription(key));
    AbilityImage->SetSprite(picture.empty() ? "farm-face" : picture);
}

void UI_Alpaca::ShowOutfit() {
    const auto& alpaca = *m_alpacaData;
    const bool isMine = alpaca.Owner() == InventoryOwner::Me, isHero = alpaca.IsHeroAlpaca();
    const bool mayWear = isMine && alpaca.isAdult() && !isHero && HasReached(Lesson::AlpacaAccessory);
    constexpr auto Clothes = ItemFilterType::AllUnassignedAlpacaAccessories;
    const bool hasChoice = mayWear && (IsTaught() || !UI_InventoryContainer::ItemsOf(Clothes).empty());
    m_low->SetActive(hasChoice);
    m_stage->StandOn(hasChoice);
    if (hasChoice)
        m_inventoryPanel->Init(
            Clothes, [this](const Shared<Item>& item) { OnItemButtonClick(item); }, true, &m_alpacaData->Equipment(),
            alpaca.SkillLevel().CombatLevel);
    else
        m_inventoryPanel->Clear();

    const auto& slots = m_alpacaData->Equipment().EquipSlots;
    const auto worn = slots.empty() ? nullptr : slots::ItemIn(slots.front());
    m_wardrobe->SetActive(mayWear && !hasChoice && !worn && HasRoomForWardrobe());
    m_accessorySlot->object().SetActive(worn != nullptr);
    m_accessorySlot->SetIcon(worn);
    m_freeSlot->SetActive(!slots.empty() && !worn);
    m_heroAccAlpacaSlot->SetActive(slots.empty() && isHero && !mayWear);
    m_unlockAlpacaSlot->SetActive(slots.empty() && mayWear);
    ShowCost(*m_keyCost, std::to_string(unlockSlotCost), true);
}

/// Many values need the height, and in the gap after an odd number of them somebody says the same.
bool UI_Alpaca::HasRoomForWardrobe() const {
    constexpr int Few = 6;
    const auto& values = m_stats->object();
    return !values.Find("Gap")->IsActiveSelf() &&
           std::ranges::count_if(values.Children(), &Object::IsActiveSelf) <= Few;
}

void UI_Alpaca::ShowFoot() {
    const auto& alpaca = *m_alpacaData;
    const bool isMine = alpaca.Owner() == InventoryOwner::Me, isAdult = alpaca.isAdult();
    m_foot->SetActive(isMine);
    GiveFootTo(*m_content, !isMine);
    m_guest->SetActive(alpaca.Owner() == InventoryOwner::Init);  // waits at the gate to be carried in
    ColorButton->SetActive(isMine && MayDye(alpaca));
    m_sellButton->SetActive(!m_sellForbidden && alpaca_sale::IsForSale(alpaca));
    m_growing->SetActive(!isAdult);
    m_instantGrowButton->object().SetActive(!isAdult);
    m_ownDiamonds->SetActive(!isAdult);
    m_ownBerries->SetActive(isAdult && isMine && HasReached(Lesson::Bonbon));
    m_purse->SetActive(m_ownDiamonds->IsActiveSelf() || m_ownBerries->IsActiveSelf());
}

// --- Growing up

int UI_Alpaca::SecondsToGrow() const {
    const auto end = ProcessManager::Instance->GetEndingTimeStamp(DynamicProcess::GrowingUp, m_alpacaData->UniqueID);
    const auto left = (end - UnbiasedTime::GetNetworkTime().Ticks) / DateTime::PerSecond;
    return int(std::max<std::int64_t>(0, left));
}

void UI_Alpaca::updateBabyTimer() {
    if (!m_alpacaData || m_alpacaData->isAdult() || !object().IsActive()) return;
    const int left = SecondsToGrow(), price = BaseRessourcesManager::Instance->PremiumTimeCost(left);
    const float whole = GamedataHandler::GetGrowupTimeByLevel(m_alpacaData->Level()) * 60;
    m_growUpBarFill->SetValue(whole > 0 ? 1 - float(left) / whole : 1);
    m_growUpTimer->SetText(left < 1 ? LocaHelper::GetSingleWord("Ready") : GetFormatedTime(left));
    m_growUpCost->object().Parent()->Parent()->SetActive(left >= 1);
    ShowCost(*m_growUpCost, price > 0 ? std::to_string(price) : LocaHelper::GetSingleWord("Free"),
             BaseRessourcesManager::Instance->CanPurchaseWithPremium(price));
}

void UI_Alpaca::OnInstantButtonClick() {
    const auto alpaca = m_alpacaData;
    const auto mine = Inventory::Instance().GetAlpacas(false, InventoryOwner::Me);
    if (alpaca->isAdult() || !std::ranges::count(mine, alpaca)) return;
    const int needed = SecondsToGrow();
    if (!ProcessManager::Instance->CheckCost(needed, false, false)) return;
    const auto& purse = *BaseRessourcesManager::Instance;
    Report("room_action_speed_up",
           {{"action_type", "grow_up_alpaca"},
            {"diamonds_used", purse.PremiumTimeCost(needed)},
            {"diamonds_final", BaseRessourcesManager::Instance->PlayerPurse().PremiumCoins},
            {"action_time_left", needed},
            {"action_time_total", int(GamedataHandler::GetGrowupTimeByLevel(alpaca->Level()) * 60)}});
    ProcessManager::Instance->RemoveDynamicEvent(DynamicProcess::GrowingUp, alpaca->UniqueID);
    if (const auto bubbles = PressableButtonSubmitManager::Instance)
        bubbles->RemoveDynamicSubmitButton(alpaca->UniqueID);
    if (const auto body = alpaca->GetSpawnedMesh(); body && ObjectPooler::instance)
        ObjectPooler::instance->SpawnFromPool("FX_PuffCloud", body->WorldPosition());
    alpaca->changeItemType(std::string(Alpaca::ADAULT_KEY), Vec3(0));
    PlaySound(SoundType::Alpaca_GrowUpSymbolClick);
    ScreenCancel();
}

// --- Its outfit

void UI_Alpaca::OnItemButtonClick(const Shared<Item>& item) {
    Tell(HintStep::CLOSEPANEL);
    m_choice.Pick(m_alpacaData, item, m_alpacaData->GetBadestSlot(m_alpacaData->TradingPowerLevel(), ""),
                  *m_inventoryPanel);
    if (m_alpacaData->Equipment().EquipSlots.empty()) TellPlayer(LocaHelper::GetPhrase("ClothesNeedKey"));
}

void UI_Alpaca::ChangeSelectionSlot(int slot) {
    if (object().IsActive() && m_alpacaData) m_choice.ChangeSelectionSlot(m_alpacaData, slot, *m_inventoryPanel);
}

void UI_Alpaca::ClickOnEquipmentSlot() {
    if (m_accessorySlot->GetItem()) EquipChoice::ShowWorn(m_alpacaData, m_accessorySlot->GetItem());
}

void UI_Alpaca::UnlockAlpacaSlot() {
    if (CounterAmount(Key) < unlockSlotCost) {
        Bus::TriggerEventGeneric(EventName::OpenPremiumSpecific, {EventArg{.valueString = Key}});
        return Tell(Trigger::PREMIUMUNLOCKSLOTPRESSED);
    }
    if (IsTaught()) return Unlock();
    AskPlayer(LocaHelper::GetFeedbackMessageText("AreYouSureToUseGoldenKey"), [this] { Unlock(); });
}

void UI_Alpaca::Unlock() {
    if (!m_alpacaData->Equipment().EquipSlots.empty() || CounterAmount(Key) < unlockSlotCost) return;
    ChangeCounter(Key, -unlockSlotCost);
    m_alpacaData->ResizeEquipment(1);
    Inventory::Instance().SaveInventory(false);
    setAlpacaInformation(m_alpacaData, m_sellForbidden);
    Tell(Trigger::PREMIUMUNLOCKSLOTPRESSED);
    PlaySound(SoundType::Generic_Unlock_Slot);
}

// --- Berries

void UI_Alpaca::ShowBerries() {
    const auto& alpaca = *m_alpacaData;
    const bool mayEat = alpaca.Owner() == InventoryOwner::Me && alpaca.isAdult() && HasReached(Lesson::Bonbon);
    const bool isFull = alpaca.PowerInfused >= Berries::Most;
    const int cost = Berries::CostFor(alpaca);
    InfusePowerButton->object().SetActive(mayEat && !isFull);
    MaxInfusePowerButton->SetActive(mayEat && isFull);
    ShowCost(*m_infusionCountText, std::to_string(cost), HasBerriesFor(alpaca));
}

void UI_Alpaca::GiveAlpacaPowerToken() {
    if (m_lockBerryButton) {
        if (!IsTaught()) ++m_wantedMore;
        return;
    }
    if (m_alpacaData->PowerInfused >= Berries::Most) return;
    if (!HasBerriesFor(*m_alpacaData)) return TellInPanel("NoBerries", MessageKind::NOBONBONS);

    auto before = m_alpacaData->GetEquippedCombatStats();
    const int powerBefore = EquippedPower();
    Berries::Feed(*m_alpacaData);
    ShowBerries();
    Bus::TriggerEvent(EventName::UpdateResourceUI);

    ++m_currentBerryFeedStreak;
    Tell(Trigger::TAKEBONBON);
    Start(Eat(std::move(before), powerBefore));
    Report("berry_used", {{"berry_used_count", m_alpacaData->PowerInfused},
                          {"berry_final", Inventory::Instance().GetCountByType(Berry)}});
    Tell(HintStep::TRIGGERALPACABERRYFEEDBUTTON);
}

/// The next berry can be given from the bite on; who asks earlier gets it then.
Routine UI_Alpaca::Eat(std::vector<CombatStat> before, int powerBefore) {
    m_lockBerryButton = true;
    Stop(m_joy);
    co_await being_fed::TakeBerry(*m_stage, m_infusionCountText->object(), m_currentBerryFeedStreak);
    m_lockBerryButton = false;
    m_joy = Start(being_fed::Enjoy(*m_stage));
    m_stage->Do("IsHappy");  // and stays so
    Stop(m_growth);
    m_growth = Start(PowerTokenAnimationSequence(std::move(before), powerBefore));
    if (!HasBerriesFor(*m_alpacaData) || m_alpacaData->PowerInfused >= Berries::Most) m_wantedMore = 0;
    if (m_wantedMore == 0) co_return;
    --m_wantedMore;
    GiveAlpacaPowerToken();
}

/// What the berry has made better grows, one after the other; last what all of it is worth at a market.
Routine UI_Alpaca::PowerTokenAnimationSequence(std::vector<CombatStat> before, int powerBefore) {
    constexpr float Apart = 0.14f, Stays = 1.3f;
    constexpr auto Plain = Color::Hex(0xFFFFFF), Honey = Color::Hex(0xF2AE3D);
    if (m_countsUp) m_countsUp.Kill();
    ShowPower(powerBefore);
    const auto better = m_stats->ShowBeforeGrowing(before, m_alpacaData->GetEquippedCombatStats());
    for (const auto& stat : better) {
        co_await Seconds(Apart);
        being_fed::Give(*m_stage, "stat-" + NameOf(stat->m_statType), Plain, stat->object(), [stat] {
            PlaySound(SoundType::Storage_fillup);
            if (stat) stat->Grow();
        });
    }
    co_await Seconds(Apart);
    being_fed::Give(*m_stage, "fx-star", Honey, m_powerText->object(), [this] { GrowPower(); });
    co_await Seconds(Stays);
    EndMeal();
}

void UI_Alpaca::GrowPower() {
    constexpr float CountUp = 0.3f, Swells = 1.08f;  // as far as the ribbon beside it leaves room
    const int now = EquippedPower();
    if (now == m_shownPower) return;
    PlaySound(SoundType::Upgrade_AlpacaAccessory_3);
    m_floatingText->SetText("+" + BaseRessourcesManager::RessourceFormating(now - m_shownPower));
    m_floatingText->object().SetActive(true);
    Tween::Scale(m_powerButton->object(), Swells, CountUp).RealTime();
    m_countsUp = Tween::Of(*this, &UI_Alpaca::m_shownPower, &UI_Alpaca::ShowPower, now, CountUp).RealTime();
}

void UI_Alpaca::ShowPower(int power) {
    m_shownPower = power;
    m_powerText->SetText(BaseRessourcesManager::RessourceFormating(power));
}

void UI_Alpaca::EndMeal() {
    m_floatingText->object().SetActive(false);
    Tween::Scale(m_powerButton->object(), 1, 0.2f);
}

void UI_Alpaca::PressedMaxInfuse() { TellPlayer(LocaHelper::GetPhrase("MaxBerryLimit")); }

// --- Colours, a new home, and what things mean

void UI_Alpaca::OnColorButtonClick() {
    Bus::TriggerEventGeneric(EventName::OpenAlpacaEditingPanel, {EventArgSpec(m_alpacaData)});
    Tell(HintStep::TRIGGERALPACACOLORBUTTON);
}

void UI_Alpaca::OnSellButtonClick() {
    Tell(HintStep::CLOSEPANEL);
    if (IsTaught() && !HasLearned(Lesson::Breeding)) return;
    alpaca_sale::Ask(m_alpacaData, [] {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        Bus::TriggerEvent(EventName::UpdateUI);
    });
}

void UI_Alpaca::OnPowerButtonClick() {
    constexpr auto Power = "TradingPowerSummary";
    Explain(*m_powerButton->object().Get<Rect>(), LocaHelper::GetStatName(Power),
            LocaHelper::GetStatDescription(Power));
}

void UI_Alpaca::OnAbilityButtonClick() {
    Explain(*m_ability->Get<Rect>(), m_abilityName->GetText(), m_abilityText->GetText());
}

}  // namespace tundrel
