#include "world/hikes/single_hike_behavior.h"

#include <algorithm>
#include <cmath>

#include "core/event_bus.h"
#include "core/report.h"
#include "economy/gamedata_handler.h"
#include "economy/progress_manager.h"
#include "engine/assets/bundles.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "farm/dynamic_manager.h"
#include "farm/input/raycast_handler.h"
#include "farm/jobs/process_manager.h"
#include "items/inventory.h"
#include "items/kinds/alpaca.h"
#include "world/hikes/hike_map_behavior.h"
#include "world/hikes/hike_overlay_timer.h"
#include "world/hikes/hike_rewards.h"
#include "world/map/map_camera.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<SingleHikeBehavior> known;
const auto knownSwitch = KnownType<WaypointSwitchButton>().Call<&WaypointSwitchButton::SwitchWay>();

constexpr float BesideTheStones = 22;  // she walks a little nearer than they lie
constexpr Vec2 BelowTheFork{30, 58}, OverTheGoal{0, -376};
constexpr int Claimed = 0;  // what others are told

int Skill(const Alpaca& alpaca) { return (alpaca.SkillLevel().CombatLevel + alpaca.SkillLevel().ProduceLevel) / 2; }

void TellStart(int hike, const Alpaca& alpaca) {
    int best = 0;
    for (const auto& other : Inventory::Instance().GetAlpacas(true, InventoryOwner::Me))
        best = std::max(best, Skill(*other));
    const int skill = Skill(alpaca);
    Report("hike_started", {{"hike_id", hike},
                            {"skills", float(skill)},
                            {"optimal_skill_ratio", best > 0 ? float(skill) / float(best) : 0}});
}

}  // namespace

// --- Putting it up

void SingleHikeBehavior::SetAlpaca(Object& original) {
    if (spawnedAlpaca) return;
    m_walker = &Object::Make("Walker", &object());
    Object& figure = original.Copy(m_walker.Get());
    spawnedAlpaca = figure.GetInChildren<AlpacaModel>(true);
    spawnedAlpaca->SetEnabled(false);  // nobody but this hike moves her
    for (const auto& set : spawnedAlpaca->AlpacaModelSet) set->LayerOffsetOverride = HikeScenery::WalkerOrder;
    CharacterModel::Face(figure, {1, 0, 0});
    m_walker->SetActive(false);
}

void SingleHikeBehavior::Build() {
    m_map = HikeMapFile::Read(bundles::Text(m_way).value_or(""));
    for (const auto& problem : m_map.problems)
        log::Error(m_way + ":" + std::to_string(problem.line) + ": " + problem.text);
    m_scenery.Build(object(), m_map);
    m_walker->SetParent(&m_scenery.Ground(), false);
    m_finds.resize(m_map.path.hikeWaypoints.size());
    AddButtons();
    for (const auto& [sprite, place] : m_map.friends) {
        Object& one = Object::Make(sprite, &m_scenery.Ground());
        auto& picture = one.Add<SpriteRenderer>();
        picture.SetSprite(sprite);
        picture.Order = HikeScenery::WalkerOrder - 1;
        m_friends.push_back(&one);
    }
}

void SingleHikeBehavior::AddButtons() {
    const auto& path = m_map.path;
    StartToken = &Template("panels/HikeStart").Copy(&m_scenery.Ground());
    StartToken->SetPosition(HikeScenery::At(path.Start));
    StartCollider = StartToken->GetInChildren<BoxCollider>(true);
    Tween::MoveY(*StartToken->Find("Arrow"), 0.12f, 0.5f).Relative().Ease(Ease::InOutSine).LoopForthAndBack();

    Object& sheet = m_scenery.Buttons().object();
    const auto hang = [&](const char* layout, Vec2 place) -> Object& {
        Object& thing = Template(layout).Copy(&sheet);
        thing.Get<Rect>()->SetPosition(HikeScenery::OnSheet(place));
        return thing;
    };
    for (int i = 0; i < int(path.hikeWaypoints.size()); ++i) {
        const auto& place = path.hikeWaypoints[std::size_t(i)];
        if (place.LockedIndex <= i) continue;
        const auto& before = path.hikeWaypoints[std::size_t(place.InConnection[0].HikeWaypointID)];
        Object& fork = hang("panels/HikeSwitch", before.Place + BelowTheFork);
        fork.SetName("Fork" + std::to_string(i));
        m_switches.push_back(fork.Get<WaypointSwitchButton>());
        m_switches.back()->Init(*this, i, place.LockedIndex);
    }
    ClaimAllBtn = &hang("panels/HikeClaimAll", path.hikeWaypoints.back().Place + OverTheGoal);
    ClaimAllBtn->Get<Button>()->OnClick.Add([this] { AskToPick(m_map.path.LastWaypoint()); });

    Object& timer = Template("panels/HikeTimer").Copy(m_walker.Get());
    m_overlayTimer = timer.Get<HikeOverlayTimer>();
    m_overlayTimer->init(path.HikeIndex);
}

