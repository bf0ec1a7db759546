#pragma once

#include <map>
#include <string>
#include <vector>

#include "data/enums.h"
#include "data/feature_tables.h"
#include "engine/base/shared.h"

namespace tundrel {

class Item;

/// The lucky wheel: what lies on it, where it stops, and what that brings. Nothing here needs a panel.
namespace lucky_wheel {

/// A part of the wheel. The first one is above, the others follow like the hours.
struct WheelPart {
    Rarity PartRarity{};
    RewardTag rewardTag{};
};
using Rolled = std::map<Rarity, std::vector<RewardTag>>;

constexpr int SpinsPerDay = 3;

/// Other rewards for each rarity, as many as the wheel has parts of it; none twice.
Rolled RollRewards();
std::vector<WheelPart> LayOut(const Rolled& rewards);

/// `spin` is the one that is taken, counted from 1 over all days: the first ones are the same for everybody.
Rarity RollRarity(const SpinningWheelInfoData& chances, int spin);
/// From the third spin on the pigment is certain as soon as it lies there, until it was won once.
int GetRolledIndex(const std::vector<WheelPart>& parts, const SpinningWheelInfoData& chances, int spin,
                   bool hasPigment);

std::string PictureOf(RewardTag tag);
int AmountOf(RewardTag tag);
/// Gives it to the player. What comes back is for showing only.
std::vector<engine::Shared<Item>> Pay(RewardTag tag);

}  // namespace lucky_wheel
}  // namespace tundrel
