#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

/// Fingers, mouse and keys, as the running frame sees them. Positions are pixels from the lower left corner.
/// Everything here keeps its value for one whole frame.
namespace engine::input {

struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended };
    int finger = 0;  ///< the mouse is finger 0
    Vec2 position{0};
    Phase phase = Phase::Began;
    bool cancelled = false;  ///< ended because the system took it away: neither a tap nor a drop
};

/// The first finger on the screen.
struct Pointer {
    Vec2 position{0};
    Vec2 pressPosition{0};  ///< where it went down
    int finger = -1;
    bool isDown = false;        ///< went down in this frame
    bool isHeld = false;        ///< on the screen, also when it rests; not in the frames of down and up
    bool isUp = false;          ///< was lifted in this frame
    bool hasMoved = false;      ///< left the place where it went down; still true in the frame of up
    bool isChanged = false;     ///< two fingers, or another finger than the last one
    bool beganOverUi = false;   ///< went down on an element; still true in the frame of up
    bool wasCancelled = false;  ///< this up is no tap and no drop
};

const Pointer& GetPointer();
std::span<const Touch> Touches();
/// Where the mouse is while no finger and no button is down.
std::optional<Vec2> Hover();
float Pinch();  ///< pixels two fingers moved apart in this frame; a step of the wheel counts 20
float Wheel();

/// How far a pointer may wander and still tap, in pixels of this screen.
float TapRadius();
/// Other distances that fingers travel are multiplied with it; 1 is 160 pixels an inch.
float PixelDensity();
void SetPixelDensity(float density);

/// Keys by their English name ("Escape", "F1"). Players have none: for makers and for the back button of phones.
/// Ctrl with C, X and V are "Copy", "Cut" and "Paste".
bool WasPressed(std::string_view key);
/// What the keyboard did in this frame, in its order: a key by its name, or letters in UTF-8. A slow frame has many.
/// Who writes takes them, and nobody writes them twice.
struct Stroke {
    std::string key, letters;
};
std::vector<Stroke> TakeStrokes();
/// An element wants text: the application shows the phone's keyboard meanwhile.
bool WantsText();
void SetWantsText(bool on);

/// What was copied last, here or in another program.
std::string Clipboard();
void SetClipboard(const std::string& text);

// The window, a script or a test tells what fingers and keys do; it counts from the next frame on.
void TouchDown(int finger, Vec2 position);
void TouchMove(int finger, Vec2 position);
void TouchUp(int finger, Vec2 position);
void TouchCancel(int finger);
void MouseHover(Vec2 position);  ///< the mouse moves with no button held; fingers never do
void TurnWheel(float steps);
void PressKey(const std::string& key);
void RepeatKey(const std::string& key);  ///< it is still held: who writes goes on, but nobody has pressed it again
void TypeText(const std::string& text);

/// Begins the frame's input. The application calls it after the clock and before ui::HandlePointer.
void BeginFrame();
void SetBeganOverUi(int finger, bool on);  ///< told by the elements at each press
void Reset();

}  // namespace engine::input
