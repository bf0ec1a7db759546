/*
 * Turns the touches, hover, wheel and keys of a frame into events for the objects they concern.
 * HandlePointer takes keys first, then each touch through FollowTouch, which begins, moves or ends
 * a Press, then hover and wheel. An element is looked for from the topmost canvas down, and from
 * it the nearest object upwards that takes the kind of event gets it. Presses, focus, entered
 * objects and gates share one state, which a reset of the world empties. Handlers may cause such a
 * reset or destroy objects, so copies and Refs are held across calls and entries are looked up
 * again.
 */
#include "engine/ui/events.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/input/keys.h"
#include "engine/input/pointer.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/element_walk.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"

namespace engine {

static const KnownType<PointerEvents> known;

using Kind = PointerEvent::Kind;

bool PointerEvents::Takes(Kind kind) const {
    return std::ranges::any_of(m_calls, [kind](const auto& call) { return call.first == kind; });
}

void PointerEvents::OnPointer(const PointerEvent& event) {
    const auto calls = m_calls;  // a call may change them, or destroy all of this
    for (const auto& [kind, call] : calls)
        if (kind == event.kind) call(event);
}

namespace {

constexpr double DoubleClickSeconds = 0.3;

/// What one finger is doing to the elements.
struct Press {
    int finger = -1;
    PointerEvent event;
    // These can be three different objects, such as a row and the list around it. An empty one
    // gets no events; clickTarget is emptied when a drag begins or another finger has clicked the
    // same button.
    Ref<Object> downTarget, clickTarget, dragTarget;
    double began = 0;
    bool isHasty = false;  // the finger has just tapped here
    bool isAgain = false;  // it has just clicked the same
    bool dragging = false;
};

struct Pointers {
    std::vector<Press> presses;
    std::vector<Ref<Object>> entered;  // from the outermost to the element under the first pointer
    Ref<Object> lastClickTarget;
    double lastClickTime = 0;
    int clicks = 0;
    // Where and when a finger last lifted, also after a drag. Each lift clears `clicked`, and
    // EndPress fills it only when a click goes through.
    struct {
        Vec2 at{0};
        double time = -1;
        Ref<Object> clicked;
    } lastTap;
    Ref<Component> focus;
    std::function<bool(Object&)> mayPress, mayDrag;
    // Shared to keep its memory. Each Read overwrites it, so nothing called from a loop over its
    // items may start another walk.
    ElementWalk walk;
};

Pointers& ThePointers() {
    static Pointers pointers;
    // Registered once, at the first use. The gates go with the rest and have to be set again after
    // a reset.
    static const world::OnReset onReset([] { ThePointers() = {}; });
    return pointers;
}

/// Calls `call` with each component of the object that takes the event; true if there is one.
template <class Call>
bool EachTarget(const Object& object, Kind kind, Call call) {
    bool isTaken = false;
    const auto& components = Lifecycle::ComponentsOf(object);
    // By index and with the size read each time, since a call may add components; one that it
    // destroyed is skipped.
    for (std::size_t i = 0; i < components.size(); ++i) {
        auto* target = dynamic_cast<PointerTarget*>(components[i].get());
        if (!target || !components[i]->IsAlive() || !target->Takes(kind)) continue;
        isTaken = true;
        call(*target);
    }
    return isTaken;
}

Ref<Object> NearestThatTakes(Object* from, Kind kind) {
    // The object itself is asked first. An inactive one is passed over, but the search goes on
    // above it.
    for (Object* at = from; at; at = at->Parent())
        if (at->IsActive() && EachTarget(*at, kind, [](PointerTarget&) {})) return at;
    return nullptr;
}

/// Whoever was hidden meanwhile only hears that it is over.
void Send(const Ref<Object>& to, Kind kind, PointerEvent event) {
    const bool isOver = kind == Kind::Up || kind == Kind::Exit || kind == Kind::DragEnd || kind == Kind::Cancel;
    if (!to || (!to->IsActive() && !isOver)) return;
    event.kind = kind;
    EachTarget(*to, kind,
               [&event](PointerTarget& target) { Guarded("a pointer event", [&] { target.OnPointer(event); }); });
}

/// Tells those that the pointer has left or reached. `now` is none when it is over nothing.
void Enter(Object* now, const PointerEvent& event) {
    // Leaves from the inside out until the last one left surrounds `now`, then enters from the
    // outside in. Going from an icon in one row to the next row of a panel, the icon and its row
    // get Exit, the new row gets Enter, and the panel hears nothing.
    auto& entered = ThePointers().entered;
    while (!entered.empty()) {
        const Ref<Object> last = entered.back();
        if (last && now && now->IsInside(*last)) break;
        entered.pop_back();
        Send(last, Kind::Exit, event);
    }
    const std::size_t known = entered.size();
    Object* inner = known ? entered.back().Get() : nullptr;
    // Inserting at a fixed index puts each parent before its child, which keeps the list ordered
    // from the outermost inwards.
    for (Object* at = now; at && at != inner; at = at->Parent())
        entered.insert(entered.begin() + std::ptrdiff_t(known), at);
    for (std::size_t i = known; i < entered.size(); ++i) {
        // A copy, as the handler may empty the list; the loop then ends by itself.
        const Ref<Object> next = entered[i];
        Send(next, Kind::Enter, event);
    }
}

/// From the topmost down, as long as `call` wants more.
template <class Call>
void EachElementAt(Vec2 point, const Object* root, Call call) {
    ElementWalk& walk = ThePointers().walk;
    for (const Canvas* canvas : CanvasesFromTop()) {
        if (!canvas->TakesPointer() || !canvas->IsOnScreen()) continue;
        if (root && !canvas->object().IsInside(*root)) continue;
        walk.Read(*canvas);
        // What is drawn last lies on top, hence backwards. A false from `call` ends the walk over
        // all canvases, not just this one.
        for (auto item = walk.items.rbegin(); item != walk.items.rend(); ++item) {
            if (item->graphic->TakesPresses && walk.IsAt(*item, point) && !call(item->graphic->object())) return;
        }
    }
}

Box OnScreen(const Rect& rect) {
    const Vec2 a = rect.ToScreen(rect.Local().min), b = rect.ToScreen(rect.Local().max());
    // A mirrored element swaps its corners; min and abs keep the size positive.
    return {glm::min(a, b), glm::abs(b - a)};
}

bool Covers(const Box& ground, const Box& thing) {
    // One pixel of play, so that rounding does not push a control off the ground whose edge it
    // shares.
    constexpr float Edge = 1;
    return glm::all(glm::lessThanEqual(ground.min, thing.min + Edge)) &&
           glm::all(glm::greaterThanEqual(ground.max() + Edge, thing.max()));
}

struct NearMiss {
    float distance;
    Vec2 edge;  // of the control, where it is nearest
    Ref<Object> control;
};

/// The controls that a finger there touches without meeting them. What lies below the topmost element is covered by it;
/// what can be pressed or pushed itself only gives way to what lies wholly on it.
std::vector<NearMiss> NearMisses(Vec2 point, const Ref<Object>& topmost) {
    std::vector<NearMiss> found;
    // Within something that can be dragged, only controls inside it count, so a finger on a list
    // does not reach for a button beside it.
    const auto list = NearestThatTakes(topmost.Get(), Kind::Drag);
    auto ground = NearestThatTakes(topmost.Get(), Kind::Down);
    if (!ground) ground = NearestThatTakes(topmost.Get(), Kind::Click);
    const auto groundRect = ground ? ground->Get<Rect>() : nullptr;
    ElementWalk& walk = ThePointers().walk;
    for (const Canvas* canvas : CanvasesFromTop()) {
        if (!canvas->TakesPointer() || !canvas->IsOnScreen() || canvas->GetKind() == Canvas::Kind::World) continue;
        walk.Read(*canvas);
        for (auto item = walk.items.rbegin(); item != walk.items.rend(); ++item) {
            Object& element = item->graphic->object();
            if (!item->graphic->TakesPresses) continue;
            if (&element == topmost.Get()) return found;
            const auto control = element.Get<Control>();
            if (!control || (list && !element.IsInside(*list))) continue;
            const Box box = OnScreen(item->graphic->GetRect());
            // Half a pixel inside, because MeantAt looks up this very point and an edge may belong
            // to the neighbour.
            const Vec2 edge = glm::clamp(point, box.min + 0.5f, box.max() - 0.5f);
            const float given = control->IsPressed() ? ui::FingerSize() / 20 : 0;  // it has become smaller
            // Fills a small control up to the size of a finger. With a finger of 81, a control of
            // 41 x 101 reaches (81 - 41) / 2 = 20 to each side and not at all up or down. A
            // pressed one reaches at least 81 / 20, about 4, in every direction.
            const Vec2 reach = glm::max((Vec2(ui::FingerSize()) - box.size) * 0.5f, Vec2(given));
            const bool isNear = glm::all(glm::lessThanEqual(glm::abs(point - edge), reach));
            if (isNear && (!groundRect || Covers(OnScreen(*groundRect), box)))
                found.push_back({glm::distance(point, edge), edge, &element});
        }
    }
    return found;
}

/// A gate that fails lets everything through: the player is not locked out.
bool Allows(const std::function<bool(Object&)>& gate, Object& topmost) {
    bool allows = true;
    if (gate) Guarded("the gate before a press", [&] { allows = gate(topmost); });
    return allows;
}

int CountClicks(const Ref<Object>& target) {
    Pointers& all = ThePointers();
    const double now = clock::UnscaledNow();
    // Counts when a press begins, not when it ends. Presses on one target less than 0.3 seconds
    // apart count 1, 2, 3; a pause or another target starts again at 1.
    const bool again = target && target == all.lastClickTarget && now - all.lastClickTime < DoubleClickSeconds;
    all.clicks = again ? all.clicks + 1 : 1;
    all.lastClickTarget = target;
    all.lastClickTime = now;
    return all.clicks;
}

/// Nobody has read yet what the last tap has opened, or what a button says after it.
bool IsHasty(Vec2 point, const Ref<Object>& target) {
    const auto& last = ThePointers().lastTap;
    // Only marks the press; EndPress drops the click if the target has a Deliberate that asks for
    // it. The second condition catches a button that has moved away from the last tap. After a
    // lift at 10.0, a press at 10.6 is hasty on what that tap opened, but not on what was there
    // already.
    return last.time >= 0 && clock::UnscaledNow() - last.time < Deliberate::ReadingSeconds(target.Get(), last.time) &&
           (glm::distance(point, last.at) < ui::FingerSize() || (target && target == last.clicked));
}

/// False when that changed what lies under the finger: a word about what was written must not be pressed away.
bool LoseFocusTo(const Ref<Object>& topmost, Vec2 point) {
    const Ref<Component> focus = ThePointers().focus;
    // A press inside the focused object keeps the focus.
    if (!focus || (topmost && topmost->IsInside(focus->object()))) return true;
    ui::SetFocus(nullptr);
    // SetFocus sends Cancel at once, and its handlers may close or move things, so the place is
    // looked up again.
    return ui::MeantAt(point) == topmost;
}

/// From the nearest up: a shelf, and the list that it lies in.
std::vector<Ref<Object>> WhoTakesDrags(Object& topmost) {
    std::vector<Ref<Object>> takers;
    for (Object* at = &topmost; auto next = NearestThatTakes(at, Kind::Drag); at = next->Parent())
        takers.push_back(next);
    return takers;
}

bool Glides(const Ref<Object>& target) {
    bool glides = false;
    EachTarget(*target, Kind::Drag, [&](const PointerTarget& one) { glides = glides || one.Glides(); });
    return glides;
}

void BeginPress(const input::Touch& touch, bool isFirst) {
    Pointers& all = ThePointers();
    const Ref<Object> topmost = ui::MeantAt(touch.position);
    // Said before the gates are asked, so that a press they refuse still counts as one on the
    // interface.
    input::SetBeganOverUi(touch.finger, bool(topmost));
    Press press{touch.finger};
    press.event = {
        .position = touch.position, .pressPosition = touch.position, .finger = touch.finger, .pressed = topmost};
    bool allowed = topmost && Allows(all.mayPress, *topmost);
    // A press on nothing also takes the focus away, while one that the gate refuses leaves it
    // alone.
    if (!topmost || allowed) allowed = LoseFocusTo(topmost, touch.position) && allowed;
    if (isFirst) Enter(topmost.Get(), press.event);
    if (!allowed || !topmost) return;

    std::vector<Ref<Object>> draggable;
    if (Allows(all.mayDrag, *topmost)) draggable = WhoTakesDrags(*topmost);
    const bool stops = std::ranges::any_of(draggable, Glides);
    // A finger put on a gliding list stops it and can drag it on, but presses nothing in it.
    if (!stops) {
        press.downTarget = NearestThatTakes(topmost.Get(), Kind::Down);
        press.clickTarget = NearestThatTakes(topmost.Get(), Kind::Click);
    }
    press.began = clock::UnscaledNow();
    press.isHasty = IsHasty(touch.position, press.clickTarget);
    press.isAgain = press.clickTarget && press.clickTarget == all.lastTap.clicked;
    press.event.clicks = CountClicks(press.clickTarget ? press.clickTarget : topmost);
    if (!draggable.empty()) press.dragTarget = draggable.front();
    press.event.dragged = press.dragTarget;
    // Stored before anyone is told: if a handler resets the world, the press goes too and is not
    // put back afterwards.
    all.presses.push_back(press);
    Send(press.downTarget, Kind::Down, press.event);
    // All of them are told, since only the direction of the drag will show which one gets it.
    for (const auto& target : draggable) Send(target, Kind::DragReady, press.event);
}

Ref<Object> WhoWantsDrag(const Ref<Object>& nearest, Vec2 way) {
    // A slider in a list declines a way of (3, 20), so the next one up is asked. If nobody wants
    // it, the nearest gets it.
    for (Ref<Object> at = nearest; at; at = NearestThatTakes(at->Parent(), Kind::Drag)) {
        bool wants = false;
        EachTarget(*at, Kind::Drag, [&](const PointerTarget& target) { wants = wants || target.WantsDrag(way); });
        if (wants) return at;
    }
    return nearest;
}

void Drag(Press& press) {
    if (!press.dragTarget || !press.dragTarget->IsActive() || press.event.delta == Vec2(0)) return;
    if (!press.dragging) {
        // Within this radius the finger may tremble and still click.
        if (glm::distance(press.event.position, press.event.pressPosition) <= input::TapRadius()) return;
        press.dragging = true;
        // Chosen once; later turns of the finger do not hand the drag to another.
        press.dragTarget = WhoWantsDrag(press.dragTarget, press.event.position - press.event.pressPosition);
        press.event.dragged = press.dragTarget;
        // A drag is no click, also when it ends where it began. A list that starts to scroll takes the press from its
        // row.
        press.clickTarget = nullptr;
        // Emptied as it is sent, so that EndPress does not send Up a second time. If the same
        // object takes both, it stays pressed during the drag.
        if (press.downTarget != press.dragTarget) Send(std::exchange(press.downTarget, nullptr), Kind::Up, press.event);
        Send(press.dragTarget, Kind::DragBegin, press.event);
    }
    Send(press.dragTarget, Kind::Drag, press.event);
}

/// Two fingers on one button press it once.
void TakeFromOthers(const Ref<Object>& clicked) {
    // Only buttons: other click targets, such as toggles, hear each finger.
    if (!clicked->Get<Button>()) return;
    for (Press& other : ThePointers().presses)
        if (other.clickTarget == clicked) other.clickTarget = nullptr;
}

void EndPress(Press press) {
    const Vec2 at = press.event.position;
    // Both are looked up before Up is sent, as its handlers may move things and NearMisses gives a
    // control more reach while it is pressed.
    const Ref<Object> meant = press.event.wasCancelled ? nullptr : ui::MeantAt(at);
    const Ref<Object> topmost = press.event.wasCancelled || !press.dragging ? nullptr : ui::TopmostAt(at);
    Send(press.downTarget, Kind::Up, press.event);
    // The finger has to lift over the object that it pressed. After a drag clickTarget is empty,
    // so there is no click.
    const bool isMeant = meant && press.clickTarget && NearestThatTakes(meant.Get(), Kind::Click) == press.clickTarget;
    if (isMeant && !(press.isHasty && Deliberate::IsAsked(*press.clickTarget, press.isAgain)) &&
        !Deliberate::IsResting(*press.clickTarget, press.began)) {
        // Noted, and taken from other fingers, before the click is sent, because its handlers may
        // leave nothing to note it in.
        ThePointers().lastTap.clicked = press.clickTarget;
        TakeFromOthers(press.clickTarget);
        Send(press.clickTarget, Kind::Click, press.event);
    }
    if (!press.dragging) return;
    // Drop comes before DragEnd, so its taker is told while the drag still lasts. A cancelled
    // touch drops nothing, but its drag ends all the same.
    if (topmost) Send(NearestThatTakes(topmost.Get(), Kind::Drop), Kind::Drop, press.event);
    Send(press.dragTarget, Kind::DragEnd, press.event);
}

void FollowTouch(const input::Touch& touch, bool isFirst) {
    auto& presses = ThePointers().presses;
    if (touch.phase == input::Touch::Phase::Began) return BeginPress(touch, isFirst);
    const bool ended = touch.phase == input::Touch::Phase::Ended;
    // The press that ends now was judged against the tap before it when it began, so overwriting
    // this does not affect it.
    if (ended) ThePointers().lastTap = {touch.position, clock::UnscaledNow()};
    if (isFirst && !ended)  // also when it went down on nothing, or rests and something opens below it
        Enter(ui::MeantAt(touch.position).Get(), {.position = touch.position, .finger = touch.finger});
    const auto found = std::ranges::find(presses, touch.finger, &Press::finger);
    if (found == presses.end()) return;
    found->event.delta = touch.position - found->event.position;
    found->event.position = touch.position;
    found->event.wasCancelled = touch.cancelled;
    Press press = *found;  // handlers may reset the whole world
    // Removed before any handler runs; EndPress works on the copy.
    if (ended) presses.erase(found);
    Drag(press);
    if (ended) return EndPress(press);
    const auto still = std::ranges::find(presses, touch.finger, &Press::finger);
    // Written back only if the entry is still there, or a press would survive the reset that
    // removed it.
    if (still != presses.end()) *still = press;
}

/// In the order in which they lie on their canvas, and from the last one back to the first.
void WriteInNextField(const Ref<Component>& focus) {
    const auto writer = focus ? focus->object().Get<TextInput>() : nullptr;
    const auto rect = writer ? writer->object().Get<Rect>() : nullptr;
    if (!rect || !rect->GetCanvas()) return;
    auto fields = rect->GetCanvas()->object().GetAllInChildren<TextInput>();
    // If the writer itself is not interactable it drops out here, and Tab does nothing.
    std::erase_if(fields, [](const auto& field) { return !field->IsInteractable(); });
    const auto self = std::ranges::find(fields, writer);
    if (self == fields.end()) return;
    // A lone field is its own successor: it ends and begins again.
    const Ref<TextInput> next = self + 1 == fields.end() ? fields.front() : self[1];
    writer->End();
    // The handlers of End may have destroyed the next field.
    if (!next) return;
    if (const auto list = next->object().GetInParents<ScrollView>()) list->Reveal(*next->object().Get<Rect>());
    next->Begin();
}

void HandleKeys() {
    const Ref<Component> focus = ThePointers().focus;
    if (!focus) return;
    if (!focus->object().IsActive()) {
        // Cleared directly, not through SetFocus, so that a hidden object gets no Cancel.
        ThePointers().focus = nullptr;
        return;
    }
    if (input::WasPressed("Return")) Send(&focus->object(), Kind::Submit, {});
    if (input::WasPressed("Escape")) {
        ui::SetFocus(nullptr);
        input::TakeKey("Escape");  // an open list goes, its panel stays
    }
    if (input::WasPressed("Tab")) WriteInNextField(focus);
}

}  // namespace

void ui::SetPressGate(std::function<bool(Object&)> mayPress) { ThePointers().mayPress = std::move(mayPress); }
void ui::SetDragGate(std::function<bool(Object&)> mayDrag) { ThePointers().mayDrag = std::move(mayDrag); }
void ui::SetFocus(Ref<Component> target) {
    // The new focus is in place before the old one hears Cancel. Dropdown::Close, called by that
    // event, compares Focus() with itself and so leaves the new one alone.
    const Ref<Component> before = std::exchange(ThePointers().focus, target);
    if (before && before != target) Send(&before->object(), Kind::Cancel, {});
}
Ref<Component> ui::Focus() { return ThePointers().focus; }

std::vector<Ref<Object>> ui::ElementsAt(Vec2 point, const Object* root) {
    std::vector<Ref<Object>> found;
    EachElementAt(point, root, [&found](Object& element) {
        found.emplace_back(&element);
        return true;
    });
    return found;
}

Ref<Object> ui::TopmostAt(Vec2 point) {
    Ref<Object> topmost;
    EachElementAt(point, nullptr, [&topmost](Object& element) {
        topmost = &element;
        return false;
    });
    return topmost;
}

float ui::FingerSize() {
    constexpr float Units = 81;  // 7 mm of a sheet that is 1280 x 720 on a phone of 6 inches
    // The tighter side decides: 2560 x 1440 gives 162 pixels, 1280 x 1024 still 81.
    return Units * std::min(ScreenSize().x / 1280, ScreenSize().y / 720);
}

Ref<Object> ui::MeantAt(Vec2 point) {
    const Ref<Object> topmost = TopmostAt(point);
    auto near = NearMisses(point, topmost);
    std::ranges::sort(near, {}, &NearMiss::distance);
    // Nearest first, but only if it is really seen at its edge; one hidden there by a mask or
    // another element is passed over. A finger just beside a small button on a panel thus gets the
    // button, and without such a button the panel.
    for (const NearMiss& one : near)
        if (const auto seen = TopmostAt(one.edge); seen && seen->IsInside(*one.control)) return one.control;
    return topmost;
}

bool ui::IsPointerOverElement() {
    // A finger gets the wider reach of MeantAt, a hovering pointer only what lies exactly under
    // it.
    if (!input::Touches().empty()) return bool(MeantAt(input::Touches().front().position));
    const auto hover = input::Hover();
    return hover && TopmostAt(*hover);
}

void ui::HandlePointer() {
    HandleKeys();
    // By value and asked for anew each time: a press may end the scene, and the play with it.
    for (std::size_t i = 0; i < input::Touches().size(); ++i) FollowTouch(input::Touch(input::Touches()[i]), i == 0);
    // Read after the touches were handled, since that may have changed them.
    const auto touches = input::Touches();
    const auto hover = input::Hover();
    if (touches.empty()) {
        // A lifted finger has left the screen: told one frame later, so that the frame of the release still knows
        // what was under it.
        const PointerEvent event{.position = hover.value_or(Vec2(0)), .finger = -1};
        if (hover)
            Enter(TopmostAt(*hover).Get(), event);
        else if (!ThePointers().entered.empty())
            Enter(nullptr, event);
    }
    if (input::Wheel() != 0) {
        // Without touch or hover the point lies outside of the screen.
        const Vec2 at = touches.empty() ? hover.value_or(Vec2(-1)) : touches.front().position;
        if (const auto topmost = TopmostAt(at)) {
            Send(NearestThatTakes(topmost.Get(), Kind::Scroll), Kind::Scroll,
                 {.position = at, .delta = {0, input::Wheel()}});
            // Taken even if nothing under the pointer scrolls.
            input::TakeWheel();  // what lies behind it comes no nearer
        }
    }
}

// Checks from the outside in and names the first obstacle; an empty text means that there is none.
// Only the middle of the element is tested, and with TopmostAt, so the reach of a finger does not
// help.
std::string ui::WhyNotPressable(const Object& element) {
    const auto path = [](const Object& object) {
        return object.Parent() ? object.Parent()->Name() + "/" + object.Name() : object.Name();
    };
    if (!element.IsActive()) return "is hidden";
    const auto rect = element.Get<Rect>();
    if (!rect) return "is no element of the interface";
    const Vec2 middle = rect->ScreenCenter();
    if (!Box{Vec2(0), ScreenSize()}.Contains(middle)) return "lies outside of the screen";
    for (const Object* around = element.Parent(); around; around = around->Parent())
        if (around->Get<Mask>() && !around->Get<Rect>()->ContainsScreenPoint(middle))
            return "lies outside of " + path(*around);
    const auto topmost = TopmostAt(middle);
    if (!topmost) return "takes no presses";
    // Both ways count: the topmost may be a label on the element, or a button of which the element
    // is a part.
    if (!topmost->IsInside(element) && !element.IsInside(*topmost)) return "lies below " + path(*topmost);
    if (!Allows(ThePointers().mayPress, *topmost)) return "may not be pressed now";
    if (std::ranges::any_of(WhoTakesDrags(*topmost), Glides)) return "still glides along with its list";
    // The first kind that finds a taker decides, and the others are not looked at.
    for (const Kind kind : {Kind::Click, Kind::Down, Kind::Up}) {
        const auto taker = NearestThatTakes(topmost.Get(), kind);
        if (!taker) continue;
        bool isOn = false;
        EachTarget(*taker, kind, [&isOn](const PointerTarget& target) {
            const auto* control = dynamic_cast<const Control*>(&target);
            // One target that is on is enough, and what is no Control cannot be switched off.
            isOn = isOn || !control || control->IsInteractable();
        });
        return isOn ? "" : "is switched off";
    }
    return "does nothing when it is pressed";
}

}  // namespace engine
