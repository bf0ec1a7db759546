#include <gmock/gmock.h>

#include "core/event_bus.h"
#include "engine/scene/template.h"
#include "farm/characters/alpaca_ability_handler.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/human_model.h"
#include "farm/characters/pet_model.h"
#include "game.h"
#include "items/booth_table.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/worker.h"
#include "trading/data/trading_loading_manager.h"

using namespace tundrel;
using engine::Object;
using testing::ElementsAre;

namespace {

constexpr auto Me = InventoryOwner::Me;

/// Alpacas as panels show them: dressed, but in no farm.
struct Wardrobe : Game {
    Wardrobe() { factory(); }

    AlpacaModel& Dress(const engine::Shared<Alpaca>& alpaca, const FullLook& look, bool withoutAccessories = false) {
        auto& model = *engine::Template("items/" + alpaca->ItemTypeName()).Copy().Get<AlpacaModel>();
        model.SetStatsToMaterial(look, alpaca, withoutAccessories);
        return model;
    }
    engine::Shared<Alpaca> NewAlpaca(const std::string& type = "Alpaca") {
        return Alpaca::Create(0, 1, type, true, std::nullopt, Me);
    }
    void Wear(Alpaca& alpaca, const std::string& type) {
        auto item = std::make_shared<AlpacaAccessoirieItem>(1, type, Me);
        item->ApplyToInventory();
        alpaca.EquipItem(item);
    }
};

/// "Head_Hat", or "-" when it is hidden.
std::string Shown(const engine::Ref<engine::Rig>& figure, const char* part) {
    const auto* found = figure->FindPart(part);
    return !found ? "none" : found->Visible ? std::string(found->label.Text()) : "-";
}

HumanModel& NewHuman() { return *engine::Template("items/Worker").Copy().GetInChildren<HumanModel>(); }
engine::Shared<Worker> NewWorker(const HumanSkinning& look) {
    return std::make_shared<Worker>(1, "Worker", look, Me, false);
}

}  // namespace

TEST(AlpacaModel, AnAdultWearsAllOfItsLook) {
    Wardrobe game;
    const FullLook look{.ParentBodyIndex = 1,
                        .ParentHeadIndex = 2,
                        .ParentFaceIndex = 3,
                        .ParentEarIndex = 4,
                        .ParentEyeIndex = 5,
                        .BabyEyeIndex = 6};
    const auto figure = game.Dress(game.NewAlpaca(), look).GetModelSet().Figure;
    const std::pair<const char*, const char*> cases[] = {
        {"Body", "Body_Suri"}, {"Neck", "Body_Suri"},    {"LegFront", "Leg_FR"}, {"Head", "Head_Puff"},
        {"Face", "Face_Band"}, {"EarRight", "Ear_Lop"},  {"EarLeft", "Ear_Lop"}, {"EyeLeft", "Eye_Flat"},
        {"BigHat", "-"},       {"EyeRight", "Eye_Flat"}, {"AccNeck", "-"},       {"Mark", "Face_Band"}};
    for (const auto& [part, label] : cases) EXPECT_EQ(Shown(figure, part), label) << part;

    const auto shorn = game.Dress(game.NewAlpaca(), {.ParentBodyIndex = 2}).GetModelSet().Figure;
    EXPECT_EQ(Shown(shorn, "Body"), "Body_Sheared");
    EXPECT_EQ(Shown(shorn, "LegFront"), "Leg_FR_Sheared");
    EXPECT_EQ(Shown(shorn, "LegRearFar"), "Leg_BR_Sheared");
}

TEST(AlpacaModel, TheYoungOnesDifferInTheirEyesAndCoats) {
    Wardrobe game;
    const FullLook look{.Color0Index = 1, .Color1Index = 1, .Color2Index = 1, .ParentHeadIndex = 2, .BabyEyeIndex = 6};
    const auto child = game.NewAlpaca("Alpaca Child");
    game.Wear(*child, "SunHat");
    const auto figure = game.Dress(child, look).GetModelSet().Figure;
    EXPECT_EQ(Shown(figure, "EyeLeft"), "Eye_Shy");
    EXPECT_EQ(Shown(figure, "Head"), "Head_Curl");
    EXPECT_EQ(Shown(figure, "BigHat"), "-");
    EXPECT_EQ(figure->Coat->Color("_Color0"), game.factory().data.possibleSimpleColor[1]);
}

