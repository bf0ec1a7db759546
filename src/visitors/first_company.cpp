/*
 * Keeps two drawn figures by the office while its desk is empty, and lets newcomers at the
 * entrance hop one after another. Frame drives it all: it makes the figures when it first finds an
 * empty desk, later only shows or hides them, then places them and turns to the newcomers. With
 * the desk taken it stops before both. Friend::RunToCheer borrows Sam for a while, and its IsOut
 * flag keeps StandAt from pulling him back.
 */
#include "visitors/first_company.h"

#include <algorithm>

#include "core/lessons.h"
#include "engine/base/clock.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/base_room.h"
#include "farm/characters/alpaca_model.h"
#include "farm/characters/drawn_elements.h"
#include "farm/characters/gestures.h"
#include "farm/characters/greeting.h"
#include "farm/characters/human_model.h"
#include "farm/characters/otto.h"
#include "farm/dynamic_manager.h"
#include "farm/scene/farm_scene.h"
#include "framework/farm_in_sight.h"
#include "framework/panel_navigator.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/building.h"
#include "items/kinds/worker.h"
#include "scenes/sequence_animation_manager.h"

namespace tundrel {

using namespace engine;

static const KnownType<FirstCompany> known("FirstCompany");

namespace {

/// The desk of an office where nobody works.
Ref<RoomSlot> EmptyDesk() {
    // Null means both that there is no desk and that it is in use; without an office, a room or a
    // slot the figures have nowhere to stand.
    const auto office = Cast<Building>(Inventory::Instance().GetFirstItem("Office"));
    const auto room = office ? BaseRoom::Of(office) : nullptr;
    if (!room || room->workerSlots.empty()) return nullptr;
    const auto& desk = room->workerSlots.front();
    // Somebody assigned is not enough: as long as canAnimate is false, the desk still counts as
    // empty.
    return desk->assignedDynamic() && desk->canAnimate ? nullptr : desk;
}

Shared<Alpaca> MakeOtto(Object& farm) {
    Object& figure = Template("items/Alpaca").Copy(&farm);
    const auto otto = std::make_shared<Alpaca>(0, std::string(Alpaca::ADAULT_KEY), std::nullopt, InventoryOwner::Me);
    otto->SetSpawnedMesh(&figure);
    const auto model = figure.Get<AlpacaModel>();
    model->SetStatsToMaterial(FullLook{}, otto, true);
    model->ClickCollider()->SetEnabled(false);  // a tap is meant for the office
    model->BlobShadow()->Visible = false;
    // Comes after SetStatsToMaterial, so that it works over the plain look instead of being
    // replaced by it.
    DressAsOtto(*model);
    return otto;
}

Shared<Worker> MakeSam(Object& farm) {
    constexpr int BeforeScaffolds = 190;  // he stands in the yard, not in a house
    Object& figure = Template("items/Worker").Copy(&farm);
    const auto sam =
        std::make_shared<Worker>(0, std::string(Worker::WORKER), HumanSkinning{}, InventoryOwner::Me, false);
    sam->SetSpawnedMesh(&figure);
    const auto model = figure.GetInChildren<HumanModel>(true);
    // The offset goes on every rig found, not just on the body that SkinHuman selects afterwards.
    for (const auto& body : figure.GetAllInChildren<Rig>(true))
        body->object().Add<SpriteOrderOffset>().Offset = BeforeScaffolds;
    model->SkinHuman(sam, HumanType::Employee);
    // selectedHuman is read only once SkinHuman has run; the labels then go over the look it gave
    // him.
    Rig& rig = *model->selectedHuman->Get<Rig>();
    for (const char* part : {"Shirt", "Hip", "LegLeft", "LegRight", "ArmLeft", "ArmRight"})
        rig.SetLabel(part, "Style_03");
    rig.SetLabel("Hat", "Hat_01");
    for (const char* part : {"Hair", "HairBG"}) rig.SetLabel(part, "Hair_02");
    for (const char* part : {"Hair", "HairBG", "Beard", "EyeBrowLeft", "EyeBrowRight"})
        if (auto* hair = rig.FindPart(part)) hair->Tint = Color::Hex(0xDD7F2B);
    // StandAt asks this component for IsOut without checking that it exists, so Sam can't do
    // without it.
    figure.Add<Friend>().Who = sam;
    return sam;
}

void Wave(Object& somebody) {
    constexpr float Long = 1.8f;
    const auto animator = somebody.GetInChildren<Animator>();
    if (!animator) return;
    animator->SetBool("IsWaving", true);
    // The flag stays set until somebody clears it, so a timer ends the wave after 1.8 seconds.
    animator->After(Long, [animator] { animator->SetBool("IsWaving", false); });
}

}  // namespace

void Friend::Answer() { Greeting::Of(*Who); }

void Friend::RunToCheer(std::vector<Vec3> way, float seconds) {
    IsOut = true;
    // The routine captures nothing and takes everything as parameters: those are kept in the
    // coroutine's own frame, whereas captures would be gone with the lambda once this method
    // returns.
    const auto run = [](Ref<Friend> self, std::vector<Vec3> way, float seconds) -> Routine {
        const Vec3 home = self->object().WorldPosition();
        co_await gestures::RunToCheer(self->Who, std::move(way), seconds, home, [self] { return bool(self); });
        // He may have been removed during the run, so the reference is tested before it is used.
        if (self) self->IsOut = false;
    };
    Start(run(this, std::move(way), seconds));
}

void FirstCompany::Frame() {
    if (!FarmScene::Instance || !FarmScene::Instance->IsReady()) return;
    const auto desk = EmptyDesk();
    // Happens only once, since the figures are kept while the desk is taken. MoveIn makes both,
    // which is why m_otto alone answers for m_sam below.
    if (desk && !m_otto) MoveIn();
    if (m_otto) {
        m_otto->SpawnedMesh->SetActive(bool(desk));
        m_sam->SpawnedMesh->SetActive(desk && !IsTalkShown());  // who talks is seen large
    }
    if (!desk) return;
    // Repeated in every frame, so the two follow an office that is moved.
    StandAt(*desk);
    CheerUpNewcomers();
}

Ref<Object> FirstCompany::Sam() const { return m_sam ? m_sam->SpawnedMesh : nullptr; }

void FirstCompany::MoveIn() {
    m_otto = MakeOtto(object());
    m_sam = MakeSam(object());
}

void FirstCompany::StandAt(const RoomSlot& desk) {
    constexpr Vec3 BehindDesk{0.35f, 0.2f, 0.4f}, BeforeHouse{-1.55f, -0.33f, -0.6f};
    const Vec3 place = desk.object().WorldPosition();
    m_otto->SpawnedMesh->SetWorldPosition(place + BehindDesk);
    // During a run both his position and his waving are left to the run.
    if (m_sam->SpawnedMesh->Get<Friend>()->IsOut) return;
    m_sam->SpawnedMesh->SetWorldPosition(place + BeforeHouse);
    if (const auto animator = m_sam->SpawnedMesh->GetInChildren<Animator>()) animator->SetBool("IsWaving", true);
}

/// One at a time, so that the eye is led from one to the next.
void FirstCompany::CheerUpNewcomers() {
    constexpr float Apart = 3.5f;
    const auto story = SequenceAnimationManager::Instance;
    if (story && (story->IsAwaited() || story->IsSpawned())) return;  // they are its last picture
    // Stands below the check for the story, so the wait doesn't shrink while that is awaited or
    // shown.
    m_untilNext -= clock::Delta();
    // While something is dragged the time stays used up, and the next one hops as soon as it is
    // let go.
    if (m_untilNext > 0 || !DynamicManager::Instance || DynamicManager::Instance->IsDragging()) return;
    m_untilNext = Apart;
    std::vector<Shared<Character>> waiting;
    // Generic because alpacas and workers come in lists of different types. Only those with a
    // mesh, placed in the entrance, are taken, alpacas first.
    const auto add = [&](const auto& everybody) {
        for (const auto& somebody : everybody) {
            const auto room = somebody->GetPlacedBuilding();
            if (somebody->SpawnedMesh && room && room->ItemTypeName() == "Entrance") waiting.push_back(somebody);
        }
    };
    add(Inventory::Instance().GetAlpacas(true, InventoryOwner::All));
    add(Inventory::Instance().GetWorker(InventoryOwner::All));
    if (waiting.empty()) return;
    // m_turn only grows, and the remainder keeps it within the list even when newcomers come or
    // go.
    const auto next = waiting[m_turn % waiting.size()];
    // The direction changes after each full round: with three waiting, turns 0 to 2 look right, 3
    // to 5 left, then right again. The increment must follow the pick above.
    const bool looksRight = (m_turn++ / waiting.size()) % 2 == 0;
    next->SpawnedMesh->GetInChildren<CharacterModel>()->Trigger("Happy");
    if (!Cast<Worker>(next)) return;  // an alpaca that turned round would put its nose behind somebody
    next->SetDir({looksRight ? 1.0f : -1.0f, 0, 0});
    Wave(*next->SpawnedMesh);
}

}  // namespace tundrel
