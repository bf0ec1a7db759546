#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <set>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/berries.h"
#include "economy/gamedata_handler.h"
#include "economy/open_shop.h"
#include "economy/progress_manager.h"
#include "engine/app/headless.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "farm/characters/newcomers.h"
#include "farm/input/base_handler.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "tutorials/tutorial_manager.h"
#include "ui/characters/alpaca/auction.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/alpaca/ui_alpaca.h"
#include "ui/characters/alpaca/ui_alpaca_editor.h"
#include "ui/characters/alpaca/ui_breeding_panel.h"
#include "ui/characters/items/ui_equip_item_ui.h"
#include "ui/characters/items/ui_item.h"
#include "ui/characters/items/ui_lootbox_panel.h"
#include "ui/characters/items/ui_open_reward_panel.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

using namespace engine;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// Remembers which steps the lessons were told of.
struct Lessons : Component {
    std::vector<int> steps;
    void Created() override { Bus::StartListeningGeneric(EventName::NextTutorialStep, this, &Lessons::Note); }
    void Note(const EventArgs& args) { steps.push_back(args[0].ID); }
    int Count(int step) const { return int(std::ranges::count(steps, step)); }
};

/// Whoever brings candidates: he may have left meanwhile.
struct Gate : Component {
    bool isThere = true;
    void Created() override { Bus::StartListeningGeneric(EventName::SpecialEntranceEventHumanHire, this, &Gate::Hire); }
    void Hire(const EventArgs& args) {
        if (args[0].valueBool && isThere)
            Inventory::Instance().GetRandomHuman(3, std::string(Worker::WORKER), true, Me, HumanType::Employee);
        isThere = false;
    }
};

struct CharacterScreens : NewFarm {
    Ref<Lessons> lessons;
    void SetUp() override { lessons = &Object::Make("Lessons").Add<Lessons>(); }
    static Inventory& Bag() { return Inventory::Instance(); }
    /// As a finger that is faster than the panel.
    void PressTwice(const std::string& button) {
        const auto press = game.Find(button).Get<Button>();
        game.Press(button);
        if (press) press->Click();
    }
    template <class Value>
    void Raise(EventName event, const Shared<Value>& value) {
        Bus::TriggerEventGeneric(event, {EventArgSpec(value)});
        game.Run(0.6);
    }
    void CloseAll() {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(0.2);
    }
};

}  // namespace

TEST_F(CharacterScreens, AnAlpacaEatsForThePriceThatIsShown) {
    const auto alpaca = ExampleAlpaca();
    Raise(EventName::OpenAlpacaUI, alpaca);
    game.Expect("InfusePowerButton", "Feed");
    const int before = Bag().GetCountByType("PowerBonbon"), price = Berries::CostFor(*alpaca);
    PressTwice("InfusePowerButton");
    EXPECT_EQ(alpaca->PowerInfused, 1);
    EXPECT_EQ(Bag().GetCountByType("PowerBonbon"), before - price);
    EXPECT_EQ(lessons->Count(-90), 1);
    game.Run(4);
    CloseAll();
    EXPECT_EQ(lessons->Count(-33), 1);

    EXPECT_EQ(Berries::CostFor(49), 50);
    EXPECT_EQ(Berries::CostFor(50), 55);
    EXPECT_EQ(Berries::CostFor(149), 550);
    EXPECT_EQ(UI_Alpaca::GetFormatedTime(90061), "1d 2h");
    EXPECT_EQ(UI_Alpaca::GetFormatedTime(3600), "2h");
}

TEST_F(CharacterScreens, WhoAsksWhileItEatsGetsTheNextBerryAfterTheBite) {
    const auto alpaca = ExampleAlpaca();
    Raise(EventName::OpenAlpacaUI, alpaca);
    const int before = Bag().GetCountByType("PowerBonbon");
    for (int taps = 0; taps < 3; ++taps) game.Press("InfusePowerButton");
    EXPECT_EQ(alpaca->PowerInfused, 1);
    game.Run(4);
    EXPECT_EQ(alpaca->PowerInfused, 3);
    EXPECT_EQ(Bag().GetCountByType("PowerBonbon"), before - 1 - 2 - 3);
    const auto power = CombatStatContainer::GetTradingPowerEstimateRounded(alpaca->GetEquippedCombatStats(),
                                                                           alpaca->TradingPowerLevel());
    game.Expect("PowerText", std::to_string(power));
}

