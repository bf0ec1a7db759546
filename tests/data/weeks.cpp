#include "data/weeks.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <span>
#include <tuple>

#include "core/fallback_state.h"
#include "data/goods.h"
#include "data/products.h"
#include "economy/base_ressources_manager.h"
#include "economy/berries.h"
#include "economy/gamedata_handler.h"
#include "economy/openings.h"
#include "economy/progress_manager.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/strings.h"
#include "engine/scene/world.h"
#include "farm/jobs/job_table.h"
#include "farm/jobs/product_recipe.h"
#include "farm/new_farm.h"
#include "farm/rooms/room_improvements.h"
#include "farm/rooms/types/shearing_room.h"
#include "items/booth_table.h"
#include "items/combat_stats.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/lootbox.h"
#include "items/mission_replay.h"
#include "online/farm_name.h"
#include "quests/achievement_manager.h"
#include "quests/gifts/daily_reward.h"
#include "quests/quest_claims.h"
#include "quests/quest_manager.h"
#include "scenes/item_factory.h"
#include "show/show_rewards.h"
#include "show/show_rules.h"
#include "support/new_farm.h"
#include "trading/data/trading_balance_manager.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/expected_team.h"
#include "ui/characters/alpaca/alpaca_sale.h"
#include "world/replays/mission_replay_manager.h"

namespace tundrel {

namespace {

using engine::Shared;
using Data = GamedataHandler;
using Mission = std::pair<int, int>;
using Amounts = std::array<int, 4>;  // coins, food, wood, metal

constexpr auto Me = InventoryOwner::Me;
constexpr double Day = 24 * 60;   // all times are minutes
constexpr double LastMinute = 1;  // of a sitting, in which nothing begins
constexpr double Tap = 0.1, ToMarket = 0.6, Replay = 2.5, Ride = 4.5, Show = 2.5, Story = 6, Lesson = 0.7;  // his own
constexpr double PairOfTools = 25, PairsAhead = 4;  // what the laboratory makes while he is away
constexpr double NextHand = 240, NextOffers = 240, HikeTime = 240;
constexpr std::size_t Builders = 2, Places = 2;
constexpr int StepsPerLevel = 5, SavedDiamonds = 60, Litter = 4, BusesOfARide = 22;
constexpr std::array Makers{"OnlineShop", "Kitchen", "LumberMill", "RecyclingYard"};
constexpr std::array Kinds{"coins", "food", "wood", "metal"};
constexpr std::array CollectedIn{"CGIR", "CFIR", "CWIR", "CMIR"};  // how medals count them
constexpr std::array BoothParts{SlotPosition::Booth, SlotPosition::Stage, SlotPosition::Addon, SlotPosition::MiniAddon};

Inventory& Farm() { return Inventory::Instance(); }
BaseRessourcesManager& Purse() { return *BaseRessourcesManager::Instance; }
int Office() { return int(Farm().GetHQLevel()); }
int PlayerLevel() { return std::max(1, Data::GetPlayerLevel().Level); }
bool IsWon(Mission mission) { return ProgressManager::Instance->AllreadyCompleted(mission.first, mission.second); }
void Count(const std::string& counter, int change) {
    if (change != 0) ProgressManager::Instance->ChangeValue(FilterCategory::Amount, counter, change);
}

/// The rooms of a type where nobody is hammering.
std::vector<Shared<Building>> Working(const std::string& type) {
    std::vector<Shared<Building>> rooms;
    for (const auto& item : Farm().GetItemByName(type))
        if (auto room = item->As<Building>(); room->IsBuilded) rooms.push_back(std::move(room));
    return rooms;
}
int BestLevel(const std::string& type) {
    int best = 0;
    for (const auto& room : Working(type)) best = std::max(best, int(room->Level()));
    return best;
}
template <class Size>
int PlacesIn(const std::string& type, Size size) {
    int places = 0;
    for (const auto& room : Working(type)) places += size(room->Level());
    return places;
}

int Skill(const Alpaca& alpaca) { return alpaca.SkillLevel().CombatLevel + alpaca.SkillLevel().ProduceLevel; }

/// A rare one that knows little learns to be the better trader.
std::pair<Rarity, int> Promise(const Shared<Alpaca>& alpaca) { return {alpaca->ItemRarity(), Skill(*alpaca)}; }

SpawnElement Element(TradingElementType type, const Item& item, Rarity rarity, std::vector<CombatStat> stats) {
    SpawnElement element;
    element.TradingElementType = type, element.TypeName = item.ItemTypeName(), element.ItemLevel = item.Level();
    element.Rarity = rarity, element.combatStats = std::move(stats);
    return element;
}

class Player {
public:
    Player() {
        for (const auto& room : InitBaseSpawn::Load().BasicSpawn)
            Building::Create(0, room.BuildingLevel, room.BuildingType, true, Me)->IsBuilded = true;
        for (int i = 0; i < 3; ++i) Welcome(1, Rarity::common);
        Data::UpdatePlayerLevel();
        LearnEverything();
    }

    std::vector<FarmDay> Live(const Habit& habit, int days) {
        std::vector<FarmDay> diary;
        m_now = habit.sessions[0].first;
        for (int day = 0; day < days; ++day) {
            m_today = {.day = day + 1};
            m_missed.clear();
            m_litter = 0;
            m_replays = {};
            TakeGift();
            for (const auto& [opens, minutes] : habit.sessions) {
                const double away = day * Day + opens - m_now;
                engine::clock::Sleep(away * 60);  // today's tasks are dealt by the game's clock
                m_today.sittings.emplace_back();
                Pass(away);
                if (m_today.sittings.size() == 1) m_today.marketsReady = MarketsReady();
                Session(m_now + minutes);
            }
            diary.push_back(Evening());
            if (ProgressManager::Instance->GetNextLevel() == Data::BARRIER_MISSION &&
                Office() == int(Data::MAX_HQ_LEVEL))
                break;
        }
        return diary;
    }

private:
    struct Hand {
        int trade, makes;
        std::size_t room;  // of Makers
        int All() const { return trade + makes; }
    };
    struct Job {
        double ends;
        Shared<Building> room;
        uint level;
    };
    struct Wish {
        std::string type;
        Shared<Building> room;  // none yet
        uint level;
        Amounts Price() const {
            const auto& row = Data::GetBuildingInfoData(type, level);
            return {int(row.AlpacaCoinCost), 0, int(row.WoodCost), int(row.MetalCost)};
        }
    };
    struct Nest {
        double ends = 0;
        int level = 0;
        Rarity rarity{};
        std::array<Shared<Alpaca>, 2> parents;
    };

