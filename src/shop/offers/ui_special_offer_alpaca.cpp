#include "shop/offers/ui_special_offer_alpaca.h"

#include <algorithm>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/report.h"
#include "core/tell_player.h"
#include "core/texts.h"
#include "data/trends.h"
#include "economy/base_ressources_manager.h"
#include "engine/base/strings.h"
#include "engine/scene/type.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "shop/offers/ui_special_offer_panel.h"
#include "shop/special_offer_manager.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_SpecialOffer_Alpaca>()
                       .Call<&UI_SpecialOffer_Alpaca::StartButton>()
                       .Call<&UI_SpecialOffer_Alpaca::OnVoucherUse>()
                       .Call<&UI_SpecialOffer_Alpaca::CompareAlpaca>()
                       .Call<&UI_SpecialOffer_Alpaca::CloseCompare>();

bool IsTrend(const CombatStat& stat) { return CombatStatContainer::GetStatCategory(stat.Key) == StatCategory::Trend; }

void ShowRow(Object& row, const std::string& icon, const std::string& words, int now, int then) {
    row.Find("Icon")->Get<Image>()->SetSprite(icon);
    row.Find("Words")->Get<Text>()->SetText(words);
    row.Find("Now")->Get<Text>()->SetText(BaseRessourcesManager::RessourceFormating(now));
    const auto offered = row.Find("Then")->Get<Text>();
    offered->SetText(BaseRessourcesManager::RessourceFormating(then));
    offered->SetColor(Color::Hex(then > now ? 0x5D8546 : 0x8F573B));
    row.Find("Better")->SetActive(then > now);
}

}  // namespace

AlpacaWorth AlpacaWorth::Of(const Alpaca& alpaca) {
    const auto power = [&](const std::vector<CombatStat>& stats) {
        return CombatStatContainer::GetTradingPowerEstimateRounded(stats, alpaca.TradingPowerLevel());
    };
    std::vector<CombatStat> berries, others;
    for (const auto& stat : alpaca.CombatStats()) (stat.Key == StatType::Coolness ? berries : others).push_back(stat);
    const auto worn = CombatStatContainer::GetTradingStats(alpaca.GetEquippedItem()).combatStats;
    AlpacaWorth worth{.total = power(alpaca.GetEquippedCombatStats()), .byNature = power(others)};
    if (!worn.empty()) worth.accessories = power(worn);
    if (!berries.empty()) worth.berries = power(berries);
    for (const auto& stat : alpaca.CombatStats())
        if (IsTrend(stat)) worth.trend = stat.Value, worth.trendStat = stat.Key;
    return worth;
}

void UI_SpecialOffer_Alpaca::init() {
    const bool hasVoucher = Inventory::Instance().GetCountByType(AlpacaOfTheDay::Voucher) > 0;
    RealIAPButton->SetActive(!hasVoucher);
    VoucherPurchaseButton->SetActive(hasVoucher);
    ShowCompare(false);
    const auto alpaca = AlpacaOfTheDay::Get();
    if (!alpaca) return;
    rarityCard->SetRarity(alpaca->ItemRarity());
    PowerText->SetText(BaseRessourcesManager::RessourceFormating(AlpacaWorth::Of(*alpaca).total));
    const auto& skill = alpaca->SkillLevel();
    tradeSkill->setSkill(SkillsDisplayElement::Skill::Trading, skill.CombatLevel);
    woolSkill->setSkill(SkillsDisplayElement::Skill::Wool, std::max(1, skill.Making(ResourceType::Wool)));
    const auto& stats = alpaca->CombatStats();
    const auto trend = std::ranges::find_if(stats, IsTrend);
    TrendImage->object().Parent()->SetActive(trend != stats.end());
    if (trend == stats.end()) return;
    TrendImage->SetSprite(Trend::Of(trend->Key).icon);
    TrendText->SetText(LocaHelper::GetTrendName(Trend::Of(trend->Key).name));
}

void UI_SpecialOffer_Alpaca::Shown() {
    if (const auto alpaca = AlpacaOfTheDay::Get()) AlpacaPreview->SetAlpaca(alpaca);
}