/// The joy over an earlier berry ends while the next one is on its way.
TEST_F(CharacterScreens, EachTapFeedsOnce) {
    const auto alpaca = ExampleAlpaca();
    PremiumItem::Create(0, 1, "PowerBonbon", 9000, true, Me);
    Raise(EventName::OpenAlpacaUI, alpaca);
    for (double pause = 0.8; pause < 3.2; pause += 0.2) {
        alpaca->PowerInfused = 0;
        game.Press("InfusePowerButton");
        game.Run(pause);
        for (int taps = 0; taps < 3; ++taps) {
            game.Press("InfusePowerButton");
            game.Run(0.12);
        }
        game.Run(5);
        EXPECT_EQ(alpaca->PowerInfused, 4) << "after " << pause << " s";
    }
    alpaca->PowerInfused = Berries::Most - 2;
    Bus::TriggerEvent(EventName::UpdateUI);
    for (int taps = 0; taps < 5; ++taps) game.Press("InfusePowerButton");
    game.Run(6);
    EXPECT_EQ(alpaca->PowerInfused, Berries::Most);
    alpaca->PowerInfused = 0;
    game.Run(6);
    EXPECT_EQ(alpaca->PowerInfused, 0) << "nobody has asked for that";
}

TEST_F(CharacterScreens, FabricIsSewnOnAsFastAsOneTaps) {
    const auto hat = [] {
        ExampleAlpaca();
        return Cast<AlpacaAccessoirieItem>(Bag().GetItemByName("WizardHat").back());
    }();
    ChangeCounter("Magic Fabric",
                  2 * GamedataHandler::GetAlpacaAccessoireCost(hat->Level()) - CounterAmount("Magic Fabric"));
    Raise(EventName::OpenAlpacaGear, hat);
    for (int taps = 0; taps < 3; ++taps) {
        game.Press("InfusingButton");
        game.Run(0.2);
    }
    EXPECT_EQ(hat->InfusedPower.UpgradeStep, 2) << "there is fabric for two";
    EXPECT_EQ(CounterAmount("Magic Fabric"), 0);
}

TEST_F(CharacterScreens, WhoWasLeftWhileItAteCanBeFedAgain) {
    const auto alpaca = ExampleAlpaca();
    for (int berries = 1; berries <= 2; ++berries) {
        Raise(EventName::OpenAlpacaUI, alpaca);
        game.Press("InfusePowerButton");
        EXPECT_EQ(alpaca->PowerInfused, berries);
        CloseAll();
    }
}

/// Only the mirror wears it until the player says so.
TEST_F(CharacterScreens, AnOutfitIsTriedOnWhileItIsCompared) {
    const auto alpaca = ExampleAlpaca();
    const auto worn = alpaca->Equipment().EquipSlots.front().DynID;
    Raise(EventName::OpenAlpacaUI, alpaca);
    const auto drawn = [&] {
        const auto figure = game.Find("Alpaca/Stage").Get<AlpacaUIRendererBehavior>();
        return figure->Wears();
    };
    EXPECT_EQ(drawn(), worn);
    game.Press("WizardHat");
    game.Run(0.5);
    EXPECT_TRUE(game.Find("WizardHat/Ring").IsActive());
    EXPECT_NE(drawn(), worn);
    EXPECT_EQ(alpaca->Equipment().EquipSlots.front().DynID, worn);
    Bus::TriggerEvent(EventName::ScreenCancel);
    game.Run(0.5);
    EXPECT_EQ(drawn(), worn);
    EXPECT_THROW(game.Find("WizardHat/Ring"), StepFailed);
}

TEST_F(CharacterScreens, WhoHasNoWardrobeYetSaysWhatOpensIt) {
    const auto alpaca = ExampleAlpaca();
    alpaca->Equipment().EquipSlots.clear();
    Raise(EventName::OpenAlpacaUI, alpaca);
    game.Press("WizardHat");
    game.Run(0.5);
    EXPECT_EQ(game.TextOf("FloatingText"), LocaHelper::GetPhrase("ClothesNeedKey"));
    Picture("no-wardrobe");
}

