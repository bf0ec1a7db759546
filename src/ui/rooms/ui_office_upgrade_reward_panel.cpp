#include "ui/rooms/ui_office_upgrade_reward_panel.h"

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/texts.h"
#include "engine/scene/feel.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/building.h"
#include "scenes/object_pooler.h"
#include "scenes/play_sound.h"
#include "ui/rooms/example_rooms.h"
#include "ui/rooms/office_news.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_OfficeUpgradeRewardPanel>().Call<&UI_OfficeUpgradeRewardPanel::onCloseButtonClick>();

const PanelEvent<UI_Director> opens(EventName::OpenOfficeUpgradeRewardPanel, [](UI_Director& ui) {
    ui.closeUIPanelInstant();
    ui.Open(ui.OfficeUpgradeRewardPanel);
    ui.OfficeUpgradeRewardPanel->init();
});
void ShowExample(uint level) {
    ExampleRoom("Office", 1)->ChangeLevel(level);
    Bus::TriggerEvent(EventName::OpenOfficeUpgradeRewardPanel);
    Moment::ShowItsEnd("OfficeUpgradeReward");
}
const PanelExample example("OfficeUpgradeReward", [] { ShowExample(4); });
const PanelExample many("OfficeUpgradeReward-Many", [] { ShowExample(2); });

}  // namespace

/// The office has its old level for one more moment.
void UI_OfficeUpgradeRewardPanel::init() {
    SelectNoRoom();
    const uint level = Inventory::Instance().GetHQLevel();
    m_news->Lay(level + 1);
    for (const auto& later : {m_burst, m_rain, m_letter, m_closeButton}) later->SetActive(false);
    m_flash->SetAlpha(0);
    m_level->SetText(std::to_string(level));
    m_star->Get<Rect>()->SetPosition({0, 0});
    PlaySound(SoundType::Office_Upgrade_Reward);
    StopAll();
    Start(Grow(level + 1));
}

Routine UI_OfficeUpgradeRewardPanel::Grow(uint level) {
    constexpr float FromTop = 124;
    const float above = object().Get<Rect>()->Height() / 2 - FromTop;
    Tween hop = feel::Land(*m_star, m_star->Position() + Vec3(0, 620, 0));
    for (const float strength : {0.2f, 0.6f, 1.0f}) {
        co_await Wait(0.6f);
        if (WasHurried()) break;
        hop = feel::Hop(*m_star, 10 + 60 * strength);
    }
    co_await Wait(0.5f);
    BePatient();
    hop.Complete();
    m_level->SetText(std::to_string(level));
    Flash(*m_flash);
    for (const auto& feast : {m_burst, m_rain}) feast->SetActive(true);
    Stamp(*m_star);
    PlaySound(SoundType::Lootbox_Open_Reveal_3);
    co_await Wait(0.7f);
    Tween::Move(*m_star->Get<Rect>(), Vec2(0, above), 0.35f).Ease(Ease::InOutQuad);  // and makes room
    Tween::Scale(*m_star, 0.5f, 0.35f);
    co_await Wait(0.3f);
    m_news->House().Appear();
    for (int room = 0; room <= m_news->House().Count(); ++room) {
        PlaySound(SoundType::ItemReward_Popup);
        co_await Wait(NewRooms::Apart);
    }
    if (WasHurried()) m_news->House().Finish();
    for (const auto& card : m_news->Others()) {
        PopUp(*card);
        PlaySound(SoundType::ItemReward_Popup);
        co_await Wait(NewRooms::Apart);
    }
    const std::string words = "Letters/Office/" + std::to_string(level);
    if (texts::Find(words)) {
        m_letter->Find("Words")->Get<Text>()->SetKey(words);
        PopUp(*m_letter);
        co_await Wait(0.22f);
    }
    PopUp(*m_closeButton);
}

void UI_OfficeUpgradeRewardPanel::Hidden() {
    Moment::Hidden();
    const auto office = Cast<Building>(Inventory::Instance().GetFirstItem("Office"));
    if (!office || !office->SpawnedMesh) return;
    const Vec3 middle = office->SpawnedMesh->WorldPosition() + Vec3(office->GetRoomGridCenterPosition(), 0);
    LookAt(Vec3(middle.x, middle.y, -9), 0.6f);
    if (ObjectPooler::instance) ObjectPooler::instance->SpawnFromPool("FX_RoomFinish", middle);
}

}  // namespace tundrel
