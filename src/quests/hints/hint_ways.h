#pragma once

#include <functional>
#include <optional>

#include "engine/base/shared.h"
#include "quests/hints/hint.h"

namespace tundrel {

class Building;
class Character;
class Item;
class OverWorldManager;
enum class MapPlace : int;

/// Ways that several hints share.
namespace hints {

/// Whatever he is looking at, he sees his farm.
void GoHome();

/// The view goes to the room, which is chosen there: its buttons rise. Rooms that work together are chosen as one.
std::function<void()> Choose(const engine::Shared<Building>& room);
std::function<void()> LookAt(const engine::Shared<Character>& somebody);
HintTarget BodyOf(const engine::Shared<Character>& somebody);

void PointAt(engine::Vec3 placeOnFarm);

OverWorldManager& Maps();
HintRow OpenMap(int land, std::optional<int> market = {});  ///< there, counted from 0
HintRows WayTo(MapPlace place, HintStep tap, int nearLand = 0);

// Who goes to the market
HintRow OpenShowcase();
/// On the card of somebody of the team, or of the first free place for one of his kind.
HintTarget OnCard(const char* button, std::function<engine::Shared<Item>()> member, bool isAlpaca);
engine::Ref<engine::Object> TeamButtonOf(const Item& member);  ///< on the bill before a match

/// On the shelf or in the list of that panel: something to put on.
HintRow Take(const char* panel, std::function<engine::Shared<Item>()> thing);
HintRow PutOn();

}  // namespace hints
}  // namespace tundrel
