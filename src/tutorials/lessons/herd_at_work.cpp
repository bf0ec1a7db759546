#include <algorithm>

#include "core/event_bus.h"
#include "economy/progress_manager.h"
#include "farm/characters/navigation/navigation_manager.h"
#include "farm/jobs/process_manager.h"
#include "framework/ui_input_controller.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "tutorials/acts.h"
#include "ui/rooms/example_rooms.h"

// Lessons in which one of the herd is carried to its work.
namespace tundrel {

using engine::Shared;

namespace {

constexpr auto Me = InventoryOwner::Me;

std::string PlaceOf(const Alpaca& alpaca) {
    const auto place = alpaca.GetPlacedBuilding();
    return place ? place->ItemTypeName() : "";
}
People JustTheChosen() {
    return [] { return std::vector{Chosen()}; };
}
/// His room takes the one who makes room for him, unless it is being built.
bool MayLeave(const Alpaca& alpaca) {
    const auto home = alpaca.GetPlacedBuilding();
    return !home || home->IsNotOnUpgrade();
}
bool HasArrived() { return !NavigationManager::Instance->IsWalking(UniqueId(Chosen()->UniqueID)); }

// --- The barber

constexpr int MostHeTeaches = 14;

template <class Thing>
engine::Vec3 WhereIs(const Thing& thing) {
    return thing.SpawnedMesh ? thing.SpawnedMesh->WorldPosition() : engine::Vec3(0);
}

/// Who has time, and lives next door; failing that, whoever can still learn, and parents last.
Shared<Character> GetBestAlpacaToTrain() {
    const auto room = FindRoom("Barbershop");
    if (!room) return nullptr;
    auto pupils = Inventory::Instance().GetAlpacas(true, Me);
    std::erase_if(pupils,
                  [](auto& alpaca) { return alpaca->SkillLevel().CombatLevel > MostHeTeaches || !MayLeave(*alpaca); });
    auto idle = pupils;
    std::erase_if(idle, [](auto& alpaca) { return alpaca->IsBusy(true, true) || PlaceOf(*alpaca) == "BoothShowcase"; });
    const auto& candidates = idle.empty() ? pupils : idle;
    const auto nearest = std::ranges::min_element(candidates, {}, [&](auto& alpaca) {
        return std::pair(alpaca->IsExpecting(), glm::distance(WhereIs(*alpaca), WhereIs(*room)));
    });
    return nearest == candidates.end() ? nullptr : *nearest;
}

/// The barbershop stands: somebody learns to charm.
const Tutorial training({
    .lesson = Lesson::Training,
    .name = "Training",
    .number = 13,
    .afterKill = [](int) { return AlpacasIn("Barbershop")().empty() ? 0 : AfterKill::End; },
    .who = GetBestAlpacaToTrain,
    .steps =
        {
            {Do(ReleaseFocus), Do([] { LetThemWalk(false); }), Visit(Room("Barbershop")), Say("Dialogs/Training/1"),
             Drag(JustTheChosen(), "Barbershop")},
            {Do([] { LetThemWalk(true); }), Until(HasArrived)},
            {Select("Barbershop"), Press("RoomActionBar/Instant0", BubbleOf("Barbershop", PressableType::UseTraining)),
             Await(Trigger::TRIGGERINSTANTBUTTON), Await(Trigger::USETRAINING, 4)},
            {Press(BubbleOf("Barbershop", PressableType::UseTraining)), Await(Trigger::USETRAINING)},
            {Say("Dialogs/Training/2")},
            {LessonRow::TimeHasAPrice, {}},
        },
    .prepare =
        [] {
            SettleIn();
            ExampleRoom("Barbershop", 1);
        },
});

// --- The scissors

int WoolOf(const Alpaca& alpaca) { return alpaca.SkillLevel().Making(ResourceType::Wool); }

/// Somebody stands about who would give more wool than the one that is shorn.
Shared<Character> Woolliest() {
    const auto room = FindRoom("ShearingRoom");
    if (!room || !room->IsNotOnUpgrade()) return nullptr;
    int shorn = 0, best = 0;
    Shared<Alpaca> woolliest;
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, Me)) {
        const std::string place = PlaceOf(*alpaca);
        if (place == "ShearingRoom")
            shorn = WoolOf(*alpaca);
        else if ((place.empty() || place == "Stable" || place == "Field" || place == "Storage") &&
                 !alpaca->IsBusy(false, true) && MayLeave(*alpaca) && WoolOf(*alpaca) > best)
            best = WoolOf(*alpaca), woolliest = alpaca;
    }
    return shorn != 0 && shorn < best ? woolliest : nullptr;
}

