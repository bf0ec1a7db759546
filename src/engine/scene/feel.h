#pragma once

#include <functional>

#include "engine/scene/tween.h"

/// How paper moves. Every moment is made of these words: nobody writes a time or an ease of his own.
///
///     feel::Hop(*alpaca);                     she is glad
///     feel::Fly(coin, purse).OnEnd(Count);    from a hand into a counter
///
/// A word begins from where and how large the thing is at rest: one that still plays on it is completed first. Heights
/// are in the unit of what moves. Times are those of the game; the interface adds `.RealTime()`.
namespace engine::feel {

Tween Squash(Object& thing, float strength = 1);  ///< something has touched it; half as much with .5
/// Falls from there into its place, and squashes. The call comes in the frame of the touch: dust, a sound.
Tween Land(Object& thing, Vec3 from, std::function<void()> touches = {}, float strength = 1);
Tween Hop(Object& thing, float height = 0.4f);       ///< celebrates; with .1 it notices. Two never together: .1 s apart
Tween Fly(Object& thing, Vec3 to, float arc = 150);  ///< tumbles over to a mouth or a counter; shrinks on arrival

Tween Follow(Object& thing, int line);  ///< pops up on paper that has just arrived, after the lines before it

/// Gives under the finger, `share` of its size, and springs past where it was when it is let go. Size is that at rest.
Tween Press(Object& thing, Vec3 size, float share);
Tween Release(Object& thing, Vec3 size, float share);

/// Darkness says "look here" and gives the world back: 0 while it is at its darkest, then 1. So long after it fell.
float Lifted(float seconds);

/// Swings below what holds it: degrees against the way that this goes.
struct Hang {
    float angle = 0, speed = 0;
    float Swing(float unitsPerSecond, float seconds);
};

Tween TurnRound(Object& paper);  ///< first seen as before, then narrow, then from the other side

void Rest(Object& thing);  ///< ends the word that plays on it

}  // namespace engine::feel