TEST(AlpacaModel, TheLastThingPutOnIsShown) {
    Wardrobe game;
    const auto alpaca = game.NewAlpaca();
    alpaca->ResizeEquipment(3);
    auto& model = game.Dress(alpaca, {.ParentHeadIndex = 1});
    const auto figure = model.GetModelSet().Figure;
    const auto look = [&] {
        std::vector<std::string> shown;
        for (const char* part : {"Head", "EarLeft", "BigHat", "SmallHat", "AccFace", "AccNeck"})
            shown.push_back(Shown(figure, part));
        return shown;
    };
    game.Wear(*alpaca, "Necktie");
    EXPECT_THAT(look(), ElementsAre("Head_Long", "Ear_Up", "-", "-", "-", "Neck_Tie"));
    game.Wear(*alpaca, "CowboyHat");
    EXPECT_THAT(look(), ElementsAre("Head_Hat", "-", "BigHat_Cowboy", "-", "-", "-"));
    EXPECT_THAT(Shown(game.Dress(alpaca, {}, true).GetModelSet().Figure, "BigHat"), "-");

    alpaca->UnequipItem(alpaca->GetEquippedItem().back());
    EXPECT_THAT(look(), ElementsAre("Head_Long", "Ear_Up", "-", "-", "-", "Neck_Tie"));
    game.Wear(*game.NewAlpaca(), "SunHat");  // somebody else's business
    EXPECT_THAT(look(), ElementsAre("Head_Long", "Ear_Up", "-", "-", "-", "Neck_Tie"));
}

TEST(AlpacaModel, HeroesHaveAFigureOfTheirOwn) {
    Wardrobe game;
    const auto angel = game.NewAlpaca();
    angel->HeroIndex = ItemFactory::ANGEL_HERO_INDEX;
    auto& model = game.Dress(angel, {});
    EXPECT_EQ(model.meshSet, 1);
    EXPECT_FALSE(model.AlpacaModelSet[0]->ParentObject->IsActive());
    EXPECT_TRUE(model.ParentObject()->IsActive());
    EXPECT_EQ(model.GetModelSet().Figure->Library(), "Angel");
    EXPECT_NE(Shown(model.GetModelSet().Figure, "WingR"), "-");
    angel->HeroIndex = ItemFactory::ROBOT_HERO_INDEX;
    EXPECT_EQ(Shown(game.Dress(angel, {}).GetModelSet().Figure, "WingR"), "-");
}

TEST(AlpacaModel, TheLastOneLeavesTheStageToTheNext) {
    Wardrobe game;
    auto hero = game.NewAlpaca();
    hero->HeroIndex = ItemFactory::PRINCESS_HERO_INDEX;
    auto& model = *engine::Template("items/Alpaca").Copy().Get<AlpacaModel>();
    const auto onStage = [&] {
        PlayFrames(60);
        std::vector<bool> seen;
        for (const auto& figure : model.AlpacaModelSet) {
            seen.push_back(figure->Figure->Bounds().size.y > 1);
            EXPECT_EQ(figure->BlobShadow->Visible, seen.back());
        }
        return seen;
    };
    model.StartTalentMode();
    EXPECT_THAT(onStage(), ElementsAre(false, false));
    for (const bool isHero : {true, false, true}) {
        model.SetStatsToMaterial({}, isHero ? hero : game.NewAlpaca(), false);
        model.Trigger("TalentShowIn");
        EXPECT_THAT(onStage(), ElementsAre(!isHero, isHero));
        model.Trigger("TalentLoss");
        PlayFrames(120);
    }
}

TEST(AlpacaModel, ItHidesUntilAllAreShownAgain) {
    Wardrobe game;
    auto& set = game.Dress(game.NewAlpaca(), {}).GetModelSet();
    set.SetInvisable();
    EXPECT_FALSE(set.Figure->Visible || set.ClickCollider->IsEnabled());
    Bus::TriggerEvent(EventName::SetAllAlpacaVisable);
    EXPECT_TRUE(set.Figure->Visible && set.ClickCollider->IsEnabled());
}

TEST(CharacterModel, ThoseWhoComeTogetherDontMoveTogether) {
    Wardrobe game;
    const auto one = game.Dress(game.NewAlpaca(), {}).Animator(), other = game.Dress(game.NewAlpaca(), {}).Animator();
    PlayFrames(3);
    EXPECT_GT(std::abs(one->StateTime() - other->StateTime()), 0.05f);
    EXPECT_EQ(one->State(), other->State());
}

