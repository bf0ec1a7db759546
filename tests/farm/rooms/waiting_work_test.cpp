#include <gtest/gtest.h>

#include "core/event_bus.h"
#include "economy/gamedata_handler.h"
#include "farm/base_room.h"
#include "farm/bubbles/farm_with_rooms.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/rooms/capabilities.h"
#include "framework/ui_input_controller.h"
#include "game/game_data_manager.h"
#include "trading/outcome/better_team.h"
#include "tutorials/tutorial.h"
#include "ui/characters/alpaca/alpaca_sale.h"

namespace tundrel {

using engine::Shared;

namespace {

/// Whose work is ready waits for a tap that hasn't come yet.
struct WaitingWork : FarmWithRooms {
    WaitingWork() {
        GameDataManager::IsFarmLoadedAndStyled = [] { return true; };
        grids.RoomBaseInit = grids.InitIsReady = true;
        PlayFrame();
        for (const auto coins : {&BaseRessourcesManager::Purse::AlpacaCoins, &BaseRessourcesManager::Purse::Wood,
                                 &BaseRessourcesManager::Purse::Metal})
            game.purse().PlayerPurse().*coins = 1'000'000;
    }
    ~WaitingWork() { GameDataManager::IsFarmLoadedAndStyled = {}; }

    static BaseRoom& Body(const Shared<Building>& room) { return *BaseRoom::Of(room); }
    Shared<Alpaca> Seat(const Shared<Building>& room, std::string_view type = Alpaca::ADAULT_KEY) {
        const auto alpaca = Alpaca::Create(0, 1, std::string(type), true, std::nullopt, InventoryOwner::Me);
        Body(room).SetDynamicToRoom(alpaca, false, engine::Vec3(0), nullptr);
        alpaca->SetSpawnedMesh(&engine::Object::Make("Alpaca"));
        return alpaca;
    }
    static IDRef WorkOf(const Shared<Alpaca>& alpaca) {
        return IDRef::Creature(alpaca->UniqueID, GridId(alpaca->GridID), RoomId(alpaca->GridCellIndex));
    }
    void FinishWork(const Shared<Alpaca>& alpaca) {
        game.jobs().FinishRoomEvent(WorkOf(alpaca), false);
        PlayFrame();
    }
    int Wool() { return game.inventory().GetCountByType("Wool"); }
};

constexpr bool AtOnce = true, WithBuilders = false;

}  // namespace

TEST(WaitingWork, IsHandedOutBeforeItsRoomGrows) {
    for (const bool way : {AtOnce, WithBuilders}) {
        WaitingWork farm;
        const auto barn = farm.Build("ShearingRoom", {3, 0}, Barn), barber = farm.Build("Barbershop", {9, 0}, Barn);
        const auto woolly = farm.Seat(barn), pupil = farm.Seat(barber);
        const int skill = pupil->SkillLevel().CombatLevel;
        farm.FinishWork(woolly);
        farm.FinishWork(pupil);
        for (const auto& room : {barn, barber}) farm.Body(room).object().Get<IUpgradeable>()->Upgrade(way);
        EXPECT_EQ(barn->IsBuilded && barber->IsBuilded, way == AtOnce);
        EXPECT_GT(farm.Wool(), 0) << (way == AtOnce ? "at once" : "with builders");
        EXPECT_EQ(pupil->SkillLevel().CombatLevel, skill + 1) << (way == AtOnce ? "at once" : "with builders");

        const int wool = farm.Wool();
        if (way == WithBuilders)
            for (const auto& room : {barn, barber}) farm.Body(room).object().Get<IUpgradeable>()->Upgrade(AtOnce);
        EXPECT_EQ(farm.Wool(), wool) << "once";
        EXPECT_TRUE(farm.game.jobs().HasDynamicEvent(DynamicProcess::Shearing, woolly->UniqueID));
        EXPECT_TRUE(farm.game.jobs().HasDynamicEvent(DynamicProcess::TrainingCombat, pupil->UniqueID));
    }
}

/// A sigh came while her room was being built; she learns again, and the player cheers her up.
TEST(WaitingWork, StaysWhenSheIsCheeredUp) {
    WaitingWork farm;
    const auto barber = farm.Build("Barbershop", {3, 0}, Barn);
    const auto pupil = farm.Seat(barber);
    const auto sighs = [&] { return farm.game.jobs().HasDynamicEvent(DynamicProcess::BaseEmote, pupil->UniqueID); };
    farm.Body(barber).object().Get<IUpgradeable>()->Upgrade(WithBuilders);
    for (int second = 0; second < 3600 && !sighs(); ++second) PlayFrame(1);
    ASSERT_TRUE(sighs());
    farm.game.jobs().AddDynamicEvent(farm.WorkOf(pupil), DynamicProcess::TrainingCombat);
    Bus::TriggerEventGeneric(EventName::PickHappiness, {EventArg{.ID = int(pupil->UniqueID)}});
    EXPECT_FALSE(sighs());
    EXPECT_TRUE(farm.game.jobs().HasDynamicEvent(DynamicProcess::TrainingCombat, pupil->UniqueID));
}

TEST(WaitingWork, IsNotHiddenByASighFromBefore) {
    WaitingWork farm;
    const auto barber = farm.Build("Barbershop", {3, 0}, Barn);
    const auto pupil = farm.Seat(barber);
    const auto sighs = [&] { return farm.game.jobs().HasDynamicEvent(DynamicProcess::BaseEmote, pupil->UniqueID); };
    auto& room = *farm.Body(barber).object().Get<IUpgradeable>();
    room.Upgrade(WithBuilders);
    for (int second = 0; second < 3600 && !sighs(); ++second) PlayFrame(1);
    ASSERT_TRUE(sighs());
    room.Upgrade(AtOnce);
    EXPECT_FALSE(sighs());
    const int skill = pupil->SkillLevel().CombatLevel;
    farm.FinishWork(pupil);
    PressableButtonSubmitManager::Instance->TriggerCompleteButtonDynamic(pupil->UniqueID, Barn, barber->GetRoomID());
    EXPECT_EQ(pupil->SkillLevel().CombatLevel, skill + 1);
}

/// One sign hides the other, a lesson locks all, and in the first moments after a start there is none yet.
TEST(WaitingWork, IsPaidOnceWhateverSignHangsOverWhoLeaves) {
    enum Sign { HerOwn, None, ASigh, HasGrownUp, AllLocked };
    for (const char* type : {"ShearingRoom", "Barbershop", "FitnessRoom"})
        for (const auto sign : {HerOwn, None, ASigh, HasGrownUp, AllLocked}) {
            WaitingWork farm;
            const auto room = farm.Build(type, {3, 0}, Barn), stable = farm.Build("Stable", {9, 0}, Barn);
            const auto alpaca = farm.Seat(room);
            const auto earned = [&] {
                return std::tuple(farm.Wool(), alpaca->SkillLevel().CombatLevel,
                                  alpaca->SkillLevel().Making(ResourceType::Wool));
            };
            const auto before = earned();
            engine::clock::Sleep(9 * 3600);
            PlayFrame();
            auto& signs = *PressableButtonSubmitManager::Instance;
            if (sign != HerOwn) signs.RemoveDynamicSubmitButton(alpaca->UniqueID);
            if (sign == ASigh) signs.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::BaseEmote), 0, 0);
            if (sign == HasGrownUp) signs.AddDynamicPressable(alpaca->UniqueID, int(DynamicProcess::GrowingUp), 0, 0);
            if (sign == AllLocked) UIInputControllerBehaviour::PressableType = PressableType::AllLocked;

