#pragma once

#include "engine/base/shared.h"
#include "engine/ui/image.h"

namespace tundrel {

class Item;

/// Somebody's face, as soon as it has been painted. Until then the picture is hidden.
void ShowPortrait(engine::RawImage& picture, const engine::Shared<Item>& who);

}  // namespace tundrel
