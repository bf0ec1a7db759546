#include "engine/render/device.h"

#include <SDL.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/render/font.h"
#include "engine/render/gl.h"
#include "engine/render/kept_picture.h"
#include "engine/render/painter.h"
#include "engine/render/pixel_buffer.h"
#include "engine/render/render_texture.h"
#include "engine/render/texture_store.h"
#include "engine/scene/object.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

/// The context is made once and stays until the process ends, so that textures outlive a change of windows.
struct Screen {
    SDL_GLContext context = nullptr;
    SDL_Window* window = nullptr;  // the game's window, or none
    SDL_Window* hidden = nullptr;  // carries the context while there is no window
    bool isOpen = false;
    bool isWatched = true;
    bool isShown = true;
    int covers = 0;
    bool isPreparing = false, isReady = false;
    int prepared = 0;  // frames
    std::function<void()> openWhenNeeded;
    Vec2 size{1280, 720};
    PixelBuffer pixels;  // have an alpha for shadows, and keep what was drawn
    KeptPicture kept;
    bool hasChanged = true;     // since the window got it
    bool isSeeThrough = false;  // the window, where its alpha is 0
    device::Counts counts, last;
    std::vector<std::unique_ptr<DrawList>> lists;  // of the cameras and the overlay, kept between frames
    std::vector<KeptPicture::Layer> layers;        // of the last frame
    DrawList interface;
    int visuals = 0;
};

Screen& Get() {
    static auto* screen = new Screen;
    return *screen;
}

void MakePicture(Screen& screen) {
    if (!screen.pixels.Fit(screen.size)) return;
    screen.layers.clear();  // laid out for another size
    screen.kept.Forget();
    screen.hasChanged = true;
}

bool WindowHasAlpha() {
    GLint bits = 0;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_BACK, GL_FRAMEBUFFER_ATTACHMENT_ALPHA_SIZE, &bits);
    return bits >= 8;
}

bool MakeCurrent(Screen& screen, SDL_Window* window) {
    if (!screen.context) screen.context = SDL_GL_CreateContext(window);
    if (screen.context && SDL_GL_MakeCurrent(window, screen.context) == 0) return true;
    log::Error(std::string("No OpenGL ES 3: ") + SDL_GetError());
    return false;
}

}  // namespace

bool HasGl() { return Get().isOpen; }

bool BringGl() {
    if (const auto open = HasGl() ? nullptr : std::exchange(Get().openWhenNeeded, nullptr)) {
        open();
        device::SetShown(false);
    }
    return HasGl();
}

Canvas2D ScreenCanvas() {
    Screen& screen = Get();
    return {screen.pixels.framebuffer, screen.size, true};
}

bool IsScreenCovered() { return Get().covers > 0; }

void ReadPixels(const Canvas2D& canvas, Picture& picture) {
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    std::uint8_t* pixels = picture.pixels.data();
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    const std::size_t row = std::size_t(picture.width) * 4, all = picture.pixels.size();
    for (std::size_t upper = 0, lower = all - row; upper < lower && !canvas.isScreen; upper += row, lower -= row)
        std::swap_ranges(pixels + upper, pixels + upper + row, pixels + lower);
    for (std::uint8_t* pixel = pixels; pixel < pixels + all; pixel += 4) {
        if (canvas.isScreen) pixel[3] = 255;  // what it keeps there is for shadows only
        const int alpha = pixel[3];
        if (alpha == 255) continue;
        for (int c = 0; c < 3; ++c)
            pixel[c] = std::uint8_t(alpha ? std::min(255, (pixel[c] * 255 + alpha / 2) / alpha) : 0);
    }
}

namespace device {

Counts& Counting() { return Get().counts; }

void PrepareWindow() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const SDL_GLattr color : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(color, 8);
    for (const SDL_GLattr unused : {SDL_GL_ALPHA_SIZE, SDL_GL_DEPTH_SIZE}) SDL_GL_SetAttribute(unused, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
}

bool Open(SDL_Window* window) {
    Screen& screen = Get();
    if (!MakeCurrent(screen, window)) return false;
    screen.window = window;
    screen.isOpen = true;
    SDL_GL_SetSwapInterval(0);
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    screen.isSeeThrough = WindowHasAlpha();
    screen.hasChanged = true;
    Resize(width, height);
    return true;
}

bool Open(int width, int height) {
    Screen& screen = Get();
    if (!screen.hidden) {
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_DEFAULT);
        if (!SDL_WasInit(SDL_INIT_VIDEO) && SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
            log::Error(std::string("No video: ") + SDL_GetError());
            return false;
        }
        PrepareWindow();
        screen.hidden = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
        if (!screen.hidden) {
            log::Error(std::string("No OpenGL ES 3: ") + SDL_GetError());
            return false;
        }
    }
    if (!MakeCurrent(screen, screen.hidden)) return false;
    screen.window = nullptr;
    screen.isOpen = true;
    Resize(width, height);
    return true;
}

void Close() {
    // Only the screen goes: what was uploaded stays for the next one.
    Get().window = nullptr;
    Get().isOpen = false;
    Get().layers.clear();  // what they show may go at once from now on
}

bool IsOpen() { return HasGl(); }

