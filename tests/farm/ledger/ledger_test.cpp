#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <random>
#include <set>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/file_based_prefs.h"
#include "core/unbiased_time.h"
#include "data/goods.h"
#include "economy/resources.h"
#include "engine/app/headless.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/on_screen.h"
#include "farm/base_grid_system.h"
#include "farm/base_room.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/jobs/crafting_jobs.h"
#include "farm/jobs/process_manager.h"
#include "farm/ledger/books.h"
#include "farm/rooms/capabilities.h"
#include "framework/panel_navigator.h"
#include "items/interfaces.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/decoration.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "items/kinds/worker.h"
#include "quests/quest_claims.h"
#include "quests/quest_manager.h"
#include "support/new_farm.h"
#include "support/shorthands.h"
#include "support/wanted.h"
#include "tutorials/tutorial_manager.h"
#include "ui/characters/alpaca/alpaca_sale.h"
#include "ui/characters/alpaca/auction.h"
#include "world/hikes/hike_alpaca_selection.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/single_hike_behavior.h"
#include "world/map/over_world_manager.h"

// A player who does whatever comes to his mind on a farm of two weeks. After each act his books are compared: only what
// the screen has promised may have come or gone.
//
//     SEEDS=100-199 ./test '*Ledger*'     plays other days; a release build does so ten times as fast
//     ACTS=500                            longer ones
//     ONLY=moves                          such acts only
//     TELL=1                              tells each act

namespace tundrel {

using namespace engine;
using enum InventoryOwner;

namespace {

struct Player;
using Kinds = std::vector<std::string>;
const Kinds Anything{"*"}, Work{"Wool", "skill", "Color Pigment"};  // what alpacas had ready

struct Act {
    const char* name;
    int often;
    bool (Player::*Do)();  ///< false when there is nothing to do it with
    Kinds comes, goes;     ///< may, besides what he is promised
};

struct Player {
    const std::filesystem::path home = std::filesystem::temp_directory_path() / "ledger";
    std::optional<Headless> game;
    std::mt19937 luck;
    Inventory* inventory = nullptr;

    Books before;
    Amounts promised;
    std::string story;  // what he has done in this act
    bool wasAsked = false;

    explicit Player(int seed) : luck(unsigned(seed)) {
        std::filesystem::remove_all(home);
        std::filesystem::copy(FARM, home);
        Open();
        for (const char* type : {"Office", "Storage", "BoothShowcase"})  // so that all rooms can be improved
            for (const auto& room : inventory->GetItemByName(type, Me)) room->ChangeLevel(9);
        LeaveApp(9 * 3600);  // in the morning much is ready
        CloseAll();
    }
    ~Player() {
        game.reset();
        std::filesystem::remove_all(home);
    }

    // --- What all acts need

    void Open() {
        game.emplace(Vec2(1280, 720), home);
        OpenFarm(*game);
        LearnEverything();
        TutorialManager::Instance->tutorialSave.isRunning = false;
        inventory = &Inventory::Instance();
        Bus::StartListeningGeneric(EventName::OpenRewardPanel, this, &Player::SeePresent);
    }
    /// Whatever a present shows must arrive.
    void SeePresent(const EventArgs& args) { Promise(args.Value<std::vector<Shared<Item>>>(0)); }
    void Promise(const std::vector<Shared<Item>>& rewards) {
        for (const auto& reward : rewards) {
            const auto& type = reward->ItemTypeName();
            promised[type == "PremiumCoin" ? "diamonds" : type] += AmountOf(*reward);
            if (dynamic_cast<const IStatable*>(reward.get())) promised["things' levels"] += reward->Level();
        }
    }
    void Wait(double seconds) {
        for (constexpr double Step = 1.0 / 20; seconds > 0; seconds -= Step) game->Frame(Step);  // a slow phone
    }
    void CloseAll() {
        for (int i = 0; i < 3; ++i) {
            Wait(0.7);
            Bus::TriggerEvent(EventName::CloseAllPanels);
        }
        Wait(0.7);
    }
    int Pick(std::size_t count) { return int(luck() % count); }
    template <class List>
    auto Any(const List& list) {
        return list[std::size_t(Pick(list.size()))];
    }
    void Tell(const std::string& what) { story += " " + what; }

