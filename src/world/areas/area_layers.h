#pragma once

#include "engine/render/visual.h"
#include "engine/scene/object.h"

/// What lies over what on the map of a land. The road goes through it in three rows; the lower ones are nearer.
namespace tundrel::area_layers {

constexpr int Light = -1000, Far = -900, Ground = -800, Road = -700, Landmark = -650, Thread = -600;
constexpr int Scene = 0, Goods = 1, Market = 10, Visitor = 30, Arrow = 50;  // within a row
constexpr int Berries = 400, Front = 500;

inline int RowOf(float y) { return 100 * (y > -0.4f ? 0 : y > -1.97f ? 1 : 2); }

/// Puts a whole tree of drawings into its row.
inline void Lift(const engine::Object& tree, int order) {
    for (const auto& drawing : tree.GetAllInChildren<engine::Visual>(true)) drawing->Order += order;
}

}  // namespace tundrel::area_layers
