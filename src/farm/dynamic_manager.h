#pragma once

#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/scene/object.h"
#include "items/look.h"

namespace tundrel {

class Character;

/// Shows the farm's characters; there is none outside the farm.
class DynamicManager : public engine::Component {
public:
    static engine::Ref<DynamicManager> Instance;
    static LookStats DefaultLookstats;  // of wool that comes from no alpaca

    virtual void SpawnDynamic(const engine::Shared<Character>& character, engine::Vec3 position) = 0;
    virtual void DestroyDynamicView(engine::Object& view) = 0;
    virtual void RemoveFromInvisibleRoom(Character& character) = 0;  ///< it stood in no room and was parked
    virtual bool IsDragging() const { return false; }                ///< the player holds one of them
};

}  // namespace tundrel
