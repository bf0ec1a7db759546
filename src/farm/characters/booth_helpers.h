#pragma once

namespace tundrel {

/// Nobody goes to the market with an empty booth: of those who still wait at the gate, an alpaca and a helper come
/// along.
void FillEmptyBooth();

}  // namespace tundrel
