#include "engine/app/window.h"

#include <SDL.h>

#include <array>
#include <chrono>
#include <memory>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/app/loop.h"
#include "engine/app/scenes.h"
#include "engine/app/system.h"
#include "engine/assets/bundles.h"
#include "engine/audio/channel.h"
#include "engine/input/pointer.h"
#include "engine/render/device.h"
#include "engine/render/rehearsal.h"
#include "engine/render/sprite_source.h"
#include "engine/scene/world.h"
#include "engine/ui/events.h"
#include "engine/ui/rect.h"

namespace engine::app {
namespace {

constexpr auto ShortestFrame = std::chrono::nanoseconds(std::chrono::seconds(1)) / 60;

class Window {
public:
    Window(const std::string& title, int width, int height) {
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is a finger, and the mouse is the mouse
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        if (SDL_Init(SDL_INIT_VIDEO) != 0) Fail("No screen: ");
        if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
            throw std::runtime_error("No screen: nobody would see the game. It can play without one, see --help");
        device::PrepareWindow();
        m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                    SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (!m_window) Fail("No window: ");
        if (!device::Open(m_window)) Fail("Nothing can draw in the window: ");
        SDL_GL_SetSwapInterval(0);
        TakeSize();
        SDL_AddEventWatch(HearSystem, this);
    }

    ~Window() {
        SDL_DelEventWatch(HearSystem, this);
        device::Close();
        SDL_DestroyWindow(m_window);
        SDL_Quit();
    }

    /// Waits for the next event while the player is away: a resting game costs nothing.
    void ReadEvents() {
        SDL_Event event;
        if (m_isAway && SDL_WaitEvent(&event)) Handle(event);
        while (SDL_PollEvent(&event)) Handle(event);
    }

    bool IsAway() const { return m_isAway; }

    /// Beside the title, and where the system lists what runs.
    void SetIcon(const std::string& sprite) {
        auto picture = sprites::Pixels(sprite);
        if (!picture) return;
        const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> icon(
            SDL_CreateRGBSurfaceWithFormatFrom(picture->pixels.data(), picture->width, picture->height, 32,
                                               4 * picture->width, SDL_PIXELFORMAT_RGBA32),
            SDL_FreeSurface);
        if (icon) SDL_SetWindowIcon(m_window, icon.get());
    }

    /// Phones show their keyboard while somebody writes, and move the field out of its way.
    void ShowKeyboard(bool on) {
        const bool isShown = SDL_IsTextInputActive();
        if (std::exchange(m_wantsText, on) && on && !isShown) {  // the player has put it away: he is done
            m_wantsText = false;
            return ui::SetFocus(nullptr);
        }
        if (on == isShown) return;
        if (!on) return SDL_StopTextInput();
        const auto writer = ui::Focus();
        if (const auto field = writer ? writer->object().Get<Rect>() : nullptr) {
            const Vec2 low = field->ToScreen(field->Local().min), high = field->ToScreen(field->Local().max());
            const Vec2 corner = Vec2(low.x, m_pixels.y - high.y) / m_density, size = (high - low) / m_density;
            const SDL_Rect place{int(corner.x), int(corner.y), int(size.x), int(size.y)};
            SDL_SetTextInputRect(&place);
        }
        SDL_StartTextInput();
    }

private:
    [[noreturn]] static void Fail(const std::string& what) { throw std::runtime_error(what + SDL_GetError()); }

    /// Phones stop the game right after these events, so they can't wait in the queue.
    static int HearSystem(void* window, SDL_Event* event) {
        if (event->type == SDL_APP_WILLENTERBACKGROUND || event->type == SDL_APP_TERMINATING)
            static_cast<Window*>(window)->SetAway(true);
        return 1;
    }

    void SetAway(bool away) {
        m_isAway = away;
        m_fingers = {};
        if (away)
            Leave();
        else
            Return();
    }

    void TakeSize() {
        int width = 0, height = 0, pixelsAcross = 0, pixelsDown = 0;
        SDL_GetWindowSize(m_window, &width, &height);
        SDL_GL_GetDrawableSize(m_window, &pixelsAcross, &pixelsDown);
        m_pixels = {pixelsAcross, pixelsDown};
        m_density = width > 0 ? m_pixels.x / float(width) : 1;
        SetScreen(m_pixels, {Vec2(0), m_pixels});
        float dots = 0;
        if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(m_window), &dots, nullptr, nullptr) == 0 && dots > 0)
            input::SetPixelDensity(dots / 160);
    }

    /// SDL counts from the upper left, in points of the system.
    Vec2 FromWindow(int x, int y) const { return {float(x) * m_density, m_pixels.y - float(y) * m_density}; }
    Vec2 FromFinger(const SDL_TouchFingerEvent& finger) const {
        return {finger.x * m_pixels.x, (1 - finger.y) * m_pixels.y};
    }

