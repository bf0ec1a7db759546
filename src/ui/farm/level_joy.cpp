#include "ui/farm/level_joy.h"

#include "core/event_bus.h"
#include "core/lessons.h"
#include "economy/gamedata_handler.h"
#include "engine/base/clock.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/rect.h"
#include "farm/input/base_handler.h"
#include "farm/scene/farm_scene.h"
#include "framework/panel_navigator.h"
#include "framework/spectacle.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/character_model.h"
#include "ui/farm/in_game_ui.h"

namespace tundrel {

using namespace engine;

static const KnownType<LevelJoy> known;

static int s_celebrated = 0;  // the highest one; a match may have brought the next
static const world::OnReset s_onReset([] { s_celebrated = 0; });

bool LevelJoy::IsSeen() const {
    const auto navigator = PanelNavigator::Instance;
    return BaseHandler::Instance->IsOnFarm() && !IsTaught() && FarmScene::Instance && FarmScene::Instance->IsOpen() &&
           navigator && !navigator->IsOnTransmissionCooldown() &&
           dynamic_cast<const InGameUI*>(navigator->currentActivePanel.Get());
}

void LevelJoy::Frame() {
    if (m_isOn || !FarmScene::Instance || !FarmScene::Instance->IsOpen()) return;
    const int level = GamedataHandler::GetPlayerLevel().Level;
    if (s_celebrated == 0 || level < s_celebrated) s_celebrated = level;  // the game has just begun, or another farm
    if (level == s_celebrated || !IsSeen()) {
        m_waits = 0;
        return;
    }
    constexpr float AfterItsReason = 1.45f;  // such as a room: its scaffold falls, and all around are glad
    m_waits += clock::UnscaledDelta();
    if (m_waits >= AfterItsReason && !Spectacle::IsOn()) Start(Celebrate(level));
}

/// The first grown-up takes it personally.
static void LetSomebodyHop() {
    for (const auto& alpaca : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me))
        if (alpaca->SpawnedMesh && alpaca->SpawnedMesh->IsActive())
            return alpaca->SpawnedMesh->GetInChildren<CharacterModel>()->Trigger("TalentWin");
}

Routine LevelJoy::Celebrate(int level) {
    constexpr Vec2 Above{0, 260}, Flags{0, -46}, Badge{0, -122};
    m_isOn = true;
    Spectacle::Begin(2);
    m_number->SetText(std::to_string(level));
    m_flags->SetPosition(Above);
    m_badge->SetPosition(Above);
    m_badge->object().SetScale(Vec3(1));
    for (const auto& part : {m_flags, m_badge}) part->object().SetActive(true);
    m_rain->SetActive(true);
    Tween::Move(*m_flags, Flags, 0.25f).Ease(Ease::OutBack);
    co_await Seconds(0.15f);
    Tween::Move(*m_badge, Badge, 0.3f).Ease(Ease::OutBack);
    Tween::ShakeRotation(m_badge->object(), {0, 0, 9}, 1, {.perSecond = 3, .randomness = 0});
    co_await Seconds(0.15f);
    LetSomebodyHop();
    co_await Seconds(1.35f);
    s_celebrated = level;  // whom an offer or a panel interrupted sooner has not seen it yet
    Tween::MoveWorld(m_badge->object(), m_star->WorldPosition(), 0.35f).Ease(Ease::InQuad);
    Tween::Scale(m_badge->object(), 0.2f, 0.35f).Ease(Ease::InQuad);
    Tween::Move(*m_flags, Above, 0.35f).Ease(Ease::InQuad);
    co_await Seconds(0.35f);
    Tween::Sequence().Append(Tween::Scale(*m_star, 1.5f, 0.1f)).Append(Tween::Scale(*m_star, 1, 0.15f));
    Bus::TriggerEvent(EventName::UpdateUI);
    TakeDown();
}

void LevelJoy::TakeDown() {
    if (!std::exchange(m_isOn, false)) return;
    for (const auto& part : {m_flags, m_badge}) part->object().SetActive(false);
    m_rain->SetActive(false);
}

}  // namespace tundrel