    // --- Time and purse

    void Spend(double minutes) { Pass(minutes), m_today.played += minutes; }
    void Pass(double minutes) {
        m_now += minutes;
        m_rides =
            std::min(m_rides + minutes / EndlessTickets.REFRESH_TICKET_MIN, double(EndlessTickets.MAX_TICKET_COUNTER));
        m_shows =
            std::min(m_shows + minutes / TalentTickets.REFRESH_TICKET_MIN, double(TalentTickets.MAX_TICKET_COUNTER));
        const auto isDone = [&](const Job& job) {
            if (job.ends > m_now) return false;
            job.room->ChangeLevel(job.level);
            job.room->IsBuilded = true;
            const std::string type = job.room->ItemTypeName();  // each level of these opens something
            News(type + " " + std::to_string(job.level), job.level == 1 || type == "Office" || type == "Research");
            if (type == "Office") Working("BoothShowcase")[0]->ChangeLevel(job.level);
            return true;
        };
        if (std::erase_if(m_jobs, isDone) > 0) Data::UpdatePlayerLevel();
        for (std::size_t kind = 0; kind < Makers.size(); ++kind) {
            const auto rooms = Working(Makers[kind]);
            double points = 0;
            for (std::size_t i = Sellers(); i < m_hands.size(); ++i)
                points += m_hands[i].room == kind ? m_hands[i].makes : 0;
            for (const auto& room : rooms) {
                const auto& row = Data::GetResourceData(Makers[kind], room->Level());
                const Amounts holds{row.GoldCapacity, row.FoodCapacity, row.WoodCapacity, row.MetalCapacity};
                const double made = 60 * minutes * double(row.PerSecond(float(points) / float(rooms.size())));
                m_made[room] = std::min(m_made[room] + made, double(holds[kind]));
            }
        }
        for (const auto& room : Working("ShearingRoom"))
            m_made[room] = std::min(m_made[room] + 2 * minutes, double(Data::GetShearingContainerCapacity(*room, 0)));
    }

    void Earn(const Amounts& amounts) {
        using Add = bool (BaseRessourcesManager::*)(int, bool, bool);
        constexpr std::array<Add, 4> add{&BaseRessourcesManager::AddAlpacaCoins, &BaseRessourcesManager::AddFood,
                                         &BaseRessourcesManager::AddWood, &BaseRessourcesManager::AddMetal};
        for (std::size_t kind = 0; kind < add.size(); ++kind)
            if (amounts[kind] != 0) (Purse().*add[kind])(amounts[kind], true, false);
    }
    static Amounts Held() {
        const auto& purse = Purse().PlayerPurse();
        return {purse.AlpacaCoins, purse.Food, purse.Wood, purse.Metal};
    }
    static Amounts Limits() {
        auto& purse = Purse().PlayerPurse();
        return {purse.GetAlpacaCoinLimit(), purse.GetFoodLimit(), purse.GetWoodLimit(), purse.GetMetalLimit()};
    }
    bool Pay(const Amounts& cost, const std::string& what) {
        for (std::size_t kind = 0; kind < cost.size(); ++kind)
            if (cost[kind] > Held()[kind]) return Miss(std::string(Kinds[kind]) + " for " + what);
        Earn({-cost[0], -cost[1], -cost[2], -cost[3]});
        return true;
    }
    bool Miss(const std::string& what) { return ++m_missed[what], false; }
    void News(const std::string& what, bool isSurprise = true) {
        if (!m_known.insert(what).second) return;
        m_today.news.push_back(what);
        if (isSurprise) m_today.sittings.back().push_back(what), m_toRead += Lesson;
    }
    void Receive(const DailyGift& gift) {
        if (gift.type == "Wool")
            m_wool += gift.amount;
        else if (gift.type == "Yarn")
            m_yarn += gift.amount;
        else
            GiveToPlayer(gift);
        Unpack();
    }
    void Open(const std::string& gift) {
        if (gift.empty() || gift == "No Reward" || gift == "-1") return;
        if (Farm().GetPackageCategorieByItem(gift) == "LOOTBOX") return Receive({gift, 1});
        ItemFactory::Instance->GetLootboxItem(gift, true, 0, -1, Me, false);
    }
    /// Whatever is closed is opened, and tickets go to the others.
    void Unpack() {
        for (const auto& box : Farm().GetLootboxes(Me))
            for (int left = box->GetStackSize(); left > 0; --left) box->OpenObject(true);
        if (const auto tickets = Farm().GetFirstItem("Auction Tickets")) {
            m_tickets += int(tickets->Level());
            tickets->ChangeLevel(0);
        }
    }

    /// With what lies in the storage and what the kitchens have cooked.
    double MarketsReady() {
        double food = Held()[1];
        for (const auto& kitchen : Working("Kitchen")) food += m_made[kitchen];
        const auto next = ProgressManager::Instance->GetNextLevel();
        return food /
               std::max(1, int(Data::GetTradingMissionInfoData(uint(next.first + 1), uint(next.second + 1)).FoodCost));
    }

    // --- A session

