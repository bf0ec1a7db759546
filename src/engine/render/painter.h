#pragma once

#include <functional>
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/gl.h"

namespace engine {

class Camera;
class RenderTexture;
class Visual;

/// What a pass draws into.
struct Canvas2D {
    GLuint framebuffer = 0;
    Vec2 size{1};
    // Its alpha is free for shadows. It lies upside down, as windows do on most machines: so it only has to be copied.
    bool isScreen = true;

    int FirstRow(const Area& area) const { return isScreen ? int(size.y) - area.high : area.low; }
};

std::vector<Camera*>& Cameras();  ///< in the order of their birth
Canvas2D ScreenCanvas();
bool IsScreenCovered();  ///< see device::Cover
void TakeSnapshot();     ///< the next of those that wait
void ReadPixels(const Canvas2D& canvas, Picture& picture);

/// Turns lists into draw calls.
struct Painter {
    static std::vector<Visual*>& Visuals();  ///< in the order of their birth; gaps are none
    static void DrawInto(RenderTexture& texture, const Camera& camera);
    /// What the call draws of the screen, from this pixel on.
    static void DrawInto(RenderTexture& texture, Vec2 corner, const std::function<void(DrawList&)>& draw);
    /// What this camera, or without one the overlay, shows on the screen.
    static void GatherScreen(DrawList& list, const Camera* camera);
    static void BeginFrame();  ///< clocks of the effects, and what the last frame left behind
    /// Finds out what all cameras see, without drawing it.
    static void Look();
    static bool HasLooked();  ///< it is known for the last frame
    /// What the next picture shows for the first time goes up in one go: room for it is dear to make.
    static void UploadNew();
    /// Finds places for what the cameras below a cover will show. False while some are left for the next call.
    static bool Prepare();

    /// Something hardly to be seen, drawn as a figure's shadow on the screen.
    static void RehearseShadow(DrawList& list, const Box& area, const struct Paint& paint);

    static int KnownEffects();  ///< that the graphics side has learned: each takes longer than a frame should

    static void Forget();  ///< the context is gone, with all that was made in it

    static bool Ask(Visual& visual, DrawList& list);
    /// Makes an empty list for this view.
    static void Begin(DrawList& list, const Canvas2D& canvas, const Mat4* view, Vec2 corner = Vec2(0));
    static void Paint(const std::vector<Call>& calls, const std::vector<Quad>& quads, const Canvas2D& canvas);
    static Vec2 Time();  ///< for the effects: seconds of the game, and these over the time scale

private:
    static void Finish(RenderTexture& texture, DrawList& list, const Color& ground);
    static void GetReady(const Call& call, const Canvas2D& canvas);
    static void Gather(DrawList& list, const Camera& camera);
    static void GatherOverlay(DrawList& list);
};

}  // namespace engine