void OpenWhenNeeded(std::function<void()> open) { Get().openWhenNeeded = std::move(open); }

void SetShown(bool on) { Get().isShown = on; }

bool IsShown() { return Get().isOpen && Get().isShown; }

void Restore() {
    Screen& screen = Get();
    screen.context = SDL_GL_GetCurrentContext();
    screen.pixels.Forget();
    screen.layers.clear();
    TextureStore::Forget();
    screen.kept = {};
    MaterialStore::Forget();
    Painter::Forget();
    Font::Forget();
    MakePicture(screen);
}

void Resize(int width, int height) {
    Screen& screen = Get();
    screen.size = Vec2(std::max(1, width), std::max(1, height));
    if (screen.isOpen) MakePicture(screen);
}

Vec2 Size() { return Get().size; }

void SetWatched(bool on) {
    if (!std::exchange(Get().isWatched, on) && on) TextureStore::isExact = true;  // until the next picture is out
}

static DrawList& AddLayer(Screen& screen, std::optional<Color> ground = {}) {
    const std::size_t index = screen.layers.size();
    if (index == screen.lists.size()) screen.lists.push_back(std::make_unique<DrawList>());
    return *screen.layers.emplace_back(screen.lists[index].get(), ground).list;
}

/// Textures first: the screen shows them in the same frame. What lies on the screen itself is only gathered.
static void DrawCameras(Screen& screen) {
    static std::vector<Camera*> cameras;
    cameras.clear();
    auto place = [](const Camera* camera) { return std::pair(camera->Target == nullptr, camera->Depth); };
    for (Camera* camera : Cameras())
        if (camera->IsActiveAndEnabled() && (camera->Target || !IsScreenCovered()))
            cameras.insert(std::ranges::upper_bound(cameras, place(camera), {}, place), camera);

    for (Camera* camera : cameras) {
        if (camera->Target) {
            camera->RenderNow();
            continue;
        }
        // Several cameras share the screen: only a background that can be seen covers what the lower ones drew.
        const bool isSeen = camera->Background.a > 0;
        Painter::GatherScreen(AddLayer(screen, isSeen ? std::optional(camera->Background) : std::nullopt), camera);
    }
    Painter::GatherScreen(AddLayer(screen), nullptr);
}

void KeepHidden(bool on) { TextureStore::KeepHidden(on); }

Cover::Cover() {
    ++Get().covers;
    KeepHidden(false);  // something else comes below it
}
Cover::~Cover() { --Get().covers; }

bool IsReadyToUncover() {
    Screen& screen = Get();
    if (!screen.isOpen || !screen.isWatched || screen.covers != 1) return true;
    screen.isPreparing = !screen.isReady;
    return std::exchange(screen.isReady, false);
}

/// First what nobody sees any more makes room: that takes two frames.
static void Prepare(Screen& screen) {
    TextureStore::isTight = std::exchange(screen.isPreparing, false);
    if (!TextureStore::isTight)
        screen.prepared = 0;
    else if (++screen.prepared > 2)
        screen.isReady = Painter::Prepare();
}

void Draw() {
    Screen& screen = Get();
    const bool isWatched = screen.isOpen && screen.isWatched;
    const Canvas2D canvas = ScreenCanvas();
    screen.layers.clear();
    if (screen.isOpen) {
        screen.counts = {};
        Painter::BeginFrame();
    }
    TakeSnapshot();
    if (screen.isOpen) {
        Painter::UploadNew();
        if (isWatched && TextureStore::isExact) TextureStore::FitNow(Painter::Look);
        if (isWatched) DrawCameras(screen);
        Prepare(screen);
        Painter::Begin(screen.interface, canvas, nullptr);
    }
    TextureStore::isHurried = isWatched;
    world::DrawInterface();
    TextureStore::isHurried = false;
    if (!isWatched) return;
    screen.layers.push_back({&screen.interface, {}});
    TextureStore::isExact = false;
    screen.hasChanged |= screen.kept.Draw(screen.layers, canvas);
    screen.last = screen.counts;
}

void Redraw() {
    Screen& screen = Get();
    screen.kept.Forget();
    screen.hasChanged = true;
    if (!screen.isOpen || screen.layers.empty()) return;
    screen.counts = {};
    screen.kept.Draw(screen.layers, ScreenCanvas());
    screen.last = screen.counts;
}

void Present() {
    Screen& screen = Get();
    if (!screen.isOpen || !screen.window || !std::exchange(screen.hasChanged, false)) return;
    const auto width = GLint(screen.size.x), height = GLint(screen.size.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.pixels.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    if (screen.isSeeThrough) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glColorMask(false, false, false, true);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        glColorMask(true, true, true, true);
    }
    SDL_GL_SwapWindow(screen.window);
}

Picture Read() {
    const Vec2 size = Get().size;
    if (!HasGl()) return Picture(int(size.x), int(size.y), Color{0, 0, 0, 1});
    Picture picture(int(size.x), int(size.y));
    ReadPixels(ScreenCanvas(), picture);
    return picture;
}

DrawList& Interface() { return Get().interface; }
const Counts& LastFrame() { return Get().last; }

}  // namespace device
}  // namespace engine
