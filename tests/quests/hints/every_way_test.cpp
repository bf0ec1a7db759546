#include <gtest/gtest.h>

#include <set>

#include "core/at_home.h"
#include "core/event_bus.h"
#include "core/fallback_state.h"
#include "data/goods.h"
#include "economy/base_ressources_manager.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/base/strings.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/dynamic_manager.h"
#include "farm/input/base_handler.h"
#include "framework/cutout_hint_option.h"
#include "framework/panel_example.h"
#include "framework/ui_input_controller.h"
#include "game/game_data_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/worker.h"
#include "quests/hints/fallback_state_manager.h"
#include "quests/quest_manager.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "trading/data/trading_loading_manager.h"
#include "trading/outcome/better_team.h"
#include "trading/outcome/loss_reason.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/rooms/example_rooms.h"
#include "world/areas/area_map_button.h"
#include "world/map/over_world_manager.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

/// Sees where an arrow is, and taps there.
class Obedient : public Component {
public:
    std::string taps;  // the path of what was tapped last

    bool Tap(Headless& game) {
        if (m_place) {
            constexpr Vec3 LowerPart{0, -1.2f, 0};  // upstairs the rest may lie behind the purse
            const Vec3 place = Camera::Main()->WorldToScreen(*m_place + LowerPart);
            game.Tap(place.x, place.y);
            return true;
        }
        const auto target = Target();
        const auto area = target ? ui::AreaOf(*target) : std::nullopt;
        if (!area) return false;
        taps.clear();
        for (const Object* at = &*target; at; at = at->Parent()) taps = at->Name() + (taps.empty() ? "" : "/") + taps;
        EXPECT_TRUE(Box({Vec2(0), ui::ScreenSize()}).Contains(area->center())) << taps << " is not to be seen";
        game.Tap(area->center().x, area->center().y);
        return true;
    }

private:
    void Created() override {
        Bus::StartListeningGeneric(EventName::SetTutorialUIHint, this, &Obedient::OnButton);
        Bus::StartListeningGeneric(EventName::SetTutorialArrow, this, &Obedient::OnArrow);
    }
    void OnButton(const EventArgs& args) {
        m_button = args[0].valueBool ? &args.Value<CutoutHintOption>(0).RectTransform->object() : nullptr;
    }
    void OnArrow(const EventArgs& args) {
        m_onFarm = args[0].valueBool && args.size() > 1 ? args.Value<Ref<Object>>(1) : nullptr;
        m_place = args[0].valueBool && !m_onFarm ? std::optional(args.Value<Vec3>(0)) : std::nullopt;
    }
    Ref<Object> Target() const {
        if (m_button) return m_button;
        if (m_onFarm) return m_onFarm;
        const auto hasArrow = [](const Object& sign) { return sign.Find("Arrow") && sign.Find("Arrow")->IsActive(); };
        for (const auto& map : {world::Find<WorldMapBehavior>()})
            for (const auto* signs : map ? std::vector{&map->Bioms, &map->Utils} : std::vector<decltype(&map->Bioms)>{})
                for (const auto& sign : *signs)
                    if (sign->Look && hasArrow(sign->Look->object())) return &sign->object();
        for (Object* root : world::Roots())
            for (const auto& market : root->GetAllInChildren<AreaMapButton>())
                if (hasArrow(market->object())) return &market->object();
        return nullptr;
    }
    Ref<Object> m_button, m_onFarm;
    std::optional<Vec3> m_place;
};

/// A farm in the middle of the game: one room of each kind that tasks speak of, a team, and markets in three lands.
struct Ways : NewFarm {
    Obedient& player = Object::Make("Player").Add<Obedient>();

    void SetUp() override {
        auto& farm = *BaseGridSystem::Instance;
        farm.GrowArea(BuildingType::Farmhouse, 4);
        farm.GrowArea(BuildingType::Field, 6);
        for (const char* room : {"Knittery", "Stitchery", "Tailor", "Kitchen", "LumberMill", "OnlineShop", "Research",
                                 "RecyclingYard", "ShearingRoom", "LoveShack", "Barbershop", "Stable", "Storage"})
            ExampleRoom(room, 1);
        Bus::TriggerEvent(EventName::UpdateStyle);  // the view reaches as far as the rooms
        SendTeamToBooth();
        FarmProduct::Create(0, 3, "Socks", true, std::nullopt, InventoryOwner::Me);
        const BiomLevel story{2, 3};
        ProgressManager::Instance->ResetProgress(&story, true);
        game.Run(1);
    }
    static FallbackStateManager& Hints() { return *FallbackStateManager::Instance; }

