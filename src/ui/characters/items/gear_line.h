#pragma once

#include "engine/base/shared.h"
#include "engine/ui/text.h"

namespace tundrel {

class Item;

/// How strong an outfit is, and the way to make it stronger. All else has no such line.
namespace gear_line {

void Show(engine::Object& button, engine::Text& level, const Item& item);
void Open(const engine::Shared<Item>& item, bool whileComparing);

}  // namespace gear_line
}  // namespace tundrel
