#include "ui/item_ui_element.h"

#include "engine/scene/type.h"

namespace tundrel {

static const engine::KnownType<ItemUIElement> known("ItemUIElement");

}  // namespace tundrel
