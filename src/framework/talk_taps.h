#pragma once

namespace tundrel {

/// Who taps his way through a talk mostly taps once too often. That tap is not meant for what lay behind the paper.
void TalkWasTappedAway();
bool IsTapTooMany();  ///< the finger that has just come down is such a one

}  // namespace tundrel