    void Session(double ends) {
        Spend(Tap);
        m_isPlaying = true;
        Hire();
        Hike();
        while (m_now < ends) {
            const double before = m_now;
            Collect();
            GoToSchool();
            Breed();
            Hammer();
            Craft();
            MakePieces();
            Visit();
            Claim();
            GoToMarket(ends) || GoToReplay(ends) || GoToShow(ends) || RideTheBus(ends) || BuyTickets(ends);
            if (m_toRead > 0) Spend(std::exchange(m_toRead, 0));
            if (m_now > before) continue;
            if (ends - m_now < LastMinute) break;
            if (m_today.idle == 0) m_today.busyFor = m_today.played;
            m_today.idle += 0.5;
            Spend(0.5);
        }
        m_isPlaying = false;
        GoToSchool();  // for the night the traders, too
        auto& medals = *AchievementManager::Instance;
        medals.CheckAchievements();
        for (const auto& medal : std::vector(medals.GetAchievementElements())) medals.completeAchievement(medal);
    }

    int Empty(const Shared<Building>& room) {
        const int found = int(m_made[room]);
        m_made[room] -= found;
        return found;
    }
    void Collect() {
        constexpr double Round = 3;
        if (m_now < m_nextRound) return;
        m_nextRound = m_now + Round;
        for (std::size_t kind = 0; kind < Makers.size(); ++kind)
            for (const auto& room : Working(Makers[kind])) {
                Amounts amounts{};
                amounts[kind] = std::max(0, std::min(int(m_made[room]), Limits()[kind] - Held()[kind]));
                m_made[room] -= amounts[kind];  // what finds no place stays
                Earn(amounts);
                Count(CollectedIn[kind], amounts[kind]);
            }
        for (const char* type : Makers) Spend(Tap / 4 * double(Working(type).size()));
        auto herd = AtHome();
        std::ranges::sort(herd, std::greater(), [](auto& alpaca) { return alpaca->SkillLevel().ProduceLevel; });
        for (const auto& room : Working("ShearingRoom")) {
            const int cycles = Empty(room);
            for (std::size_t place = 0; place < Places && !herd.empty(); ++place, herd.erase(herd.begin())) {
                const int wool =
                    cycles * Data::GetShearingInfoData(uint(herd[0]->SkillLevel().ProduceLevel)).WoolAmount;
                m_wool += wool;
                for (const char* counter : {"Wool", "CWOIR"}) Count(counter, wool);
                Count(ShearingRoom::COLLECTWOOL, cycles > 0);
            }
        }
        const auto& spindle = Data::gameData().SpindleInfoDataTable.SpindleInfoData;
        const int level = BestLevel("Spindle");
        if (!level || m_yarn >= m_yarnWanted) return;
        const auto& row = spindle[uint(level)];
        const int turns = std::min(int((m_now - m_spun) / row.TimeToProduce), m_wool / 2 / row.WoolCost);
        if (turns <= 0) return;
        m_wool -= turns * row.WoolCost, m_yarn += turns * row.ProducedYarn, m_spun = m_now;
    }

    // --- Alpacas and hands

