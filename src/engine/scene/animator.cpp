#include "engine/scene/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/supply.h"
#include "engine/scene/controller.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"

namespace engine {

namespace {

using Kind = Controller::State::Kind;

/// After whoever sets parameters in a frame, before whatever hangs on the figure.
const KnownType<Animator> s_known({.order = -100});

std::map<std::string, std::shared_ptr<const Controller>>& Controllers() {
    static std::map<std::string, std::shared_ptr<const Controller>> controllers;
    return controllers;
}

}  // namespace

void animators::Add(const std::string& name, std::string_view xml) {
    Controllers()[name] = std::make_shared<Controller>(ReadController(xml, name + ".xml"));
}

std::shared_ptr<const Controller> animators::Find(const std::string& name) {
    auto found = Controllers().find(name);
    if (found == Controllers().end() && supply::Fetch(supply::Kind::Animator, name)) found = Controllers().find(name);
    return found == Controllers().end() ? nullptr : found->second;
}

Animator::Animator() = default;
Animator::~Animator() = default;

bool Animator::Ready() {
    if (m_plan) return true;
    if (m_controller.empty()) return false;
    m_plan = animators::Find(m_controller);
    if (!m_plan) {
        log::Error("there is no animator '" + m_controller + "' for " + Describe(*this));
        m_controller.clear();
        return false;
    }
    m_values = m_plan->starts;
    m_layers.assign(m_plan->layers.size(), {});
    FindFigure();
    return true;
}

void Animator::FindFigure() {
    if (!m_figure) m_figure = object().GetInChildren<Animated>(true);
}

void Animator::SetController(const std::string& name) {
    if (name == m_controller) return;
    m_controller = name;
    if (m_objects) {  // the next one finds all as it was built
        m_objects->ResetPose();
        m_objects->Finish();
    }
    m_objects = nullptr;
    m_plan = nullptr;
    if (Ready() && object().IsActive()) Shown();
}

void Animator::SetFloat(Name name, float value) {
    if (!Ready()) return;
    if (int parameter = m_plan->Parameter(name); parameter >= 0) m_values[std::size_t(parameter)] = value;
}

float Animator::GetFloat(Name name) const {
    int parameter = m_plan ? m_plan->Parameter(name) : -1;
    return parameter >= 0 ? m_values[std::size_t(parameter)] : 0;
}

void Animator::Play(Name state, int layer, float from) {
    if (!Ready()) return;
    for (int i = 0; i < int(m_layers.size()); ++i) {
        int found = layer < 0 || layer == i ? m_plan->layers[std::size_t(i)].Find(state) : -1;
        if (found < 0) continue;
        Enter(i, found, 0);
        Layer& now = m_layers[std::size_t(i)];
        if (now.chosen < 0) now.chosen = m_plan->layers[std::size_t(i)].FreeChoice(m_values);
        // Whoever plays what is there without a reason wants a fresh start: the parameters lead on from it.
        now.playedAgainst = found == m_plan->layers[std::size_t(i)].start ? -1 : now.chosen;
        now.time = double(from) * Length(i, found);
        if (now.time > 0) now.called = now.time;
        return;
    }
}

/// One that was never shown plays nothing.
const Animator::Layer& Animator::LayerNow(int layer) const {
    static const Layer none;
    return m_plan ? m_layers.at(std::size_t(layer)) : none;
}

Name Animator::State(int layer) const {
    const Layer& now = LayerNow(layer);
    return now.state < 0 ? Name() : m_plan->layers[std::size_t(layer)].states[std::size_t(now.state)].name;
}

float Animator::StateTime(int layer) const {
    const Layer& now = LayerNow(layer);
    if (now.state < 0) return 0;
    float length = Length(layer, now.state);
    return length > 0 ? float(now.time / length) : 1;
}

void Animator::Shown() {
    if (!Ready()) return;
    FindFigure();  // it may have come or changed since
    if (!m_objects && !m_plan->objects.clips.empty())
        m_objects = std::make_unique<ObjectFigure>(object(), m_plan->objects);
    for (int i = 0; i < int(m_layers.size()); ++i) Choose(i);
    Pose();  // so that nobody sees it unposed before its first frame
}

void Animator::Hidden() {
    if (!m_plan || KeepsState) return;
    m_values = m_plan->starts;
    m_layers.assign(m_plan->layers.size(), {});
}

void Animator::LateFrame() {
    if (!Ready()) return;
    float seconds = (RealTime ? clock::UnscaledDelta() : clock::Delta()) * Speed;
    for (int i = 0; i < int(m_layers.size()); ++i) {
        Advance(i, seconds);
        CallEvents(i);
        if (!object().IsActive()) return;
        if (i < int(m_layers.size())) Choose(i);
    }
    Pose();
}

void Animator::Advance(int index, float seconds) {
    Layer& now = m_layers[std::size_t(index)];
    now.last = now.time;
    if (now.state >= 0) now.time += seconds * SpeedOf(index, now.state);
    if (now.before < 0) return;
    now.beforeTime += seconds * SpeedOf(index, now.before);
    now.faded += seconds / now.fade;
    if (now.faded >= 1) now.before = -1;
}

/// Operations may do anything to this animator: what comes after them is asked anew.
void Animator::CallEvents(int index) {
    const Layer now = m_layers[std::size_t(index)];
    m_layers[std::size_t(index)].called = now.time;
    if (now.state < 0) return;
    const auto plan = m_plan;
    Name clip = ClipOf(index, now.state);
    Animated* figure = FigureOf(clip);
    if (!figure || figure->Events(clip).empty()) return;

    double length = figure->ClipLength(clip);
    double end = figure->ClipLoops(clip) ? now.time : std::min(now.time, length);
    double pass = length > 0 ? std::floor(std::max(now.called, 0.0) / length) * length : 0;
    for (; pass <= end; pass += length) {
        for (std::size_t i = 0; i < figure->Events(clip).size(); ++i) {
            const ClipEvent event = figure->Events(clip)[i];
            if (pass + event.time <= now.called || pass + event.time > end) continue;
            Call(event.call);
            if (m_plan != plan || m_layers[std::size_t(index)].state != now.state) return;
        }
        if (length <= 0) return;
    }
}

/// The components beside the animator have it, or else the nearest ones above.
void Animator::Call(Name operation) {
    if (!CallOperation(object(), operation))
        log::Error(Describe(*this) + " calls " + operation.Text() + ", which nothing around it knows");
}

void Animator::Choose(int index) {
    const auto& plan = m_plan->layers[std::size_t(index)];
    Layer& now = m_layers[std::size_t(index)];
    const int free = now.chosen = plan.FreeChoice(m_values);
    if (now.state < 0) Enter(index, free, 0);
    if (now.state == free) now.playedAgainst = -1;  // from now on it is there in its own right

    const auto& state = plan.states[std::size_t(now.state)];
    const double sinceEnd = SinceEnd(index), frame = now.time - now.last;
    for (auto& way : state.ways) {
        if ((way.atEnd && sinceEnd < 0) || !way.condition.Holds(m_values)) continue;
        way.condition.Take(m_values);
        Enter(index, way.to, way.fade < 0 ? plan.states[std::size_t(way.to)].fade : way.fade);
        if (way.atEnd && sinceEnd < frame) now.time = sinceEnd;  // one movement leads into the next without a halt
        return;
    }
    for (std::size_t i = 0; i < plan.states.size(); ++i) {
        auto& other = plan.states[i];
        if (other.kind != Kind::Once || !other.condition.Holds(m_values)) continue;
        other.condition.Take(m_values);
        return Enter(index, int(i), other.fade);
    }
    const bool isThrough = now.time >= Length(index, now.state);
    bool isFree =
        state.kind == Kind::Once ? isThrough && !state.holds : state.kind == Kind::WhileTrue || now.state == plan.start;
    // What Play began stays until the parameters choose something else than they did then.
    if (isFree && free != now.state && free != now.playedAgainst)
        Enter(index, free, plan.states[std::size_t(free)].fade);
}

/// Below 0 its clip is not through. One that loops is so once in every round, in a single frame.
double Animator::SinceEnd(int index) const {
    const Layer& now = m_layers[std::size_t(index)];
    const double length = Length(index, now.state);
    const Name clip = ClipOf(index, now.state);
    Animated* figure = FigureOf(clip);
    if (now.time < length || length <= 0 || !figure || !figure->ClipLoops(clip)) return now.time - length;
    const double round = std::fmod(now.time, length);
    return round < now.time - now.last ? round : -1;
}

void Animator::Enter(int index, int state, float fade) {
    Layer& now = m_layers[std::size_t(index)];
    bool fades = fade > 0 && now.state >= 0 && now.time > 0;  // nobody has seen what has not played
    now = {
        .state = state, .before = fades ? now.state : -1, .beforeTime = now.time, .fade = fade, .chosen = now.chosen};
}

void Animator::Pose() {
    if (Animated* figure = m_figure.Get()) figure->ResetPose();
    if (m_objects) m_objects->ResetPose();
    auto apply = [this](int layer, int state, double time, float weight) {
        Name clip = ClipOf(layer, state);
        if (Animated* figure = FigureOf(clip)) figure->Apply(clip, float(time), weight);
    };
    for (int i = 0; i < int(m_layers.size()); ++i) {
        const Layer& now = m_layers[std::size_t(i)];
        if (now.before >= 0) apply(i, now.before, now.beforeTime, 1);
        if (now.state >= 0) apply(i, now.state, now.time, now.before >= 0 ? now.faded : 1);
    }
    if (m_objects) m_objects->Finish();
}

Name Animator::ClipOf(int layer, int state) const {
    return m_plan->layers[std::size_t(layer)].states[std::size_t(state)].clip;
}

Animated* Animator::FigureOf(Name clip) const {
    return m_objects && m_objects->HasClip(clip) ? m_objects.get() : m_figure.Get();
}

float Animator::Length(int layer, int state) const {
    Name clip = ClipOf(layer, state);
    if (const ObjectClip* own = m_plan->objects.Find(clip)) return own->length;
    return m_figure ? m_figure->ClipLength(clip) : 0;
}

float Animator::SpeedOf(int layer, int state) const {
    auto& plan = m_plan->layers[std::size_t(layer)].states[std::size_t(state)];
    return plan.speedParameter < 0 ? plan.speed : m_values[std::size_t(plan.speedParameter)];
}

}  // namespace engine