    void Press(const std::string& button) {
        game->Press(button);
        Wait(0.7);
    }
    void PressAndAgree(const std::string& button) {
        Press(button);
        if (!ui::FindShown("ValidationPopup/Main")) return;
        wasAsked = true;
        Press("ValidationPopup/Main");
    }
    /// What stands on it is paid, or nothing.
    void PayDiamonds(const std::string& button) {
        const long price = std::atol(game->TextOf(button + "/Amount").c_str()), held = Purse().PremiumCoins;
        PressAndAgree(button);
        if (Purse().PremiumCoins != held) promised["diamonds"] = -price;
    }
    void TapOn(Vec3 place) {
        const Vec2 finger(Camera::Main()->WorldToScreen(place));
        game->Tap(finger.x, finger.y);
        Wait(0.3);
    }
    template <class Thing>
    void OpenFor(EventName panel, const Shared<Thing>& thing) {
        Bus::TriggerEventGeneric(panel, {EventArgSpec(thing)});
        Wait(1.2);
    }
    /// What the act needs was laid ready, or time has passed.
    void Note() {
        promised = {{"rooms' levels", 0}};
        before = Books::Read();
    }

    std::vector<Shared<Building>> Rooms() const {
        auto rooms = inventory->GetItemByIPlaceable(Me);
        std::erase_if(rooms, [](auto& room) { return room->IsField() || room->IsStairs() || !room->IsBuilded; });
        return rooms;
    }

    // --- His acts

