#pragma once

namespace tundrel {

class Building;
class SubjectLight;

/// The room, with all that work together with it, stands beside its sheet.
void ShowBesideSheet(const Building& room, bool hasShelf = false);
/// The same in the light, beside somebody at the right who speaks of it.
void ShowBesideSpeaker(const Building& room, SubjectLight& light);

}  // namespace tundrel
