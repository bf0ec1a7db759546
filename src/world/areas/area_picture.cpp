/*
 * Builds the view of a land from its plan and keeps it moving. Created lays the grounds, the
 * landmark and the road once; ShowWay then adds what depends on progress: the length of the
 * thread, the scenes at the markets and the visitor. LateFrame shifts the layers with the camera,
 * and a timer makes a scene in sight move. What the player saw last is kept outside the component,
 * because the picture is destroyed whenever the area is hidden.
 */
#include "world/areas/area_picture.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "farm/characters/alpaca_model.h"
#include "items/kinds/alpaca.h"
#include "items/kinds/booth.h"
#include "world/areas/area_layers.h"
#include "world/areas/area_plan.h"
#include "world/areas/ribbon.h"
#include "world/map/map_camera.h"

namespace tundrel {

using namespace engine;
namespace layers = area_layers;

static const KnownType<AreaPicture> known;

namespace {

/// How many markets were won when the player saw the land last: the thread grows from there.
std::map<std::string, int> s_seen;
// Without this, threads after a reset would start from markets won before it.
const world::OnReset s_onReset([] { s_seen.clear(); });

SpriteRenderer& AddDrawing(Object& parent, const std::string& name, Vec2 place, int order) {
    Object& object = Object::Make(name, &parent);
    object.SetPosition(Vec3(place, 0));
    auto& drawing = object.Add<SpriteRenderer>();
    drawing.SetSprite(name);
    drawing.Order = order;
    return drawing;
}

Ribbon& AddRibbon(Object& parent, const std::string& piece, const std::vector<Vec2>& way, int order, Vec2 place = {}) {
    Object& object = Object::Make(piece, &parent);
    object.SetPosition(Vec3(place, 0));
    auto& ribbon = object.Add<Ribbon>();
    ribbon.Order = order;
    ribbon.Lay(sprites::FindShown(piece), way);
    return ribbon;
}

constexpr Vec2 Corner(-6.4f, 3.6f);  // of the first screen: 0,0 of what the land is drawn on
constexpr Vec2 Shadow(0.01f, -0.04f);

}  // namespace

// On a land of one screen the pace of hills and front is 0, so they lie still with the ground. The
// front has a negative pace on longer ones: it moves against the camera and passes faster than the
// ground.
void AreaPicture::Created() {
    const AreaPlan& plan = AreaPlan::Of(m_area);
    const bool isLong = plan.screens > 1;
    AddLayer("light", layers::Light, 1);
    AddLayer("far-1", layers::Far, isLong ? 0.8f : 0);
    AddLayer("far-2", layers::Far + 1, isLong ? 0.6f : 0);
    AddLayer("ground", layers::Ground, 0);
    AddLayer("front", layers::Front, isLong ? -0.15f : 0);
    AddDrawing(object(), plan.land + "-mark", plan.landmark, layers::Landmark);
    // Islands are optional; they lie one step under the order of berries, 399 against 400.
    if (sprites::Find(plan.land + "-island"))
        for (const Vec2 place : plan.berries) AddDrawing(object(), plan.land + "-island", place, layers::Berries - 1);
    AddRoad();
}

/// Grounds are one picture as wide as all, or one that joins its own ends.
void AreaPicture::AddLayer(const std::string& drawing, int order, float pace) {
    const AreaPlan& plan = AreaPlan::Of(m_area);
    const auto sprite = sprites::Find(plan.land + "-" + drawing);
    if (!sprite) return;  // not every land has all of them
    Object& layer = Object::Make(drawing, &object());
    constexpr float Tile = AreaPlan::ScreenWidth + 0.3f;
    // A drawing narrower than about a screen is a tile. It is repeated with one more at either
    // end: 3 screens get the tiles -1 to 3, five in all. A wider one is laid once.
    const bool isTile = sprite->Size().x < Tile;
    const int first = isTile ? -1 : 0, last = isTile ? plan.screens : 0;
    for (int i = first; i <= last; ++i)
        AddDrawing(layer, sprite->name, Corner + Vec2(float(i) * AreaPlan::ScreenWidth, 0), order);
    // Layers that lie still are left out, so LateFrame has no work with them.
    if (pace != 0) m_layers.push_back({&layer, pace});
}

void AreaPicture::AddRoad() {
    const AreaPlan& plan = AreaPlan::Of(m_area);
    // Each shadow lies one step below its ribbon, and both thread ribbons lie above both of the
    // road.
    AddRibbon(object(), "road-shadow", plan.way, layers::Road, Shadow);
    AddRibbon(object(), plan.land + "-road", plan.way, layers::Road + 1);
    m_threadShadow = &AddRibbon(object(), "thread-shadow", plan.way, layers::Thread, Shadow);
    m_thread = &AddRibbon(object(), "thread", plan.way, layers::Thread + 1);
}

// Each call adds scenes and a visitor and removes none, so a picture should get it once per
// showing.
void AreaPicture::ShowWay(int nextMarket) {
    constexpr float SecondsAMarket = 0.5f;
    const AreaPlan& plan = AreaPlan::Of(m_area);
    const auto lengthTo = [&](int market) {
        if (market < 0) return 0.0f;
        // Behind the last market the thread has nowhere to go: with 10 markets, 10 is treated as
        // index 9. Before the first one its length is 0.
        return m_thread->Nearest(plan.markets[std::min(std::size_t(market), plan.markets.size() - 1)].at);
    };
    // On a first look the entry is made with nextMarket itself, so from equals to and the thread
    // lies there finished. If 3 was stored and 4 comes next, it grows from market 3 to market 4.
    const auto [seen, isNew] = s_seen.try_emplace(m_area, nextMarket);
    const float from = lengthTo(seen->second), to = lengthTo(nextMarket);
    // Thread and shadow grow together, in half a second however many markets lie between.
    for (const auto& ribbon : {m_thread, m_threadShadow}) {
        ribbon->End = from;
        if (from != to) Tween::Of(*ribbon, &Ribbon::End, &Ribbon::End, to, SecondsAMarket).Delay(0.4f);
    }
    // Stored after from has been read; the other way round nothing would ever grow.
    seen->second = nextMarket;
    AddScenes(nextMarket);
    BringVisitor(nextMarket);
}

/// The player's own alpaca can't wait to trade.
void AreaPicture::BringVisitor(int nextMarket) {
    constexpr float Size = 0.36f;
    constexpr Vec2 Beside(0.8f, -0.1f), OnTop(0, 0.34f);
    const auto& markets = AreaPlan::Of(m_area).markets;
    const auto team = Booth::GetBoothAlpaca();
    // No visitor without an alpaca in the booth, before the land is open, or when it is won. This
    // also guards team[0] and the index below.
    if (team.empty() || nextMarket < 0 || nextMarket >= int(markets.size())) return;
    const auto& market = markets[std::size_t(nextMarket)];
    // A market with a scene has its place taken, so the alpaca stands beside it; otherwise it
    // stands on top of the button.
    const Vec2 place = market.at + (market.scene.empty() ? OnTop : Beside);
    auto& figure = Template("items/Alpaca").Copy(&object());
    figure.SetPosition(Vec3(place, 0));
    figure.SetScale({Size, Size, 1});
    const auto model = figure.GetInChildren<AlpacaModel>(true);
    model->SetStatsToMaterial(team[0]->GetCustomView()->GetFullLook(), team[0], false);
    model->SetEnabled(false);  // on the farm it would find its place among the others
    // Row and place add up: beside a scene at y -1 it is 100 + 30, in front of that scene and its
    // goods.
    layers::Lift(figure, layers::RowOf(market.at.y) + (market.scene.empty() ? layers::Goods : layers::Visitor));
}

void AreaPicture::AddScenes(int nextMarket) {
    constexpr Vec2 Foot(0, 0.34f), FootOfNext(0, 0.58f), Stall(0, -0.04f), OnTheStall(0, 0.46f);
    constexpr float GoodsSize = 0.5f;
    const AreaPlan& plan = AreaPlan::Of(m_area);
    for (int i = 0; i < int(plan.markets.size()); ++i) {
        const auto& market = plan.markets[std::size_t(i)];
        if (market.scene.empty()) continue;
        const Vec2 foot = market.at + (i == nextMarket ? FootOfNext : Foot);
        const int row = layers::RowOf(market.at.y);
        const bool isStall = !market.goods.empty();
        auto& scene = AddDrawing(object(), market.scene, isStall ? foot + Stall : foot, row + layers::Scene);
        if (isStall) {
            // The goods hang on the stall as a child, so they rise and jump with it.
            auto& goods = AddDrawing(scene.object(), market.goods, OnTheStall, row + layers::Goods);
            if (const auto sprite = goods.GetSprite()) {
                const Vec2 size = sprite->Size();
                // The longer side becomes half a unit: goods of 1 by 0.4 are scaled by 0.5.
                // Without a sprite there is no size to divide by.
                goods.object().SetScale(Vec3(GoodsSize / std::max(size.x, size.y)));
            }
        } else {
            scene.object().SetScale(Vec3(plan.sceneSize));
        }
        m_scenes.push_back(&scene.object());
        // Comes after the scaling, because StandUp takes the present height as the one to grow
        // back to.
        StandUp(scene.object());
    }
    Every(4, [this] { MoveOne(); }, 4);
}

/// The land opens like a pop-up book, from the far row to the near one.
void AreaPicture::StandUp(Object& scene) {
    const float size = scene.Scale().y;
    scene.SetScale({scene.Scale().x, 0.001f, 1});
    const Vec3 place = scene.Position();
    // Taking off 0.34 leads from the foot of the scene back to its market, for its row. At x 7 and
    // y -0.66 that is row 1 and 1 unit from a multiple of 6: 0.1 + 0.03 seconds.
    const float later =
        0.1f * float(layers::RowOf(place.y - 0.34f) / 100) + 0.03f * std::abs(std::remainder(place.x, 6.f));
    Tween::ScaleY(scene, size, 0.2f).Ease(Ease::OutBack).Delay(later);
}

/// Now and then somebody at one of the markets can't keep still.
void AreaPicture::MoveOne() {
    constexpr float HalfAScreen = 6;
    if (!m_camera) return;
    const float middle = m_camera->object().WorldPosition().x;
    std::vector<Ref<Object>> inSight;
    // Scenes out of sight are passed over, so the movement is not spent where nobody sees it.
    for (const auto& scene : m_scenes)
        if (std::abs(scene->WorldPosition().x - middle) < HalfAScreen) inSight.push_back(scene);
    const auto* chosen = engine::random::Pick(inSight);
    // Pick gives null when no scene is in sight.
    if (!chosen) return;
    Object& scene = **chosen;
    // Both movements end where they began: the jump lands on its own place, and the turns finish
    // at 0.
    if (engine::random::Range(0, 2) == 0)
        Tween::Jump(scene, scene.Position(), 0.12f, 0.4f);
    else
        Tween::Sequence()
            .Append(Tween::Turn(scene, 5, 0.13f))
            .Append(Tween::Turn(scene, -5, 0.14f))
            .Append(Tween::Turn(scene, 0, 0.13f));
}

void AreaPicture::LateFrame() {
    // The camera is looked for until it is found, then kept.
    if (!m_camera) m_camera = world::Find<OverWorldCamera>();
    if (!m_camera) return;
    // Measured from the picture itself. With x 5, a layer of pace 0.8 goes to 4 and so falls back
    // by 1 on the screen.
    const float x = m_camera->object().WorldPosition().x - object().WorldPosition().x;
    for (const auto& layer : m_layers) layer.object->SetPosition({x * layer.pace, 0, 0});
}

}  // namespace tundrel
