#pragma once

#include <functional>

#include "engine/base/shared.h"
#include "engine/ui/image.h"

namespace tundrel {

class Item;

/// Somebody's face, as soon as it has been painted. Until then the picture is hidden. Whoever uses the picture again
/// says whether it is still his.
void ShowPortrait(engine::RawImage& picture, const engine::Shared<Item>& who, std::function<bool()> isStillHis = {});

/// The sheet of an alpaca or a worker. Who must stay can't be sold or let go there.
void OpenSheetOf(const engine::Shared<Item>& who, bool mustStay);

}  // namespace tundrel