std::string UI_SpecialOffer_Alpaca::Title() const {
    const auto alpaca = AlpacaOfTheDay::Get();
    return alpaca ? AsTyped(alpaca->Name) : "";
}

// --- Who would have to make room?

void UI_SpecialOffer_Alpaca::ShowCompare(bool on) {
    const bool isTeamFull = int(Booth::GetBoothAlpaca().size()) >= Booth::GetMaxAlpacaSlots();
    ComparePanel->SetActive(on);
    m_facts->SetActive(!on);
    CompareButton->SetActive(!on && isTeamFull);
    CloseCompareButton->SetActive(on);
    CompareButton->Parent()->SetActive(on || isTeamFull);
    AlpacaPreview->object().SetActive(!on);
    if (!on) UI_SpecialOffer_Alpaca::Shown();
    AlpacaComparePreview->object().SetActive(on);
    AlpacaOriginPreview->object().SetActive(on);
    m_suitcase->SetActive(!on);
}

bool UI_SpecialOffer_Alpaca::IsLookedAtCloser() const { return ComparePanel->IsActive(); }

void UI_SpecialOffer_Alpaca::CompareAlpaca() {
    const auto offered = AlpacaOfTheDay::Get(), own = AlpacaOfTheDay::WeakestOfTeam();
    if (!offered || !own) return;
    ShowCompare(true);
    Panel().SetTitle(texts::Insert(texts::Get("Offers/AOrB"), {AsTyped(own->Name), AsTyped(offered->Name)}));
    Panel().UpdateIdxText();
    AlpacaComparePreview->SetAlpaca(offered);
    AlpacaOriginPreview->SetAlpaca(own);
    const auto then = AlpacaWorth::Of(*offered), now = AlpacaWorth::Of(*own);
    const Trend& trend = Trend::Of(then.trendStat != StatType::None  ? then.trendStat
                                   : now.trendStat != StatType::None ? now.trendStat
                                                                     : StatType::PrestigeAttraction);
    struct Row {
        std::string icon, words;
        int AlpacaWorth::* value;
    };
    const Row rows[] = {{"stat-TradingPowerSummary", texts::Get("Offers/Together"), &AlpacaWorth::total},
                        {"item-Alpaca", texts::Get("Offers/ByNature"), &AlpacaWorth::byNature},
                        {"item-SunHat", texts::Get("Offers/Clothes"), &AlpacaWorth::accessories},
                        {"item-PowerBonbon", texts::Get("Offers/Berries"), &AlpacaWorth::berries},
                        {trend.icon, LocaHelper::GetTrendName(trend.name), &AlpacaWorth::trend}};
    for (int i = 0; i < int(std::size(rows)); ++i)
        ShowRow(ComparePanel->Child(i), rows[i].icon, rows[i].words, now.*rows[i].value, then.*rows[i].value);
    Report("alpaca_offer_compare", {{"own_alpaca_power", now.total}, {"offer_alpaca_power", then.total}});
}

void UI_SpecialOffer_Alpaca::CloseCompare() {
    if (!IsLookedAtCloser()) return;
    ShowCompare(false);
    Panel().SetTitle(Title());
    Panel().UpdateIdxText();
}

// --- It moves in

bool UI_SpecialOffer_Alpaca::HasPlace() {
    if (AlpacaOfTheDay::HasPlace()) return true;
    TellInPanel("AlpacaLimitReached", MessageKind::GOTOSTABLEMESSAGE);
    return false;
}

void UI_SpecialOffer_Alpaca::StartButton() {
    if (!AlpacaOfTheDay::Get() || !HasPlace()) return;
    AlpacaOfTheDay::AskedFor();
    HandOut();
}

void UI_SpecialOffer_Alpaca::OnVoucherUse() {
    if (!HasPlace() || !AlpacaOfTheDay::TakeForVoucher()) return;
    Bus::TriggerEvent(EventName::CloseAllPanels);
    SpecialOfferManager::Instance->UpdateOfferButton();
}

}  // namespace tundrel
