#include "ui/characters/alpaca/example_alpaca.h"

#include <algorithm>

#include "core/lessons.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "farm/dynamic_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/decoration.h"
#include "items/kinds/farm_product.h"
#include "items/kinds/goods.h"
#include "items/kinds/worker.h"
#include "scenes/item_factory.h"
#include "tutorials/tutorial_manager.h"
#include "ui/characters/widgets/counter_item.h"

namespace tundrel {

using engine::Shared;
constexpr auto Me = InventoryOwner::Me;

static void FinishLessons() {
    TutorialManager::Instance->tutorialSave.isRunning = false;
    for (int lesson = 0; lesson <= int(Lesson::AlpacaAccessoryUpgrade); ++lesson) SetLearned(Lesson(lesson));
}

static void GiveAccessory(const std::string& type, uint level, Rarity rarity) {
    if (!Inventory::Instance().GetItemByName(type, Me).empty()) return;  // another example gave it
    const auto item = AlpacaAccessoirieItem::Create(0, level, type, true, Me);
    item->SetRarity(rarity);
    item->SetCombatStats(AlpacaAccessoirieItem::GetCombatValues(rarity, level, type));
}

static Shared<FarmProduct> GiveProduct(const std::string& type, uint level, Rarity rarity) {
    for (const auto& given : Inventory::Instance().GetItemByName(type, Me))
        if (given->Level() == level) return Cast<FarmProduct>(given);  // by another example
    const auto item = FarmProduct::Create(0, level, type, true, std::nullopt, Me);
    item->SetRarity(rarity);
    item->SetCombatStats(GamedataHandler::GetProductInfoDataStats(type, level));
    return item;
}

Shared<Alpaca> ExampleAlpaca() {
    FinishLessons();
    GiveAccessory("ScarfNeck", 3, Rarity::common);
    GiveAccessory("HornGlasses", 4, Rarity::rare);
    GiveAccessory("WizardHat", 6, Rarity::epic);
    GiveAccessory("LittleCrownHat", 9, Rarity::legendary);
    GiveAccessory("SunHat", 3, Rarity::uncommon);
    GiveAccessory("FlowerHat", 2, Rarity::common);
    PremiumItem::Create(0, 1, goods::Berry, 12, true, Me);
    auto& inventory = Inventory::Instance();
    for (int herd = inventory.GetFarmAlpacaCount(); herd < 4; ++herd) {
        const auto look = inventory.GetRandomLookByRarity(Rarity::rare);
        Alpaca::Create(0, 5, std::string(Alpaca::ADAULT_KEY), true, Customview{look}, Me)
            ->SetName(DynamicManager::PickRandomNameForAlpaca());
    }
    const auto herd = inventory.GetAlpacas(true, Me);
    const auto daisy = std::ranges::find(herd, std::string("Daisy"), &Alpaca::Name);
    const auto alpaca = daisy != herd.end() ? *daisy : herd.back();
    alpaca->SetRarity(Rarity::rare);
    auto skill = alpaca->SkillLevel();
    skill.CombatLevel = 12;
    alpaca->ChangeSkillLevel(skill);
    alpaca->SetCombatStats(
        Alpaca::GetCombatValues(true, Rarity::epic, 12, GamedataHandler::GetAlpacaStatTemplateData(12), true));
    if (alpaca->Equipment().EquipSlots.empty()) alpaca->ResizeEquipment(1);
    const auto accessories = inventory.GetAlpacaAccessoirie(Me, false);
    for (const auto& accessory : accessories)
        if (accessory->ItemTypeName() == "ScarfNeck") alpaca->EquipItem(accessory);
    return alpaca;
}

Shared<Worker> ExampleWorker() {
    FinishLessons();
    const auto team = Inventory::Instance().GetWorker(Me);
    const auto worker = !team.empty() ? team.front()
                                      : Inventory::Instance().GetRandomHuman(3, std::string(Worker::WORKER), true, Me,
                                                                             HumanType::Employee);
    if (worker->Name.empty()) worker->SetName("Maya");
    worker->ResizeEquipment(12);
    for (const auto& thing : {GiveProduct("Gloves", 4, Rarity::uncommon), GiveProduct("Hat", 3, Rarity::common)})
        if (thing->AssignedUniqueID == 0) worker->EquipItem(thing);
    GiveProduct("Socks", 3, Rarity::common);
    GiveProduct("Pullover", 6, Rarity::rare);
    GiveProduct("Gloves", 7, Rarity::epic);
    return worker;
}

void FillExampleBag() {
    FinishLessons();
    const auto office = Inventory::Instance().GetFirstItem("Office");
    if (office && office->Level() < 2) office->ChangeLevel(2);
    struct Piece {
        const char* type;
        uint level;
        Rarity rarity;
    };
    for (const auto& piece : std::initializer_list<Piece>{{"Addon Cactus", 3, Rarity::uncommon},
                                                          {"Stage Campfire", 5, Rarity::epic},
                                                          {"Booth Truck", 4, Rarity::rare},
                                                          {"AddonMini Rubber Duck", 1, Rarity::common},
                                                          {"AddonMini Tiny Dragon", 6, Rarity::legendary},
                                                          {"Addon Jukebox", 4, Rarity::rare},
                                                          {"AddonMini Parrot", 2, Rarity::uncommon}})
        ItemFactory::Instance->GetFixedDecoItem(piece.type, true, piece.level, piece.rarity, Me);
    GiveProduct("Socks", 2, Rarity::common);
    GiveProduct("Hat", 5, Rarity::rare);
    GiveAccessory("SunHat", 3, Rarity::uncommon);
    RawMaterial::GiveToPlayer("Wool", 124, {});
    RawMaterial::GiveToPlayer("Yarn", 18, {});
    ChangeCounter(goods::Tickets, 5);
}

}  // namespace tundrel
