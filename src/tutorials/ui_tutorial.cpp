#include "tutorials/ui_tutorial.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/event_bus.h"
#include "engine/base/clock.h"
#include "engine/input/pointer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/feel.h"
#include "engine/scene/tween.h"
#include "engine/scene/type.h"
#include "engine/ui/canvas.h"
#include "engine/ui/on_screen.h"
#include "engine/ui/text.h"
#include "farm/bubbles/pressable_button_submit_manager.h"
#include "farm/dynamic_manager.h"
#include "farm/edit/drag_preview.h"
#include "framework/farm_in_sight.h"
#include "items/kinds/character.h"
#include "tutorials/light_on_map.h"
#include "tutorials/lit_figures.h"
#include "ui/characters/alpaca/ui_auction_house_panel.h"
#include "ui/farm/farm_menu.h"
#include "world/map/place_on_map.h"
#include "world/map/world_map_behavior.h"

namespace tundrel {

using namespace engine;
using pointing::Light;

static const KnownType<UI_Tutorial> known;

namespace {

constexpr float Normal = 0.6f, Strong = 0.74f, WhileCarried = 0.48f;
constexpr float ArrowSize = 0.8f, OneOfMany = 0.56f, HandSize = 0.8f;

bool IsNearlySquare(Vec2 size) { return std::max(size.x, size.y) < std::min(size.x, size.y) * 1.25f; }

bool IsRound(const Object& element, const CutoutHintOption& hint) {
    const auto image = element.Get<Image>();
    if (image && image->SpriteName().starts_with("kit-round")) return true;
    return !hint.UseRectForm && (!image || hint.CircleRadius > 0);
}

std::optional<Box> Around(const std::vector<Light>& lights) {
    std::optional<Box> all;
    for (const Light& light : lights) {
        if (light.area.size == Vec2(0)) continue;
        const Vec2 low = all ? glm::min(all->min, light.area.min) : light.area.min;
        const Vec2 high = all ? glm::max(all->max(), light.area.max()) : light.area.max();
        all = Box{low, high - low};
    }
    return all;
}

/// Of who stands there.
Vec3 Middle(const Object& figure) {
    constexpr float Belly = 0.8f;
    return Vec3(figure.WorldMatrix() * Vec4(0, Belly, 0, 1));
}

bool LiesIn(const Light& inner, const Light& outer) {
    const Vec2 middle = inner.target.center();
    return outer.area.Contains(middle);
}

}  // namespace

void UI_Tutorial::Created() {
    Instance = this;
    const auto paper = Material::Make("Cutout");
    paper->Set("_Rim", 1);
    m_dark->SetMaterial(paper);
    Bus::StartListeningGeneric(EventName::SetTutorialUIHint, this, &UI_Tutorial::setUIHint);
    Bus::StartListeningGeneric(EventName::SetTutorialArrow, this, &UI_Tutorial::setArrowPosition);
    Bus::StartListeningGeneric(EventName::SetTutorialHand, this, &UI_Tutorial::setHandPositions);
}

// --- Requests

void UI_Tutorial::setUIHint(const EventArgs& args) {
    m_isLit = args[0].valueBool && args.Holds<CutoutHintOption>(0);
    m_hint = m_isLit ? args.Value<CutoutHintOption>(0) : CutoutHintOption{};
    DropUnusedAnchors();
    if (!m_isLit) return;
    m_hint.SetupPresettedValues();
    m_litSince = clock::UnscaledNow();
    const auto target = m_hint.RectTransform;
    const auto below = target ? ThingBelow(*target) : nullptr;
    m_visitors = below ? light_on_map::Visitors(*below) : std::vector<Ref<Object>>();
    constexpr double FirstLook = 1.2;  // at a place that he has just come to
    if (below && light_on_map::IsOnMap(*below)) m_litSince += FirstLook;
    if (const auto menu = target ? target->object().GetInParents<FarmMenu>() : nullptr) menu->Reveal(target->object());
}

void UI_Tutorial::setArrowPosition(const EventArgs& args) {
    const bool follows = args.Holds<Ref<Object>>(1);
    m_worldArrow = {.isShown = args[0].valueBool,
                    .follows = follows,
                    .place = args.Value<Vec3>(0),
                    .whom = follows ? args.Value<Ref<Object>>(1) : nullptr,
                    .larger = args[0].valueFloat};
}

void UI_Tutorial::setHandPositions(const EventArgs& args) {
    m_hand = {.isShown = args[0].valueBool,
              .way = args.Value<std::vector<Vec3>>(0),
              .from = args.Holds<Ref<Object>>(1) ? args.Value<Ref<Object>>(1) : nullptr,
              .to = args.Holds<Ref<Object>>(2) ? args.Value<Ref<Object>>(2) : nullptr,
              .since = clock::UnscaledNow(),
              .larger = args[0].valueFloat};
}

bool UI_Tutorial::CheckActiveUIState() const {
    return !m_isLit || m_hint.DisableUIHintCutout || !m_hint.DisableUIHintArrow;
}

std::optional<Box> UI_Tutorial::LitInTalk() const { return CheckActiveUIState() ? std::nullopt : Around(FindLights()); }

bool UI_Tutorial::PointsInto(const Object& part) const {
    return m_isLit &&
           std::ranges::any_of(std::array{m_hint.RectTransform, m_hint.Rect2Transform, m_hint.Rect3Transform},
                               [&](const auto& lit) { return lit && lit->object().IsInside(part); });
}

Ref<Rect> UI_Tutorial::Over(Object& thing) {
    const auto known = std::ranges::find(m_anchors, Ref<Object>(&thing), &Anchor::thing);
    if (known != m_anchors.end()) return known->element;
    Object& anchor = Object::Make("Over " + thing.Name(), &object());
    auto& element = anchor.Add<Rect>();
    element.SetAnchor({0, 0});
    element.SetPivot({0, 0});
    m_anchors.push_back({&thing, &element});
    Frame();
    return &element;
}

/// Each costs something in every frame.
void UI_Tutorial::DropUnusedAnchors() {
    std::erase_if(m_anchors, [this](const Anchor& anchor) {
        const bool isUsed = std::ranges::count(
            std::array{m_hint.RectTransform, m_hint.Rect2Transform, m_hint.Rect3Transform}, anchor.element);
        if (!isUsed) anchor.element->object().Destroy();
        return !isUsed;
    });
}

// --- Where things are

Vec2 UI_Tutorial::Sheet() const { return object().Get<Rect>()->Size(); }

std::optional<Box> UI_Tutorial::AreaOf(const Object& thing) const {
    const auto area = ui::AreaOf(thing);
    const float unit = object().Get<Rect>()->GetCanvas()->Scale();
    return area ? std::optional(Box{area->min / unit, area->size / unit}) : std::nullopt;
}

std::optional<Vec2> UI_Tutorial::PlaceOf(Vec3 point) const {
    const auto place = ui::PlaceOf(object(), point);
    return place ? std::optional(*place / object().Get<Rect>()->GetCanvas()->Scale()) : std::nullopt;
}

Ref<Object> UI_Tutorial::ThingBelow(const Rect& element) const {
    const auto known = std::ranges::find(m_anchors, &element, [](const Anchor& one) { return one.element.Get(); });
    return known != m_anchors.end() ? known->thing : nullptr;
}

/// Of the world map.
Ref<PlaceOnMap> UI_Tutorial::PlaceBelow(const Rect& element) const {
    const auto thing = ThingBelow(element);
    const auto button = thing ? thing->Get<WorldMapButtonBehavior>() : nullptr;
    return button ? button->Look : nullptr;
}

/// Signs of maps and round buttons have their name below them, on a board that is wider than they are.
Box UI_Tutorial::WithItsName(const Rect& element, const Box& area, float reach) const {
    const auto below = ThingBelow(element);
    const Object& thing = below ? *below : element.object();
    const float unit = object().Get<Rect>()->GetCanvas()->Scale();
    Vec2 low = area.min, high = area.max();
    const auto add = [&](const Box& board) {
        const Vec2 far = glm::max(glm::abs(board.min - area.center()), glm::abs(board.max() - area.center()));
        if (IsNearlySquare(board.size) || glm::length(far) <= reach) return;  // a number at its edge is no name
        low = glm::min(low, board.min);
        high = glm::max(high, board.max());
    };
    for (const auto& words : thing.GetAllInChildren<Text>())
        if (const auto board = AreaOf(*words->object().Parent())) add(*board);
    for (const auto& words : thing.GetAllInChildren<WorldText>()) {
        const Object& board = *words->object().Parent();
        const auto sprite = board.Get<SpriteRenderer>();
        const Box own = sprite ? sprite->Bounds() : Box{};
        const auto from = ui::PlaceOf(board, Vec3(board.WorldMatrix() * Vec4(own.min, 0, 1))),
                   to = ui::PlaceOf(board, Vec3(board.WorldMatrix() * Vec4(own.max(), 0, 1)));
        if (from && to) add({*from / unit, (*to - *from) / unit});
    }
    return {low, high - low};
}

/// Some buttons share theirs.
Box UI_Tutorial::WithItsPaper(const Rect& element, const Box& area) const {
    const auto button = element.object().Get<Control>();
    const auto paper = button ? button->TargetImage() : nullptr;
    const Box whole = paper ? AreaOf(paper->object()).value_or(area) : area;
    const Vec2 low = glm::min(area.min, whole.min), high = glm::max(area.max(), whole.max());
    return {low, high - low};
}

/// Panels that open hide what lies below them, but for talk and messages.
bool UI_Tutorial::IsFarmSeen() const { return object().Parent()->Child(0).IsActive(); }

/// Fixed sizes are for what has none of its own, and for whoever gives them himself.
bool UI_Tutorial::IsOwnSize() const {
    return m_hint.PresettedSetting != PresettedSetting::UseManuelValue ||
           (m_hint.RectSize == Vec2(0) && m_hint.CircleRadius == 0);
}

/// Words, numbers, small pictures and other buttons of the panel that holds the target.
std::vector<Box> UI_Tutorial::ToRead() const {
    constexpr float Icon = 130;
    std::vector<Box> all;
    const float unit = object().Get<Rect>()->GetCanvas()->Scale();
    if (m_hint.RectTransform && PlaceBelow(*m_hint.RectTransform)) {
        for (const Box& name : light_on_map::Names()) all.push_back({name.min / unit, name.size / unit});
        return all;
    }
    const Object* panel = m_hint.RectTransform ? &m_hint.RectTransform->object() : nullptr;
    while (panel && panel->Parent() != object().Parent()) panel = panel->Parent();
    if (!panel || panel == &object()) return all;
    for (const auto& words : panel->GetAllInChildren<Text>()) {
        const Box letters = words->Bounds();
        const Vec2 low = words->GetRect().ToScreen(letters.min) / unit,
                   high = words->GetRect().ToScreen(letters.max()) / unit;
        if (words->CharacterCount() > 0) all.push_back({low, high - low});
    }
    for (const auto& picture : panel->GetAllInChildren<Image>())
        if (const auto area = AreaOf(picture->object()); area && std::max(area->size.x, area->size.y) < Icon)
            all.push_back(*area);
    const Object& target = m_hint.RectTransform->object();
    for (const auto& button : panel->GetAllInChildren<Control>()) {
        const bool isOther = !button->object().IsInside(target) && !target.IsInside(button->object());
        if (const auto area = isOther ? AreaOf(button->object()) : std::nullopt) all.push_back(*area);
    }
    return all;
}

std::vector<Light> UI_Tutorial::FindLights() const {
    constexpr float AroundRound = 16, AroundSquare = 10, OfAPoint = 58, JustComing = 24;
    std::vector<Light> lights;
    if (!m_isLit) return lights;
    for (const auto& element : {m_hint.RectTransform, m_hint.Rect2Transform, m_hint.Rect3Transform}) {
        const auto area = element ? AreaOf(element->object()) : std::nullopt;
        const bool isComing = area && area->size != Vec2(0) && area->size.y < JustComing;  // it still grows into sight
        Light light;
        if (!area || isComing) {
            lights.push_back(light);
            continue;
        }
        light.target = *area;
        Vec2 middle = area->center(), size = area->size;
        if (const auto place = PlaceBelow(*element)) {
            const float unit = object().Get<Rect>()->GetCanvas()->Scale();
            const Box whole = light_on_map::Around(*place, {area->min * unit, size * unit});
            middle = whole.center() / unit;
            size = whole.size / unit;
        } else if (IsOwnSize() && size != Vec2(0)) {
            light.isRound = IsNearlySquare(size) && IsRound(element->object(), m_hint);
            const float across = std::max(size.x, size.y) + 2 * AroundRound;
            const Box whole = light.isRound ? WithItsName(*element, *area, across / 2) : WithItsPaper(*element, *area);
            light.isRound &= whole.size == area->size;
            middle = whole.center();
            size = light.isRound ? Vec2(across) : whole.size + 2 * AroundSquare;
        } else {
            light.isRound = !m_hint.UseRectForm || m_hint.RectSize == Vec2(0);
            size = (light.isRound ? Vec2(2 * m_hint.CircleRadius) : m_hint.RectSize) * Sheet().x;
            if (size == Vec2(0)) size = Vec2(2 * OfAPoint);
            middle += m_hint.PositionOffset * Sheet().x;
        }
        light.area = {middle - size * 0.5f, size};
        const auto card = IsOnCard() ? element->object().GetInParents<AlpacaBuyPreviewCard>() : nullptr;
        if (card) light.area = AreaOf(card->object()).value_or(light.area);
        lights.push_back(light);
    }
    if (IsOnCard()) lights.front().area = Around(lights).value_or(Box{});  // one light on all that one compares
    return lights;
}

// --- What is seen

void UI_Tutorial::Frame() {
    constexpr float NoseAndTail = 0.9f;  // the boxes of alpacas and people are narrow: fingers mean one of many
    for (const auto& [thing, element] : m_anchors) {
        const auto area = thing ? AreaOf(*thing) : std::nullopt;
        element->object().SetActive(area.has_value());
        if (!area) continue;
        const Vec2 size(std::max(area->size.x, area->size.y * NoseAndTail), area->size.y);
        element->SetPosition(area->center() - size * 0.5f);
        element->SetSize(size);
    }
}

void UI_Tutorial::LateFrame() {
    TakePlace();
    const auto lights = FindLights();
    NoticeTouch(lights);
    Darken(lights.empty() && LiftedSinceTouch() < 1 ? FarmArrowLight() : lights);
    ShowArrows(lights);
    ShowWorldArrow();
    ShowHand(lights);
}

void UI_Tutorial::TakePlace() {
    const Object& around = *object().Parent();
    const Object* panel = m_isLit && m_hint.RectTransform ? &m_hint.RectTransform->object() : nullptr;
    while (panel && panel->Parent() != &around) panel = panel->Parent();
    if (!panel || panel == &object()) panel = &around.Child(0);
    if (panel == &object()) return;
    const int own = object().Index(), below = panel->Index();
    if (own != below + 1) object().SetIndex(own < below ? below : below + 1);
}

/// Whoever taps beside it, or goes back, sees it again, and its rim jumps.
void UI_Tutorial::NoticeTouch(const std::vector<Light>& lights) {
    const auto& pointer = input::GetPointer();
    const Vec2 place = pointer.position / object().Get<Rect>()->GetCanvas()->Scale();
    const auto shown = lights.empty() ? FarmArrowLight() : lights;
    if (shown.empty()) return;
    const bool isBeside = std::ranges::none_of(shown, [&](const Light& light) { return light.area.Contains(place); });
    if ((pointer.isDown && isBeside) || input::WasPressed("Escape")) m_touchedAt = m_tappedAt = clock::UnscaledNow();
}

float UI_Tutorial::LiftedSinceTouch() const {
    constexpr float Slower = 2;  // he has to look for it first
    return feel::Lifted(float(clock::UnscaledNow() - m_touchedAt) / Slower);
}

/// An arrow on the farm darkens nothing by itself.
std::vector<Light> UI_Tutorial::FarmArrowLight() const {
    constexpr float Air = 12;
    const bool isShown = m_worldArrow.isShown && m_worldArrow.whom && IsFarmSeen();
    const auto area = isShown ? AreaOf(*m_worldArrow.whom) : std::nullopt;
    if (!area) return {};
    return {{.area = {area->min - Air, area->size + 2 * Air}, .target = *area}};
}

void UI_Tutorial::Darken(const std::vector<Light>& lights) {
    constexpr float Falls = 0.25f, Opens = 0.3f, Jumps = 0.12f;
    const bool isWanted = !lights.empty() && lights.front().area.size != Vec2(0) && !m_hint.DisableUIHintCutout &&
                          (m_hint.DisableUIHintArrow || !IsTalkShown()) && m_litSince <= clock::UnscaledNow();
    m_darkness = std::clamp(m_darkness + clock::UnscaledDelta() / (isWanted ? Falls : -Falls), 0.f, 1.f);
    m_dark->object().SetActive(m_darkness > 0);
    m_dark->SetAlpha(m_darkness);
    m_figures->object().SetActive(m_darkness > 0);
    m_figures->SetAlpha(m_darkness);
    if (!isWanted) return;

    Material& paper = *m_dark->GetMaterial();
    Color night = Color::Hex(0x35202C, IsHandSeen() && !m_hint.UseFinger ? WhileCarried : Normal);
    if (m_hint.StrongDarkerBackground) night.a = Strong;
    const float unit = 1 / Sheet().x, now = float(clock::UnscaledNow() - m_litSince);
    night.a *= Mix(0.62f, 0.2f, std::min(feel::Lifted(now), LiftedSinceTouch()));
    paper.Set("_BGColor", night);
    paper.Set("_Unit", unit);
    const float opened = Eased(Ease::OutQuad, std::min(now / Opens, 1.f));
    const float jump = float(clock::UnscaledNow() - m_tappedAt) / Jumps;
    const float grown = Mix(1.6f, 1.f, opened) + (jump < 1 ? 0.08f * std::sin(jump * 3.1416f) : 0);
    static const Name places[] = {"_PosSize", "_PosSize1", "_PosSize2"},
                      forms[] = {"_RectMode", "_RectMode1", "_RectMode2"},
                      radii[] = {"_Radius", "_Radius1", "_Radius2"};
    m_figures->Who.clear();
    m_figures->Company.clear();
    constexpr float SunSets = 0.15f;  // who is carried hides nobody with it
    const auto people = DynamicManager::Instance;
    const float towards = people && people->IsDragging() ? -1.f : 1.f;
    m_figures->Sun = std::clamp(m_figures->Sun + towards * clock::UnscaledDelta() / SunSets, 0.f, 1.f);
    for (std::size_t i = 0; i < lights.size(); ++i) {
        const Light& light = lights[i];
        const auto figure = FigureIn(i);
        if (figure) m_figures->Who.push_back(figure);
        for (const auto& visitor : m_visitors)
            if (const auto belly = visitor ? PlaceOf(Middle(*visitor)) : std::nullopt;
                belly && light.area.Contains(*belly))
                m_figures->Company.push_back(visitor);
        const bool isOwn = i == 0 || (m_hint.SpecificArrowID < 0 && !LiesIn(light, lights.front()));
        const bool isLit = isOwn && !figure;
        const Vec2 size = isLit ? light.area.size * grown * unit : Vec2(0);
        paper.Set(places[i], Vec4(light.area.center() * unit, size));
        paper.Set(forms[i], light.isRound ? 0 : 1);
        paper.Set(radii[i], size.x / 2);
    }
}

/// Who is carried is in the hand, and not where he was.
Ref<Object> UI_Tutorial::FigureIn(std::size_t light) const {
    const Ref<Rect> elements[] = {m_hint.RectTransform, m_hint.Rect2Transform, m_hint.Rect3Transform};
    const bool hasElement = light < std::size(elements) && elements[light];
    const auto thing = !m_isLit ? m_worldArrow.whom : hasElement ? ThingBelow(*elements[light]) : nullptr;
    if (!thing || !LitFigures::IsFigure(*thing)) return nullptr;
    const auto picture = DragPreview::PictureOf(*thing);
    return picture ? picture : thing;
}

void UI_Tutorial::ShowArrows(const std::vector<Light>& lights) {
    const bool mayShow = m_isLit && !m_hint.DisableUIHintArrow && !m_hint.UseFinger && !IsHandSeen() && !IsTalkShown();
    const auto isMeant = [&](std::size_t i) {
        return lights[i].area.size != Vec2(0) && (m_hint.SpecificArrowID < 0 || m_hint.SpecificArrowID == int(i));
    };
    int count = 0;
    for (std::size_t i = 0; i < lights.size(); ++i) count += isMeant(i);
    const float scale = count > 1 ? OneOfMany : m_hint.ArrowScale.x / 0.6f * ArrowSize;
    const auto toRead = mayShow ? ToRead() : std::vector<Box>();
    for (std::size_t i = 0; i < m_arrows.size(); ++i) {
        const bool isShown = mayShow && i < lights.size() && isMeant(i);
        m_arrows[i]->object().SetActive(isShown);
        if (!isShown) continue;
        Light light = lights[i];
        if (IsOnCard())
            light.area = light.target;
        else if (LiesIn(light, lights.front()))
            light.area = lights.front().area;  // a button in a lit row
        const auto arrow = pointing::PlaceArrow(light, m_hint.HintArrowDirection, scale,
                                                IsOnCard() ? std::vector{light} : lights, Sheet(), toRead);
        m_arrows[i]->initHintArrow(arrow.tip, scale, arrow.side);
    }
}

/// All but the one that the arrow means, and who stands below that.
std::vector<Box> UI_Tutorial::Bubbles() const {
    std::vector<Box> all;
    const auto bubbles = PressableButtonSubmitManager::Instance;
    if (!bubbles) return all;
    for (const auto& bubble : bubbles->PressButtonUIs()) {
        const Object* thing = &bubble->object();
        if (m_worldArrow.whom.Get() == thing) {
            const auto somebody = Cast<Character>(bubble->spawnable);
            thing = somebody ? somebody->SpawnedMesh.Get() : nullptr;
        }
        if (const auto area = thing && thing->IsActive() ? AreaOf(*thing) : std::nullopt) all.push_back(*area);
    }
    return all;
}

void UI_Tutorial::ShowWorldArrow() {
    const bool mayShow = m_worldArrow.isShown && IsFarmSeen() && !IsHandSeen() && !IsTalkShown();
    const float scale = ArrowSize * (1 + 0.4f * m_worldArrow.larger);
    std::optional<pointing::Arrow> arrow;
    if (mayShow && m_worldArrow.follows) {
        if (const auto area = m_worldArrow.whom ? AreaOf(*m_worldArrow.whom) : std::nullopt)
            arrow = pointing::PlaceArrow({*area, *area}, HintArrowDirection::Top, scale, {}, Sheet(), Bubbles());
    } else if (mayShow) {
        if (const auto place = PlaceOf(m_worldArrow.place)) arrow = {*place, HintArrowDirection::Top};
    }
    m_farmArrow->object().SetActive(arrow.has_value());
    if (arrow) m_farmArrow->initHintArrow(arrow->tip, scale, arrow->side);
}

// --- Hand

bool UI_Tutorial::IsHandSeen() const { return m_hand.isShown && IsFarmSeen(); }

void UI_Tutorial::ShowHand(const std::vector<Light>& lights) {
    m_finger->object().SetActive(false);
    m_way->object().SetActive(false);
    m_figures->Mimed = {};
    if (IsTalkShown()) return;
    if (IsHandSeen()) {
        const auto end = [this](const Ref<Object>& whom, Vec3 place) -> std::optional<Box> {
            if (whom) return AreaOf(*whom);
            const auto point = PlaceOf(place);
            return point ? std::optional(Box{*point, Vec2(0)}) : std::nullopt;
        };
        const bool hasWay = !m_hand.way.empty();
        const auto from = end(m_hand.from, hasWay ? m_hand.way.front() : Vec3(0));
        auto to = end(m_hand.to, hasWay ? m_hand.way.back() : Vec3(0));
        if (const auto place = to && m_hand.to && hasWay ? PlaceOf(m_hand.way.back()) : std::nullopt)
            to->min.x = place->x - to->size.x / 2;  // where there is room for him
        if (from && to) Carry(*from, *to);
    } else if (m_isLit && m_hint.UseFinger && !m_hint.DisableUIHintArrow && lights.front().area.size != Vec2(0)) {
        Tap(lights.front());
    }
}

void UI_Tutorial::PutHand(Vec2 tip, float turn, float scale) {
    m_finger->object().SetActive(true);
    m_finger->GetRect().SetPosition(tip);
    m_finger->object().SetRotationZ(turn);
    m_finger->object().SetScale(Vec3(scale));
    m_finger->SetAlpha(1);
}

/// Back and forth, twice a second; with each touch the rim of the light jumps.
void UI_Tutorial::Tap(const Light& light) {
    constexpr double Second = 0.5;
    constexpr float Back = 24;
    const double since = clock::UnscaledNow() - m_litSince;
    const double touch = m_litSince + std::floor(since / Second) * Second;
    if (since >= Second) m_tappedAt = touch;
    const auto finger = pointing::PlaceFinger(light, Sheet());
    const float away = 0.5f - 0.5f * std::cos(float((clock::UnscaledNow() - touch) / Second) * 6.2832f);
    PutHand(finger.tip + finger.Back() * Back * away, finger.turn, 1);
}

/// Comes to him, rests until a thread is wound round it, lifts him, lets him down in the room; then from the start. Who
/// has a finger on the farm himself isn't shown how.
void UI_Tutorial::Carry(const Box& from, const Box& to) {
    constexpr float Comes = 0.4f, Holds = 0.7f, Flies = 1.5f, Rests = 0.5f, Fades = 0.4f, Pause = 0.4f;
    constexpr float LiftsOff = Comes + Holds, Lands = LiftsOff + Flies, Leaves = Lands + Rests;
    constexpr float Height = 150, Pressed = 0.88f, Turn = 24, Away = 80, Touch = 0.15f, Low = 0.3f, Floor = 8;
    const auto people = DynamicManager::Instance;
    const auto& pointer = input::GetPointer();
    const double at = clock::UnscaledNow();
    if (pointer.isDown || pointer.isHeld || (people && people->IsDragging())) m_hand.since = at + Pause;
    if (at < m_hand.since) return;
    const float now = std::fmod(float(at - m_hand.since), Leaves + Fades + Pause);
    const auto done = [now](float since, float seconds) { return std::clamp((now - since) / seconds, 0.f, 1.f); };

    // Low enough to leave his face free; he stands on the floor there
    const Vec2 touch(from.center().x, from.min.y + from.size.y * Low);
    const Vec2 goal(to.center().x, to.size == Vec2(0) ? to.min.y : to.min.y + Floor + touch.y - from.min.y);
    const float flown = Eased(Ease::InOutSine, done(LiftsOff, Flies)), gone = done(Leaves, Fades);
    m_way->SetCurve(touch, goal, std::clamp(Sheet().y - std::max(touch.y, goal.y), 0.f, Height));
    m_way->SetHeld(done(Comes, Holds));
    m_way->SetDone(flown);
    m_way->SetAlpha(1 - gone);
    m_way->object().SetActive(now >= Comes);

    const float scale = HandSize * (1 + 0.25f * m_hand.larger), press = done(Comes - Touch, Touch) - done(Lands, Touch);
    const float off = Eased(Ease::InQuad, 1 - done(0, Comes)) + Eased(Ease::InQuad, gone);
    const Vec2 back = pointing::Finger{Vec2(0), Turn}.Back();
    PutHand(m_way->At(flown) + back * Away * off, Turn, scale * Mix(1.f, Pressed, press));
    m_finger->SetAlpha(1 - off);
    if (m_hand.from && LitFigures::IsFigure(*m_hand.from) && flown > 0)
        m_figures->Mimed = {m_hand.from, (m_way->At(flown) - touch) * object().Get<Rect>()->GetCanvas()->Scale(),
                            1 - gone};
}

// --- What panels ask

bool pointing::PointsInto(const Object& part) {
    return UI_Tutorial::Instance && UI_Tutorial::Instance->PointsInto(part);
}
bool pointing::IsNothingLit() { return !UI_Tutorial::Instance || UI_Tutorial::Instance->CheckActiveUIState(); }
std::optional<Box> pointing::LitInTalk() {
    return UI_Tutorial::Instance ? UI_Tutorial::Instance->LitInTalk() : std::nullopt;
}

}  // namespace tundrel