    void GoHome() {
        Bus::TriggerEvent(EventName::CloseAllPanels);
        Bus::TriggerEventWithID(EventName::SetState, int(BaseState::BaseIdle));
        Bus::TriggerEventWithID(EventName::SwitchBaseUpdateState_WithIdx, 0);
        Bus::TriggerEventGeneric(EventName::SelectBuildingRoom, {EventArg{}});
        game.Run(0.5);
        player.taps.clear();
    }
    /// Until nobody leads him any more, or he is where there is nothing more to tap.
    void Follow() {
        for (int taps = 0; taps < 15 && Hints().IsHintRunning(); ++taps) {
            game.Run(1);
            if (Ui().IsShown(Ui().DialogUIPanel))
                game.Tap(600, 60);
            else if (Hints().IsHintRunning() && !player.Tap(game))
                break;
        }
        game.Run(0.6);
    }
    /// The room that is chosen, as far as the player sees it.
    static std::string ChosenRoom() {
        const auto room = BaseHandler::Instance->SelectedRoom;
        const auto at = [&](const Object& mesh) {
            const Vec2 half = BaseGridSystem::Instance->cellSize * Vec2(room->GetUsedCells(), 1) / 2.0f;
            return ui::PlaceOf(mesh, mesh.WorldPosition() + Vec3(half, 0));
        };
        const bool isSeen = room && room->SpawnedMesh && at(*room->SpawnedMesh);
        return !room ? "" : isSeen ? room->ItemTypeName() : room->ItemTypeName() + ", out of sight";
    }
};

/// Where the way from a task ends: with a last tap, such as on a button or a sign, and with a room that is chosen. What
/// the task is about stands for *.
struct End {
    std::string task, tap, room;
};
const End Ends[] = {{"BUILD-", "*"},
                    {"UPGRADEBUILDING-", "UpgradeButton", "*"},
                    {"COLLECT-Wool", "", "ShearingRoom"},
                    {"COLLECT-Wood", "", "LumberMill"},
                    {"COLLECT-Metal", "", "RecyclingYard"},
                    {"COLLECT-Food", "", "Kitchen"},
                    {"COLLECT-Free", "", ""},  // the shop has opened
                    {"UNLOCK-", "ProduceButton", "workshop"},
                    {"UPGRADEITEM-", "ProduceButton", "workshop"},
                    {"COMPLETE-Tutorial-2", "", "BoothShowcase"},
                    {"COMPLETE-Tutorial-3", "EquipButton", ""},
                    {"COMPLETE-Tutorial-4", "", "Kitchen"},
                    {"COMPLETE-Market", "Market", ""},
                    {"BUY-Alpaca", "AuctionHouse", ""},
                    {"SELL-Alpaca", "ToShopButton", ""},
                    {"BREED-Alpaca", "", "LoveShack"},
                    {"OWN-Alpaca", "", "Stable"},
                    {"FINISH-Hike", "Hikes", ""},
                    {"FINISH-BusRush", "BusRush", ""},
                    {"FINISH-TalentShow", "TalentShow", ""},
                    {"RECYLE-Stuff", "RecycleButton", ""}};

std::string WorkshopOf(const std::string& product) {
    for (const auto& [room, products] :
         {std::pair("Knittery", "Socks Gloves Scarf"), std::pair("Stitchery", "Pillow Blanket Plushy")})
        if (std::string(products).find(product) != std::string::npos) return room;
    return "Tailor";
}

}  // namespace

