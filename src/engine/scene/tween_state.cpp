#include "engine/scene/tween_state.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

#include "engine/base/clock.h"
#include "engine/base/log.h"

namespace engine {

using detail::TweenState;

namespace {
constexpr double Tolerance = 1e-6;
std::vector<std::shared_ptr<TweenState>> s_tweens;  // those that play by themselves
}  // namespace

double TweenState::Total() const {
    return loops < 0 ? std::numeric_limits<double>::infinity() : delay + length * loops;
}

/// The next moment after this one at which something in it begins, comes round or ends.
double TweenState::NextStop(double after) const {
    double next = std::numeric_limits<double>::infinity();
    const auto offer = [&](double stop) {
        if (stop > after && stop < next) next = stop;
    };
    offer(0);
    offer(delay);
    offer(Total());
    if (length <= Tolerance || after >= Total()) return next;
    const double passes = std::max(0.0, std::floor((after - delay) / length));
    const double start = passes > 0 ? delay + passes * length : delay;
    offer(start + length);
    for (auto& part : parts) offer(start + part.start + part.tween->NextStop(after - start - part.start));
    return next;
}

/// Whoever ends the target in a call of its own still hears all that comes at the same moment, but nothing later.
void TweenState::Go(double time, Voice voice) {
    time -= delay;
    if (isOver || time < -Tolerance || EndIfForsaken()) return;
    if (!hasBegun && track) track->Begin(relative);
    hasBegun = true;

    while (!isOver) {
        double at = time - passStart;
        if (pass > 0 && at <= Tolerance && length > Tolerance) return;  // the end of a pass is seen for a frame
        if (partsAt < 0 && pass > 0 && !IsBackwards())
            for (auto& part : std::views::reverse(parts)) part.tween->Rewind();
        bool ends = at >= length - Tolerance;
        Play(ends ? length : std::max(at, 0.0), voice);
        if (!ends || isOver) return;
        ++pass;
        bool isLast = loops >= 0 && pass >= loops;
        isOver = isLast;
        Raise(onPass, voice);
        if (isLast) return Raise(onEnd, voice);
        if (length <= Tolerance) return;  // without end and without length: one pass a frame
        if (EndIfForsaken()) return;
        passStart += length;
        partsAt = -1;
    }
}

void TweenState::Play(double at, Voice voice) {
    if (parts.empty() || IsBackwards())
        ShowPass(IsBackwards() ? length - at : at);
    else
        PlayParts(at, voice);
}

/// Stops at each start and end on the way: a part that follows another reads what that one left, however long the
/// frame was, and end calls come in the order of time.
void TweenState::PlayParts(double to, Voice voice) {
    do {
        double next = to;
        for (auto& [start, tween] : parts) next = std::min(next, start + tween->NextStop(partsAt - start + Tolerance));
        partsAt = next;
        for (std::size_t i = 0; i < parts.size() && !isOver; ++i) parts[i].tween->Go(next - parts[i].start, voice);
    } while (partsAt < to && !isOver && !EndIfForsaken());
}

void TweenState::ShowPass(double at) {
    if (track) {
        if (!track->Target()) return;
        float share = length > Tolerance ? float(at / length) : at < 0 ? 0.0f : 1.0f;
        track->Apply(share, curve.IsEmpty() ? Eased(ease, share) : curve.At(share));
    }
    // What ends later has not been touched yet on the way back; what began earlier has the last word.
    for (auto& [start, tween] : std::views::reverse(parts))
        if (at - start < tween->Total()) tween->Show(at - start);
}

void TweenState::Show(double time) {
    if (!hasBegun || isKilled) return;
    time -= delay;
    if (length <= Tolerance) return ShowPass(time);
    double last = loops < 0 ? std::numeric_limits<double>::infinity() : length * loops;
    double at = std::clamp(time, 0.0, last);
    double shown = std::floor(at / length);
    if (shown >= last / length) shown = double(loops - 1);
    bool isBackwards = forthAndBack && std::fmod(shown, 2) == 1;
    at -= shown * length;
    ShowPass(isBackwards ? length - at : at);
}

void TweenState::Rewind() {
    for (auto& part : std::views::reverse(parts)) part.tween->Rewind();
    Show(-1);
    isOver = isKilled;
    pass = 0;
    passStart = 0;
    partsAt = -1;
}

void TweenState::Raise(const std::vector<std::function<void()>>& calls, Voice voice) {
    if (voice == Voice::Silent) return;
    for (std::size_t i = 0; i < calls.size() && !isKilled; ++i) {
        auto call = calls[i];  // calls may add others
        Guarded("a call of a tween", call);
    }
}

void TweenState::End() {
    isKilled = isOver = true;
    for (auto& part : parts) part.tween->End();
}

void TweenState::Kill(const Referable& target) {
    for (auto& part : parts) part.tween->Kill(target);
    const Referable* own = track ? track->Target() : nullptr;
    auto* component = dynamic_cast<const Component*>(own);
    if (own && (own == &target || (component && &component->object() == &target))) End();
}

bool TweenState::Moves(const Referable& target) const {
    return !isOver && ((track && track->Target() == &target) ||
                       std::ranges::any_of(parts, [&](auto& part) { return part.tween->Moves(target); }));
}

/// When all that it moves is gone, nobody is left to hear of its end.
bool TweenState::EndIfForsaken() {
    int all = 0, living = 0;
    CountTargets(all, living);
    if ((all > 0 && living == 0) || (hasOwner && !owner)) End();
    return isKilled;
}

void TweenState::CountTargets(int& all, int& living) const {
    if (track) {
        ++all;
        living += track->Target() && !isKilled;
    }
    for (auto& part : parts) part.tween->CountTargets(all, living);
}

void tweens::Add(std::shared_ptr<TweenState> tween) {
    tween->bornIn = clock::Frame();
    s_tweens.push_back(std::move(tween));
}

void tweens::KillAll(const Referable& target) {
    for (auto& tween : s_tweens)
        if (!tween->isPart) tween->Kill(target);
}

bool tweens::IsAnyOn(const Referable& target) {
    return std::ranges::any_of(s_tweens, [&](auto& tween) { return !tween->isPart && tween->Moves(target); });
}

void tweens::Run() {
    for (std::size_t i = 0, count = s_tweens.size(); i < count; ++i) {
        auto& tween = *s_tweens[i];
        if (tween.isPart || tween.isOver) continue;
        if (tween.bornIn != clock::Frame()) tween.elapsed += tween.realTime ? clock::UnscaledDelta() : clock::Delta();
        if (!Guarded("a tween", [&] { tween.Go(tween.elapsed, TweenState::Voice::Calls); })) tween.isOver = true;
    }
    std::erase_if(s_tweens, [](auto& tween) { return tween->isPart || tween->isOver; });
}

void tweens::Clear() { s_tweens.clear(); }

}  // namespace engine