    bool Carry() {
        if (Pick(3) == 0) {  // before any sign hangs
            Reopen();
            Note();
        }
        std::vector<Shared<Character>> all;
        for (const auto& alpaca : inventory->GetAlpacas(false, Me)) all.push_back(alpaca);
        for (const auto& helper : inventory->GetWorker(Me)) all.push_back(helper);
        const bool fromWork = Pick(3);
        std::erase_if(all, [&](auto& who) {
            return !who->IsDragable() || !who->SpawnedMesh ||
                   (fromWork && !ProcessManager::Instance->HasDynamicEvent(UniqueId(who->UniqueID)));
        });
        if (all.empty()) return false;
        const auto who = Any(all);
        auto rooms = Rooms();
        std::erase_if(rooms, [&](auto& room) {
            const auto body = BaseRoom::Of(room);
            return !body || room == who->GetPlacedBuilding() || !body->AssigningIsAllowed(who, false);
        });
        if (rooms.empty()) return false;
        const auto room = Any(rooms), from = who->GetPlacedBuilding();
        Tell(who->GetName() + " from " + (from ? from->ItemTypeName() : "the meadow") + " to " + room->ItemTypeName());
        DynamicManager::Instance->DraggingMoveable = who;
        DynamicManager::Instance->MoveDynamic(room, true);
        Wait(2);
        return true;
    }
    bool TapSign() {
        const auto& signs = PressableButtonSubmitManager::Instance->PressButtonUIs();
        if (signs.empty()) return false;
        const Ref<PressButtonUI> sign = Any(signs);
        const bool isFoal = !sign->DynamicID && sign->EventType == int(RoomProcess::Breeding);
        const bool hasRoom = inventory->GetFarmAlpacaCount() < inventory->GetAlpacaSize();
        Tell((sign->DynamicID ? "of somebody, " : "of a room, ") + std::to_string(sign->EventType));
        LookAt(sign->object().WorldPosition(), [] {});
        Wait(1.2);
        if (!sign) return true;
        promised["herd"] = isFoal && hasRoom;
        const auto& part = *sign->ClickCollider;
        TapOn(part.object().WorldPosition() + part.Center * part.object().Scale());
        Wait(Pick(2) ? 1 : 8);
        return true;
    }
    bool Hurry() {
        std::vector<IDRef> running;
        for (const auto& [key, jobs] : ProcessManager::Instance->timeCallProcess.timeCallProcess)
            if (!key.IsFeature() && std::ranges::any_of(jobs, [&](auto& job) {
                    return !job.IsReady() &&
                           !job.Is(key.IsRoom() ? int(RoomProcess::GenerateResources) : int(DynamicProcess::BaseEmote));
                }))
                running.push_back(key);
        if (running.empty()) return false;
        ProcessManager::Instance->FinishRoomEvent(Any(running), true);
        Wait(2);
        return true;
    }
    bool Upgrade() {
        const auto room = Any(Rooms());
        const std::string button = Pick(2) ? "Main" : "Instant";
        Tell(room->ItemTypeName() + " of level " + std::to_string(room->Level()) + ", " + button);
        OpenFor(EventName::OpenUpgradeRoomUI, room);
        if (!ui::FindShown(button)) return false;
        const uint level = room->Level();
        const auto together = BaseRoom::Of(room)->Group().size();  // they pay and grow as one
        button == "Main" ? Press(button) : PayDiamonds(button);
        const bool isPaid = ProcessManager::Instance->CheckUpgradingState(*room) || room->Level() > level;
        if (isPaid) promised["rooms' levels"] = long(together);
        Tell("now " + std::to_string(room->Level()));
        return true;
    }
    bool Sell() {
        auto all = inventory->GetAlpacas(false, Me);
        std::erase_if(all, [](auto& alpaca) { return !alpaca_sale::IsForSale(*alpaca); });
        if (all.size() < 8) return false;
        const auto alpaca = Any(all);
        Tell(alpaca->Name);
        OpenFor(EventName::OpenAlpacaUI, alpaca);
        const int price = alpaca_sale::TicketsFor(*alpaca);
        const uint id = alpaca->UniqueID;
        PressAndAgree("Alpaca/SellButton");
        if (inventory->GetItemByID(id) != alpaca) promised = {{"herd", -1}, {goods::Tickets, price}};
        return true;
    }
    bool Dismiss() {
        const auto all = inventory->GetWorker(Me);
        if (all.size() < 4) return false;
        OpenFor(EventName::OpenHumanUI, Any(all));
        PressAndAgree("HumanFireButton");
        promised["helpers"] = -1;
        return true;
    }
    bool Hire() {
        Bus::TriggerEventGeneric(EventName::SpecialEntranceEventHumanHire, {EventArg{.valueBool = true}});
        Wait(6);
        return true;
    }
    bool Bid() {
        Bus::TriggerEventGeneric(EventName::OpenAuctionHouseUI, {EventArg{}});
        Wait(3);
        const auto offers = Auction::Offers();
        if (offers.empty()) return false;
        const int card = Pick(offers.size());
        const bool withDiamonds = Pick(2);
        const auto alpaca = offers[std::size_t(card)];
        const int price = withDiamonds ? Auction::DiamondPrice(*alpaca) : Auction::TicketPrice(*alpaca);
        const auto button = "Card" + std::to_string(card) + (withDiamonds ? "/BuyPremiumButton" : "/BuyButton");
        if (!ui::FindShown(button)) return false;
        PressAndAgree(button);
        if (alpaca->Owner() == Me) promised = {{"herd", 1}, {withDiamonds ? "diamonds" : goods::Tickets, -price}};
        return true;
    }
    /// He thinks better of it at once, or after a look at something else.
    bool CraftAndCallOff() {
        struct Shop {
            const char *room, *button;
            EventName panel;
            RoomProcess process;
        };
        static constexpr Shop Shops[] = {
            {"Spindle", "Spindle/Main", EventName::OpenSpindleCraftingUI, RoomProcess::CraftingSpindle},
            {"DecorationWorkshop", "CraftButton", EventName::OpenDecorationCraftingUI, RoomProcess::CraftingDeco},
            {"Research", "UseablesCrafting/Main", EventName::OpenUseablesCraftingUI, RoomProcess::CraftingUseable}};
        const Shop& shop = Shops[Pick(std::size(Shops))];
        auto rooms = Rooms();
        std::erase_if(rooms, [&](auto& room) { return room->ItemTypeName() != shop.room; });
        if (rooms.empty()) return false;
        const auto room = Any(rooms);
        for (const auto& trick : inventory->GetAllUseables(Me, true)) trick->Delete();  // all are known otherwise
        for (const auto& wool : inventory->GetItemByName("Wool", Me)) wool->Delete();
        for (uint look = 0; look < 3; ++look) RawMaterial::GiveToPlayer("Wool", 1 + Pick(100), Customview{look});
        RawMaterial::GiveToPlayer("OddParts", 2000, std::nullopt);
        Note();
        OpenFor(shop.panel, room);
        CraftingJobs jobs(room, shop.process);
        const int count = jobs.Count();
        if (ui::FindShown(shop.button)) Press(shop.button);
        Tell("in " + std::string(shop.room) + ", " + std::to_string(jobs.Count() - count) + " begun");
        if (Pick(2)) LeaveApp(1);
        if (jobs.Count() > count) jobs.CallOff(jobs.Count() - 1);
        Wait(0.5);
        return true;
    }
    bool Knit() {
        auto rooms = Rooms();
        std::erase_if(rooms, [](auto& room) {
            const auto& type = room->ItemTypeName();
            return (type != "Knittery" && type != "Stitchery" && type != "Tailor") || !room->IsNotOnUpgrade();
        });
        if (rooms.empty()) return false;
        for (const char* material : {"Wool", "Yarn"}) RawMaterial::GiveToPlayer(material, 20000, std::nullopt);
        Note();
        OpenFor(EventName::OpenCraftingUI, Any(rooms));
        if (Pick(2) && ui::FindShown("Crafting/Diamonds"))
            PayDiamonds("Crafting/Diamonds");
        else if (ui::FindShown("Crafting/Main"))
            Press("Crafting/Main");
        return true;
    }
    bool Recycle() {
        auto all = inventory->GetItemsByOwner(Me);
        std::erase_if(all, [](auto& item) {
            const auto* thing = dynamic_cast<ISalvageable*>(item.get());
            return !thing || !thing->CanSalvage();
        });
        if (all.empty()) return false;
        const auto thing = Any(all);
        Tell(thing->ItemTypeName());
        promised = {{thing->ItemTypeName(), -1}, {"things' levels", -long(thing->Level())}};
        OpenFor(EventName::ClickOnUIItem, thing);
        PressAndAgree("Item/SalvageButton");
        return true;
    }
    bool OpenChest() {
        static constexpr const char* Types[] = {"Mystery Box", "Splendid Box", "Supply Crate", "Market Crate",
                                                "VIP Chest"};
        const char* type = Types[Pick(std::size(Types))];
        for (const auto& other : inventory->GetLootboxes(Me)) other->Delete();
        LootboxItem::Create(0, 1, type, true, Me, 1);
        Note();
        promised[type] = -1;
        Tell(type);
        Bus::TriggerEvent(EventName::OpenLootboxUI);
        Wait(1.2);
        PressAndAgree("Lootbox/OpenButton");
        return true;
    }
    bool ClaimTask() {
        auto& quests = *world::Find<QuestManager>();
        for (const auto& story : quests.GetActiveStoryQuests()) {
            const QuestContainer quest{.StoryQuest = story};
            if (!quests.GetQuestProgressElement(quest).IsCompleted()) continue;
            Promise(quest_claims::RewardsOf(quest));
            EXPECT_TRUE(quest_claims::Claim(quests, quest));
            wasAsked = true;  // in the panel
            return true;
        }
        return false;
    }
    bool SetUpBooth() {
        const auto pieces = inventory->GetDecoration(Me, false);
        if (pieces.empty()) return false;
        OpenFor(EventName::ClickOnUIItem, Shared<Item>(Any(pieces)));
        if (ui::FindShown("Item/EquipButton")) Press("Item/EquipButton");
        if (ui::FindShown("EquipItem/EquipButton")) Press("EquipItem/EquipButton");
        return true;
    }
    /// Three taps on what somebody wears, or could.
    bool Dress() {
        if (Pick(2))
            OpenFor(EventName::OpenAlpacaUI, Any(inventory->GetAlpacas(true, Me)));
        else
            OpenFor(EventName::OpenHumanUI, Any(inventory->GetWorker(Me)));
        const auto isCell = [](const Object& button) {
            for (const Object* part = &button; part; part = part->Parent())
                for (const char* name : {"Cell", "Thing", "Content"})
                    if (part->Name().find(name) != std::string::npos) return true;
            return false;
        };
        std::vector<Vec2> cells;
        for (const auto& button : PanelNavigator::Instance->currentActivePanel->object().GetAllInChildren<Button>())
            if (ui::WhyNotPressable(button->object()).empty() && isCell(button->object()))
                cells.push_back(button->object().Get<Rect>()->ScreenCenter());
        for (int i = 0; i < 3 && !cells.empty(); ++i) {
            const Vec2 cell = Any(cells);
            game->Tap(cell.x, cell.y);
            Wait(0.6);
            for (const char* button : {"EquipItem/EquipButton", "EquipItem/UnequipButton"})
                if (ui::FindShown(button)) {
                    Press(button);
                    break;
                }
        }
        return true;
    }

