#pragma once

namespace tundrel {

class Building;

/// The room, with all that work together with it, stands beside its sheet.
void ShowBesideSheet(const Building& room, bool hasShelf = false);
/// The same above a drawer of this height, and so near that the walls are out of sight.
void ShowAboveDrawer(const Building& room, float height);
/// The same beside somebody who speaks of it.
void ShowBesideSpeaker(const Building& room);

}  // namespace tundrel
