#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/render/camera.h"
#include "scenes/glide.h"
#include "scenes/view_blend.h"

namespace tundrel {

class Alpaca;
class EventArgs;
class Spawnable;
class Worker;

/// The farm seen by the player: one finger drags it, two zoom it, and the game leads the view where something happens.
/// The camera looks along z, so its z is its zoom.
class CameraBehavior : public engine::Component {
public:
    static constexpr float BORDER_PAN_SPEED_MODIFIER = 0.25f, MIN_CAM_Z = -4, MAX_CAM_Z = -16, HARD_BOUND_Z_MAX = -25,
                           HARD_BOUND_Z_MIN = -1, WORLD_POSITION_PROJECTION_DEPHT = 5, DefaultBlendTime = 0.5f;

    static inline bool AllowPanning = true;  // false while a character is dragged: then the edges of the screen pan

    engine::Camera& MainCamera() const;
    engine::Vec3 Position() const { return m_active->object().WorldPosition(); }  ///< also while it is led there
    bool isZDirty();                  ///< the zoom has changed since this was last asked
    float GetZoomPercentage() const;  ///< 0 nearest, 1 farthest
    /// Where the ray through a point of the screen meets the plane of that depth.
    static engine::Vec3 getWorldPosition(engine::Vec2 screenPoint, float depth);

    /// A point of the screen as a place of the interface, at that z.
    static engine::Vec3 transformUIToWorldPoint(engine::Vec2 uiPoint, float z);

    void blendCamera(engine::Vec3 target, float seconds, std::function<void()> callback);
    void blendCamera(engine::Vec3 target, std::function<void()> callback) {
        blendCamera(target, DefaultBlendTime, std::move(callback));
    }
    /// Shows a place while panels are open, who hide these shares of the screen at the right and below. Then the view
    /// goes back, unless somebody has led it elsewhere.
    void Visit(engine::Vec3 place, engine::Vec2 hidden = {0, 0});
    /// On that visit: called when the screen has got another shape, because a window was dragged or a phone turned.
    void OnNewShape(std::function<void()> visitAgain) { m_visitAgain = std::move(visitAgain); }
    /// On that visit: somebody who walks about stays in the picture, so far right of its middle and between these
    /// places.
    void StayWith(engine::Object& somebody, float beside, float left, float right);
    /// The visit doesn't end with its panels yet: what happens in the middle of the screen is to be seen from near by.
    void StayAfterVisit(engine::Vec2 place, float seconds);
    /// A paper hides this share of the screen's height below: what reaches down to that height rises above it.
    void RiseAbovePaper(float lowest, float share);
    void PaperIsGone();  ///< the view goes back, unless it has been led elsewhere
    /// Once for each time that a finger has pushed the view and it lies still again; never for who zooms himself.
    bool HasComeToRest();
    void TriggerIntroAnimation();
    void ZoomRelease();
    void setToInitialPosition();
    void LockInterAction() { m_lockInteraction = true; }
    void UnLockInterAction() { m_lockInteraction = false; }
    void calculateCameraColliderBounds();
    void zoomToWorker(const engine::Shared<Worker>& worker);
    void zoomToAlpaca(const engine::Shared<Alpaca>& alpaca);

    /// What the player may see: right, left, top, bottom.
    struct Bounds {
        float right = 40, left = -40, top = 30, bottom = -10;
    };
    Bounds CameraBounds;

    // The rules of the view, without a scene
    static float HalfTangent(float fieldOfView);  ///< half the height that is seen, for each unit of the way there
    static engine::Vec3 Corrected(engine::Vec3 position, const Bounds& bounds, float fieldOfView, float aspect);
    static engine::Vec3 Framing(std::vector<engine::Vec3> points, float fieldOfView, float aspect,
                                engine::Vec3 forward);

private:
    void Created() override;
    void Frame() override;
    void SetPosition(engine::Vec3 position) { m_active->object().SetWorldPosition(position); }
    void BorderPan();
    void CheckDragZoom();
    void FollowScreen();
    void FollowCompany();
    void EndVisit(int isFarmFree);
    void GoBack();
    engine::Routine Stay(engine::Vec2 place, float seconds);
    void OnBlendToPosition(const EventArgs& args);
    void OnZoomToAlpaca(const EventArgs& args);
    void OnZoomToHuman(const EventArgs& args);
    void ZoomTo(const Spawnable& character, bool isOnHike);
    engine::Routine blendSequence(engine::Vec3 target, float seconds, std::function<void()> callback);
    engine::Routine ZoomWhileDragging();

    engine::Ref<ViewPoint> m_vCam, m_vCam02, m_active;
    engine::Ref<ViewBlend> m_blend;
    mutable engine::Ref<engine::Camera> m_camera;
    engine::Ref<engine::Object> m_boundsBox;  // its scale is the size
    engine::Vec3 m_initialCamPos{10, 3, -11};
    engine::Vec3 m_cameraOriginPos{0};
    std::optional<engine::Vec3> m_beforeVisit;
    float m_oldCameraZPosition = 0;
    engine::Vec2 m_hiddenOnVisit{0};
    std::function<void()> m_visitAgain;
    float m_aspect = 0;
    bool m_hasNewShape = false;
    struct {
        engine::Ref<engine::Object> body;
        float beside, left, right;
    } m_company{};
    std::optional<engine::Vec3> m_beforePaper;
    engine::Vec3 m_abovePaper{0};
    Glide m_glide;
    float m_still = 0;  // seconds
    bool m_wasPushed = false, m_hasOwnZoom = false;
    bool m_lockInteraction = false;
    bool m_wasLed = false;  // by somebody who may look farther than the player
    engine::RoutineHandle m_dragZoom, m_stay;

    BOOST_DESCRIBE_CLASS(CameraBehavior, (), (), (), (m_vCam, m_vCam02, m_boundsBox, m_initialCamPos))
};

/// The fixed view of a trading match; wide screens see it from nearer by.
class CameraTradingBehavior : public engine::Component {
public:
    engine::Vec3 PositionFor(float aspect) const;

private:
    void Created() override { m_tradingCam = engine::Camera::Main(); }
    void Frame() override;

    engine::Ref<engine::Camera> m_tradingCam;
    engine::Vec3 m_camPos_4_3{0, 7, -22}, m_camPos_16_9{0, 5.3f, -16.7f}, m_camPos_21_9{0, 5, -15.6f};

    BOOST_DESCRIBE_CLASS(CameraTradingBehavior, (), (), (), (m_camPos_4_3, m_camPos_16_9, m_camPos_21_9))
};

}  // namespace tundrel
