#pragma once

#include <functional>
#include <string>

#include "engine/render/particles.h"

namespace tundrel {

/// Things fly from where they were collected to their counter. Take one from the pool "FX_ItemCollect":
/// its places are those of the interface, as ObjectPooler::uiCamera gives them.
class FX_CollectItems : public engine::Component {
public:
    void initCollectFX(engine::Vec3 origin, engine::Vec3 target, const std::string& itemType, int amount,
                       std::function<void()> firstArrives = {}, std::function<void()> lastArrives = {});

    static void Splash(engine::Vec3 place);  ///< something bursts there under the finger

private:
    engine::Ref<engine::ParticleSystem> particleSystem;

    BOOST_DESCRIBE_CLASS(FX_CollectItems, (engine::Component), (), (), (particleSystem))
};

}  // namespace tundrel
