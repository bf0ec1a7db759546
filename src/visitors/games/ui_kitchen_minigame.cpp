#include "visitors/games/ui_kitchen_minigame.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "economy/gamedata_handler.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "framework/panel_event.h"
#include "framework/panel_example.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "scenes/play_sound.h"
#include "ui/characters/alpaca/example_alpaca.h"
#include "ui/characters/widgets/character_stage.h"
#include "ui/rooms/example_rooms.h"
#include "ui/ui_director.h"

namespace tundrel {

using namespace engine;

namespace {

const auto known = KnownType<UI_KitchenMinigame>().Call<&UI_KitchenMinigame::ClaimFood>();

const PanelEvent<UI_Director> opens(EventName::OpenKitchenPanel, [](UI_Director& ui, const EventArgs& args) {
    ui.Open(ui.KitchenPanel);
    ui.KitchenPanel->initMinigame(args.Value<Shared<Building>>(0));
});

const PanelExample example(
    "Kitchen",
    [] {
        ExampleAlpaca();
        const auto kitchen = ExampleRoom("Kitchen", 3);
        Bus::TriggerEventGeneric(EventName::OpenKitchenPanel, {EventArgSpec(kitchen)});
        auto& game = dynamic_cast<UI_KitchenMinigame&>(PanelNavigator::Instance->Find("Kitchen"));
        while (game.ThingsToCut() < 6) game.initMinigame(kitchen);  // how much comes is up to chance
    },
    1.9f);

}  // namespace

UI_KitchenMinigame::UI_KitchenMinigame() : RoomMinigame({"Food", "kitchen", "FirstJar", SoundType::ItemCollect_Food}) {}

void UI_KitchenMinigame::initMinigame(const Shared<Building>& kitchen) {
    createdFoodMax = int(PercentageOfRoom * float(GamedataHandler::GetResourceData(*kitchen).FoodCapacity));
    cuttedCount = 0;
    Begin();
    m_lid->SetActive(false);
    HoldKnife(false);
    ShowProgress();
    m_board->StartKitchenMinigame();
    ShowFirstCut();

    m_watches = "IsWatching2";
    m_cook->Get<HumanUIRendererBehavior>()->Do(m_watches);
    m_cook->Get<HumanUIRendererBehavior>()->SetHuman(HelperIn(*kitchen));
    const auto herd = Inventory::Instance().GetAlpacas(true, InventoryOwner::Me);
    if (!herd.empty()) m_guest->Get<AlpacaUIRendererBehavior>()->SetAlpaca(herd.front());
}

/// Across what lies nearest: there the hand hides nothing else.
void UI_KitchenMinigame::ShowFirstCut() {
    constexpr Vec2 Beside(116, 80);
    const auto& pieces = m_board->Pieces();
    const auto middle = [](const auto& piece) { return piece->object().template Get<Rect>()->ScreenCenter(); };
    const auto nearest = std::ranges::min_element(
        pieces, {}, [&](const auto& piece) { return middle(piece).y - middle(piece).x / 100; });
    const auto place = nearest == pieces.end() ? std::nullopt : object().Get<Rect>()->FromScreen(middle(*nearest));
    if (place) Hand().Show(*place - Beside, *place + Beside);
}

void UI_KitchenMinigame::Frame() {
    if (!IsPlaying()) return;
    const auto& pointer = input::GetPointer();
    if (pointer.isDown && StartArea->ContainsScreenPoint(pointer.position)) {
        HoldKnife(true);
        m_lastPoint = pointer.position;
        PlaySound(SoundType::KnifeSlice);
    }
    if (canSlice) Slice(pointer.position), Watch(pointer.position);
    if (pointer.isUp) HoldKnife(false);
    if (m_board->CurrentItems() > 0) return;
    if (cuttedCount < TargetCount) return m_board->spawnObjects(TargetCount - cuttedCount);
    HoldKnife(false);
    m_lid->SetActive(true);
    m_cook->Get<HumanUIRendererBehavior>()->Do("IsHappy");
    Finish();
}

/// It is the cook's knife.
void UI_KitchenMinigame::Watch(Vec2 finger) {
    constexpr float Before = 130;  // so far to each side he only looks down
    const auto panel = object().Get<Rect>();
    const float side = panel->FromScreen(finger).value_or(Vec2(0)).x - m_cook->Position().x;
    const char* look = side < -Before ? "IsWatching1" : side > Before ? "IsWatching3" : "IsWatching2";
    if (std::exchange(m_watches, look) != look) m_cook->Get<HumanUIRendererBehavior>()->Do(look);
}

void UI_KitchenMinigame::HoldKnife(bool isHeld) {
    canSlice = isHeld;
    Knife->SetActive(isHeld);
    m_restingKnife->SetActive(!isHeld);
}

/// Whatever lies on the way since the last frame is met, however fast the finger goes.
void UI_KitchenMinigame::Slice(Vec2 finger) {
    const auto& panel = *object().Get<Rect>();
    const auto from = panel.FromScreen(m_lastPoint), to = panel.FromScreen(finger);
    if (!from || !to) return;
    Knife->SetPosition(Vec3(*to, 0));
    constexpr float Step = 10;
    const int steps = int(std::ceil(glm::distance(*from, *to) / Step));
    for (int i = 1; i <= steps; ++i) {
        const Vec2 point = glm::mix(m_lastPoint, finger, float(i) / float(steps));
        for (const auto& piece : m_board->Pieces()) {
            if (!piece || !piece->IsUnder(point)) continue;
            piece->AddMoveVec((*to - *from) / float(steps));
            if (piece->CheckState()) Cut(*piece);
        }
    }
    m_lastPoint = finger;
}

void UI_KitchenMinigame::Cut(CuttableObjects& piece) {
    piece.CutObject(m_jar->WorldPosition());
    PlaySound(SoundType::KnifeSlice);
    PlaySound(SoundType::UI_Click);
    ++cuttedCount;
    ShowProgress();
}

void UI_KitchenMinigame::ShowProgress() {
    const float share = std::min(1.0f, float(cuttedCount) / float(TargetCount));
    FilledImage->SetFillAmount(share);
    CuttedText->SetText(LocaHelper::GetPhrase("Percent", cuttedCount * 100 / TargetCount));
    ShowReward(int(share * float(createdFoodMax)));
}

}  // namespace tundrel