    // --- Rooms move

    void Enter(BaseState state) {
        Bus::TriggerEventWithID(EventName::SetState, int(state));
        Wait(0.3);
    }
    void TakeOut(const Building& room, bool alone) {
        Bus::TriggerEventGeneric(EventName::EditMode_RemoveRoom,
                                 {EventArg{.ID = room.GetGridID(),
                                           .valueInt = alone ? int(room.GetRoomID()) : room.controllerRoom(),
                                           .valueBool = alone}});
    }
    void PutDown(int from, int cell, GridId grid) {
        auto& grids = *BaseGridSystem::Instance;
        for (const auto& record : grids.editorDeleteCopies)
            if (record.NewGridID == 0 && int(record.OriginRoomID) == from) {
                grids.selectedDeletedCopie = record.building;
                record.building->combinedRooms = std::make_shared<std::vector<int>>(record.Combined);
            }
        Enter(BaseState::EditBuilding);
        const auto at = grids.GetCoordsByCellID(RoomId(cell), grid);
        const Vec3 middle = grids.GetRealPosByGridcoords({at.x, at.y}, grid, 1) + Vec3(grids.cellSize / 2.0f, 0);
        LookAt(middle, [] {});
        Wait(1.5);
        TapOn(middle);
    }
    /// Two rooms change places, also such as worked together with others; or he leaves it at half.
    bool Rearrange() {
        auto& grids = *BaseGridSystem::Instance;
        auto rooms = Rooms(), firsts = rooms;
        const bool joins = Pick(2);  // one that was just emptied comes to full ones
        const auto generatorIn = [](auto& room) { return room->SpawnedMesh->template Get<IGenerateable>(); };
        if (joins) std::erase_if(firsts, [&](auto& room) { return !generatorIn(room); });
        const auto first = Any(firsts);
        const auto isItsLike = [&](auto& other) {
            return other->m_buildingData != first && other->m_buildingData->ItemTypeName() == first->ItemTypeName();
        };
        std::erase_if(rooms, [&](auto& room) {
            if (joins && std::ranges::none_of(BaseRoom::Of(room)->ConnectedBaseRooms(), isItsLike)) return true;
            const auto& type = room->ItemTypeName();
            return type == "Office" || type == "Entrance" || type == "BoothShowcase" || room == first ||
                   room->GetGridID() != first->GetGridID() || room->controllerRoom() == first->controllerRoom() ||
                   room->GetGridIndicies().size() != first->GetGridIndicies().size() ||
                   inventory->GetBuildingType(type) != inventory->GetBuildingType(first->ItemTypeName());
        });
        if (rooms.empty()) return false;
        const auto second = Any(rooms);
        if (joins) {
            generatorIn(first)->AddResources(true);
            Note();
        }
        const int a = first->GetRoomID(), b = second->GetRoomID();
        const GridId grid = first->GetGridID();
        Tell(first->ItemTypeName() + " and " + second->ItemTypeName());
        Enter(BaseState::Edit);
        TakeOut(*first, true);
        TakeOut(*second, true);
        if (Pick(4)) {
            PutDown(a, b, grid);
            PutDown(b, a, grid);
        }
        if (Pick(3) == 0) LeaveApp(Pick(2) ? 60 : 7200);
        const bool isValid = grids.HasUnassignRooms() == 0 && grids.EditingIsValid() && grids.SwitchingIsValid();
        Tell(isValid ? "for good" : "in vain");
        if (isValid) Bus::TriggerEvent(EventName::AssignEditing);
        Enter(BaseState::BaseIdle);
        return true;
    }

