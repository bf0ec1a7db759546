#include "ui/characters/alpaca/ui_alpaca_gear.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "framework/cost_text.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/alpaca_accessory.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/alpaca/ui_alpaca.h"
#include "ui/characters/items/ui_equip_item_ui.h"
#include "ui/characters/items/ui_item.h"
#include "ui/characters/widgets/counter_item.h"
#include "ui/characters/widgets/explain.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;
using Bus = KVREventManager;

namespace {

const auto known = KnownType<UI_AlpacaGear>("UI_AlpacaGear")
                       .Call<&UI_AlpacaGear::InfuseItem>("InfuseItem")
                       .Call<&UI_AlpacaGear::onCloseClick>("onCloseClick")
                       .Call<&UI_AlpacaGear::OnInfoButtonClick>("OnInfoButtonClick");

const PanelEvent<UI_Director> opens(EventName::OpenAlpacaGear, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.AlpacaGearPanel);
    ui.AlpacaGearPanel->InitUI(args);
});

const PanelExample example("AlpacaGear", [] {
    ExampleAlpaca();
    ChangeCounter(goods::Fabric, 40);
    const auto hat = Cast<AlpacaAccessoirieItem>(Inventory::Instance().GetItemByName("WizardHat").back());
    hat->InfusedPower.UpgradeStep = 1;
    Bus::TriggerEventGeneric(EventName::OpenAlpacaGear, {EventArgSpec(hat)});
});

using goods::Fabric;
constexpr int Steps = 3;
constexpr auto NotYet = Color::Hex(0xFFFFFF, 0.35f);  // a star

void Say(const char* message) { TellPlayer(LocaHelper::GetFeedbackMessageText(message)); }

}  // namespace

int UI_AlpacaGear::MaxLevel() const {
    return GamedataHandler::GetAlpacaAccessoireMaxLevel(m_alpacaAccessoirieItemData->ItemRarity());
}

int UI_AlpacaGear::Cost() const {
    return GamedataHandler::GetAlpacaAccessoireCost(m_alpacaAccessoirieItemData->Level());
}

void UI_AlpacaGear::InitUI(const EventArgs& args) {
    if (!args.Holds<Shared<AlpacaAccessoirieItem>>(0)) return ScreenCancel();
    m_alpacaAccessoirieItemData = args.Value<Shared<AlpacaAccessoirieItem>>(0);
    wasInEquiped = args[0].valueBool;
    StopAll();
    nameText->SetText(LocaHelper::GetItemName(m_alpacaAccessoirieItemData->ItemTypeName()));
    m_rarityCard->SetRarity(m_alpacaAccessoirieItemData->ItemRarity());
    ShowWearer();
    m_stats->Show(m_alpacaAccessoirieItemData->CombatStats());
    UpgradeFx->SetActive(false);
    ShowStep();
}

/// When nobody has it on, whoever's wardrobe it was taken from tries it, or else the first of the herd.
void UI_AlpacaGear::ShowWearer() {
    const auto& inventory = Inventory::Instance();
    const auto& outfit = *m_alpacaAccessoirieItemData;
    auto wearer = Cast<Alpaca>(inventory.GetItemByID(outfit.AssignedUniqueID));
    const auto herd = inventory.GetAlpacas(true, InventoryOwner::Me);
    const auto& ui = UI_Director::Get();
    const auto dresser = ui.IsShown(ui.AlpacaUIPanel) ? ui.AlpacaUIPanel->Shows()
                         : herd.empty()               ? nullptr
                                                      : herd.front();
    if (!wearer && dresser) wearer = AlpacaUIRendererBehavior::Wearing(*dresser, outfit);
    if (wearer) m_wearer->SetAlpaca(wearer);
}