TEST(AlpacaModel, ItWalksAndStopsWhatItDid) {
    Wardrobe game;
    auto& model = game.Dress(game.NewAlpaca(), {});
    model.Animator()->SetBool("IsEating", true);
    model.SetAnimationMoveSpeed(1);
    EXPECT_FALSE(model.Animator()->GetBool("IsEating"));
    EXPECT_EQ(model.Animator()->GetFloat("Speed"), 1);
}

TEST(CharacterModel, TurnsToWhereItGoes) {
    Wardrobe game;
    auto& model = game.Dress(game.NewAlpaca(), {});
    const std::pair<float, float> steps[] = {{3.f, 1.f}, {0.05f, 1.f}, {-3.f, -1.f}, {-0.1f, -1.f}, {0.2f, 1.f}};
    for (const auto& [x, nose] : steps) {
        model.SetViewDir({x, 0, 0});
        EXPECT_NEAR((model.object().Rotation() * engine::Vec3(-1, 0, 0)).x, nose, 1e-5) << x;
    }
}

TEST(AlpacaAbilityHandler, KnowsThePictureOfEachAbility) {
    auto& handler = *engine::ReadTemplate(R"(<object> <AlpacaAbilityHandler/> <object name="AlpacaAbilities">
        <object> <AlpacaAbilityContainer abilityName="Salto" abilitySprite="ability-salto"/> </object>
        <object> <AlpacaAbilityContainer abilityName="EcoSalto" abilitySprite="ability-eco"/> </object>
        </object> </object>)",
                                          "abilities")
                         .Copy()
                         .Get<AlpacaAbilityHandler>();
    PlayFrame();
    EXPECT_EQ(handler.GetSprite(AlpacaAbilityHandler::ABILITY_KEY_INSTANT_ECO_DMG), "ability-eco");
    EXPECT_EQ(handler.GetSprite("Sleep"), "");
}

// --- People

TEST(HumanModel, ALookChoosesBodyAndClothes) {
    Wardrobe game;
    const auto worker = NewWorker({.Gender = 1,
                                   .ShirtIndex = 99,
                                   .NoseIndex = 1,
                                   .HairIndex = 2,
                                   .HairColorIndex = 3,
                                   .SkinColorIndex = 4,
                                   .BeardIndex = 2});
    auto& model = NewHuman();
    model.SkinHuman(worker, HumanType::Golden);
    const auto figure = model.WomanObject->Figure;
    EXPECT_EQ(model.selectedHuman, &model.WomanObject->object());
    EXPECT_FALSE(model.MaleObject->object().IsActive());
    EXPECT_EQ(figure->Library(), "WomanGolden");
    const auto& golden = game.factory().data.WomanSkins[std::size_t(HumanType::Golden)];
    EXPECT_EQ(Shown(figure, "Shirt"), golden.ShirtLabel.back());
    EXPECT_EQ(Shown(figure, "Beard"), "Beard_None");
    EXPECT_EQ(figure->FindPart("HairBG")->category, "Hair BG");
    EXPECT_EQ(figure->FindPart("HairBG")->Tint, game.factory().data.possibleHairColors[3]);
    EXPECT_EQ(figure->FindPart("Face")->Tint, game.factory().data.possibleHumanSkinColors[4]);

    model.SkinHuman(NewWorker({.Gender = 0}), HumanType::Green);  // he keeps his body
    EXPECT_EQ(model.selectedHuman, &model.WomanObject->object());
    EXPECT_EQ(figure->Library(), "WomanGolden");
}

TEST(HumanModel, AProfessionHasClothesOfItsOwn) {
    Wardrobe game;
    const auto library = [&](int profession, bool isRival) {
        const auto worker = NewWorker({.Gender = 0});
        worker->ProfessionID = profession;
        worker->Reynholm = isRival;
        auto& model = NewHuman();
        model.SkinHuman(worker, HumanType::Golden);
        return model.MaleObject->Figure->Library();
    };
    EXPECT_EQ(library(0, false), "ManGolden");
    EXPECT_EQ(library(2, false), "ManProfessional");
    EXPECT_EQ(library(2, true), "ManReynholm");
}

