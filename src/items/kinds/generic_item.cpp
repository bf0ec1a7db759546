#include "items/kinds/generic_item.h"

#include "items/saved_kind.h"

namespace tundrel {

const SavedKind GenericItem::Saved{0, TYPEGENERICITEM, &SavedKind::New<GenericItem>, {}};

}  // namespace tundrel