    /// Systems number fingers as they like; the game counts from 0.
    int FingerOf(SDL_FingerID id, bool isNew) {
        for (std::size_t i = 0; i < m_fingers.size(); ++i)
            if (m_fingers[i].isDown && m_fingers[i].id == id) return int(i);
        for (std::size_t i = 0; isNew && i < m_fingers.size(); ++i) {
            if (m_fingers[i].isDown) continue;
            m_fingers[i] = {id, true};
            return int(i);
        }
        return -1;
    }

    void Handle(const SDL_Event& event) {
        switch (event.type) {
            case SDL_QUIT:
                Quit();
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                SetAway(false);
                break;
            case SDL_RENDER_DEVICE_RESET:
                RestoreScreen();
                break;
            case SDL_WINDOWEVENT:
                HandleWindow(event.window);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                HandleFinger(event.tfinger);
                break;
            case SDL_MOUSEBUTTONDOWN:
                if (event.button.button == SDL_BUTTON_LEFT)
                    input::TouchDown(0, FromWindow(event.button.x, event.button.y));
                break;
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT)
                    input::TouchUp(0, FromWindow(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.state & SDL_BUTTON_LMASK)
                    input::TouchMove(0, FromWindow(event.motion.x, event.motion.y));
                else
                    input::MouseHover(FromWindow(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEWHEEL:
                input::TurnWheel(event.wheel.preciseY);
                break;
            case SDL_KEYDOWN:
                (event.key.repeat ? input::RepeatKey : input::PressKey)(SDL_GetKeyName(MeantKey(event.key.keysym)));
                break;
            case SDL_TEXTINPUT:
                input::TypeText(event.text.text);
                break;
            default:
                break;
        }
    }

    /// Some keys and shortcuts do what another key is for.
    static SDL_Keycode MeantKey(const SDL_Keysym& key) {
        if (key.sym == SDLK_AC_BACK) return SDLK_ESCAPE;
        if (key.sym == SDLK_KP_ENTER) return SDLK_RETURN;
        const bool isShortcut = key.mod & (KMOD_CTRL | KMOD_GUI) && !(key.mod & KMOD_ALT);
        if (isShortcut && key.sym == SDLK_c) return SDLK_COPY;
        if (isShortcut && key.sym == SDLK_x) return SDLK_CUT;
        if (isShortcut && key.sym == SDLK_v) return SDLK_PASTE;
        return key.sym;
    }

    void HandleWindow(const SDL_WindowEvent& event) {
        if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) TakeSize();
        if (event.event == SDL_WINDOWEVENT_EXPOSED) device::Redraw();
        if (event.event == SDL_WINDOWEVENT_MINIMIZED || event.event == SDL_WINDOWEVENT_HIDDEN) SetAway(true);
        if (event.event == SDL_WINDOWEVENT_RESTORED || event.event == SDL_WINDOWEVENT_SHOWN) SetAway(false);
    }

    void HandleFinger(const SDL_TouchFingerEvent& event) {
        const int finger = FingerOf(event.fingerId, event.type == SDL_FINGERDOWN);
        if (finger < 0) return;
        if (event.type == SDL_FINGERDOWN) input::TouchDown(finger, FromFinger(event));
        if (event.type == SDL_FINGERMOTION) input::TouchMove(finger, FromFinger(event));
        if (event.type != SDL_FINGERUP) return;
        input::TouchUp(finger, FromFinger(event));
        m_fingers[finger].isDown = false;
    }

    struct Finger {
        SDL_FingerID id = 0;
        bool isDown = false;
    };

    SDL_Window* m_window = nullptr;
    Vec2 m_pixels{0};
    float m_density = 1;  // pixels in a point of the window
    bool m_isAway = false;
    bool m_wantsText = false;
    std::array<Finger, 10> m_fingers;
};

}  // namespace

void RunInWindow(const std::string& title, const std::string& icon, int width, int height,
                 const std::function<void()>& begin) {
    Window window(title, width, height);
    audio::OpenSpeakers();
    bundles::ReadInBackground(true);
    begin();
    // There is nothing to see before the first scene, so nothing waits for the screen.
    while (world::SceneName().empty() && !scenes::IsSettled()) RunFrame();
    if (!icon.empty()) window.SetIcon(icon);
    Rehearsal rehearsal;
    auto next = std::chrono::steady_clock::now();
    while (!IsQuitting()) {
        window.ReadEvents();
        if (window.IsAway()) continue;
        RunFrame();
        device::Present();
        while (rehearsal.GoOn()) window.ReadEvents();
        window.ShowKeyboard(input::WantsText());
        next = std::max(next + ShortestFrame, std::chrono::steady_clock::now());
        std::this_thread::sleep_until(next);
    }
    Leave();
    world::Reset();
    bundles::ReadInBackground(false);
    audio::CloseSpeakers();
}

}  // namespace engine::app