TEST_F(CharacterScreens, WhoHasNothingToPutOnHearsOnceThatClothesHelp) {
    SetLearned(Lesson::AlpacaAccessory);
    const auto alpaca = Bag().GetAlpacas(true, InventoryOwner::All).front();
    alpaca->ChangeOwner(Me, false);
    std::vector<CombatStat> stats;
    using enum StatType;
    for (const auto stat : {BaseAttraction, Coolness, PrestigeAttraction, CriticalAttractionChance, AttractionBonus}) {
        stats.push_back({stat, 884});
        alpaca->SetCombatStats(stats);
        Raise(EventName::OpenAlpacaUI, alpaca);
        int said = 0;
        for (const auto& text : Ui().currentActivePanel->object().GetAllInChildren<Text>()) {
            said += text->GetText() == LocaHelper::GetPhrase("ClothesAddMore");
            EXPECT_TRUE(text->Fits()) << text->GetText();
            EXPECT_LE(text->GetRect().Height(), text->GetRect().ParentRect()->Height())
                << text->GetText() << " sticks out of its row";
        }
        EXPECT_EQ(said, 1) << stats.size() << " values";
        CloseAll();
    }
}

TEST_F(CharacterScreens, AYoungAlpacaGrowsUpForDiamonds) {
    ExampleAlpaca();  // during the first lessons it would cost nothing
    const auto child = Alpaca::Create(0, 20, std::string(Alpaca::BABY_KEY), true,
                                      Customview{Bag().GetRandomLookByRarity(Rarity::common)}, Me);
    child->changeItemType(std::string(Alpaca::CHILD_KEY), Vec3(0));
    Purse().PremiumCoins = 5000;
    Raise(EventName::OpenAlpacaUI, child);
    const std::string shown = game.Find("InstantGrowButton").Find("Amount")->Get<Text>()->GetText();
    ASSERT_TRUE(std::isdigit(shown.front())) << shown;
    const int price = std::stoi(shown);
    PressTwice("InstantGrowButton");
    EXPECT_TRUE(child->isAdult());
    EXPECT_EQ(Purse().PremiumCoins, 5000 - price);
    EXPECT_FALSE(ProcessManager::Instance->HasDynamicEvent(DynamicProcess::GrowingUp, child->UniqueID));
}

TEST_F(CharacterScreens, ASoldAlpacaIsPaidOnceAndLeavesItsOutfit) {
    const auto alpaca = ExampleAlpaca();
    const auto scarf = Bag().GetItemByID(alpaca->Equipment().EquipSlots.front().DynID);
    ASSERT_TRUE(scarf);
    const int tickets = CounterAmount("Auction Tickets"), herd = Bag().GetFarmAlpacaCount();
    Raise(EventName::OpenAlpacaUI, alpaca);
    game.Press("SellButton");
    game.Run(0.6);
    PressTwice("Main");
    game.Run(0.2);
    EXPECT_EQ(CounterAmount("Auction Tickets"),
              tickets + GamedataHandler::GetAuctionTicketSellValuebyRarity(Rarity::rare));
    EXPECT_EQ(Bag().GetFarmAlpacaCount(), herd - 1);
    EXPECT_EQ(scarf->AssignedUniqueID, 0u);
    EXPECT_TRUE(Ui().CheckBaseState());
}

TEST_F(CharacterScreens, AThingFromTheShelfTakesThePlaceOfAnotherOfItsKind) {
    const auto worker = ExampleWorker();
    const uint old = worker->Equipment().EquipSlots.front().DynID;
    Raise(EventName::OpenHumanUI, worker);
    auto& shelf = *game.Find("Human").GetInChildren<UI_InventoryContainer>();
    Shared<Item> gloves;
    for (const auto& product : Bag().GetProducts(Me, false))
        if (product->ItemTypeName() == "Gloves") gloves = product;
    shelf.ButtonOf(*gloves)->button().Click();
    game.Run(0.6);
    PressTwice("EquipButton");
    game.Run(0.2);
    EXPECT_EQ(worker->Equipment().EquipSlots.front().DynID, gloves->UniqueID);
    EXPECT_EQ(Bag().GetItemByID(old)->AssignedUniqueID, 0u);
    EXPECT_EQ(lessons->Count(-28), 1);
    CloseAll();
    EXPECT_EQ(lessons->Count(-26), 1);
}

