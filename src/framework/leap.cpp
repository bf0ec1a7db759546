#include "framework/leap.h"

#include "engine/scene/feel.h"

namespace tundrel {

using namespace engine;

void Leap(Object& thing, const Object& from) {
    feel::Rest(thing);
    const Vec4 there = glm::inverse(thing.Parent()->WorldMatrix()) * Vec4(from.WorldPosition(), 1);
    feel::Land(thing, Vec3(there)).RealTime();
}

}  // namespace tundrel
