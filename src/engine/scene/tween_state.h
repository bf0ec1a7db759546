#pragma once

#include <vector>

#include "engine/scene/tween.h"

namespace engine::detail {

/// A tween as it plays. All times are seconds since it began, its own delay included.
struct TweenState {
    std::unique_ptr<Track> track;  // none for sequences, intervals and calls
    struct Part {
        double start;
        std::shared_ptr<TweenState> tween;
    };
    std::vector<Part> parts;
    double length = 0;  // of one pass

    engine::Ease ease = engine::Ease::OutQuad;
    Curve curve;
    double delay = 0;
    int loops = 1;  // below 0: without end
    bool forthAndBack = false;
    bool realTime = false;
    bool relative = false;
    Ref<const Referable> owner;
    bool hasOwner = false;
    std::vector<std::function<void()>> onPass, onEnd;

    int bornIn = 0;  // the frame
    bool isPart = false;
    bool hasBegun = false;
    bool isOver = false;
    bool isKilled = false;  // and does not come back with the next pass of its sequence
    double elapsed = 0;     // only of what plays by itself
    double passStart = 0;
    double partsAt = -1;  // how far the parts have played in this pass
    int pass = 0;

    double Total() const;
    double NextStop(double after) const;
    enum class Voice { Calls, Silent };
    void Go(double time, Voice voice);
    void Show(double time);
    void Rewind();
    void End();  ///< for good, with all its parts
    void Kill(const Referable& target);
    bool Moves(const Referable& target) const;  ///< or will, in a later part

private:
    void Play(double at, Voice voice);
    void PlayParts(double to, Voice voice);
    void ShowPass(double at);
    void Raise(const std::vector<std::function<void()>>& calls, Voice voice);
    bool IsBackwards() const { return forthAndBack && pass % 2 == 1; }
    bool EndIfForsaken();
    void CountTargets(int& all, int& living) const;
};

}  // namespace engine::detail

namespace engine::tweens {
void Add(std::shared_ptr<detail::TweenState> tween);
void KillAll(const Referable& target);
bool IsAnyOn(const Referable& target);
void Run();
void Clear();
}  // namespace engine::tweens