            const auto move = [&](const Shared<Building>& to) {
                farm.Body(to).SetDynamicToRoom(alpaca, false, engine::Vec3(0), nullptr);
            };
            move(stable);
            const auto paid = earned();
            EXPECT_NE(paid, before) << type << ", sign " << sign;
            if (room->ItemTypeName() == "ShearingRoom")
                EXPECT_GE(farm.Wool(), int(GamedataHandler::GetShearingContainerCapacity(*room, 0))) << sign;
            move(room);
            move(stable);
            EXPECT_EQ(earned(), paid) << type << ", sign " << sign << ": twice";
            UIInputControllerBehaviour::PressableType = PressableType::NoneLocked;
        }
}

/// Rooms that work as one fill up from their first place at each start; her job is still noted where she sat before.
TEST(WaitingWork, IsPaidToWhoSitsInTheNextRoomSinceTheStart) {
    WaitingWork farm;
    const auto stable = farm.Build("Stable", {3, 0}, Barn), before = farm.Build("Barbershop", {11, 0}, Barn);
    const auto pupil = farm.Seat(before);
    const int skill = pupil->SkillLevel().CombatLevel;
    farm.FinishWork(pupil);
    const auto first = farm.Build("Barbershop", {9, 0}, Barn);
    farm.grids.SetMeshToGridPos(before, {});
    farm.Body(before).SetDynamicToRoom(pupil, true, engine::Vec3(0), nullptr);
    ASSERT_EQ(pupil->GetPlacedBuilding(), first);
    farm.Body(stable).SetDynamicToRoom(pupil, false, engine::Vec3(0), nullptr);
    EXPECT_EQ(pupil->SkillLevel().CombatLevel, skill + 1);
}