    void Welcome(int level, Rarity rarity) {
        const auto alpaca = Alpaca::Create(0, uint(level), std::string(Alpaca::ADAULT_KEY), true, std::nullopt, Me);
        alpaca->SetRarity(rarity);
        alpaca->SetCombatStats(Alpaca::GetCombatValues(false, rarity, uint(alpaca->SkillLevel().CombatLevel),
                                                       Data::GetAlpacaStatTemplateData(level), false));
        m_herd.push_back(alpaca);
        std::ranges::sort(m_herd, std::greater(), [](auto& each) { return each->GetTradingPower(); });
    }
    /// Who promises least makes room, unless the newcomer promises even less. The best traders stay.
    bool HasRoomFor(Rarity rarity, int skill) {
        if (int(m_herd.size()) < PlacesIn("Stable", Data::GetStableSize)) return true;
        const auto worst = std::ranges::min_element(m_herd.begin() + std::min<std::ptrdiff_t>(3, m_herd.size() - 1),
                                                    m_herd.end(), {}, Promise);
        if (Promise(*worst) > std::pair(rarity, skill) && !Asks("SELL")) return Miss("places in the stable");
        m_tickets += alpaca_sale::TicketsFor(**worst);
        Count("Sell", 1);
        for (auto& [school, pupils] : m_pupils) pupils.erase(*worst);
        Farm().RemoveDynamicID((*worst)->UniqueID);
        m_herd.erase(worst);
        return true;
    }
    void Breed() {
        const auto rooms = Working("LoveShack");
        m_nests.resize(rooms.size());
        for (std::size_t i = 0; i < rooms.size(); ++i) {
            auto& nest = m_nests[i];
            if (nest.ends > m_now || m_litter >= Litter) continue;
            if (nest.ends != 0 && HasRoomFor(nest.rarity, nest.level + 1)) {
                Welcome(nest.level, nest.rarity);
                ++m_litter;
                Count("BreedBaby", 1);
                Spend(2 * Tap);
            }
            nest = {};
            auto herd = AtHome();
            if (herd.size() < 2) continue;
            std::ranges::sort(herd, std::greater(), Promise);
            const auto [low, end] =
                Data::BreedingLevelRange(rooms[i]->Level(), (Skill(*herd[0]) + Skill(*herd[1])) / 2);
            nest.level = engine::random::Range(low, end);
            nest.rarity = Data::GetBreedingProbabilityInfoData(herd[0]->ItemRarity(), herd[1]->ItemRarity(), *rooms[i]);
            nest.ends = m_now + Data::GetBreedingInfoData(uint(nest.level)).BreedingTime +
                        Data::GetGrowupTimeByLevel(uint(nest.level));
            nest.parents = {herd[0], herd[1]};
            Spend(2 * Tap);
        }
    }
    /// Who stands at the booth. `m_herd` begins with the best traders.
    std::span<const Shared<Alpaca>> Traders() const {
        return std::span(m_herd).first(std::min<std::size_t>(m_herd.size(), 1 + (Office() >= 3) + (Office() >= 10)));
    }
    bool IsParent(const Shared<Alpaca>& alpaca) const {
        return std::ranges::any_of(
            m_nests, [&](const Nest& nest) { return nest.ends > m_now && std::ranges::count(nest.parents, alpaca); });
    }
    /// Who has no other place.
    std::vector<Shared<Alpaca>> AtHome() const {
        auto herd = m_herd;
        std::erase_if(herd, [this](auto& each) {
            return IsParent(each) || std::ranges::count(Traders(), each) ||
                   std::ranges::any_of(m_pupils, [&](auto& school) { return school.second.contains(each); });
        });
        return herd;
    }
    void GoToSchool() {
        Learn("Barbershop", &SkillLevel::CombatLevel, 5);
        Learn("FitnessRoom", &SkillLevel::ProduceLevel, 40);
    }
    /// The most promising learn; a lesson that is over waits for a tap. Traders stay at the booth while he plays.
    void Learn(const std::string& school, int SkillLevel::* learnt, int above) {
        const std::size_t places = Working(school).size() * Places;
        const int most = 10 * BestLevel(school) + above;
        auto& pupils = m_pupils[school];
        for (auto& [alpaca, began] : pupils) {
            auto skill = alpaca->SkillLevel();
            if (skill.*learnt >= most || m_now - began < Data::GetTrainingTime(uint(skill.*learnt))) continue;
            ++(skill.*learnt);
            alpaca->ChangeSkillLevel(skill);
            began = m_now;
            Spend(Tap / 2);
        }
        const auto before = std::exchange(pupils, {});
        auto herd = m_herd;
        std::ranges::sort(herd, std::greater(), Promise);
        for (const auto& alpaca : herd) {
            if (pupils.size() == places) return;
            if (alpaca->SkillLevel().*learnt >= most || IsParent(alpaca)) continue;
            if (school != "Barbershop" && m_pupils["Barbershop"].contains(alpaca)) continue;
            if (m_isPlaying && std::ranges::count(Traders(), alpaca)) continue;
            const auto known = before.find(alpaca);
            pupils.emplace(alpaca, known == before.end() ? m_now : known->second);
            if (known == before.end()) Spend(Tap);
        }
    }
    void Visit() {
        if (m_now < m_nextOffers || !opens::AuctionHouse.IsReached()) return;
        m_nextOffers = m_now + NextOffers;
        const auto& row = Data::GetAuctionBuyData();
        const std::array shares{row.ToCommon, row.ToUnCommon, row.ToRare, row.ToEpic, row.ToLegendary};
        for (int card = 0; card < 3; ++card) {
            float drawn = engine::random::Range(0.0f, 100.0f);
            std::size_t rarity = 0;
            while (rarity + 1 < shares.size() && drawn > shares[rarity]) drawn -= shares[rarity++];
            const int level = PlayerLevel() + (card == 0 ? 5 : 0),
                      price = Data::GetAuctionBuyDataByRarity(Rarity(rarity));
            const auto& premium = Data::GetPremiumTransferData(true, false);
            const std::array diamonds{0, 0, premium.AuctionHouseAlpacaPriceRare, premium.AuctionHouseAlpacaPriceEpic,
                                      premium.AuctionHouseAlpacaPriceLegendary};
            const bool isPaidInDiamonds = m_tickets < price && diamonds[rarity] > 0 &&
                                          Purse().PlayerPurse().PremiumCoins >= diamonds[rarity] + SavedDiamonds;
            if ((m_tickets < price && !isPaidInDiamonds) || !HasRoomFor(Rarity(rarity), level + 1)) continue;
            if (isPaidInDiamonds)
                Purse().AddPremiumCoins(-diamonds[rarity], false);
            else
                m_tickets -= price;
            Welcome(level, Rarity(rarity));
            Count("Buy", 1);
            Spend(2 * Tap);
        }
    }
    static std::size_t Sellers() { return 1 + (Office() >= 5); }
    void Hire() {
        const auto greet = [&](Hand hand) {
            const auto others = m_hands.begin() + std::ptrdiff_t(std::min(Sellers(), m_hands.size() - 1));
            const auto worst = std::ranges::min_element(others, m_hands.end(), {}, &Hand::All);
            if (int(m_hands.size()) < PlacesIn("LivingQuarter", Data::GetLivingSize))
                m_hands.push_back(hand);
            else if (worst->All() < hand.All() || m_hands[0].trade < hand.trade)
                *worst = hand;
            std::ranges::sort(m_hands, std::greater(), &Hand::trade);
        };
        if (m_hands.size() == 1 && IsWon({0, 0})) return greet({1, 5, 1});
        if (Office() < 2 || m_now < m_nextHand) return;
        m_nextHand = m_now + NextHand;
        if (m_hands[0].trade <= 19 && IsWon({2, 0})) return greet({21, 1, 0});
        if (m_hands[0].trade <= 9 && IsWon({1, 1})) return greet({12, 1, 0});
        const int trade = engine::random::RangeInclusive(1, PlayerLevel());
        greet({trade, PlayerLevel() + 1 - trade, std::size_t(engine::random::Range(0, Office() < 4 ? 3 : 4))});
    }

    // --- Products