TEST_F(Ways, LeadFromEachTaskToWhereItIsDone) {
    auto& tasks = *world::Find<QuestManager>();
    std::vector<QuestContainer> quests;
    for (uint chapter = 1; chapter <= QuestManager::LastChapter; ++chapter)
        for (const auto& quest : GamedataHandler::GetStoryQuests(chapter)) quests.push_back({.StoryQuest = quest});
    for (const auto& quest : GamedataHandler::GetDailyQuests()) quests.push_back({.DailyQuest = quest});
    std::set<std::string> walked;
    for (const auto& quest : quests) {
        const auto& key = quest.Key();
        const auto words = SplitWords(key, '-');
        const bool isMission = quest.StoryQuest && quest.StoryQuest->QuestType == QuestType::Mission;
        const bool isLesson = key == "COMPLETE-Tutorial-1";
        if (words.empty() || isLesson || !QuestManager::CheckQuestState(key) ||
            (quest.StoryQuest && tasks.GetQuestProgressElement(quest).IsCompleted()))
            continue;
        const std::string subject(words[1]);
        if (!walked.insert(isMission ? "market" : words[0] == "COMPLETE" ? key : key.substr(0, key.rfind('-'))).second)
            continue;

        SCOPED_TRACE(key);
        GoHome();
        tasks.StartGoTo(quest);
        Follow();
        const auto end = std::ranges::find_if(Ends, [&](const auto& end) { return key.starts_with(end.task); });
        ASSERT_TRUE(isMission || end != std::end(Ends)) << "where does it lead?";
        const End wanted = isMission ? End{"", "Market", ""} : *end;
        const std::string tap = wanted.tap == "*" ? subject : wanted.tap;
        EXPECT_NE(player.taps.find(tap), std::string::npos) << player.taps;
        const bool isAny = subject == "PRODUCT";
        EXPECT_EQ(ChosenRoom(), isAny                       ? ChosenRoom()
                                : wanted.room == "*"        ? subject
                                : wanted.room == "workshop" ? WorkshopOf(subject)
                                                            : wanted.room);
        Picture(key);
    }
    EXPECT_GT(walked.size(), 40);
}

/// What nobody asks for in the list of tasks. Where somebody speaks, he is heard out.
TEST_F(Ways, LeadThroughAllOtherHints) {
    const auto lose = [] { FallbackState::Change([](auto& state) { state.LosesTillLastWon = 2; }); };
    const auto openMarket = [this, lose] {
        lose();
        GameDataManager::Instance->DisplayAlpacaBerry = false;
        const auto [land, market] = ProgressManager::Instance->GetNextLevel();
        Bus::TriggerEventGeneric(EventName::OpenTradingMissionInfoUI,
                                 {EventArgSpec(TradingLevel{TradingLoadingManager::Mission(land, market)},
                                               {.ID = land, .valueInt = market})});
        game.Run(0.5);
    };
    FillExampleBag();
    auto& inventory = Inventory::Instance();
    ExampleRoom("Stable", 1)->ChangeLevel(4);
    LootboxItem::Create(0, 1, "Mystery Box", true, InventoryOwner::Me, 1);
    const Customview look{inventory.GetRandomLookByRarity(Rarity::rare)};
    DynamicManager::Instance->SpawnAlpacaInEntrance(12, Rarity::epic, look, InventoryOwner::Me);
    ExampleWorker();
    game.Run(1);
    struct Case {
        HintType hint;
        const char* tap;
        std::function<void()> prepare = [] {};
        std::string type = "";
    };
    using enum HintType;
    for (const auto& [hint, tap, prepare, type] :
         {Case{EquipBetterAlpaca, "BoothEntitySwap", lose}, Case{EquipBetterProduct, "EquipButton", lose},
          Case{EquipBetterDeco, "EquipButton", openMarket}, Case{GoToLootbox, "LootBoxButton"},
          Case{AlpacaColorAvailableHint, "ColorButton"}, Case{DisplayAlpacaBerry, "InfusePowerButton", openMarket},
          Case{GoToDecoRecyle, "RecycleButton"}, Case{GoToIncreaseAlpacaAmount, "Use0"}}) {
        SCOPED_TRACE(tap + std::to_string(int(hint)));
        GoHome();
        prepare();
        if (!Hints().IsHintRunning()) Hints().StartHint(hint);
        EXPECT_TRUE(Hints().IsHintRunning());
        Follow();
        EXPECT_NE(player.taps.find(tap), std::string::npos) << player.taps;
        EXPECT_FALSE(Hints().IsHintRunning());
        Picture("hint-" + std::to_string(int(hint)));
    }
}

