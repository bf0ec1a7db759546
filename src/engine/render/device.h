#pragma once

#include <functional>

#include "engine/render/picture.h"

struct SDL_Window;

namespace engine {
class DrawList;
}

/// The screen. All drawing calls are legal without one, they just draw nothing: models and rules run anyway.
namespace engine::device {

/// Call before the window is created: asks SDL for the right kind of context.
void PrepareWindow();
/// Draws into this window, or, without one, into a picture of the given size that nobody sees, also on a machine
/// without a display. False, with the reason in the log, when there is no OpenGL ES 3.
bool Open(SDL_Window* window);
bool Open(int width, int height);
void Close();
bool IsOpen();
/// The call opens a screen when something is drawn at once and there is none: once, and only if it comes to that.
void OpenWhenNeeded(std::function<void()> open);
/// Off where the screen was opened for such a thing alone: how panels leave is drawn for nobody.
void SetShown(bool on);
bool IsShown();
/// The system took the context away and gave a new, empty one. What bundles hold must be added again.
void Restore();

void Resize(int width, int height);  ///< in pixels
Vec2 Size();                         ///< in pixels; 1280 x 720 until somebody says otherwise

/// One whole frame: cameras by their depth, the overlay, then the interface-drawing pass.
void Draw();
/// On from the start. Frames that nobody watches draw only what others may show later: snapshots.
void SetWatched(bool on);
/// Who has one lies over all that cameras show on the screen: they rest.
class Cover {
public:
    Cover();
    ~Cover();
    Cover(const Cover&) = delete;
};
/// Asked again with each frame before the last cover goes. Until it is true the pictures below it are got ready, a page
/// with each frame, so that nothing halts.
bool IsReadyToUncover();
/// From now on what was drawn until now keeps its place: whoever hides it will soon show it again.
void KeepHidden(bool on);
void Present();  ///< what the last Draw left, unless the window shows it already
/// Draws the last frame once more, all of it: the window was covered, or somebody doubts that only the rest was alike.
void Redraw();
Picture Read();  ///< what the last Draw left on the screen

/// The list of the interface-drawing pass: pixels from the bottom left. Valid inside Component::DrawInterface.
DrawList& Interface();

/// How the last frame was drawn, for benchmarks and tests.
struct Counts {
    int calls = 0;  // draw calls; none where nothing changed
    int quads = 0;
    int uploads = 0;  // textures written
};
const Counts& LastFrame();

}  // namespace engine::device
