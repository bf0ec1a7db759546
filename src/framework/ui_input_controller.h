#pragma once

#include <string>
#include <vector>

#include "data/ids.h"
#include "engine/scene/object.h"
#include "items/grid_setup.h"

namespace tundrel {

/// Which bubbles answer a tap.
enum class PressableType : int { NoneLocked, UseBreeding, UseShearing, UseTraining, UseGrowUp, UseBuilding, AllLocked };

/// What the guided steps forbid while they lead the player. An empty list allows everything.
struct UIInputControllerBehaviour {
    struct GridCell {
        int GridID = 0;
        GridPos Cell;

        bool operator==(const GridCell&) const = default;
    };
    using Elements = std::vector<engine::Ref<engine::Object>>;

    static inline Elements LockedAllowedUIElement;   // only these can be pressed, and no list moves
    static inline Elements AllwaysAllowedUIElement;  // these and all in them can be pressed nevertheless
    static inline Elements BlockedUIElement;
    static inline Elements LockedAllowed3DUIElement;           // on the maps
    static inline std::vector<uint> AllowedUniqueInterAction;  // rooms and characters by their items
    static inline std::vector<uint> AllowedUniqueDrag;
    static inline std::vector<uint> AllowedUniqueDragRoomTarget;
    static inline std::vector<GridCell> AllowedGridCellsTarget;
    static inline std::vector<std::string> AllowedBuildingRoomTarget;
    static inline tundrel::PressableType PressableType = tundrel::PressableType::NoneLocked;

    static inline bool DisableCameraMovement = false;  // no panning, no zooming
    static inline bool DisableClickZoom = false;       // a tap does not cut a camera on its way
    static inline bool DisableBaseEditing = false;
    static inline bool DisableSpecialEvent = false;
    static inline bool DisableSalvage = false;

    static void AllowAll();  ///< the steps are over
    static void GuardPresses();
    static bool MayPress(const engine::Object& topmost);
};

}  // namespace tundrel
