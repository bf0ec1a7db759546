/*
 * Builds one side's booth for a match and passes the match's ticks on to whoever stands there.
 * BoothInit comes first and only once, because it appends: it takes the items from the set's
 * table, wraps them in containers and then fills the counter. The starting call, the hits and the
 * special effects later walk that one list of containers, and a sale counts on the same list. The
 * random picks made here draw from the match's own luck.
 */
#include "trading/booth/trading_shop.h"

#include <algorithm>

#include "economy/gamedata_handler.h"
#include "items/booth_table.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "trading/match/trading_match.h"

namespace tundrel {

TradingShop::TradingShop(TradingMatch& match, int playerIdx)
    : m_match(match),
      m_playerIdx(playerIdx),
      m_boothPoints(MatchPlaces::Market().sides[playerIdx].CustomerBoothPoints) {}

void TradingShop::BoothInit(const TradingSet& tradingSet) {
    BoothTable table = GetBoothTable(tradingSet, InventoryOwner::TradingObjects);
    // The table is emptied here, so the code below has to read the members, as SetBooth and
    // SetProducts do.
    usedbooth = std::move(table.Booth);
    alpacas = std::move(table.Alpacas);
    workers = std::move(table.Worker);
    for (const auto& alpaca : alpacas)
        if (alpaca->IsHeroAlpaca()) heroIndicies.push_back(alpaca->HeroIndex);
    SetBooth();
    SetProducts();
}

void TradingShop::SetBooth() {
    const auto& places = m_match.places.sides[m_playerIdx];
    const auto add = [&](EntityType type, const auto& item, const std::vector<Place>& standing, std::size_t number) {
        // Whoever has a number past the last place shares that last place. The list needs at least
        // one place, since size() - 1 wraps around on an empty one.
        const engine::Vec3 position = standing[std::min(number, standing.size() - 1)].position;
        tradingElementContainers.push_back(std::make_shared<TradingElementContainer>(
            m_match, m_playerIdx, type, item, item->TradingPowerLevel(), item->GetEquippedCombatStats(), position));
    };
    if (usedbooth) {
        add(EntityType::Booth, usedbooth, {places.Booth}, 0);
        tradingElementContainers.back()->IsGolden = usedbooth->IsGolden();
    }
    // A lone alpaca takes place 0; several begin at place 1 and leave 0 free. With three places,
    // three alpacas get the numbers 1, 2 and 3, and the clamp in add puts the third on place 2
    // beside the second.
    for (std::size_t i = 0; i < alpacas.size(); ++i)
        add(EntityType::Alpaca, alpacas[i], places.Alpacas, i + (alpacas.size() > 1));
    for (std::size_t i = 0; i < workers.size(); ++i)
        add(EntityType::Worker, workers[i], places.Workers, i + (workers.size() > 1));
}

/// They sell what their workers carry, else whatever the farm can make in the colours of their alpacas.
void TradingShop::SetProducts() {
    constexpr int OnTheCounter = 50, Improvised = 4;
    std::vector<TradingPoduct> wares;
    for (const auto& worker : workers)
        for (const auto& item : worker->GetEquippedItem()) {
            const auto product = engine::Cast<FarmProduct>(item);
            wares.push_back(
                {product->ItemTypeName(), product->Level(), product->ItemRarity(), uint(product->GetStatID())});
        }
    // Stays empty as soon as a worker carries something, and then the loop below doesn't run.
    const auto makeable = wares.empty() ? GamedataHandler::GetAllAvailableProducts() : std::vector<std::string>();
    for (int i = 0; i < Improvised && !makeable.empty(); ++i) {
        TradingPoduct ware{makeable[std::size_t(m_match.luck.Range(0, int(makeable.size())))], 1};
        // Without alpacas the ware keeps the rarity and look that TradingPoduct starts with.
        if (!alpacas.empty()) {
            const auto& alpaca = alpacas[std::size_t(m_match.luck.Range(0, int(alpacas.size())))];
            ware.Rarity = alpaca->ItemRarity();
            ware.LookID = uint(alpaca->GetStatID());
        }
        wares.push_back(std::move(ware));
    }
    // Draws with repetition, so a ware can lie there many times and another not at all. Without
    // wares the counter stays empty.
    for (int i = 0; i < OnTheCounter && !wares.empty(); ++i)
        tradingPoducts.push_back(wares[std::size_t(m_match.luck.Range(0, int(wares.size())))]);
}

void TradingShop::initTradingShopEntities() {
    for (const auto& entity : tradingElementContainers) entity->initTradingEntity();
}

void TradingShop::CalculateEntityDmgTick(const TradingElementContainer::Customers& customers,
                                         TradingBalanceManager::EntityDramaBehavior drama, float balancingModifier) {
    for (const auto& entity : tradingElementContainers)
        entity->CalculateBoothDmgTick(customers, balancingModifier, drama);
}

void TradingShop::ExecuteSpecialCombatEffects() {
    for (const auto& entity : tradingElementContainers) entity->ExecuteSpecialCombatEffects();
}

TradingShop::Entities TradingShop::GetTradingEntity(EntityType type) const {
    Entities found;
    std::ranges::copy_if(tradingElementContainers, std::back_inserter(found),
                         [&](const auto& entity) { return entity->EntityType() == type; });
    return found;
}

const Place* TradingShop::NextBoothslot() { return m_boothPoints.Next(m_match.luck); }

void TradingShop::ShoppingAction(CustomerBehaviour& customer, bool shopAll) {
    if (tradingPoducts.empty()) return;
    const auto sell = [&](const TradingPoduct& product) {
        m_match.Sold(product, int(customer.decidedSide));
        // One sale counts for everyone at the booth: a full counter of 50 sold at once adds 50 to
        // each container. The wares themselves stay on the counter.
        for (const auto& entity : tradingElementContainers) ++entity->m_tradingStatistik.SoldWareCount;
    };
    if (shopAll)
        std::ranges::for_each(tradingPoducts, sell);
    else
        sell(tradingPoducts[std::size_t(m_match.luck.Range(0, int(tradingPoducts.size())))]);
}

}  // namespace tundrel