/// She comes with the line-up of a market, whatever players call their helpers.
TEST(HumanModel, ANameMakesNobodyAuntOdette) {
    Wardrobe game;
    const auto library = [](const engine::Shared<Worker>& worker) {
        auto& model = NewHuman();
        model.SkinHuman(worker, HumanType::Employee);
        return model.WomanObject->Figure->Library();
    };
    const auto helper = NewWorker({.Gender = 1, .HairColorIndex = 7});
    helper->Name = "Aunt Odette";
    EXPECT_EQ(library(helper), "WomanEmployee");
    const auto rivals =
        GetWorker(TradingLoadingManager::Mission(0, 3)->EnemyTraidingSet, InventoryOwner::TradingObjects);
    EXPECT_EQ(rivals.at(0)->Name, "Aunt Odette");
    EXPECT_EQ(library(rivals.at(0)), "SpeakerOdette");
}

TEST(HumanModel, WhatAHelperPutsOnIsSeen) {
    Wardrobe game;
    const auto worker = NewWorker({.Gender = 1});
    worker->ResizeEquipment(0);
    auto& model = NewHuman();
    model.SkinHuman(worker, HumanType::Employee);
    const auto figure = model.WomanObject->Figure;
    for (const auto& [type, part] : {std::pair{"Pullover", "Shirt"}, {"Coat", "ForearmLeft"}, {"Hat", "Hat"}}) {
        SCOPED_TRACE(type);
        const auto own = Shown(figure, part);
        const auto product = FarmProduct::Create(0, 1, type, true, std::nullopt, Me);
        worker->EquipItem(product);
        PlayFrame();
        EXPECT_EQ(Shown(figure, part), std::string("Wool_") + type);
        worker->UnequipItem(product);
        PlayFrame();
        EXPECT_EQ(Shown(figure, part), own);
    }
}

TEST(HumanModel, WoolIsWornInItsOwnColour) {
    Wardrobe game;
    const auto worker = NewWorker({.Gender = 0});
    worker->ResizeEquipment(0);
    auto& model = NewHuman();
    model.SkinHuman(worker, HumanType::Employee);
    const auto figure = model.MaleObject->Figure;
    const engine::Color skin = figure->FindPart("HandLeft")->Tint;
    for (const auto& [type, part] : {std::pair{"Socks", "SockRight"}, {"Scarf", "Scarf"}, {"Gloves", "HandLeft"}}) {
        SCOPED_TRACE(type);
        const bool wasSeen = figure->FindPart(part)->Visible;
        std::vector<engine::Color> colours;
        for (const int wool : {1, 4}) {
            LookStats look;
            look.C0 = wool;
            const auto product =
                FarmProduct::Create(0, 1, type, true, Customview{Inventory::Instance().AddLookStat(look)}, Me);
            worker->EquipItem(product);
            PlayFrame();
            EXPECT_TRUE(figure->FindPart(part)->Visible);
            colours.push_back(figure->FindPart(part)->Tint);
            worker->UnequipItem(product);
            PlayFrame();
            EXPECT_EQ(figure->FindPart(part)->Visible, wasSeen);
        }
        EXPECT_NE(colours[0], colours[1]);
    }
    EXPECT_EQ(figure->FindPart("HandLeft")->Tint, skin);
}

TEST(HumanModel, OnlyWhoHasABodyMoves) {
    Wardrobe game;
    auto& model = NewHuman();
    model.SetAnimationMoveSpeed(1);
    EXPECT_FALSE(model.Animator());
    model.SkinHuman(NewWorker({}), HumanType::Employee);
    model.Animator()->SetBool("IsKitchen1", true);
    model.Animator()->SetBool("IsBoothWorkshop1", true);  // ended by the room itself
    model.SetAnimationMoveSpeed(1);
    EXPECT_EQ(model.Animator()->GetFloat("Speed"), 1);
    EXPECT_FALSE(model.Animator()->GetBool("IsKitchen1"));
    EXPECT_TRUE(model.Animator()->GetBool("IsBoothWorkshop1"));
}

TEST(AnimationResolver, StepsAPartThroughItsLabels) {
    Wardrobe game;
    auto& model = NewHuman();
    model.SkinHuman(NewWorker({}), HumanType::Employee);
    const auto figure = model.MaleObject->Figure;
    Object& part =
        engine::ReadTemplate(R"(<object> <AnimationResolver part="Nose" category="Nose"/> </object>)", "nose")
            .Copy(&*model.selectedHuman);
    auto& resolver = *part.Get<AnimationResolver>();
    const auto labels = figure->Labels("Nose");
    resolver.AnimationIndex = 2;
    resolver.ValidateIndex();
    EXPECT_EQ(figure->FindPart("Nose")->label, labels[2]);
    figure->SetLabel("Nose", labels[0]);
    resolver.ValidateIndex();  // nothing new
    resolver.SetAnimationIndex(99);
    EXPECT_EQ(figure->FindPart("Nose")->label, labels[0]);
}