TEST_F(CharacterScreens, AMasterIsPaidOnlyWhenHeComes) {
    auto& gate = Object::Make("Gate").Add<Gate>();
    const auto master =
        Bag().GetRandomHuman(6, std::string(Worker::WORKER), false, InventoryOwner::Init, HumanType::Employee);
    master->ProfessionID = 4;
    Purse().PremiumCoins = 600;
    const auto workers = Bag().GetWorker(Me).size();
    if (int(workers) + 1 > Bag().GetWorkerSize()) GTEST_SKIP() << "no bed on a new farm";
    Raise(EventName::OpenHireHumanUI, master);
    PressTwice("ProfessionalHireButton");
    EXPECT_EQ(Bag().GetWorker(Me).size(), workers + 1);
    EXPECT_EQ(Purse().PremiumCoins, 350) << "the second tap met nobody";
    EXPECT_FALSE(gate.isThere);
}

TEST_F(CharacterScreens, APieceThatWasSetUpIsNotOfferedAgain) {
    FillExampleBag();
    const auto cactus = Bag().GetItemByName("Addon Cactus").front();
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 3);
    game.Run(0.6);
    Raise(EventName::ClickOnUIItem, cactus);
    const Object& foot = *Ui().ItemUIPanel->object().Find("Foot");
    ASSERT_TRUE(foot.Find("EquipButton")->IsActiveSelf());
    Ui().ItemUIPanel->OnEquipButtonClick();
    game.Run(0.6);
    Ui().EquipItemPanel->SwapSlots();
    game.Run(0.6);
    ASSERT_NE(cactus->AssignedUniqueID, 0u);
    EXPECT_FALSE(foot.Find("EquipButton")->IsActiveSelf());
    EXPECT_FALSE(foot.Find("SalvageButton")->IsActiveSelf());
}

TEST_F(CharacterScreens, RecyclingGivesTheSumOfAllMarkedThings) {
    FillExampleBag();
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 3);
    game.Run(0.6);
    auto& bag = *game.Find("Inventory").GetInChildren<UI_InventoryContainer>();
    const int pieces = int(Bag().GetDecoration(Me, false).size());
    EXPECT_EQ(bag.PickMaterialCount(), pieces);
    if (Bag().GetHQLevel() < 2) Bag().GetItemByName("Office").front()->ChangeLevel(2);
    CloseAll();
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 3);
    game.Run(0.6);
    game.Press("RecycleButton");
    for (int i : {0, 1, 2, 2}) bag.itemButtons[std::size_t(i)]->button().Click();  // the third one changes its mind
    PressTwice("Recycle");
    game.Run(0.3);
    EXPECT_EQ(int(Bag().GetDecoration(Me, false).size()), pieces - 2);
    EXPECT_TRUE(Ui().IsOnTop(Ui().OpenRewardPanel));
}

TEST_F(CharacterScreens, ALongListHasCellsOnlyForWhatIsInSight) {
    constexpr int Many = 400;
    for (int i = 0; i < Many; ++i)
        ItemFactory::Instance->GetFixedDecoItem("AddonMini Parrot", true, uint(1 + i % 97), Rarity(i % 5), Me);
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 3);
    game.Run(0.6);
    auto& list = *game.Find("Inventory").GetInChildren<UI_InventoryContainer>();
    const auto items = UI_InventoryContainer::ItemsOf(ItemFilterType::AllUnassignedDecoration);
    ASSERT_GE(list.PickMaterialCount(), Many);
    EXPECT_LT(list.itemButtons.size(), 80u);
    for (const float place : {1.0f, 0.6f, 0.58f, 0.0f, 0.4f, 1.0f}) {
        list.object().Get<ScrollView>()->SetPlace({0, place});
        game.Run(0.2);
        const Item* first = list.itemButtons.front()->GetItem().get();
        auto next = std::ranges::find(items, first, [](const auto& item) { return item.get(); });
        const Box window = list.object().Get<Rect>()->Local();
        float highest = -1e9f, lowest = 1e9f;
        for (const auto& cell : list.itemButtons) {
            if (!cell->object().IsActive()) continue;
            ASSERT_EQ(cell->GetItem(), *next++) << "in the order of the list, at " << place;
            const float y = (glm::inverse(list.object().WorldMatrix()) * Vec4(cell->object().WorldPosition(), 1)).y;
            highest = std::max(highest, y);
            lowest = std::min(lowest, y);
        }
        EXPECT_GT(highest, window.max().y - 140) << "no gap above, at " << place;
        EXPECT_LT(lowest, window.min.y + 140) << "nor below";
    }
}

