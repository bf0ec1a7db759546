#pragma once

namespace tundrel {

class Building;

/// The room, with all that work together with it, stands beside its sheet.
void ShowBesideSheet(const Building& room, bool hasShelf = false);

}  // namespace tundrel