HikeSaveElement& SingleHikeBehavior::Record() const {
    return HikeMapBehavior::Instance->GetHikeSaveElement(m_map.path.HikeIndex);
}

void SingleHikeBehavior::InitHike(MapCamera& hikeCamera) {
    if (m_finds.empty()) Build();
    m_hikeCamera = &hikeCamera;
    hikeCamera.SetRange(0, HikeScenery::LastCamera(m_map));
    hikeCamera.SetX(0);
    for (const auto& sheet : object().GetAllInChildren<Canvas>(true)) sheet->SetCamera(&hikeCamera.Eye());
    FreePins();
    CheckCompleted = false;

    auto& record = Record();
    hikedAlpaca = record.IsOn() ? Cast<Alpaca>(Inventory::Instance().GetItemByID(record.AID)) : nullptr;
    if (!hikedAlpaca && record.IsOn()) record.End();  // she is no more
    const auto leadsHome = [&] {
        const auto& way = HikeRoute::Along(m_map.path, record.CLS).currentAllowedPath;
        return !way.empty() && way.back() == m_map.path.LastWaypoint();
    };
    if (!hikedAlpaca || record.CLS.empty() || !leadsHome()) record.CLS = m_map.path.StandardLockedSet;

    ShowIdle(!hikedAlpaca);
    if (hikedAlpaca) SetRunningHike();
    setupRewardButtons();
    ChangedWalkState = Walk::Unknown;
    AdaptedPath();
    if (hikedAlpaca) checkRunningHike();
    ShowWalker();
    m_overlayTimer->UpdateTimer();
    LateFrame();
}

void SingleHikeBehavior::ShowWalker() {
    if (m_hikeCamera && hikedAlpaca)
        m_hikeCamera->SetX(HikeScenery::CameraAt(m_route.GetPosOfPathbyPercentage(GetPercentage()).x));
}

void SingleHikeBehavior::ShowIdle(bool isIdle) {
    m_walker->SetActive(!isIdle);
    for (const auto& one : m_friends) one->SetActive(!isIdle);
    StartToken->SetActive(isIdle);
    if (isIdle) ClaimAllBtn->SetActive(false);
}

void SingleHikeBehavior::SetRunningHike() {
    ShowIdle(false);
    const auto view = hikedAlpaca->GetCustomView();
    if (!view) return;
    spawnedAlpaca->SetStatsToMaterial(view->GetFullLook(), hikedAlpaca, false);
    if (const auto shadow = spawnedAlpaca->BlobShadow()) shadow->Order = HikeScenery::WalkerOrder - 2;
    constexpr float OverTheHat = 0.32f;
    auto& figure = *spawnedAlpaca->GetModelSet().Figure;
    const float height = figure.Bounds().max().y * glm::length(Vec3(figure.object().WorldMatrix()[1])) /
                         glm::length(Vec3(m_walker->WorldMatrix()[1]));
    m_overlayTimer->object().SetPosition({0, height + OverTheHat, 0});
}

// --- Setting out

float SingleHikeBehavior::GetHikeTimeInSec() const {
    const auto& path = m_map.path;
    return path.HikeTimeOverride != 0 ? path.HikeTimeOverride
                                      : GamedataHandler::GetHikeInitInfoData(uint(path.HikeIndex)).DurationHours * 3600;
}

float SingleHikeBehavior::GetPercentage() const { return Record().Percentage(HikeMapBehavior::Now()); }

void SingleHikeBehavior::StartHike(const Shared<Alpaca>& alpaca) {
    if (hikedAlpaca || alpaca->Owner() != InventoryOwner::Me || alpaca->IsBusy(true, true)) return;
    hikedAlpaca = alpaca;
    TellStart(m_map.path.HikeIndex, *alpaca);
    alpaca->ChangeOwner(InventoryOwner::Hikeing, true);
    DynamicManager::Instance->RemoveAlpacaFromFarm(alpaca->UniqueID);
    Record().Begin(alpaca->UniqueID, HikeMapBehavior::Now(), GetHikeTimeInSec());
    HikeMapBehavior::Instance->SaveHike();
    ChangedWalkState = Walk::Unknown;
    SetRunningHike();
    m_overlayTimer->UpdateTimer();
}

// --- The way

void SingleHikeBehavior::AdaptedPath() {
    auto& record = Record();
    m_route = HikeRoute::Along(m_map.path, record.CLS);
    m_scenery.ShowRoute(m_route, m_map);
    record.CRP = hike_rewards::RewardingPercentage(m_map.path, record, m_route);
    ScaleButtons();
}

bool SingleHikeBehavior::SwitchIndex(int switchingIndex, int switchingIndex2, bool clickDirectlyOnPath) {
    const auto walked = hikedAlpaca ? std::optional(GetPercentage()) : std::nullopt;
    if (!tundrel::SwitchIndex(m_map.path, Record().CLS, switchingIndex, switchingIndex2, clickDirectlyOnPath, walked))
        return false;
    AdaptedPath();
    HikeMapBehavior::Instance->SaveHike();
    return true;
}