    // --- Hikes

    void ToHike() {
        const auto wait = [this] {
            game->RunUntil([] { return !world::Find<OverWorldManager>()->IsBlending(); }, 20);
            Wait(0.3);
        };
        Press("MapButton");
        wait();
        for (int i = 0; i < 12; ++i) {
            const auto place = ui::FindShown("Hikes");
            const auto area = place ? ui::AreaOf(*place) : std::nullopt;
            if (area && (area->min + area->max()).x / 2 > 60) break;
            game->Drag({300, 60}, {1200, 60});
            Wait(0.8);
        }
        Press("Hikes");
        wait();
        Press("Hike0");
    }
    std::size_t HowManyCouldHike() const {
        if (inventory->GetAlpacas(true, Me).size() < 3) return 0;
        return std::size_t(std::ranges::count_if(inventory->GetAlpacas(true, Me),
                                                 [](auto& alpaca) { return !alpaca->IsBusy(true, true); }));
    }
    bool Hike() {
        const auto record = [] { return HikeMapBehavior::Instance->GetHikeSaveElement(0); };
        if (record().IsOn()) {
            Tell("comes back");
            LeaveApp(record().SecondsLeft(HikeMapBehavior::Now()) + 5);
            CloseAll();
            Note();
            ToHike();
            PressAndAgree("HikeClaimAll");
        } else {
            if (HowManyCouldHike() == 0) return false;
            ToHike();
            HikeMapBehavior::Instance->OpenAlpacaSelection(*world::Find<SingleHikeBehavior>());
            const std::size_t free = HowManyCouldHike();  // somebody may have got work on the way
            Wait(0.8);
            if (free > 0) {
                world::Find<HikeAlpacaSelection>()->onAlpacaButtonClick(Pick(free));
                Wait(0.5);
                Press("Go");
            }
        }
        Wait(Pick(2) ? 0.1 : 6);
        GoHome();
        return true;
    }
    void GoHome() {
        CloseAll();
        GoToFarm();
        Wait(3);
        WaitForFarm(*game);
    }

