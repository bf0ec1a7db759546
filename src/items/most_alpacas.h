#pragma once

namespace tundrel {

/// No farm has more places than that, however many stables and certificates it has.
constexpr int MostAlpacas = 40;

}  // namespace tundrel