    int Knows(const std::string& product) const {
        const auto found = m_products.find(product);
        return found == m_products.end() ? 0 : int(found->second->Level());
    }
    static std::size_t WaresOf(const Hand& seller) { return std::size_t(std::min(3, seller.trade / 10 + 1)); }
    bool IsAtCap(const std::string& workshop) const {
        const int cap = int(Data::GetProductLevelCap(BestLevel(workshop), workshop));
        return std::ranges::any_of(m_products, [&](auto& each) {
            return WorkshopOf(each.first) == workshop && int(each.second->Level()) >= cap;
        });
    }
    void Craft() {
        for (const auto& product : AllProducts()) {
            const auto workshop = WorkshopOf(product);
            if (Knows(product) || !BestLevel(workshop) || !ProductRecipe::MarketBefore(product).empty()) continue;
            const auto& price = Data::GetProductRecipeInfoData(product);
            if (BestLevel(workshop) < Data::GetProductRecipeInfoDataLevel(workshop, product)) continue;
            if (!Pay({int(price.GoldCost), 0, int(price.WoodCost), int(price.MetalCost)}, product)) continue;
            for (const auto owner : {InventoryOwner::RecipeLevel, Me})
                m_products[product] = FarmProduct::Create(0, 1, product, true, std::nullopt, owner);
            News(product);
        }
        while (Knit()) Spend(Tap);
    }
    /// The lowest of those that are worn or asked for.
    bool Knit() {
        std::size_t worn = 0;
        for (std::size_t i = 0; i < std::min(Sellers(), m_hands.size()); ++i) worn += WaresOf(m_hands[i]);
        std::vector<std::pair<int, std::string>> order;
        for (const auto& [product, item] : m_products) order.emplace_back(-int(item->Level()), product);
        std::ranges::sort(order);
        for (std::size_t i = order.size(); i-- > 0;) {
            const auto& [level, product] = order[i];
            const uint next = uint(1 - level);
            if (i >= worn && !Asks("UPGRADEITEM-" + product)) continue;
            if (IsAtCap(WorkshopOf(product)) &&
                next > Data::GetProductLevelCap(BestLevel(WorkshopOf(product)), WorkshopOf(product))) {
                Miss("a better " + WorkshopOf(product));
                continue;
            }
            const int wool = StepsPerLevel * Data::GetItemRessouceCost(product, next, "Wool");
            m_yarnWanted = StepsPerLevel * Data::GetItemRessouceCost(product, next, "Yarn");
            if (m_wool < wool) return Miss("wool");
            if (m_yarn < m_yarnWanted) return Miss("yarn");
            m_wool -= wool, m_yarn -= m_yarnWanted;
            for (const auto& item : Farm().GetItemByName(product)) item->ChangeLevel(next);
            return true;
        }
        return false;
    }

    /// From what worse pieces of the booth leave, the workshop makes a good one where it is needed most.
    void MakePieces() {
        const auto workshops = Working("DecorationWorkshop");
        if (workshops.empty() || m_pieceEnds > m_now) return;
        if (m_pieceEnds != 0) {
            const auto compared = [&](SlotPosition slot) {
                return m_pieces[slot] ? m_pieces[slot]->GetCompareValue() : 0;
            };
            const auto types =
                Farm().GetPossibleDecorationBySlotPos(*std::ranges::min_element(BoothParts, {}, compared), false);
            ItemFactory::Instance->GetFixedDecoItem(*engine::random::Pick(types), true,
                                                    Data::GetDecoCraftingLevel(workshops[0]->Level()), m_pieceRarity,
                                                    Me);
        }
        m_pieceEnds = 0;
        for (const auto rarity : {Rarity::legendary, Rarity::epic, Rarity::rare, Rarity::uncommon}) {
            if (m_parts < Data::GetDecoCraftingCost(rarity)) continue;
            m_parts -= Data::GetDecoCraftingCost(rarity);
            m_pieceEnds = m_now + Data::GetDecoCraftingTime(*workshops[0], m_pieceRarity = rarity);
            return Spend(2 * Tap);
        }
    }

    // --- Building

    /// What holds the farm up comes first, then what is cheapest.
    std::vector<Wish> Wishes() const {
        std::vector<Wish> wishes;
        for (const auto& type : Farm().GetAllTypesByCategory("buildings")) {
            if (type == "Office" || type == "Stairs" || type == "Entrance" || type == "BoothShowcase" ||
                !opens::OfRoom(type).IsReached())
                continue;
            const uint top = std::min(Data::GetMaxBuildingLevelByHQ(type), Data::MaxBuildingLevel(type));
            for (const auto& room : Working(type))
                if (room->Level() < top) wishes.push_back({type, room, room->Level() + 1});
            if (int(Farm().GetItemByName(type).size()) < Data::CurrentMaxRoomLimit(type))
                wishes.push_back({type, nullptr, 1});
        }
        std::ranges::sort(wishes, {}, [this](const Wish& wish) {
            const bool isTrader =
                wish.type == "Barbershop" && m_herd[0]->SkillLevel().CombatLevel >= 10 * BestLevel("Barbershop") + 5;
            return std::tuple(!isTrader && !IsAtCap(wish.type), wish.Price()[0], wish.type);
        });
        return wishes;
    }
    void Hammer() {
        for (const char* home : {"Stable", "LivingQuarter"})
            for (const auto& room : Working(home))
                for (const auto& improvement : ImprovementsOf(room))
                    if (improvement.CanImprove() && improvement.Improve()) Spend(Tap / 2);
        for (auto wishes = Wishes();; wishes = Wishes()) {
            if (wishes.empty() && m_jobs.empty() && Office() < int(Data::MAX_HQ_LEVEL)) {
                const auto asked = Data::GetHQUpgradeRequirement();
                for (const auto& each : asked) Miss("office: " + each->ToString());
                if (asked.empty()) wishes.push_back({"Office", Working("Office")[0], uint(Office()) + 1});
            }
            if (wishes.empty()) return;
            if (m_jobs.size() == Builders && !Hurry(wishes[0])) return;
            const auto wish = std::ranges::find_if(wishes, [&](const Wish& each) {
                return (&each == &wishes[0] && Fill(each.Price())) || Pay(each.Price(), each.type);
            });
            if (wish == wishes.end()) return;
            const auto room = wish->room ? wish->room : Building::Create(0, 1, wish->type, true, Me);
            room->IsBuilded = false;
            m_jobs.push_back(
                {m_now + Data::GetBuildingInfoData(wish->type, wish->level).BuildingTime, room, wish->level});
            Spend(2 * Tap);
        }
    }
    /// Many diamonds also pay what is missing for the next room.
    bool Fill(const Amounts& price) {
        constexpr std::array types{ResourceType::AlpacaCoin, ResourceType::Food, ResourceType::Wood,
                                   ResourceType::Metal};
        int diamonds = 0;
        for (std::size_t kind = 0; kind < types.size(); ++kind)
            diamonds += Purse().GetPremiumCost(types[kind], std::max(0, price[kind] - Held()[kind]));
        if (diamonds == 0 || diamonds > Purse().PlayerPurse().PremiumCoins - 2 * SavedDiamonds) return false;
        Purse().AddPremiumCoins(-diamonds, false);
        Amounts paid = price;
        for (std::size_t kind = 0; kind < paid.size(); ++kind) paid[kind] = -std::min(paid[kind], Held()[kind]);
        Earn(paid);
        return true;
    }
    /// Diamonds send the builders on when there is something that they could begin.
    bool Hurry(const Wish& wish) {
        Miss("builders");
        for (std::size_t kind = 0; kind < Kinds.size(); ++kind)
            if (wish.Price()[kind] > Held()[kind]) return false;
        auto& next = *std::ranges::min_element(m_jobs, {}, &Job::ends);
        const int diamonds = Purse().PremiumBuildingTimeCost(int((next.ends - m_now) * 60), false);
        if (Purse().PlayerPurse().PremiumCoins < diamonds + SavedDiamonds) return false;
        Purse().AddPremiumCoins(-diamonds, false);
        next.ends = m_now;
        Spend(Tap);
        return true;
    }