TEST_F(CharacterScreens, EqualThingsLieOnOnePileUntilTheyAreThrownAway) {
    const auto give = [](uint level) {
        return ItemFactory::Instance->GetFixedDecoItem("AddonMini Parrot", true, level, Rarity::rare, Me);
    };
    const auto first = give(3), second = give(3), better = give(4);
    for (const auto& parrot : {first, second}) parrot->SetCombatStats({{StatType::Coolness, 5}});
    if (Bag().GetHQLevel() < 2) Bag().GetItemByName("Office").front()->ChangeLevel(2);
    Bus::TriggerEventWithID(EventName::OpenInventoryUI, 3);
    game.Run(0.6);
    auto& list = *game.Find("Inventory").GetInChildren<UI_InventoryContainer>();
    const auto* pile = list.ButtonOf(*first);
    ASSERT_TRUE(pile);
    EXPECT_EQ(pile, list.ButtonOf(*second));
    EXPECT_NE(pile, list.ButtonOf(*better));
    EXPECT_EQ(pile->object().Find("Amount")->Get<Text>()->GetText(), "×2");
    game.Press("RecycleButton");
    EXPECT_NE(list.ButtonOf(*first), list.ButtonOf(*second));
}

TEST_F(CharacterScreens, EachBoxOpensAsItself) {
    std::set<std::string> drawn;
    for (const char* type : UI_LootboxPanel::Types) {
        LootboxItem::Create(0, 1, type, true, Me, 1)->OpenObject(true);
        game.Run(0.2);
        for (const char* part : {"Lid", "Front"}) {
            const std::string picture = game.Find("OpenReward/Chest").Find(part)->Get<Image>()->SpriteName();
            EXPECT_TRUE(sprites::Find(picture)) << type << " has no " << picture;
            EXPECT_TRUE(drawn.insert(picture).second) << type << " looks like another one";
        }
    }
}

/// While a present comes in, new pictures are made: that may take a while.
TEST_F(CharacterScreens, APresentIsSeenHoweverLongAPictureTakes) {
    constexpr double Longest = 1.0 / 3;
    ShowReward({std::make_shared<ResourceItem>(20, goods::Tickets, Me)});
    game.Frame();
    game.Frame(Longest);
    game.Run(2);
    Picture("present");
    const auto& card = game.Find("OpenReward").GetInChildren<UI_InventoryContainer>()->itemButtons.front()->object();
    EXPECT_TRUE((Box{Vec2(0), ui::ScreenSize()}.Contains(card.Get<Rect>()->ScreenCenter())));
    const auto number = ui::AreaOf(*card.Find("Many")), name = ui::AreaOf(game.Find("OpenReward/Called"));
    EXPECT_TRUE(number && name && name->max().y <= number->min.y) << "they don't cover each other";
}

TEST_F(CharacterScreens, APresentThatWasCoveredCanBeLeft) {
    for (const double comesOut : {0.1, 1.0}) {
        ShowReward({std::make_shared<ResourceItem>(20, goods::Tickets, Me)});
        game.Run(comesOut);
        Bus::TriggerEvent(EventName::OpenSettingsUI);
        game.Run(1);
        game.Key("Escape");
        game.Run(1);
        game.Press("OpenReward/Main");
        game.Run(2);
        EXPECT_FALSE(PanelNavigator::Instance->HasOpenPanels());
    }
}

TEST_F(CharacterScreens, ATapOnAPresentThatFliesHomeKeepsNobody) {
    ShowReward({std::make_shared<ResourceItem>(20, goods::Tickets, Me)});
    game.Run(3);
    const auto& card = game.Find("OpenReward").GetInChildren<UI_InventoryContainer>()->itemButtons.front()->object();
    game.Press("OpenReward/Main");
    game.Run(0.1);
    const Vec2 place = ui::AreaOf(card)->center();
    game.Tap(place.x, place.y);
    game.Run(3);
    EXPECT_FALSE(PanelNavigator::Instance->HasOpenPanels());
}