    // --- Time passes

    void LeaveApp(double seconds) {
        game->Pause();
        game->Resume(seconds);
        WaitForFarm(*game);
    }
    bool Sleep() {
        static constexpr int Hours[] = {0, 1, 9, 26};
        LeaveApp(60 + 3600 * Hours[Pick(std::size(Hours))]);
        return true;
    }
    void Reopen() {
        Tell("and starts the game anew");
        game->Pause();
        FileBasedPrefs::WaitForWriter();
        game.reset();
        Open();
    }
    bool Restart() {
        Reopen();
        CloseAll();
        return true;
    }

    // --- His books

    void FillStores(bool toTheBrim) {
        for (const auto& resource : Resources) Purse().*resource.held = resource.Limit() / (toTheBrim ? 1 : 2);
        Purse().PremiumCoins = 100'000;
        BaseRessourcesManager::Instance->AddPremiumCoins(0, true);
    }
    bool FoundNoRoom(const std::string& kind) const {
        const auto* resource = Resource::Of(kind);
        return resource && wasAsked && resource->Held() >= resource->Limit();
    }
    /// What has come or gone, but shouldn't have.
    std::string Faults(const Act& act) const {
        const auto now = Books::Read();
        const auto of = [](const Amounts& book, const std::string& kind) {
            const auto entry = book.find(kind);
            return entry == book.end() ? 0 : entry->second;
        };
        const auto fits = [](const Kinds& kinds, const std::string& kind) {
            return kinds == Anything || std::ranges::count(kinds, kind);
        };
        std::set<std::string> kinds;
        for (const auto* book : {&before.owned, &now.owned, &before.waiting})
            for (const auto& [kind, amount] : *book) kinds.insert(kind);
        std::string faults;
        for (const auto& kind : kinds) {
            const bool isMadeInRooms = now.perHour.contains(kind);
            const long rounded = isMadeInRooms ? 5 : 0;
            const long came = of(now.owned, kind) - of(before.owned, kind) - of(promised, kind);
            const long all = came + of(now.waiting, kind) - of(before.waiting, kind);
            const double hours = double(ToSeconds(now.date - before.date) + 2) / 3600;
            const long made = long(hours * double(std::max(of(now.perHour, kind), of(before.perHour, kind))));
            const long gift = isMadeInRooms ? all - made - rounded : came;
            if (gift > 0 && (promised.contains(kind) || !fits(act.comes, kind)))
                faults += " " + std::to_string(gift) + " " + kind + " for nothing;";
            if (all < -rounded && !fits(act.goes, kind) && !FoundNoRoom(kind))
                faults += " " + std::to_string(-all) + " " + kind + " lost;";
        }
        return faults;
    }

