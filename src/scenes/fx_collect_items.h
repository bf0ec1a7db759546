#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/render/particles.h"

namespace tundrel {

/// Things fly from where they were collected to their counter. Both are places of the interface.
class FX_CollectItems : public engine::Component {
public:
    static std::optional<engine::Vec3> PlaceOf(engine::Vec2 pixel);  ///< none without an interface
    /// False if nothing can be seen to fly: whoever counts must not wait for it.
    static bool Fly(engine::Vec3 origin, engine::Vec3 target, const std::string& itemType, int amount,
                    std::function<void()> firstArrives = {});
    void initCollectFX(engine::Vec3 origin, engine::Vec3 target, const std::string& itemType, int amount,
                       std::function<void()> firstArrives = {}, std::function<void()> lastArrives = {});

    static void Splash(engine::Vec3 place);  ///< something bursts there under the finger

private:
    engine::Ref<engine::ParticleSystem> particleSystem;

    BOOST_DESCRIBE_CLASS(FX_CollectItems, (engine::Component), (), (), (particleSystem))
};

}  // namespace tundrel