TEST(WaitingWork, OfAFoalIsPaidWhenSheGrowsUp) {
    WaitingWork farm;
    const auto barn = farm.Build("ShearingRoom", {3, 0}, Barn), gym = farm.Build("FitnessRoom", {9, 0}, Barn);
    const auto woolly = farm.Seat(barn, Alpaca::CHILD_KEY), pupil = farm.Seat(gym, Alpaca::CHILD_KEY);
    const int skill = pupil->SkillLevel().Making(ResourceType::Wool);
    for (const auto& foal : {woolly, pupil}) {
        farm.FinishWork(foal);
        PressableButtonSubmitManager::Instance->RemoveDynamicSubmitButton(foal->UniqueID);  // the star hid it
        foal->changeItemType(std::string(Alpaca::ADAULT_KEY), engine::Vec3(0));
    }
    EXPECT_GT(farm.Wool(), 0);
    EXPECT_EQ(pupil->SkillLevel().Making(ResourceType::Wool), skill + 1);
    EXPECT_TRUE(farm.game.jobs().HasDynamicEvent(DynamicProcess::Shearing, woolly->UniqueID)) << "more grows";
}

TEST(WaitingWork, WhoIsSoldLeavesHerWoolAndNoEmptyNest) {
    WaitingWork farm;
    const auto barn = farm.Build("ShearingRoom", {3, 0}, Barn), nest = farm.Build("LoveShack", {9, 0}, Barn);
    const auto woolly = farm.Seat(barn), mother = farm.Seat(nest), father = farm.Seat(nest);
    farm.FinishWork(woolly);
    ASSERT_TRUE(father->IsBusy(true, true));
    for (const auto& sold : {woolly, mother}) Bus::TriggerEventWithID(EventName::removeAlpaca, int(sold->UniqueID));
    EXPECT_GT(farm.Wool(), 0);
    EXPECT_FALSE(father->IsBusy(true, true)) << "alone";
    EXPECT_FALSE(farm.game.inventory().GetItemByID(mother->UniqueID));
}

/// Their foal would be gone.
TEST(WaitingWork, ParentsAreNotSoldBeforeTheirFoalIsThere) {
    struct Questions : engine::Component {
        int asked = 0;
        void Created() override {
            Bus::StartListeningGeneric(EventName::OpenValidationPopupPanel, this, &Questions::Ask);
        }
        void Ask(const EventArgs&) { ++asked; }
    };
    WaitingWork farm;
    const auto& questions = engine::Object::Make("Questions").Add<Questions>();
    const auto nest = farm.Build("LoveShack", {3, 0}, Barn);
    const auto barn = farm.Build("ShearingRoom", {9, 0}, Barn);
    const auto mother = farm.Seat(nest), father = farm.Seat(nest), woolly = farm.Seat(barn);
    for (const auto& parent : {mother, father}) alpaca_sale::Ask(parent, [] {});
    EXPECT_EQ(questions.asked, 0);
    alpaca_sale::Ask(woolly, [] {});
    EXPECT_EQ(questions.asked, 1);
    farm.game.jobs().FinishRoomEvent(IDRef::Room(Barn, nest->GetRoomID()), false);
    PlayFrame();
    alpaca_sale::Ask(mother, [] {});
    EXPECT_EQ(questions.asked, 2);
}