TEST_F(CharacterScreens, WhatAHikeFoundInTwoPlacesLiesOnOneHeap) {
    std::vector<Shared<Item>> finds;
    for (const char* find : {"Food", "Wood", "Food"}) finds.push_back(std::make_shared<ResourceItem>(30, find, Me));
    Bus::TriggerEventGeneric(EventName::OpenRewardPanel, {EventArgSpec(finds)});
    game.Run(0.6);
    const auto& list = *game.Find("OpenReward").GetInChildren<UI_InventoryContainer>();
    ASSERT_EQ(list.PickMaterialCount(), 2);
    EXPECT_EQ(list.itemButtons.front()->GetItem()->Level(), 60u);
}

TEST_F(CharacterScreens, FiveChestsAreOpenedTogetherAndATapShowsAll) {
    const auto box = LootboxItem::Create(0, 1, "Mystery Box", true, Me, 6);
    Bus::TriggerEvent(EventName::OpenLootboxUI);
    game.Run(0.6);
    PressTwice("OpenFive");
    game.Run(0.3);
    EXPECT_EQ(Bag().GetLootboxesCount(Me, "Mystery Box"), 1);
    ASSERT_TRUE(Ui().IsOnTop(Ui().OpenRewardPanel));
    game.Tap(640, 300);
    game.Run(1);
    game.Tap(640, 300);
    game.Run(0.5);
    game.Press("Main");
    game.Run(1.5);  // all of it flies home
    EXPECT_FALSE(Ui().IsOnTop(Ui().OpenRewardPanel));
    EXPECT_EQ(lessons->Count(-18), 1);
}

TEST_F(CharacterScreens, AnOfferCostsWhatItsCardSays) {
    ExampleAlpaca();
    ChangeCounter("Auction Tickets", 5000);
    Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
    game.Run(2);
    const auto offers = Auction::Offers();
    ASSERT_EQ(offers.size(), 3u);
    const auto alpaca = offers.front();
    const int tickets = CounterAmount("Auction Tickets"), price = Auction::TicketPrice(*alpaca);
    while (Bag().GetFarmAlpacaCount() >= Bag().GetAlpacaSize()) Bag().Remove(Bag().GetAlpacas(true, Me).back());
    EXPECT_EQ(Auction::Buy(alpaca, false), Auction::Refusal::None);
    EXPECT_EQ(Auction::Buy(alpaca, false), Auction::Refusal::Gone) << "sold";
    EXPECT_EQ(CounterAmount("Auction Tickets"), tickets - price);
    EXPECT_EQ(alpaca->Owner(), Me);

    const auto plain = std::make_shared<Alpaca>(1, std::string(Alpaca::ADAULT_KEY), std::nullopt, Me);
    EXPECT_EQ(Auction::DiamondPrice(*plain), 0) << "not to be had for diamonds";
}

TEST_F(CharacterScreens, TheAuctionTurnsWhileOneLooks) {
    ExampleAlpaca();
    ChangeCounter("Auction Tickets", 5000);
    Purse().PremiumCoins = 500;
    while (Bag().GetFarmAlpacaCount() >= Bag().GetAlpacaSize()) Bag().Remove(Bag().GetAlpacas(true, Me).back());
    const auto open = [&](double secondsLeft) {
        FileBasedPrefs::Store(AuctionSafe::AUCTIONSAVE_KEY,
                              AuctionSafe{.InitTimeTick = UnbiasedTime::GetNetworkTime().AddSeconds(secondsLeft).Ticks},
                              true);
        Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
    };
    open(0);
    game.Run(2);
    CloseAll();
    open(1.8);
    game.Run(1);
    const auto before = Auction::Offers();
    game.Press("AuctionHouse/Refresh");
    EXPECT_EQ(Purse().PremiumCoins, 500) << "they come by themselves now";
    EXPECT_EQ(Auction::Offers(), before);
    game.RunUntil([&] { return Auction::Offers() != before; }, 2);
    game.Run(0.7);
    const auto offered = Auction::Offers();
    game.Press("AuctionHouse/Card0/BuyButton");
    EXPECT_EQ(Auction::Offers(), offered) << "who was wanted has just left";
    game.Run(0.5);
    game.Press("AuctionHouse/Card0/BuyButton");
    EXPECT_EQ(Auction::Offers().size(), offered.size() - 1);
}

