#include "items/kinds/character_model.h"

#include <cmath>

#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/feel.h"
#include "items/interfaces.h"

namespace tundrel {

void CharacterModel::Face(engine::Object& figure, engine::Vec3 direction) {
    if (std::abs(direction.x) <= 0.1f) return;
    const engine::Quat now = figure.Rotation(), toTheLeft(1, 0, 0, 0), toTheRight(0, 0, 1, 0);
    // Only the turn about the vertical axis is a new one.
    const engine::Quat turn(now.w, 0, now.y, 0);
    const auto rest = glm::dot(turn, turn) > 1e-6f ? glm::inverse(glm::normalize(turn)) * now : now;
    const bool wasRight = std::abs(turn.y) > std::abs(turn.w), isRight = direction.x > 0;
    figure.SetRotation((isRight ? toTheRight : toTheLeft) * rest);
    const auto rig = wasRight != isRight ? figure.GetInChildren<engine::Rig>() : nullptr;
    if (rig) engine::feel::TurnRound(rig->object());
}

void CharacterModel::FallOutOfStep(engine::Animator& animator) {
    const double id = animator.object().InstanceId(), share = id * id * 0.6180339887;
    animator.Play(animator.State(), 0, float(share - std::floor(share)));
}

bool CharacterModel::IsBodyOf(const ISpawnable& character) const {
    const auto body = character.GetSpawnedMesh();
    return body && object().IsInside(*body);
}

}  // namespace tundrel
