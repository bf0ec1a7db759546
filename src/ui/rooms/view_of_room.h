#pragma once

#include "engine/scene/object.h"

namespace tundrel {

class Building;
class SubjectLight;

/// The room rises above a bar of this height at the lower edge, until the bar is gone.
void ShowAboveBar(const Building& room, float height);
void BarIsGone();
/// The room, with all that work together with it, stands beside its sheet.
void ShowBesideSheet(const Building& room, bool hasShelf = false);
/// The same, so near that only it is seen, and who works there alone. Without anybody, or with several, it is seen
/// whole.
void LookInBesideSheet(const Building& room, bool hasShelf = false);
/// When its sheet closes, the view stays long enough for the feast in a room that has just grown.
void StayForFeast(const Building& room);
/// The same in the light, beside somebody at the right who speaks of it.
void ShowBesideSpeaker(const Building& room, SubjectLight& light);
/// Whoever speaks at the right stands in the light himself, wherever he is on the farm.
void ShowSpeakerHimself(engine::Object& somebody, SubjectLight& light);

}  // namespace tundrel