const Tutorial betterShearing({
    .lesson = Lesson::BetterShearingAlpaca,
    .name = "BetterShearing",
    .number = 23,
    .afterKill = AfterKill::Drop,
    .who = Woolliest,
    .steps =
        {
            {Later(1, Say("Dialogs/BetterShearing/1"))},
            {Visit(Chosen), Drag(JustTheChosen(), "ShearingRoom")},
            {OnceThere(Say("Dialogs/BetterShearing/2"))},
        },
    .prepare =
        [] {
            SettleIn();
            const auto herd = Inventory::Instance().GetAlpacas(true, Me);
            if (AlpacasIn("ShearingRoom")().empty()) Seat(herd.front(), "ShearingRoom");
            for (const auto& alpaca : herd)
                if (auto& skill = alpaca->SkillLevel().SubProductionStat)
                    skill->SubStats.front() = PlaceOf(*alpaca) == "ShearingRoom" ? 1 : 3;
        },
});

// --- The booth

/// The most charming one who has time for it.
Shared<Character> WhoBelongsAtTheBooth() {
    if (!FindRoom("Stable") || !FindRoom("BoothShowcase")) return nullptr;
    auto herd = Inventory::Instance().GetAlpacasSortedBySortingType(true, Me, 0, false);
    std::erase_if(herd, [](auto& alpaca) {
        return PlaceOf(*alpaca) == "BoothShowcase" ||
               (alpaca->IsBusy(false, true) && PlaceOf(*alpaca) != "ShearingRoom");
    });
    return herd.empty() ? nullptr : herd.front();
}

/// What Sam says is to be true.
void ChooseTheMostCharming() {
    if (Inventory::Instance().GetBetterAlpacaToEquipForBooth() == Chosen()) return;
    const auto alpaca = engine::Cast<Alpaca>(Chosen());
    auto skill = alpaca->SkillLevel();
    ++skill.CombatLevel;
    alpaca->ChangeSkillLevel(skill);
    Inventory::Instance().SaveInventory(false);
}
void CallToStable() {
    if (PlaceOf(*engine::Cast<Alpaca>(Chosen())) != "Stable") Seat(Chosen(), "Stable", false);
}

const Tutorial replaceBetterAlpaca({
    .lesson = Lesson::ReplaceBetterAlpaca,
    .name = "ReplaceBetterAlpaca",
    .number = 7,
    .afterKill = [](int row) { return row == 7 ? row : std::min(row, 1); },
    .who = WhoBelongsAtTheBooth,
    .steps =
        {
            {Do(ChooseTheMostCharming)},  // once, whatever happens later
            {Do(CallToStable), Visit(Room("Stable")), Say("Dialogs/BetterAlpaca/1")},
            {Until(HasArrived)},
            {Press(Chosen)},
            {Point("Alpaca/PowerButton"), Say("Dialogs/Crafting/14")},
            {Later(1, Press("Alpaca/Close")), Await(Trigger::CLOSEALPACAUI)},
            {Drag(JustTheChosen(), "BoothShowcase")},
            {OnceThere(Say("Dialogs/BetterAlpaca/2"))},
        },
    .prepare =
        [] {
            SettleIn();
            Seat(Inventory::Instance().GetAlpacas(true, Me).front(), "BoothShowcase");
        },
});

}  // namespace
}  // namespace tundrel