    // --- Markets

    /// What the green arrow in the booth's panel goes by.
    int BoothPower(const Shared<DecorationItem>& tried = nullptr) const {
        std::vector<CombatStat> stats;
        uint levels = 0, pieces = 0;
        const auto add = [&](const DecorationItem& piece) {
            for (const auto& stat : piece.CombatStats()) stats.push_back(stat);
            levels += piece.Level(), ++pieces;
        };
        for (const auto& [slot, piece] : m_pieces)
            if (piece && !(tried && slot == tried->m_slotPosition)) add(*piece);
        if (tried) add(*tried);
        return pieces ? CombatStatContainer::GetTradingPowerEstimateRounded(stats, levels / pieces) : 0;
    }
    TradingSet Team() {
        std::ranges::sort(m_herd, std::greater(), [](auto& each) { return each->GetTradingPower(); });
        for (const auto& piece : Farm().GetDecoration(Me, true)) {
            auto& best = m_pieces[piece->m_slotPosition];
            if (best == piece) continue;
            const auto worse = !best || BoothPower(piece) > BoothPower() ? std::exchange(best, piece) : piece;
            if (!worse) continue;
            m_parts += Data::GetDecoScraps(worse->ItemRarity());
            Farm().RemoveDynamicID(worse->UniqueID);
        }
        TradingSet team;
        auto& booth = team.spawnElements.emplace_back();
        booth.TradingElementType = TradingElementType::Booth, booth.TypeName = "Booth", booth.ItemLevel = 1;
        for (const auto& [slot, piece] : m_pieces)
            booth.equipedSpawnElements.push_back(
                Element(TradingElementType::Deco, *piece, piece->ItemRarity(), piece->CombatStats()));
        std::vector<Shared<FarmProduct>> wares;
        for (const auto& [type, item] : m_products) wares.push_back(item);
        std::ranges::sort(wares, {}, [](auto& item) { return item->Level(); });
        for (std::size_t i = 0; i < std::min(Sellers(), m_hands.size()); ++i) {
            EquippableSpawnElement seller;
            seller.TradingElementType = TradingElementType::Worker, seller.TypeName = "Worker";
            seller.ItemLevel = uint(seller.skillLevel.CombatLevel = m_hands[i].trade);
            for (std::size_t slot = 0; slot < WaresOf(m_hands[i]) && !wares.empty(); ++slot, wares.pop_back()) {
                const auto& item = *wares.back();
                seller.equipedSpawnElements.push_back(
                    Element(TradingElementType::Wares, item, Rarity::common,
                            Data::GetProductInfoDataStats(item.ItemTypeName(), item.Level())));
            }
            team.spawnElements.push_back(seller);
        }
        for (const auto& trader : Traders()) {
            auto& alpaca = team.spawnElements.emplace_back();
            static_cast<SpawnElement&>(alpaca) =
                Element(TradingElementType::Alpaca, *trader, trader->ItemRarity(), trader->CombatStats());
            alpaca.skillLevel.CombatLevel = trader->SkillLevel().CombatLevel;
        }
        return team;
    }
    std::shared_ptr<TradingSequence> MeetAt(const TradingSequence& market) {
        auto sequence = std::make_shared<TradingSequence>(market);
        sequence->PlayerTraidingSet = Team();
        return sequence;
    }
    /// Won or not, and how long it took.
    std::pair<bool, double> Match(Mission mission, const std::shared_ptr<TradingSequence>& sequence) {
        const double power = double(GetSumOfPowerEstimates(sequence->PlayerTraidingSet)) /
                             GetSumOfPowerEstimates(sequence->EnemyTraidingSet);
        const bool isBoss = sequence->IsBossMission(), hasTools = (isBoss || m_tries > 0) && HasTools();
        const auto story = Play(sequence, ++m_seed, hasTools);
        m_today.matches.push_back({{mission.first + 1, mission.second + 1}, isBoss, hasTools, ++m_tries, power, story});
        return {story.isWon, story.seconds / 60};
    }
    /// The laboratory makes two for a match that needs them.
    bool HasTools() {
        if (!BestLevel("Research")) return false;
        m_toolsFrom = std::max(m_toolsFrom, m_now - PairsAhead * PairOfTools);
        if (m_now - m_toolsFrom < PairOfTools) return false;
        CostModul cost;
        for (const char* tool : {"Megaphone", "Confetti"}) {
            const auto each = Data::GetUseableCostModul(tool, uint(Office()));
            for (int CostModul::* part :
                 {&CostModul::AlpacaCoinCost, &CostModul::WoodCost, &CostModul::MetalCost, &CostModul::WoolCost})
                cost.*part += each.*part;
        }
        if (m_wool < cost.WoolCost || !Pay({cost.AlpacaCoinCost, 0, cost.WoodCost, cost.MetalCost}, "tools"))
            return false;
        m_wool -= cost.WoolCost, m_toolsFrom += PairOfTools;
        return true;
    }
    /// After a few losses the rival eases off. Who is told that he is too weak for that comes back with better things.
    bool GoToMarket(double ends) {
        const auto next = ProgressManager::Instance->GetNextLevel();
        if (next == Data::BARRIER_MISSION || ends - m_now < LastMinute) return false;
        const auto& row = Data::GetTradingMissionInfoData(uint(next.first + 1), uint(next.second + 1));
        const auto sequence = MeetAt(*TradingLoadingManager::Mission(next.first, next.second));
        const int power = GetSumOfPowerEstimates(sequence->PlayerTraidingSet);
        if (m_tries > 0 && power < TradingBalanceManager::LeastForHelp(*sequence)) return Miss("strength");
        if (!Pay({0, row.FoodCost, 0, 0}, "the market")) return false;
        const auto [isWon, minutes] = Match(next, sequence);
        Spend(minutes + ToMarket);
        FallbackState::Change([&](auto& hints) { isWon ? hints.WonMatch() : hints.LostMatch(false); });
        if (!isWon) return ++m_today.lost, true;
        ProgressManager::Instance->SetLastTriedLevel(next.first, next.second);
        ProgressManager::Instance->CompleteLevel();
        Data::UpdatePlayerLevel();
        ++m_today.won;
        Earn({int(row.GoldReward), 0, int(row.WoodReward), int(row.MetalReward)});
        Purse().AddPremiumCoins(row.GemReward, false);
        Count("WCA", row.RequiredCustomer);
        if (row.BerryReward > 0) Receive({goods::Berry, row.BerryReward});
        if (Farm().GetCountByType(goods::Berry) >= Berries::CostFor(*m_herd[0])) Berries::Feed(*m_herd[0]);
        Open(row.LootboxReward);
        Open(row.FixedReward);
        if (next == Mission(0, 0)) Open("Addon Table Sale");  // the lesson with the first box gives it
        if (row.customerTrend == CustomerTrend::Boss)
            News("boss " + std::to_string(next.first + 1) + " at try " + std::to_string(m_tries));
        if (const int land = ProgressManager::Instance->GetNextLevel().first; land != next.first)
            News("land " + std::to_string(land + 1));
        m_tries = 0;
        return true;
    }
    /// Old places ask again, each with a new rival; the map draws more as soon as few are left.
    void DrawReplays() {
        constexpr std::array FewLeft{0, -1, 3, 4, 6};
        auto& progress = *ProgressManager::Instance;
        if (progress.GetReplayMissionTick() == 0) progress.SetReplayMissionTick(1);  // he has no booth to be asked for
        if (m_replays.GeneratedMission == 0) MissionReplayManager::GenerateMissions(m_replays, 10, true);
        if (int(m_replays.replayElements.size()) > FewLeft[std::size_t(std::min(progress.GetCurrentBiom(), 4))]) return;
        const auto [least, end] = MissionReplayManager::MinMaxMissionGenByBiom();
        MissionReplayManager::GenerateMissions(m_replays, engine::random::Range(least, end), false);
    }
    bool GoToReplay(double ends) {
        if (ends - m_now < Replay || !IsWon(MissionReplayManager::ReplayMinBiomMission)) return false;
        DrawReplays();
        auto& open = m_replays.replayElements;
        const auto easiest = std::ranges::min_element(
            open, {}, [](const ReplayElement& replay) { return GetSumOfPowerEstimates(replay.TradingSet); });
        if (easiest == open.end() || Held()[1] < 4 * easiest->FoodCost) return false;
        Earn({0, -easiest->FoodCost, 0, 0});
        TradingSequence market;
        market.customerTrend = easiest->CustomerTrend, market.RequiredCustomer = easiest->CustomerCount;
        market.HumanHealth = easiest->HumanHealth, market.EnemyTraidingSet = easiest->TradingSet;
        const auto story = Play(MeetAt(market), ++m_seed, false);
        Spend(story.seconds / 60 + ToMarket);
        FallbackState::Change([&](auto& hints) { story.isWon ? hints.WonMatch() : hints.LostMatch(true); });
        ++m_today.replays;
        if (!story.isWon) return true;
        ++m_today.replaysWon;
        open.erase(easiest);
        Count(ReplayElement::MISSION_KEY, 1);
        const auto& row = Data::GetDailyRessourceReward();
        Earn({int(row.Gold), 0, int(row.Wood), int(row.Metal)});
        Receive({"Quest Scrolls", 5});
        Open("Market Crate");
        return true;
    }
    bool GoToShow(double ends) {
        if (!opens::TalentShow.IsReached() || m_shows < 1 || ends - m_now < Show) return false;
        --m_shows;
        Spend(Show);
        News("talent show");
        const int won =
            talent_show::CategoryCount - talent_show::RollOptimalWinningRate(Data::GetTalentRewardRateInfo());
        Count("PTBRM", 1);
        Count("WTSM", won);
        auto cards =
            talent_show::RollLootTable(Data::GetTalentShowRewardInfoData(), won, talent_show::KnownThings::OfPlayer());
        cards.resize(std::min(cards.size(), std::size_t(std::max(won, 1))));  // he turns one for each point
        FallbackState::Change([](auto& hints) { hints.LosesTillLastWon = 0; });
        for (const auto card : cards) Receive({talent_show::TypeOf(card), talent_show::AmountOf(card)});
        return true;
    }
    bool RideTheBus(double ends) {
        if (!opens::BusRush.IsReached() || m_rides < 1 || ends - m_now < Ride) return false;
        --m_rides;
        Spend(Ride);
        News("bus rush");
        Count("PEBRM", 1);
        Count("BBURC", BusesOfARide);
        if (const int week = m_today.day / 7; std::exchange(m_week, week) != week) m_buses = 0;
        const int before = std::exchange(m_buses, m_buses + BusesOfARide);
        for (const int id : Data::GetWeeklyBusRushRewardData()) {
            const auto& row = Data::GetBusRushWeeklyRewardInfoData(id);
            if (before < row.BusTarget && row.BusTarget <= m_buses) Open(row.LootBoxReward);
        }
        return true;
    }
    /// Who has nothing else to do and many diamonds.
    bool BuyTickets(double ends) {
        const int price = Data::GetPremiumTransferData(true, false).TicketFill;
        if (!opens::BusRush.IsReached() || m_rides >= 1 || ends - m_now < Ride) return false;
        if (Purse().PlayerPurse().PremiumCoins < price + SavedDiamonds) return false;
        Purse().AddPremiumCoins(-price, false);
        m_rides = EndlessTickets.MAX_TICKET_COUNTER;
        Spend(Tap);
        return true;
    }
    void Hike() {
        if (!opens::Hikes.IsReached() || m_now < m_hikeEnds) return;
        if (m_hikeEnds != 0) {
            const auto& row = Data::GetHikeDropInfoData();
            Earn({2 * row.GoldDrop, row.FoodDrop, row.WoodDrop, row.MetalDrop});
            m_wool += row.WoolDrop, m_tickets += row.AuctionDrop;
            for (const int rarity : {0, 0, 1}) ItemFactory::Instance->GetLootboxItem("", true, 0, rarity, Me, true);
            Open("Supply Crate");
            Count("FHK", 1);
            News("hikes");
        }
        m_hikeEnds = m_now + HikeTime;
        Spend(3 * Tap);
    }

