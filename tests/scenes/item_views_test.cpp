/*
 * Follows ItemFactory from the request for a body, a bundle or an icon to the moment its callback
 * runs. Loading takes frames, so the tests ask first, let PlayFrames pass and then look at
 * SpawnedMesh, at a counter or at the order of noted names. ViewGame sets up the game and can
 * store downloaded bundles, whole or torn, which are tried before those that came with the game.
 * Many requests carry an owner, and destroying the owner, the item or the placeholder in between
 * is how a test lets somebody leave.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "data/item_types.h"
#include "economy/gamedata_handler.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "farm/base_room.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/draworder_manager.h"
#include "farm/characters/human_model.h"
#include "farm/characters/pet_model.h"
#include "game.h"
#include "game/game_data_manager.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/decoration.h"
#include "items/kinds/generic_item.h"
#include "items/kinds/pet.h"
#include "items/kinds/worker.h"
#include "online/firebase_manager.h"
#include "scenes/item_factory.h"
#include "scenes/sound_type.h"
#include "scenes/views/item_ui_element.h"
#include "scenes/views/mesh_asset_bundle_handler.h"
#include "trading/trading.h"

using namespace tundrel;
using engine::Object;
using engine::archive::Kind;
using testing::ElementsAre;

namespace {

constexpr auto Me = InventoryOwner::Me;
constexpr engine::Quat Plain{1, 0, 0, 0};

/// A game that has the types' bundles, and what it downloaded.
struct ViewGame : Game {
    ItemFactory& views = factory();

    ViewGame() { PlayFrames(5); }  // the art that everything shares has come

    /// A newer bundle of this type, as it was stored by a download.
    void Download(const std::string& type, const std::string& bytes) {
        // The stored file and its entry in assetVersionElements go by the same name, the version
        // in front of the bundle.
        const auto bundle = inventory().GetAssetBundle(type), file = "1.0.60_" + bundle;
        std::filesystem::create_directories(engine::bundles::DownloadsPath());
        std::ofstream(engine::bundles::DownloadsPath() + "/" + file + ".kvr", std::ios::binary) << bytes;
        GameDataManager::Instance->assetBundleSetup.assetVersionElements.push_back({bundle, file, "1.0.60"});
    }
    void DownloadTemplate(const std::string& type, const std::string& xml) {
        Download(type, engine::archive::Write({{"items/" + type, Kind::Template, xml}}));
    }
    // These bytes are no archive, so the bundle is found as a download but fails when it is
    // opened.
    void DownloadTorn(const std::string& type) { Download(type, "torn off"); }
    bool HasDownload(const std::string& type) {
        return GameDataManager::Instance->HasPersistentAssetBundle(inventory().GetAssetBundle(type));
    }

    static engine::Shared<Alpaca> NewAlpaca(const std::string& type = "Alpaca") {
        return Alpaca::Create(0, 1, type, true, Customview{}, Me);
    }
    // Makes the factory itself the owner of the callbacks, and hands back the placeholder that
    // stands there until the body has come.
    ItemFactory::ObjectRef Show(const engine::Shared<Alpaca>& alpaca, engine::Vec3 at = {},
                                ItemFactory::Views list = {}, std::vector<std::function<void()>> afterLoad = {}) {
        return views.SpawnAlpacaView(list, true, at, Plain, alpaca, true, {&views, std::move(afterLoad)});
    }
};

struct Room : BaseRoom {
    std::vector<int> place;
    void SetGridAndID(GridId grid, RoomId id, const engine::Shared<Building>&) override {
        // A negative grid plays a room whose own set-up fails; otherwise both numbers are kept for
        // the test to compare.
        if (grid < 0) throw std::runtime_error("nowhere");
        place = {grid, id};
    }
};

// Shared by the tests and not emptied between them, so a test that uses it clears it first.
std::vector<std::string> s_order;
std::function<void(Object&)> Note(const std::string& name) {
    return [name](Object&) { s_order.push_back(name); };
}

}  // namespace

// --- Views

/// Else it would flash up in front of the furniture.
TEST(ItemFactory, ABodyHasItsPlaceInTheRowFromItsFirstPictureOn) {
    ViewGame game;
    Object::Make("Order").Add<DraworderManager>();
    const auto alpaca = game.NewAlpaca();
    const auto worker = game.inventory().GetRandomHuman(1, "Worker", true, Me, HumanType::Employee);
    const auto pet = Pet::Create(0, 1, "Dog", true, Me);
    game.Show(alpaca);
    game.views.SpawnWorkerView({}, true, {}, Plain, worker, true);
    game.views.SpawnPetView({}, true, {}, Plain, pet, true);
    for (const Character* character : std::initializer_list<const Character*>{alpaca.get(), worker.get(), pet.get()}) {
        // Stops at the first frame in which the body exists, nine at the latest, so that the check
        // sees its place in the row before a later frame could put it right.
        for (int frame = 0; frame < 9 && !character->SpawnedMesh; ++frame) PlayFrame();
        EXPECT_LE(character->SpawnedMesh->GetInChildren<engine::Rig>()->Order, -200) << character->ItemTypeName();
    }
}

TEST(ItemFactory, AViewTakesThePlaceOfItsPlaceholder) {
    ViewGame game;
    const auto list = std::make_shared<std::vector<engine::Ref<Object>>>();
    const auto alpaca = game.NewAlpaca();
    std::vector<std::string> order;
    alpaca->SetLoadedAction([&] { order.push_back("loaded"); });
    // The middle callback throws something that is no std::exception, and the one after it must
    // still run. The action set on the alpaca itself comes before all three.
    const auto proxy =
        game.Show(alpaca, {3, 1, 0}, list,
                  {[&] { order.push_back("first"); }, [] { throw 1; }, [&] { order.push_back("second"); }});
    // The placeholder joins the list only now, yet the finished body later stands in the same
    // spot, so whoever holds the list is not left with an empty reference.
    list->push_back(proxy);
    EXPECT_EQ(proxy->Name(), "Proxy");
    PlayFrames(5);

    ASSERT_TRUE(alpaca->SpawnedMesh);
    EXPECT_FALSE(proxy);
    EXPECT_EQ(list->front(), alpaca->SpawnedMesh);
    EXPECT_EQ(alpaca->SpawnedMesh->WorldPosition(), engine::Vec3(3, 1, 0));
    EXPECT_TRUE(alpaca->SpawnedMesh->Get<AlpacaModel>());
    EXPECT_THAT(order, ElementsAre("loaded", "first", "second"));
}

TEST(ItemFactory, TwoOfOneTypeOpenItsBundleOnce) {
    ViewGame game;
    const auto one = game.NewAlpaca(), other = game.NewAlpaca();
    game.Show(one), game.Show(other);
    PlayFrames(5);
    EXPECT_TRUE(one->SpawnedMesh && other->SpawnedMesh);
    EXPECT_TRUE(game.views.GetBundleObject(*one));
    // One Close is enough to shut the bundle, which shows that the second alpaca shared the first
    // one's opening.
    engine::bundles::Close("kvritem_alpaca");
    EXPECT_FALSE(engine::bundles::IsOpen("kvritem_alpaca"));
}

TEST(ItemFactory, NobodyComesToWhoIsNotWantedAnyMore) {
    ViewGame game;
    const auto left = game.NewAlpaca(), sold = game.NewAlpaca();
    int heard = 0;
    // There are two ways of no longer being wanted: here the placeholder goes at once, below the
    // item is deleted while its placeholder still stands. Neither gets a body, but both callbacks
    // run.
    game.Show(left, {}, {}, {[&] { ++heard; }})->Destroy();
    const auto proxy = game.Show(sold, {}, {}, {[&] { ++heard; }});
    sold->Delete();
    PlayFrames(5);
    EXPECT_FALSE(left->SpawnedMesh);
    EXPECT_FALSE(sold->SpawnedMesh);
    EXPECT_FALSE(proxy);
    EXPECT_EQ(heard, 2);  // whoever counts what has loaded goes on
}

TEST(ItemFactory, ANewBodyStandsWhereTheOldOneStood) {
    ViewGame game;
    const auto worker = Worker::Create(0, 1, "Worker", true, {}, Me, true);
    worker->GridCellIndex = 5000;  // in no room that exists
    const auto show = [&] {
        game.views.SpawnWorkerView({}, false, {1, 0, 0}, {0, 0, 0, 0}, worker, true);
        PlayFrames(5);
    };
    show();
    const auto first = worker->SpawnedMesh;
    EXPECT_EQ(first->WorldPosition(), engine::Vec3(1, 0, 0));
    // The next show asks for (1, 0, 0) again, but the new body takes over (7, 2, 1) from the one
    // it replaces, and the old one is destroyed.
    first->SetWorldPosition({7, 2, 1});
    show();
    EXPECT_FALSE(first);
    EXPECT_EQ(worker->SpawnedMesh->WorldPosition(), engine::Vec3(7, 2, 1));
    EXPECT_TRUE(worker->SpawnedMesh->GetInChildren<HumanModel>()->selectedHuman);
}

TEST(ItemFactory, CharactersGoToTheirRoomAndBabiesGrowUpThere) {
    ViewGame game;
    game.jobs();
    const auto stable = Building::Create(0, 1, "Stable", true, Me);
    stable->GridID = 1;
    stable->IsBuilded = true;
    *stable->GridIndicies = {40, 48};
    game.grids().addRoom(stable);
    game.grids().SetMeshToGridPos(stable, {});

    const auto baby = game.NewAlpaca("Alpaca Baby");
    // Grid 1 and cell 48 are the stable's own, so the baby belongs to that room and gets one of
    // its AlpacaSlots.
    baby->GridID = 1, baby->GridCellIndex = 48;
    game.views.SpawnAlpacaView({}, false, {}, Plain, baby, true);
    PlayFrames(20);  // the child has a body of its own
    EXPECT_TRUE(std::ranges::any_of(stable->SpawnedMesh->Get<BaseRoom>()->AlpacaSlots,
                                    [&](auto& slot) { return slot->assignedDynamic() == baby; }));
    EXPECT_EQ(baby->ItemTypeName(), "Alpaca Child");
    EXPECT_TRUE(game.jobs().HasDynamicEvent(ProcessManager::DynamicProcess::GrowingUp, baby->UniqueID));

    const auto homeless = game.NewAlpaca();
    homeless->GridCellIndex = -1;
    engine::log::Capture log;
    game.views.SpawnAlpacaView({}, true, {}, Plain, homeless, true);
    PlayFrames(5);
    EXPECT_TRUE(log.Has("Warning!!"));  // no grid to wait beside
    EXPECT_TRUE(homeless->SpawnedMesh);
}

TEST(ItemFactory, ARoomHearsWhereItStands) {
    ViewGame game;
    Object& prototype = engine::Template("items/Kitchen");
    // Added to the template and not to a copy, so that the kitchen spawned later carries a Room
    // which keeps what it was told.
    prototype.Add<Room>();
    prototype.SetRotationZ(30);
    const auto kitchen = Building::Create(0, 1, "Kitchen", true, Me);
    kitchen->GridID = 2;
    *kitchen->GridIndicies = {8, 16};
    int loaded = 0;
    kitchen->SetLoadedAction([&] { ++loaded; });
    game.views.SpawnBuildingView({5, 0, 0}, Plain, engine::Vec3(2), kitchen, {&game.views, {[&] { ++loaded; }}});
    PlayFrames(5);
    ASSERT_TRUE(kitchen->SpawnedMesh);
    // Of the kitchen's cells 8 and 16 only the first is passed on, with its grid 2 in front.
    EXPECT_THAT(kitchen->SpawnedMesh->Get<Room>()->place, ElementsAre(2, 8));
    EXPECT_EQ(kitchen->SpawnedMesh->Scale(), engine::Vec3(2));
    EXPECT_EQ(kitchen->SpawnedMesh->Rotation(), prototype.Rotation());
    // Both ways of waiting were served, the action on the item and the callback of the request,
    // and the item's action is used up by it.
    EXPECT_EQ(loaded, 2);
    EXPECT_FALSE(kitchen->HasLoadedAction());
}

/// Else the player would wait for his farm for ever.
TEST(ItemFactory, ARoomThatFailsCountsAsLoaded) {
    ViewGame game;
    engine::Template("items/Kitchen").Add<Room>();
    std::string heard;
    // With grid -1 SetGridAndID throws, and only "loaded " is heard. With grid 1 the first action
    // throws, the panel's is skipped because its owner is gone, and "waited " and "loaded "
    // follow.
    for (const int grid : {-1, 1}) {
        Object& panel = Object::Make("Panel");
        const auto kitchen = Building::Create(0, 1, "Kitchen", true, Me);
        kitchen->GridID = grid;
        kitchen->SetLoadedAction([] { throw std::runtime_error("a caller's fault"); });
        // This form ties the action to a component, so destroying the panel drops it. Actions add
        // up; a new one does not replace those set before.
        kitchen->SetLoadedAction(panel.Add<engine::SpriteRenderer>(), [&] { heard += "panel "; });
        kitchen->SetLoadedAction([&] { heard += "waited "; });
        panel.Destroy();
        game.views.SpawnBuildingView({}, Plain, engine::Vec3(1), kitchen, {&game.views, {[&] { heard += "loaded "; }}});
        PlayFrames(5);
    }
    EXPECT_EQ(heard, "loaded waited loaded ");
}

TEST(ItemFactory, PetsComeInTheirOwnFigures) {
    ViewGame game;
    for (const char* type : {"Cat", "OrangeCat", "Dog"}) {
        const auto pet = Pet::Create(0, 1, type, true, Me);
        game.views.SpawnPetView({}, true, {}, Plain, pet, true);
        PlayFrames(5);
        ASSERT_TRUE(pet->SpawnedMesh) << type;
        EXPECT_EQ(pet->SpawnedMesh->GetInChildren<engine::Rig>()->Library(), type);
    }
}

// --- One after the other

TEST(ItemFactory, WhileTheFarmStartsOneLoadWaitsForTheOther) {
    ViewGame game;
    s_order.clear();
    for (const bool isStarting : {true, false}) {
        // Closes what the first round opened, else the second would find both bundles there and
        // have no loads to put in order.
        game.views.UnloadAllBundles();
        game.views.m_isInLoadingBurst = isStarting;
        // The cat's callback looks whether the dog's bundle is open already. In a burst it is not,
        // because the dog waits for the cat; without one both load side by side.
        game.views.LoadBundle("Cat", &game.views, [&](Object&) {
            s_order.push_back(engine::bundles::IsOpen("kvritem_dog") ? "together" : "alone");
        });
        game.views.LoadBundle("Dog", &game.views, Note("dog"));
        PlayFrames(12);
    }
    EXPECT_THAT(s_order, ElementsAre("alone", "dog", "together", "dog"));
}

TEST(ItemFactory, AFailureLetsTheNextOneLoad) {
    ViewGame game;
    // In a burst the three loads form a row. The first has a torn file and the second a callback
    // that throws, and each must still make room for the next, or the third would never start.
    game.views.m_isInLoadingBurst = true;
    s_order.clear();
    engine::log::Capture log;
    game.DownloadTorn("Cat");
    game.views.LoadBundle("Cat", &game.views, Note("never"));
    game.views.LoadBundle("Dog", &game.views, [](Object&) { throw std::runtime_error("a caller's fault"); });
    game.views.LoadBundle("OrangeCat", &game.views, Note("orange cat"));
    PlayFrames(20);
    EXPECT_THAT(s_order, ElementsAre("orange cat"));
    EXPECT_FALSE(game.HasDownload("Cat"));
    game.views.LoadBundle("Cat", &game.views, Note("cat"));  // the one that came with the game is used again
    PlayFrames(5);
    EXPECT_THAT(s_order, ElementsAre("orange cat", "cat"));
}

// --- Damaged and missing bundles

TEST(ItemFactory, WhoWaitsForADamagedBundleGetsTheNextBestOne) {
    ViewGame game;
    s_order.clear();
    engine::log::Capture log;
    game.DownloadTorn("Cat");
    game.views.LoadBundle("Cat", &game.views, Note("first"),
                          [] { s_order.push_back("none"); });  // finds the damage and ends
    // Asked for while the first load still runs. The first caller is told that there is none, but
    // this one waits on and gets the bundle that came with the game.
    game.views.LoadBundle("Cat", &game.views, Note("second"));
    PlayFrames(12);
    EXPECT_THAT(s_order, ElementsAre("none", "second"));
}

/// Else one broken file would keep the farm from opening.
TEST(ItemFactory, ABundleOfTheWrongKindIsAnsweredWithNoneOnce) {
    ViewGame game;
    engine::log::Capture log;
    // A readable archive under the right name, but with text where the figure should be, so
    // opening it works and only the look inside fails.
    game.Download("Alpaca", engine::archive::Write({{"items/Alpaca", Kind::Text, "no figure"}}));
    int came = 0, failed = 0;
    const auto loaded = [&](auto&&...) { ++came; };
    const auto none = [&] { ++failed; };
    game.views.LoadBundle("Alpaca", &game.views, loaded, none);
    game.views.LoadItemBundle(game.NewAlpaca(), &game.views, loaded, none);
    game.views.LoadSoundBundle({SoundType::UI_Click, "Alpaca"}, &game.views, loaded, none);
    // Far more frames than the other tests give a load, so that an answer given twice would be
    // counted too.
    PlayFrames(30);
    EXPECT_EQ(came, 0);
    EXPECT_EQ(failed, 3);
}

TEST(ItemFactory, AMatchEndsWhenItsFiguresAreDamaged) {
    ViewGame game;
    std::vector<std::string> asked;
    GameDataManager::RequestDownloads = [&](const std::vector<std::string>& names) { asked = names; };
    auto& match = Object::Make("Match").Add<Trading>();
    match.tradingSequence = std::make_shared<TradingSequence>();
    engine::log::Capture log;
    game.DownloadTorn("Worker");
    const auto worker = std::make_shared<Worker>(1, "Worker", HumanSkinning{}, Me, false);
    bool came = false;
    game.views.CallActionOnLoadedBundle(worker, &game.views, [&](Object&, const std::string&) { came = true; });
    PlayFrames(5);
    // The hook is static and holds a reference to the local list, so it has to be taken back
    // before this test ends.
    GameDataManager::RequestDownloads = nullptr;
    EXPECT_TRUE(match.IsResultReady() && !came);
    EXPECT_THAT(asked, ElementsAre("Worker"));
}

TEST(ItemFactory, WhatIsLetGoWhileItLoadsCanBeAskedForAgain) {
    ViewGame game;
    const auto alpaca = game.NewAlpaca();
    game.Show(alpaca);
    game.Show(game.NewAlpaca());
    // One frame in, nobody has a body yet; letting go of all bundles at this point must not leave
    // the alpaca without one.
    PlayFrame();
    game.views.UnloadAllBundles();  // another scene
    PlayFrames(6);
    EXPECT_TRUE(alpaca->SpawnedMesh);
    // A name that no bundle has is passed over, and the alpaca's bundle is closed together with
    // the object that was kept from it.
    game.views.UnloadBundles({"kvritem_alpaca", "no bundle"});
    EXPECT_FALSE(engine::bundles::IsOpen("kvritem_alpaca"));
    EXPECT_FALSE(game.views.GetBundleObject(*alpaca));
    const auto next = game.NewAlpaca();
    game.Show(next);
    PlayFrames(6);
    EXPECT_TRUE(next->SpawnedMesh);
}

TEST(ItemFactory, TheLogNamesABundleThatNobodyHas) {
    ViewGame game;
    engine::log::Capture log;
    game.views.LoadBundle("UseablesLoadout");
    PlayFrames(5);
    EXPECT_TRUE(log.Has("UseablesLoadout is waited for"));
}

TEST(ItemFactory, NobodyIsCalledWhoLeftMeanwhile) {
    ViewGame game;
    const auto alpaca = game.NewAlpaca();
    const auto type = alpaca->ItemTypeName();
    // The first round shows that all six requests do call back, which gives the 0 of the second
    // its meaning.
    for (const bool stays : {true, false}) {
        game.views.UnloadAllBundles();
        auto& booth = Object::Make("Booth");
        const ItemFactory::Owner owner = &booth.Add<engine::SpriteRenderer>();
        int calls = 0;
        const auto count = [&](auto&&...) { ++calls; };
        game.views.LoadBundle(type, owner, count);
        game.views.LoadTypeBundle(type, owner, count);
        game.views.LoadItemBundle(alpaca, owner, count);
        game.views.CallActionOnLoadedBundle(alpaca, owner, count);
        game.views.SpawnItemView({}, {}, Plain, engine::Vec3(1), alpaca, owner, count);
        game.views.SpawnAlpacaView({}, true, {}, Plain, alpaca, true, {owner, {count}});
        if (!stays) booth.Destroy();
        PlayFrames(10);
        EXPECT_EQ(calls, stays ? 6 : 0);
    }
}

// --- Icons

TEST(ItemFactory, EveryTypeHasABundleWithItsIcon) {
    ViewGame game;
    const auto sprites = engine::bundles::Names(Kind::Sprites);
    for (const auto& [name, type] : ItemTypes::itemTypeInfosByName) {
        if (type.PackageName == "kvrinfotypeloadableassets" || type.PackageName == "kvrinfotypemeshes" ||
            type.PackageName == "kvrinfotypeutils")
            continue;  // nobody owns those
        ASSERT_TRUE(FirebaseManager::CheckItemBundle(name, true)) << name;
        const auto icon = engine::Template("items/" + name).Get<ItemUIElement>();
        ASSERT_TRUE(icon) << name;
        EXPECT_TRUE(std::ranges::count(sprites, icon->LoadedMemberSprite)) << name << ": " << icon->LoadedMemberSprite;
    }
}

TEST(ItemFactory, IconsComeToWhoeverStillWantsThem) {
    ViewGame game;
    Object& panel = Object::Make("Panel");
    auto& owner = panel.Add<engine::SpriteRenderer>();
    const auto icon = [&](const std::string& type) {
        // Stays "none" unless the callback comes within the five frames below, and gains " dyed"
        // when the element has a material, as the socks do.
        std::string sprite = "none";
        game.views.SetSpriteFromIcon(std::make_shared<GenericItem>(1, type, Me), &owner, [&](ItemUIElement& element) {
            sprite = element.LoadedMemberSprite + (element.LoadedMemberMaterial ? " dyed" : "");
        });
        PlayFrames(5);
        return sprite;
    };
    const std::pair<const char*, const char*> cases[] = {{"Alpaca", "item-Alpaca"},
                                                         {"Mystery Box", "item-Mystery-Box"},
                                                         {"Socks", "wool-Socks dyed"},
                                                         {"BeanieHat", "item-BeanieHat"}};
    for (const auto& [type, sprite] : cases) EXPECT_EQ(icon(type), sprite);
    engine::log::Capture log;
    // A torn download must not cost the icon: another bundle has to step in within the same five
    // frames.
    game.DownloadTorn("Bandana");
    EXPECT_EQ(icon("Bandana"), "item-Bandana");

    // The panel closes before a frame has passed, so this request loses its owner and has to stay
    // unanswered.
    game.views.SetSpriteFromIcon(game.NewAlpaca("Alpaca Child"), &owner,
                                 [](ItemUIElement&) { FAIL() << "its panel is closed"; });
    panel.Destroy();
    PlayFrames(5);
}

// --- Models that several items share

TEST(ItemFactory, ADecorationGetsTheSharedModelInItsColours) {
    ViewGame game;
    // The booth's own bundle holds just a handler; the figure lies in a second bundle, named by
    // MeshToLoad, and is spawned and coloured through that handler.
    const std::string type = "Booth Hay Cart", mesh = GamedataHandler::GetItemStatTemplateData(type).MeshToLoad;
    game.DownloadTemplate(type, "<object> <MeshAssetBundleHandler/> </object>");
    game.DownloadTemplate(mesh, R"(<object> <BundleMesh materials="#F8D077;#A3CDE3"/>
        <object name="MeshRenderers"> <object> <SpriteRenderer/> </object> </object> </object>)");
    const auto item = std::make_shared<DecorationItem>(1, type, Me);
    engine::Shared<Item> heard;
    game.views.SpawnItemView({}, {}, Plain, engine::Vec3(1), item, &game.views, [&](auto& shown) { heard = shown; });
    PlayFrames(10);
    ASSERT_EQ(heard, item);
    const auto handler = item->SpawnedMesh->Get<MeshAssetBundleHandler>();
    ASSERT_TRUE(handler->Spawned);
    const auto colours = std::vector{engine::Color::Hex(0xF8D077), engine::Color::Hex(0xA3CDE3)};
    // Index 0 means #F8D077, and 1 or higher means #A3CDE3, because a number beyond the list falls
    // back to its last colour.
    EXPECT_EQ(handler->Spawned->GetInChildren<engine::SpriteRenderer>()->Tint,
              colours[std::size_t(std::min(handler->MaterialIndex, 1))]);
    EXPECT_TRUE(handler->Spawned->IsInside(*item->SpawnedMesh));
}
