#include "ui/trading/prep/bus_reward_element.h"

#include <algorithm>

#include "core/calls.h"
#include "core/event_bus.h"
#include "data/goods.h"
#include "economy/gamedata_handler.h"
#include "engine/scene/type.h"
#include "engine/ui/layout.h"
#include "items/inventory.h"
#include "items/kinds/alpaca_accessory.h"
#include "items/kinds/generic_item.h"
#include "items/kinds/goods.h"
#include "items/kinds/lootbox.h"
#include "trading/outcome/mission_reward.h"
#include "ui/trading/prep/ui_endless_mode.h"

namespace tundrel {

using namespace engine;

static const auto known = KnownType<BusRewardElement>().Call<&BusRewardElement::ClaimReward>();

static constexpr auto NotYetOwned = InventoryOwner::TradingMission;

int BusRewardElement::GetDustRewardByProgress(int progressType) {
    constexpr int Lower = 1, Higher = 3, Step = 5, Share = 10;
    const int level = GamedataHandler::GetPlayerLevel().Level;
    const int wave = progressType == Higher ? level + Step : progressType == Lower ? level - Step : level;
    return Share * GamedataHandler::GetBusRushInfoData(std::max(1, wave)).Reward;  // beginners get something, too
}

/// An accessory is only chosen when it is taken.
Shared<Item> BusRewardElement::Reward() const {
    const auto amount = [](const char* type, int count) {
        return std::make_shared<ResourceItem>(uint(std::max(0, count)), type, NotYetOwned);
    };
    if (m_InfoData.AlpacaAccessorieReward != -1) {
        const auto accessory = std::make_shared<GenericItem>(1, "GenericAlpacaAccessorie", NotYetOwned);
        accessory->SetRarity(Rarity(m_InfoData.AlpacaAccessorieReward));
        return accessory;
    }
    if (m_InfoData.UnlockSlotReward != -1) return amount(goods::Key, m_InfoData.UnlockSlotReward);
    if (m_InfoData.DustReward != -1) return amount(goods::Fabric, GetDustRewardByProgress(m_InfoData.DustReward));
    if (m_InfoData.LootBoxReward != "-1")
        return std::make_shared<LootboxItem>(1, m_InfoData.LootBoxReward, NotYetOwned, 1);
    return nullptr;
}

void BusRewardElement::InitElement(const WeeklyRewardInfoData& info, bool completed, bool claimed, int id,
                                   UI_EndlessMode& panel) {
    m_InfoData = info;
    m_completed = completed;
    m_claimed = claimed;
    m_selectedID = id;
    m_EndlessMode = &panel;
    const bool canBeClaimed = completed && !claimed;
    WaveText->SetText(std::to_string(info.BusTarget));
    ClaimButton->SetActive(canBeClaimed);
    BusObject->SetActive(!canBeClaimed);
    m_claimedCheckmark->SetActive(completed && claimed);
    imageToColor->SetColor(canBeClaimed ? NORMAL_COLOR : NOTREACHED_COLOR);
    UI_PickButton->button().OnClick.RemoveAll();
    const auto item = Reward();
    UI_PickButton->object().SetActive(item != nullptr);
    if (!item) return;
    UI_PickButton->SetIcon(item, [this, item] {
        if (!m_claimed) Bus::TriggerEventGeneric(EventName::ClickOnUIItem, {EventArgSpec(item)});
    });
}

/// The bus goes from mark to mark; at the first one's left it stays in sight.
void BusRewardElement::ShowRoad(int before, int buses) {
    constexpr float Mark = 14, HalfBus = 38;  // from the right end of the road
    const float way = float(buses - before) / float(std::max(1, m_InfoData.BusTarget - before));
    m_road->SetValue(std::clamp(way, 0.0f, 1.0f));
    m_bus->object().SetActive(way >= 0 && way < 1);
    ui::Relayout(m_road->object());
    const float at = way * m_road->object().Get<Rect>()->Width() - Mark;
    m_bus->SetPosition({before == 0 ? std::max(at, HalfBus) : at, 0});
}

void BusRewardElement::ClaimReward() {
    if (const auto taken = Take()) ShowReward({taken});
}

/// The reward and that it was taken go into the same save.
Shared<Item> BusRewardElement::Take() {
    if (!m_completed || m_claimed) return nullptr;
    auto reward = Reward();
    if (m_InfoData.AlpacaAccessorieReward != -1) {
        const Rarity rarity{m_InfoData.AlpacaAccessorieReward};
        reward = AlpacaAccessoirieItem::MakeRandom(rarity, true, NotYetOwned);
        if (!reward) reward = AlpacaAccessoirieItem::MakeRandom(rarity, false, NotYetOwned);
    }
    m_claimed = true;
    m_EndlessMode->ClaimElement(m_selectedID);
    const auto shown = Cast<AlpacaAccessoirieItem>(reward) ? reward : Reward();  // boxes join a stack
    if (reward) MissionReward::Grant({reward});
    Inventory::Instance().SaveInventory(false);
    InitElement(WeeklyRewardInfoData(m_InfoData), true, true, m_selectedID, *m_EndlessMode);
    return shown;
}

}  // namespace tundrel