    // --- Quests

    bool Asks(const std::string& what) const {
        return std::ranges::any_of(m_tasks->GetShownStoryQuests(),
                                   [&](auto& task) { return task.ProgressionCheck.starts_with(what); });
    }
    void Claim() {
        for (const auto& task : m_tasks->GetShownStoryQuests()) {
            if (task.ProgressionCheck.starts_with("COMPLETE")) {  // a lesson
                const auto counter = CounterOf({.StoryQuest = task});
                counter.empty() ? SetFarmName("Red Barn") : Count(counter, 1);
            }
            if (quest_claims::Claim(*m_tasks, {.StoryQuest = task})) Spend(Tap);
        }
        for (const auto& task : m_tasks->GetRelevantDailyQuest())
            if (quest_claims::Claim(*m_tasks, {.DailyQuest = task})) Spend(Tap);
        while (quest_claims::OpenScrollChest() || quest_claims::OpenChapterChest(*m_tasks)) Spend(Tap);
        Unpack();
    }
    /// Of each day on which he comes.
    void TakeGift() {
        using enum DailyReward;
        constexpr std::array Week{FoodLB, WoodLB, AuctionTicketsLB, GoldLB, WoolLB, MetalLB, SmallDiamonds};
        Receive(GiftOf(Week[std::size_t(m_today.day) % Week.size()]));
        Earn({Data::GetStorageFillFreeRessource(ResourceType::AlpacaCoin), 0, 0, 0});
        Count("CFRES", 1);
    }