TEST(PetModel, ARoutineIsOverWhenItsAnimationSaysSo) {
    Wardrobe game;
    auto& model = *engine::Template("items/Cat").Copy().GetInChildren<PetModel>();
    model.SetAnimationMoveSpeed(2);
    EXPECT_TRUE(model.Animator->GetBool("IsRunning"));
    model.SetRoutine(1);
    EXPECT_FALSE(model.Animator->GetBool("IsRunning"));
    PlayFrames(20, 0.1);
    EXPECT_FALSE(model.RoutineComplete);
    PlayFrames(25, 0.1);
    EXPECT_TRUE(model.RoutineComplete);
}

TEST(Characters, ABoothFullOfSellersIsOutOfStep) {
    Wardrobe game;
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"figures/alpaca", "Adult_Alpaca_Stage", "IsOnStage"}, {"figures/person", "Male_Sell", "IsSelling"}};
    for (auto [figure, state, flag] : cases) {
        const auto animator = engine::Template(figure).Copy().GetInChildren<engine::Animator>(true);
        animator->object().SetActive(true);
        PlayFrame();
        animator->Play(state, -1, 0.5f);
        animator->SetBool(flag, true);
        PlayFrames(3);
        EXPECT_GT(animator->StateTime(), 0.5f) << state;
        animator->SetBool(flag, false);
        PlayFrame();
        EXPECT_NE(animator->State().Text(), state);
    }
}

/// At the pace of the farm there is always a foot that stands, while the body goes on.
TEST(CharacterModel, NobodySlidesOverTheGround) {
    Wardrobe game;
    struct Walker {
        const char* type;
        std::vector<std::pair<engine::Name, float>>
            feet;  // the last bone of each leg, and how far below it the foot is
    };
    const auto alpacaFeet = std::vector<std::pair<engine::Name, float>>{
        {"shinFront", 0.333f}, {"shinFrontFar", 0.383f}, {"shinRear", 0.333f}, {"shinRearFar", 0.383f}};
    const auto petFeet = std::vector<std::pair<engine::Name, float>>{
        {"legFront", 0.233f}, {"legFrontFar", 0.242f}, {"legRear", 0.233f}, {"legRearFar", 0.242f}};
    const Walker walkers[] = {{"Alpaca", alpacaFeet},
                              {"Alpaca Child", alpacaFeet},
                              {"Alpaca Baby", alpacaFeet},
                              {"Worker", {{"legLeft", 0.458f}, {"legRight", 0.458f}}},
                              {"Cat", petFeet},
                              {"Dog", petFeet}};
    for (const auto& [type, feet] : walkers)
        for (const bool runs : {false, true}) {
            Object& view = engine::Template("items/" + std::string(type)).Copy();
            const auto model = view.GetInChildren<CharacterModel>();
            if (const auto human = view.GetInChildren<HumanModel>())
                human->SkinHuman(NewWorker({}), HumanType::Employee);
            model->SetViewDir({1, 0, 0});
            const float pace = runs ? 3 * model->RunSpeedMultiplier : model->WalkSpeedMultiplier;
            std::vector<float> before;
            float slid = 0, walked = 0;
            for (int frame = 0; frame < 240; ++frame) {
                view.SetWorldPosition(view.WorldPosition() + engine::Vec3(pace / 60, 0, 0));
                model->SetAnimationMoveSpeed(runs ? 3.0f : 0.4f);
                PlayFrame();
                std::vector<float> now;
                for (const auto& [bone, length] : feet)
                    now.push_back(
                        (view.GetInChildren<engine::Rig>()->BonePlace(bone) * engine::Vec4(0, -length, 0, 1)).x);
                if (frame > 60) {
                    float least = pace;
                    for (std::size_t i = 0; i < now.size(); ++i) least = std::min(least, std::abs(now[i] - before[i]));
                    slid += least;
                    walked += pace / 60;
                }
                before = now;
            }
            EXPECT_LT(slid / walked, 0.15f) << type << (runs ? " running" : " walking");
            view.DestroyNow();
        }
}
