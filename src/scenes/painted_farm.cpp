/*
 * Paints the farm into a texture and fits it to a page so that, once the page is enlarged by
 * m_growth, the picture covers the main camera's view point for point. Paint first works out the
 * sizes, then takes the picture without the heroes and at last stops the animators, so that the
 * living farm keeps the painted pose. HomeOf measures with the growth that Paint has set, so it
 * belongs after it. Fade or the destructor lets everybody move again.
 */
#include "scenes/painted_farm.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/render/camera.h"
#include "engine/render/render_texture.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "scenes/unseen.h"

namespace tundrel {

using namespace engine;

static const KnownType<PaintedFarm> known;

namespace {

constexpr Vec2 Page{964, 418};  // above the fold
constexpr float LowestFloor = -0.35f;

/// The sky ends where the player's view does. Its mirror images go on from there; they leave with what is returned.
std::shared_ptr<Object> MoreSky() {
    std::vector<Ref<SpriteRenderer>> all;
    for (const Object* root : world::Roots())
        for (const auto& picture : root->GetAllInChildren<SpriteRenderer>()) all.push_back(picture);
    if (all.empty()) return nullptr;
    // The picture with the lowest order counts as the sky.
    const SpriteRenderer& sky = **std::ranges::min_element(all, {}, &SpriteRenderer::Order);
    const Box area = sky.Bounds();
    // The deleter removes the mirror images at once when the last pointer goes, so they don't show
    // up in the game's own view.
    const auto around =
        std::shared_ptr<Object>(&Object::Make("MoreSky", &sky.object()), [](Object* more) { more->DestroyNow(); });
    for (const int side : {-1, 0, 1})
        for (const bool above : {false, true}) {
            // The sky itself fills the middle, so five images remain: left, right and three above.
            if (side == 0 && !above) continue;
            const float x = side < 0 ? area.min.x : side > 0 ? area.max().x : 0, y = above ? area.max().y : 0;
            Object& mirrored = Object::Make("Mirrored", around.get());
            // Twice the edge together with a scale of -1 mirrors about that edge: with the edge at
            // 10, a point at 8 comes to 20 - 8 = 12.
            mirrored.SetPosition({2 * x, 2 * y, 0});
            mirrored.SetScale({side == 0 ? 1 : -1, above ? -1 : 1, 1});
            auto& picture = mirrored.Add<SpriteRenderer>();
            picture.SetSprite(sky.GetSprite());
            picture.Order = sky.Order - 1;
        }
    return around;
}

/// What the camera sees, and so many times more of it to each side.
std::shared_ptr<Texture> PictureOf(const Camera& view, Vec2 more) {
    // Has to live until RenderNow is done, though nothing reads it.
    const auto sky = MoreSky();
    Object& object = Object::Make("Painter");
    object.SetWorldPosition(view.object().WorldPosition());
    object.SetWorldRotation(view.object().WorldRotation());
    auto& painter = object.Add<Camera>();
    painter.Background = view.Background;
    painter.Layers = view.Layers;
    // The tangent of half the angle grows with the height, not the angle itself: 60 degrees and
    // twice the height give about 98 degrees, not 120.
    painter.FieldOfView = glm::degrees(2 * std::atan(more.y * std::tan(glm::radians(view.FieldOfView) / 2)));
    const Vec2 size = glm::round(view.PixelSize() * more);
    const auto picture = RenderTexture::GetLarge(int(size.x), int(size.y));
    painter.Target = picture;
    painter.RenderNow();
    object.DestroyNow();
    return picture;
}

std::vector<Ref<Rig>> Everybody() {
    std::vector<Ref<Rig>> all;
    for (const Object* root : world::Roots())
        for (const auto& rig : root->GetAllInChildren<Rig>())
            if (rig->Visible) all.push_back(rig);
    return all;
}

/// Where one sees it, on a sheet that is as large as the screen.
Vec2 OnSheet(const Camera& view, Vec2 screen, Vec3 place) {
    return Vec2(view.WorldToScreen(place)) / view.PixelSize() * screen;
}

}  // namespace

std::vector<Ref<Rig>> PaintedFarm::WhoIsAtHome() {
    auto all = Everybody();
    // Drops those whose place is shown by another camera than the main one.
    std::erase_if(all, [](const auto& rig) {
        return Camera::ThatShows(rig->object(), rig->object().WorldPosition()) != Camera::Main();
    });
    std::ranges::sort(all, {}, [](const auto& rig) { return rig->object().WorldPosition().x; });
    return all;
}

std::pair<Vec2, float> PaintedFarm::HomeOf(const StoryHero& hero) const {
    const auto view = Camera::Main();
    const Vec2 screen = object().GetInParents<Canvas>()->object().Get<Rect>()->Size();
    const Vec3 feet = hero.body->WorldPosition();
    // The length of the matrix's first column is the rig's horizontal scale, whichever way it is
    // turned or mirrored. The body must be set and have a rig.
    const Vec3 unit(glm::length(Vec3(hero.body->GetInChildren<Rig>()->object().WorldMatrix()[0])), 0, 0);
    const auto onPage = [&](Vec3 place) {
        const float floor = OnSheet(*view, screen, {0, LowestFloor, 0}).y;
        // The page counts from the middle of the screen and from the floor: on a screen 1280 wide,
        // with a growth of 1.5, x = 940 becomes (940 - 640) / 1.5 = 200.
        return (OnSheet(*view, screen, place) - Vec2(screen.x / 2, floor)) / m_growth;
    };
    // If the unit is 60 wide on the page and 100 pixels on the sheet, the sheet is shown at 0.6.
    return {onPage(feet), (onPage(feet + unit).x - onPage(feet).x) / hero.drawnUnit};
}

void PaintedFarm::Paint() {
    const auto view = Camera::Main();
    const auto sheet = object().GetInParents<Canvas>();
    // The size is noted only when camera and canvas are there, so a call that came too early
    // doesn't keep a later one from painting.
    if (!view || !sheet || std::exchange(m_paintedFor, view->PixelSize()) == view->PixelSize()) return;
    const Vec2 screen = sheet->object().Get<Rect>()->Size();
    const auto onSheet = [&](Vec3 place) { return OnSheet(*view, screen, place); };
    const Vec2 home = onSheet(Vec3(0));
    const float floor = onSheet({0, LowestFloor, 0}).y, unit = onSheet({1, 0, 0}).x - home.x;

    constexpr float Margin = 1.03f;  // the edge of the page is out of the picture then
    // The larger ratio wins, so that the page covers the screen both ways. A screen of 1280 x 720
    // with the floor at 100 gives 1.33 and 1.48, hence a growth of about 1.53.
    m_growth = Margin * std::max(screen.x / Page.x, (screen.y - floor) / Page.y);
    const float below = floor / m_growth;
    m_window->SetPosition({0, -below});
    m_window->SetSize({Page.x, Page.y + below});
    // The picture is centred on the screen, but the window starts at its lower edge. To reach the
    // window's top it needs twice the window's height less one screen; in the example above 2 *
    // 739 / 720 - 1 = 1.05. Height() is right only after SetSize.
    const Vec2 more =
        glm::max(Vec2(1), Vec2(Page.x * m_growth / screen.x, 2 * m_window->Height() * m_growth / screen.y - 1));
    m_picture->SetPosition({0, screen.y / 2 / m_growth});
    m_picture->SetSize(more * screen / m_growth);
    for (const auto& things : {m_path, m_mends}) {
        things->SetPosition(Vec3((home - Vec2(screen.x / 2, floor)) / m_growth, 0));
        things->SetScale(Vec3(unit / 100 / m_growth));
    }

    // Lives until the end of Paint, and so while the picture is taken.
    std::vector<Unseen> onThePage;
    for (const auto& hero : Heroes)
        if (hero.body) onThePage.emplace_back(*hero.body);
    m_picture->object().Get<RawImage>()->SetTexture(PictureOf(*view, more));
    for (const auto& who : Everybody())  // also who is beside the screen
        if (const auto animator = who->object().GetInParents<Animator>(); animator && animator->IsEnabled()) {
            // Only animators that were running are noted, so LetThemMove wakes none that was off
            // before, and painting again adds nobody twice.
            animator->SetEnabled(false);
            m_posing.push_back(animator);
        }
}

void PaintedFarm::PaintAgain() {
    // Zero means that nothing was painted yet, and then there is nothing to renew. Otherwise it
    // makes Paint take the unchanged screen for a new one.
    if (std::exchange(m_paintedFor, Vec2(0)) != Vec2(0)) Paint();
}

Vec3 PaintedFarm::Middle() const { return m_picture->object().WorldPosition(); }

void PaintedFarm::LetThemMove() {
    // The list is emptied on the way, so the destructor finds nothing left to do after Fade.
    for (const auto& animator : std::exchange(m_posing, {}))
        if (animator) animator->SetEnabled(true);
}

void PaintedFarm::Fade(float seconds) {
    LetThemMove();
    m_path->SetActive(false);
    Tween::Fade(*m_picture->object().Get<RawImage>(), 0, seconds);
}

void PaintedFarm::DropMends() {
    constexpr float Falls = 0.55f, Apart = 0.09f, BelowThePage = -900;
    float delay = 0.15f;
    // The pieces start one after the other, at 0.15, 0.24 and 0.33 seconds and so on, and
    // neighbours turn opposite ways.
    for (Object* mend : m_mends->Children()) {
        const bool isWood = mend->Name().starts_with("Plank");
        Tween::MoveY(*mend, BelowThePage, Falls).Ease(Ease::InQuad).Delay(delay).OnEnd([isWood] {
            if (isWood) TouchSounds::Play("wood_2");
        });
        Tween::Turn(*mend, mend->Index() % 2 ? 70 : -70, Falls).Delay(delay);
        delay += Apart;
    }
}

}  // namespace tundrel