    FarmDay Evening() {
        auto& today = m_today;
        const auto next = ProgressManager::Instance->GetNextLevel();
        today.next = {next.first + 1, next.second + 1};
        const auto& market = Data::GetTradingMissionInfoData(uint(today.next.first), uint(today.next.second));
        today.marketsInStore = double(Purse().PlayerPurse().GetFoodLimit()) / std::max(1, int(market.FoodCost));
        today.level = PlayerLevel(), today.office = Office(), today.chapter = int(m_tasks->GetQuestProgress().HQTier);
        today.herd = int(m_herd.size());
        if (today.idle == 0) today.busyFor = today.played;
        today.trader = Farm().GetBestAlpacaTradeskill(), today.product = Farm().GetBestProductLevel();
        today.held = Held(), today.diamonds = Purse().PlayerPurse().PremiumCoins;
        const Amounts most = Limits();
        for (std::size_t kind = 0; kind < most.size(); ++kind)
            today.isFull[kind] = most[kind] > 0 && today.held[kind] >= most[kind];
        today.tickets = m_tickets, today.wool = m_wool, today.yarn = m_yarn;
        std::vector<std::pair<int, std::string>> missed;
        for (const auto& [what, times] : m_missed) missed.emplace_back(-times, what);
        std::ranges::sort(missed);
        for (std::size_t i = 0; i < std::min<std::size_t>(missed.size(), 3); ++i)
            today.missing.push_back(missed[i].second);
        return today;
    }

    FarmDay m_today;
    double m_now = 0, m_nextHand = 0, m_nextOffers = 0, m_hikeEnds = 0, m_spun = 0, m_nextRound = 0;
    int m_wool = 0, m_yarn = 0, m_yarnWanted = 0, m_tickets = 20;  // the lesson at the auction gives them
    int m_tries = 0, m_litter = 0, m_parts = 0, m_buses = 0, m_week = 0;
    double m_rides = 3, m_shows = 3, m_pieceEnds = 0;
    Rarity m_pieceRarity{};
    MissionReplaySave m_replays;  // of today
    bool m_isPlaying = false;
    double m_toRead = Story, m_toolsFrom = 0;
    std::uint64_t m_seed = 0;
    std::map<std::string, int> m_missed;
    std::set<std::string> m_known;
    std::vector<Hand> m_hands{{1, 1, 0}};
    std::vector<Job> m_jobs;
    std::vector<Nest> m_nests;
    std::vector<Shared<Alpaca>> m_herd;                                // best trader first
    std::map<std::string, std::map<Shared<Alpaca>, double>> m_pupils;  // of each school, and when their lesson began
    std::map<Shared<Building>, double> m_made;
    std::map<std::string, Shared<FarmProduct>> m_products;
    std::map<SlotPosition, Shared<DecorationItem>> m_pieces;
    const engine::Ref<QuestManager> m_tasks = engine::world::Find<QuestManager>();
};

}  // namespace

std::vector<FarmDay> PlayForWeeks(const Habit& habit, int days) { return Player().Live(habit, days); }

}  // namespace tundrel
