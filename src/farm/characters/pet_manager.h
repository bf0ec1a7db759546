#pragma once

#include "engine/base/shared.h"
#include "engine/scene/component.h"

namespace tundrel {

class Pet;

/// Lets the pets roam; there is none outside the farm.
class PetManager : public engine::Component {
public:
    static inline engine::Ref<PetManager> Instance;

    virtual void ApplyMoveableToInvisableRoom(const engine::Shared<Pet>& pet) = 0;  ///< it has just come
};

}  // namespace tundrel
