#include "farm/scene/camera_behavior.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/calls.h"
#include "core/event_bus.h"
#include "core/loca_helper.h"
#include "core/tell_player.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/pointer.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/dynamic_manager.h"
#include "framework/ui_input_controller.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/worker.h"
#include "scenes/object_pooler.h"

namespace tundrel {

using namespace engine;

namespace {

const KnownType<CameraBehavior> known({.order = 20});
const KnownType<CameraTradingBehavior> knownTrading;

Vec3 UnderFinger() {
    return CameraBehavior::getWorldPosition(input::GetPointer().position,
                                            CameraBehavior::WORLD_POSITION_PROJECTION_DEPHT);
}

bool IsPressed() { return input::GetPointer().isDown || input::GetPointer().isHeld; }

/// Whoever leads the player waits for the view to arrive. When the farm is left on the way, he goes on all the same.
struct Arrival {
    std::function<void()> call;
    ~Arrival() {
        if (call && !world::IsTearingDown()) world::Post(std::move(call));
    }
};

}  // namespace

void CameraBehavior::Created() {
    static const world::OnReset onReset([] { AllowPanning = true; });
    m_active = m_vCam;
    m_vCam02->SetEnabled(false);
    m_blend = world::Find<ViewBlend>(true);
    Bus::StartListening(EventName::LockUI, this, &CameraBehavior::LockInterAction);
    Bus::StartListening(EventName::UnLockUI, this, &CameraBehavior::UnLockInterAction);
    Bus::StartListening(EventName::UpdateGridSize, this, &CameraBehavior::calculateCameraColliderBounds);
    Bus::StartListening(EventName::SetCameraToInitialPos, this, &CameraBehavior::setToInitialPosition);
    Bus::StartListeningGeneric(EventName::BlendToPosition, this, &CameraBehavior::OnBlendToPosition);
    Bus::StartListeningGeneric(EventName::ZoomToAlpaca, this, &CameraBehavior::OnZoomToAlpaca);
    Bus::StartListeningGeneric(EventName::ZoomToHuman, this, &CameraBehavior::OnZoomToHuman);
    Bus::StartIDListening(EventName::AnimateIngameUI, this, &CameraBehavior::EndVisit);
    if (m_boundsBox) calculateCameraColliderBounds();
    setToInitialPosition();
}

Camera& CameraBehavior::MainCamera() const {
    if (!m_camera) m_camera = Camera::Main();
    return *m_camera;
}

bool CameraBehavior::isZDirty() {
    const float z = MainCamera().object().WorldPosition().z;
    return std::exchange(m_oldCameraZPosition, z) != z;
}

float CameraBehavior::GetZoomPercentage() const {
    return (std::clamp(Position().z, MAX_CAM_Z, MIN_CAM_Z) - MIN_CAM_Z) / (MAX_CAM_Z - MIN_CAM_Z);
}

Vec3 CameraBehavior::getWorldPosition(Vec2 screenPoint, float depth) {
    return OnPlane(Camera::Main()->ScreenRay(screenPoint), depth).point;
}

Vec3 CameraBehavior::transformUIToWorldPoint(Vec2 uiPoint, float z) {
    return Vec3(Vec2(ObjectPooler::instance->uiCamera()->ScreenToWorld(uiPoint, 0)), z);
}

void CameraBehavior::Frame() {
    const auto& pointer = input::GetPointer();
    if (pointer.isDown || pointer.isChanged) m_cameraOriginPos = UnderFinger();
    FollowScreen();
    FollowCompany();
    m_wasLed |= UIInputControllerBehaviour::DisableCameraMovement;
    if (m_lockInteraction || pointer.beganOverUi || UIInputControllerBehaviour::DisableCameraMovement)
        return m_glide.Stop();

    if ((IsPressed() && pointer.hasMoved) || input::Pinch() != 0) m_beforeVisit.reset();
    Bounds seen = CameraBounds;
    if (m_beforeVisit) {
        const float height = 2 * std::abs(Position().z) * HalfTangent(MainCamera().FieldOfView);
        seen.right += m_hiddenOnVisit.x * height * MainCamera().Aspect();
        seen.bottom -= m_hiddenOnVisit.y * height;
        seen.top = std::numeric_limits<float>::max();  // sky stands over a low house, not earth below it
    }
    const auto allowed = [&](Vec3 place) {
        return Corrected(place, seen, MainCamera().FieldOfView, MainCamera().Aspect());
    };
    const auto within = [&, z = Position().z](Vec2 place) { return Vec2(allowed(Vec3(place, z))); };
    const bool isHeld = IsPressed() && input::Touches().size() == 1;
    m_hasOwnZoom |= input::Pinch() != 0;
    if (IsPressed()) m_wasPushed = AllowPanning && pointer.hasMoved, m_still = 0;
    if (isHeld && AllowPanning) {
        const Vec2 way = m_cameraOriginPos - UnderFinger();  // what was under the finger when it came stays there
        return SetPosition(Vec3(m_glide.Follow(Vec2(Position()), way, within), Position().z));
    }
    if (isHeld) BorderPan();
    if (const float pinch = input::Pinch(); pinch != 0) {
        Vec3 position = Position();
        const float farthest = std::min(float(MAX_CAM_Z), position.z);  // before the highest houses one begins beyond
        position.z = std::clamp(position.z + clock::Delta() * pinch, farthest, float(MIN_CAM_Z));
        SetPosition(position);
    }
    CheckDragZoom();
    if (!m_blend->HasSeen(*m_active)) return;  // led elsewhere in this frame: the bounds are still those of before
    Vec3 position = allowed(Position());
    position.z = std::clamp(position.z, HARD_BOUND_Z_MAX, HARD_BOUND_Z_MIN);
    if (std::exchange(m_wasLed, false) && glm::distance(position, Position()) > 0.1f) return blendCamera(position, {});
    if (isHeld || input::Pinch() != 0) m_glide.Stop();
    const Vec3 before = Position();
    SetPosition(isHeld ? position : Vec3(m_glide.SlideOn(Vec2(Position()), within), position.z));
    m_still = isHeld || before != Position() ? 0 : m_still + clock::Delta();
}

bool CameraBehavior::HasComeToRest() {
    constexpr float Moment = 0.25f;
    return m_still > Moment && std::exchange(m_wasPushed, false) && !m_hasOwnZoom && !m_beforeVisit;
}

/// Only towards an edge that the finger has sought: whoever is lifted beside one is not carried past it.
void CameraBehavior::BorderPan() {
    constexpr float Border = 0.1f, FramesPerSecond = 60;
    const auto& pointer = input::GetPointer();
    const Vec2 at = pointer.position / MainCamera().PixelSize(), moved = pointer.position - pointer.pressPosition;
    Vec2 way(0);
    for (int i = 0; i < 2; ++i) {
        if (at[i] < Border && moved[i] < 0) way[i] = -1;
        if (at[i] > 1 - Border && moved[i] > 0) way[i] = 1;
    }
    const float step = BORDER_PAN_SPEED_MODIFIER * FramesPerSecond * clock::UnscaledDelta();
    if (way != Vec2(0)) SetPosition(Position() + Vec3(glm::normalize(way) * step, 0));
}

float CameraBehavior::HalfTangent(float fieldOfView) { return std::tan(glm::radians(fieldOfView) / 2); }

Vec3 CameraBehavior::Corrected(Vec3 position, const Bounds& bounds, float fieldOfView, float aspect) {
    const float halfHeight = std::abs(position.z) * HalfTangent(fieldOfView), halfWidth = halfHeight * aspect;
    // Where not both edges fit, the left and the lower one win
    if (position.x + halfWidth > bounds.right) position.x = bounds.right - halfWidth;
    if (position.x - halfWidth < bounds.left) position.x = bounds.left + halfWidth;
    if (position.y + halfHeight > bounds.top) position.y = bounds.top - halfHeight;
    if (position.y - halfHeight < bounds.bottom) position.y = bounds.bottom + halfHeight;
    return position;
}

void CameraBehavior::ZoomRelease() {
    Vec3 position = Position();
    position.z = std::clamp(position.z, MAX_CAM_Z, MIN_CAM_Z);
    SetPosition(position);
}

void CameraBehavior::setToInitialPosition() { SetPosition(m_initialCamPos); }

void CameraBehavior::calculateCameraColliderBounds() {
    if (!m_boundsBox) return;
    const Vec3 center = m_boundsBox->WorldPosition(), half = m_boundsBox->Scale() * 0.5f;
    CameraBounds = {center.x + half.x, center.x - half.x, center.y + half.y, center.y - half.y - 4};
}

void CameraBehavior::CheckDragZoom() {
    const bool isDragging = IsPressed() && DynamicManager::Instance && DynamicManager::Instance->IsDragging();
    if (!isDragging)
        Stop(m_dragZoom);
    else if (!m_dragZoom.IsRunning() && Position().z > -6)
        m_dragZoom = Start(ZoomWhileDragging());
}

Routine CameraBehavior::ZoomWhileDragging() {
    const auto zoomTo = [this](float z) { blendCamera({Position().x, Position().y, z}, {}); };
    const Vec3 anchor = UnderFinger();
    constexpr std::pair<float, float> steps[] = {{1.5f, -8.0f}, {6.0f, -10.0f}, {12.0f, -16.0f}};  // way, zoom
    zoomTo(-6);
    for (const auto& [way, z] : steps) {
        co_await Until([=] { return !IsPressed() || glm::distance(Vec2(anchor), Vec2(UnderFinger())) > way; });
        if (!IsPressed()) co_return;
        zoomTo(z);
    }
    co_await Until([] { return !IsPressed(); });
}

void CameraBehavior::blendCamera(Vec3 target, float seconds, std::function<void()> callback) {
    constexpr float Nearest = -2;  // while it visits somebody
    m_glide.Stop();
    target.z = std::min(target.z, m_beforeVisit ? Nearest : MIN_CAM_Z);
    if (object().IsActive()) {
        Start(blendSequence(target, seconds, std::move(callback)));
    } else {
        const Arrival arrival{std::move(callback)};
        SetPosition(target);
        m_blend->Cut();
    }
}

Routine CameraBehavior::blendSequence(Vec3 target, float seconds, std::function<void()> callback) {
    Arrival arrival{std::move(callback)};
    m_blend->DefaultBlendTime = seconds;
    const auto other = m_active == m_vCam ? m_vCam02 : m_vCam;
    const auto next = m_blend->HasSeen(*m_active) ? other : m_active;  // else it was led twice in one frame
    next->object().SetWorldPosition(target);
    m_active->SetEnabled(false);
    next->SetEnabled(true);
    m_active = next;
    co_await NextFrame();
    co_await NextFrame();  // the blend is on its way now
    while (m_blend->IsBlending()) {
        const auto& pointer = input::GetPointer();
        if (pointer.isDown && !UIInputControllerBehaviour::DisableClickZoom) {
            arrival.call = nullptr;
            if (!pointer.beganOverUi) {  // who presses a button hasn't touched the farm
                SetPosition(m_blend->Place());
                m_blend->Cut();
                co_return;
            }
        }
        co_await NextFrame();
    }
    m_blend->DefaultBlendTime = DefaultBlendTime;
    if (const auto call = std::exchange(arrival.call, nullptr)) call();
}

void CameraBehavior::Visit(Vec3 place, Vec2 hidden) {
    Stop(m_stay);
    m_hiddenOnVisit = hidden;
    m_company = {};
    m_visitAgain = nullptr;
    if (!m_beforeVisit) m_beforeVisit = Position();
    blendCamera(place, {});
}

void CameraBehavior::StayWith(Object& somebody, float beside, float left, float right) {
    m_company = {&somebody, beside, left, right};
}

/// As soon as nobody drags at the window any more.
void CameraBehavior::FollowScreen() {
    const float aspect = MainCamera().Aspect(), before = std::exchange(m_aspect, aspect);
    if (aspect != before) {
        m_hasNewShape = before > 0;
    } else if (std::exchange(m_hasNewShape, false) && m_beforeVisit) {
        if (const auto visit = std::exchange(m_visitAgain, nullptr)) visit();
    }
}

void CameraBehavior::FollowCompany() {
    constexpr float Freedom = 0.6f, Haste = 2;  // so far he may walk before the view comes along
    if (!m_beforeVisit || !m_company.body) return;
    const float at = m_company.body->WorldPosition().x, middle = Position().x - m_company.beside;
    const float wanted = std::clamp(std::clamp(middle, at - Freedom, at + Freedom), m_company.left, m_company.right);
    SetPosition(Position() + Vec3((wanted - middle) * std::min(1.0f, Haste * clock::Delta()), 0, 0));
}

void CameraBehavior::EndVisit(int isFarmFree) {
    if (isFarmFree == 1 && !m_stay.IsRunning()) GoBack();
}

void CameraBehavior::GoBack() {
    if (m_beforeVisit)
        blendCamera(*std::exchange(m_beforeVisit, std::nullopt), {});
    else if (Position().z > MIN_CAM_Z)
        blendCamera(Position(), {});  // the player has moved on from a visit, and is still as near
}

void CameraBehavior::StayAfterVisit(Vec2 place, float seconds) {
    if (!m_beforeVisit) return;
    m_company = {};
    m_visitAgain = nullptr;
    Stop(m_stay);
    m_stay = Start(Stay(place, seconds));
}

Routine CameraBehavior::Stay(Vec2 place, float seconds) {
    blendCamera(Vec3(place, Position().z), {});
    co_await Seconds(seconds);
    GoBack();
}

void CameraBehavior::RiseAbovePaper(float lowest, float share) {
    constexpr float Air = 0.15f;
    const Vec3 eye = m_beforeVisit.value_or(Position());
    const float height = 2 * std::abs(eye.z) * HalfTangent(MainCamera().FieldOfView);
    const float hidden = share * height - (lowest - Air - (eye.y - height / 2));
    if (hidden <= 0 || UIInputControllerBehaviour::DisableClickZoom) return;
    m_beforePaper = eye;
    m_abovePaper = eye - Vec3(0, hidden, 0);
    if (m_beforeVisit)
        m_beforeVisit = m_abovePaper;  // it is on its way back
    else
        blendCamera(m_abovePaper, {});
}

void CameraBehavior::PaperIsGone() {
    const auto before = std::exchange(m_beforePaper, std::nullopt);
    if (!before || glm::distance(m_beforeVisit.value_or(Position()), m_abovePaper) > 0.01f) return;
    if (m_beforeVisit)
        m_beforeVisit = before;
    else
        blendCamera(*before, {});
}

void CameraBehavior::TriggerIntroAnimation() {
    SetPosition({10, 23, -12});
    m_blend->Cut();
    blendCamera({10, 3, -12}, 3.5f, {});
}

Vec3 CameraBehavior::Framing(std::vector<Vec3> points, float fieldOfView, float aspect, Vec3 forward) {
    const auto fit = [&] {
        Vec3 least = points.front(), most = points.front();
        for (const Vec3& point : points) least = glm::min(least, point), most = glm::max(most, point);
        const float width = most.x - least.x, height = most.y - least.y;
        const float tangent = 2 * HalfTangent(fieldOfView) * (width >= height ? aspect : 1);
        const float distance = std::max(width, height) * 1.4f / tangent;
        const Vec3 center((least.x + most.x) / 2, (least.y + most.y) / 2, 0);
        return center - forward * distance;
    };
    // Points in the depth are seen elsewhere on the front plane: the second fit counts with those places
    const Vec3 first = fit();
    for (Vec3& point : points) {
        const Vec2 sight(point.x - first.x, point.z - first.z);
        if (sight.y != 0) point.x -= point.z * sight.x / sight.y;
    }
    return fit();
}

void CameraBehavior::OnBlendToPosition(const EventArgs& args) {
    if (args.size() != 1 && args.size() != 2) return log::Error("DANGER ZONE - Invalid Event");
    const auto& points = args.Value<std::vector<Vec3>>(0);
    const float seconds = args[0].valueFloat == 0 ? DefaultBlendTime : args[0].valueFloat;
    const auto callback = args.size() == 2 ? args.Value<std::function<void()>>(1) : std::function<void()>();
    if (points.empty()) return;
    m_beforeVisit.reset();
    const auto& camera = MainCamera();
    Vec3 place = points.front();
    if (points.size() > 1) {
        place = Framing(points, camera.FieldOfView, camera.Aspect(), camera.Forward());
        // On a squarer screen the meadow would end above its lower edge
        place.y = std::max(place.y, CameraBounds.bottom + std::abs(place.z) * HalfTangent(camera.FieldOfView));
    }
    blendCamera(place, seconds, callback);
}

void CameraBehavior::OnZoomToAlpaca(const EventArgs& args) { zoomToAlpaca(args.Value<Shared<Alpaca>>(0)); }
void CameraBehavior::OnZoomToHuman(const EventArgs& args) { zoomToWorker(args.Value<Shared<Worker>>(0)); }

void CameraBehavior::zoomToAlpaca(const Shared<Alpaca>& alpaca) {
    ZoomTo(*alpaca, alpaca->Owner() == InventoryOwner::Hikeing);
}
void CameraBehavior::zoomToWorker(const Shared<Worker>& worker) { ZoomTo(*worker, false); }

void CameraBehavior::ZoomTo(const Spawnable& character, bool isOnHike) {
    const auto mesh = character.GetSpawnedMesh();
    if (!mesh) {
        Bus::TriggerEvent(EventName::ScreenCancel_Instant);
        const std::string text = LocaHelper::GetPhrase("OnAHike");
        if (isOnHike) TellInPanel(text, text);
        return;
    }
    Bus::TriggerEvent(EventName::ScreenCancel);
    LookAt(mesh->WorldPosition() + Vec3(0, 1, 0));
}

Vec3 CameraTradingBehavior::PositionFor(float aspect) const {
    constexpr float squarest = 1.3333334f, middle = 1.8777777f, widest = 2.3333333f;
    const auto share = [&](float from, float to) { return std::clamp((aspect - from) / (to - from), 0.0f, 1.0f); };
    return aspect <= middle ? glm::mix(m_camPos_4_3, m_camPos_16_9, share(squarest, middle))
                            : glm::mix(m_camPos_16_9, m_camPos_21_9, share(middle, widest));
}

void CameraTradingBehavior::Frame() {
    if (!m_tradingCam) m_tradingCam = Camera::Main();
    if (m_tradingCam) m_tradingCam->object().SetWorldPosition(PositionFor(m_tradingCam->Aspect()));
}

}  // namespace tundrel