/// The lesson pays with tickets, and takes no other tap.
TEST_F(CharacterScreens, NobodyIsAskedForDiamondsAtHisFirstAuction) {
    TutorialManager::MayBegin = true;
    for (const bool isTaught : {false, true}) {
        if (isTaught) BeginLesson(Lesson::Breeding);
        ASSERT_EQ(IsTaught(), isTaught);
        Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
        game.Run(1);
        for (const auto& alpaca : Auction::Offers()) alpaca->SetRarity(Rarity::epic);
        Bus::TriggerEvent(EventName::UpdateUI);
        game.Run(0.1);
        EXPECT_TRUE(game.Find("AuctionHouse/Card1/BuyButton").IsActive());
        EXPECT_EQ(game.Find("AuctionHouse/Card1/Prices").Find("BuyPremiumButton")->IsActiveSelf(), !isTaught);
        Bus::TriggerEvent(EventName::CloseAllPanels);
        game.Run(1);
    }
}

/// 1,500 diamonds went at one touch, and then one stood on the map.
TEST_F(CharacterScreens, AnAlpacaForDiamondsIsAskedAboutAndThenSeenOnTheFarm) {
    using State = BaseHandler::BaseUpdateState;
    Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, int(State::OverWorldMapUpdate));
    game.Run(2);
    Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
    game.Run(2);
    const auto alpaca = Auction::Offers().front();
    alpaca->SetRarity(Rarity::epic);
    const int price = Auction::DiamondPrice(*alpaca);
    ASSERT_GT(price, 0);
    Purse().PremiumCoins = price + 7;
    while (Bag().GetFarmAlpacaCount() >= Bag().GetAlpacaSize()) Bag().Remove(Bag().GetAlpacas(true, Me).back());
    Bus::TriggerEvent(EventName::UpdateUI);
    game.Press("AuctionHouse/Card0/BuyPremiumButton");
    game.Run(1);
    EXPECT_EQ(Purse().PremiumCoins, price + 7) << "not at one touch";
    EXPECT_NE(game.TextOf("ValidationPopup/Question").find(alpaca->Name), std::string::npos);
    game.Press("ValidationPopup/Main");
    game.Run(8);
    EXPECT_EQ(Purse().PremiumCoins, 7);
    EXPECT_EQ(alpaca->Owner(), Me);
    game.Press("AlpacaAuctionAnimation/Main");
    game.Run(3);
    EXPECT_FALSE(Ui().HasOpenPanels());
    EXPECT_EQ(BaseHandler::Instance->CurrentBaseUpdateState(), State::BaseSimulationUpdate);
}

TEST_F(CharacterScreens, ANewPetIsSeenWhereverTheViewWas) {
    LookAt({-20, 3, -12});
    game.Run(3);
    OpenPremiumShop({ShopLayer::Pets}, "");
    game.Run(2);
    WelcomeNewPet("Dog");
    game.Run(1.5);
    const auto dog = Cast<Character>(Bag().GetFirstItem("Dog"))->SpawnedMesh;
    const auto place = ui::PlaceOf(*dog, dog->WorldPosition());
    ASSERT_TRUE(place);
    EXPECT_NEAR(place->x, WantedScreen().x / 2, WantedScreen().x / 4);
}

TEST_F(CharacterScreens, ANewbornBelongsToTheFarmAndGetsAName) {
    const auto baby = Alpaca::Create(0, 3, std::string(Alpaca::BABY_KEY), true,
                                     Customview{Bag().GetRandomLookByRarity(Rarity::epic)}, InventoryOwner::Breeding);
    baby->SetRarity(Rarity::epic);
    Bus::TriggerEventGeneric(EventName::PopupBreeding, {EventArg{.ID = int(baby->UniqueID)}, EventArg{}, EventArg{}});
    game.Run(0.2);
    EXPECT_EQ(baby->Owner(), Me);
    EXPECT_EQ(baby->ItemTypeName(), Alpaca::CHILD_KEY);
    EXPECT_EQ(baby->ItemRarity(), Rarity::epic);
    game.Tap(640, 300);  // hurries it
    game.RunUntil([] { return Ui().IsOnTop(Ui().BreedingResultUIPanel); });
    const Vec2 middle = Ui().BreedingResultUIPanel->object().Get<Rect>()->ScreenCenter();
    EXPECT_NEAR(middle.y, ui::ScreenSize().y / 2, 1) << "it leaps out of the nest that is there";
    game.Run(1);
    EXPECT_EQ(lessons->Count(-35), 1);
    game.Press("Main");
    game.Run(0.3);
    EXPECT_EQ(lessons->Count(-55), 1);
    EXPECT_TRUE(Ui().CheckBaseState());
}