void SingleHikeBehavior::HandleTap() {
    const auto& pointer = input::GetPointer();
    if (!pointer.isUp || pointer.hasMoved || pointer.beganOverUi || pointer.wasCancelled ||
        RaycastHandler::HasUIHit(true))
        return;
    const Ray ray = m_hikeCamera->Eye().ScreenRay(pointer.position);
    if (!hikedAlpaca && StartCollider->Hit(ray)) return HikeMapBehavior::Instance->OpenAlpacaSelection(*this);
    for (const auto& [waypoint, collider] : m_scenery.Forks()) {
        const auto& place = m_map.path.hikeWaypoints[std::size_t(waypoint)];
        if (hikedAlpaca && place.StartTrackPercentage < GetPercentage()) continue;
        if (collider->Hit(ray)) return void(SwitchIndex(waypoint, place.LockedIndex, true));
    }
}

// --- She walks

void SingleHikeBehavior::ShowWay(bool on) {
    m_scenery.Ground().SetActive(on);
    if (on && hikedAlpaca) PlaceWalker(GetPercentage());
}

void SingleHikeBehavior::Frame() {
    if (!m_hikeCamera || !m_scenery.Ground().IsActiveSelf()) return;
    HandleTap();
    if (hikedAlpaca) checkRunningHike();
}

void SingleHikeBehavior::LateFrame() {
    if (!m_hikeCamera) return;
    m_scenery.MoveLayers(m_hikeCamera->object().Position().x);
    m_scenery.MoveAir(clock::Now());
}

void SingleHikeBehavior::checkRunningHike() {
    const float walked = GetPercentage();
    const auto state = walked == 1 ? Walk::Arrived : Walk::Walking;
    PlaceWalker(walked);
    if (std::exchange(ChangedWalkState, state) != state) {
        const bool hasArrived = state == Walk::Arrived;
        ClaimAllBtn->SetActive(hasArrived);
        spawnedAlpaca->SetAnimationMoveSpeed(hasArrived ? 0 : 1);
        if (const auto animator = spawnedAlpaca->Animator()) animator->SetBool("IsOnStage", hasArrived);
    }
    for (const auto& button : m_switches)
        button->SetTooLate(m_map.path.hikeWaypoints[std::size_t(button->Waypoint())].StartTrackPercentage < walked);
    CheckRewards();
}

/// Her friends hop along behind her.
void SingleHikeBehavior::PlaceWalker(float walked) {
    const Vec2 here = m_route.GetPosOfPathbyPercentage(walked) + Vec2(0, BesideTheStones);
    m_walker->SetPosition(HikeScenery::At(here));
    const bool hops = walked < 1;
    for (std::size_t i = 0; i < m_friends.size(); ++i) {
        const Vec2 place = m_map.friends[i].place;
        const bool flies = place.y < 0;
        const float time = float(clock::Now());
        const float hop = flies ? 4 * std::sin(time) : hops ? -5 * std::abs(std::sin(time * 5)) : 0;
        const float ground = flies ? here.y : m_route.HeightAt(here.x + place.x) + BesideTheStones;
        m_friends[i]->SetPosition(HikeScenery::At({here.x + place.x, ground + place.y + hop}));
    }
}

// --- Back on the farm

void SingleHikeBehavior::ClaimAllRestRewards() {
    if (!hikedAlpaca || GetPercentage() != 1) return;
    const auto rewards = CollectAll();
    const auto alpaca = std::exchange(hikedAlpaca, nullptr);
    Record().End();  // nothing is handed out twice, whatever comes now
    CheckCompleted = false;
    Bus::TriggerEventWithID(EventName::ClaimableHikeState, Claimed);
    auto& jobs = *ProcessManager::Instance;
    jobs.Start(jobs.delayedSpawn(0, alpaca));
    ProgressManager::Instance->ChangeValue(FilterCategory::Amount, "FHK", 1);
    Report("hike_ended", {{"hike_id", m_map.path.HikeIndex}});

    hike_rewards::RerollRewardTrack(m_map.path, Record());
    ShowIdle(true);
    setupRewardButtons();
    ChangedWalkState = Walk::Unknown;
    AdaptedPath();
    HikeMapBehavior::Instance->SaveHike();
    for (const auto& button : m_switches) button->SetTooLate(false);
    m_hikeCamera->SetX(0);
    ShowRewards(rewards);
}

// --- Forks

void WaypointSwitchButton::Init(SingleHikeBehavior& hike, int a, int b) {
    hikeBehavior = &hike;
    SwitchingIndex = a;
    SwitchingIndex2 = b;
}

void WaypointSwitchButton::SetTooLate(bool on) {
    const auto button = object().Get<Button>();
    if (button->IsNotYet() != on) button->SetNotYet(on);
}

void WaypointSwitchButton::SwitchWay() {
    if (!hikeBehavior->SwitchIndex(SwitchingIndex, SwitchingIndex2, false)) Tween::Shake(object(), {6, 0, 0}, 0.3f);
}

}  // namespace tundrel
