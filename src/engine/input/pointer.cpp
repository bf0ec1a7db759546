/*
 * Collects input events and turns them into a picture that holds for one frame. The event
 * functions for touches, keys, text and wheel only queue into a single static State; BeginFrame
 * moves the queues on, steps each finger's phase and then derives the pointer and the pinch from
 * the fingers. Readers get these results until the next BeginFrame, apart from what the Take
 * functions remove. Hover, pixel density and clipboard skip the queue and change at once.
 */
#include "engine/input/pointer.h"

#include <SDL.h>

#include <algorithm>
#include <memory>

#include "engine/input/keys.h"
#include "engine/scene/world.h"

namespace engine::input {
namespace {

constexpr float PixelsPerWheelStep = 20;
constexpr float TapRadiusAtNormalDensity = 12;

struct Happening {
    enum class Kind { Down, Move, Up, Cancel } kind;
    int finger;
    Vec2 position;
};

struct Finger {
    Touch touch;
    Vec2 pressPosition{0};
    Vec2 before{0};  // where it was in the last frame
    bool hasMoved = false;
    bool beganOverUi = false;
};

struct State {
    // `waiting` keeps the order of arrival. `later` is used only inside BeginFrame and is a field
    // so that its memory is reused.
    std::vector<Happening> waiting, later;
    std::vector<Finger> fingers;
    std::vector<Touch> touches;
    Pointer pointer;
    // -1 matches no finger, so the next one to lead counts as changed.
    int lastFinger = -1;
    std::optional<Vec2> hover;
    float pinch = 0;
    float wheel = 0, waitingWheel = 0;
    std::vector<std::string> keys, waitingKeys;
    std::vector<Stroke> strokes, waitingStrokes;
    bool wantsText = false;
    std::string clipboard;  // without a window
    float density = 1;
};

// Reset is registered once, at the first use of the state. Since Reset calls Now itself, it must
// not run before this first call has finished.
State& Now() {
    static State state;
    static const world::OnReset onReset(Reset);
    return state;
}

// The result points into the vector, so it is void once a finger is added or erased.
Finger* FindFinger(State& state, int id) {
    const auto found = std::ranges::find_if(state.fingers, [id](const Finger& f) { return f.touch.finger == id; });
    return found == state.fingers.end() ? nullptr : &*found;
}

/// False: the finger has already done as much as one frame can show.
bool Apply(State& state, const Happening& what) {
    Finger* finger = FindFinger(state, what.finger);
    if (what.kind == Happening::Kind::Down) {
        // If the finger was lifted in this same frame, the new press has to wait until BeginFrame
        // has removed the old entry.
        if (finger) return finger->touch.phase != Touch::Phase::Ended;  // a second "down" of a held finger is noise
        state.fingers.push_back({.touch = {.finger = what.finger, .position = what.position},
                                 .pressPosition = what.position,
                                 .before = what.position});
        return true;
    }
    // Events of an unknown finger, such as an "up" after a Reset, count as done and vanish.
    if (!finger) return true;
    Touch& touch = finger->touch;
    // A press or a lift must be seen for a full frame. Moves don't block: after a press, two moves
    // and an "up" that waited are all applied in the next frame, which then shows Ended at the
    // last position.
    if (touch.phase == Touch::Phase::Began || touch.phase == Touch::Phase::Ended) return false;
    // A cancel carries no position, so the last known one stays.
    if (what.kind != Happening::Kind::Cancel) touch.position = what.position;
    // Never set back while the finger is down: returning to the start does not make it a tap
    // again. At density 2 the limit is 24 pixels.
    if (glm::distance(touch.position, finger->pressPosition) > TapRadius()) finger->hasMoved = true;
    touch.phase = what.kind == Happening::Kind::Move ? Touch::Phase::Moved : Touch::Phase::Ended;
    touch.cancelled = what.kind == Happening::Kind::Cancel;
    return true;
}

void ReadPointer(State& state) {
    const Pointer before = state.pointer;
    Pointer& pointer = state.pointer;
    if (state.fingers.empty()) {
        pointer = {.position = before.position, .pressPosition = before.pressPosition};
        return;
    }
    // When the first finger is gone, the next one moves up in the middle of its touch, so the
    // pointer can be held without ever having been down.
    const Finger& first = state.fingers.front();
    const auto phase = first.touch.phase;
    pointer = {.position = first.touch.position,
               .pressPosition = first.pressPosition,
               .finger = first.touch.finger,
               .isDown = phase == Touch::Phase::Began,
               .isHeld = phase == Touch::Phase::Moved || phase == Touch::Phase::Stationary,
               .isUp = phase == Touch::Phase::Ended,
               .hasMoved = first.hasMoved,
               .isChanged = state.fingers.size() == 2 || state.lastFinger != first.touch.finger,
               .beganOverUi = first.beganOverUi,
               .wasCancelled = first.touch.cancelled};
    // With more than two fingers the leader is forgotten, and the next frame with a finger reports
    // a change. Frames without fingers return early and keep it, so pressing the same finger again
    // is no change.
    state.lastFinger = state.fingers.size() > 2 ? -1 : first.touch.finger;
}

void ReadPinch(State& state) {
    state.pinch = state.wheel * PixelsPerWheelStep;
    if (state.fingers.size() != 2) return;
    const Finger &a = state.fingers[0], &b = state.fingers[1];
    // A finger that has just landed has `before` equal to its position, so it causes no jump.
    // Moving from 100 to 130 pixels apart adds 30.
    state.pinch += glm::distance(a.touch.position, b.touch.position) - glm::distance(a.before, b.before);
}

}  // namespace

const Pointer& GetPointer() { return Now().pointer; }
std::span<const Touch> Touches() { return Now().touches; }
// A lifted finger stays in the list for the frame of its "up", so there is no hover until the
// frame after.
std::optional<Vec2> Hover() { return Now().fingers.empty() ? Now().hover : std::nullopt; }
float Pinch() { return Now().pinch; }
float Wheel() { return Now().wheel; }

float TapRadius() { return TapRadiusAtNormalDensity * Now().density; }
float PixelDensity() { return Now().density; }
void SetPixelDensity(float density) { Now().density = density; }

bool WasPressed(std::string_view key) { return std::ranges::find(Now().keys, key) != Now().keys.end(); }
void TakeKey(std::string_view key) { std::erase(Now().keys, key); }
// Only the wheel's share is taken out and the fingers' part remains: a pinch of 70 with 2 steps
// becomes 30. A second call subtracts nothing.
void TakeWheel() { Now().pinch -= std::exchange(Now().wheel, 0) * PixelsPerWheelStep; }
std::vector<Stroke> TakeStrokes() { return std::exchange(Now().strokes, {}); }
bool WantsText() { return Now().wantsText; }
void SetWantsText(bool on) { Now().wantsText = on; }

std::string Clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return Now().clipboard;
    // The text belongs to the caller and has to be released with SDL_free.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void SetClipboard(const std::string& text) {
    Now().clipboard = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

void TouchDown(int finger, Vec2 position) { Now().waiting.push_back({Happening::Kind::Down, finger, position}); }
void TouchMove(int finger, Vec2 position) { Now().waiting.push_back({Happening::Kind::Move, finger, position}); }
void TouchUp(int finger, Vec2 position) { Now().waiting.push_back({Happening::Kind::Up, finger, position}); }
void TouchCancel(int finger) { Now().waiting.push_back({Happening::Kind::Cancel, finger, {}}); }
void MouseHover(Vec2 position) { Now().hover = position; }
void TurnWheel(float steps) { Now().waitingWheel += steps; }
void PressKey(const std::string& key) {
    Now().waitingKeys.push_back(key);
    RepeatKey(key);
}
void RepeatKey(const std::string& key) { Now().waitingStrokes.push_back({key, {}}); }
void TypeText(const std::string& text) { Now().waitingStrokes.push_back({{}, text}); }

void BeginFrame() {
    State& state = Now();
    // This comes first, so that Ended lasts one frame and the finger's number is free for a press
    // that waits.
    std::erase_if(state.fingers, [](const Finger& f) { return f.touch.phase == Touch::Phase::Ended; });
    for (Finger& finger : state.fingers) {
        finger.touch.phase = Touch::Phase::Stationary;
        finger.before = finger.touch.position;
    }

    // A finger shows one step a frame: what came faster waits, in order, so that no flag is missed.
    state.later.clear();
    for (const Happening& what : state.waiting) {
        // Once one event of a finger waits, its later ones must too, while other fingers go on.
        // Two quick taps that arrive together thus take four frames: down, up, down, up.
        const bool waits =
            std::ranges::any_of(state.later, [&](const Happening& l) { return l.finger == what.finger; });
        if (waits || !Apply(state, what)) state.later.push_back(what);
    }
    std::swap(state.waiting, state.later);

    state.touches.clear();
    for (const Finger& finger : state.fingers) state.touches.push_back(finger.touch);
    state.wheel = std::exchange(state.waitingWheel, 0);
    std::swap(state.keys, state.waitingKeys);
    state.waitingKeys.clear();
    state.strokes = std::exchange(state.waitingStrokes, {});
    ReadPointer(state);
    // Comes last because it needs both the new wheel value and the fingers' new positions.
    ReadPinch(state);
}

void SetBeganOverUi(int finger, bool on) {
    State& state = Now();
    if (Finger* found = FindFinger(state, finger)) found->beganOverUi = on;
    // The pointer is a copy made in BeginFrame, so it is changed as well to be right within this
    // frame; the finger carries the flag into the next ones.
    if (state.pointer.finger == finger) state.pointer.beganOverUi = on;
}

// This replaces the whole state: the density returns to 1 and has to be set again, and events
// still waiting are dropped.
void Reset() { Now() = {}; }

}  // namespace engine::input
