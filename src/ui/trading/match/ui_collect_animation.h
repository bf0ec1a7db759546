#pragma once

#include <functional>
#include <vector>

#include "engine/scene/object.h"

namespace tundrel {

/// Smiles that jump from those who have made up their minds to the score.
class UiCollectAnimation : public engine::Component {
public:
    static inline engine::Ref<UiCollectAnimation> instance;

    /// From a place in the world to one of the interface; it takes a second and three quarters.
    void SpawnVisualisation(engine::Vec3 from, engine::Vec3 to, std::function<void()> arrives = {});
    void clearElements();  ///< those in flight never arrive

private:
    void Created() override { instance = this; }
    void Started() override;
    void MoveToTarget(engine::Object& smile, engine::Vec3 to, std::function<void()> arrives);

    std::vector<engine::Ref<engine::Object>> m_elements;  // in flight
    engine::Ref<engine::Object> m_smile;                  // hidden: all are copies of it
    BOOST_DESCRIBE_CLASS(UiCollectAnimation, (engine::Component), (), (), (m_smile))
};

}  // namespace tundrel
