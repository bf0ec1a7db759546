#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace tundrel {

class Pet;

/// Lets the pets roam; there is none outside the farm.
class PetManager : public engine::Component {
public:
    static inline engine::Ref<PetManager> Instance;

    virtual void ApplyMoveableToInvisableRoom(const std::shared_ptr<Pet>& pet) = 0;  ///< it has just come
};

}  // namespace tundrel