void UI_AlpacaGear::ShowStep() {
    const auto& power = m_alpacaAccessoirieItemData->InfusedPower;
    const int most = MaxLevel();
    const bool isFull = power.PowerLevel >= most;
    for (int i = 0; i < int(m_patches.size()); ++i) m_patches[i]->Show(isFull || i < power.UpgradeStep);
    for (int i = 0; i < int(m_stars.size()); ++i) {
        m_stars[i]->object().SetActive(i < most);
        m_stars[i]->SetColor(i < power.PowerLevel ? Color() : NotYet);
    }
    powerLevelText->SetText(LocaHelper::GetPhrase("LevelOf", power.PowerLevel, most));
    m_stepText->SetText(isFull
                            ? LocaHelper::GetSingleWord("Full")
                            : LocaHelper::GetPhrase("PatchesToLevel", Steps - power.UpgradeStep, power.PowerLevel + 1));
    m_surprise->SetActive(!isFull);
    m_surpriseText->SetText(LocaHelper::GetPhrase("SurpriseAtLevel", power.PowerLevel + 1));
    MaxButton->SetActive(isFull);
    InfusingButton->object().SetActive(!isFull);
    ShowCost(*m_costText, std::to_string(Cost()), CounterAmount(Fabric) >= Cost());
}

void UI_AlpacaGear::OnInfoButtonClick() {
    Explain(*m_ownFabric, "InfoWithButton",
            LocaHelper::GetItemDescription(Fabric) + "\n\n----\n\n" + LocaHelper::GetPhrase("PlayBushRushToEarnMore"));
}

void UI_AlpacaGear::InfuseItem() {
    auto& outfit = *m_alpacaAccessoirieItemData;
    auto& power = outfit.InfusedPower;
    const int cost = Cost();
    if (power.PowerLevel >= MaxLevel()) return Say("MaxInfuseReached");
    if (CounterAmount(Fabric) < cost) return Say("NotEnoughResources");
    StopAll();  // a tap hurries what still plays
    ChangeCounter(Fabric, -cost);
    const int patch = power.UpgradeStep++;
    PlaySound(power.UpgradeStep == 1   ? SoundType::Upgrade_AlpacaAccessory_1
              : power.UpgradeStep == 2 ? SoundType::Upgrade_AlpacaAccessory_2
                                       : SoundType::Upgrade_AlpacaAccessory_3);
    const auto before = outfit.CombatStats();
    m_stats->Show(before);
    if (power.UpgradeStep >= Steps) {
        ++power.PowerLevel;
        power.UpgradeStep = 0;
        outfit.UpgradeStats();
        ShowStep();
        for (const auto& sewn : m_patches) sewn->Show(true);
        m_stars[std::size_t(power.PowerLevel - 1)]->SetColor(NotYet);
        Start(LevelUp(before));
        Tell(Trigger::TRIGGERQUALLITYUPGRADE);
    } else {
        ShowStep();
    }
    m_patches[std::size_t(patch)]->Sew();
    Cancel("glad");
    After(SewnPatch::Seconds, [this] { m_wearer->Cheer(); }, "glad");
    Inventory::Instance().SaveInventory(false);
}

/// The last patch is sewn on, the star of the level fills up; then one stat after the other grows.
Routine UI_AlpacaGear::LevelUp(std::vector<CombatStat> before) {
    const auto better = m_stats->ShowBeforeGrowing(before, m_alpacaAccessoirieItemData->CombatStats());
    co_await Seconds(SewnPatch::Seconds);
    ShowStep();
    UpgradeFx->SetActive(false);
    UpgradeFx->SetActive(true);
    for (const auto& stat : better) {
        stat->Grow();
        co_await Seconds(StatDisplayElement::Apart);
    }
}

void UI_AlpacaGear::onCloseClick() {
    ScreenCancel();
    auto* ui = dynamic_cast<UI_Director*>(PanelNavigator::Instance.Get());
    if (!ui) return;
    if (wasInEquiped)
        ui->EquipItemPanel->Refresh();
    else
        ui->ItemUIPanel->Refresh();
}

}  // namespace tundrel