/// Who has lost and wants to know more is led to it at once, also if he was told of it often.
TEST_F(Ways, LeadFromALossToWhatHelps) {
    auto& inventory = Inventory::Instance();
    const BiomLevel story{5, 3};  // no beginner any more
    ProgressManager::Instance->ResetProgress(&story, true);
    FillExampleBag();
    ExampleRoom("Stable", 1)->ChangeLevel(4);
    const Customview look{inventory.GetRandomLookByRarity(Rarity::rare)};
    DynamicManager::Instance->SpawnAlpacaInEntrance(12, Rarity::epic, look, InventoryOwner::Me);
    PremiumItem::Create(0, 1, goods::Berry, 50, true, InventoryOwner::Me);
    game.Run(1);
    const auto better = StrongerAtHome();
    ASSERT_TRUE(better);
    struct Case {
        LossReason reason;
        const char *tap, *room = "";
    };
    using enum LossReason::Kind;
    for (const auto& [reason, tap, room] :
         {Case{{BetterAlpaca, better}, "BoothEntitySwap"},
          Case{{BetterPiece, inventory.GetBetterItemToEquipForBooth()}, "EquipButton"},
          Case{{.kind = Berry, .help = goods::Berry}, "InfusePowerButton"},
          Case{{.kind = WeakWares, .help = "Socks"}, "ProduceButton", "Knittery"},
          Case{{.kind = WeakAlpacas, .help = "Barbershop"}, "", "Barbershop"}, Case{{Luck}, "Market"}}) {
        SCOPED_TRACE(tap + std::to_string(reason.kind));
        GoHome();
        reason.LeadThere();
        EXPECT_TRUE(AtHome::Begin(true));
        Follow();
        EXPECT_NE(player.taps.find(tap), std::string::npos) << player.taps;
        EXPECT_EQ(ChosenRoom(), room);
        Picture("loss-" + std::to_string(reason.kind));
    }
    EXPECT_EQ(better->GetPlacedBuilding(), Booth::GetShowcase());
}

/// Whatever takes the stairs out of his hand: the arrow doesn't stay behind.
TEST_F(Ways, ToStairsEndWhenNobodyBuildsAnyMore) {
    FallbackStateManager::SelectedType = "Kitchen";
    Bus::TriggerEventGeneric(EventName::OpenBuildingUI, {EventArg{}});
    game.Run(0.5);
    PanelExample::Find("Message")->Open();
    game.Run(0.5);
    Hints().StartHint(HintType::GoToBuildOpimumStair);
    for (int taps = 0; taps < 3 && BaseGridSystem::Instance->baseState != BaseState::Building; ++taps) {
        game.Run(1);
        player.Tap(game);
    }
    game.Run(1);
    ASSERT_EQ(BaseGridSystem::Instance->baseState, BaseState::Building);
    EXPECT_TRUE(Hints().IsHintRunning());
    Bus::TriggerEventWithID(EventName::SetState, int(BaseState::BaseIdle));
    game.Run(0.1);
    EXPECT_FALSE(Hints().IsHintRunning());
}

/// From the list itself, as the player does it.
TEST_F(Ways, BeginInTheListOfTasks) {
    Bus::TriggerEventWithID(EventName::OpenQuestLogUI, 0);
    game.Run(0.5);
    game.Press("QuestLog/GoToButton");
    Follow();
    EXPECT_EQ(ChosenRoom(), "ShearingRoom") << "the first task is about wool";
}

TEST_F(Ways, BeginByThemselvesForWhoRests) {
    game.Run(FallbackStateManager::NoInputTime + 1);
    EXPECT_TRUE(Hints().IsHintRunning());
    Follow();
    EXPECT_NE(player.taps.find("QuestLogButton"), std::string::npos) << player.taps;
    EXPECT_TRUE(Ui().IsShown(Ui().QuestLogUIPanel));
    Ui().closeAllOpenPanels();
    game.Run(FallbackStateManager::NoInputTime + 1);
    EXPECT_FALSE(Hints().IsHintRunning()) << "once";
}

/// Nothing else is touched while it is read, and it comes until it was read, once.
TEST_F(Ways, BringAPostcardFromGranny) {
    FallbackState::Change([](auto& state) { state.CompleteMissionWithStoryFlag = 3, state.LosesTillLastWon = 2; });
    Hints().CheckStartUp();
    Hints().StartHint(HintType::GoToLootbox);  // somebody else speaks up before it was read
    Hints().runningSequences->FinishSequence();
    Hints().CheckStartUp();
    game.Run(1);
    EXPECT_TRUE(Ui().IsShown(Ui().DialogUIPanel));
    EXPECT_TRUE(UIInputControllerBehaviour::DisableCameraMovement);
    Picture("postcard");
    Follow();
    EXPECT_FALSE(UIInputControllerBehaviour::DisableCameraMovement);
    EXPECT_EQ(FallbackState::Get().CompleteMissionWithStoryFlag, -1);
    Hints().StartHint(HintType::StoryDialog, 3);
    EXPECT_FALSE(Hints().IsHintRunning());
}

}  // namespace tundrel