TEST(WaitingWork, ParentsAreNotAdvisedForTheBooth) {
    WaitingWork farm;
    const auto nest = farm.Build("LoveShack", {3, 0}, Barn), stable = farm.Build("Stable", {9, 0}, Barn);
    farm.Build("BoothShowcase", {3, 0});
    const auto mother = farm.Seat(nest), father = farm.Seat(nest), next = farm.Seat(stable), last = farm.Seat(stable);
    int charm = 100;
    for (const auto& alpaca : {mother, father, next, last})
        alpaca->SetCombatStats({{StatType::BaseAttraction, charm -= 10}});
    const auto& inventory = farm.game.inventory();
    EXPECT_EQ(inventory.GetBetterAlpacaToEquipForBooth(), next);
    EXPECT_EQ(StrongerAtHome(), next);
    farm.game.jobs().FinishRoomEvent(IDRef::Room(Barn, nest->GetRoomID()), false);
    PlayFrame();
    EXPECT_EQ(inventory.GetBetterAlpacaToEquipForBooth(), mother) << "their foal is there";
    EXPECT_EQ(StrongerAtHome(), mother);
}

TEST(WaitingWork, ParentsAreSentToTheBarberOnlyWhenNobodyElseIsThere) {
    WaitingWork farm;
    farm.Build("Barbershop", {3, 0}, Barn);
    const auto nest = farm.Build("LoveShack", {9, 0}, Barn), barn = farm.Build("ShearingRoom", {15, 0}, Barn);
    const auto mother = farm.Seat(nest);
    farm.Seat(nest);
    const auto& pupil = Tutorial::Find(Lesson::Training)->who;
    EXPECT_EQ(pupil(), mother);
    const auto woolly = farm.Seat(barn);
    EXPECT_EQ(pupil(), woolly);
}

TEST(WaitingWork, AFoalThatIsThereStaysWhenItsMotherIsSold) {
    WaitingWork farm;
    const auto nest = farm.Build("LoveShack", {3, 0}, Barn);
    const auto mother = farm.Seat(nest), father = farm.Seat(nest);
    farm.game.jobs().FinishRoomEvent(IDRef::Room(Barn, nest->GetRoomID()), false);
    PlayFrame();
    Bus::TriggerEventWithID(EventName::removeAlpaca, int(mother->UniqueID));
    EXPECT_EQ(farm.game.inventory().GetAlpacas(false, InventoryOwner::Breeding).size(), 1);
    EXPECT_TRUE(farm.game.jobs().HasRoomEvent(RoomProcess::Breeding, nest->GetRoomID(), Barn))
        << "it is still to fetch";
}

/// Else she would have two places when she is back, and be pulled to and fro.
TEST(WaitingWork, WhoStrollsAndGoesOnAHikeGivesHerPlaceBack) {
    WaitingWork farm;
    const auto stable = farm.Build("Stable", {3, 0}, Barn);
    const auto alpaca = farm.Seat(stable);
    alpaca->SetRoomIndex(-1);
    farm.Body(stable).RemoveAlpacaFromRoom(*alpaca);
    Bus::TriggerEventWithID(EventName::SetMoveableToInvisableRoom, int(alpaca->UniqueID));
    PlayFrames(3);
    const auto borrowed = [&] {
        return std::ranges::count(farm.Body(stable).AlpacaSlots, alpaca,
                                  [](auto& place) { return place->InvisBlockassignedDynamic; });
    };
    ASSERT_EQ(borrowed(), 1);
    alpaca->ChangeOwner(InventoryOwner::Hikeing, true);
    DynamicManager::Instance->RemoveAlpacaFromFarm(alpaca->UniqueID);
    PlayFrames(120, 1);
    EXPECT_EQ(borrowed(), 0);
}

}  // namespace tundrel