    void Play(const Act& act) {
        wasAsked = false;
        const bool isFull = Pick(3) == 0;
        story = act.name + std::string(isFull ? " (full stores)" : "");
        FillStores(isFull);
        Wait(0.3);
        Note();
        try {
            if (!(this->*act.Do)()) return CloseAll();
        } catch (const StepFailed& step) {
            ADD_FAILURE() << story << ": " << step.what();
            return;
        }
        CloseAll();
        if (Pick(6) == 0) Restart();
        if (std::getenv("TELL")) std::printf("%s\n", story.c_str());
        EXPECT_EQ(Faults(act), "") << story;
        EXPECT_EQ(Impossible(), std::vector<std::string>()) << story;
    }
};

const Act Acts[] = {
    {"carries somebody", 14, &Player::Carry, Work, {}},
    {"taps a sign", 14, &Player::TapSign, Anything, {"being made", "foals"}},
    {"hurries somebody", 5, &Player::Hurry, Work, {"diamonds", "being made"}},
    {"improves a room", 6, &Player::Upgrade, Work, Anything},
    {"sells an alpaca", 5, &Player::Sell, {"Wool"}, {"skill", "in use"}},
    {"lets a helper go", 4, &Player::Dismiss, {}, {"in use"}},
    {"hires a helper", 4, &Player::Hire, {"helpers"}, {}},
    {"buys an alpaca", 6, &Player::Bid, {"skill"}, {}},
    {"crafts and calls off", 7, &Player::CraftAndCallOff, {}, {}},
    {"knits", 2, &Player::Knit, {}, {"Wool", "Yarn", "diamonds"}},
    {"recycles", 5, &Player::Recycle, {}, {}},
    {"opens a chest", 5, &Player::OpenChest, {}, {}},
    {"is paid for a task", 4, &Player::ClaimTask, {}, {}},
    {"sets up the booth", 5, &Player::SetUpBooth, {"in use"}, {"in use"}},
    {"dresses somebody", 8, &Player::Dress, {"in use"}, {"in use"}},
    {"moves rooms", 7, &Player::Rearrange, {}, {}},
    {"hikes", 8, &Player::Hike, {}, {"being made"}},
    {"sleeps", 10, &Player::Sleep, {}, {"being made"}},
    {"leaves", 3, &Player::Restart, {}, {}},
};

}  // namespace

struct Ledger : testing::TestWithParam<int> {};

TEST_P(Ledger, AddsUpWhateverThePlayerDoes) {
    Player player(GetParam());
    std::vector<const Act*> acts;
    const char* only = std::getenv("ONLY");
    for (const Act& act : Acts)
        if (!only || std::string(act.name).starts_with(only)) acts.insert(acts.end(), std::size_t(act.often), &act);
    ASSERT_FALSE(acts.empty()) << "he never " << only;
    for (int i = Wanted("ACTS", 100); i > 0 && !HasFailure(); --i) player.Play(*player.Any(acts));
}

INSTANTIATE_TEST_SUITE_P(Seeds, Ledger, testing::ValuesIn(WantedSeeds(1, 4)),
                         [](auto& seed) { return std::to_string(seed.param); });

}  // namespace tundrel