TEST_F(CharacterScreens, AfterASpecialBirthTheGameAsksWhatOneThinksOfIt) {
    const BiomLevel story{0, 9};
    ProgressManager::Instance->ResetProgress(&story, true);
    const auto baby = Alpaca::Create(0, 3, std::string(Alpaca::BABY_KEY), true,
                                     Customview{Bag().GetRandomLookByRarity(Rarity::common)}, InventoryOwner::Breeding);
    Bus::TriggerEventGeneric(EventName::PopupBreeding, {EventArg{.ID = int(baby->UniqueID)}, EventArg{}, EventArg{}});
    game.Run(4);
    EXPECT_EQ(baby->ItemRarity(), Rarity::rare);
    game.Press("Main");
    game.RunUntil([] { return Ui().IsOnTop(Ui().ReviewAppPanel); });
}

TEST_F(CharacterScreens, NewColoursCostPigmentOnlyWhenTheyAreKept) {
    const auto alpaca = ExampleAlpaca();
    ChangeCounter("ColorPigment", 300);
    const int look = alpaca->GetStatID();
    Raise(EventName::OpenAlpacaEditingPanel, alpaca);
    auto& editor = *game.Find("AlpacaEditing").Get<UI_AlpacaEditor>();
    game.Find("Palette").Find("Tin1")->Get<Button>()->Click();
    const int cost = editor.Cost();
    EXPECT_GT(cost, 0);
    EXPECT_EQ(alpaca->GetStatID(), look) << "only tried on";
    editor.OnRevertButtonClick();
    EXPECT_EQ(editor.Cost(), 0);
    game.Find("Palette").Find("Tin1")->Get<Button>()->Click();
    editor.BuyAndApplyReskin();
    editor.BuyAndApplyReskin();
    EXPECT_EQ(CounterAmount("ColorPigment"), 300 - cost);
    EXPECT_NE(alpaca->GetStatID(), look);
}

TEST_F(CharacterScreens, HairKeepsItsColourWhenTheFleeceIsPainted) {
    const auto alpaca = ExampleAlpaca();
    ChangeCounter("ColorPigment", 300);
    LookStats look = Bag().GetLookStat(uint(alpaca->GetStatID()));
    look.C0 = look.C1 = 3;
    look.C0T = look.C1T = look.G = look.GTY = 0;  // a coat of one colour
    look.UID = uint(-1);
    alpaca->SetStats(Customview{Bag().AddLookStat(look)});
    const auto hair = ItemFactory::Instance->GrownHair(FullLookOf(look));
    ASSERT_TRUE(hair);
    Raise(EventName::OpenAlpacaEditingPanel, alpaca);
    auto& editor = *game.Find("AlpacaEditing").Get<UI_AlpacaEditor>();
    game.Find("Palette").Find("Tin1")->Get<Button>()->Click();
    EXPECT_EQ(editor.Cost(),
              UI_AlpacaEditor::getCostPerTier(ItemFactory::Instance->data.possibleSkinableColors[1].Tier));
    editor.BuyAndApplyReskin();
    const auto painted = Bag().GetLookStat(uint(alpaca->GetStatID()));
    EXPECT_EQ(painted.C0, 1);
    EXPECT_EQ(painted.C1, *hair);
}

TEST_F(CharacterScreens, AStandFitsOnItsMeadow) {
    const auto stand = ItemFactory::Instance->GetFixedDecoItem("Booth Truck", true, 4, Rarity::rare, Me);
    Raise(EventName::ClickOnUIItem, Shared<Item>(stand));
    game.Run(1);
    const auto built = game.Find("Item").Find("Built");
    const auto front = built->Find("Counter")->Get<Image>()->GetSprite();
    ASSERT_TRUE(front);
    EXPECT_LT(front->DrawnSize().y * built->Scale().y, game.Find("Item").Find("Picture")->Get<Rect>()->Height());
}

}  // namespace tundrel
