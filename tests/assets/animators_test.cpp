#include <gtest/gtest.h>

#include "engine/assets/bundles.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/controller.h"

using namespace engine;

/// An animator is named after its figure ("alpaca", "alpaca-baby"); what it plays is its own clip or the figure's.
TEST(Animators, EveryStateHasItsClip) {
    auto names = bundles::Names(archive::Kind::Animator);
    EXPECT_FALSE(names.empty());
    for (auto& path : names) {
        std::string name = path.substr(path.rfind('/') + 1);
        auto controller = animators::Find(name);
        ASSERT_TRUE(controller) << path;
        auto& figure = Object::Make(name).Add<Rig>();
        figure.SetModel(name.substr(0, name.find('-')));
        for (auto& layer : controller->layers)
            for (auto& state : layer.states)
                EXPECT_TRUE(controller->objects.Find(state.clip) || figure.HasClip(state.clip))
                    << name << " has no clip " << state.clip.Text();
    }
}
